/*
 * Holds colours as four floats and converts them to and from hex text and `Vector4`. Text converts
 * implicitly through `Parse`, so a string can stand where a colour is expected. The constructor
 * takes channels outside 0 to 1 as they are; `ToHex` clamps them.
 */
using System.Globalization;
using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>A colour with straight (not premultiplied) opacity; each channel from 0 to 1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    /// <summary>
    /// White rather than black, so a blend between `White` and this changes only the opacity.
    /// </summary>
    public static readonly Color Clear = new(1, 1, 1, 0);

    public Color WithAlpha(float a) => this with { A = a };

    /// <summary>Reads "#rrggbb" or "#rrggbbaa"; white when it can't.</summary>
    public static Color Parse(string hex)
    {
        var digits = hex.AsSpan().TrimStart('#');
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var bits))
            return White;
        // Six digits get a full opacity appended, so both lengths unpack alike: 336699 becomes
        // 336699ff.
        if (digits.Length == 6) bits = bits << 8 | 0xff;
        return new((bits >> 24) / 255f, (bits >> 16 & 255) / 255f, (bits >> 8 & 255) / 255f, (bits & 255) / 255f);
    }

    /// <summary>Writes the colour as "#rrggbbaa", which `Parse` reads.</summary>
    public string ToHex()
    {
        static int Part(float channel) => (int)MathF.Round(Math.Clamp(channel, 0, 1) * 255);
        return string.Create(CultureInfo.InvariantCulture, $"#{Part(R):x2}{Part(G):x2}{Part(B):x2}{Part(A):x2}");
    }

    public static implicit operator Color(string hex) => Parse(hex);
    public static implicit operator Vector4(Color c) => new(c.R, c.G, c.B, c.A);
    public static explicit operator Color(Vector4 v) => new(v.X, v.Y, v.Z, v.W);
    /// <summary>
    /// `t` isn't clamped, so an ease that overshoots leads past `b`.
    /// </summary>
    public static Color Lerp(Color a, Color b, float t) => (Color)Vector4.Lerp(a, b, t);
}
