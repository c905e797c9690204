using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Lies behind a popup or a bubble and catches all clicks beside it. Behind a bubble it's dark, too.</summary>
public sealed class UIBlocker : Recycler, IPointerDown
{
    public const string Usual = "Vantle_UIBlocker";
    const double Fades = .2;

    sealed class Shown { public readonly Dictionary<int, UIBlocker> Instances = []; }

    static Shown shown => World.Current.Get<Shown>();

    public required Canvas canvas { get; init; }
    public required Shade image { get; init; }
    Action? onClick;

    public void OnPointerDown(PointerEvent e) => onClick?.Invoke();

    /// <summary>Puts a background behind an object. `dark` is its opacity; 0 leaves the screen as it is.</summary>
    public static void Setup(int targetInstanceID, Action? onClick, SortingLayer sortingLayer, int sortingOrder, string template = Usual, float dark = .7f)
    {
        if (!shown.Instances.TryGetValue(targetInstanceID, out var blocker))
        {
            if (Pool.GetItem<UIBlocker>(template) is not { } made) return;
            shown.Instances[targetInstanceID] = blocker = made;
        }
        blocker.onClick = onClick;
        (blocker.canvas.Layer, blocker.canvas.Order) = (sortingLayer, sortingOrder);
        Tweens.Current.KillTarget(blocker.image);
        blocker.image.Opacity = 0;
        blocker.image.FadeTo(dark, Fades);
    }

    /// <summary>Removes an object's background.</summary>
    public static void Hide(int targetInstanceID)
    {
        if (!shown.Instances.Remove(targetInstanceID, out var blocker)) return;
        Tweens.Current.KillTarget(blocker.image);
        // A popup may follow a page's bubble at once. `Dusk` takes over the darkness, so that the screen doesn't flash.
        if (blocker.canvas.Layer == SortingLayer.Default) Dusk.LiftFrom(blocker.image.Opacity);
        else Shade.Lift(blocker.canvas, new Shade { Opacity = blocker.image.Opacity });
        Pool.AbandonImmediate(blocker.Object);
    }

    [Template(Usual)]
    internal static SceneObject Layout()
    {
        var image = new Shade();
        var canvas = new Canvas { Layer = SortingLayer.Popup, Children = [image] };
        return canvas.With(new UIBlocker { canvas = canvas, image = image });
    }
}
