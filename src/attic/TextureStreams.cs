using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>An image whose picture can be shifted and turned within its rectangle.</summary>
public sealed class StreamImage : Image
{
    Cutout? cutout;

    public StreamImage(string sprite) : base(sprite) => TakesTouch = false;

    /// <summary>How far the picture is shifted: 1 is its whole width or height.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>How far the picture is turned about its middle, in radians.</summary>
    public float UVRotation { get; set; }

    /// <summary>Whether the picture is tiled. If not, it's drawn once and the rest of the rectangle stays empty.</summary>
    public bool Repeats { get; init; } = true;

    /// <summary>If set, the picture is only seen within this shape.</summary>
    public Sprite? Shape { get; init; }

    public override Cutout? Cutout
    {
        get
        {
            if (Repeats && Shape == null) return null;
            cutout ??= new Cutout { Box = default, Shape = Shape };
            cutout.Box = LocalBounds;
            return cutout;
        }
        set { }
    }

    protected override void Draw(Painter painter)
    {
        if (Sprite == null) return;
        var box = LocalBounds;
        if (UVRotation != 0) painter.Sprite(Sprite, Corners.Of(box).Through(Matrix3x2.CreateRotation(-UVRotation, box.Center)), Tint);
        else if (!Repeats) painter.Sprite(Sprite, Tile(box, -Offset), Tint);
        else DrawTiles(painter, box, new(Part(Offset.X), Part(Offset.Y)));
    }

    static float Part(float offset) => offset - MathF.Floor(offset);
    static Box Tile(Box box, Vector2 by) => new(box.X + by.X * box.Width, box.Y + by.Y * box.Height, box.Width, box.Height);

    void DrawTiles(Painter painter, Box box, Vector2 from)
    {
        for (var i = 0; i < 4; i++)
        {
            var tile = new Vector2(i % 2, i / 2);
            var (min, max) = (Vector2.Max(from - tile, default), Vector2.Min(Vector2.One + from - tile, Vector2.One));
            if (min.X < max.X && min.Y < max.Y) painter.SpritePart(Sprite!, Tile(box, tile - from), Box.Between(min, max), Tint);
        }
    }
}

/// <summary>Moves the picture of a `StreamImage` without end.</summary>
public sealed class UVStreamMain : Component
{
    public float XSpeed { get; set; } = .5f;
    public float YSpeed { get; set; }
    public float XOffset { get; private set; }
    public float YOffset { get; private set; }

    protected override void OnUpdate()
    {
        XOffset += XSpeed / Clock.TicksPerSecond;
        YOffset += YSpeed / Clock.TicksPerSecond;
        ((StreamImage)Object).Offset = new(XOffset, YOffset);
    }
}

/// <summary>Moves the picture of a `StreamImage` once by its own size, waits for `interval`, and begins again.</summary>
public class UVStreamWave : Component
{
    public float XSpeed { get; set; } = .5f;
    public float YSpeed { get; set; }
    public float interval { get; set; }
    float XOffset, YOffset;

    protected override void OnEnable() => StartRoutine(Run());

    IEnumerator<object?> Run()
    {
        while (true)
        {
            while (XOffset is >= 0 and <= 1 && YOffset is >= 0 and <= 1)
            {
                ((StreamImage)Object).Offset = new(XOffset, YOffset);
                XOffset += XSpeed / Clock.TicksPerSecond;
                YOffset += YSpeed / Clock.TicksPerSecond;
                yield return null;
            }
            if (XOffset is < 0 or > 1) XOffset = 0;
            if (YOffset is < 0 or > 1) YOffset = 0;
            yield return interval > 0 ? WaitFor.Seconds(interval) : null;
        }
    }
}

/// <summary>Another name for `UVStreamWave`, for images of the user interface.</summary>
public sealed class UVStreamWaveUi : UVStreamWave;

/// <summary>Moves or turns the picture of a `StreamImage`, such as light that sweeps over an icon, and waits after each pass.</summary>
public sealed class UVStreamController : Component
{
    public float xOffsetA { get; init; } = 1;
    public float xOffsetB { get; init; } = -1;
    public float yOffsetA { get; init; } = 1;
    public float yOffsetB { get; init; } = -1;
    public float xSpeed { get; set; } = 1;
    public float ySpeed { get; set; } = 1;

    /// <summary>Radians per second. Unless it's 0, the picture turns instead of moving.</summary>
    public float RotationSpeed { get; set; }
    public float delayTime { get; set; } = 1;
    public float rotationSet { get; init; }

    StreamImage Image => (StreamImage)Object;

    protected override void OnEnable() => StartRoutine(RotationSpeed != 0 ? Turn() : Sweep());

    IEnumerator<object?> Turn()
    {
        const float half = 3.14f, second = 1f / Clock.TicksPerSecond;
        while (true)
        {
            for (var rotation = -half; rotation is >= -half and <= half; rotation += second * RotationSpeed)
            {
                (Image.Offset, Image.UVRotation) = (default, rotation);
                yield return null;
            }
            yield return WaitFor.Seconds(delayTime);
        }
    }

    IEnumerator<object?> Sweep()
    {
        const float second = 1f / Clock.TicksPerSecond;
        while (true)
        {
            var (x, y) = (xOffsetA, yOffsetA);
            while (x >= xOffsetB && x <= xOffsetA && y >= yOffsetB && y <= yOffsetA)
            {
                (Image.Offset, Image.UVRotation) = (new(x, y), rotationSet);
                yield return null;
                x -= second * xSpeed;
                y -= second * ySpeed;
            }
            yield return WaitFor.Seconds(delayTime);
        }
    }
}
