/*
 * Plays a demonstration without end: the hand glides to a target, presses, lets go and moves on to
 * the next. Its component Presses runs this as a routine and calls the pointer handlers of the
 * target directly. At least one target is needed, because the next one is found modulo their
 * number.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

/// <summary>A hand that presses one target after another, to show how it's done. It hides while the developer presses.</summary>
sealed class ShowingHand : Image
{
    /// <summary>
    /// Offset from the target to the hand's position, so that the finger and not the picture's
    /// middle points at it.
    /// </summary>
    static readonly Vector2 fingertip = new(14, -30);
    readonly Element[] targets;

    public ShowingHand(params Element[] targets) : base("tutorial-hand")
    {
        this.targets = targets;
        (Width, Height, TakesTouch) = (46, 46, false);
        Add<Component>(new Presses(this));
    }

    sealed class Presses(ShowingHand hand) : Component
    {
        const float Way = .45f, Held = .55f, Pause = .5f;

        protected override void OnStart() => StartRoutine(Show());

        IEnumerator<object?> Show()
        {
            for (var i = 0; ; i++)
            {
                var target = hand.targets[i % hand.targets.Length];
                hand.MoveWorldTo(target.WorldPosition + fingertip, Way).SetEase(Ease.InOutSine);
                // Longer than the glide itself, so the hand has arrived and rested before it
                // presses.
                yield return WaitFor.Seconds(Way + Pause);
                hand.IsShown = !Input.Current.IsPointerDown;
                // Leaves this target out while a real pointer is down. No call has been sent yet,
                // so no target is left with a press that is never released.
                if (!hand.IsShown) continue;
                hand.ScaleTo(.86f, .1);
                Tell<IPointerEnter>(target, static (h, e) => h.OnPointerEnter(e));
                Tell<IPointerDown>(target, static (h, e) => h.OnPointerDown(e));
                yield return WaitFor.Seconds(Held);
                hand.ScaleTo(1, .15);
                Tell<IPointerUp>(target, static (h, e) => h.OnPointerUp(e));
                Tell<IPointerLeave>(target, static (h, e) => h.OnPointerLeave(e));
            }
        }

        /// <summary>
        /// Handlers may be the element itself or its components; all of them get the same event
        /// object.
        /// </summary>
        static void Tell<T>(Element target, Action<T, PointerEvent> call) where T : class
        {
            var e = new PointerEvent();
            if (target is T self) call(self, e);
            foreach (var component in target.Components.OfType<T>()) call(component, e);
        }
    }
}
