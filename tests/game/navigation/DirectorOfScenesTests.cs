/*
 * Tests the static director Scene on a small tree made by hand: scenes S0 to S12, popups A to C
 * and one overlay. Run builds the tree in a fresh World, prepares the game and hands the test that
 * world and a finder by name, which also finds inactive objects. A Screen on each member notes the
 * calls it hears, so that a test can compare their order. Scene is steered through static members
 * such as TransitionName and Interstitials, which have to be set before the change or popup they
 * are meant for. Transitions need ticks of the world, whereas popups open and close within the
 * call.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Navigation;

/// <summary>`Scene`, the director whose scenes, popups and overlays lie below three root objects.</summary>
public class DirectorOfScenesTests
{
    // Notes which of its methods are called.
    sealed class Screen : Component, IGameScene, IPopupWnd, IUIOverlay
    {
        public List<string> Heard { get; } = [];
        public void DoDataExchange() => Heard.Add("data");
        public void OnEnterScene(object? param) => Heard.Add("enter");
        public void OnLeaveScene() => Heard.Add("leave");
        /// <summary>
        /// The text of the parameter is kept unless it is a scene object: "waited" is noted as
        /// "enter waited", and null as "enter " with a space at the end.
        /// </summary>
        public void OnEnterPopup(object? param) => Heard.Add(param is SceneObject ? "enter" : $"enter {param}");
        public void OnLeavePopup() => Heard.Add("leave");
        /// <summary>
        /// Calls to overlays aren't noted, so Heard holds what a scene or popup was told.
        /// </summary>
        public void OnEnterUIOveray(object? param) { }
        public void OnLeaveUIOveray() { }
        public void OnEscape() => Heard.Add("escape");
    }

    /// <summary>
    /// Builds what the director works on: a camera whose depth it reads and sets, and a "curtain"
    /// that starts inactive and is switched on while the member is covered or changing.
    /// </summary>
    static SceneObject Member(string name, float depth = 0) => new SceneObject
    {
        Name = name,
        Children = [new Camera { Name = "cam", Depth = depth }, new SceneObject { Name = "curtain", Active = false }.With(new Collider())],
    }.With(new Screen());

    static void Run(Action<World, Func<string, SceneObject>> test)
    {
        using var world = new World();
        world.Run(() =>
        {
            // Listening begins before Prepare, so an error during the start trips the assertion as
            // well.
            Log.Written += static line => Assert.True(line.Kind < LogKind.Error, line.Text);
            Startup.Prepare(with: Toolbox.Bring);
            var all = new SceneObject
            {
                Children =
                [
                    new SceneObject
                    {
                        // Thirteen scenes are more than the ten that the history keeps, so the
                        // oldest can be pushed out.
                        Name = Scene.kGameSceneName,
                        Children = [.. Enumerable.Range(0, 13).Select(static i => Member($"S{i}"))],
                    },
                    new SceneObject { Name = Scene.kPopupWndName, Children = [Member("A"), Member("B"), Member("C")] },
                    new SceneObject { Name = Scene.kUIOverlayName, Children = [Member("Bar", 2)] },
                ],
            };
            world.Add(all);
            test(world, name => all.FindAnywhere(name)!);
        });
    }

    [Fact]
    public void It_remembers_the_last_ten_scenes_and_leads_back_through_them() => Run(static (world, find) =>
    {
        (Scene.SceneChangeTime, Scene.TransitionName) = (-3, "Delay");
        // There is no tick between the changes. With the time and transition set above, each one
        // is finished when ChangeTo returns.
        for (var i = 0; i < 12; i++) Scene.ChangeTo($"S{i}");
        Assert.Equal(["data", "enter", "leave"], find("S0").Get<Screen>()!.Heard);
        Assert.Equal("S11", Scene.CurrentScene()!.Name);
        var way = new List<string>();
        while (Scene.Back()) way.Add(Scene.CurrentScene()!.Name);
        // After twelve changes S11 is current and S0 to S10 lie behind it. Ten are kept, so S0 has
        // dropped out, and Back leads from S10 down to S1 before it returns false.
        Assert.Equal(Enumerable.Range(1, 10).Select(static i => $"S{i}").Reverse(), way);
        Assert.Empty(Scene.History);
    });

    [Theory]
    [InlineData("Fade"), InlineData("Delay"), InlineData("Spotlight"), InlineData("StarSpotlight")]
    [InlineData("HexagonSpotlight"), InlineData("Custom")]
    public void Each_way_covers_the_change_and_gives_the_screen_back(string way) => Run((world, find) =>
    {
        Scene.ChangeTo("S0");
        world.Tick(120);
        Scene.TransitionName = way;
        Scene.ChangeTo("S1");
        world.Tick(20);
        // In the middle of the transition the old scene is still shown, under its curtain and with
        // input locked. After 120 ticks in all, the new one must have taken over with its curtain
        // off.
        Assert.True(Scene.IsSceneChanging && Scene.IsLocked && find("S0").Active && find("curtain").Active);
        world.Tick(100);
        Assert.True(
            !Scene.IsSceneChanging && !Scene.IsLocked && !find("S0").Active && find("S1").Active && !find("S1").Find("curtain")!.Active);
        // A spotlight that is missing and one that is inactive both count as 0. What matters is
        // that none stays in front of the new scene.
        Assert.Equal(0, world.Root.Find(GUISceneSpotlight.kSpotlightTag) is { Active: true } ? 1 : 0);
    });

    [Fact]
    public void Popups_lie_above_each_other_and_those_that_wait_come_one_by_one() => Run(static (world, find) =>
    {
        Scene.ChangeTo("S0");
        world.Tick(120);
        var answers = new List<object?>();
        Scene.ShowPopup("A", null, answers.Add);
        // B waits until no popup is open. C is shown directly, so it comes at once above A
        // although it was asked for later.
        Scene.QueuePopup("B", "waited", answers.Add);
        Scene.ShowPopup("C", null, answers.Add);
        // A popup's camera is one above the highest scene or overlay, and the next popup's one above that.
        Assert.Equal((3f, 4f), (Scene.GetCamera(find("A"))!.Depth, Scene.GetCamera(find("C"))!.Depth));
        // The covered popup has its curtain on, the top one doesn't.
        Assert.True(find("A").Find("curtain")!.Active && !find("C").Find("curtain")!.Active);
        Scene.ClosePopup("C", 1);
        // A is still open, so closing C isn't enough to let B in.
        Assert.False(Scene.IsPopupOpen("B"));
        Scene.ClosePopup("A", 2);
        // The highest camera among scenes and overlays is that of Bar, at 2. B is the lowest popup
        // now and gets 2 + 1 = 3, as A did.
        Assert.Equal(("B", 3f), (Scene.CurrentPopup()!.Name, Scene.GetCamera(find("B"))!.Depth));
        Assert.Equal(["data", "enter waited"], find("B").Get<Screen>()!.Heard);
        Scene.Escape();
        Scene.ClosePopup("B", 3);
        Assert.Equal([1, 2, 3], answers);
        Assert.True(!Scene.IsPopupOpen() && !find("S0").Find("curtain")!.Active);
        // Escape tells the popup and leaves the closing to it, so B was closed by its own call.
        // That adds "leave" as the last entry and makes "escape" the one before it.
        Assert.Equal("escape", find("B").Get<Screen>()!.Heard[^2]);
    });

    // An advertisement that comes before the popup `zone`, or in place of the transition to the scene `zone`.
    sealed class Ads(string zone) : IInterstitials
    {
        /// <summary>
        /// Holds the director's callback until the test calls it, as if the player had closed the
        /// advertisement. Once it is set, no further advertisement is offered.
        /// </summary>
        public Action? Closed;
        public bool IsRich => false;
        public bool IsPossibleToShowInterstitial(string asked, bool isEnter) => Closed == null && isEnter && asked == zone;
        public void ShowInterstitial(string shown, bool isEnter, Action closed) => Closed = closed;
    }

    [Fact]
    public void A_popup_waits_for_an_advertisement_and_a_scene_doesnt() => Run(static (world, find) =>
    {
        Scene.ChangeTo("S0");
        world.Tick(120);
        var before = new Ads("A");
        Scene.Interstitials = before;
        Scene.ShowPopup("A");
        Assert.False(find("A").Active);
        before.Closed!();
        Assert.True(find("A").Active);
        Scene.ClosePopup("A");
        var between = new Ads("S1");
        Scene.Interstitials = between;
        Scene.ChangeTo("S1");
        world.Tick(4);
        // Closed is set but hasn't been called, and the new scene is there and unlocked all the
        // same.
        Assert.True(between.Closed != null && find("S1").Active && !Scene.IsLocked);
    });

    [Fact]
    public void Another_set_of_scenes_takes_over()
    {
        Run(static (world, find) =>
        {
            Templates.Register("Other", static () => new SceneObject { Children =
            [
                new SceneObject { Name = Scene.kGameSceneName, Children = [Member("New")] },
                new SceneObject { Name = Scene.kPopupWndName },
                new SceneObject { Name = Scene.kUIOverlayName },
            ] });
            Scene.ChangeTo("S0");
            world.Tick(120);
            // The old scene is kept in a variable, since it has to be asked about after it has
            // been destroyed.
            var old = find("S0");
            Scene.ChangeEngineScene("Other", "New");
            world.Tick(60);
            // After 60 ticks the loading has begun and isn't done. The whole change is checked 240
            // ticks later.
            Assert.InRange(Scene.LoadingProgress, .3f, .8f);
            world.Tick(240);
            Assert.Equal(("New", true, false), (Scene.CurrentScene()!.Name, old.IsDestroyed, Scene.IsSceneChanging));
        });
    }
}
