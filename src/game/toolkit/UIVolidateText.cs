using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>A short notice that drifts away and fades: take "UIVolidateText" from the pool, put it somewhere and call <see cref="Init"/>.</summary>
public sealed class UIVolidateText : Recycler
{
    public required Label textField { get; init; }
    public Ease ease { get; init; } = Ease.OutCubic;

    /// <summary>Shows `text` and moves it by `dest` while it fades. Earlier notices disappear.</summary>
    public void Init(string text, Vector2 dest, float duration)
    {
        Unsay();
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

    /// <summary>Hides all notices that are still shown, as they don't hold any more.</summary>
    public static void Unsay()
    {
        foreach (var notice in Pool.GetUsingItems<UIVolidateText>()) notice.Require<UIVolidateText>().textField.Parent!.Active = false;
    }

    // The text stands on a dark plate, since it passes over buttons and light pages.
    [Template("UIVolidateText")]
    static SceneObject Layout()
    {
        var plate = new Row
        {
            Height = 46, Padding = new(24, 0, 24, 0),
            Children =
            [
                new Image("name-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                new Label("", TextStyle.Label.At(24)) { Name = "Text" }.Into(out var label),
            ],
        };
        return new Element { Children = [plate] }.With(new UIVolidateText { textField = label });
    }
}
