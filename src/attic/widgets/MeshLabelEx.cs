using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Lets the number on a label count up.</summary>
public static class MeshLabelEx
{
    public static Tween IncreaseNumberWithAnimation(this Label label, int goal, float duration, Func<string, string>? preProcessing = null)
    {
        Tweens.Current.KillTarget(label);
        return TweenVerbs.Count(label.TrimToNumber(), goal, value =>
        {
            var text = value.ToString("N0", CultureInfo.CurrentCulture);
            label.Text = preProcessing?.Invoke(text) ?? text;
        }, duration, label).SetEase(Ease.Linear);
    }

    /// <summary>The digits of a label as a number.</summary>
    public static int TrimToNumber(this Label label)
    {
        if (int.TryParse(string.Concat(label.Text.Where(char.IsAsciiDigit)), CultureInfo.InvariantCulture, out var number)) return number;
        Debugger.LogError("Error : TrimToNumber");
        return 0;
    }
}

/// <summary>The same methods as in `MeshLabelEx`, by the name used for texts in the world.</summary>
public static class TextMeshEx
{
    public static Tween IncreaseNumberWithAnimation(Label label, int goal, float duration, Func<string, string>? preProcessing = null) =>
        MeshLabelEx.IncreaseNumberWithAnimation(label, goal, duration, preProcessing);
    public static int TrimToNumber(Label label) => MeshLabelEx.TrimToNumber(label);
}
