/*
 * Shows moving things as six exhibits, and lists them, newly built at each read. Each exhibit
 * hands its title, its description and the names of what it shows to the base class, builds its
 * elements in Tree, and keeps in fields whatever later callbacks have to change. Where there is a
 * Begin, it starts the repeating work, and a press on the stage starts or changes the same work by
 * hand. As timer and press can overlap, LampsInTurn numbers its runs and CoinWithASpark holds a
 * flag while a coin is in the air.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class MotionRoom
{
    public static Exhibit[] Exhibits =>
    [
        new Brook(),
        new PrizeRays(),
        new LampsInTurn(),
        new CrawlingDashes(),
        new IrisOfPages(),
        new CoinWithASpark(),
    ];
}

sealed class Brook() : Exhibit(
    "Pictures that flow",
    "Water runs, a wave comes now and then, light sweeps over gold.",
    nameof(UVStreamMain),
    nameof(UVStreamWave),
    nameof(UVStreamWaveUi),
    nameof(UVStreamController))
{
    readonly UVStreamMain water = new() { XSpeed = -.18f };
    readonly UVStreamWave wave = new() { XSpeed = .4f, interval = .8f };
    readonly UVStreamWaveUi ripple = new() { XSpeed = .25f, interval = .3f };

    protected override Element Tree() => new Touch
    {
        Pressed = _ => Turn(),
        Children =
        [
            Coin("coin01", -70, 0), Coin("rainbow-orb", 66, 4),
            new StreamImage("stream-water") { Y = -48 }.With(water),
            new StreamImage("stream-wave") { Y = -40 }.With(wave),
            new StreamImage("stream-wave") { Y = -60, Scale = new(1, .5f), Opacity = .6f }.With(ripple),
        ],
    };

    /// <summary>
    /// The sheen is a child of the coin and takes the coin's own sprite as its shape, so both must
    /// use the same picture. `turn` only sets the rotation speed of the sheen: 0 for the first
    /// coin, 4 for the orb.
    /// </summary>
    static Image Coin(string sprite, float x, float turn)
    {
        var coin = new Image(sprite) { Position = new(x, 30), Width = 84, Height = 84, TakesTouch = false };
        return coin.Holding(
            new StreamImage("stream-sheen") { Stretch = true, Repeats = false, Shape = coin.Sprite }.With(new UVStreamController
            {
                ySpeed = 0,
                yOffsetA = 0,
                yOffsetB = 0,
                xSpeed = 1.6f,
                xOffsetA = 1,
                xOffsetB = -1,
                RotationSpeed = turn,
                delayTime = .7f,
            }));
    }

    // Lets the water flow the other way.
    void Turn()
    {
        // Only the sign changes, so the water keeps its pace. The text is chosen after the flip:
        // the first press takes -0.18 to 0.18 and says "To the left".
        water.XSpeed *= -1;
        Say(water.XSpeed < 0 ? "To the right" : "To the left");
    }
}

sealed class PrizeRays()
    : Exhibit("Behind a prize", "Rays turn slowly, and a star goes round it. Press it!", nameof(Shining), nameof(TweenAnim))
{
    readonly Glint glint = new(104) { Y = -4 };

    /// <summary>
    /// The star sits 64 units beside the middle of an otherwise empty parent, and the tween turns
    /// that parent. This carries the star around the prize; on the star's own image the same tween
    /// would only spin it on the spot. One loop is a full turn of 360 degrees, so the end meets the
    /// start without a jump.
    /// </summary>
    protected override Element Tree() => new()
    {
        Children =
        [
            new Image("fx-rays") { Width = 260, Height = 260, TakesTouch = false }.With(new Shining()),
            glint,
            new Element { Children = [new Image("icon-star") { Position = new(64, 0), Width = 30, Height = 30, TakesTouch = false }] }
                .With(new TweenAnim
                {
                    tweenType = TweenAnim.TweenType.Rotation,
                    targetValue = new(-360),
                    duration = 4,
                    delay = 0,
                    isLoop = true,
                }),
        ],
    };
}

sealed class LampsInTurn() : Exhibit(
    "In a row, or in turns",
    "Work done one after the other, and work that takes turns.",
    nameof(SerialTasks),
    nameof(ParallelTasks),
    nameof(SingleTask),
    nameof(FuncTask),
    nameof(TaskRunner.RunManaged))
{
    const int Count = 5, Steps = 22;
    /// <summary>
    /// Held in fields because Tree places the lamps once and Light brightens the same ones in each
    /// round.
    /// </summary>
    readonly Image[] serial = Lamps(), parallel = Lamps();
    /// <summary>
    /// Number of the newest run. Older runs compare their own number with it and give up when it
    /// has moved on.
    /// </summary>
    int round;

    static Image[] Lamps() =>
    [
        .. Enumerable.Range(0, Count).Select(static _ => new Image("lamp-on") { Width = 46, Height = 46, Opacity = 0, TakesTouch = false }),
    ];

    protected override Element Tree() => new Touch
    {
        Pressed = _ => Light(),
        Children = [Row(serial, 50), Row(parallel, -4)],
    };

    /// <summary>
    /// Each lit lamp lies over an unlit one of the same size. Only the upper one's opacity changes,
    /// so a lamp at 0 looks switched off rather than missing.
    /// </summary>
    static Row Row(Image[] lamps, float y) => new()
    {
        Y = y, Spacing = 4,
        Children = [.. lamps.Select(static lamp => new Element
        {
            Width = 46, Height = 46,
            Children = [new Image("lamp-off") { Stretch = true, TakesTouch = false }, lamp],
        })],
    };

    protected override void Begin() => Every(4.4, Light);

    void Light()
    {
        Say("");
        // Raising the number first makes each earlier run stale before the new tasks begin, so two
        // runs don't keep brightening the same lamps.
        var own = ++round;
        var (row, turns) = (new SerialTasks(), new ParallelTasks());
        // Brighten is an iterator, so this call only creates it. A lamp keeps its old opacity
        // until its task is first advanced.
        foreach (var lamp in serial) row.Add(Brighten(lamp, own));
        foreach (var lamp in parallel) turns.Add(Brighten(lamp, own));
        // Comes last in the row, after its five lamps. The number is checked here too, because the
        // lamps of a stale run end early and the row would then announce a success that didn't
        // happen.
        row.Add(new FuncTask(() =>
        {
            if (own == round && !IsDestroyed) Say("All are lit");
        }));
        TaskRunner.Instance.RunManaged(row.GetEnumerator());
        TaskRunner.Instance.RunManaged(new SingleTask(turns.GetEnumerator()));
    }

    // Lights a lamp slowly. Stops when the developer has pressed again, as `round` isn't `own` any more.
    IEnumerator<object?> Brighten(Image lamp, int own)
    {
        lamp.Opacity = 0;
        // The conditions are checked again after each yield, so a stale run stops at its next
        // step. The first step gives 1/22, the last 22/22, which is exactly 1.
        for (var i = 1; i <= Steps && own == round && !IsDestroyed; i++)
        {
            lamp.Opacity = i / (float)Steps;
            yield return null;
        }
    }
}

sealed class CrawlingDashes() : Exhibit(
    "Look here!",
    "Dashes crawl around whatever a lesson speaks of.",
    nameof(DashBound),
    nameof(DashBound.AnimateTexAsync),
    nameof(Scene.GetRenderBound))
{
    readonly DashBound dashes = new() { blockScale = 60, lineWidth = 12, round = 16 };
    /// <summary>
    /// Four jewels in a zigzag: x is -90, -30, 30 and 90, while y alternates between -12 and 12.
    /// </summary>
    readonly Element[] jewels = [.. "bgry".Select(static (color, i) => new Image($"block_{color}")
    {
        Position = new(-90 + 60 * i, i % 2 * 24 - 12), Width = 54, Height = 54,
    })];
    int at;

    /// <summary>
    /// A press needn't hit a jewel: the one whose position is nearest to it is chosen.
    /// </summary>
    protected override Element Tree() => new Touch
    {
        Pressed = place => Show(Array.IndexOf(jewels, jewels.MinBy(j => Vector2.Distance(j.Position, place)))),
        Children = [.. jewels, dashes],
    };

    protected override void Begin()
    {
        Flow.Run(this, dashes.AnimateTexAsync);
        Every(1.6, () => Show(at + 1));
    }

    void Show(int which)
    {
        // Wraps around, so that after index 3 the timer's `at + 1` gives 0. A press stores its
        // choice here as well, and the timer goes on from there.
        at = which % jewels.Length;
        var bound = Scene.GetRenderBound(jewels[at]);
        // The bound's centre is converted to the dashes' own space before use, and 12 more in
        // width and height keeps the dashes clear of the jewel.
        dashes.SetRect(Box.Around(dashes.ToLocal(bound.Center), bound.Size + new Vector2(12)));
        jewels[at].PunchScale(new(.14f), .4, 6);
    }
}

sealed class IrisOfPages() : Exhibit(
    "From page to page",
    "Through an iris, or a fade. Press for the whole stage!",
    nameof(Attic.SpotlightTransition),
    nameof(Attic.FadeTransition),
    nameof(CutoutMaskUI))
{
    readonly PageTransition[] ways = [new Attic.SpotlightTransition(1.2f), new Attic.FadeTransition(1) { FadeColor = "#e8438f" }];
    /// <summary>
    /// Isn't shown itself; it only lends its shape and size to the CutoutMaskUI in Tree. It starts
    /// at size 0, so the first loop begins closed.
    /// </summary>
    readonly Image iris = new() { Sprite = Attic.SpotlightTransition.Circle, IsShown = false, TakesTouch = false, Width = 0, Height = 0 };
    readonly Image page = new("bg-lobby") { TakesTouch = false, Y = 30, Scale = new(.4f) };
    int pages;

    protected override Element Tree() => new Touch
    {
        Pressed = _ => Flow.Run(Turn),
        Children = [page, iris, new CutoutMaskUI { Mask = iris, Tint = Engine.Ui.Shade.Night, TakesTouch = false }],
    };

    /// <summary>
    /// The iris opens to 330, waits, and shrinks to nothing. Only then is the sprite swapped, so
    /// the change can't be seen. The first swap raises `pages` to 1 and shows "bg-race", the next
    /// one returns to "bg-lobby", and so on without end.
    /// </summary>
    protected override void Begin() =>
        TweenVerbs.Sequence(iris)
            .Append(iris.SizeTo(new(330), .8).SetEase(Ease.InQuad))
            .AppendInterval(2)
            .Append(iris.SizeTo(default, .8).SetEase(Ease.OutQuad))
            .AppendCallback(() => page.Sprite = Sprites.Find(++pages % 2 == 0 ? "bg-lobby" : "bg-race"))
            .SetLoops(-1);

    async Task Turn()
    {
        // Follows the page count of the small iris: an even count takes the spotlight, an odd one
        // the fade.
        var way = ways[pages % 2];
        // A press while the theatre is busy is dropped. This has to come before Lock, or the early
        // return would leave the scene locked.
        if (!Theatre.IsFree) return;
        Scene.Lock();
        await way.Close();
        await way.Open();
        Scene.Unlock();
    }

    protected override void End()
    {
        foreach (var way in ways) way.End();
    }
}

sealed class CoinWithASpark() : Exhibit(
    "Into the purse",
    "What is earned flies home, straight or in an arc, and sparkles.",
    nameof(TweenAnimationEx),
    nameof(PiggyGetCoinEffect),
    nameof(AnimCueSound),
    nameof(EffectStar))
{
    static readonly Vector2 purse = new(84, -16);
    /// <summary>
    /// Must stay below `purse`: static fields are initialised in the order of the text, and the arc
    /// would otherwise end at (0, 0).
    /// </summary>
    static readonly Vector2[] arc = [new(-84, 4), new(-70, 90), new(50, 100), purse];
    readonly SceneObject[] points = [.. arc.Select(static p => new SceneObject { Position = p })];
    readonly AnimCueSound sounds = new();
    readonly SceneObject start = new() { Position = new(-84, 4) };
    readonly Image coin = new("coin01") { Width = 56, Height = 56, TakesTouch = false };
    readonly Image home = new("img_coin_m") { Position = purse, Width = 96, Height = 96, KeepsAspect = true, TakesTouch = false };
    readonly Visual[] lines =
    [
        .. Enumerable.Range(0, 3)
            .Select(static _ => new MeshFilter { Position = purse, Mesh = Mesh.Quad(Box.Around(default, new(84, 4))) }),
    ];
    /// <summary>
    /// Made in Begin. Fly uses it without a null check, so it needs Begin to have run.
    /// </summary>
    EffectStar? star;
    bool isFlying;
    int flights;

    protected override Element Tree() => new Touch
    {
        Pressed = _ => Flow.Run(this, Fly),
        Children = [home, start.Holding(coin), .. lines, .. points],
    };

    protected override void Begin()
    {
        Add(star = new EffectStar { lines = lines });
        Add(sounds);
        Every(2.4, () => Flow.Run(this, Fly));
    }

    async Task Fly()
    {
        // Timer and press both call Fly. Whichever comes during a flight is ignored, as there is
        // only one coin.
        if (isFlying) return;
        isFlying = true;
        // The count is read before it is raised, so flights 0, 2, 4 go straight and 1, 3, 5 go
        // along the arc.
        if (flights++ % 2 == 0)
        {
            coin.Active = true;
            coin.Scale = default;
            await coin.MoveToDestWhileHalfScalingTimeAsync(home.WorldPosition, .7f, 1.3f, .6f, Ease.InOutSine);
        }
        else
        {
            coin.Scale = Vector2.One;
            sounds.CoinSound();
            await PiggyGetCoinEffect.FlyAsync(coin, points, readyTime: .1, coins: 0);
            sounds.CoinDropSound();
        }
        // The exhibit may have been left while the flight was awaited; then there is no purse to
        // sparkle.
        if (!IsActive) return;
        coin.Active = isFlying = false;
        star!.Act();
        _ = home.PunchScale(new(.16f), .35, 6);
    }
}
