using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Consent.Support;

/// <summary>
/// The kinds of things that the player has met on boards, in the order in which the levels introduce them.
/// The weekend challenge may show one earlier.
/// </summary>
public static class KindsMet
{
    /// <summary>A card for the help, with a picture and a sentence for each kind that the player has seen.</summary>
    public static string Text
    {
        get
        {
            var seen = (Root.Data?.challengeThemes ?? []).SelectMany(static t => t.levels).Where(IsPlayed).SelectMany(On).ToHashSet();
            var road = DataManager.BaseTheme.levels;
            var met = Kinds.Novelties.Where(n => road.ElementAtOrDefault(n.From - 1) is { } first && IsPlayed(first) || seen.Contains(n));
            string[] lines = [.. met.Select(static n => $"! {n.Picture} | {n.Help}")];
            return lines.Length == 0 ? "" : $"## What you have met\n{string.Join('\n', lines)}";
        }
    }

    static bool IsPlayed(Level level) => level.record.Played || level.record.Cleared;

    // Loads the level's board anew, as the loaded one belongs to the level that's being played.
    static IEnumerable<Novelty> On(Level level) =>
        Level.Loader.LoadFromBinary(level.ThemeId ?? "", level.GlobalIndex) is { IsWhole: true } board
            ? Enumerable.Range(0, 81).SelectMany(cell => Kinds.At(board, cell))
            : [];
}
