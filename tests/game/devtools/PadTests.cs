using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Devtools.CheatPad;
using Glintmoor.Game.Devtools.CheatPad.Testautomator;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Devtools;

/// The developers' pad, pressed by somebody who holds it, and looked for by somebody who mustn't find it.
public sealed class PadTests : IDisposable
{
    readonly GlintmoorServices services;
    readonly List<string> errors = [];
    World world = null!;

    public PadTests() => services = new(new ServicesOptions { Now = () => world.Clock.Now });

    public void Dispose()
    {
        world.Dispose();
        services.Dispose();
    }

    void Open(params string[] arguments)
    {
        world = new World(new WorldOptions
        {
            Arguments = ["Glintmoor", .. arguments],
            Net = services.Net,
            Services = new Dictionary<string, string>(services.Settings) { ["test_access_token"] = "Wren" },
        });
        world.Run(static () => Startup.Prepare());
        world.Run(() => Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add($"{line.Kind} {line.Text} {line.Stack}"); });
        world.Run(static () => Startup.Begin());
    }

    void Until(Func<bool> condition)
    {
        for (var i = 0; i < 4000 && !world.Run(condition); i++)
        {
            world.Tick();
            if (i % 4 == 0) Thread.Sleep(1);
        }
        Assert.True(world.Run(condition));
    }

    void Report(InputKind kind, int button = 1, Key key = Key.None, Vector2? at = null) =>
        world.Run(() => Input.Current.Report(new InputEvent(kind, at ?? Input.Current.Pointer, button, key)));

    void Hold(double seconds, params int[] buttons)
    {
        foreach (var button in buttons) Report(InputKind.PointerDown, button);
        world.Tick((int)(seconds * 60));
        foreach (var button in buttons) Report(InputKind.PointerUp, button);
        world.Tick(2);
    }

    void Press(Vector2 at)
    {
        foreach (var kind in new[] { InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp }) Report(kind, at: at);
        world.Tick(2);
    }

    static CheatPadObject? Pad => CheatPadManager.Instance.CheatPadObject;

    [Fact]
    public void Every_shortcut_does_what_it_says_or_says_why_it_cannot()
    {
        Open("--developer");
        Until(static () => HotKeyHelper.HotKeyView != null && PageManager.CurrentPage is LevelPage && !PageManager.IsChanging);
        world.Run(static () => DataManager.FixMissingClearedLevels(30));
        foreach (var (seconds, buttons, opens) in new[]
        {
            (.4, new[] { 3 }, false),
            (.6, [3], true),
            (.6, [1, 3], true),
            (.6, [1, 2, 3], true),
            (.9, [1], false),
            (.9, [1, 2], false),
        })
        {
            Hold(seconds, buttons);
            Assert.Equal(opens, world.Run(static () => Pad!.IsOpen));
            world.Run(static () => CheatPadManager.Instance.CloseCheatPad());
        }
        string? said = null;
        world.Run(() => Shortcut.Said += text => said = text);
        var seen = new HashSet<string>();
        foreach (var info in world.Run(static () => CheatManager.Instance.GetCheatInfos()))
        {
            said = null;
            world.Run(info.Run);
            for (var i = 0; i < 200 && said == null; i++)
            {
                world.Tick();
                Thread.Sleep(1);
            }
            Assert.True(said != null || info.method.Name == nameof(LobbyOperations.MoveToChallengePage), info.attribute.ButtonName);
            seen.Add(info.attribute.ButtonName);
        }
        Assert.True(
            seen.Count == 28 && seen.Contains("Rich Guy") && seen.Contains("Add PM Progress 3") && seen.Contains("CompleteTodayMission"),
            string.Join(", ", seen));
        Assert.Empty(errors);
    }

    /// All clocks and the services go along, by as much.
    [Fact]
    public void A_jump_moves_every_clock_by_one_day()
    {
        Open("--developer");
        Until(static () => ServerTime.Instance.IsValidServerTime);
        DateTime[] Read() => world.Run(() => new[]
        {
            world.Clock.Now.UtcDateTime,
            ServerTime.Instance.GetServerTime(),
            ServerTime.Instance.GetClientTime(),
            DatePrefsUtils.GetStandardTime(),
        });
        var before = Read();
        world.Run(LobbyOperations.JumpDay);
        Assert.All(Read().Zip(before), static pair => Assert.Equal(1, (pair.First - pair.Second).TotalDays, 3));
        world.Run(static () => ServerTime.Instance.RunGetServerTime(0));
        world.Tick(60);
        Assert.All(Read().Zip(before), static pair => Assert.Equal(1, (pair.First - pair.Second).TotalDays, 3));
        world.Run(static () => ServerTime.Instance.IsCheater = false);
        Assert.All(Read().Zip(before), static pair => Assert.Equal(0, (pair.First - pair.Second).TotalDays, 3));
    }

    /// What tests call in place of a player's hands. Who drives the game from outside gets nothing.
    [Fact]
    public void A_test_signs_in_once_and_never_decides_about_saves()
    {
        Open("--sign-in");
        Until(static () => TorvaneHelper.IsReady && PageManager.CurrentPage != null && !PageManager.IsChanging);
        Assert.True(world.Run(static () => DatasyncTestHelper.SetDummyDataConflictResolver()
            && DatasyncTestHelper.SocialLoginFacebook()
            && DatasyncTestHelper.SocialLoginApple()
            && !DatasyncTestHelper.CheckFennickInit()));
        Until(() => world.Root.FindAnywhere("SignInName") != null);
        Assert.False(world.Run(DatasyncTestHelper.IsSocialLoggedIn));
        world.Run(DatasyncTestHelper.SendToken);
        Until(DatasyncTestHelper.IsSocialLoggedIn);
        Assert.True(world.Run(DatasyncTestHelper.ConnectFennickOnFacebook));
        Until(DatasyncTestHelper.IsSyncInitialized);
        world.Tick(2);
        Assert.Null(world.Root.FindAnywhere("SignInName"));
        Assert.Empty(errors);

        using var window = new World(new WorldOptions { Time = new MachineTime() });
        Assert.False(
            window.Run(static () => DatasyncTestHelper.SocialLoginFacebook() || DatasyncTestHelper.SetDummyDataConflictResolver()));
    }

    /// A robot presses whatever it hasn't pressed yet, all keys, and holds the mouse in every way.
    [Fact]
    public void Players_never_meet_a_tool()
    {
        Open();
        Until(static () => PageManager.CurrentPage != null && !PageManager.IsChanging);
        world.Run(static () =>
        {
            DataManager.FixMissingClearedLevels(40);
            PageManager.Change("LevelPage");
        });
        Until(static () => PageManager.CurrentPage is LevelPage && !PageManager.IsChanging);
        HashSet<string> pressed = [], screens = [];
        var chance = new Random(7);
        for (var step = 0; step < 260; step++)
        {
            world.Tick(20);
            screens.Add(world.Run(static () => PopupManager.CurrentPopup?.GetName() ?? PageManager.CurrentPage!.GetName()));
            if (step % 8 == 0) TryKeysAndGestures();
            if (Next() is { } at) Press(at);
            else if (world.Run(static () => PopupManager.CurrentPopup == null && PageManager.CurrentPage is LevelPage))
                pressed.RemoveWhere(static p => p.StartsWith("LevelPage"));
            else Report(InputKind.KeyDown, key: Key.Escape);
            world.Tick();
            Report(InputKind.KeyUp, key: Key.Escape);
            world.Run(FindsNothing);
        }
        Assert.True(screens.Count > 24, string.Join(" ", screens));

        // A way out only when there's nothing else to try; he mustn't leave the game.
        Vector2? Next() => world.Run(() =>
        {
            var screen = PopupManager.CurrentPopup?.GetName() ?? PageManager.CurrentPage!.GetName();
            var open = world.Root.GetAllInChildren<Button>().Where(b => b.IsActive
                && b.AnswersTouch
                && !pressed.Contains($"{screen}/{b.Name}")
                && Pointer.Current.HitTest(b.Bounds.Center)?.GetInParents<Button>() == b);
            if (screen == "ExitPopup" || open.OrderBy(b => b is CloseButton ? 1 : chance.NextDouble()).FirstOrDefault() is not { } next)
                return (Vector2?)null;
            pressed.Add($"{screen}/{next.Name}");
            return next.Bounds.Center;
        });
    }

    void TryKeysAndGestures()
    {
        foreach (var key in Enum.GetValues<Key>().Where(static k => k is not (Key.None or Key.Escape)))
        {
            Report(InputKind.KeyDown, key: key);
            world.Tick();
            Report(InputKind.KeyUp, key: key);
        }
        foreach (var buttons in new int[][] { [3], [1, 3], [1, 2, 3] }) Hold(.6, buttons);
    }

    static void FindsNothing()
    {
        Assert.Null(Pad);
        Assert.Null(HotKeyHelper.HotKeyView);
        Assert.Empty(SettingPopup.DeveloperPanels);
        Assert.Equal(1, World.Current.Clock.Scale);
        var met = World.Current.Root.GetAllInChildren<object>(true)
            .Where(static o => o.GetType().Namespace!.StartsWith("Glintmoor.Game.Devtools")
                || o is SceneObject { Name: "Cheats" or "Developers" or "PlatformContextMenu" });
        Assert.Empty(met);
    }
}
