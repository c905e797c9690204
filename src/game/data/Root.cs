using Glintmoor.Game.Data.Bundles;
using ProtoBuf;

namespace Glintmoor.Game.Data;

/// <summary>The catalogue: everything there is to play. Challenge themes never count toward the player's progress.</summary>
[ProtoContract]
public sealed class Root : DataContainer<Root>
{
    [ProtoMember(1, IsRequired = true)] public GameData gameData = new();
    [ProtoMember(2)] public Theme[] themes = [];
    [ProtoMember(3)] public Theme[] challengeThemes = [];

    /// <summary>The theme that the player is playing in.</summary>
    public Theme? currentTheme;

    public int LevelCount => currentTheme?.LevelCount ?? 0;
    public int TotalLevelCount => themes.Sum(t => t.LevelCount);
    public int StarCount => currentTheme?.StarCount ?? 0;
    public int ClearedLevelCount => currentTheme?.ClearedLevelCount ?? 0;
    public int TotalStarCount => themes.Sum(t => t.StarCount);
    public int TotalClearedLevelCount => themes.Sum(t => t.ClearedLevelCount);
    public int Score => currentTheme == null ? 0 : themes.Sum(t => t.TotalScore);

    public int StraightWinCount
    {
        get => gameData.record.StraightWinCount;
        set
        {
            gameData.record.StraightWinCount = value;
            gameData.SaveContext();
        }
    }

    /// <summary>Numbers all levels, challenges after the others.</summary>
    public void Initialize()
    {
        Level.ClearCachedGameDatas();
        var levels = 0;
        foreach (var list in new[] { themes, challengeThemes })
        {
            var episodes = 0;
            for (var i = 0; i < list.Length; i++)
            {
                list[i].Initialize(i, levels, episodes, this);
                levels += list[i].levels.Length;
                episodes += list[i].episodes.Length;
            }
        }
    }

    /// <summary>The theme of a level number, counted from 1.</summary>
    public Theme? GetThemeFromIndex(int number)
    {
        var levels = 0;
        return Array.Find(themes, t => (levels += t.LevelCount) >= number);
    }

    /// <summary>The level at a position counted from 0.</summary>
    public Level? GetLevelFromIndex(int position)
    {
        var levels = 0;
        return Array.Find(themes, t => (levels += t.LevelCount) > position) is { } theme
            ? theme.levels.ElementAtOrDefault(position - theme.baseIndex)
            : null;
    }

    public Level? GetLevel(int position) => currentTheme?.levels.ElementAtOrDefault(position);
    public static Episode? GetEpisode(Theme? theme, Level level) =>
        theme == null ? null : Array.Find(theme.episodes, e => e.levels.Contains(level));

    /// <summary>Reads the current set's catalogue from the bundle of levels. If it's damaged, `Data` takes the package's copy instead.</summary>
    public static async Task ReloadBinary()
    {
        PrepareRecords();
        var set = string.IsNullOrEmpty(GetPostfix()) ? "Root.bin" : $"Root.{GetPostfix()}.bin.bytes";
        var bytes = await AssetBundleHelper.LoadAssetAsync<byte[]>(LevelDataLoader.Bundle, LevelDataLoader.Folder + set, false)
            ?? throw new FileNotFoundException($"The bundle has no catalogue '{set}'.");
        Replace(Decode(bytes));
    }
}
