using ProtoBuf;

namespace Glintmoor.Game.Data;

/// <summary>An entry of the catalogue: one level with its place among the others and the player's progress in it.</summary>
[ProtoContract]
public sealed partial class Level : ContextHolder<Level.Record>
{
    /// <summary>Key of the player's record, and of the board in the cache.</summary>
    [ProtoMember(1)] public string? key;

    /// <summary>The board of a level that has no file.</summary>
    public GameData? editModeData;
    public Theme? theme;
    public string? customThemeId;
    public int customGlobalIndex = -1;

    public Level() { }

    /// <summary>A level whose board is given directly, for tools, trials and tests. It keeps no progress.</summary>
    public Level(GameData board, int globalIndex = 1)
    {
        (editModeData, customGlobalIndex, Index) = (board, globalIndex, globalIndex - 1);
        record = new Record();
    }

    /// <summary>Position in its theme.</summary>
    public int Index { get; set; }

    /// <summary>Counted from 1 across all themes.</summary>
    public int GlobalIndex => theme != null ? Index + theme.baseIndex + 1 : customGlobalIndex;
    public string? ThemeId => theme != null ? theme.id : customThemeId;

    public bool Opened => theme != null && Theme.IsOpendLevel(theme, this);
    public Level? Next => theme?.levels.ElementAtOrDefault(Index + 1);

    /// <summary>The level's number if the last level of each episode isn't counted.</summary>
    public int ViewIndex
    {
        get
        {
            var passed = 0;
            for (var sum = 0; theme != null && passed < theme.episodes.Length; passed++)
                if ((sum += theme.episodes[passed].LevelCount) > Index + 1) break;
            return Index + (theme?.baseIndex ?? 0) - passed - (theme?.baseBossIndex ?? 0) + 1;
        }
    }

    public int StraightFailCount
    {
        get => record.StraightFailCount;
        set
        {
            record.StraightFailCount = value;
            SaveContext();
        }
    }

    public override string? GetKey() => key;

    public void Initialize(int index, Theme owner) => (theme, Index) = (owner, index);

    /// <summary>Makes this a level of the level tools, whose board is read from its text form.</summary>
    public void InitializeInEditorMode(int index, string themeId)
    {
        (customThemeId, Index, customGlobalIndex) = (themeId, index - 1, index);
        editModeData = Loader.LoadFromText(themeId, index + (theme?.baseIndex ?? 0));
    }

    public static implicit operator Level(GameData board) => new(board) { key = board.key };

    public sealed class Record
    {
        /// <summary>Stars, 0 to 3.</summary>
        public int Grade { get; set; }

        /// <summary>The player's best score.</summary>
        public int Score { get; set; }
        public bool Cleared { get; set; }
        public bool Played { get; set; }
        public int StraightFailCount { get; set; }
        public bool GainedReward { get; set; }
        public bool UsedCoinContinue { get; set; }
        public string? WatchAdTime { get; set; }
        public int ContinueCount { get; set; }
    }
}
