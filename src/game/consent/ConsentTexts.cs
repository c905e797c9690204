using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Consent;

/// <summary>Opens the pages to which the links in its object's texts lead.</summary>
public sealed class RichTextLinker : Component
{
    protected override void OnWake()
    {
        foreach (var text in Object.GetAllInChildren<LinkedText>()) text.Pressed = Open;
    }

    static void Open(string link)
    {
        var setting = VoskConsentBehaviour.Instance.Setting;
        ConsentPages.Open(link switch
        {
            "TOS" => setting.termsOfServiceURL,
            "PrivacyPolicy" => setting.privacyPolicyURL,
            "Ads" => setting.advertisingPartnersURL,
            "TOS_KR" => setting.termsOfServiceKRURL,
            "PrivacyPolicy_KR" => setting.privacyPolicyKRURL,
            _ => throw new ArgumentOutOfRangeException(nameof(link), link, "No page has this name."),
        });
    }
}

/// <summary>Opens web addresses in the browser, and the game's own pages in a window.</summary>
public static class ConsentPages
{
    public static void Open(string address)
    {
        if (Phone.Current.CanOpen(address)) NativeInterface.OpenURL(address);
        else if (Read(address) is { } page) Phone.Current.Read(page);
    }

    /// <summary>Reads one of the game's own pages. Its first line is the title, and "{folder}" becomes the folder of the player's files.</summary>
    public static ReadingMatter? Read(string name)
    {
        if (Resources.Text("pages/" + name) is not { } text) return null;
        var end = text.IndexOf('\n');
        return new(text[2..end].Trim(), text[(end + 1)..].Replace("{folder}", World.Current.Options.DataFolder ?? "the game's folder"));
    }
}

/// <summary>The translated texts of the consent windows. The system has two kinds of Chinese, but the table only one.</summary>
public sealed class CustomLocalizationManager : BaseLocalizationManager
{
    public CustomLocalizationManager() => localizationString.LoadStringInfosFromJson(Resources.Text("VoskConsentLocalization") ?? "[]");

    public static DeviceLanguage Spoken(DeviceLanguage language) =>
        language is DeviceLanguage.ChineseSimplified or DeviceLanguage.ChineseTraditional ? DeviceLanguage.Chinese : language;

    public override bool TryGetString(string key, out string message) =>
        localizationString.TryGetString(Spoken(GetLanguage()), key, out message) && message.Length > 0;
    public bool TryGetEnglishString(string key, out string message) =>
        localizationString.TryGetString(DeviceLanguage.English, key, out message) && message.Length > 0;
}

/// <summary>The fonts for the texts of one language.</summary>
public sealed class VoskConsentFontLoader(DeviceLanguage language)
{
    // The game's own font for each of the names that `AssetOf` returns.
    static string FaceOf(string asset) => asset switch
    {
        "FontAssets/NotoSansSC-Regular SDF" => "ZCOOLKuaiLe_400Regular",
        "FontAssets/NotoSansJP-Regular SDF" => "MPLUSRounded1c_800ExtraBold",
        "FontAssets/VoskConsent_NotoSansKR-Regular SDF" => "Jua_400Regular",
        "FontAssets/NotoSans-Bold SDF" => "Fredoka_600SemiBold",
        _ => "Nunito_800ExtraBold",
    };

    public string DefaultAsset { get; } = FaceOf(AssetOf(language, "FontAssets/NotoSans-Regular SDF"));
    public string BoldAsset { get; } = FaceOf(AssetOf(language, "FontAssets/NotoSans-Bold SDF"));

    static string AssetOf(DeviceLanguage language, string other) => language switch
    {
        DeviceLanguage.Chinese => "FontAssets/NotoSansSC-Regular SDF",
        DeviceLanguage.Japanese => "FontAssets/NotoSansJP-Regular SDF",
        DeviceLanguage.Korean => "FontAssets/VoskConsent_NotoSansKR-Regular SDF",
        _ => other,
    };
}

/// <summary>Translates all labels of its object into the player's language, by their names. Missing texts are shown in English.</summary>
public sealed class FindAndLocalizeAllText : Component, ILocalizationListener
{
    readonly CustomLocalizationManager customLocalizationManager = new();

    public ILocalizationManager Manager => customLocalizationManager;

    protected override void OnEnable()
    {
        customLocalizationManager.AddListener(this);
        ReloadAll(customLocalizationManager.GetLanguage());
        customLocalizationManager.ChangeLanguage(World.Get<Chosen>().Language ?? BaseLocalizationManager.OfDevice);
    }

    protected override void OnDisable() => customLocalizationManager.RemoveListener(this);
    public void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage) => ReloadAll(newLanguage);

    /// <summary>Changes the language of all consent windows: of those that are open, and of later ones.</summary>
    public static void SpeakEverywhere(DeviceLanguage language)
    {
        World.Current.Get<Chosen>().Language = language;
        var everything = World.Current.Root.GetAllInChildren<SceneObject>().Select(static o => o.Get<FindAndLocalizeAllText>());
        foreach (var one in everything.OfType<FindAndLocalizeAllText>().ToArray()) one.Manager.ChangeLanguage(language);
    }

    sealed class Chosen { public DeviceLanguage? Language; }

    public void ReloadAll(DeviceLanguage language)
    {
        var own = new VoskConsentFontLoader(CustomLocalizationManager.Spoken(language));
        var english = new VoskConsentFontLoader(DeviceLanguage.English);
        var company = VoskConsentBehaviour.Instance.Setting.companyDisplayName;
        foreach (var label in Object.GetAllInChildren<Label>())
            if (customLocalizationManager.TryGetString(label.Name, out var message)) ApplyLocalizedText(label, own, message, company);
            else if (customLocalizationManager.TryGetEnglishString(label.Name, out message))
                ApplyLocalizedText(label, english, message, company);
    }

    static void ApplyLocalizedText(Label label, VoskConsentFontLoader fonts, string message, string company)
    {
        label.Style = label.Style with { Face = label.Style.IsHeading ? fonts.BoldAsset : fonts.DefaultAsset };
        label.Text = message.Replace(@"\n", "\n").Replace("{0}", company);
    }
}
