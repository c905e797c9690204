using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Utility;
using Glintmoor.Game.Devtools.CheatPad;
using Utility = Glintmoor.Game.Attic.Utility;

namespace Glintmoor.Game.Tests.Devtools;

/// <summary>The parts of the developers' pad: controls, tabs, hot keys and what they store.</summary>
public sealed class PadPartsTests : IDisposable
{
    readonly World world = new(new WorldOptions { Arguments = ["Glintmoor", "--developer"] });

    public PadPartsTests() => world.Run(static () =>
    {
        _ = Pointer.Current;
        Templates.Register(typeof(CheatPadManager).Assembly);
    });

    public void Dispose() => world.Dispose();

    static T Show<T>(T control) where T : CheatPadElement
    {
        World.Current.Add(new Canvas { Children = [new Element { Width = 600, Height = 100, Children = [control.Tree()] }] });
        return control;
    }

    [Fact]
    public void Controls_keep_their_values() => world.Run(() =>
    {
        CheatPadSliderField Moves() => Show(new CheatPadSliderField { key = "moves", caption = "Moves", max = 5 });
        var moves = Moves();
        var mode = Show(new CheatPadToggle { key = "mode" });
        var name = Show(new CheatPadInputField { key = "name" });
        var lost = Show(new CheatPadToggle());
        foreach (var (set, expected) in new[] { (1.25f, 1.2f), (1.35f, 1.4f) })
        {
            moves.Value = set;
            Assert.Equal(expected, moves.Value);
        }
        Assert.Contains(moves.Object.GetAllInChildren<Label>(), static l => l.Text == "x1.4");
        (mode.IsOn, name.Text, lost.IsOn) = (true, "night", true);
        foreach (var control in new CheatPadElement[] { moves, mode, name, lost }) control.Save();
        PrefsCacher.Clear();
        Assert.Equal((1.4f, true, "night", false), (
            Moves().Value,
            Show(new CheatPadToggle { key = "mode" }).IsOn,
            Show(new CheatPadInputField { key = "name" }).Text,
            Show(new CheatPadToggle()).IsOn));
    });

    [Fact]
    public void Tabs_come_and_go_by_their_key()
    {
        world.Run(() =>
        {
            foreach (var name in new[] { "One", "Two", "Three" }) Templates.Register(name, () => new Element().With(new Recycler()));
            var pads = CheatPadManager.Instance;
            pads.Initializer = new Usual();
            pads.AddCheatPadView(new Tab("One"), "guest");
            Assert.False(pads.HasCheatPad());
            pads.DoCreateCheatPadManager();
            pads.AddCheatPadView(new Tab("One"), "guest");
            pads.OpenCheatPad();
            Assert.Equal("One* Two Three", Strip());
            pads.RemoveCheatPadView("guest");
            Assert.Equal("Two* Three", Strip());
            pads.CloseCheatPad();
            pads.ActivateGestureDetector(false);
            Input.Current.Report(new(InputKind.PointerDown, Button: Input.SecondaryButton));
        });
        world.Tick(60);
        Assert.False(world.Run(static () => CheatPadManager.Instance.IsActive()));
        world.Run(static () => CheatPadManager.Instance.ActivateGestureDetector(true));
        world.Tick(60);
        Assert.True(world.Run(static () => CheatPadManager.Instance.IsActive()));

        static string Strip()
        {
            var tabs = CheatPadManager.Instance.CheatPadObject!.Object.GetAllInChildren<CheatPadTabView>(true);
            return string.Join(' ', tabs.Where(static t => t.Object.Active).Select(static t => t.titleText.Text + (t.IsOn ? "*" : "")));
        }
    }

    sealed record Tab(string Name) : ICheatPadViewCreator
    {
        public string GetTabTitle() => Name;
        public string GetPrefabName() => Name;
    }

    sealed class Usual : ICheatPadInitializer
    {
        public List<ICheatPadViewCreator> CheatPadViewCreators => [new Tab("Two"), new Tab("Three")];
        public System.Numerics.Vector2 ReferenceScale => new(720);
    }

    public sealed class Keyboard
    {
        public readonly List<string> Played = [];
        [HotKey("one", Key.S)] public void One() => Played.Add("S");
        [HotKey(Key.S, "two", Key.Control)] public void Two() => Played.Add("Ctrl+S");
    }

    [Fact]
    public void Keys_with_others_held_go_first_and_none_work_while_somebody_writes()
    {
        var keyboard = new Keyboard();
        world.Run(() =>
        {
            HotKeyHelper.AddKeyBindings(keyboard);
            HotKeyHelper.Initialize();
            HotKeyHelper.AddKeyBindings(keyboard);
        });
        for (var i = 0; i < 500 && world.Run(static () => HotKeyHelper.HotKeyView!.keyCount) < 5; i++)
        {
            world.Tick();
            Thread.Sleep(4);
        }
        Tap(Key.S);
        Report(InputKind.KeyDown, Key.Control);
        Tap(Key.S);
        Report(InputKind.KeyUp, Key.Control);
        world.Run(() => Input.Current.Claim(this));
        Tap(Key.S);
        world.Run(() => Input.Current.Release(this));
        world.Run(() => HotKeyHelper.RemoveKeyBindings(keyboard));
        Tap(Key.S);
        Assert.Equal(["S", "Ctrl+S"], keyboard.Played);
        Assert.Equal(
            [10, 10, 1, .1f, 1],
            new[] { Key.RightBracket, Key.RightBracket, Key.LeftBracket, Key.LeftBracket, Key.RightBracket }.Select(Scale));

        float Scale(Key key)
        {
            Tap(key);
            return world.Clock.Scale;
        }
    }

    void Report(InputKind kind, Key key)
    {
        world.Run(() => Input.Current.Report(new(kind, Key: key)));
        world.Tick();
    }

    void Tap(Key key)
    {
        Report(InputKind.KeyDown, key);
        Report(InputKind.KeyUp, key);
    }

    [Theory]
    [InlineData(1080, 2400, 0, 1)]
    [InlineData(1536, 2048, 0, 1)]
    [InlineData(2048, 2048, .125f, .875f)]
    public void A_wide_window_keeps_an_upright_part(float width, float height, float left, float right)
    {
        Element element = new(), notched = new();
        world.Run(() =>
        {
            World.Current.Get<Screen>().Size = new(width, height);
            var notch = new IosNotchOffsetSafeAreaExtension { bottomRatioOffset = .25f, topRatioOffset = -.125f, fakeDevice = true };
            World.Current.Add(new Canvas
            {
                Children = [element.With(new PortraitSafeArea(), new ExtensibleSafeArea()), notched.With(new ExtensibleSafeArea(), notch)],
            });
        });
        world.Tick(2);
        Assert.Equal((new(left, 0), new(right, 1)), element.Anchors);
        Assert.Equal((new(0, .25f), new(1, .875f)), notched.Anchors);
    }

    [Fact]
    public void Records_are_found_by_key_and_type() => world.Run(static () =>
    {
        var date = new DateTime(2024, 3, 5, 17, 4, 9);
        new CachedDateTimePrefs("seen", default).Set(date);
        Assert.Equal("03/05/2024 17:04:09", Preferences.GetString("seen"));
        Assert.Equal(date, new CachedDateTimePrefs("seen", default).Get());
        Assert.Equal((5, 5), (new CachedIntPrefs("none").Get(5), new CachedIntPrefs("none").Get(7)));
        foreach (var recorder in new Utility.IRecorder[] { new DictionaryRecorder(), new Utility.PrefsRecorder() })
        {
            Assert.True(recorder.Set("a", 3) && recorder.Get("a", 0) == 3 && recorder.HasKey("a"));
            Assert.Equal((true, false, 9), (recorder.DeleteKey("a"), recorder.DeleteKey("a"), recorder.Get("a", 9)));
        }
    });
}
