using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>A word whose letters jump in one after the other, dance once more if there's time, and fly off.</summary>
public sealed class DancingWord : Label
{
    const float Together = .45f, LetterLeaves = .21f;

    static readonly Curve size = Curve.From(0).To(1.35f, .13f).To(.92f, .1f, Ease.InOutSine).To(1, .1f, Ease.InOutSine);
    static readonly Curve drop = Curve.From(90).To(0, .16f, Ease.InQuad);
    static readonly Curve wave = Curve.From(0).Hold(.75f).To(26, .13f).To(0, .15f, Ease.InQuad).To(7, .07f).To(0, .08f, Ease.InQuad);
    static readonly Curve away = Curve.From(0).To(-.25f, .07f).To(1, LetterLeaves - .07f, Ease.InQuad);

    long started = long.MaxValue / 2;
    float leaves;

    public DancingWord(string text, TextStyle style) : base(text, style) => Bend = Dance;

    /// <summary>Starts the dance. After `seconds` the word is gone.</summary>
    public void Play(float seconds)
    {
        started = World!.Clock.Ticks;
        leaves = seconds - LetterLeaves;
    }

    Matrix3x2 Dance(LetterPlace letter)
    {
        var age = (World!.Clock.Ticks - started) / (float)Clock.TicksPerSecond;
        var part = letter.Index / (float)Math.Max(1, letter.Count);
        var own = age - part * Together;
        var gone = away.At(age - leaves + (1 - part) * .12f);
        var height = drop.At(own) + wave.At(own) + gone * 160;
        return Matrix3x2.CreateScale(size.At(own) * (1 - Math.Max(0, gone)), letter.Foot) * Matrix3x2.CreateTranslation(0, height);
    }
}
