using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

/// A level is won as soon as its goals are met, though its bonus takes a while. Whoever is cut off in between, by a power cut
/// or a crash, has it at his next start, with the stars that it had by then.
public static class UnfinishedWin
{
    const string Key = "UnfinishedWin";

    /// <param name="Theme">with its place in it, which level it was</param>
    /// <param name="Challenge">where it stood there, if it belonged to one</param>
    public sealed record Note(string Theme, int Index, GameMode Mode, string? Challenge, int Grade, int Score, int Moves);

    internal static void Keep(Level level, int grade, long score, int moves)
    {
        // A board that is only tried out stands in no theme.
        if (level.theme?.name is not { } theme) return;
        var points = (int)Math.Min(score, int.MaxValue);
        var note = new Note(theme, level.Index, PlayPage.Mode, $"{PhasedRun.Played?.Place}", Math.Max(1, grade), points, moves);
        Preferences.Together(() => PrefsUtil.SetObject(Key, note));
    }

    /// The level that's being played can't be lost any more.
    public static bool IsKept => Preferences.HasKey(Key);

    /// Within the write that counts the win.
    internal static void Forget() => Preferences.DeleteKey(Key);

    /// Before the first page of a start.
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
