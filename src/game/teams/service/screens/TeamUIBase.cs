using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// One of the views that share the team's page.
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

    /// Lets go of what it shows.
    public abstract void Abandon();
}
