using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// <summary>A dialog on the stack above the current page.</summary>
public abstract class PopupHandler : Component, IPopupHandler, IHandler, IEscapeListener
{
    List<SortingObject>? sortingObjects;
    IPopupAnimation? popupAnimation;

    List<SortingObject> Sorted => sortingObjects ??=
    [
        .. Object.GetAllInChildren<Visual>(inactiveToo: true)
            .Where(static visual => visual is Canvas || visual.SortsAsOne)
            .Select(static visual => new SortingObject(visual)),
    ];

    public string GetName() => Name;

    /// <summary>The highest order among its canvases and sorting groups, never below 0.</summary>
    public int GetSortingOrder()
    {
        var highest = 0;
        foreach (var sorted in Sorted) highest = Math.Max(highest, sorted.Order);
        return highest;
    }

    /// <summary>Adds `order` to the original orders, so repeated calls don't add up.</summary>
    public void AddSortingOrder(int order)
    {
        foreach (var sorted in Sorted) sorted.Add(order);
    }

    public void ResetSortingOrder()
    {
        foreach (var sorted in Sorted) sorted.Reset();
    }

    public IPopupAnimation? GetAnimation() => popupAnimation ??= Get<IPopupAnimation>();

    public virtual void OnWillEnter(object? param) { }
    public virtual void OnDidEnter(object? param) { }
    public virtual void OnWillLeave() { }
    public virtual void OnDidLeave() { }
    public virtual void OnEscape() { }
    public virtual void Show() => Object.Active = true;
    public virtual void Hide() => Object.Active = false;
    public virtual bool IsActivePopup() => IsActiveAndEnabled;

    // A canvas or sorting group, and its original order.
    sealed class SortingObject(Visual visual)
    {
        readonly int initialValue = visual.Order;

        public int Order => visual.Exists() ? visual.Order : initialValue;
        public void Add(int order) => Set(initialValue + order);
        public void Reset() => Set(initialValue);

        void Set(int order)
        {
            if (visual.Exists()) visual.Order = order;
        }
    }
}

/// <summary>A popup that is hidden by switching off its canvases. Its object stays active.</summary>
public abstract class CanvasPopupHandler : PopupHandler
{
    List<Canvas> canvases = [];

    protected override void OnWake()
    {
        base.OnWake();
        canvases = Object.GetAllInChildren<Canvas>(inactiveToo: true);
    }

    public override void Show()
    {
        Object.Active = true;
        foreach (var canvas in canvases) canvas.Enabled = true;
    }

    public override void Hide()
    {
        foreach (var canvas in canvases) canvas.Enabled = false;
    }

    public override bool IsActivePopup() => base.IsActivePopup() && canvases.Count > 0 && canvases[0].Enabled;
}
