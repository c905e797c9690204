using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// <summary>
/// Calls `Pressed` when the player clicks anywhere or presses any key. It's called on release: sooner, the same click
/// could still hit what `Pressed` brings up.
/// </summary>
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
