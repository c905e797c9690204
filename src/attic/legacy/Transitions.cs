/*
 * Provides the interchangeable ways to cover a change of scene. `Scene` calls `TranslateOut` for
 * the old scene and `TranslateIn` for the new one; these set the order of lock, messages and
 * effect, while the subclasses only supply the effect in `CoTransitionOut` and `CoTransitionIn`.
 * The objects are kept and used again for later changes, so what `SetCond` stores in one lasts
 * beyond a single change.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>The way from one scene to another: what is seen while the old one leaves and the new one comes.</summary>
public abstract class Transition
{
    /// <summary>Whether touches are blocked during the transition.</summary>
    protected bool needLock = true;

    public abstract string Name { get; }
    public abstract IEnumerator<object?> CoTransitionIn(float duration);
    public abstract IEnumerator<object?> CoTransitionOut(float duration);

    public IEnumerator<object?> TranslateOut(float duration, SceneObject? nextScene)
    {
        // Read once, so that `Lock` and `Unlock` stay a pair even if `needLock` changes while the
        // routine waits.
        var locks = needLock;
        if (locks) Scene.Lock();
        Scene.OnWillLeaveScene();
        // The scene is switched off only after the effect has ended, so it can still be seen while
        // it is being covered.
        yield return TaskManager.StartRoutine(CoTransitionOut(duration));
        Scene.OnDidLeaveScene(nextScene);
        if (locks) Scene.Unlock();
    }

    public IEnumerator<object?> TranslateIn(float duration, object? param)
    {
        var locks = needLock;
        if (locks) Scene.Lock();
        // The new scene is switched on and set up before the effect uncovers it; `OnDidEnterScene`
        // follows when the effect is over.
        Scene.OnWillEnterScene(param);
        yield return TaskManager.StartRoutine(CoTransitionIn(duration));
        Scene.OnDidEnterScene();
        if (locks) Scene.Unlock();
    }
}

public sealed class FadeTransition : Transition
{
    public override string Name => "Fade";

    public override IEnumerator<object?> CoTransitionIn(float duration)
    {
        GUISceneFader.Instance.FadeIn(duration);
        yield return WaitFor.Seconds(duration);
    }

    public override IEnumerator<object?> CoTransitionOut(float duration)
    {
        // A duration of 0, as `Replace` passes it, turns the screen black at once instead of
        // fading.
        if (duration > 0) GUISceneFader.Instance.FadeOut(duration, 1);
        else GUISceneFader.Instance.fadeColor = Color.Black;
        yield return WaitFor.Seconds(duration);
    }
}

public sealed class DelayTransition : Transition
{
    public override string Name => "Delay";
    public override IEnumerator<object?> CoTransitionIn(float duration) => Rest(duration);
    public override IEnumerator<object?> CoTransitionOut(float duration) => Rest(duration);

    /// <summary>
    /// Draws nothing and only lets the time pass; for 0 seconds it ends without waiting.
    /// </summary>
    static IEnumerator<object?> Rest(float duration)
    {
        if (duration > 0) yield return WaitFor.Seconds(duration);
    }
}

/// <summary>Covers the change with the closing and opening hole of `GUISceneSpotlight`.</summary>
public abstract class IrisTransition(string mode) : Transition
{
    const double Dark = .2;

    /// <summary>
    /// `mode` is both the key for `TransitionName` and the shape that `GUISceneSpotlight` is asked
    /// for, so the two can't be changed apart.
    /// </summary>
    public override string Name => mode;

    public override IEnumerator<object?> CoTransitionIn(float duration)
    {
        // The screen stays covered a little longer, in addition to `duration`: half a change of .5
        // seconds takes .7 on the way in.
        yield return WaitFor.Seconds(Dark);
        GUISceneSpotlight.Hide(duration, mode);
        yield return WaitFor.Seconds(duration);
    }

    public override IEnumerator<object?> CoTransitionOut(float duration)
    {
        GUISceneSpotlight.Show(duration, mode);
        yield return WaitFor.Seconds(duration);
    }
}

public sealed class SpotlightTransition() : IrisTransition("Spotlight");
public sealed class StarSpotlightTransition() : IrisTransition("StarSpotlight");
public sealed class HexagonSpotlightTransition() : IrisTransition("HexagonSpotlight");
public sealed class CustomTransition() : IrisTransition("Custom");

/// <summary>An advertisement covers the change.</summary>
public sealed class InterstitialTransition : Transition
{
    string? sceneName;
    bool isEnter;

    public override string Name => "Interstitial";

    /// <summary>Chooses the advertisement. Touches aren't blocked, since it covers the screen.</summary>
    public void SetCond(string sceneName_, bool isEnter_) => (sceneName, isEnter, needLock) = (sceneName_, isEnter_, false);

    public override IEnumerator<object?> CoTransitionIn(float duration)
    {
        // There is nothing to uncover here, so the new scene is ready after one step, whatever
        // `duration` says.
        yield return null;
    }

    public override IEnumerator<object?> CoTransitionOut(float duration)
    {
        Debugger.LogVerbose("InterstitialTransition.CoTransitionOut");
        var ads = Scene.Interstitials;
        // Asked again, since the answer may have changed after `CreateTransition` chose this
        // transition. An empty `sceneName` means that `SetCond` hasn't been called since the last
        // advertisement closed.
        var isDue = !string.IsNullOrEmpty(sceneName) && ads?.IsPossibleToShowInterstitial(sceneName, isEnter) == true;
        Debugger.Assert(isDue);
        // Closing the advertisement uses up the choice made by `SetCond`. The routine doesn't wait
        // for that: it goes on after one step, and the change of scene continues meanwhile.
        if (isDue) ads!.ShowInterstitial(sceneName!, isEnter, () => sceneName = null);
        yield return null;
    }
}
