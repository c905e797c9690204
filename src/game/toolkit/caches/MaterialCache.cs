/*
 * Keeps materials by name in a manager held with `World.Current`. Reading the
 * `MaterialCacheManager` property loads the shipped list if there's no manager yet, and `Get` and
 * `AddMaterialCacheScriptable` go through it, while replacing and removing use the stored manager
 * directly and load nothing. If loading fails, the next read tries again.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Toolkit;

/// <summary>Materials by name. A material is a way of drawing.</summary>
public class MaterialCacheScriptable
{
    public Dictionary<string, Material> materials = [];
}

public sealed class MaterialCacheManager : NameCache<Material>
{
    public MaterialCacheManager(params IEnumerable<MaterialCacheScriptable> lists)
    {
        foreach (var list in lists) Add(list);
    }

    /// <summary>
    /// A dictionary fits only the inherited `Add`, so this doesn't call itself. It throws on a name
    /// that is already known.
    /// </summary>
    public void Add(MaterialCacheScriptable list) => Add(list.materials);
    public void Remove(MaterialCacheScriptable list) => Remove(list.materials.Keys);
    public Material? Get(string name) => Find(name);
}

public static class MaterialCacheHelper
{
    static State state => World.Current.Get<State>();

    /// <summary>Reads the list that ships with the game on first use.</summary>
    public static MaterialCacheManager? MaterialCacheManager { get => state.Manager ??= Shipped(); set => state.Manager = value; }

    static MaterialCacheManager? Shipped() =>
        new JsonResourceLoader<MaterialCacheScriptable?>(nameof(MaterialCacheScriptable), null).TryLoad(out var list) ? new(list!) : null;

    /// <summary>Replaces all materials that were known before.</summary>
    public static void InitializeManually(params IEnumerable<MaterialCacheScriptable?> lists)
    {
        // Nulls are dropped, and if nothing is left the present manager stays.
        if (lists.OfType<MaterialCacheScriptable>().ToArray() is { Length: > 0 } known) state.Manager = new(known);
    }

    /// <summary>
    /// The getter runs first, so the list joins the shipped one; an empty manager is made only if
    /// that can't be loaded.
    /// </summary>
    public static void AddMaterialCacheScriptable(MaterialCacheScriptable list) => (MaterialCacheManager ??= new()).Add(list);

    public static void RemoveMaterialCacheScriptable(MaterialCacheScriptable list) =>
        (state.Manager ?? throw new InvalidOperationException("Nobody has added a list of materials.")).Remove(list);

    public static Material? Get(string name)
    {
        if (MaterialCacheManager is not { } manager)
        {
            Log.Error($"The materials aren't known: the list \"{nameof(MaterialCacheScriptable)}\" is missing under assets/config.");
            return null;
        }
        var found = manager.Get(name);
        if (found == null) Log.Error($"<color=red>CANNOT FIND MATERIAL: {name}</color>");
        return found;
    }

    sealed class State { public MaterialCacheManager? Manager; }
}
