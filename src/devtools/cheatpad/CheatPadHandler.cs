using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Game.Devtools.CheatPad;

/// The game's side of the pad, and the panel in the settings that leads to any level. All of it is made for developers alone.
public sealed class CheatPadHandler : Component, IDebugUI
{
    const int HangMilliseconds = 60000, TellSeconds = 1;

    readonly TextField levelInputField = new() { Left = 0, Width = 190, Placeholder = "Level", Limit = 5, Name = "LevelNumber" };
    /// Only where there are two sets.
    readonly Button dataSetButton;
    readonly Label datasetText = new("", TextStyle.ButtonBlue.At(22)) { Name = "DataSetText", Y = 3 };

    CheatPadHandler() => dataSetButton =
        new(new Element { Stretch = true, Children = [new Image("button-secondary") { Stretch = true, TakesTouch = false }, datasetText] })
        {
            Width = PanelWidth, Height = 64, Name = "DataSetToggle",
            Clicked = DataSetToggle,
        };

    const float PanelWidth = 420;

    /// Part of the start. Whoever becomes a developer later has his tools then.
    public static void Init() => CheatPadManager.Instance.RegisterOnCreateCheatPadObject(static pad =>
    {
        CheatPadManager.Instance.Initializer ??= new Tabs();
        ScreenListeners.Add(CheatManager.Instance);
        ScreenListeners.Add(new LobbyListener());
        HotKeyHelper.Initialize();
        _ = (SolverHandler.Init(), PlayRecordHandler.Init());
        Shortcut.SteppedAside += CheatPadManager.Instance.CloseCheatPad;
        Shortcut.Said += static text => MessageBoxAnim.Show(text, 1500);
        SettingPopup.DeveloperPanels.Add(static () => new CheatPadHandler().Tree());
        SettingPopup.DeveloperPanels.Add(static () => new AssetBundleDisplayer().Tree());
        SettingPopup.DeveloperPanels.Add(static () => new SelectDB().Tree());
    });

    /// The tabs of this game's pad, in their order.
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

    /// The lobby's shortcuts reach into more of the game than the lobby knows.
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

    /// Counted over all levels of the road, from 1 on; what lies beyond leads to the first or the last.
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

    /// Long past the watchdog's patience. The next start tells of it.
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
