/*
 * Exhibits about what a device brings along: screen size, notches, sound, permissions, memory and
 * window. `Tree` builds the elements, `Begin` starts what runs by itself, and `End`, where there
 * is one, takes back changes that reach beyond the stage. Three exhibits share a pattern: a drag
 * on `Touch` goes to a `Sway` through `Take`, and the `Sway` gets a callback that redraws
 * everything from one number. It's made in `Begin`, so its field is null until then and drags are
 * passed on with `?.`.
 */
using System.Globalization;
using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Attic.Older;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class DeviceRoom
{
    public static Exhibit[] Exhibits =>
    [
        new RealCentimetres(),
        new RoomForANotch(),
        new AnyShapeOfScreen(),
        new RecordPlayer(),
        new MayI(),
        new MemoryAndPictures(),
    ];
}

sealed class RealCentimetres()
    : Exhibit("Real centimetres", "As long as on a ruler, however fine the screen. Drag the coin!", "Display.VoskTool")
{
    /// <summary>
    /// Free space at both ends of the ruler, in units of the stage.
    /// </summary>
    const float Margin = 16;
    readonly Image coin = new("coin01") { Y = 18, TakesTouch = false };
    readonly Label length = new("", TextStyle.Number.At(26)) { Y = 62 };
    readonly SceneObject mark = new();
    /// <summary>
    /// Length of one millimetre on the stage. `Begin` must set it before `Measure` runs, which
    /// divides by it.
    /// </summary>
    float unit;
    Sway? place;

    /// <summary>
    /// `at.X` counts from the middle, the ruler from its zero line. A finger at `Margin - Stage.X /
    /// 2` gives 0.
    /// </summary>
    protected override Element Tree() => new Touch
    {
        Dragged = at => place?.Take(at.X + Stage.X / 2 - Margin),
        Children = [new Card("inset") { Y = -46, Width = Stage.X - 8, Height = 62, TakesTouch = false }, mark, coin, length],
    };

    protected override void Begin()
    {
        unit = Display.VoskTool.ConvertMillimeterToWorldLength(Scene.SceneCamera, 1);
        // The origin of `mark` is the zero line, so the lines and numbers below need only their
        // distance from it.
        mark.Position = new(Margin - Stage.X / 2, -17);
        // One line for each millimetre until the ruler's length is used up. This relies on `unit`
        // being above zero, or the loop would not end.
        for (var i = 0; i * unit < Stage.X - 2 * Margin; i++)
        {
            var height = i % 10 == 0 ? 24 : i % 5 == 0 ? 16 : 9;
            // Starts 1 to the left and is 2 wide, so the line's middle is the exact place. Its
            // lower edge depends on the height, which leaves the upper edges level at -2.
            mark.Add(new MeshFilter { Mesh = Mesh.Quad(new(i * unit - 1, -height - 2, 2, height)), Tint = "#5a2a0c" });
            if (i % 10 == 0)
                mark.Add(
                    new Label((i / 10).ToString(CultureInfo.InvariantCulture), TextStyle.Heading.At(18)) { Position = new(i * unit, -40) });
        }
        // The coin is 12 mm wide. `Measure` counts on its radius of 6 mm.
        coin.Size = new(unit * 12);
        place = Add(new Sway(0, Stage.X - 2 * Margin, 4, Measure));
    }

    /// <summary>
    /// Rolls the coin without slipping: the way divided by the radius is the angle in radians, and
    /// 57 is about the number of degrees in one. After 6 mm the coin has turned by 57 degrees,
    /// after 12 mm by 114.
    /// </summary>
    void Measure(float at)
    {
        (coin.X, coin.Rotation) = (Margin - Stage.X / 2 + at, -at / (unit * 6) * 57);
        // Goes from stage length to pixels and from there to millimetres, so the number shown
        // doesn't come from `unit`.
        var pixels = at / Display.VoskTool.ConvertPixelToWorldLength(Scene.SceneCamera, 1);
        length.Text = $"{Display.VoskTool.ConvertPixelToMillimeter(Scene.SceneCamera, pixels):0} mm";
    }
}

sealed class RoomForANotch() : Exhibit(
    "Room for a notch",
    "Titles and buttons give way to cameras and bars. Drag!",
    nameof(SimpleSafeArea),
    nameof(MinMaxSafeArea),
    nameof(SafeAreaControl))
{
    /// <summary>
    /// Size of the drawn phone, and the height of its notch when fully out.
    /// </summary>
    const float Broad = 96, High = 158, Largest = 26;
    readonly Image notch = new("dim") { Top = 3, Width = 44, Height = 0, Tint = "#1d1145", TakesTouch = false };
    readonly Image bar = new("dim") { Bottom = 9, Width = 56, Height = 0, Tint = "#1d1145", TakesTouch = false };
    /// <summary>
    /// Kept in a field because `Change` hands it a new area each time.
    /// </summary>
    readonly MinMaxSafeArea middle = new();
    Sway? depth;

    protected override Element Tree()
    {
        var phone = new Card("card") { Width = Broad, Height = High, TakesTouch = false };
        // The finger's height becomes a part from 0 at the top edge of the stage to 1 at the
        // bottom; the middle gives .5.
        return new Touch
        {
            Dragged = at => depth?.Take((Stage.Y / 2 - at.Y) / Stage.Y),
            Children =
            [
                phone.Holding(
                    new Element
                    {
                        Stretch = true,
                        Children = [new Image("inset") { Left = 8, Right = 8, Top = 44, Bottom = 44, TakesTouch = false }],
                    }.With(middle),
                    new Label("Title", TextStyle.Heading.At(18)) { Top = 10 }.With(
                        new SimpleSafeArea { move = SimpleSafeArea.Pivot.UpNotch },
                        new SafeAreaControl { location = SafeAreaControl.Location.TOP }),
                    new Image("button-small-primary") { Bottom = 10, Width = 64, Height = 28, TakesTouch = false }.With(
                        new SimpleSafeArea { move = SimpleSafeArea.Pivot.DownNotch },
                        new SafeAreaControl { location = SafeAreaControl.Location.BOTTOM }),
                    notch, bar),
            ],
        };
    }

    protected override void Begin() => depth = Add(new Sway(0, 1, 1.6f, Change));

    void Change(float part)
    {
        // The lower bar grows to .6 of the notch: a part of 1 gives 26 and 15.6, a part of .5
        // gives 13 and 7.8.
        var (up, down) = (Largest * part, Largest * .6f * part);
        (notch.Height, bar.Height) = (up, down);
        // `SimpleSafeArea` counts in pixels of the screen.
        var pixels = Phone.Current.ScreenSize.Y / Camera.Stage.Y;
        (SimpleSafeArea.SizeDifferenceUp, SimpleSafeArea.SizeDifferenceDown) = (up * pixels, down * pixels);
        // This area counts in units of `Camera.Stage`, not in pixels. It starts above the lower
        // bar and loses the height of both, and it must be set before it's applied.
        middle.SafeArea = new Box(0, down, Camera.Stage.X, Camera.Stage.Y - up - down);
        middle.ApplySafeArea();
    }

    /// <summary>
    /// Both values are static and outlive the exhibit. Left as they are, they could go on moving
    /// titles and buttons elsewhere.
    /// </summary>
    protected override void End() => (SimpleSafeArea.SizeDifferenceUp, SimpleSafeArea.SizeDifferenceDown) = (0, 0);
}

sealed class AnyShapeOfScreen() : Exhibit(
    "Any shape of screen",
    "Corners stay corners, wide or narrow. Drag to pull the frame!",
    nameof(GUIAnchor2),
    nameof(CameraSizeFitter))
{
    /// <summary>
    /// Half the frame's height, the aspect for which the corners are laid out, and their distance
    /// from the edges.
    /// </summary>
    const float Half = 70, Design = 2f / 3, Inset = 20;
    readonly Card frame = new("card-selected") { TakesTouch = false };
    readonly Label size = new("", TextStyle.Label.At(18));
    readonly Camera camera = new() { HalfHeight = Half };
    readonly CameraSizeFitter fitter = new() { size = 10 };
    readonly List<GUIAnchor2> corners = [];
    Sway? shape;

    protected override Element Tree()
    {
        // Half the width divided by half the height is the aspect, so the frame's edge follows the
        // finger: 56 from the middle gives .8 and a frame 112 wide.
        var area = new Touch { Dragged = at => shape?.Take(Math.Abs(at.X) / Half), Children = [frame, camera, size] };
        // The signs of x and y decide both the place of an icon and the sides its anchor holds on
        // to, so the two can't disagree.
        foreach (var (x, y, icon) in new[] { (-1, 1, "icon-home"), (1, 1, "icon-settings"), (-1, -1, "icon-gift"), (1, -1, "icon-star") })
        {
            var corner = new GUIAnchor2 { viewCamera = camera, anchor = new(x < 0, x > 0, y > 0, y < 0) };
            corners.Add(corner);
            // Placed for the aspect `Design`: 26.7 to the side and 50 up or down from the middle.
            // `Align` gets the real aspect later.
            area.Add(new Image(icon)
            {
                Position = new(x * (Half * Design - Inset), y * (Half - Inset)),
                Width = 30, Height = 30, TakesTouch = false,
            }.With(corner));
        }
        // The fitter sits on a camera of its own, apart from the one that the corners use. `Show`
        // casts `fitter.Object` to `Camera` and depends on this.
        return area.Holding(new Camera().With(fitter));
    }

    protected override void Begin() => shape = Add(new Sway(Design, .99f, 2, Show));

    void Show(float aspect)
    {
        frame.Size = new(2 * Half * aspect, 2 * Half);
        foreach (var corner in corners) corner.Align(aspect);
        // Keeps the height of the stage and changes only the width, so the zoom shown follows from
        // the aspect alone.
        fitter.Fit(new(aspect * Camera.Stage.Y, Camera.Stage.Y));
        size.Text = $"Zoom {((Camera)fitter.Object).HalfHeight:0.0}";
    }
}

sealed class RecordPlayer() : Exhibit(
    "Sound and shaking",
    "Press the record, pull it for its pitch. Right: the device.",
    nameof(VoskSound.SetPitch),
    nameof(VoskSound.VolumeOfBGM),
    nameof(VoskSound.warnOnSkip),
    nameof(Vibration))
{
    const string Tune = "Christmas_progressfull";
    const int Channel = 5;
    readonly Image record = new("turnplate") { Width = 126, Height = 126, TakesTouch = false };
    /// <summary>
    /// This and the next line are read when the exhibit is made, before `Begin` or a press changes
    /// anything. `End` puts these values back.
    /// </summary>
    readonly int loudness = AndroidExt.GetMediaVolume();
    readonly bool hadMusic = Phone.Current.IsMusicPlaying, warned = VoskSound.Instance.warnOnSkip;
    /// <summary>
    /// Read at each turn of the record, so a pull changes the sound and the turning together.
    /// </summary>
    float pitch = 1;

    protected override Element Tree() => new()
    {
        Children =
        [
            new Touch
            {
                // `Touch` calls `Pressed` before `Dragged`, so the tune is started before its
                // pitch is set. Letting go pulls by zero, which brings back pitch 1 and the usual
                // volume.
                X = -42, Y = 13, Width = 160, Height = 140,
                Pressed = _ => Play(),
                Dragged = Pull,
                Released = () => Pull(default),
                Children = [record.Holding(new Image("icon-music") { Width = 44, Height = 44, TakesTouch = false })],
            },
            new Column
            {
                X = 92, Y = 13, Spacing = 2,
                Children = [Small("icon-globe", OwnMusic), Small("icon-sound", Louder), Small("icon-vibrate", Shake)],
            },
        ],
    };

    static IconButton Small(string icon, Action click) => new(icon, 42) { Clicked = click };

    /// <summary>Lets the record turn, and the log tell of sounds that are left out.</summary>
    protected override void Begin()
    {
        VoskSound.Instance.warnOnSkip = true;
        // The tween serves only as a clock: its value stays 0 and is ignored, while each call
        // turns the record a little further. -1 repeats it without end.
        TweenVerbs.Value(static () => 0, _ => record.Rotation -= 1.2f * pitch, 1, 1, record).SetLoops(-1);
    }

    void Play()
    {
        VoskSound.Instance.PlayBGM(Tune, VoskSoundHelper.VolumeBGM, Channel, true, false);
        // Asks whether the tune really plays, because it can be left out while the device's own
        // music is on.
        Say(VoskSound.Instance.IsPlayingBGM(Channel) ? "Pull: pitch and volume" : "The device's music plays");
    }

    void Pull(Vector2 by)
    {
        // A pull of 45 to the right gives 1.5, and one of 80 to the left stops at .3. Upwards, 40
        // makes it half as loud again, but not above 1.
        pitch = Math.Clamp(1 + by.X / 90, .3f, 2);
        VoskSound.Instance.SetPitch(Tune, pitch, false);
        VoskSound.Instance.VolumeOfBGM = Math.Clamp(VoskSoundHelper.VolumeBGM * (1 + by.Y / 80), 0, 1);
    }

    // Acts as if another program began or stopped playing music. While it plays, the game's music is silent.
    void OwnMusic()
    {
        Phone.Current.IsMusicPlaying = !Phone.Current.IsMusicPlaying;
        // Needed only when the other music begins. When that ends, the tune stays silent until the
        // record is pressed again.
        if (Phone.Current.IsMusicPlaying) VoskSoundHelper.StopBGM(Channel);
        Say(Phone.Current.IsMusicPlaying ? "Another program plays" : "Only the game is heard");
    }

    void Louder()
    {
        const int step = 5, loudest = 15;
        // Adding a step before taking the remainder lets 15 itself be reached: from 0 it goes to
        // 5, 10, 15 and back to 0.
        AndroidExt.SetMediaVolume((AndroidExt.GetMediaVolume() + step) % (loudest + step));
        VoskSoundHelper.Play("coin");
        Say($"Device volume: {AndroidExt.GetMediaVolume()} of {loudest}");
    }

    void Shake()
    {
        VoskSoundHelper.Vibrate(300);
        record.PunchPosition(new(6, 0), .3, 30);
        Say(Vibration.Instance.IsHapticSupported ? "Brrr!" : "Needs a gamepad");
    }

    protected override void End()
    {
        // Sound, warnings and the device's state are shared with the rest of the game, so they
        // must not keep what was tried out here.
        VoskSoundHelper.StopBGM(Channel, false);
        VoskSound.Instance.VolumeOfBGM = VoskSoundHelper.VolumeBGM;
        VoskSound.Instance.warnOnSkip = warned;
        Phone.Current.IsMusicPlaying = hadMusic;
        AndroidExt.SetMediaVolume(loudness);
    }
}

sealed class MayI() : Exhibit(
    "May I?",
    "What only the player can allow is asked for first.",
    nameof(NativeInterface.HasPermission),
    nameof(NativeInterface.GrantPermission),
    nameof(NativeInterfaceManager))
{
    /// <summary>
    /// `Kept` is the key under which the answer is stored. It has to contain the same permission
    /// name, or deleting it would forget nothing.
    /// </summary>
    const string Permission = "gallery.OPEN_THE_CHEST", Kept = "Device.Permission." + Permission;
    readonly Image chest = new("img_GoldChest_bottom") { Y = 6, Width = 150, Height = 110, KeepsAspect = true, TakesTouch = false };
    readonly Image padlock = new("icon-lock") { Y = 6, Width = 52, Height = 52, TakesTouch = false };

    protected override Element Tree() => new Touch { Pressed = _ => Ask(), Children = [chest, padlock] };

    /// <summary>
    /// Reads the state anew each time, so the padlock also follows changes that didn't come from
    /// `Ask`.
    /// </summary>
    protected override void Begin() => Every(1.8, () =>
    {
        Show();
        padlock.PunchRotation(14, .5, 8);
    });

    void Ask()
    {
        // 1 means that the question is still open. After an answer, yes or no, a press deletes it
        // instead, so that the next press can ask again.
        if (NativeInterface.HasPermission(Permission) == 1) NativeInterface.GrantPermission(Permission, _ => Show());
        else
        {
            Preferences.DeleteKey(Kept);
            Show();
            Say("Forgotten: ask again");
        }
    }

    void Show()
    {
        // The answer may arrive after the exhibit is gone, for instance when `End` closes the
        // question.
        if (IsDestroyed) return;
        padlock.Sprite = Sprites.Find(
            NativeInterface.HasPermission(Permission) switch { 2 => "icon-unlock", 1 => "icon-lock", _ => "icon-close" });
    }

    /// <summary>Closes an open question first. That counts as a refusal, whose stored answer must be deleted, too.</summary>
    protected override void End()
    {
        Phone.Current.CloseAlerts();
        Preferences.DeleteKey(Kept);
    }
}

sealed class MemoryAndPictures() : Exhibit(
    "Memory and window",
    "Memory in use. Share a picture, or fix the smallest window.",
    nameof(MemoryReporter),
    nameof(NativeInterface.DisplayMetrics),
    nameof(NativeInterface.ShowShare),
    nameof(NativeInterface.SetPreferredMinViewSize))
{
    const int Columns = 44;
    readonly PixelPicture curve = new(VoskTool.CreateDummyTexture(Columns, 10, Color.Clear), 5.6f) { Y = 32 };
    readonly Label number = new("", TextStyle.Label.At(18)) { Y = 70 };
    /// <summary>
    /// Top of the scale. It only grows, so the curve doesn't jump when less memory is used, but
    /// columns already drawn keep their old scale.
    /// </summary>
    float most;
    int moment;
    bool isLimited;

    protected override Element Tree() => new()
    {
        Children =
        [
            new Touch { Pressed = _ => Note(), Children = [curve, number] },
            new Row
            {
                Y = -26, Spacing = 40,
                Children = [new IconButton("icon-share", 52) { Clicked = Share }, new IconButton("icon-lock", 52) { Clicked = Limit }],
            },
        ],
    };

    protected override void Begin()
    {
        // Fills the whole width at once. From then on a column comes every quarter of a second, so
        // the picture spans 11 seconds.
        for (var i = 0; i < Columns; i++) Measure();
        Every(.25, Measure, rests: false);
    }

    // The newest column comes on the right.
    void Measure()
    {
        var used = NativeInterface.GetUsedMemoryByMegabytes();
        // Leaves room above: at 300 MB the top is at least 450, so the column fills at most two
        // thirds of the height.
        most = Math.Max(most, used * 1.5f);
        number.Text = $"{used:0} MB · {NativeInterface.DisplayMetrics.widthPixels} × {NativeInterface.DisplayMetrics.heightPixels}";
        var (rows, pixels) = (curve.Bitmap.Height, curve.Bitmap.Pixels);
        var full = VoskTool.CreateDummyTexture(1, 1, "#2fd6c4").Pixels;
        for (var row = 0; row < rows; row++)
        {
            var line = pixels.AsSpan(row * Columns * 4, Columns * 4);
            // Moves the row one pixel, which is 4 bytes, to the left. `CopyTo` copes with the
            // overlap, and the last pixel is then written anew.
            line[4..].CopyTo(line);
            // Row 0 is the top. Without the wave, 6.67 of 10 rows fill rows 4 to 9. The wave
            // shifts the edge by up to .7 of a row, and `moment` moves on with each row.
            if (used / most * rows + .7f * MathF.Sin(++moment * .4f) > rows - row) full.CopyTo(line[^4..]);
            else line[^4..].Clear();
        }
    }

    void Note()
    {
        new MemoryReporter().onTrimMemory(0, $"{NativeInterface.GetUsedMemoryByMegabytes():0}");
        Say("Noted in the log");
    }

    void Share()
    {
        const int scale = 12;
        var (from, picture) = (curve.Bitmap, VoskTool.CreateDummyTexture(Columns * scale, curve.Bitmap.Height * scale, Color.Clear));
        for (var i = 0; i < picture.Pixels.Length; i++)
        {
            // `i` counts bytes, 4 to a pixel. Byte 25392 is pixel 6348, at 12, 12 in the large
            // picture, and so comes from column 1, row 1 of the curve. `i % 4` keeps the colour
            // channel.
            var (x, y) = (i / 4 % picture.Width / scale, i / 4 / picture.Width / scale);
            picture.Pixels[i] = from.Pixels[(y * Columns + x) * 4 + i % 4];
        }
        // The curve's ground is clear, so it's converted before the picture leaves the game.
        VoskTool.ConvertToNonTransparent(picture);
        NativeInterface.ShowShare("Glintmoor", "This much memory it takes.", picture, _ => Say("Shared"));
    }

    void Limit()
    {
        isLimited = !isLimited;
        // Zero for both sides lifts the limit.
        NativeInterface.SetPreferredMinViewSize(isLimited ? 400 : 0, isLimited ? 700 : 0);
        Say(isLimited ? "Try to make it smaller!" : "Any size again");
    }

    protected override void End()
    {
        Phone.Current.CloseAlerts();
        // The limit belongs to the window and would outlast the exhibit.
        if (isLimited) NativeInterface.SetPreferredMinViewSize(0, 0);
    }
}
