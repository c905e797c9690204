/*
 * Applies a theme's colour, offset, visibility and sprite to the object a component sits on.
 * Enabling a component registers it with `VoskTheme`, which calls `Change` at once if a theme is
 * set, and again whenever the theme changes. The base `Change` does the shared part and returns
 * whether to go on; overrides call it first and stop on false. They then cast the same `ThemeItem`
 * to the kind they need.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Changes the look of its object with the theme. If `ThemeItems` has none for a theme, the object keeps its look.</summary>
public abstract class VoskThemeBase : Component
{
    Vector2 orgPos;

    /// <summary>The theme applied last.</summary>
    public string ThemeName { get; private set; } = "";
    public List<ThemeItem> ThemeItems { get; set; } = [];
    public bool useOffset { get; init; }

    protected virtual Color Color { get => default; set { } }

    protected override void OnWake() => orgPos = Object.Position;
    protected override void OnEnable() => VoskTheme.Instance.Register(this);
    /// <summary>
    /// Unregisters here and not on disabling, because a theme that hid the object must still reach
    /// it to show it again.
    /// </summary>
    protected override void OnDestroy() => VoskTheme.Instance.Unregister(this);

    /// <summary>
    /// Takes the first item with exactly this name, so a later duplicate has no effect; null if
    /// there is none.
    /// </summary>
    public ThemeItem? GetThemeItem(string themeName) => ThemeItems.Find(i => i.themeName == themeName);

    public virtual bool Change(string themeName)
    {
        // Set before the lookup, so it also names a theme for which there is no item.
        ThemeName = themeName;
        if (GetThemeItem(themeName) is not { } item) return false;
        Object.Active = item.enabled;
        if (!Object.IsActive) return false;
        Color = item.color;
        // Counts from the position on waking, so offsets don't add up: from X 10, an offset of 5
        // gives 15 however often it's applied.
        if (useOffset) Object.Position = orgPos + item.offset;
        return true;
    }

    public void ResetTheme()
    {
        if (ThemeName.Length > 0) Change(ThemeName);
        else Log.Info("ThemeName is null.");
    }
}

/// <summary>Only shows, hides and moves its object.</summary>
public sealed class VoskThemeDefault : VoskThemeBase;

public class VoskThemeText : VoskThemeBase
{
    protected override Color Color
    {
        get => ((Label)Object).Style.Top;
        set => ((Label)Object).Style = ((Label)Object).Style.In(value);
    }
}

/// <summary>An older name for `VoskThemeText`, as there is only one kind of text now.</summary>
public sealed class VoskThemeToolkitText : VoskThemeText;

public sealed class VoskThemeSprite : VoskThemeBase
{
    public bool dontChangeSprite { get; init; }

    protected override Color Color { get => ((Image)Object).Tint; set => ((Image)Object).Tint = value; }

    /// <summary>
    /// The tint is already set by the base when this returns false for an item that isn't a
    /// `ThemeItemSprite`.
    /// </summary>
    public override bool Change(string themeName)
    {
        if (!base.Change(themeName)) return false;
        if (GetThemeItem(themeName) is not ThemeItemSprite item) return false;
        var image = (Image)Object;
        // Keeps only the part after the last slash, as in `a/b/ok` to `ok`, to look up the picture
        // of the same name elsewhere. It's null if the image has no sprite yet.
        var name = item.spriteName.Length > 0 ? item.spriteName : image.Sprite?.Name.Split('/')[^1];
        if (dontChangeSprite || name == null) return true;
        // If the lookup finds nothing, the image keeps its present sprite.
        if ((item.collection is { } atlas ? new SpriteAtlas(atlas).GetSprite(name) : SpriteCacheHelper.Get(name)) is { } sprite)
            image.Sprite = sprite;
        return true;
    }
}

/// <summary>Sets a button's colours, at rest and while it's pressed.</summary>
public sealed class VoskThemeColorUpDown : VoskThemeBase
{
    public override bool Change(string themeName)
    {
        if (!base.Change(themeName)) return false;
        if (GetThemeItem(themeName) is not ThemeItemColorUpDown item || Object is not ButtonGraphics button) return false;
        button.colors =
            button.colors with { normal = item.color, highlighted = item.color, selected = item.color, pressed = item.downColor };
        // Sent after the colours are set, so a receiver already finds the new ones on the button.
        Object.Send("OnChangeTheme");
        return true;
    }
}
