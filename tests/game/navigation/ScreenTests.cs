/*
 * Tests PageManager and PopupManager in a bare world, with small pages and popups that write what
 * they hear into `calls`. The constructor registers the popups A, B, C and Whole and adds the
 * pages One and Two, of which Two throws when it is entered. A test acts through Run or Press and
 * then compares Said, which lets the world go on, returns the notes and empties them. Logged
 * errors gather in `errors`, so a test can demand none or an exact number. xUnit makes a new
 * object for each test, so the world and both lists start fresh.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Tests.Navigation;

public sealed class ScreenTests : IDisposable
{
    readonly World world = new();
    readonly List<string> calls = [];
    readonly List<string> errors = [];

    /// <summary>
    /// xUnit calls this after the test. One test has disposed of the world itself by then, so a
    /// second Dispose must do no harm.
    /// </summary>
    public void Dispose() => world.Dispose();

    /// <summary>
    /// The managers and Input.Current are static and belong to a world, so the tests reach them
    /// from inside its Run.
    /// </summary>
    void Run(Action action) => world.Run(action);

    public ScreenTests() => Run(() =>
    {
        _ = Pointer.Current;
        _ = EscapeButtonHandler.Instance;
        Templates.Register(typeof(PopupManager).Assembly);
        Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add(line.Text); };
        // Each popup made from these templates gets the same list, so `calls` shows the order of
        // events across popups and pages.
        foreach (var name in new[] { "A", "B", "C" }) Templates.Register(name, () => TestPopup.Make(calls));
        Templates.Register("Whole", () => TestPopup.MakeWhole(calls));
        var one = new Canvas { Name = "One" }.With(new TestPage(calls));
        var two = new Canvas { Name = "Two" }.With(new TestPage(calls) { Fails = true });
        world.Add(new SceneObject { Children = [one, two] }.With(new PageParent()));
    });

    sealed class TestPage(List<string> calls) : PageHandler
    {
        public bool Fails { get; init; }
        public override void OnWillEnter(object? param)
        {
            calls.Add($"{Name} enters {param}");
            // The note is written before the exception, so "Two enters 2" appears even though
            // entering fails.
            if (Fails) throw new InvalidOperationException("on purpose");
        }
        public override void OnDidLeave() => calls.Add($"{Name} left");
        public override void OnEscape() => calls.Add($"{Name} escape");
    }

    sealed class TestPopup(List<string> calls) : BasePopupHandler
    {
        /// <summary>
        /// The answer that the opener gets when the popup is closed by Escape or by a click on the
        /// background.
        /// </summary>
        protected override object? DefaultCloseParam => "back";
        public static SceneObject Make(List<string> calls) =>
            new TestPopup(calls).Over(new PopupPanel(300, 200) { Children = [new Button("OK") { Name = "OK" }] });
        /// <summary>
        /// A popup as large as the whole screen, with no panel in the middle. The animation scales
        /// the same element that hangs in the canvas.
        /// </summary>
        public static SceneObject MakeWhole(List<string> calls)
        {
            var page = new Element { Width = 640, Height = 1136 };
            return new Canvas { Children = [page] }.With(new TestPopup(calls), new ScaleAnimation { _root = page });
        }
        public override void OnWillEnter(object? param)
        {
            base.OnWillEnter(param);
            calls.Add($"{Name} enters {param}");
        }
        public override void OnDidLeave() => calls.Add($"{Name} left");
    }

    /// <summary>
    /// Reading this has effects: it runs 40 ticks, enough for a popup to come or go, and then
    /// empties the notes. `_ = Said` therefore skips what has happened so far, and a second read
    /// returns only what came after the first.
    /// </summary>
    string Said
    {
        get
        {
            world.Tick(40);
            var said = string.Join(", ", calls);
            // The list is emptied and not replaced, since pages and popups hold on to this very
            // object.
            calls.Clear();
            return said;
        }
    }

    void Press(Key key)
    {
        Run(() =>
        {
            Input.Current.Report(new InputEvent(InputKind.KeyDown, default, Key: key));
            Input.Current.Report(new InputEvent(InputKind.KeyUp, default, Key: key));
        });
        world.Tick(40);
    }

    /// <summary>
    /// Opens inner members of Popup to the test: Say gives the answer as a button would, and Do
    /// runs a task through Once, which takes on one at a time.
    /// </summary>
    sealed class Asking : Popup<Asking, int>
    {
        public override SceneObject Tree() => Page(300, 200, null, false);
        public void Say(int answer) => Answer(answer);
        public Task Do(Func<Task> thing) => Flow.Run(() => Once(thing));
    }

    /// <summary>A player who waits for a shop or a video clicks again, and a failure mustn't leave the buttons dead.</summary>
    [Fact]
    public void A_popup_does_one_thing_at_a_time_and_is_free_again_when_it_fails()
    {
        // The constructor registers the templates of the game's assembly. Asking lives in the
        // tests' own one, which has to be added.
        Run(() => Templates.Register(typeof(Asking).Assembly));
        _ = world.Run(static () => Asking.Ask());
        world.Tick(40);
        var begun = 0;
        // The task isn't awaited, so two clicks can follow each other without a tick. `begun`
        // rises before the first await and thus counts at once whatever was let through.
        void Click() => Run(() => ((Asking)PopupManager.CurrentPopup!).Do(async () =>
        {
            begun++;
            await Wait.Seconds(1);
            throw new InvalidOperationException("on purpose");
        }));
        Click();
        Click();
        Assert.Equal(1, begun);
        // The first click's wait of one second is over after these ticks, and its exception has
        // been thrown. The third click must be let through again, which makes 2.
        world.Tick(70);
        Click();
        Assert.Equal(2, begun);
    }

    /// <summary>Otherwise the popup would stay for ever, since its buttons take only one click.</summary>
    [Fact]
    public void An_answer_isnt_lost_while_another_popup_comes()
    {
        Run(() => Templates.Register(typeof(Asking).Assembly));
        var answer = world.Run(static () => Asking.Ask());
        world.Tick(40);
        // Both calls happen in one Run without a tick between them, so the lower popup, at index
        // 0, answers while A is still on its way in.
        Run(static () =>
        {
            PopupManager.Show("A");
            ((Asking)PopupManager.GetOpenedPopups[0]).Say(7);
        });
        world.Tick(80);
        // Result would block on a task that hasn't ended, so this is checked first and the test
        // fails instead of hanging.
        Assert.True(answer.IsCompleted);
        Assert.Equal(7, answer.Result);
        Run(static () => Assert.Equal("A", PopupManager.CurrentPopup!.GetName()));
    }

    /// <summary>
    /// Takes a second to come in, which leaves time to dispose of the world halfway.
    /// </summary>
    sealed class Hesitating : Component, IPopupAnimation
    {
        public Task AnimationIn() => Wait.Seconds(1);
        public Task AnimationOut() => Task.CompletedTask;
    }

    [Fact]
    public void A_window_that_closes_while_a_popup_comes_is_no_error()
    {
        Run(() =>
        {
            Templates.Register("Slow", () => new Canvas().With(new TestPopup(calls), new Hesitating()));
            PopupManager.Show("Slow");
        });
        // Three ticks are enough for the popup to be entered and far too few for its animation to
        // end.
        world.Tick(3);
        Assert.Equal(["Slow enters "], calls);
        world.Dispose();
        Assert.Empty(errors);
    }

    [Fact]
    public void A_page_that_fails_or_isnt_there_never_leaves_a_dead_screen()
    {
        Run(() => PageManager.Change("One", 1));
        Assert.Equal("One enters 1", Said);
        Run(() => PageManager.Change("Nowhere"));
        Run(() => PageManager.Change("Two", 2));
        // One hasn't left for "Nowhere", which doesn't exist. It leaves when Two comes, and Two
        // becomes the current page in spite of its exception.
        Assert.Equal("One left, Two enters 2", Said);
        Run(static () => Assert.Equal("Two", PageManager.CurrentPage!.GetName()));
        // A change that fails must still give back every lock it took, or the Escape below would
        // reach nobody.
        Run(static () => Assert.False(PageManager.IsChanging || ScreenLock.IsLock || EscapeButtonHandler.Instance.LockCount != 0));
        Press(Key.Escape);
        Assert.Equal("Two escape", Said);
        // One error comes from the missing page and one from the exception in Two.
        Assert.Equal(2, errors.Count);
    }

    [Fact]
    public void Popups_stack_wait_in_line_and_answer_whoever_opened_them()
    {
        void Show(string name, object? param) => Run(() => PopupManager.Show(name, param, answer => calls.Add($"{name}={answer}")));
        Run(() => PageManager.Change("One"));
        Show("A", 1);
        // One was entered without a parameter, and null adds nothing to the text, hence the space
        // before the comma.
        Assert.Equal("One enters , A enters 1", Said);
        Show("B", 2);
        Run(() => PopupManager.Queue("C", 3, answer => calls.Add($"C={answer}")));
        // C is queued while A and B are open, so it isn't heard of yet.
        Assert.Equal("B enters 2", Said);

        // The lower popup closes, and the back key still belongs to the upper one.
        Run(() => PopupManager.CloseByName("A", "closed", true));
        Assert.Equal("A left, A=closed", Said);
        Press(Key.Escape);
        // The order matters: B is gone and its opener has the answer before the waiting C comes
        // in.
        Assert.Equal("B left, B=back, C enters 3", Said);

        // A click on the dark background does what the back key does.
        Run(() =>
        {
            // The panel of 300 by 200 in the middle of the screen reaches from 170 to 470 across
            // and from 468 to 668 down, so this point lies well outside it.
            Input.Current.Report(new InputEvent(InputKind.PointerDown, new(20, 20), Button: 1));
            Input.Current.Report(new InputEvent(InputKind.PointerUp, new(20, 20), Button: 1));
        });
        Assert.Equal("C left, C=back", Said);
        Press(Key.Escape);
        // With no popup left, Escape goes to the page.
        Assert.Equal("One escape", Said);
        Run(() => Assert.Equal((0, false, false), (PopupManager.GetPopupStackCount(), PopupManager.IsChanging, ScreenMultiLock.IsLock)));
        Assert.Empty(errors);
    }

    /// <summary>The upper popup may still be opening.</summary>
    [Theory, InlineData(1), InlineData(40)]
    public void Popups_whose_scene_goes_away_answer_nothing_and_leave_no_lock(int ticks)
    {
        void Show(string name) => Run(() => PopupManager.Show(name, null, answer => calls.Add($"{name}={answer ?? "nothing"}")));
        Run(() => PageManager.Change("One"));
        Show("A");
        world.Tick(40);
        Show("B");
        Run(() => PopupManager.Queue("C", null, answer => calls.Add($"C={answer ?? "nothing"}")));
        world.Tick(ticks);
        calls.Clear();
        Run(PopupManager.Clear);
        // Both open popups leave first, and then each opener is told null, including that of C,
        // which never came in. An opener that waits is thus not left hanging.
        Assert.Equal("A left, B left, A=nothing, B=nothing, C=nothing", Said);
        Run(() => Assert.Equal((0, false, false), (PopupManager.GetPopupStackCount(), PopupManager.IsChanging, ScreenMultiLock.IsLock)));
        Press(Key.Escape);
        Assert.Equal("One escape", Said);
        // The manager must be usable after Clear, so a popup is opened once more.
        Show("A");
        Assert.Equal("A enters ", Said);
    }

    [Fact]
    public void All_popups_go_also_one_that_opens_meanwhile()
    {
        Run(() => PageManager.Change("One"));
        // Closing A calls its opener, who shows B in the middle of CloseAll. B has to go as well,
        // which the Escape that reaches the page proves.
        Run(() => PopupManager.Show("A", null, _ => PopupManager.Show("B")));
        _ = Said;
        Run(() => PopupManager.CloseAll());
        _ = Said;
        Press(Key.Escape);
        Assert.Equal("One escape", Said);
    }

    [Fact]
    public void A_popup_that_was_asked_for_twice_comes_twice_also_after_another_one()
    {
        Run(() => PopupManager.Show("A", null, _ => PopupManager.Show("B")));
        // A second A waits in line while the first is still open. It must not be taken for the
        // same popup and dropped.
        Run(() => PopupManager.Queue("A", 2));
        _ = Said;
        Run(() => PopupManager.CloseByName("A", destroy: true));
        // B is shown by the answer to A and so comes before the A that waits. That one follows
        // when B closes, with its own parameter 2.
        Assert.Equal("A left, B enters ", Said);
        Press(Key.Escape);
        Assert.Equal("B left, A enters 2", Said);
        Press(Key.Escape);
        Assert.Equal("A left", Said);
        Assert.Empty(errors);
    }

    [Fact]
    public void Whoever_awaits_a_popup_always_goes_on()
    {
        Task<object?> first = null!, second = null!, missing = null!;
        Run(() =>
        {
            first = PopupManager.ShowAsync("A");
            second = PopupManager.ShowAsync("B");
            missing = PopupManager.ShowAsync("Nowhere");
        });
        world.Tick(40);
        // B was asked for in the same moment as A, and "Nowhere" has no template. Both tasks must
        // end by themselves, while A's goes on waiting for its answer.
        Assert.True(second.IsCompletedSuccessfully && missing.IsCompletedSuccessfully);
        var queued = world.Run(() => PopupManager.QueueAsync("C"));
        Run(() => PopupManager.CloseImmediate("now"));
        world.Tick(5);
        // The open popup passes on "now", and the one that still waited in line gets null. Neither
        // task may stay unfinished, since Result would then block.
        Assert.Equal(("now", null), (first.Result, queued.Result));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void It_stays_dark_from_one_popup_to_the_next_and_gets_light_softly_after_the_last(bool isOverWholePage)
    {
        // Multiplies the opacities from the part up to the root, as each parent fades its
        // children. A hidden part counts as 0: a shade of .8 below a parent at .5 shows with .4,
        // and below a hidden one not at all.
        static float Opacity(SceneObject? part) =>
            part == null ? 1 : part is Visual { IsShown: false } ? 0 : part.Opacity * Opacity(part.Parent);
        // Takes the darkest single shade and not the sum, and 0 if there is none.
        float Darkness() =>
            world.Run(() => world.Root.GetAllInChildren<Shade>().Select(static s => s.Tint.A * Opacity(s)).DefaultIfEmpty().Max());
        if (isOverWholePage) Run(static () => PopupManager.Show("Whole"));
        world.Tick(40);
        // B is shown by the answer to A, so one popup goes while the next comes.
        Run(() => PopupManager.Show("A", _ => PopupManager.Show("B")));
        world.Tick(40);
        var dark = Darkness();
        Run(() => PopupManager.Close());
        for (var tick = 0; tick < 40; tick++)
        {
            // Measured at every tick, because a flicker between the two popups would last just a
            // few of them.
            Assert.Equal(dark, Darkness(), .02f);
            world.Tick();
        }
        Run(() => Assert.Equal("B", PopupManager.CurrentPopup?.GetName()));
        Run(() => PopupManager.Close());
        for (var tick = 0; tick < 40; tick++)
        {
            var before = Darkness();
            world.Tick();
            // From one tick to the next it may get lighter by .1 at most and must not get darker
            // again. It has to end at exactly 0, even with the popup "Whole" still open below.
            Assert.InRange(Darkness(), before - .1f, before);
        }
        Assert.Equal(0, Darkness());
    }
}
