/*
 * Six exhibits about gestures, pages, wobbling, chains and waiting. The two built on `StageMap`
 * listen to the whole screen: `Begin` adds their handlers to the static events of `InputManager`,
 * and `End` must remove the same ones. The others answer presses on their own `Touch` or buttons.
 * Several also repeat their show through `Every`, so that something happens without a hand.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class GesturesRoom
{
    public static Exhibit[] Exhibits =>
    [
        new SecretSigns(),
        new FollowingTheHand(),
        new ThreeActs(),
        new JellyJewels(),
        new RowAfterRow(),
        new OneMoment(),
    ];
}

/// <summary>An exhibit with a small map of the whole stage.</summary>
abstract class StageMap(string title, string use, params string[] names) : Exhibit(title, use, names)
{
    protected const float Zoom = .136f;
    protected Card Map { get; } = new("inset") { Width = Camera.Stage.X * Zoom, Height = Camera.Stage.Y * Zoom, TakesTouch = false };
    /// <summary>
    /// Stage positions count from a corner, map positions from the middle: the middle of the stage
    /// becomes 0, 0.
    /// </summary>
    protected static Vector2 OnMap(Vector2 stage) => (stage - Camera.Stage / 2) * Zoom;
}

sealed class SecretSigns() : StageMap("Secret signs", "Draw a Z over the whole screen, and something happens.", nameof(InputPatternManager))
{
    /// <summary>
    /// Digits lie as on a number pad, with 7, 8, 9 on top. 7-8-9, 5, 1-2-3 therefore draws a Z.
    /// </summary>
    const string Sign = "7895123";
    /// <summary>
    /// `spots[i]` stands for digit `i + 1`; `Light` relies on that.
    /// </summary>
    readonly Image[] spots = [.. Enumerable.Range(0, 9)
        .Select(static i => new Image("radio-off") { Position = PlaceOf(i + 1), Width = 22, Height = 22, TakesTouch = false })];
    readonly Image guide = new("fx-spark") { Width = 40, Height = 40, TakesTouch = false };
    readonly Glint glint = new(70) { X = -95, TakesTouch = false };

    /// <summary>
    /// Whole-number division gives column and row: 7 becomes -1, 1 at the upper left, 5 becomes 0,
    /// 0. Neighbours are a third of the map apart.
    /// </summary>
    static Vector2 PlaceOf(int digit) => new Vector2((digit - 1) % 3 - 1, (digit - 1) / 3 - 1) * Camera.Stage / 3 * Zoom;

    protected override Element Tree() => new() { Children = [Map, .. spots, guide, glint] };

    protected override void Begin()
    {
        InputPatternManager.Instance.viewCamera = Scene.SceneCamera;
        InputPatternManager.RegisterPattern(Sign, Recognise);
        InputManager.onMouseDrag += Light;
        InputManager.onMouseUp += Darken;
        // The sign begins with 7, so the guide waits there before it moves. A round takes .5 + 7 ×
        // .3 + .6 = 3.2 seconds.
        guide.Position = PlaceOf(7);
        var way = TweenVerbs.Sequence(guide).AppendInterval(.5);
        foreach (var digit in Sign) way.Append(guide.MoveTo(PlaceOf(digit - '0'), .3).SetEase(Ease.InOutSine));
        way.AppendInterval(.6).SetLoops(-1);
    }

    void Light(Vector2 _)
    {
        // A spot is lit while its digit is in the pattern drawn so far, in whatever order it was
        // reached.
        for (var i = 0; i < 9; i++)
            spots[i].Sprite = Sprites.Find(InputPatternManager.Instance.pattern.Contains((char)('1' + i)) ? "radio-on" : "radio-off");
    }

    void Darken(Vector2 _)
    {
        foreach (var spot in spots) spot.Sprite = Sprites.Find("radio-off");
    }

    void Recognise()
    {
        glint.Cheer();
        Say("Open, sesame!");
    }

    protected override void End()
    {
        // Needs the same sign and method as in `Begin`. It comes before the manager's object is
        // destroyed below.
        InputPatternManager.UnRegisterPattern(Sign, Recognise);
        InputManager.onMouseDrag -= Light;
        InputManager.onMouseUp -= Darken;
        InputPatternManager.Instance.Object.Destroy();
    }
}

sealed class FollowingTheHand() : StageMap("Following the hand", "Presses and drags are heard wherever they are.", nameof(InputManager))
{
    readonly Image hand = new("glint") { Width = 44, Height = 44, TakesTouch = false };
    readonly Label word = new("Press anywhere", TextStyle.Label.At(17)) { X = -92, Width = 82, Wraps = true };
    readonly Ring ring = new() { Radius = Curve.From(6).To(34, .5f), Width = 9, Tint = "#ffc23a" };

    protected override Element Tree() => new() { Children = [Map, ring, hand, word] };

    protected override void Begin()
    {
        InputManager.Instance.Idle();
        InputManager.onMouseDown += Down;
        InputManager.onMouseDrag += Drag;
        InputManager.onMouseUp += Up;
        InputManager.onEscape += Back;
        Wander();
    }

    void Wander()
    {
        word.Text = "Press anywhere";
        // Four points on the stage, brought to the map. The hand goes there and back between them
        // until a press stops it.
        var all = new[] { new Vector2(150, 900), new(500, 700), new(320, 250), new(140, 420) }.Select(OnMap).ToArray();
        hand.FollowPath(all, 6, world: false).SetEase(Ease.Linear).SetLoops(-1, LoopKind.BackAndForth);
    }

    void Down(Vector2 at)
    {
        // Stops the wandering, and also the call that `Up` has planned for later, as both are
        // bound to `hand`.
        Tweens.Current.KillTarget(hand);
        hand.Position = ring.Position = OnMap(at);
        ring.Play();
        word.Text = "Down";
    }

    void Drag(Vector2 at) => (hand.Position, word.Text) = (OnMap(at), "Drag");

    void Up(Vector2 at)
    {
        word.Text = "Up";
        // Bound to `hand`, so a new press within 1.2 seconds keeps `Wander` from taking the hand
        // away.
        TweenVerbs.Later(1.2, Wander, hand);
    }

    void Back() => word.Text = "Back key";

    protected override void End()
    {
        // Static events would go on calling an exhibit that is gone, so the handlers are taken off
        // before the manager is destroyed.
        InputManager.onMouseDown -= Down;
        InputManager.onMouseDrag -= Drag;
        InputManager.onMouseUp -= Up;
        InputManager.onEscape -= Back;
        InputManager.Instance.Object.Destroy();
    }
}

sealed class ThreeActs() : Exhibit(
    "One page at a time",
    "Pages that come together wait behind one another. Press!",
    nameof(Scene.PopupItem),
    nameof(ViewPopupResponder),
    nameof(UIView))
{
    readonly Card[] pages = [.. Enumerable.Range(1, 3).Select(static i => new Card
    {
        Width = 104, Height = 124, TakesTouch = false,
        Children = [new Label(i.ToString(System.Globalization.CultureInfo.InvariantCulture), TextStyle.Heading.At(46))],
    })];
    /// <summary>
    /// Index of the page now in front.
    /// </summary>
    int first;

    /// <summary>
    /// Later children lie in front, so the pages are added in reverse to have page 1 on top.
    /// </summary>
    protected override Element Tree() => new Touch { Pressed = _ => Show(), Children = [.. pages.Reverse()] };

    protected override void Begin() => Every(1.8, Next);

    // Puts the first page behind the others, which move up.
    void Next()
    {
        for (var i = 0; i < 3; i++)
        {
            // Place 0 is the front. The first page goes to place 2, the second to 0 and the third
            // to 1. Place 0 lies at -26, 10 in full size, place 2 at 26, -10 at .8.
            var (page, place) = (pages[(first + i) % 3], (i + 2) % 3);
            if (i == 0) page.SiblingIndex = 0;
            page.MoveTo(new(-26 + 26 * place, 10 - 10 * place), .45).SetEase(Ease.OutBack);
            page.ScaleTo(1 - .1f * place, .45);
        }
        first = (first + 1) % 3;
    }

    static void Show()
    {
        // While pages are being shown a press does nothing, so the queue can't pile up.
        if (!Theatre.IsFree) return;
        string[] texts = ["This page was shown.", "This one waited behind the first.", "And this one behind the second. That's all!"];
        // Queues the pages in one go, without waiting; they come one after another from the queue.
        foreach (var (act, text) in Leaflet.Acts.Zip(texts)) Scene.QueuePopup(act, new Leaflet.Text(act, text, nameof(Scene.PopupItem)));
    }
}

sealed class JellyJewels()
    : Exhibit("Jelly", "They wobble as long as they're seen. Press for one more!", nameof(PuddingAnimation), nameof(Widget))
{
    const int Most = 7;

    // One place more than `Most` jewels need, so that one is always free.
    static readonly Vector2[] places =
        [.. Enumerable.Range(0, Most + 1).Select(static i => new Vector2((i % 4 - 1.5f) * 65, i < 4 ? -76 : 2))];
    /// <summary>
    /// Oldest first. The place is kept beside the jewel, because the jewel itself is still on its
    /// way while it falls.
    /// </summary>
    readonly Queue<(SceneObject Jewel, Vector2 Place)> jewels = [];
    /// <summary>
    /// Set by `Tree`, which must have run before `Begin` drops the first jewels into it.
    /// </summary>
    Element? stage;

    protected override Element Tree() => stage = new Touch { Pressed = Drop };

    protected override void Begin()
    {
        for (var i = 0; i < 3; i++) Drop(places[i]);
    }

    // Drops a new jewel into the free place nearest to `at`.
    void Drop(Vector2 at)
    {
        // No widget, no jewel: the queue stays as it was.
        if (Widget.Create<JellyHandler>() is not { } jelly) return;
        var jewel = jelly.Object;
        jewel.SetParent(stage);
        // Places are compared by value, which is exact here because they're copied from `places`.
        var place = places.Except(jewels.Select(static j => j.Place)).MinBy(p => Vector2.Distance(p, at));
        jewel.Position = new(place.X, Stage.Y);
        // Falls from above and starts to wobble only on landing, since both would otherwise act on
        // it at once.
        jewel.MoveTo(place, .35).SetEase(Ease.InQuad).OnComplete(() => PuddingAnimation.Do(jewel));
        jewels.Enqueue((jewel, place));
        // The eighth jewel pushes out the oldest, which frees a place for the next one.
        if (jewels.Count > Most) jewels.Dequeue().Jewel.Destroy();
    }
}

/// <summary>A wobbling jewel in a random colour.</summary>
sealed class JellyHandler : Component
{
    /// <summary>
    /// The pivot is at the foot, so the jewel stays on the ground while it's squeezed to .84 of its
    /// height.
    /// </summary>
    [Template("widgets/Jelly")]
    static SceneObject Layout() => new Image($"block_{World.Current.Effects.Pick(["b", "g", "o", "p", "r", "y"])}")
    {
        Width = 64, Height = 64, TakesTouch = false, Pivot = new(.5f, 0),
    }
        .With(new JellyHandler(), new PuddingAnimation { targetScale = new(1.16f, .84f), duration = .7f });
}

sealed class RowAfterRow() : Exhibit("Row after row", "Buttons pop up in a chain whenever their page appears.", nameof(ChainPopBuilder))
{
    readonly Grid keys = new() { Columns = 5, Cell = new(46), Spacing = 5 };
    static readonly string[] icons =
    [
        "icon-home", "icon-star", "icon-gift", "icon-heart", "icon-map", "icon-crown", "icon-bell", "icon-mail", "icon-flag",
        "icon-clock", "icon-user", "icon-trophy", "icon-chat", "icon-search", "icon-music",
    ];

    protected override Element Tree()
    {
        foreach (var icon in icons) keys.Add(new IconButton(icon, 46) { Clicked = Press });
        return keys.With(new ChainPopBuilder { popIntervalSec = .25f });
    }

    protected override void Begin() => Every(3, Again);

    void Press()
    {
        Again();
        Say("Once more");
    }

    void Again()
    {
        // Going off and on again within one call makes the page appear anew, which starts the
        // chain from the beginning.
        keys.Active = false;
        keys.Active = true;
    }
}

sealed class OneMoment() : Exhibit("One moment", "Says that the game is busy. Press for the whole room!", nameof(MessageBlock))
{
    const int InFront = 100;
    readonly Camera small = new() { HalfHeight = 70 };
    readonly Card phone = new("card") { Width = 98, Height = 166, TakesTouch = false };

    protected override Element Tree() => new Touch
    {
        Pressed = _ => Flow.Run(Wait),
        Children =
        [
            phone,
            new Image("block_b") { Y = 36, Width = 40, Height = 40, TakesTouch = false },
            new Image("block_r") { Y = -44, Width = 40, Height = 40, TakesTouch = false },
            small,
        ],
    };

    static MessageBlock Make(string text, float size)
    {
        var block = new MessageBlock
        {
            plane = new MeshFilter { Mesh = Mesh.Quad(Box.Around(default, Vector2.One)), Tint = Engine.Ui.Shade.Night },
            circle = new Image("spinner") { Width = .42f, Height = .42f, TakesTouch = false },
            message = new Label(text, TextStyle.Label.At(size)),
            fadeTarget = .8f,
        };
        // Built inactive and added to the world, not to the exhibit's tree. Whoever calls `Make`
        // shows it.
        var all = new Element { Active = false, Order = InFront, Children = [block.plane, block.circle, block.message] };
        World.Current.Add(all.With(block));
        return block;
    }

    protected override void Begin()
    {
        var own = Make("Busy", 9);
        // Visible for 2 of every 3.2 seconds, so it's hidden before it's shown again.
        Every(3.2, () =>
        {
            own.Show(small);
            TweenVerbs.Later(2, own.Hide, this);
        });
    }

    static async Task Wait()
    {
        // Without a free theatre or a camera it leaves before anything is made or locked.
        if (!Theatre.IsFree || Scene.SceneCamera is not { } camera) return;
        var block = Make("One moment...", 3);
        Scene.Lock();
        block.Show(camera);
        // `Wait` alone would mean this method, hence the longer name. The scene stays locked until
        // the block is gone.
        await Engine.Wait.Seconds(1.6);
        block.Hide();
        block.Object.Destroy();
        Scene.Unlock();
    }
}
