using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Devtools.CheatPad;
using Glintmoor.Game.Devtools.CheatPad.Testautomator;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Devtools;

/// <summary>The developers' pad: a developer can use it, a player never finds it.</summary>
public sealed class PadTests : IDisposable
{
    readonly WholeGame game = new() { IsOnline = true, Settings = { ["test_access_token"] = "Wren" } };

    public void Dispose() => game.Dispose();

    void Open(string arguments = "")
    {
        game.Arguments = arguments;
        game.Open();
    }

    void Report(InputKind kind, int button = 1, Key key = Key.None, Vector2? at = null) =>
        Input.Current.Report(new InputEvent(kind, at ?? Input.Current.Pointer, button, key));

    void Hold(double seconds, params int[] buttons)
    {
        foreach (var button in buttons) Report(InputKind.PointerDown, button);
        game.Tick((int)(seconds * 60));
        foreach (var button in buttons) Report(InputKind.PointerUp, button);
        game.Tick(2);
    }

    void Press(Vector2 at)
    {
        foreach (var kind in new[] { InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp }) Report(kind, at: at);
        game.Tick(2);
    }

    static CheatPadObject? Pad => CheatPadManager.Instance.CheatPadObject;

    [Fact]
    public void Every_shortcut_does_what_it_says_or_says_why_it_cannot()
    {
        Open("--developer");
        game.Until(static () => HotKeyHelper.HotKeyView != null && IsAt(nameof(LevelPage)));
        DataManager.FixMissingClearedLevels(30);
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
            Assert.Equal(opens, Pad!.IsOpen);
            CheatPadManager.Instance.CloseCheatPad();
        }
        string? said = null;
        Shortcut.Said += text => said = text;
        var seen = new HashSet<string>();
        foreach (var info in CheatManager.Instance.GetCheatInfos())
        {
            said = null;
            info.Run();
            for (var i = 0; i < 200 && said == null; i++)
            {
                game.Tick();
                Thread.Sleep(1);
            }
            Assert.True(said != null || info.method.Name == nameof(LobbyOperations.MoveToChallengePage), info.attribute.ButtonName);
            seen.Add(info.attribute.ButtonName);
        }
        Assert.True(
            seen.Count == 28 && seen.Contains("Rich Guy") && seen.Contains("Add PM Progress 3") && seen.Contains("CompleteTodayMission"),
            string.Join(", ", seen));
        CheatPadManager.Instance.OpenCheatPad();
        game.Press("SolverTab");
        Pad!.Object.GetAllInChildren<TextField>().Find(static f => f.Name == "LevelsField")!.Text = "9999,x";
        game.Press("Solve");
        Assert.StartsWith($"Write levels from 1 to {Root.Data!.TotalLevelCount},", said);
        Assert.Empty(game.Errors);
    }

    /// <summary>The services' clock and all clocks of the game move by the same time.</summary>
    [Fact]
    public void A_jump_moves_every_clock_by_one_day()
    {
        Open("--developer");
        game.Until(static () => ServerTime.Instance.IsValidServerTime);
        DateTime[] Read() =>
        [
            game.Now.UtcDateTime,
            ServerTime.Instance.GetServerTime(),
            ServerTime.Instance.GetClientTime(),
            DatePrefsUtils.GetStandardTime(),
        ];
        var before = Read();
        LobbyOperations.JumpDay();
        Assert.All(Read().Zip(before), static pair => Assert.Equal(1, (pair.First - pair.Second).TotalDays, 3));
        ServerTime.Instance.RunGetServerTime(0);
        game.Tick(60);
        Assert.All(Read().Zip(before), static pair => Assert.Equal(1, (pair.First - pair.Second).TotalDays, 3));
        ServerTime.Instance.IsCheater = false;
        Assert.All(Read().Zip(before), static pair => Assert.Equal(0, (pair.First - pair.Second).TotalDays, 3));

        game.Arguments = "--developer --date=2027-01-08T09:00";
        game.Restart();
        Assert.Equal(new(2027, 1, 8), ServerTime.Instance.GetClientTime().Date);
        LobbyOperations.JumpDay();
        LobbyOperations.JumpDay();
        game.Arguments = "--developer";
        game.Restart();
        Assert.Equal(1, TimeSpan.FromSeconds(ClientTime.JumpSec).TotalDays);
    }

    /// <summary>Methods that tests call in place of a player's clicks. In a game that runs in real time they do nothing.</summary>
    [Fact]
    public void A_test_signs_in_once_and_never_decides_about_saves()
    {
        Open("--sign-in");
        game.Until(static () => TorvaneHelper.IsReady && PageManager.CurrentPage != null && !PageManager.IsChanging);
        Assert.True(DatasyncTestHelper.SetDummyDataConflictResolver()
            && DatasyncTestHelper.SocialLoginFacebook()
            && DatasyncTestHelper.SocialLoginApple()
            && !DatasyncTestHelper.CheckFennickInit());
        game.Until(() => game.World.Root.FindAnywhere("SignInName") != null);
        Assert.False(DatasyncTestHelper.IsSocialLoggedIn());
        DatasyncTestHelper.SendToken();
        game.Until(DatasyncTestHelper.IsSocialLoggedIn);
        Assert.True(DatasyncTestHelper.ConnectFennickOnFacebook());
        game.Until(DatasyncTestHelper.IsSyncInitialized);
        game.Tick(2);
        Assert.Null(game.World.Root.FindAnywhere("SignInName"));
        Assert.Empty(game.Errors);

        using var window = new World(new WorldOptions { Time = new MachineTime() });
        Assert.False(
            window.Run(static () => DatasyncTestHelper.SocialLoginFacebook() || DatasyncTestHelper.SetDummyDataConflictResolver()));
    }

    /// <summary>A robot presses whatever it hasn't pressed yet, all keys, and holds the mouse in every way.</summary>
    [Fact]
    public void Players_never_meet_a_tool()
    {
        Open();
        game.Until(static () => PageManager.CurrentPage != null && !PageManager.IsChanging);
        DataManager.FixMissingClearedLevels(40);
        PageManager.Change(nameof(LevelPage));
        game.UntilAt(nameof(LevelPage));
        HashSet<string> pressed = [], screens = [];
        var chance = new Random(7);
        for (var step = 0; step < 260; step++)
        {
            game.Tick(20);
            screens.Add(PopupManager.CurrentPopup?.GetName() ?? PageManager.CurrentPage!.GetName());
            if (step % 8 == 0) TryKeysAndGestures();
            if (Next() is { } at) Press(at);
            else if (PopupManager.CurrentPopup == null && PageManager.CurrentPage is LevelPage)
                pressed.RemoveWhere(static p => p.StartsWith("LevelPage"));
            else
            {
                // The robot leaves each level the same way, so it may press these buttons again.
                if (PopupManager.CurrentPopup == null) pressed.RemoveWhere(static p => p.StartsWith("PausePopup") || p.StartsWith("IngameExit"));
                Report(InputKind.KeyDown, key: Key.Escape);
            }
            game.Tick();
            Report(InputKind.KeyUp, key: Key.Escape);
            FindsNothing();
        }
        Assert.True(screens.Count > 24, string.Join(" ", screens));

        // The place of a button that wasn't pressed yet, with those that
        // close a screen last. None in `ExitPopup`, which would end the game.
        Vector2? Next()
        {
            var screen = PopupManager.CurrentPopup?.GetName() ?? PageManager.CurrentPage!.GetName();
            var open = game.World.Root.GetAllInChildren<Button>().Where(b => b.IsActive
                && b.AnswersTouch
                && !pressed.Contains($"{screen}/{b.Name}")
                && Pointer.Current.HitTest(b.Bounds.Center)?.GetInParents<Button>() == b);
            if (screen == "ExitPopup" || open.OrderBy(b => b is CloseButton ? 1 : chance.NextDouble()).FirstOrDefault() is not { } next)
                return null;
            pressed.Add($"{screen}/{next.Name}");
            return next.Bounds.Center;
        }
    }

    void TryKeysAndGestures()
    {
        foreach (var key in Enum.GetValues<Key>().Where(static k => k is not (Key.None or Key.Escape)))
        {
            Report(InputKind.KeyDown, key: key);
            game.Tick();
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
