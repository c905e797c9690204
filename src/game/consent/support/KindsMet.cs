using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Consent.Support;

/// What lies on the boards, in the order in which the road shows it. Weekends may show it sooner.
public static class KindsMet
{
    /// <param name="Marks">how a board's cells tell of it</param>
    sealed record Kind(int Level, string[] Marks, string Line);

    /// A card for the help, with a picture and a sentence for each kind that the player has seen.
    public static string Text
    {
        get
        {
            var seen = (Root.Data?.challengeThemes ?? []).SelectMany(static t => t.levels).Where(IsPlayed).SelectMany(MarksOf).ToHashSet();
            var met = All().Where(k => IsPlayed(DataManager.BaseTheme.levels[k.Level - 1]) || k.Marks.Any(seen.Contains));
            string[] lines = [.. met.Select(static k => k.Line)];
            return lines.Length == 0 ? "" : $"## What you have met\n{string.Join('\n', lines)}";
        }
    }

    static bool IsPlayed(Level level) => level.record.Played || level.record.Cleared;

    static IEnumerable<Kind> All() =>
        from line in (Resources.Text("pages/kinds") ?? "").Split('\n', StringSplitOptions.RemoveEmptyEntries)
        let parts = line.Split('|', 2, StringSplitOptions.TrimEntries)
        let words = parts[0].Split(' ')
        select new Kind(int.Parse(words[0], CultureInfo.InvariantCulture), words[1..], "! " + parts[1]);

    /// Not from the boards at hand: those belong to the level that's being played.
    static IEnumerable<string> MarksOf(Level level)
    {
        if (Level.Loader.LoadFromBinary(level.ThemeId ?? "", level.GlobalIndex) is not { } board) yield break;
        foreach (var panel in (board.panels ?? []).Distinct()) yield return $"panel{panel}";
        foreach (var piece in (board.pieces ?? []).Distinct()) yield return $"piece{piece}";
        if (board.backlayers?.Any(static l => l >= 0) == true) yield return "stone";
        if (board.portalTypes?.Any(static p => p > 0) == true) yield return "portal";
        if (board.conveyorInfos?.Any(static b => b.Length > 0) == true) yield return "belt";
    }
}
