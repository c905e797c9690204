using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Editor;

/// A level as the editor gets it and gives it back. Its title and idea aren't part of the board.
public sealed record LevelSheet(string Theme, int Number, string Name, string Idea, Level.GameData Board);

/// What keeps a level from being built: the header or grid that it's about, and the cell in the files' order if it's one.
public sealed record LevelFault(string Text, string About, int Cell);

/// A theme with the titles of its levels, by their numbers.
public sealed record LevelShelf(string Theme, string Title, IReadOnlyList<(int Number, string Name)> Levels);

/// The texts from which levels are built. The program that has them lends them to the editor.
public interface ILevelTexts
{
    /// As they are now.
    IReadOnlyList<LevelShelf> Shelves { get; }

    /// The number that the next draft gets.
    int NextDraft { get; }

    /// Answers what the page asks for: loading, saving, saving as a new one.
    void Serve(LevelEditorPage page);

    /// The board as its text would be read, and what would be wrong with it.
    (Level.GameData Board, IReadOnlyList<LevelFault> Faults) Read(LevelSheet sheet);
}

/// Without texts there's nothing to edit: players' packages hold none.
public static class LevelTexts
{
    /// The theme of levels that aren't part of the game yet.
    public const string Drafts = "drafts";

    sealed class State
    {
        public Func<ILevelTexts?>? Lend;
        public ILevelTexts? Lent;
    }

    public static Func<ILevelTexts?>? Lender { set => World.Current.Get<State>().Lend = value; }
    public static ILevelTexts? Current => World.Current.Get<State>() is var state ? state.Lent ??= state.Lend?.Invoke() : null;
}

/// Levels that were saved since the start stand in for those of the package, until the next build.
public sealed class SavedLevels(Level.IGameDataLoader packed) : Level.IGameDataLoader
{
    readonly Dictionary<(string, int), byte[]> saved = [];

    /// The running game reads it from now on.
    public static void Keep(Level level, Level.GameData board)
    {
        if (Level.Loader is not SavedLevels levels) Level.SetGameDataLoader(levels = new(Level.Loader));
        levels.saved[(level.ThemeId ?? "", level.GlobalIndex)] = DataBuilder.Encode(board);
        Level.ClearCachedGameDatas();
    }

    public Level.GameData? LoadFromBinary(string themeId, int index) =>
        saved.TryGetValue((themeId, index), out var bytes)
            ? DataBuilder.Decode<Level.GameData>(bytes)
            : packed.LoadFromBinary(themeId, index);

    public Level.GameData? LoadFromText(string themeId, int index) => packed.LoadFromText(themeId, index);
}
