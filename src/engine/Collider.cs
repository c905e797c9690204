namespace Glintmoor.Engine;

/// Lets the pointer find an object of the world. Where several lie under it, the one nearest to the camera wins.
public sealed class Collider : Component
{
    /// In the object's own coordinates.
    public Box Box { get; set; }

    protected override void OnEnable() => World.Get<Colliders>().Active.Add(this);
    protected override void OnDisable() => World.Get<Colliders>().Active.Remove(this);
}

sealed class Colliders
{
    public readonly HashSet<Collider> Active = [];

    public Collider? At(System.Numerics.Vector2 world)
    {
        Collider? nearest = null;
        var z = float.MaxValue;
        foreach (var collider in Active)
        {
            if (!collider.Box.Contains(collider.Object.ToLocal(world))) continue;
            var depth = collider.Object.WorldZ;
            if (depth >= z) continue;
            (nearest, z) = (collider, depth);
        }
        return nearest;
    }
}
