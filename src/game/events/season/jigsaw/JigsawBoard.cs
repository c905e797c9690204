/*
 * Draws an event's picture as fifteen interlocking pieces and animates how one is laid.
 * `JigsawCut` holds the geometry that the other types measure by, and `JigsawImage` draws one cut
 * piece with it, be it on the board, in flight or on offer. After making a `JigsawBoard`, its
 * owner calls `Init`, which hands out the pictures and hides unlaid pieces. `RedrawTask` then
 * offers a piece, a click reports its index to the owner's callback, and `HandleEvent` drops the
 * piece in. The board doesn't decide what is laid or paid; it shows what it's told.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season.Jigsaw;

/// <summary>How the picture is cut: three columns and five rows of pieces that hold on to each other.</summary>
static class JigsawCut
{
    public static readonly Vector2 Whole = new(552, 680), Piece = new(272, 224);
    const int Columns = 3, Rows = 5;
    /// <summary>
    /// Cells are 552 / 3 = 184 wide and 680 / 5 = 136 high, which leaves a piece a margin of 44 on
    /// each side for its knobs. Static fields are set in the order in which they're written, so
    /// `Whole` and `Piece` must stay above this line and `Body` below it.
    /// </summary>
    static readonly Vector2 cell = Whole / new Vector2(Columns, Rows), margin = (Piece - cell) / 2;

    /// <summary>A piece's area without its knobs, measured from the piece's middle.</summary>
    public static readonly Box Body = Box.Around(default, cell);

    /// <summary>The upper left corner of a piece, measured from the picture's.</summary>
    public static Vector2 PlaceOf(int index) => new Vector2(index % Columns, index / Columns) * cell - margin;
}

/// <summary>Draws one piece of a picture, cut along its knobs.</summary>
public sealed class JigsawImage : Element
{
    /// <summary>
    /// Holds a cutout for each of the fifteen pieces, so a change of `Index` only picks another
    /// entry. `Index` must stay within 0 to 14.
    /// </summary>
    readonly Cutout[] masks =
        [.. Enumerable.Range(0, 15).Select(static i => new Cutout { Box = default, Shape = Sprites.Find($"puzzle-cut-{i:00}") })];

    public JigsawImage() => (Width, Height) = (JigsawCut.Piece.X, JigsawCut.Piece.Y);

    public int Index { get; set; }
    public Sprite? Picture { get; set; }

    public override Cutout? Cutout
    {
        get
        {
            // Set anew on each read, so that the mask fits the current bounds instead of the empty
            // box it was made with.
            masks[Index].Box = LocalBounds;
            return masks[Index];
        }
        // Ignored, as the shape follows from `Index` alone.
        set { }
    }

    protected override void Draw(Painter painter)
    {
        if (Picture == null) return;
        var (place, whole, box) = (JigsawCut.PlaceOf(Index), JigsawCut.Whole, LocalBounds);
        // Pieces at the rim reach past the picture, so the part to draw is clipped to it. Piece 0
        // spans (-44, -44) to (228, 180), which leaves 0 to .41 across and 0 to .26 down.
        Vector2 from = Vector2.Max(place, default) / whole, to = Vector2.Min(place + JigsawCut.Piece, whole) / whole;
        // Places the whole picture so that this piece's part of it falls within the piece's
        // bounds. Places count downwards but local y grows upwards, hence the height subtracted
        // here and the `1 - to.Y` below.
        var wholeBox = new Box(box.X - place.X, box.Top + place.Y - whole.Y, whole.X, whole.Y);
        painter.SpritePart(Picture, wholeBox, new Box(from.X, 1 - to.Y, to.X - from.X, to.Y - from.Y), Tint);
    }
}

/// <summary>A piece at its place on the board. It's invisible until the player lays it.</summary>
public sealed class JigsawObject : Element
{
    readonly JigsawImage jigsawImage = new();
    readonly Image flash;

    public int TaskIndex { get; }

    public JigsawObject(int index)
    {
        var place = JigsawCut.PlaceOf(TaskIndex = index);
        (Left, Top, Width, Height) = (place.X, place.Y, JigsawCut.Piece.X, JigsawCut.Piece.Y);
        jigsawImage.Index = index;
        Add(jigsawImage);
        Add(flash = new Image($"puzzle-cut-{index:00}") { Stretch = true, Opacity = 0, TakesTouch = false });
    }

    public Sprite? Picture { set => jigsawImage.Picture = value; }

    public void ChangeImageToColor() => jigsawImage.IsShown = true;
    public void Hide() => jigsawImage.IsShown = false;

    /// <summary>Lays the piece: a copy falls into place, and then the piece itself appears.</summary>
    public async Task OnComplete(SceneObject above)
    {
        // If the pool yields no copy, the fall is skipped and the piece appears at once.
        if (Pool.GetItem<JigsawPieceHandler>("JigsawPiece", above) is { } copy)
        {
            try { await copy.MoveAnimation(TaskIndex, jigsawImage.Picture, WorldPosition); }
            finally
            {
                // If the page was closed meanwhile, the copy is gone already.
                if (copy.Exists()) Pool.AbandonImmediate(copy.Object);
            }
        }
        VoskSoundHelper.Play("mushroom_2");
        ChangeImageToColor();
        flash.Opacity = .85f;
        // Not awaited, so the neighbours can give way while the flash still fades.
        _ = flash.FadeTo(0, .25).SetEase(Ease.OutQuad);
    }

    /// <summary>Lets the piece give way a little when a neighbour lands.</summary>
    public void Give(Vector2 away)
    {
        if (!jigsawImage.IsShown) return;
        // Ends a nudge that is still under way, so the new one starts from the piece's resting
        // place and offsets don't add up.
        Tweens.Current.CompleteTarget(jigsawImage);
        _ = jigsawImage.PunchPosition(away * 3, .3, 3, .4f);
    }
}

/// <summary>The copy of a piece that falls into place.</summary>
public sealed class JigsawPieceHandler : Recycler
{
    const double Falls = .9, Appears = .3;
    const float Lifted = 1.28f;

    public required JigsawImage jigsawImage { get; init; }
    public required Image shadow { get; init; }

    [Template("JigsawPiece")]
    static SceneObject Layout()
    {
        var (shadow, image) = (new Image { TakesTouch = false, Tint = Shade.Night }, new JigsawImage());
        return new Element { Width = JigsawCut.Piece.X, Height = JigsawCut.Piece.Y, Children = [shadow, image] }
            .With(new JigsawPieceHandler { jigsawImage = image, shadow = shadow });
    }

    /// <summary>The piece comes from somewhere below and turns into place, while its shadow closes up.</summary>
    public async Task MoveAnimation(int index, Sprite? sprite, Vector2 endPosition)
    {
        // A pooled copy may still hold the values of an earlier fall, so whatever the tweens below
        // change is first set to its start.
        var chance = World.Effects;
        (jigsawImage.Index, jigsawImage.Picture, jigsawImage.Opacity) = (index, sprite, 0);
        shadow.Sprite = Sprites.Find($"puzzle-cut-{index:00}");
        var way = new Vector2(chance.Range(-170f, 170f), chance.Range(-420f, -260f));
        Object.WorldPosition = endPosition + way;
        Object.Scale = new(Lifted);
        // The turn takes the sign of the side the piece comes from: a start 100 to the left is
        // turned by -18 to -50.
        Object.Rotation = chance.Range(18f, 50f) * (way.X < 0 ? -1 : 1);
        (shadow.Position, shadow.Scale, shadow.Opacity) = (new(-way.X * .2f, -90), new(1.2f), 0);
        _ = jigsawImage.FadeTo(1, Appears).SetEase(Ease.OutQuart);
        _ = shadow.FadeTo(.5f, Falls * 2 / 3).SetEase(Ease.OutQuart);
        _ = shadow.ScaleTo(1, Falls).SetEase(Ease.OutQuart);
        _ = shadow.MoveTo(default, Falls).SetEase(Ease.OutQuart);
        _ = Object.ScaleTo(1, Falls).SetEase(Ease.OutQuart);
        _ = Object.RotateTo(0, Falls).SetEase(Ease.OutQuart);
        // Only this move is awaited. The other tweens last `Falls` or less, so the caller can give
        // the copy back afterwards.
        await Object.MoveWorldTo(endPosition, Falls).SetEase(Ease.OutQuart);
    }

    public override void Release()
    {
        // Stops the tweens of the copy's three moving parts, so that none runs on into its next
        // use.
        foreach (var part in new SceneObject[] { Object, jigsawImage, shadow }) Tweens.Current.KillTarget(part);
        base.Release();
    }
}

/// <summary>The piece on offer, with its price. A click anywhere on it counts.</summary>
public sealed class JigsawTaskHandler : Element, IPointerClick
{
    const double animationDurationSec = .3;
    readonly JigsawImage lit = new();
    readonly Image rim = new() { TakesTouch = false }, icon = new() { Width = 46, Height = 46, KeepsAspect = true, TakesTouch = false };
    readonly Label taskAmount = new("", TextStyle.Button.At(36));
    readonly Button button;

    public JigsawTaskHandler()
    {
        (Width, Height, TakesTouch, Active) = (JigsawCut.Piece.X, JigsawCut.Piece.Y, true, false);
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Image("button-primary") { Stretch = true, TakesTouch = false },
                new Row { Top = 0, Bottom = 8, Spacing = 8, Children = [icon, taskAmount] },
            ],
        };
        button = new Button(face) { Width = 128, Height = 84, Name = "LayPiece" };
        foreach (var part in new Element[] { lit, rim, button }) Add(part);
    }

    /// <summary>
    /// -1 until the first `Open`. `Close` leaves the last index in place.
    /// </summary>
    public int Index { get; private set; } = -1;
    public Action Clicked { set => button.Clicked = value; }

    public void Dress(SeasonEventThemeController theme) =>
        (lit.Picture, icon.Sprite) = (theme.Get(Defines.PUZZLE_OFFER), theme.Get(Defines.ICON));

    public void Open(int index, int amount)
    {
        var place = JigsawCut.PlaceOf(index);
        (Left, Top, Active, Index, lit.Index) = (place.X, place.Y, true, index, index);
        rim.Sprite = Sprites.Find($"puzzle-rim-{index:00}");
        taskAmount.Text = amount.ToString();
        button.Scale = default;
        button.ScaleTo(1, animationDurationSec).SetEase(Ease.OutBack);
        foreach (var part in new[] { lit, (Element)rim })
        {
            // An earlier offer's endless pulse would otherwise go on changing the rim's opacity
            // during the new fade-in.
            Tweens.Current.KillTarget(part);
            part.Opacity = 0;
            part.FadeTo(1, animationDurationSec);
        }
        // Waits out the fade-in so that two tweens don't drive the rim's opacity at once. Then the
        // rim swings between 1 and .45 until `Close` stops it.
        TweenVerbs.Later(animationDurationSec, () => rim.FadeTo(.45f, .6).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth), rim);
    }

    /// <summary>
    /// Passes the click on to the button, so both ways end in the one `Clicked` action.
    /// </summary>
    public void OnPointerClick(PointerEvent e) => button.Click();

    /// <summary>Only the piece's body answers clicks, as its knobs reach into other pieces.</summary>
    protected override bool Covers(Vector2 local) => JigsawCut.Body.Contains(local - LocalBounds.Center);

    public void Close()
    {
        Active = false;
        Tweens.Current.KillTarget(rim);
    }
}

/// <summary>The puzzle's board: the event's picture, dark where pieces are missing.</summary>
public sealed class JigsawBoard : Component
{
    public const float Width = 590;
    const float Frame = 14;
    /// <summary>
    /// 590 / 552 is about 1.07, which makes the board about 727 high.
    /// </summary>
    static readonly float scale = Width / JigsawCut.Whole.X;

    readonly Image dusk = new() { Stretch = true, TakesTouch = false };
    readonly Image whole = new() { Stretch = true, TakesTouch = false, Active = false };
    readonly Image lines = new("puzzle-lines") { Stretch = true, TakesTouch = false };
    readonly JigsawObject[] objects = [.. Enumerable.Range(0, 15).Select(static i => new JigsawObject(i))];
    readonly JigsawTaskHandler task = new();
    /// <summary>
    /// Parent of the falling copies. It's the last child of the tree, so they pass over the
    /// picture, the frame and the corners.
    /// </summary>
    readonly Element flight = new();
    readonly Clip air = new() { Stretch = true };
    /// <summary>
    /// Must have as many entries as `growth` in `Tree`: one too few here would overrun the array,
    /// and one too many would leave a null for `Init` to trip over.
    /// </summary>
    readonly Image[] corners = new Image[6];

    [Template("Jigsaw/Frost_Jigsaw"), Template("Jigsaw/Blossom_Jigsaw"), Template("Jigsaw/Harvest_Jigsaw")]
    [Template("Jigsaw/Lantern_Jigsaw"), Template("Jigsaw/Yule_Jigsaw")]
    static SceneObject Make() => new JigsawBoard().Tree();

    Element Tree()
    {
        // The scale lets everything inside keep the units of `JigsawCut`. The children's order is
        // their depth: laid pieces cover the dark picture, `whole` later covers the pieces, and
        // the piece on offer lies on top.
        var picture = new Element
        {
            Width = JigsawCut.Whole.X, Height = JigsawCut.Whole.Y, Scale = new(scale),
            Children = [dusk, .. objects, whole, air, lines, task],
        };
        // Small pictures of the event around two corners of the frame.
        (int Corner, float X, float Y, float Size, float Turn)[] growth =
        [
            (1, -14, -2, 56, 12),
            (1, -60, 10, 40, -20),
            (1, 6, -52, 34, 30),
            (-1, 2, 4, 56, -10),
            (-1, 44, -8, 40, 24),
            (-1, -7, 52, 34, -28),
        ];
        // Measured from the board's middle, corner 1 is the upper right and -1 the lower left. The
        // first entry lands at about (295 - 14, 363 - 2) = (281, 361).
        var half = new Vector2(Width, JigsawCut.Whole.Y * scale) / 2;
        foreach (var (i, (corner, x, y, size, turn)) in growth.Index())
            corners[i] = new Image
            {
                Width = size, Height = size, Rotation = turn,
                Position = half * corner + new Vector2(x, y),
                KeepsAspect = true,
                TakesTouch = false,
            };
        return new Element
        {
            Width = Width, Height = JigsawCut.Whole.Y * scale,
            Children =
            [
                new Image("board-frame") { Left = -Frame, Right = -Frame, Top = -Frame, Bottom = -Frame, TakesTouch = false },
                picture,
                .. corners,
                flight,
            ],
        }.With(this);
    }

    public void Init(IEnumerable<int> laid, Action<int> clicked)
    {
        var theme = NewSeasonEventManager.Instance.Theme;
        (dusk.Sprite, whole.Sprite) = (theme.Get(Defines.PUZZLE_DUSK), theme.Get(Defines.PUZZLE));
        foreach (var corner in corners) corner.Sprite = theme.Get(Defines.ICON);
        foreach (var piece in objects)
        {
            piece.Picture = whole.Sprite;
            piece.Hide();
        }
        foreach (var index in laid) objects[index].ChangeImageToColor();
        task.Dress(theme);
        // Reads the index at the time of the click, so this one callback serves whichever piece is
        // on offer then.
        task.Clicked = () => clicked(task.Index);
    }

    /// <summary>Offers a piece for `amount`, or none if `index` is negative.</summary>
    public void RedrawTask(int index, int amount)
    {
        if (index < 0) task.Close();
        else task.Open(index, amount);
    }

    public void HideTask() => task.Close();

    /// <summary>
    /// Ends only after the piece has landed, so the caller can wait for that before it counts the
    /// piece as seen.
    /// </summary>
    public async Task HandleEvent(int index)
    {
        await objects[index].OnComplete(flight);
        foreach (var piece in objects.Where(p => p.TaskIndex != index))
        {
            // Y is flipped because places count downwards and positions upwards. The landed piece
            // is left out above, as its zero vector has no direction to normalize.
            var way = (JigsawCut.PlaceOf(piece.TaskIndex) - JigsawCut.PlaceOf(index)) * new Vector2(1, -1);
            // Neighbours are 184 apart sideways and 136 up or down, but about 229 diagonally, so
            // 200 admits only those that share an edge.
            if (way.Length() < 200) piece.Give(Vector2.Normalize(way));
        }
    }

    /// <summary>Shows the whole picture without its cuts, and the event's weather in it. 0 seconds does so without an animation.</summary>
    public void Finish(double seconds)
    {
        if (NewSeasonEventManager.Instance.Look?.Weather is { } weather)
        {
            var drift = new Particles(weather with { Area = JigsawCut.Whole, Rate = weather.Rate * .2f });
            air.Add(drift);
            drift.PlayOn();
            air.Opacity = 0;
            // Keeps the tween's length above zero when `seconds` is 0.
            _ = air.FadeTo(1, Math.Max(seconds, .01));
        }
        // The laid pieces stay as they are; the whole picture just covers them while the lines of
        // the cuts fade.
        whole.Active = true;
        whole.Opacity = 0;
        if (seconds <= 0)
        {
            (whole.Opacity, lines.Opacity) = (1, 0);
            return;
        }
        _ = whole.FadeTo(1, seconds);
        _ = lines.FadeTo(0, seconds);
    }

    public void Release() => Object.Destroy();
}
