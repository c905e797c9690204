using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// Shows its label's text in the player's language. The key is the object's name unless one is given.
public sealed class LocalizationText : Component, ILocalizationListener
{
    const string None = "__NONE__";

    public string? textKey { get; set; }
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
        if (skipChangeText || textKey is null or None || Object is not Label label) return;
        var text = LocalizationHelper.GetString(textKey);
        if (text.Length > 0) label.Text = text.Replace(@"\n", "\n");
    }
}

/// Shows an image that differs by language.
public sealed class LocalizationImage : Component, ILocalizationListener
{
    public string? spriteKey { get; set; }

    protected override void OnWake() => spriteKey ??= (Object as Image)?.Sprite?.Name;

    protected override void OnEnable()
    {
        Reload();
        LocalizationHelper.AddListener(this);
    }

    protected override void OnDisable() => LocalizationHelper.RemoveListener(this);
    public void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage) => Reload();

    void Reload()
    {
        if (spriteKey != null && Object is Image image && LocalizationHelper.GetSprite(spriteKey) is { } sprite) image.Sprite = sprite;
    }
}
