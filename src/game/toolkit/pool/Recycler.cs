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

/// What every pooled object carries.
public class Recycler : Component
{
    public RECYCLE_STATE State { get; set; } = RECYCLE_STATE.PREPARED;

    /// The name under which the pool made the copy; empty on objects that it didn't make.
    public string itemName { get; set; } = "";

    /// The free copies of its pool; none if no pool made it.
    internal List<Recycler>? Home { get; set; }

    public virtual bool IsRecyclable => !Object.Active;
    public bool IsPrepared => State == RECYCLE_STATE.PREPARED && IsRecyclable;

    /// The object goes back to the pool.
    public virtual void Release() => Object.Active = false;

    /// The object is handed out.
    public virtual void Reset() => Object.Active = true;
}
