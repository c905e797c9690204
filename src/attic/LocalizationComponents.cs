using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>
/// Shows its label's text in the player's language. The key is the object's name unless one is given.
/// With `fontKey` and `fontMaterialKey`, a language can also have its own font and material.
/// </summary>
public sealed class LocalizationText : Component, ILocalizationListener
{
    const string None = "__NONE__";

    public string? textKey { get; set; }
    public string? fontKey { get; init; }
    public string? fontMaterialKey { get; init; }
    public bool skipChangeText { get; init; }

    protected override void OnWake() => textKey ??= Name;

    protected override void OnEnable()
    {
        Reload();
        LocalizationHelper.AddListener(this);
    }

    protected override void OnDisable() => LocalizationHelper.RemoveListener(this);
    public void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage) => Reload();

    void Reload()
    {
        if (Object is not Label label) return;
        if (!skipChangeText && textKey is not (null or None) && LocalizationHelper.GetString(textKey) is { Length: > 0 } text)
            label.Text = text.Replace(@"\n", "\n");
        if (fontKey != null && LocalizationHelper.GetFont(fontKey) is { } font) label.Style = label.Style with { Face = font.name };
        if (fontMaterialKey != null && LocalizationHelper.GetMaterial(fontMaterialKey) is { } material) label.Material = material;
    }
}

/// <summary>Shows a picture that differs by language.</summary>
public abstract class LocalizedPicture : Component, ILocalizationListener
{
    public string? spriteKey { get; set; }
    protected abstract Sprite? Shown { get; set; }

    protected override void OnWake() => spriteKey ??= Shown?.Name;

    protected override void OnEnable()
    {
        Reload();
        LocalizationHelper.AddListener(this);
    }

    protected override void OnDisable() => LocalizationHelper.RemoveListener(this);
    public void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage) => Reload();

    void Reload()
    {
        if (spriteKey != null && LocalizationHelper.GetSprite(spriteKey) is { } sprite) Shown = sprite;
    }
}

/// <summary>Shows the picture on an image of the user interface.</summary>
public sealed class LocalizationImage : LocalizedPicture
{
    protected override Sprite? Shown { get => ((Image)Object).Sprite; set => ((Image)Object).Sprite = value; }
}

/// <summary>Shows the picture on an object of the world.</summary>
public sealed class LocalizationSpriteRenderer : LocalizedPicture
{
    protected override Sprite? Shown { get => ((Picture)Object).Sprite; set => ((Picture)Object).Sprite = value; }
}
