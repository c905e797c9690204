using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

public enum RECYCLE_STATE
{
    /// <summary>Returned, waiting for the end of the tick.</summary>
    ABANDONED,
    /// <summary>Free for reuse.</summary>
    PREPARED,
    /// <summary>Handed out.</summary>
    OCCUPIED,
}

/// <summary>The component that every pooled object has. It knows whether the object is free or in use.</summary>
public class Recycler : Component
{
    public RECYCLE_STATE State { get; set; } = RECYCLE_STATE.PREPARED;

    /// <summary>The name under which the pool made the copy. Other objects get their own name here when they're first given back.</summary>
    public string itemName { get; set; } = "";

    /// <summary>The list of free copies in the object's pool. Null if no pool made the object, or once its pool was cleared.</summary>
    internal List<Recycler>? Home { get; set; }

    public virtual bool IsRecyclable => !Object.Active;
    public bool IsPrepared => State == RECYCLE_STATE.PREPARED && IsRecyclable;

    /// <summary>Called when the object goes back to the pool.</summary>
    public virtual void Release() => Object.Active = false;

    /// <summary>Called when the object is handed out.</summary>
    public virtual void Reset() => Object.Active = true;
}
