using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>How particles leave and what becomes of them. Lengths in local units, times in seconds, angles in degrees.</summary>
public sealed record ParticleStyle
{
    public required Sprite?[] Sprites { get; init; }
    public int Count { get; init; } = 8;

    /// <summary>Particles a second while the effect plays. If it's set, `Count` is ignored.</summary>
    public float Rate { get; init; }

    /// <summary>How long new particles appear. 0 is a single burst or, with a `Rate`, no end.</summary>
    public float Duration { get; init; }
    public (float Min, float Max) Life { get; init; } = (.3f, .5f);
    public (float Min, float Max) Speed { get; init; } = (1, 3);
    public (float Min, float Max) Angle { get; init; } = (0, 360);
    public (float Min, float Max) Size { get; init; } = (.2f, .4f);
    public (float Min, float Max) Turn { get; init; } = (0, 360);
    public (float Min, float Max) Spin { get; init; } = (-180, 180);

    /// <summary>The size at the end, in parts of the first.</summary>
    public float EndSize { get; init; } = .3f;
    public float Gravity { get; init; }

    /// <summary>The part of the speed that's left after a second; 1 doesn't slow particles down.</summary>
    public float Drag { get; init; } = 1;
    public Vector2 Area { get; init; }
    public Color Tint { get; init; } = Color.White;

    /// <summary>How far particles swing to either side (x), and up and down (y). One swing takes `SwaySeconds`.</summary>
    public Vector2 Sway { get; init; }
    public float SwaySeconds { get; init; } = 4;

    /// <summary>The part of its life that a particle takes to appear.</summary>
    public float FadesIn { get; init; }

    /// <summary>The part of its life after which a particle fades.</summary>
    public float FadesFrom { get; init; } = .6f;
    public bool Additive { get; init; }
}

/// <summary>A cloud of sprites.</summary>
public sealed class Particles : Playable
{
    static readonly Material additive = new() { Additive = true };

    long stopped = long.MaxValue;
    uint seed;

    public Particles(ParticleStyle style)
    {
        Style = style;
        if (style.Additive) Material = additive;
    }

    public ParticleStyle Style { get; set; }

    public override float Length => Style.Duration + Style.Life.Max;

    public bool IsPlaying => Started != Never && World is { } world && (Style.Rate > 0 && Style.Duration <= 0
        ? world.Clock.Ticks < (stopped == long.MaxValue ? long.MaxValue : stopped + Style.Life.Max * Clock.TicksPerSecond)
        : world.Clock.Ticks - Started < Length * Clock.TicksPerSecond);

    public override void Play()
    {
        base.Play();
        stopped = long.MaxValue;
        seed = (uint)World!.Effects.NextBits();
    }

    /// <summary>Plays as if the effect had begun earlier, so that all its particles are there at once.</summary>
    public void PlayOn()
    {
        Play();
        Started -= (long)(Style.Life.Max * Clock.TicksPerSecond);
    }

    /// <summary>Makes no new particles. Those that are visible live on to their end.</summary>
    public void Stop() => stopped = Math.Min(stopped, World?.Clock.Ticks ?? 0);

    protected override void Draw(Painter painter, float now)
    {
        var end = stopped == long.MaxValue ? float.MaxValue : (stopped - Started) / (float)Clock.TicksPerSecond;
        if (Style.Rate <= 0)
        {
            for (var i = 0; i < Style.Count; i++)
            {
                var born = Style.Duration * i / Math.Max(1, Style.Count);
                if (born < end) DrawOne(painter, (uint)i, now - born);
            }
            return;
        }
        var last = Style.Duration > 0 ? Math.Min(Style.Duration, end) : end;
        var newest = (int)(Math.Min(now, last) * Style.Rate);
        var oldest = Math.Max(0, (int)((now - Style.Life.Max) * Style.Rate));
        for (var i = oldest; i <= newest; i++) DrawOne(painter, (uint)i, now - i / Style.Rate);
    }

    void DrawOne(Painter painter, uint number, float age)
    {
        var chance = new Chance(seed + number * 0x9E3779B9);
        var style = Style;
        var life = chance.Between(style.Life);
        if (age < 0 || age >= life) return;
        var part = age / life;
        var angle = chance.Between(style.Angle) * (MathF.PI / 180);
        var speed = chance.Between(style.Speed);
        var way = style.Drag >= 1 ? age : (MathF.Pow(style.Drag, age) - 1) / MathF.Log(style.Drag);
        var place = new Vector2(chance.Between((-.5f, .5f)), chance.Between((-.5f, .5f))) * style.Area
            + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * speed * way + new Vector2(0, -style.Gravity * age * age / 2);
        if (style.Sway != default)
        {
            var swing = age / style.SwaySeconds * MathF.Tau + number;
            place += style.Sway * new Vector2(MathF.Sin(swing), MathF.Cos(swing * 1.3f));
        }
        var size = chance.Between(style.Size) * (1 + (style.EndSize - 1) * part);
        var turn = (chance.Between(style.Turn) + chance.Between(style.Spin) * age) * (MathF.PI / 180);
        var sprite = style.Sprites[chance.Next() % (uint)style.Sprites.Length];
        if (sprite == null) return;
        var opacity = part < style.FadesIn ? part / style.FadesIn
            : part < style.FadesFrom ? 1
            : (1 - part) / (1 - style.FadesFrom);
        var (sin, cos) = MathF.SinCos(turn);
        var half = sprite.Size / Math.Max(sprite.Size.X, sprite.Size.Y) * size / 2;
        Vector2 right = new Vector2(cos, sin) * half.X, up = new Vector2(-sin, cos) * half.Y;
        var corners = new Corners(place - right - up, place - right + up, place + right + up, place + right - up);
        painter.Sprite(sprite, corners, style.Tint with { A = style.Tint.A * opacity });
    }

    // Random numbers from a seed. A particle draws the same ones in every frame, so nothing about it has to be stored.
    struct Chance(uint state)
    {
        uint state = state;

        public uint Next()
        {
            state = state * 747796405 + 2891336453;
            var word = ((state >> (int)((state >> 28) + 4)) ^ state) * 277803737;
            return (word >> 22) ^ word;
        }

        public float Between((float Min, float Max) range) => range.Min + (range.Max - range.Min) * (Next() >> 8) * (1f / (1 << 24));
    }
}
