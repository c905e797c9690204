using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>A level as the editor gets it and gives it back. Its title and idea aren't part of the board.</summary>
public sealed record LevelSheet(string Theme, int Number, string Name, string Idea, Level.GameData Board);

/// <summary>
/// A fault that keeps a level from being built. `About` is the header or grid of the text that has it, `Cell` the cell's index
/// in the files' order, or -1.
/// </summary>
public sealed record LevelFault(string Text, string About, int Cell);

/// <summary>A theme with the titles of its levels, by their numbers.</summary>
public sealed record LevelShelf(string Theme, string Title, IReadOnlyList<(int Number, string Name)> Levels);

/// <summary>The texts from which levels are built. The program that has them sets `LevelTexts.Lender`, so that the editor can use them.</summary>
public interface ILevelTexts
{
    /// <summary>All themes with their levels, read again at each call.</summary>
    IReadOnlyList<LevelShelf> Shelves { get; }

    /// <summary>The number that the next draft gets.</summary>
    int NextDraft { get; }

    /// <summary>Sets the callbacks with which the page loads a level, saves it, and saves it as a new one.</summary>
    void Serve(LevelEditorPage page);

    /// <summary>The board as it's read from the text that would be saved, and the faults in that.</summary>
    (Level.GameData Board, IReadOnlyList<LevelFault> Faults) Read(LevelSheet sheet);
}

/// <summary>Finds the levels' texts for the editor. `Current` is null in players' packages, which hold none.</summary>
public static class LevelTexts
{
    /// <summary>The theme of levels that aren't part of the game yet.</summary>
    public const string Drafts = "drafts";

    sealed class State
    {
        public Func<ILevelTexts?>? Lend;
        public ILevelTexts? Lent;
    }

    public static Func<ILevelTexts?>? Lender { set => World.Current.Get<State>().Lend = value; }
    public static ILevelTexts? Current => World.Current.Get<State>() is var state ? state.Lent ??= state.Lend?.Invoke() : null;
}

/// <summary>Lets the running game play levels as they were saved since its start, instead of those in its package.</summary>
public sealed class SavedLevels(Level.IGameDataLoader packed) : Level.IGameDataLoader
{
    readonly Dictionary<(string, int), byte[]> saved = [];

    /// <summary>From now on the running game plays this board for the level.</summary>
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
