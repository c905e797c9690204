using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>A black layer over everything, even over popups. It dims the screen a little until `FadeIn` or `FadeOut` is called.</summary>
public sealed class GUISceneFader : SingletonComponent<GUISceneFader>
{
    readonly Shade veil = new() { TakesTouch = false };

    public Color fadeColor
    {
        get;
        set
        {
            field = value;
            (veil.Tint, veil.IsShown) = (value, value.A > 0);
        }
    }

    protected override void Init()
    {
        fadeColor = new(0, 0, 0, .3f);
        Object.Add(new Canvas { Camera = new Camera { Depth = 1000 }, Children = [veil] });
    }

    public void FadeIn(float seconds) => Fade(seconds, 0);
    public void FadeOut(float seconds, float alpha) => Fade(seconds, alpha);

    void Fade(float seconds, float alpha)
    {
        if (seconds <= 0) return;
        Tweens.Current.KillTarget(this);
        TweenVerbs.Value(() => fadeColor.A, a => fadeColor = new(0, 0, 0, a), alpha, seconds, this).SetEase(Ease.Linear);
    }
}
