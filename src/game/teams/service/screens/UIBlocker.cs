using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// Dusk behind something in front. It takes every touch that goes past it.
public sealed class UIBlocker : Recycler, IPointerDown
{
    public const string Usual = "Vantle_UIBlocker";
    const double Fades = .2;

    sealed class Shown { public readonly Dictionary<int, UIBlocker> Instances = []; }

    static Shown shown => World.Current.Get<Shown>();

    public required Canvas canvas { get; init; }
    public required Shade image { get; init; }
    public required float Dark { get; init; }
    Action? onClick;

    public void OnPointerDown(PointerEvent e) => onClick?.Invoke();

    /// It goes on from the darkness that's there already: between two popups nothing flickers.
    public static void Setup(int targetInstanceID, Action? onClick, SortingLayer sortingLayer, int sortingOrder, string template = Usual, float from = 0)
    {
        if (!shown.Instances.TryGetValue(targetInstanceID, out var blocker))
        {
            if (Pool.GetItem<UIBlocker>(template) is not { } made) return;
            shown.Instances[targetInstanceID] = blocker = made;
        }
        blocker.onClick = onClick;
        (blocker.canvas.Layer, blocker.canvas.Order) = (sortingLayer, sortingOrder);
        Tweens.Current.KillTarget(blocker.image);
        blocker.image.Opacity = Curtain.After(from);
        blocker.image.FadeTo(blocker.Dark, Fades);
    }

    /// While something stands before its target, that brings dusk enough.
    internal static void Cover(int targetInstanceID, bool covered)
    {
        if (shown.Instances.TryGetValue(targetInstanceID, out var blocker)) blocker.canvas.IsShown = !covered;
    }

    /// A bubble leaves the popup before which it stood; that of a popup has its own dusk.
    public static void Hide(int targetInstanceID, bool isBubble = false)
    {
        if (!shown.Instances.Remove(targetInstanceID, out var blocker)) return;
        Tweens.Current.KillTarget(blocker.image);
        if (isBubble) Curtain.Lift(blocker.image.Opacity);
        else Curtain.Leave(blocker.image);
        blocker.canvas.IsShown = true;
        Pool.AbandonImmediate(blocker.Object);
    }

    [Template(Usual)]
    static SceneObject Layout() => Make(.7f);

    internal static SceneObject Make(float dark)
    {
        var image = new Shade();
        var canvas = new Canvas { Layer = SortingLayer.Popup, Children = [image] };
        return canvas.With(new UIBlocker { canvas = canvas, image = image, Dark = dark });
    }
}
