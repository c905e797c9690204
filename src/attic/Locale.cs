using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>The five languages of the older tables.</summary>
public enum LocaleType { EN, SE, DK, NO, DE, MAX_LOCALE }

/// <summary>Texts from the older tables. Their first row holds the keys, and each further one the texts of a language.</summary>
public static class Locale
{
    static readonly string[] tables = ["platformCommonText", "StringTable"];
    static State state => World.Current.Get<State>();

    /// <summary>The language of the texts: that of the device until another one is set.</summary>
    public static LocaleType current
    {
        get
        {
            if (state.Current == LocaleType.MAX_LOCALE) state.Current = OfDevice;
            return state.Current;
        }
        set
        {
            state.Current = value;
            state.Texts = null;
        }
    }

    static LocaleType OfDevice => BaseLocalizationManager.OfDevice switch
    {
        DeviceLanguage.Danish => LocaleType.DK, DeviceLanguage.German => LocaleType.DE,
        DeviceLanguage.Norwegian => LocaleType.NO, DeviceLanguage.Swedish => LocaleType.SE, _ => LocaleType.EN,
    };

    public static string name => current.ToString();

    /// <summary>Returns the text, or the key itself if no table has it.</summary>
    public static string GetString(string key) => (state.Texts ??= Read()).GetValueOrDefault(key, key);

    static Dictionary<string, string> Read()
    {
        var texts = new Dictionary<string, string>();
        foreach (var table in tables)
        {
            if (Resources.Has(table)) Read(Resources.Text(table)!, texts);
            else Log.Warning($"stringTable [{table}] not found");
        }
        return texts;
    }

    static void Read(string table, Dictionary<string, string> texts)
    {
        using var reader = new CsvFileReader(new MemoryStream(Encoding.UTF8.GetBytes(table)));
        CsvRow keys = [], row = [];
        reader.ReadRow(keys);
        while (reader.ReadRow(row) && row[0] != name) { }
        for (var i = 1; i < keys.Count; i++)
        {
            if (i < row.Count) texts[keys[i]] = row[i];
            else
            {
                Log.Error("Miss match Locale String Table : " + keys[i]);
                return;
            }
        }
    }

    sealed class State
    {
        public LocaleType Current = LocaleType.MAX_LOCALE;
        public Dictionary<string, string>? Texts;
    }
}

/// <summary>One text in all five languages.</summary>
public sealed class LocaleString
{
    public string EN = "", SE = "", DK = "", NO = "", DE = "";

    public void Set(LocaleType locale, string value)
    {
        _ = locale switch
        {
            LocaleType.SE => SE = value,
            LocaleType.DK => DK = value,
            LocaleType.NO => NO = value,
            LocaleType.DE => DE = value,
            _ => EN = value,
        };
    }

    public void SetAll(string value) => EN = SE = DK = NO = DE = value;

    public override string ToString() => Locale.current switch
    {
        LocaleType.SE => SE, LocaleType.DK => DK, LocaleType.NO => NO, LocaleType.DE => DE, _ => EN,
    };
}
