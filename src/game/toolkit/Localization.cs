using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

public enum DeviceLanguage
{
    Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English,
    Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian,
    Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian,
    Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese,
    ChineseSimplified, ChineseTraditional, Hindi, Unknown,
}

public readonly record struct LocalizationStringKey(DeviceLanguage language, string key)
{
    public override string ToString() => $"[{language}, {key}]";
}

/// <summary>A row of a table: one text per language column.</summary>
public sealed class LocalizationStringInfo
{
    public string key = "";
    public List<string> values = [];
}

/// <summary>Texts by language and key. Where a language lacks one, `GetString` returns the English one.</summary>
public sealed class LocalizationString
{
    const string LanguageRow = "Language";
    readonly Dictionary<LocalizationStringKey, string> strings = [];

    public string GetString(DeviceLanguage language, string key)
    {
        if (strings.TryGetValue(new(language, key), out var text) || strings.TryGetValue(new(DeviceLanguage.English, key), out text))
            return text;
        Debugger.Error("LocalizationString Not Found: " + key);
        return key;
    }

    public bool TryGetString(DeviceLanguage language, string key, out string message)
    {
        var found = strings.TryGetValue(new(language, key), out var text);
        message = text ?? key;
        return found;
    }

    public void LoadStringInfosFromJson(string jsonText) => LoadStringInfos(Json.Read<List<LocalizationStringInfo>>(jsonText) ?? []);

    /// <summary>The row "Language" names the columns of the rows after it. A text that's already there stays.</summary>
    public void LoadStringInfos(IEnumerable<LocalizationStringInfo> rows)
    {
        List<DeviceLanguage> columns = [];
        foreach (var row in rows)
        {
            if (row.key == LanguageRow)
            {
                columns = row.values.ConvertAll(
                    v => Enum.TryParse<DeviceLanguage>(v, out var language) ? language : DeviceLanguage.Unknown);
                continue;
            }
            for (var i = 0; i < row.values.Count; i++)
            {
                var key = new LocalizationStringKey(columns[i], row.key);
                if (!strings.TryAdd(key, row.values[i])) Debugger.Error($"exception: stringKey: '{key}', already present, ");
            }
        }
    }

    public void ClearStringInfos() => strings.Clear();
}

public interface ILocalizationListener
{
    void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage);
}

public interface ILocalizationManager
{
    void ChangeLanguage(DeviceLanguage newLanguage);
    DeviceLanguage GetLanguage();
    void AddListener(ILocalizationListener listener);
    void RemoveListener(ILocalizationListener listener);
    void Initialize();
    string GetString(string key);
    bool TryGetString(string key, out string message);
}

/// <summary>Holds the texts and the player's language, and tells its listeners when the language changes.</summary>
public class BaseLocalizationManager : ILocalizationManager
{
    const string currentLanguageKey = "QARNMODULE_LOCALIZATION_LANGUAGE";
    readonly List<ILocalizationListener> listeners = [];
    DeviceLanguage currentLanguage = (DeviceLanguage)Preferences.GetInt(currentLanguageKey, (int)OfDevice);

    public LocalizationString localizationString { get; } = new();

    public static DeviceLanguage OfDevice => Phone.Current.Language switch
    {
        "af" => DeviceLanguage.Afrikaans,
        "ar" => DeviceLanguage.Arabic,
        "eu" => DeviceLanguage.Basque,
        "be" => DeviceLanguage.Belarusian,
        "bg" => DeviceLanguage.Bulgarian,
        "ca" => DeviceLanguage.Catalan,
        "zh" => DeviceLanguage.ChineseSimplified,
        "cs" => DeviceLanguage.Czech,
        "da" => DeviceLanguage.Danish,
        "nl" => DeviceLanguage.Dutch,
        "en" => DeviceLanguage.English,
        "et" => DeviceLanguage.Estonian,
        "fo" => DeviceLanguage.Faroese,
        "fi" => DeviceLanguage.Finnish,
        "fr" => DeviceLanguage.French,
        "de" => DeviceLanguage.German,
        "el" => DeviceLanguage.Greek,
        "he" => DeviceLanguage.Hebrew,
        "hi" => DeviceLanguage.Hindi,
        "hu" => DeviceLanguage.Hungarian,
        "is" => DeviceLanguage.Icelandic,
        "id" => DeviceLanguage.Indonesian,
        "it" => DeviceLanguage.Italian,
        "ja" => DeviceLanguage.Japanese,
        "ko" => DeviceLanguage.Korean,
        "lv" => DeviceLanguage.Latvian,
        "lt" => DeviceLanguage.Lithuanian,
        "nb" or "nn" or "no" => DeviceLanguage.Norwegian,
        "pl" => DeviceLanguage.Polish,
        "pt" => DeviceLanguage.Portuguese,
        "ro" => DeviceLanguage.Romanian,
        "ru" => DeviceLanguage.Russian,
        "bs" or "hr" or "sr" => DeviceLanguage.SerboCroatian,
        "sk" => DeviceLanguage.Slovak,
        "sl" => DeviceLanguage.Slovenian,
        "es" => DeviceLanguage.Spanish,
        "sv" => DeviceLanguage.Swedish,
        "th" => DeviceLanguage.Thai,
        "tr" => DeviceLanguage.Turkish,
        "uk" => DeviceLanguage.Ukrainian,
        "vi" => DeviceLanguage.Vietnamese,
        _ => DeviceLanguage.Unknown,
    };

    public virtual bool TryGetString(string key, out string message) => localizationString.TryGetString(GetLanguage(), key, out message);
    public virtual void AddListener(ILocalizationListener listener) => listeners.Add(listener);
    public virtual void RemoveListener(ILocalizationListener listener) => listeners.Remove(listener);
    public virtual void Initialize() => OnChangeLanguage(DeviceLanguage.Unknown, currentLanguage);
    public virtual string GetString(string key) => localizationString.GetString(GetLanguage(), key);
    public virtual DeviceLanguage GetLanguage() => currentLanguage;

    public virtual void ChangeLanguage(DeviceLanguage newLanguage)
    {
        if (newLanguage == currentLanguage) return;
        var old = currentLanguage;
        currentLanguage = newLanguage;
        Preferences.SetInt(currentLanguageKey, (int)newLanguage);
        Preferences.Flush();
        OnChangeLanguage(old, newLanguage);
        LogChangeLanguage();
    }

    /// <summary>Logs the new language, for developers only.</summary>
    protected virtual void LogChangeLanguage()
    {
        if (Profile.IsEnableCheat) Debugger.Info($"<color=lime>ChangeLocale to {currentLanguage}</color>");
    }

    protected virtual void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage)
    {
        if (oldLanguage == newLanguage) return;
        foreach (var listener in listeners) listener.OnChangeLanguage(oldLanguage, newLanguage);
    }
}

/// <summary>Older forms of the lists of fonts, materials and sprites. `LoadAllLocalizationManager` still reads them.</summary>
public sealed class FontCacheInfo { public string[] fonts = []; }
public sealed class MaterialCacheInfo : MaterialCacheScriptable;
public sealed class SpriteCacheInfo : SpriteCacheScriptable;

/// <summary>Reads every file of the folder "Localization": tables of texts, and lists of the fonts, materials and sprites that they name.</summary>
public sealed class LoadAllLocalizationManager : BaseLocalizationManager
{
    public override void Initialize()
    {
        var lists = new List<string>();
        foreach (var text in Resources.Names("Localization").Select(static n => Resources.Text(n)!))
            if (text.AsSpan().TrimStart().StartsWith("{")) lists.Add(text);
            else localizationString.LoadStringInfosFromJson(text);
        lists.ForEach(Keep);
        base.Initialize();
    }

    static void Keep(string list)
    {
        if (Json.Read<FontAssetCacheScriptable>(list) is { fontAssets.Length: > 0 } faces)
            FontAssetCacheHelper.AddFontAssetCacheScriptable(faces);
        if (Json.Read<FontCacheInfo>(list) is { fonts.Length: > 0 } older)
            FontAssetCacheHelper.AddFontAssetCacheScriptable(new() { fontAssets = older.fonts });
        if (Json.Read<MaterialCacheInfo>(list) is { materials.Count: > 0 } materials)
            MaterialCacheHelper.AddMaterialCacheScriptable(materials);
        if (Json.Read<SpriteCacheInfo>(list) is { } sprites && sprites.atlases.Count + sprites.sprites.Count > 0)
            SpriteCacheHelper.AddSpriteCacheScriptable(sprites);
    }
}

/// <summary>Holds only texts that its owner loads, and doesn't tell listeners when the language changes.</summary>
public sealed class LoadOnlyLocalizationManager : BaseLocalizationManager
{
    protected override void OnChangeLanguage(DeviceLanguage oldLanguage, DeviceLanguage newLanguage) { }
}

public sealed class LocalizationHelperInitializedException(string message) : Exception(message);

/// <summary>The texts of the whole game.</summary>
public static class LocalizationHelper
{
    static State state => World.Current.Get<State>();

    public static ILocalizationManager Manager => state.Manager ??= new LoadAllLocalizationManager();

    public static void SetManager(ILocalizationManager manager)
    {
        if (state.Manager != null) throw new LocalizationHelperInitializedException("ILocalizationManager already initialized");
        state.Manager = manager;
    }

    public static void ChangeLanguage(DeviceLanguage newLanguage) => Manager.ChangeLanguage(newLanguage);
    public static DeviceLanguage GetLanguage() => Manager.GetLanguage();
    public static void AddListener(ILocalizationListener listener) => Manager.AddListener(listener);
    public static void RemoveListener(ILocalizationListener listener) => Manager.RemoveListener(listener);
    public static void Initialize() => Manager.Initialize();
    public static string GetString(string key) => Manager.GetString(key);
    public static bool TryGetString(string key, out string message) => Manager.TryGetString(key, out message);
    public static FontAsset? GetFont(string key) => Named(key, FontAssetCacheHelper.Get);
    public static Material? GetMaterial(string key) => Named(key, MaterialCacheHelper.Get);
    public static Sprite? GetSprite(string key) => Named(key, SpriteCacheHelper.Get);

    static T? Named<T>(string key, Func<string, T?> get) where T : class =>
        GetString(key) is var name && !string.IsNullOrWhiteSpace(name) ? get(name) : null;

    sealed class State { public ILocalizationManager? Manager; }
}
