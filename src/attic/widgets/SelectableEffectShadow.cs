using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// A dark copy of a picture, a little beside it. It stands before the picture among its parent's children.
public sealed class DropShadow : Image
{
    public DropShadow(string sprite, Vector2 distance) : base(sprite) => (Distance, Tint, TakesTouch) = (distance, "#120a3066", false);

    public Vector2 Distance { get => AnchoredPosition; set => AnchoredPosition = value; }
}

/// What is pressed sinks towards its shadows: they slip under it while the finger is on it.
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

    /// From wherever they stand, and the less far the quicker.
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
