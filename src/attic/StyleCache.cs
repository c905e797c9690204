/*
 * Looks up text styles by name through one manager, which is kept in the state of the current
 * world. The first read of the manager loads the shipped list, unless `InitializeManually` has set
 * one before. `Get` logs a missing list or an unknown name and returns null, so callers must be
 * ready for null.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Attic;

/// <summary>Styles of texts by name.</summary>
public sealed class StyleCacheScriptable
{
    public Dictionary<string, TextStyle> styles = [];
}

public sealed class StyleCacheManager : NameCache<TextStyle>
{
    public StyleCacheManager(params IEnumerable<StyleCacheScriptable> lists)
    {
        foreach (var list in lists) Add(list.styles);
    }

    public TextStyle? Get(string name) => Find(name);
}

public static class StyleCacheHelper
{
    static State state => World.Current.Get<State>();

    /// <summary>Reads the list that ships with the game on first use.</summary>
    public static StyleCacheManager? StyleCacheManager { get => state.Manager ??= Shipped(); set => state.Manager = value; }

    /// <summary>
    /// A failed load gives null, which `??=` stores as no manager at all, so the next read tries to
    /// load again.
    /// </summary>
    static StyleCacheManager? Shipped() =>
        new JsonResourceLoader<StyleCacheScriptable?>(nameof(StyleCacheScriptable), null).TryLoad(out var list) ? new(list!) : null;

    /// <summary>Replaces all styles that were known before.</summary>
    public static void InitializeManually(params IEnumerable<StyleCacheScriptable?> lists)
    {
        // Null lists are dropped. If none is left, the manager stays as it was.
        if (lists.OfType<StyleCacheScriptable>().ToArray() is { Length: > 0 } known) state.Manager = new(known);
    }

    public static TextStyle? Get(string name)
    {
        if (StyleCacheManager is not { } manager)
        {
            Log.Error($"The styles aren't known: the list \"{nameof(StyleCacheScriptable)}\" is missing under assets/config.");
            return null;
        }
        var found = manager.Get(name);
        if (found == null) Log.Error($"<color=red>CANNOT FIND STYLE: {name}</color>");
        return found;
    }

    sealed class State { public StyleCacheManager? Manager; }
}
