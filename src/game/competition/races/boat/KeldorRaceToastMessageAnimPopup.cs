/*
 * Shows a short message that grows, rises and fades, using objects from a pool. Show takes a
 * toast, resets it with Init and starts ShowAsync, which gives it back through Abandon when the
 * motion is over. Release stops the motion if the toast goes back earlier.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>A short message that floats up and disappears.</summary>
public sealed class KeldorRaceToastMessageAnimPopup : Recycler
{
    const int InFront = 36000;

    public required Element scaleRoot { get; init; }
    public required Label messageText { get; init; }

    public static KeldorRaceToastMessageAnimPopup? Show(string message, SceneObject? parent = null)
    {
        // Without a toast from the pool nothing is shown, and the caller gets null.
        if (Pool.GetItem<KeldorRaceToastMessageAnimPopup>(nameof(KeldorRaceToastMessageAnimPopup), parent) is not { } toast) return null;
        toast.Init(message);
        Flow.Run(toast, toast.ShowAsync);
        return toast;
    }

    public void Init(string message)
    {
        // A reused toast still has the scale, position and opacity of its last showing, so these
        // are reset before it's made active.
        messageText.Text = message;
        (scaleRoot.Scale, scaleRoot.AnchoredPosition, scaleRoot.Opacity) = (default, default, 1);
        Object.Active = true;
    }

    public async Task ShowAsync()
    {
        // Rises for 2 seconds, grows during the first .2, and fades from 1.8 to 2.
        await TweenVerbs.Sequence(scaleRoot)
            .Append(scaleRoot.MoveAnchoredTo(new Vector2(0, 50), 2))
            .Join(scaleRoot.ScaleTo(1, .2).SetEase(Ease.OutBack))
            .Insert(1.8, scaleRoot.FadeTo(0, .2));
        // It may have been given back during the wait, and mustn't be given back twice.
        if (Object.Active) Abandon();
    }

    public void Abandon() => Pool.AbandonImmediate(Object);

    public override void Release()
    {
        Tweens.Current.KillTarget(scaleRoot);
        base.Release();
    }

    /// <summary>
    /// The name must match the one that Show asks the pool for.
    /// </summary>
    [Template(nameof(KeldorRaceToastMessageAnimPopup))]
    static SceneObject Layout() => new Canvas
    {
        Layer = SortingLayer.Popup,
        Order = InFront,
        Children =
        [
            // Fills the stage, so that the message starts in its middle.
            new Element
            {
                Stretch = true,
                Children =
                [
                    new Row
                    {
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
