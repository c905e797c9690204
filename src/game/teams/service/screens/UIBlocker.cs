using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// A dark background behind a popup or a bubble. It catches all clicks beside that.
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

    /// Darkens the screen behind an object. It starts from the darkness that's there already, so nothing flickers between two popups.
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

    /// Hides an object's background while another popup in front darkens the screen.
    internal static void Cover(int targetInstanceID, bool covered)
    {
        if (shown.Instances.TryGetValue(targetInstanceID, out var blocker)) blocker.canvas.IsShown = !covered;
    }

    /// Removes an object's background. After a bubble the screen gets light again; after a popup the next one may take the darkness over.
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
