using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A view of the team's page. Only some of them are visible at a time.</summary>
public abstract class TeamUIBase : Component
{
    protected static TeamDBController teams => TeamDBController.Instance;

    public abstract Element Tree();

    public virtual void Deactivate()
    {
        Abandon();
        Object.Active = false;
    }

    public virtual void Activate() => Object.Active = true;
    public virtual void Redraw() { }

    /// <summary>Removes what the view shows, when it's closed.</summary>
    public abstract void Abandon();
}
