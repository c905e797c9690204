using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

sealed class ListInPager : Exhibit
{
    static readonly Vector2 view = new(250, 122);
    readonly List<SimpleScrollView> lists = [];

    public ListInPager() : base(
        "A list in a pager",
        "Up and down moves the list, sideways turns the page.",
        nameof(SimpleScrollView),
        nameof(SecondScrollView),
        nameof(ScrollPage)) =>
        Hint = "Drag it both ways";

    protected override Element Tree()
    {
        var pager = new ScrollPage { Size = view, Y = 14 };
        foreach (var icon in (string[])["icon-star", "icon-heart", "icon-crown"])
        {
            var rows = new Column { Spacing = 6, Children = [.. Enumerable.Range(1, 8).Select(n => Row(icon, n))] };
            var list = new SimpleScrollView(rows) { Size = view }.With(new SecondScrollView { otherScrollView = pager });
            lists.Add(list);
            pager.AddPage(new Element { Children = [list] });
        }
        return pager;
    }

    static Card Row(string icon, int number) => new("row-card")
    {
        Width = 236, Height = 50,
        Children =
        [
            new Image(icon) { Left = 12, Width = 34, Height = 34, TakesTouch = false },
            new Label($"Row {number}", TextStyle.Heading.At(20)) { Left = 60 },
        ],
    };

    protected override void Begin()
    {
        foreach (var list in lists) Every(1.6, () => Creep(list));
    }

    static void Creep(SimpleScrollView list)
    {
        if (!Input.Current.IsPointerDown) list.ScrollTo(new(0, list.Offset.Y >= list.MaxOffset.Y - 1 ? 0 : list.Offset.Y + 56), .5);
    }
}

sealed class PagesOfAnyWidth : Exhibit
{
    readonly ScrollPage pager = new(useIndicator: true)
    {
        Width = 200, Height = 90, Y = -2,
        contentSize = ScrollPage.CONTENT_SIZE.LOCAL, indicatorPosition = ScrollPage.INDICATOR_POSITION.TOP,
        indicatorFromScroll = 2, pageGap = 12,
        Pages = [Page("gauge-track", 150, "narrow"), Page("toast", 230, "a wide one"), Page("hud-plate", 100, "small")],
    };

    public PagesOfAnyWidth() : base(
        "Pages of any width",
        "Each page stops in the middle; dots tell which.",
        nameof(ScrollPage.CONTENT_SIZE),
        nameof(ScrollPage.INDICATOR_POSITION)) =>
        Hint = "Flick it";

    static Card Page(string sprite, float width, string text) =>
        new(sprite) { Width = width, Height = 84, Children = [new Label(text, TextStyle.Label.At(20))] };

    protected override Element Tree() => pager;

    protected override void Begin() => Every(1.8, () =>
    {
        if (!Input.Current.IsPointerDown) pager.MoveTo((pager.CurrentIndex + 1) % pager.PageCount);
    });
}

sealed class NeighboursAllAround : Exhibit
{
    static readonly Vector2[] places = [new(0, 0), new(190, 0), new(190, -130), new(0, -130)];
    Attic.Older.ScrollView? view;
    bool isLed;
    int step = 1;

    public NeighboursAllAround() : base("Neighbours all around", "Pages may lie in any direction; drag towards one.", "ScrollView") =>
        Hint = "Drag along the path";

    protected override Element Tree()
    {
        var root = new Element
        {
            Y = 10,
            Children = [.. places.Select(static (place, i) => new Card("hud-well")
            {
                Width = 170, Height = 112, Position = place,
                Children = [new Image($"img_teamBadge_0{i + 1}") { Width = 84, Height = 84, TakesTouch = false }],
            })],
        };
        view = new Attic.Older.ScrollView { itemRoot = root, margin = 6 };
        view.onScrollBegin += _ => isLed = true;
        view.onScrollEnd += v => { if (isLed) Say($"Page {v.currentIndex + 1}"); };
        return new Element { Stretch = true, TakesTouch = true, Children = [root] }.With(view);
    }

    protected override void Begin() => Every(2.2, () =>
    {
        if (view!.currentIndex is 0 or 3) step = view.currentIndex == 0 ? 1 : -1;
        if (Input.Current.IsPointerDown) return;
        isLed = false;
        view.SetScrollIndex(view.currentIndex + step, .6f);
    });
}

sealed class LevelPages() : Exhibit("Level pages", "A page of level buttons, laid out by itself.", nameof(PackagePage))
{
    readonly PackagePage page = new();
    int first = 1;

    protected override Element Tree() => new Element { Stretch = true }.With(page);

    protected override void Begin()
    {
        page.Reset(new(4, 2, new(54), new(8), default, Tile));
        Number();
        Every(2, Turn);
    }

    Element Tile() => new Button(new Card("level-done")
    {
        Width = 54, Height = 54, TakesTouch = false,
        Children = [new Label("", TextStyle.Number.At(24)) { Name = "Number" }],
    }) { Width = 54, Height = 54 };

    void Turn()
    {
        first = first > 24 ? 1 : first + 8;
        Number();
        foreach (var (i, tile) in page.levels.Index())
        {
            tile.UniformScale = .6f;
            tile.ScaleTo(1, .3).SetEase(Ease.OutBack).SetDelay(i * .03);
        }
    }

    void Number()
    {
        for (var i = 0; page[i] is Button tile; i++)
        {
            var level = first + i;
            ((Label)tile.FindAnywhere("Number")!).Text = level.ToString();
            tile.Clicked = () => Say($"Level {level}");
        }
    }
}

/// <summary>Jewels are taken from a pool, rise, and are given back. The counts show whether all of them are.</summary>
sealed class BorrowedJewels : Exhibit
{
    const string Jewel = "GalleryJewel";
    readonly PoolSimpleRecorder recorder = new();
    readonly Label counts = new("", TextStyle.Label.At(18)) { Top = 8 };
    readonly Element sky = new() { Width = 240, Height = 120 };

    public BorrowedJewels()
        : base("Borrowed jewels", "Copies are used again instead of made anew.", nameof(VoskPool), nameof(PoolSimpleRecorder)) =>
        Hint = "Press for a handful";

    protected override Element Tree() =>
        new Button(new Element { Stretch = true, Children = [sky, counts] }) { Stretch = true, Sound = null, Clicked = Press };

    protected override void Begin()
    {
        Pool.RegisterPool(Jewel, static () => new Image { Width = 34, Height = 34, TakesTouch = false });
        PoolManager.Instance.SubjectManager.SubscribeSubjects(recorder);
        Every(.5, Rise);
    }

    void Press()
    {
        for (var i = 0; i < 6; i++) Rise();
        Say("Six at once");
    }

    void Rise()
    {
        if (VoskPool.GetItem<Image>(Jewel, sky) is not { } jewel) return;
        var chance = World!.Effects;
        jewel.Sprite = Sprites.Find("block_" + "roygbp"[chance.Range(0, 6)]);
        jewel.AnchoredPosition = new(chance.Range(-100f, 100f), -70);
        jewel.UniformScale = 1;
        jewel.ScaleTo(0, .3).SetDelay(1.1);
        jewel.MoveBy(new(0, 96), 1.4).SetEase(Ease.OutCubic).OnComplete(() =>
        {
            VoskPool.Abandon(jewel);
            Show();
        });
        Show();
    }

    void Show()
    {
        if (recorder.recordsDictionary.GetValueOrDefault(Jewel) is { } record) counts.Text = $"{record.Count} out, {record.Max} at most";
    }

    protected override void End()
    {
        PoolManager.Instance.SubjectManager.UnsubscribeSubjects(recorder);
        Pool.UnregisterPool(Jewel);
    }
}

/// <summary>The bell broadcasts a message by its name, without knowing the listeners.</summary>
sealed class CalledByName : Exhibit
{
    const string Rung = "GalleryBell";
    readonly Button bell = new(new Image("icon-bell") { Width = 64, Height = 64, TakesTouch = false }) { Y = 34, Width = 64, Height = 64 };
    readonly Image[] ears = [.. Enumerable.Range(0, 4).Select(static i => new Image("glint")
    {
        X = (i - 1.5f) * 58, Y = -32, Width = 48, Height = 60, KeepsAspect = true, TakesTouch = false,
    })];

    public CalledByName() : base("Called by name", "Whoever listens to a name answers; nobody has to.", nameof(Messenger)) =>
        Hint = "Ring it";

    protected override Element Tree()
    {
        bell.Clicked = () =>
        {
            Ring();
            Say("All of them heard it");
        };
        return new Element { Stretch = true, Children = [.. ears, bell] };
    }

    protected override void Begin()
    {
        Messenger<float>.AddListener(Rung, Hop);
        Every(2, Ring);
    }

    void Ring()
    {
        bell.PunchRotation(24, .7, 8);
        Messenger<float>.Broadcast(Rung, 26, MessengerMode.DONT_REQUIRE_LISTENER);
    }

    void Hop(float height)
    {
        foreach (var (i, ear) in ears.Index())
        {
            Tweens.Current.CompleteTarget(ear);
            ear.JumpTo(ear.Position, height, 1, .4).SetDelay(.1 + i * .09);
        }
    }

    protected override void End() => Messenger<float>.RemoveListener(Rung, Hop);
}
