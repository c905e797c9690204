using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Attic;

/// <summary>A theme, with the atlases of its pictures. Atlases at the same index of two themes replace each other.</summary>
public sealed class ThemeInfo
{
    public string themeName = "";
    public List<string> collections = [];
}

/// <summary>How one object looks in one theme.</summary>
public class ThemeItem
{
    public string themeName = "";
    public bool enabled = true;
    public Color color = Color.White;
    public Vector2 offset;
}

public sealed class ThemeItemColorUpDown : ThemeItem
{
    public Color downColor = Color.White;
}

/// <summary>Without `spriteName`, the picture keeps its name, and is taken from the atlas `collection`.</summary>
public sealed class ThemeItemSprite : ThemeItem
{
    public string? collection;
    public string spriteName = "";
}

/// <summary>The screens' themes, and the components that are told when `ThemeName` changes.</summary>
public sealed class VoskTheme : SingletonAssetBase<VoskTheme>
{
    readonly List<VoskThemeBase> themeItems = [];

    public string currentThemeName = "";
    public List<ThemeInfo> themeInfos = [];

    /// <summary>The themes that ship with the game. Without any, it's an object with an empty list.</summary>
    public static new VoskTheme Instance => SingletonAssetBase<VoskTheme>.Instance ?? World.Current.Get<VoskTheme>();

    protected override string GetPathUnderResourcesFolder() => "VoskThemeSettings";

    protected override void OnInitialize()
    {
        if (currentThemeName.Length == 0 && themeInfos.Count > 0) currentThemeName = themeInfos[0].themeName;
    }

    public string ThemeName
    {
        get => currentThemeName;
        set
        {
            if (value == currentThemeName) return;
            currentThemeName = value;
            Change(value);
        }
    }

    public void Register(VoskThemeBase component)
    {
        if (!themeItems.Contains(component)) themeItems.Add(component);
        if (currentThemeName.Length > 0) component.Change(currentThemeName);
    }

    public void Unregister(VoskThemeBase component) => themeItems.Remove(component);

    /// <summary>Applies a theme to all components, even hidden ones, as the theme may show them again.</summary>
    public void Change(string themeName)
    {
        foreach (var component in themeItems.ToArray()) component.Change(themeName);
    }

    public bool ContainsTheme(string themeName) => themeInfos.Exists(i => i.themeName == themeName);

    /// <summary>The atlas of theme `themeName` that replaces `currentCollection`. Returns `currentCollection` if there is none.</summary>
    public string GetCollection(string themeName, string currentCollection)
    {
        var place = themeInfos.Select(i => i.collections.IndexOf(currentCollection)).FirstOrDefault(static at => at >= 0, -1);
        if (place < 0) Log.Warning(themeInfos.Count == 0 ? "Can't find theme item." : "Can't find pair theme collection.");
        return themeInfos.Find(i => i.themeName == themeName)?.collections.ElementAtOrDefault(place) ?? currentCollection;
    }
}

public static class VoskThemeHelper
{
    public static string ThemeName { get => VoskTheme.Instance.ThemeName; set => VoskTheme.Instance.ThemeName = value; }
    public static bool ContainsTheme(string themeName) => VoskTheme.Instance.ContainsTheme(themeName);
}
