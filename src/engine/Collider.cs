namespace Glintmoor.Engine;

/// <summary>Lets the pointer find an object of the world. Where several lie under it, the one nearest to the camera wins.</summary>
public sealed class Collider : Component
{
    /// <summary>In the object's own coordinates.</summary>
    public Box Box { get; set; }

    /// <summary>Added to the object's own depth: what lies further back is found only where nothing else is.</summary>
    public float Depth { get; init; }

    int place;

    protected override void OnEnable()
    {
        var active = World.Get<Colliders>().Active;
        place = active.Count;
        active.Add(this);
    }

    protected override void OnDisable()
    {
        var active = World.Get<Colliders>().Active;
        var last = active[^1];
        (active[place], last.place) = (last, place);
        active.RemoveAt(active.Count - 1);
    }
}

sealed class Colliders
{
    public readonly List<Collider> Active = [];

    public Collider? At(System.Numerics.Vector2 world)
    {
        Collider? nearest = null;
        var z = float.MaxValue;
        foreach (var collider in Active)
        {
            if (!collider.Object.TryToLocal(world, out var local) || !collider.Box.Contains(local)) continue;
            var depth = collider.Object.WorldZ + collider.Depth;
            if (depth >= z) continue;
            (nearest, z) = (collider, depth);
        }
        return nearest;
    }
}
