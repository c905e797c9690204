using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Bends its label's lines along a circle around the label's own place.</summary>
public sealed class RichTextCurve : Component
{
    public float radius { get; set; } = 10;

    /// <summary>How much of the circle a line covers. A line of few letters covers less, as `maxDegreesPerLetter` allows.</summary>
    public float arcDegrees { get; set; } = 90;
    public int maxDegreesPerLetter { get; set; } = 360;

    /// <summary>Where on the circle the middle of a line stands, in degrees: -90 is the top.</summary>
    public float angularOffset { get; set; } = -90;

    protected override void OnEnable() => ((Label)Object).Bend = ComputeTransformationMatrix;
    protected override void OnDisable() => ((Label)Object).Bend = null;

    Matrix3x2 ComputeTransformationMatrix(LetterPlace letter)
    {
        var place = letter.Text.Width > 0 ? (letter.Foot.X - letter.Text.X) / letter.Text.Width : .5f;
        var arc = Math.Min(arcDegrees, letter.Count * maxDegreesPerLetter);
        var angle = (angularOffset + (place - .5f) * arc) * MathF.PI / 180;
        var style = ((Label)Object).Style;
        var (sin, cos) = MathF.SinCos(angle);
        var own = radius - letter.Line * style.Size * style.Leading;
        var upright = Matrix3x2.CreateTranslation(-letter.Foot) * Matrix3x2.CreateRotation(-angle - MathF.PI / 2);
        return upright * Matrix3x2.CreateTranslation(cos * own, -sin * own);
    }
}
