using ProtoBuf;

namespace Glintmoor.Game.Data;

/// <summary>A series of levels, divided into episodes. All regular levels are one theme.</summary>
[ProtoContract]
public sealed class Theme : ContextHolder<Theme.Record>
{
    [ProtoMember(1)] public string? key;

    /// <summary>Name of the folder that holds the theme's boards.</summary>
    [ProtoMember(2)] public string? id;
    [ProtoMember(3)] public string? name;
    [ProtoMember(4)] public bool isHardcore;
    [ProtoMember(5)] public int requireStarCount;
    [ProtoMember(6)] public int requireCoinCount;
    [ProtoMember(7)] public int rewardCoin;
    [ProtoMember(8)] public Level[] levels = [];
    [ProtoMember(9)] public Episode[] episodes = [];

    public Root? root;

    /// <summary>How many levels, and how many episodes, the themes before this one have.</summary>
    public int baseIndex, baseBossIndex;

    public int Index { get; set; }
    public int LevelCount => levels.Length;
    public Theme? Next => root?.themes.ElementAtOrDefault(Index + 1);
    public bool Cleared => levels.All(l => l.record.Cleared);

    /// <summary>How many levels are cleared before the first one that isn't.</summary>
    public int ClearedLevelCount => levels.TakeWhile(l => l.record.Cleared).Count();
    public int StarCount => levels.Sum(l => l.record.Grade);
    public int TotalScore => levels.Sum(l => l.record.Score);

    public override string? GetKey() => key;

    public static bool IsOpendLevel(Theme theme, Level level) =>
        theme.record.IsOpened && level.Index >= 0 && (level.Index == 0 || theme.levels[level.Index - 1].record.Cleared);

    public void Initialize(int index, int baseIndex, int baseBossIndex, Root root)
    {
        (this.root, Index, this.baseIndex, this.baseBossIndex) = (root, index, baseIndex, baseBossIndex);
        if (index == 0)
        {
            record.IsOpened = true;
            SaveContext();
        }
        for (var i = 0; i < levels.Length; i++) levels[i].Initialize(i, this);
        var place = 0;
        foreach (var episode in episodes)
        {
            var count = Math.Max(0, episode.LevelCount);
            if (place + count > levels.Length) Debugger.Error($"The episodes of '{id}' want more than its {levels.Length} levels.");
            episode.levels.Clear();
            episode.levels.AddRange(levels.Skip(place).Take(count));
            place += count;
        }
    }

    public sealed class Record
    {
        public bool GainedReward { get; set; }
        public bool IsOpened { get; set; }
        public bool GainedRewardHalfStarCount { get; set; }
        public bool GainedRewardFullStarCount { get; set; }
    }
}

/// <summary>A part of a theme, with consecutive levels.</summary>
[ProtoContract]
public sealed class Episode : ContextHolder<Episode.Record>
{
    [ProtoMember(1)] public string? key;

    /// <summary>How many levels the episode has, as a text.</summary>
    [ProtoMember(3)] public string? count;
    [ProtoMember(4)] public int requireStarCount;
    [ProtoMember(5)] public int rewardCoin;

    public readonly List<Level> levels = [];

    [ProtoMember(2)] public int Index { get; set; }
    public int LevelCount => int.TryParse(count, out var number) ? number : 0;

    public override string? GetKey() => key;

    public sealed class Record
    {
        public bool GainedReward { get; set; }
        public bool IsOpened { get; set; }
    }
}
