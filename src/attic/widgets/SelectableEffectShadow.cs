using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>A dark copy of a picture, a little beside it. Add it to their parent before the picture, so that it's drawn behind.</summary>
public sealed class DropShadow : Image
{
    public DropShadow(string sprite, Vector2 distance) : base(sprite) => (Distance, Tint, TakesTouch) = (distance, "#120a3066", false);

    public Vector2 Distance { get => AnchoredPosition; set => AnchoredPosition = value; }
}

/// <summary>Makes an object look pressed: its shadows move under it while the pointer holds it down.</summary>
public sealed class SelectableEffectShadow : Component, IPointerEnter, IPointerDown, IPointerUp, IPointerLeave
{
    readonly Dictionary<DropShadow, Vector2> baseDistances = [];
    bool hovered, pressed;

    public float fadeDuration { get; init; } = .1f;

    protected override void OnWake()
    {
        foreach (var shadow in Object.GetAllInChildren<DropShadow>()) baseDistances[shadow] = shadow.Distance;
    }

    protected override void OnEnable()
    {
        foreach (var (shadow, distance) in baseDistances) shadow.Distance = distance;
    }

    public void OnPointerEnter(PointerEvent e) => Set(true, pressed);
    public void OnPointerDown(PointerEvent e) => Set(hovered, true);
    public void OnPointerUp(PointerEvent e) => Set(hovered, false);
    public void OnPointerLeave(PointerEvent e) => Set(false, pressed);

    // Moves the shadows from where they are now. A shorter way takes less time.
    void Set(bool isHovered, bool isPressed)
    {
        (hovered, pressed) = (isHovered, isPressed);
        foreach (var (shadow, rest) in baseDistances)
        {
            var way = (hovered && pressed ? default : rest) - shadow.Distance;
            Tweens.Current.KillTarget(shadow);
            if (way != default) shadow.MoveBy(way, fadeDuration * way.Length() / rest.Length()).SetEase(Ease.Linear);
        }
    }
}
