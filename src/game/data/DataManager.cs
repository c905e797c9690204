using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

/// <summary>The player's progress in the levels, and the set of levels that they play.</summary>
public sealed partial class DataManager : Singleton<DataManager>
{
    public const int LevelCountPerEpisode = 20;
    public const string IsRichKey = "CustomIsRich";
    const string DataSetKey = DataSetHandler.DatasetKey;

    IDataServices services = new NoDataServices();
    MasterData? masterData;
    int playableMaxLevel = int.MaxValue;

    public PlayerConfig PlayerConfig { get; } = new();
    public bool IsInitialized { get; private set; }

    public static IDataServices Services { get => Instance.services; set => Instance.services = value; }
    public static PlayerConfig Config => Instance.PlayerConfig;
    public static MasterData Master => Instance.masterData ??= new MasterData();
    public static string FirebaseDatabaseURL =>
        Configuration.Get("FirebaseDatabaseURL", "") is { Length: > 0 } url ? url : ServiceSettings.Get("FirebaseDatabaseURL") ?? "";

    static Root Root => Root.Data ?? throw new InvalidOperationException("The game has no levels.");
    static GameData.Record Game => Root.gameData.record;

    // ---- Levels ----

    /// <summary>Holds the regular levels.</summary>
    public static Theme BaseTheme => Root.themes[0];
    public static int GetThemeIdx() => Math.Max(0, Array.IndexOf(Root.themes, Root.currentTheme));
    public static string PackName => $"{GetThemeIdx():D3}_{Root.currentTheme?.id}";
    public static int MaxLevel => BaseTheme.levels.Length;
    public static int MaxEpisode => MaxLevel / LevelCountPerEpisode;
    public static int CurrentEpisode => PlayedMaxLevel / LevelCountPerEpisode;

    /// <summary>Name of the place where an episode's levels lie, or an empty text. `index` counts from 0.</summary>
    public static string NameOfEpisode(int index) =>
        SorvikManager.Instance.GetData<EpisodeName>().FirstOrDefault(e => e.Theme == BaseTheme.id && e.Episode == index + 1)?.Name ?? "";

    /// <summary>How many levels can be played: all, unless fewer were set. That isn't saved, as an update may bring new levels.</summary>
    public static int PlayableMaxLevel
    {
        get => Math.Min(Instance.playableMaxLevel, MaxLevel);
        set => Instance.playableMaxLevel = value;
    }

    /// <summary>Number of the highest level that was cleared, even if levels below it weren't.</summary>
    public static int PlayedMaxLevel => Math.Min(PlayableMaxLevel, Array.FindLastIndex(BaseTheme.levels, l => l.record.Cleared) + 1);

    public static bool IsAcheiveAll =>
        BaseTheme.levels is { Length: > 0 } levels && levels.All(l => l.record is { Cleared: true, Grade: > 2 });

    public static bool IsRich
    {
        get => Config.Get(IsRichKey, 0) == 1 || Services.IsRich;
        set => Config.Set(IsRichKey, value ? 1 : 0);
    }

    // ---- The start ----

    public async Task InitAsync()
    {
        Log.Info("DataManager::Init");
        if (IsInitialized) return;
        Root.Initialize();
        services.InitRewards();
        Master.Init();
        await Wait.Until(() => services.IsAccountReady);
        Log.Info("DataManager::The account service has started");
        await Wait.Until(() => MobileBackend.Current.IsChecked);
        Log.Info("DataManager::The backend is checked");
        MobileBackend.Current.DatabaseUrl = FirebaseDatabaseURL;
        Root.gameData.OnSaveContext += _ => services.UploadClientDatas("usergamedata", "walletdata");
        if (services.HasLogin)
        {
            Log.Info("DataManager::UserIdManager.Instance.LoadUserId");
            await services.LoadUserId();
            Log.Info("DataManager::ConfirmUserId");
        }
        CheckTotalClearCount();
        FixMissingClearedLevels(0);
        DebugLevelData();
        IsInitialized = true;
    }

    /// <summary>Makes a set of levels the current one. Its catalogue is read as soon as the bundles can be.</summary>
    public static async Task<string> ApplyPostfix(string pf, DataSetHandler.ApplyType applyType)
    {
        if (applyType == DataSetHandler.ApplyType.Logic)
        {
            await ApplyPostfix(DataSetHandler.MasterName, DataSetHandler.ApplyType.Data);
            Root.SetPostfix(pf);
            return pf;
        }
        Data.Root.SetPostfix(pf);
        Preferences.SetString(DataSetKey, pf);
        if (!GameAssetManager.FinishToDownLoadAssetBundle) return pf;
        await Data.Root.ReloadBinary();
        Root.currentTheme ??= BaseTheme;
        DataSetHandler.FireOnDataSetApply();
        return pf;
    }
}
