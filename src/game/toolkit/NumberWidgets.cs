using System.Globalization;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// A short notice that drifts away and fades: take "UIVolidateText" from the pool, put it somewhere and call <see cref="Init"/>.
public sealed class UIVolidateText : Recycler
{
    public required Label textField { get; init; }
    public Ease ease { get; init; } = Ease.OutCubic;

    public void Init(string text, Vector2 dest, float duration)
    {
        textField.Text = text;
        textField.Parent!.Active = true;
        Flow.Run(this, () => DOVolidateAsync(dest, duration));
    }

    async Task DOVolidateAsync(Vector2 dest, float duration)
    {
        Object.UniformScale = 1;
        Object.Opacity = 1;
        _ = Object.FadeTo(0, duration).SetEase(Ease.InQuad);
        await Object.MoveBy(dest, duration).SetEase(ease);
        Pool.Abandon(Object);
    }

    /// What it says doesn't hold any more.
    public void Hide() => textField.Parent!.Active = false;

    /// It passes over buttons and light pages alike.
    [Template("UIVolidateText")]
    static SceneObject Layout()
    {
        var plate = new Row
        {
            Height = 46,
            Padding = new(24, 0, 24, 0),
            Children =
            [
                new Image("name-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                new Label("", TextStyle.Label.At(24)) { Name = "Text" }.Into(out var label),
            ],
        };
        return new Element { Children = [plate] }.With(new UIVolidateText { textField = label });
    }
}

/// Lets the number on a label count up.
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

    /// The digits of a label as a number.
    public static int TrimToNumber(this Label label)
    {
        if (int.TryParse(string.Concat(label.Text.Where(char.IsAsciiDigit)), CultureInfo.InvariantCulture, out var number)) return number;
        Debugger.LogError("Error : TrimToNumber");
        return 0;
    }
}

/// The same by the name that texts in the world have.
public static class TextMeshEx
{
    public static Tween IncreaseNumberWithAnimation(Label label, int goal, float duration, Func<string, string>? preProcessing = null) =>
        MeshLabelEx.IncreaseNumberWithAnimation(label, goal, duration, preProcessing);
    public static int TrimToNumber(Label label) => MeshLabelEx.TrimToNumber(label);
}

/// A number in the large festive digits; nothing for 0 and below.
public sealed class UINumberImage : Label
{
    public UINumberImage() => Style = TextStyle.Praise;

    public int CurrentNumber { get; private set; } = -1;

    public void Display(int number)
    {
        CurrentNumber = number;
        Text = number > 0 ? number.ToString(CultureInfo.InvariantCulture) : "";
    }
}
