using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>Sets up the pad with this game's tabs and keys. The component itself is a panel in the settings, which opens any level.</summary>
public sealed class CheatPadHandler : Component, IDebugUI
{
    const int HangMilliseconds = 60000, TellSeconds = 1;

    readonly TextField levelInputField = new() { Left = 0, Width = 190, Placeholder = "Level", Limit = 5, Name = "LevelNumber" };
    // Changes to the other set of levels. Only shown if the game has two.
    readonly Button dataSetButton;
    readonly Label datasetText = new("", TextStyle.ButtonBlue.At(22)) { Name = "DataSetText", Y = 3 };

    CheatPadHandler() => dataSetButton =
        new(new Element { Stretch = true, Children = [new Image("button-secondary") { Stretch = true, TakesTouch = false }, datasetText] })
        {
            Width = PanelWidth, Height = 64, Name = "DataSetToggle",
            Clicked = DataSetToggle,
        };

    const float PanelWidth = 420;

    /// <summary>Called at each start. The tools are only made once the player turns out to be a developer.</summary>
    public static void Init() => CheatPadManager.Instance.RegisterOnCreateCheatPadObject(static pad =>
    {
        CheatPadManager.Instance.Initializer ??= new Tabs();
        ScreenListeners.Add(CheatManager.Instance);
        ScreenListeners.Add(new LobbyListener());
        HotKeyHelper.Initialize();
        _ = (SolverHandler.Init(), PlayRecordHandler.Init());
        Shortcut.SteppedAside += CheatPadManager.Instance.CloseCheatPad;
        SettingPopup.DeveloperPanels.Add(static () => new CheatPadHandler().Tree());
        SettingPopup.DeveloperPanels.Add(static () => new AssetBundleDisplayer().Tree());
        SettingPopup.DeveloperPanels.Add(static () => new SelectDB().Tree());
    });

    // The tabs of this game's pad, in their order.
    sealed class Tabs : ICheatPadInitializer
    {
        readonly DefaultCheatPadInitializer usual = new();

        public System.Numerics.Vector2 ReferenceScale => usual.ReferenceScale;
        public List<ICheatPadViewCreator> CheatPadViewCreators =>
        [
            .. usual.CheatPadViewCreators,
            new Tab("VoskConsent", nameof(VoskConsentCheatView)),
            new Tab("AccountDeletion", nameof(AccountDeletionCheatView)),
            new Tab("Gallery", nameof(Gallery.GalleryCheatView)),
        ];

        sealed record Tab(string Title, string Template) : ICheatPadViewCreator
        {
            public string GetTabTitle() => Title;
            public string GetPrefabName() => Template;
        }
    }

    // Adds the developers' shortcuts to the lobby, which can't have them itself: they use parts of the game that it doesn't know.
    sealed class LobbyListener : IScreenListener
    {
        public void OnScreenEnter(object screen)
        {
            if (screen is LevelPage lobby && lobby.Object.Get<LobbyOperations>() == null) lobby.Object.Add(new LobbyOperations());
        }

        public void OnScreenLeave(object screen) { }
    }

    // ---- The panel ----

    Element Tree() => new Column
    {
        Spacing = 10,
        Children =
        [
            new Element
            {
                Width = PanelWidth, Height = 72,
                Children =
                [
                    levelInputField,
                    new Button("Go") { Right = 0, Width = 210, Height = 70, Name = "LevelGo", Clicked = OnClickLevelGo },
                ],
            },
            .. DataSetHandler.Instance.LevelSets.Length > 1 ? (Element[])[dataSetButton] : [],
            new Button("Test ANR", ButtonStyle.Danger) { Width = PanelWidth, Height = 64, Name = "TestANR", Clicked = OnClickTestANR },
        ],
    }.With(this);

    protected override void OnWake()
    {
        Object.Active = Profile.IsEnableCheat;
        DataSetHandler.Instance.OnDatasetToggled += ShowDataSet;
        levelInputField.Ended = (_, why) => { if (why == EditEnd.Entered) OnClickLevelGo(); };
    }

    protected override void OnDestroy() => DataSetHandler.Instance.OnDatasetToggled -= ShowDataSet;

    public void OnEnter() => ShowDataSet(Root.GetPostfix());

    void ShowDataSet(string? name) => datasetText.Text = "Dataset: " + name;
    static void DataSetToggle() => Flow.Run(static () => DataSetHandler.Instance.ToggleAsync());

    // Opens the level with the number that was typed, counted from 1 over all themes. Numbers out of range lead to the first or last.
    void OnClickLevelGo()
    {
        if (!int.TryParse(levelInputField.Text, CultureInfo.InvariantCulture, out var number))
        {
            Shortcut.Say("Write a level's number.");
            return;
        }
        var level = Root.Data!.themes.SelectMany(static t => t.levels).ElementAt(Math.Clamp(number, 1, Root.Data.TotalLevelCount) - 1);
        LevelChoice.Open(new(level.theme!, level, GameMode.Default));
    }

    // Blocks the game for a minute, which is long enough for the watchdog to notice. The next start reports it.
    static void OnClickTestANR() => Flow.Run(static async () =>
    {
        if (!World.Current.HasMachine)
        {
            Shortcut.Say("Nobody watches a game without a window.");
            return;
        }
        Shortcut.Say("The game stands still for a minute. Its next start reports it.");
        await Wait.Seconds(TellSeconds);
        Thread.Sleep(HangMilliseconds);
    });
}
