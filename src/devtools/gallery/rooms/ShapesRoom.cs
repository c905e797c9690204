/*
 * Draws shapes and pictures that are computed while the game runs: meshes that keep their corners
 * or fill up, coloured planes, painted pixels, a masked hole and the view of a second camera. Tree
 * builds the elements, and Begin starts what drives them, a Sway or a timer. A Sway calls back
 * with a number; the callback writes it into the helper objects and then calls Commit or BuildMesh
 * on them. Drags feed the same Sway, or change the same fields as the timer. What Begin creates is
 * null until then, which is why handlers in Tree use `?.`.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Attic.Older;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class ShapesRoom
{
    public static Exhibit[] Exhibits =>
    [
        new GrowingFrame(),
        new FillingPotion(),
        new EveningSky(),
        new PixelCloth(),
        new MovingHole(),
        new Snapshot(),
    ];
}

sealed class GrowingFrame() : Exhibit("A frame that grows", "The lower one keeps its corners, however wide it gets.", nameof(SpriteExpand))
{
    /// <summary>
    /// The height scale of both frames. Widen must pass it again each time, because it sets the
    /// whole scale and only the width should change.
    /// </summary>
    const float Flat = .7f;
    readonly MeshFilter plain = new("card-selected") { Y = 40, Scale = new(1, Flat) };
    readonly MeshFilter kept = new("card-selected") { Y = -36, Scale = new(1, Flat) };
    readonly SpriteExpand expand = new() { marginRate = new(.3f, .3f, .4f, .4f) };

    Sway? width;

    /// <summary>
    /// The distance from the middle counts, not the side: a finger at x = 72 or x = -72 asks for a
    /// scale of 1.5.
    /// </summary>
    protected override Element Tree() => new Touch
    {
        Dragged = at => width?.Take(Math.Abs(at.X) / 48),
        Children = [plain, kept.With(expand), Word("stretched", 40), Word("grown", -36)],
    };

    static Label Word(string text, float y) => new(text, TextStyle.Heading.At(17)) { Y = y + 2 };

    protected override void Begin() => width = Add(new Sway(1.15f, 2.6f, 1.6f, Widen));

    /// <summary>
    /// Both frames get the same scale, but only the lower one carries the SpriteExpand that is
    /// committed afterwards. That is the whole difference between them, so the scale has to be set
    /// first.
    /// </summary>
    void Widen(float scale)
    {
        plain.Scale = kept.Scale = new(scale, Flat);
        expand.Commit();
    }
}

sealed class FillingPotion()
    : Exhibit("Filling up", "A picture shows how much is done, and a number says it.", nameof(SpriteProgress), "TextWrap")
{
    /// <summary>
    /// With a maximum of 100 for both, Fill can hand over its percentage unchanged.
    /// </summary>
    readonly SpriteProgress potion = new() { eStyle = SpriteProgress.eSTYLE.ePORTRATE, max = 100 }, star = new() { max = 100 };
    readonly Label number = new("", TextStyle.Number.At(34)) { Y = -56 };
    TextWrap<int>? text;
    Sway? level;

    /// <summary>
    /// The pictures are 100 high around y = 16, so they reach from -34 to 66. Adding 34 turns the
    /// finger's height into a percentage: 0 at the bottom edge, 100 at the top.
    /// </summary>
    protected override Element Tree() => new Touch
    {
        Dragged = at => level?.Take(at.Y + 34),
        Children =
        [
            Empty("potion_b", -62),
            Empty("star-on", 62),
            Full("potion_b", -62).With(potion),
            Full("star-on", 62).With(star),
            number,
        ],
    };

    /// <summary>
    /// A pale grey copy under the coloured one, seen wherever that isn't filled yet. Position and
    /// width must match those in Full.
    /// </summary>
    static Image Empty(string sprite, float x) =>
        new(sprite) { Position = new(x, 16), Width = 100, Height = 100, Material = new() { Grey = 1 }, Opacity = .45f, TakesTouch = false };

    static MeshFilter Full(string sprite, float x)
    {
        var full = new MeshFilter(sprite) { Position = new(x, 16) };
        // Brings a sprite of whatever width to 100, like the grey copy: one that is 80 wide gets a
        // scale of 1.25.
        full.UniformScale = 100 / full.LocalBounds.Width;
        return full;
    }

    protected override void Begin()
    {
        text = new(number);
        // Set before the Sway is added, so the first number already appears with its percent sign.
        text.SetCustomConverter(static percent => $"{percent}%");
        level = Add(new Sway(0, 100, 3, Fill));
    }

    void Fill(float percent)
    {
        potion.value = star.value = percent;
        potion.Commit();
        star.Commit();
        // The cast cuts the fraction off, so 99.9 reads 99% and 100% appears only when the picture
        // is full.
        text?.Value = (int)potion.value;
    }
}

sealed class EveningSky() : Exhibit(
    "A sky without a picture",
    "Planes, discs and rings in colours that run into each other.",
    nameof(PlaneMeshObject),
    nameof(PlaneRoundSpotObject),
    nameof(ObjectRecycler))
{
    static readonly Color[] night = ["#3b2b8c", "#1d1145", "#5f4bc0", "#251a5e"], dawn = ["#ff9a6b", "#8f5bd0", "#ffd27a", "#b86bd8"];
    /// <summary>
    /// The colours are a copy of `night`, because Rise writes into this array. With the static
    /// array itself, the starting colours would be lost after the first step.
    /// </summary>
    readonly PlaneMeshObject sky = new() { region = Box.Around(default, Exhibit.Stage), colors = [.. night] };
    readonly PlaneRoundSpotObject glow = new() { outerRadius = 74, innerColor = "#ffe9a8cc", outerColor = "#ffc23a00" };
    readonly SceneObject sun = new();
    readonly ObjectRecycler rings = new();
    /// <summary>
    /// Kept by Tree so that Begin can name it as the parent of the rings; Tree must therefore run
    /// first.
    /// </summary>
    Element? stage;

    protected override Element Tree() => stage = new Touch
    {
        Pressed = Drop,
        Children =
        [
            new MeshFilter().With(sky),
            sun.Holding(
                new MeshFilter().With(glow),
                new MeshFilter().With(new PlaneRoundSpotObject { outerRadius = 26, innerColor = "#fffaf0", outerColor = "#ffd76b" })),
        ],
    };

    protected override void Begin()
    {
        rings.Init(
            static () => new MeshFilter()
                .With(new PlaneRoundSpotObject { innerRadius = 16, outerRadius = 20, innerColor = "#ffffff00", outerColor = "#fff0b0" }),
            2,
            stage);
        Add(new Sway(0, 1, 4, Rise));
    }

    void Rise(float part)
    {
        // Moves the sun from (-50, -90) at 0 to (50, 20) at 1. The same part blends each night
        // colour with the dawn colour of the same index, so both arrays need four entries.
        sun.Position = new(-50 + 100 * part, -90 + 110 * part);
        for (var i = 0; i < 4; i++) sky.colors![i] = Color.Lerp(night[i], dawn[i], part);
        sky.BuildMesh();
    }

    // Lets a ring grow and fade at `at`. Faded rings are used again.
    void Drop(Vector2 at)
    {
        // A used ring comes back large and invisible. Position, scale and opacity are all reset
        // before the new tweens start from them.
        var ring = rings.nextFree;
        (ring.Position, ring.UniformScale, ring.Opacity) = (at, .2f, 1);
        ring.ScaleTo(2.6f, .9);
        // The ring is given back only when the fade ends, and growing takes the same .9. Given
        // back sooner, it could be taken for another press while still in motion.
        ring.FadeTo(0, .9).OnComplete(() => rings.freeObject(ring));
    }
}

sealed class PixelCloth() : Exhibit(
    "A picture pixel by pixel",
    "Made while the game runs, not drawn before. Paint!",
    nameof(VoskTool.CreateDummyTexture),
    nameof(VoskTool.ColorToUInt),
    nameof(VoskTool.UIntToColor),
    nameof(VoskTool.ConvertToNonTransparent),
    nameof(Core.VoskTool.MergeTextures))
{
    /// <summary>
    /// `Brushes` must equal the number of entries in `words`, as each index into them is taken
    /// modulo this number.
    /// </summary>
    const int Columns = 24, Rows = 14, Brushes = 5;
    static readonly uint[] words = [0xFFE8438F, 0xFF74D62F, 0xFFFFC23A, 0xFF3FB0F7, 0x80FFFFFF];
    readonly PixelPicture picture = new(VoskTool.CreateDummyTexture(Columns, Rows, new(.23f, .17f, .55f, .6f)), 10);
    int strokes, colour;

    /// <summary>
    /// A press moves on to the next word, turns it into a colour and back, and shows the result.
    /// Drags then paint with that word.
    /// </summary>
    protected override Element Tree() => new Touch
    {
        Pressed = _ => Say($"0x{VoskTool.ColorToUInt(VoskTool.UIntToColor(words[++colour % Brushes])):X8}"),
        Dragged = at => Paint(picture.CellAt(at), colour),
        Children = [picture],
    };

    /// <summary>
    /// Two moving points paint a pattern. When it's done, the picture becomes opaque and is repeated four times in small,
    /// and the next pattern is painted on that.
    /// </summary>
    protected override void Begin() => Every(.05, () =>
    {
        var t = strokes++ * .13f;
        // The sines keep x between 1 and 23 and y between 1 and 13, inside the 24 by 14 cells. The
        // second point mirrors the first left to right and is two colours ahead. The colours
        // change after each 100 strokes.
        Paint(((int)(Columns / 2 + 11 * MathF.Sin(t)), (int)(Rows / 2 + 6 * MathF.Sin(1.5f * t))), strokes / 100);
        Paint(((int)(Columns / 2 - 11 * MathF.Sin(t)), (int)(Rows / 2 + 6 * MathF.Sin(1.5f * t))), strokes / 100 + 2);
        if (strokes % 300 != 0) return;
        VoskTool.ConvertToNonTransparent(picture.Bitmap);
        // A copy of the pixels, since the merge writes into the bitmap that it would otherwise be
        // reading from. It is taken after the conversion, so the small pictures are opaque too.
        var whole = new Bitmap(Columns, Rows, [.. picture.Bitmap.Pixels]);
        Core.VoskTool.MergeTextures(picture.Bitmap, [whole, whole, whole, whole], 2, 2);
    });

    void Paint((int X, int Y) cell, int brush)
    {
        // A drag can leave the picture. Without the check on X, a cell beyond the right edge would
        // land at the start of the next row.
        if (cell.X is < 0 or >= Columns || cell.Y is < 0 or >= Rows) return;
        var color = VoskTool.UIntToColor(words[brush % Brushes]);
        // A bitmap of one pixel supplies the colour in the picture's own format, four entries per
        // cell. Cell (3, 2) starts at (2 * 24 + 3) * 4 = 204.
        VoskTool.CreateDummyTexture(1, 1, color).Pixels.CopyTo(picture.Bitmap.Pixels, (cell.Y * Columns + cell.X) * 4);
    }
}

sealed class MovingHole()
    : Exhibit("A hole in the dark", "Shows only what a lesson speaks of, wherever that is.", nameof(InvertMaskImage), nameof(BoardMaskUi))
{
    const float Cell = 60;
    /// <summary>
    /// Sizes in cells, not units: (3, 1.6) becomes a hole of 180 by 96.
    /// </summary>
    static readonly (float Width, float Height)[] sizes = [(1.6f, 1.6f), (3, 1.6f), (1.6f, 2.6f), (2.4f, 2.4f)];
    /// <summary>
    /// Never drawn itself; it only tells the InvertMaskImage where the dark is left out.
    /// </summary>
    readonly Image hole = new("spotlight-soft") { IsShown = false, TakesTouch = false };
    readonly Element text = new();
    readonly Label word = new("Here!", TextStyle.Label.At(18)) { Y = 14 };
    BoardMaskUi? mask;
    int at;

    protected override Element Tree()
    {
        var jewels = new Grid
        {
            Columns = 4, Cell = new(Cell), Spacing = 4,
            Children = [.. "bgryopbg".Select(static c => new Image($"block_{c}") { TakesTouch = false })],
        };
        return new Touch
        {
            Dragged = place =>
            {
                // Ends the timer's glide, which would otherwise pull the hole away from the
                // finger.
                Tweens.Current.KillTarget(hole);
                hole.Position = place;
                PlaceWord();
            },
            Children =
            [
                jewels,
                hole,
                new InvertMaskImage("dim")
                {
                    Mask = hole, Width = Stage.X, Height = Stage.Y,
                    Tint = Engine.Ui.Shade.Night, Opacity = .86f, TakesTouch = false,
                },
                text.Holding(word),
            ],
        };
    }

    /// <summary>
    /// Puts the word at the upper edge of the hole, but no higher than 30 below the top of the
    /// stage, so it stays visible when the hole is tall or high up.
    /// </summary>
    void PlaceWord() => text.Position = new(hole.X, Math.Min(hole.Y + hole.Height / 2 - 6, Stage.Y / 2 - 30));

    /// <summary>Gives the hole the size that some cells have on the stage, and moves it around.</summary>
    protected override void Begin()
    {
        mask = new() { maskTransform = hole, canvas = (Element)Scene.CurrentScene()!, ItemTextTransform = text };
        Add(mask);
        Every(2, () =>
        {
            var (width, height) = sizes[at++ % sizes.Length];
            // Build is wanted for the size only. The position is put back afterwards, so the hole
            // glides on from where it was.
            var place = hole.Position;
            mask.Build(Scene.SceneCamera!, width * Cell, height * Cell);
            hole.Position = place;
            PlaceWord();
            // `at` has already been raised, so each round has a new target, within 70 sideways and
            // 28 up or down. The word is placed again at each update, as it isn't a child of the
            // hole.
            hole.MoveTo(new(70 * MathF.Sin(at * 2.1f), 28 * MathF.Cos(at * 1.7f)), .7).SetEase(Ease.InOutSine).OnUpdate(PlaceWord);
        });
    }
}

sealed class Snapshot()
    : Exhibit("A camera that takes pictures", "Whatever it sees becomes a picture. Press to take one!", nameof(RenderTextureCamera))
{
    readonly PixelPicture live = new(VoskTool.CreateDummyTexture(1, 1, Color.Clear), 5) { X = -52 };
    readonly PixelPicture photo = new(VoskTool.CreateDummyTexture(1, 1, Color.Clear), 1.5f) { X = 82, Rotation = -5 };
    readonly Camera camera = new() { HalfHeight = 76, Depth = -50 };
    readonly RenderTextureCamera film = new() { width = 30, height = 30 };
    readonly Visual set = new();

    protected override Element Tree() => new Touch
    {
        Pressed = _ => Take(isAsked: true),
        Children = [live, new Card { X = 82, Rotation = -5, Width = 90, Height = 98, TakesTouch = false }, photo],
    };

    /// <summary>Builds a small scene that only this exhibit's camera sees.</summary>
    protected override void Begin()
    {
        set.Camera = camera;
        set.Add(camera.With(film));
        set.Add(new Image("bg-lobby") { UniformScale = .22f, Y = -10, TakesTouch = false });
        set.Add(new Glint(100) { Y = -8 }.Into(out var glint));
        // The set hangs in the world, not below this exhibit, so End has to destroy it, and the
        // camera with it.
        World!.Add(set);
        // Takes the first photo at once, so the card isn't empty until somebody presses.
        Take();
        Every(.1, () => live.Bitmap = Look(30), rests: false);
        Every(2.5, () => glint.Jump());
    }

    /// <summary>
    /// The live picture and the photo share one film, at 30 and 50 pixels, so the size is set
    /// before each shot.
    /// </summary>
    Bitmap Look(int pixels)
    {
        (film.width, film.height) = (pixels, pixels);
        return film.BuildTexture2D();
    }

    void Take(bool isAsked = false)
    {
        photo.Bitmap = Look(50);
        photo.PunchScale(new(.12f), .35, 6);
        VoskSoundHelper.Play("touch");
        if (isAsked) Say("Click!");
    }

    protected override void End() => set.Destroy();
}
