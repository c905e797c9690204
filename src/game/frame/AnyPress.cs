using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// Tells that the player clicks or presses a key, wherever it is. It's told with the release, which can't press what appears under it.
public sealed class AnyPress : Component
{
    public required Action Pressed { get; init; }

    protected override void OnEnable() => Input.Current.Happened += Watch;
    protected override void OnDisable() => Input.Current.Happened -= Watch;

    void Watch(InputEvent happened)
    {
        if (happened.Kind is InputKind.PointerUp or InputKind.KeyUp) Pressed();
    }
}
