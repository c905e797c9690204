/*
 * Holds small parts for the races' screens: a countdown, a floating message, a press effect, a
 * popup transition and a steady turn. The countdown rewrites its text when its end is set and then
 * once a second through a nested component. The message comes from a pool and returns there when
 * its motion ends. The other three are components that work on the scale or rotation of an object,
 * with their settings fixed at creation. They share no state with one another.
 */
using System.Globalization;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// Counts down to the end of a race: days, and on the last day every second.
public class KeldorRaceTimer : Element
{
    readonly Label timerText;
    DateTime finishDateTime = World.Current.Clock.Now.UtcDateTime;
    /// <summary>
    /// The remaining time last written. Zero makes the next update write the text anew.
    /// </summary>
    TimeSpan cachedTimeSpan;
    string finishText = "Finished";

    public event Action? OnTimerFinished;

    public KeldorRaceTimer(TextStyle? style = null)
    {
        (Width, Height) = (164, 44);
        Add(new Image("name-plate") { Stretch = true, TakesTouch = false });
        Add(new Row
        {
            Stretch = true,
            Spacing = 8,
            Children =
            [
                new Image("icon-clock") { Width = 28, Height = 28, TakesTouch = false },
                timerText = new Label("", style ?? TextStyle.Number.At(24)),
            ],
        });
        Add<Component>(new EachSecond(this));
    }

    public string Text => timerText.Text;

    /// In UTC. It's written at once, or "Finished" would flash first.
    public void SetFinishTime(DateTime dateTime)
    {
        (finishDateTime, cachedTimeSpan) = (dateTime, TimeSpan.Zero);
        UpdateTimerText();
    }

    /// <summary>
    /// Turns the span into a moment on the same clock that UpdateTimerText reads, so the two cancel
    /// out.
    /// </summary>
    public void SetRemainTime(TimeSpan timeSpan) => SetFinishTime(ClientTime.GetClientTime(false) + timeSpan);
    /// <summary>
    /// Seen from the next update on, as the label isn't rewritten here.
    /// </summary>
    public void SetFinishText(string text) => finishText = text;

    /// <summary>
    /// Counts whole days: 47 hours give "1 Day", and 23 hours give "23:00:00".
    /// </summary>
    public static string TimeFormatFunc(TimeSpan timeSpan) =>
        timeSpan.Days switch { >= 2 => "d' Days'", 1 => "d' Day'", _ => @"hh\:mm\:ss" };

    public void UpdateTimerText()
    {
        var (remaining, before) = (finishDateTime - ClientTime.GetClientTime(false), cachedTimeSpan);
        // While whole days are left, the text changes with the day count alone, so the same count
        // needs no new text.
        if (remaining.Days >= 1 && remaining.Days == before.Days) return;
        cachedTimeSpan = remaining;
        timerText.Text = remaining <= TimeSpan.Zero
            ? finishText
            : remaining.ToString(TimeFormatFunc(remaining), CultureInfo.InvariantCulture);
        // Needs a positive time before, so the event comes once as the end is crossed, and not
        // again on later updates.
        if (remaining <= TimeSpan.Zero && before > TimeSpan.Zero) OnTimerFinished?.Invoke();
    }

    sealed class EachSecond(KeldorRaceTimer timer) : Component
    {
        long last;

        protected override void OnEnable()
        {
            // Time may have passed while the timer was disabled, so the text is written afresh. An
            // end that was reached meanwhile doesn't raise the event.
            timer.cachedTimeSpan = TimeSpan.Zero;
            timer.UpdateTimerText();
        }

        protected override void OnUpdate()
        {
            // Whole seconds: 12.2 and 12.9 both give 12, and the text is written once.
            var now = (long)World.Clock.RealTime;
            if (now == last) return;
            last = now;
            timer.UpdateTimerText();
        }
    }
}

/// A word to the player that floats up and goes.
public sealed class KeldorRaceToastMessageAnimPopup : Recycler
{
    const int InFront = 36000;

    public required Element scaleRoot { get; init; }
    public required Label messageText { get; init; }

    public static KeldorRaceToastMessageAnimPopup? Show(string message, SceneObject? parent = null)
    {
        // Callers must expect null: the pool may have no toast to give.
        if (Pool.GetItem<KeldorRaceToastMessageAnimPopup>(nameof(KeldorRaceToastMessageAnimPopup), parent) is not { } toast) return null;
        toast.Init(message);
        Flow.Run(toast, toast.ShowAsync);
        return toast;
    }

    public void Init(string message)
    {
        messageText.Text = message;
        (scaleRoot.Scale, scaleRoot.AnchoredPosition) = (default, default);
        // Made active after the reset, so the last message's text and place aren't seen.
        Object.Active = true;
    }

    public async Task ShowAsync()
    {
        // The growth is joined to the rise: full size after .2 seconds, 50 units up after 2.
        await TweenVerbs.Sequence(scaleRoot)
            .Append(scaleRoot.MoveAnchoredTo(new Vector2(0, 50), 2))
            .Join(scaleRoot.ScaleTo(1, .2).SetEase(Ease.OutBack));
        // Skipped if the toast went back to the pool while this was waiting.
        if (Object.Active) Abandon();
    }

    public void Abandon() => Pool.AbandonImmediate(Object);

    public override void Release()
    {
        // A motion left running would go on moving the toast after its return.
        Tweens.Current.KillTarget(scaleRoot);
        base.Release();
    }

    [Template(nameof(KeldorRaceToastMessageAnimPopup))]
    static SceneObject Layout() => new Canvas
    {
        Layer = SortingLayer.Popup,
        Order = InFront,
        Children =
        [
            // The stage's middle is where it comes from.
            new Element
            {
                Stretch = true,
                Children =
                [
                    new Row
                    {
                        // The padding surrounds the text alone. The picture ignores the layout and
                        // stretches, so the plate follows the length of the message.
                        Padding = new(44, 24, 44, 24),
                        Children =
                        [
                            new Image("toast") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                            new Label("", TextStyle.Label.At(26)).Into(out var text),
                        ],
                    }.Into(out var root),
                ],
            },
        ],
    }.With(new KeldorRaceToastMessageAnimPopup { scaleRoot = root, messageText = text });
}

/// Gives way under the finger. For whatever can be pressed and isn't a button.
public sealed class KeldorRaceButtonTweener : Component, IPointerDown, IPointerUp, IPointerLeave
{
    const float Least = .1f;

    public float scaleDownRatio { get; init; } = .94f;
    public float duration { get; init; } = .01f;
    Vector2 onUpScale, onDownScale, tweenTargetScale = Vector2.One;
    Tween? tween;

    protected override void OnWake()
    {
        var own = Object.Scale;
        // An object may wake while its own scale is close to zero. Taking that as the resting size
        // would leave it tiny after a press, so below .1 on either axis 1 is used.
        onUpScale = own.X < Least || own.Y < Least ? Vector2.One : own;
        onDownScale = onUpScale * scaleDownRatio;
    }

    protected override void OnDisable()
    {
        tween?.Complete();
        // Zero means that OnWake hasn't set the sizes yet, and writing it would make the object
        // vanish.
        if (onUpScale != default) Object.Scale = onUpScale;
    }

    public void OnPointerDown(PointerEvent e) => ButtonDown();
    public void OnPointerUp(PointerEvent e) => ButtonUp();
    public void OnPointerLeave(PointerEvent e) => ButtonUp();

    public void ButtonDown()
    {
        // A running tween is finished first, so that a quick second press starts from the resting
        // size. With the default ratio that's from 1 to .94.
        tween?.Complete();
        if (duration > 0) Object.Scale = onUpScale;
        TweenButton(onDownScale);
    }

    public void ButtonUp() => TweenButton(onUpScale);

    void TweenButton(Vector2 target)
    {
        // A release is often followed by the pointer leaving, and both ask for the same size. The
        // second request does nothing.
        if (tweenTargetScale == target) return;
        tween?.Complete();
        tweenTargetScale = target;
        if (duration <= 0) Object.Scale = target;
        else tween = Object.ScaleTo(target, duration).SetEase(Ease.Linear);
    }
}

/// How the races' screens come and go.
public sealed class KeldorRaceCustomScaleAnimation : Component, IPopupAnimation
{
    const float Tiny = .001f, Gone = .01f;

    public Element? curtain { get; init; }
    public SceneObject? root { get; init; }
    public float inCurtainAlpha { get; init; } = .75f;
    public float inCurtainDuration { get; init; } = .2f;
    public float inAfterCurtainDelay { get; init; }
    public Vector2 inStartScale { get; init; } = new(.98f);
    public float inDuration { get; init; } = .25f;
    public Ease inEaseType { get; init; } = Ease.OutBack;
    public float inAmplitude { get; init; } = 10;
    public float outCurtainDuration { get; init; }
    public float outBeforeCurtainDelay { get; init; }
    public float outDuration { get; init; }
    public Ease outEaseType { get; init; } = Ease.InBack;
    public float outAmplitude { get; init; } = 1;

    public Task AnimationIn() => PlayFadeAnim(true);
    public Task AnimationOut() => PlayFadeAnim(false);

    public async Task PlayFadeAnim(bool inAnim)
    {
        // Hidden before the wait, or the screen could be seen at full size for a tick.
        if (inAnim)
        {
            if (root != null) root.UniformScale = Tiny;
            if (curtain != null) curtain.Opacity = 0;
            await Wait.Tick();
        }
        var motion = TweenVerbs.Sequence(this);
        // On the way in the curtain starts at once and the root after its delay. On the way out
        // it's the other way round. With the default values, coming in takes .25 seconds, the
        // longer of .2 and .25.
        if (GetCurtainTween(inAnim) is { } dusk) _ = motion.Insert(inAnim ? 0 : outBeforeCurtainDelay, dusk);
        if (GetRootTween(inAnim) is { } size) _ = motion.Insert(inAnim ? inAfterCurtainDelay : 0, size);
        await motion;
        // Also undoes the shrinking to .01 on the way out, so the root is left at its normal size.
        if (root != null) root.UniformScale = 1;
    }

    /// <summary>
    /// Null without a curtain, and the sequence then leaves this part out.
    /// </summary>
    public Tween? GetCurtainTween(bool inAnim) =>
        curtain?.FadeTo(inAnim ? inCurtainAlpha : 0, inAnim ? inCurtainDuration : outCurtainDuration).SetEase(Ease.Linear);

    public Tween? GetRootTween(bool inAnim)
    {
        if (root == null) return null;
        // Sets the scale as soon as the tween is made, so PlayFadeAnim must call this after its
        // wait, or the root would show too early.
        if (inAnim) root.Scale = inStartScale;
        return inAnim
            ? root.ScaleTo(1, inDuration).SetEase(inEaseType, inAmplitude)
            : root.ScaleTo(Gone, outDuration).SetEase(outEaseType, outAmplitude);
    }
}

/// Turns for as long as it's seen.
public sealed class KeldorRaceRotate : Component
{
    public float zSpeed { get; init; }
    /// <summary>
    /// Spreads the speed over the ticks: at 60 ticks a second, a zSpeed of 90 adds 1.5 each time.
    /// </summary>
    protected override void OnUpdate() => Object.Rotation += zSpeed / Clock.TicksPerSecond;
}
