using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

public enum RECYCLE_STATE
{
    /// Returned, waiting for the end of the tick.
    ABANDONED,
    /// Free for reuse.
    PREPARED,
    /// Handed out.
    OCCUPIED,
}

/// The component that every pooled object has. It knows whether the object is free or in use.
public class Recycler : Component
{
    public RECYCLE_STATE State { get; set; } = RECYCLE_STATE.PREPARED;

    /// The name under which the pool made the copy. Other objects get their own name here when they're first given back.
    public string itemName { get; set; } = "";

    /// The list of free copies in the object's pool; null if no pool made the object.
    internal List<Recycler>? Home { get; set; }

    public virtual bool IsRecyclable => !Object.Active;
    public bool IsPrepared => State == RECYCLE_STATE.PREPARED && IsRecyclable;

    /// Called when the object goes back to the pool.
    public virtual void Release() => Object.Active = false;

    /// Called when the object is handed out.
    public virtual void Reset() => Object.Active = true;
}
