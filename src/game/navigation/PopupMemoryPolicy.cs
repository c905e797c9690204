using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>Makes popups that aren't part of the scene, and removes them after use.</summary>
public interface IPopupMemoryPolicy
{
    Task<IPopupHandler?> LoadPopup(string popupName);
    bool DestroyPopup(string popupName);
}

/// <summary>Makes a popup from the template of its name and destroys it after use.</summary>
public sealed class PopupInstantiatePolicy : IPopupMemoryPolicy
{
    readonly SceneObject popupParent;
    readonly Dictionary<string, SceneObject> popupInstances = [];

    public PopupInstantiatePolicy(bool willUseExistingParent)
    {
        if (willUseExistingParent && World.Current.Root.GetInChildren<PopupParent>() is { } parent)
        {
            popupParent = parent.Object;
            return;
        }
        popupParent = new SceneObject { Name = "Popup Parent", Survives = true };
        World.Current.Add(popupParent);
    }

    public Task<IPopupHandler?> LoadPopup(string popupName)
    {
        if (!popupInstances.TryGetValue(popupName, out var instance))
        {
            instance = Templates.Make(popupName) ?? throw new InvalidOperationException("req.asset == null");
            instance.Active = false;
            popupParent.Add(instance);
            popupInstances[popupName] = instance;
        }
        return Task.FromResult(instance.Get<IPopupHandler>());
    }

    public bool DestroyPopup(string popupName)
    {
        if (!popupInstances.Remove(popupName, out var instance)) return false;
        instance.Destroy();
        return true;
    }
}

/// <summary>Borrows popups from the object pool.</summary>
public sealed class PopupPoolPolicy : IPopupMemoryPolicy
{
    readonly Dictionary<string, SceneObject> popupInstances = [];

    public Task<IPopupHandler?> LoadPopup(string popupName)
    {
        if (!popupInstances.TryGetValue(popupName, out var instance) && Pool.GetItem(popupName, null) is { } item)
        {
            // The pool hands out active objects, and an active popup counts as open.
            item.Active = false;
            popupInstances[popupName] = instance = item;
        }
        return Task.FromResult(instance?.Get<IPopupHandler>());
    }

    public bool DestroyPopup(string popupName)
    {
        if (!popupInstances.Remove(popupName, out var instance)) return false;
        Pool.AbandonImmediate(instance);
        return true;
    }
}
