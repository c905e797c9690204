using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Parts for the effects that are made of light: rings, glows, sparks and beams.</summary>
static partial class BoardEffects
{
    /// <summary>Name of the beams that `DefaultEffect` cuts off where the board's cells end.</summary>
    public const string AlongCells = "AlongCells";

    static readonly Material shining = new() { Additive = true };
    static readonly Color[] rainbow = ["#ff5a6e", "#ff9a3c", "#ffe14a", "#6fe04a", "#4ab8ff", "#c46bff"];

    // The light's colour for a jewel, by the letter of the jewel's colour.
    static Color Light(string letter) =>
        letter switch { "r" => "#ff6a5e", "y" => "#ffd02e", "g" => "#6ee03a", "b" => "#3fb4ff", "p" => "#c862ff", _ => "#ff9a2e" };

    // A ring that widens and gets thinner.
    static Ring Wave(Color tint, float from, float to, float seconds, float thick = .5f, float after = 0, Color[]? colors = null) => new()
    {
        After = after, Tint = tint, Colors = colors, Heat = .12f,
        Radius = Curve.From(from * cell).To(to * cell, seconds),
        Width = Curve.From(thick * cell).To(0, seconds, Ease.InSine),
    };

    // A glow that is there at once and goes quickly.
    static Flash Glow(float size, float seconds, Color tint, float after = 0) => new("dust")
    {
        After = after, Tint = tint, Size = size * cell, Material = shining,
        Growth = Curve.From(.8f).To(1, seconds),
        Fade = Curve.From(1).To(0, seconds, Ease.InSine),
    };

    // A white-hot spark.
    static Flash Star(float size, float seconds) => new("fx-spark")
    {
        Tint = "#fff6e0", Size = size * cell,
        Growth = Curve.From(.6f).To(1, seconds / 4).To(0, seconds * 3 / 4, Ease.InQuad),
        Turn = Curve.From(0).To(60, seconds),
    };

    // A beam to both sides. It starts as a thin white-hot line, runs as fast as the jewels burst, swells, and ends by getting thinner.
    static Beam Line(Color tint, float thick, float secondsPerCell, float after = 0, float turn = 0, float beside = 0)
    {
        const int cells = 9;
        Curve Run(float way) => Curve.From(0).To(way * .8f * cell, .05f).To(way * cells * cell, cells * secondsPerCell, Ease.Linear);
        return new Beam
        {
            Name = AlongCells, After = after, Tint = tint, Rotation = turn,
            Position = Vector2.Transform(new(0, beside * cell), Matrix3x2.CreateRotation(turn * MathF.PI / 180)),
            Back = Run(-1), Front = Run(1),
            Heat = Curve.From(.8f).Hold(.1f).To(.2f, .12f),
            Width = Curve.From(.14f * cell)
                .To(.2f * cell, .08f)
                .To(thick * cell, .1f)
                .Hold(Math.Max(.03f, cells * secondsPerCell - .25f))
                .To(0, .17f, Ease.InQuad),
        };
    }

    // Rings run inwards, faster and faster, to what is about to burst.
    static IEnumerable<Ring> Gathering(float seconds, Color tint, float from, Color[]? colors = null)
    {
        var each = Math.Min(.32f, seconds / 2);
        for (float at = 0; at + each <= seconds + .01f; at += each * .7f, each = Math.Max(.12f, each * .8f))
            yield return new Ring
            {
                After = at, Tint = tint, Colors = colors, Heat = .1f,
                Radius = Curve.From(from * cell).To(.4f * cell, each, Ease.InQuad),
                Width = Curve.From(0).To(.45f * cell, each),
            };
    }

    // A rotation to both sides in turn, further each time, up to `angle` degrees.
    static Curve Trembling(float seconds, float angle)
    {
        const float swing = .045f;
        var curve = Curve.From(0);
        var swings = (int)(seconds / swing);
        for (var i = 1; i <= swings; i++) curve.To((i % 2 * 2 - 1) * angle * i / swings, swing, Ease.InOutSine);
        return curve;
    }
}
