/*
 * Gives out font records by name from a manager that is kept with `World.Current`.
 * `FontAssetCacheHelper.Get` is the way in: without a manager it tries once to read the shipped
 * list, then asks the manager. Lists can also be set or added by hand, and if that happens before
 * the first `Get`, it no longer reads the shipped list by itself.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Toolkit;

/// <summary>A font that ships with the game, by the name of its file.</summary>
public sealed record FontAsset(string name);

public sealed class FontAssetCacheScriptable
{
    public string[] fontAssets = [];
}

public sealed class FontAssetCacheManager : NameCache<FontAsset>
{
    public FontAssetCacheManager(params IEnumerable<FontAssetCacheScriptable> lists)
    {
        foreach (var list in lists) AddFontAssetCacheScriptable(list);
    }

    /// <summary>
    /// Only the name is wrapped; no font is loaded here. A name that is already known throws, and
    /// the names before it stay added.
    /// </summary>
    public void AddFontAssetCacheScriptable(FontAssetCacheScriptable list) =>
        Add(list.fontAssets.Select(static n => KeyValuePair.Create(n, new FontAsset(n))));
    public void RemoveFontAssetCacheScriptable(FontAssetCacheScriptable list) => Remove(list.fontAssets);

    public FontAsset? GetFontAsset(string name)
    {
        var font = Find(name);
        if (font == null) Log.Error($"<color=red>CANNOT FIND FONT ASSET: {name}</color>");
        return font;
    }
}

/// <summary>Finds the fonts that the string tables name.</summary>
public static class FontAssetCacheHelper
{
    public const string AutoLoadKey = "autoLoadFontAsset";
    static State state => World.Current.Get<State>();

    public static FontAssetCacheManager? FontAssetCacheManager => state.Manager;

    /// <summary>Reads the list that ships with the game, unless the configuration forbids it.</summary>
    public static void InitializeOnLoad()
    {
        if (Configuration.Get(AutoLoadKey, true)
                && new JsonResourceLoader<FontAssetCacheScriptable?>(nameof(FontAssetCacheScriptable), null).TryLoad(out var list))
            InitializeManually(list!);
    }

    /// <summary>
    /// Replaces the whole manager. If a name occurs twice, the constructor throws and the old
    /// manager stays.
    /// </summary>
    public static void InitializeManually(params IEnumerable<FontAssetCacheScriptable> lists) => state.Manager = new(lists);
    public static void AddFontAssetCacheScriptable(FontAssetCacheScriptable list) =>
        (state.Manager ??= new()).AddFontAssetCacheScriptable(list);
    public static void RemoveFontAssetCacheScriptable(FontAssetCacheScriptable list) => state.Manager?.RemoveFontAssetCacheScriptable(list);

    public static FontAsset? Get(string name)
    {
        if (state.Manager == null && !state.IsLoaded)
        {
            // Set before the attempt, so that a list that is missing or forbidden isn't looked for
            // again at each call.
            state.IsLoaded = true;
            InitializeOnLoad();
        }
        if (state.Manager != null) return state.Manager.GetFontAsset(name);
        Log.Error($"The faces aren't known: the list \"{nameof(FontAssetCacheScriptable)}\" is missing under assets/config.");
        return null;
    }

    sealed class State
    {
        public FontAssetCacheManager? Manager;
        public bool IsLoaded;
    }
}
