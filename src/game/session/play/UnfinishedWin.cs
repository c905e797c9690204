using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

/// <summary>
/// Keeps a win until it's counted. A level is won as soon as its goals are met, though its bonus takes a while. If a power cut or
/// a crash ends the game in between, the next start counts the win, with the stars that it had by then.
/// </summary>
public static class UnfinishedWin
{
    const string Key = "UnfinishedWin";

    /// <param name="Theme">name of the theme in which the level has the place `Index`</param>
    /// <param name="Challenge">the level's place in its challenge, or an empty text</param>
    public sealed record Note(string Theme, int Index, GameMode Mode, string? Challenge, int Grade, int Score, int Moves);

    internal static void Keep(Level level, int grade, long score, int moves)
    {
        // A level that's only being tried out belongs to no theme, and its win isn't kept.
        if (level.theme?.name is not { } theme) return;
        var points = (int)Math.Min(score, int.MaxValue);
        var note = new Note(theme, level.Index, PlayPage.Mode, $"{PhasedRun.Played?.Place}", Math.Max(1, grade), points, moves);
        Preferences.Together(() => PrefsUtil.SetObject(Key, note));
    }

    /// <summary>Whether a win is kept. Then the running level can't be lost any more.</summary>
    public static bool IsKept => Preferences.HasKey(Key);

    /// <summary>Deletes the kept win. To count it only once, that has to happen in the same write as the counting.</summary>
    internal static void Forget() => Preferences.DeleteKey(Key);

    /// <summary>Counts a win that was cut off. Called at each start, before the first page opens.</summary>
    public static void Finish()
    {
        if (PrefsUtil.GetObject<Note>(Key) is not { } note) return;
        Preferences.Together(() =>
        {
            Forget();
            var themes = Root.Data!.themes.Concat(Root.Data.challengeThemes);
            if (themes.FirstOrDefault(t => t.name == note.Theme)?.levels.ElementAtOrDefault(note.Index) is not { } level) return;
            PlayPage.Mode = note.Mode;
            try
            {
                // The challenge may have begun anew since.
                if ($"{PhasedRun.Played?.Place}" == note.Challenge) PlayPage.Count(level, note.Grade, note.Score, note.Moves);
            }
            finally { PlayPage.Mode = GameMode.Default; }
        });
    }
}
