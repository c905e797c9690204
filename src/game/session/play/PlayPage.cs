using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;

namespace Glintmoor.Game.Session.Play;

/// <summary>The page on which levels are played: readies the board, starts it, and leads on from its end.</summary>
public sealed partial class PlayPage : PageHandler, IApplicationEventListener
{
    const int Seeds = 100;

    /// <summary>Which level, of which kind, with which ready boosters.</summary>
    public sealed record Parameter(Level Level, GameMode Mode = GameMode.Default, bool[]? OnBoosters = null)
    {
        /// <summary>Boosters that are unlimited when the player chooses them. They cost nothing, even if their time ends before the level begins.</summary>
        public string[] FreeBoosters { get; } = [.. ReadyPopup.readyIds.Where(ReadyBoosterButtonHandler.CheckToUseInfiniteBooster)];
    }

    static State state => World.Current.Get<State>();
    static GameManager GM => GorvUtils.GM;
    readonly Dictionary<string, List<int>> usedSeedDict = [];
    Level currentLevel = null!;

    public static GameMode Mode { get => state.Mode; internal set => state.Mode = value; }
    public static string bgmName => state.bgmName;
    public int callbackOrder => 0;

    protected override void OnWake()
    {
        ApplicationEventHelper.AddListener(this);
        ApplicationEvents.Current.AsksBeforeClosing = AsksBeforeClosing;
    }

    protected override void OnDestroy() => ApplicationEventHelper.RemoveListener(this);

    protected override void OnStart()
    {
        FirebaseLogger.SendPlayTimeAsDay();
        FirebaseLogger.SendPlayTimeAsMinute();
        AppsFlyerLogger.SendPlayTimeAsMinute();
    }

    protected override void OnEnable() => GorvRelay.OnPlayerMove += RemoveUsedItem;
    protected override void OnDisable() => GorvRelay.OnPlayerMove -= RemoveUsedItem;

    // ---- Entering and leaving ----

    public override void OnWillEnter(object? param)
    {
        MasterOverlay.SetMode(MasterOverlay.OverlayMode.Hide);
        if (param is not Parameter parameter)
        {
            Debugger.Assert(false, "PlayPage.OnWillEnter : Param is wrong.");
            return;
        }
        if (parameter.Level.GetGameData() == null)
        {
            Flow.Run(() => LeaveEmptyLevel(parameter.Level));
            return;
        }
        if (!GM.isSolverMode) ConnectionStepLogHelper.SendEnterLevel(parameter.Level.GlobalIndex);
        Mode = parameter.Mode;
        OverlayManager.Show("PlayOverlay");
        GorvRelay.OnGameOver += OnGameOver;
        GorvRelay.OnGameReady += OnGameReady;
        GorvRelay.OnGoalsMet += KeepWin;
        GorvRelay.OnStartBonus += OnStartBonus;
        GorvRelay.OnAchieveStar += OnAchieveStar;
        ReadyGame(parameter.Level);
        Flow.Run(() => ShowGoals(parameter));
        RefreshBGM();
    }

    // Tells the player that the level's file is missing or damaged, and returns to the lobby.
    static async Task LeaveEmptyLevel(Level level)
    {
        await Wait.Until(static () => !PageManager.IsChanging);
        const string text = "This level is damaged and can't be played. Installing the game again brings it back; your progress stays.";
        Phone.Current.ShowAlert($"Level {level.GlobalIndex}", text, "OK", "", static _ => { });
        PageManager.Change("LevelPage");
    }

    // The ribbon tells the goals; when it has gone, the level begins.
    async Task ShowGoals(Parameter parameter)
    {
        var play = GM.Play;
        // If the level is restarted while the ribbon is still open, no second one is shown.
        if (PopupHelper.IsPopupOpen(nameof(RibbonPopup))) await Wait.Until(static () => !PopupHelper.IsPopupOpen(nameof(RibbonPopup)));
        else await RibbonPopup.AskLater(new(RIBBON_TYPE.MISSION, currentLevel));
        if (!Object.IsActive || GM.Play != play) return;
        // Not awaited: it waits until the board rests, which only happens after `StartGame`.
        _ = SetReadyBoosters(parameter.OnBoosters, parameter.FreeBoosters);
        StartGame();
    }

    public override void OnWillLeave()
    {
        OverlayManager.Close("PlayOverlay");
        GorvRelay.OnGameOver -= OnGameOver;
        GorvRelay.OnGameReady -= OnGameReady;
        GorvRelay.OnGoalsMet -= KeepWin;
        GorvRelay.OnStartBonus -= OnStartBonus;
        GorvRelay.OnAchieveStar -= OnAchieveStar;
        VoskSoundHelper.StopBGM(0, useFade: false);
        ClearCounters();
        TutorialOverlay.Deactivate();
        GM.StopSuggestSpecialToSpecialPiece();
    }

    static void ClearCounters() => GM.HammerCount = GM.RainbowCount = GM.ContinueCount = GM.CrossHammerCount = 0;

    /// <summary>Starts a level, or the same one again, without leaving the page.</summary>
    public void ResetGame(Level level)
    {
        state.ItemUseHistory = "";
        ReadyGame(level);
        Flow.Run(() => ShowGoals(new Parameter(level, Mode)));
        RefreshBGM();
    }

    public void RetryGame() => ResetGame(currentLevel);

    // ---- Readying the board ----

    public void ReadyGame(Level level)
    {
        currentLevel = level;
        isLost = false;
        var root = Root.Data!;
        var isChallenge = Mode == GameMode.Challenge;
        if (!GM.isSolverMode)
        {
            HarrowbyStage.SetStageName(LevelEx.GetLogInfo(level, Mode));
            if (!isChallenge) root.gameData.record.RecentPlayedLevel = level.GlobalIndex;
            root.gameData.SaveContext();
        }
        root.currentTheme = isChallenge ? root.challengeThemes.FirstOrDefault() : root.GetThemeFromIndex(level.GlobalIndex);
        if (root.currentTheme == null)
        {
            Debugger.Warning($"PlayPage.ReadyGame currentTheme is null : {level.GlobalIndex}");
            root.currentTheme = root.themes[0];
        }
        UpdateRandomSeed(false);
        GM.Reset(level);
        GameModeImageToggleHandler.SetToggle(Mode, level.isHardLevel, level.isSuperHardLevel);
        var look = GameModeImageToggleHandler.Instance;
        state.bgmName = look.IsHardLevel || look.IsSuperHardLevel ? "HardPlay_bgm" : "play_bgm";
    }

    /// <summary>No seed comes twice to the same level until all were used. Guided levels are always the same.</summary>
    public void UpdateRandomSeed(bool isUseForceSeed)
    {
        if (isUseForceSeed || IsTutorialLevel())
        {
            VoskTool.Seed = 0;
            return;
        }
        var key = $"{Root.Data!.currentTheme!.name}{currentLevel.Index}";
        if (!usedSeedDict.TryGetValue(key, out var used)) usedSeedDict[key] = used = [];
        if (used.Count >= Seeds) used.Clear();
        var seed = World.Effects.Range(0, Seeds);
        while (used.Contains(seed)) seed = World.Effects.Range(0, Seeds);
        VoskTool.Seed = seed;
        used.Add(seed);
    }

    public bool IsTutorialLevel() => Mode != GameMode.Challenge && DataManager.GetThemeIdx() == 0 && currentLevel.Index is 0 or 2 or 3 or 5;

    // Centres the camera on those rows and columns of the board that the level uses.
    void OnGameReady()
    {
        if (!GM.isSolverMode) UnlockBoosters();
        PlayOverlay.Instance?.OnGameReady(currentLevel.GlobalIndex);
        var (left, right, top, bottom) = GorvUtils.GetEmptyCountsFromBoard();
        Cameras.Main.Position = new Vector2(left - right, bottom - top) * (GameManager.Size * (1 + GameManager.BOARD_PADDING) / 2);
    }

    public void StartGame()
    {
        GM.StartGame();
        if (GM.isSolverMode) return;
        if (Mode == GameMode.Default) TutorialOverlay.TryActivate(currentLevel.GlobalIndex);
        ClearInfoLogHelper.OnStartGame();
        LevelEvents.TellBegun(currentLevel, Mode);
    }

    void UnlockBoosters()
    {
        var game = Root.Data!.gameData;
        // Weekend levels are numbered from the beginning again, so the player's progress counts, too.
        var index = Math.Max(currentLevel.Index, DataManager.PlayedMaxLevel - 1);
        game.record.HammerUnlocked |= index > 5;
        game.record.CrossHammerUnlocked |= index > 6;
        game.record.RainbowUnlocked |= index > 7;
        game.SaveContext();
    }

    static void RefreshBGM()
    {
        PageMusic.Name = bgmName;
        if (VoskSoundHelper.IsPlaying(bgmName)) return;
        VoskSoundHelper.StopBGMAll(useFade: false);
        VoskSoundHelper.PlayBGM(bgmName, 0, loop: true, useFade: false);
    }

    sealed class State
    {
        public GameMode Mode;
        public string bgmName = "play_bgm", ItemUseHistory = "";
        public Dictionary<string, int>? usedItemDictionary;
        public double boostersLand;
    }
}
