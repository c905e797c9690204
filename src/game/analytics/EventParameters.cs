/*
 * Collects the values of one event and turns them into the form a sender needs. Values come in by
 * name through Add or by place through SetValues, and Build lets the sender name the placed ones
 * and merges them into the named ones. CheckAndConvert repairs names and missing values in place,
 * and the last methods give copies or JSON. Names must be unique: the adding methods throw on a
 * duplicate, except AddUserProperties, which keeps the value already there.
 */
using System.Globalization;

namespace Glintmoor.Game.Analytics;

/// <summary>The values of an event: those with names in `dict`, and in `array` those that a sender names by their places, as in "v1".</summary>
public sealed class EventParameters
{
    public sealed class Data
    {
        public Dictionary<string, object?> dict = [];
        public object?[]? array = [];
    }

    readonly Data data;

    public EventParameters() : this(new()) { }
    /// <summary>
    /// Keeps the given Data itself, not a copy. Two EventParameters made from one Data see each
    /// other's changes; Clone separates them.
    /// </summary>
    public EventParameters(Data data) => this.data = data;

    public Dictionary<string, object?> dict { get => data.dict; set => data.dict = value; }
    public object?[]? array { get => data.array; set => data.array = value; }
    internal Data Content => data;

    public static EventParameters CreateDictFromValues(object?[] values)
    {
        var made = new EventParameters();
        // Places count from 1 and values become text in the invariant culture: ("clear_lv_7",
        // 12.5, null) gives v1 = "clear_lv_7", v2 = "12.5" and v3 = "".
        for (var i = 0; i < values.Length; i++) made.dict[$"v{i + 1}"] = Convert.ToString(values[i], CultureInfo.InvariantCulture) ?? "";
        return made;
    }

    public static EventParameters CreateFromStringDict(IEnumerable<KeyValuePair<string, string?>> dictionary)
    {
        var made = new EventParameters();
        foreach (var (key, value) in dictionary)
        {
            Debugger.Assert(key != null, "EventParameters.CreateFromStringDict entry.Key is null");
            // An entry without a key is left out and the rest still go in. A repeated key makes
            // Add throw.
            if (key != null) made.Add(key, value ?? "");
        }
        return made;
    }

    public EventParameters Add(string key, string text)
    {
        dict.Add(key, text);
        return this;
    }

    /// <summary>
    /// Keeps the value as a number, so ToJson writes it without quotes. Whole numbers arrive here
    /// too, converted to double.
    /// </summary>
    public EventParameters Add(string key, double number)
    {
        dict.Add(key, number);
        return this;
    }

    public EventParameters SetValues(params object?[]? values)
    {
        // Replaces earlier placed values. An array passed as the argument is kept itself, so a
        // later change to it shows up here until Clone or Build has copied it.
        array = values;
        return this;
    }

    public void AddUserProperties(Dictionary<string, string> properties)
    {
        // The event's own value wins: with "level" already present, a property "level" is not
        // taken over and the assertion reports it.
        foreach (var (key, value) in properties) Debugger.Assert(dict.TryAdd(key, value), $"UserProperty Key {key} already exists.");
    }

    /// <summary>Corrects names that the services wouldn't accept, and replaces missing values by an empty text.</summary>
    public void CheckAndConvert()
    {
        // Walks over a copy, since the loop adds to the dictionary and that would break an
        // enumeration of it.
        foreach (var (key, value) in dict.ToArray())
        {
            var name = key;
            if (!AnalyticsUtils.IsAlphanumericOrUnderscore(key))
            {
                name = AnalyticsUtils.Convert2AlphanumericOrUnderscore(key);
                dict.Remove(key);
                // The corrected name must not be taken yet, or Add throws. The null check below
                // uses the new name, as the old key is gone by then.
                dict.Add(name, value);
            }
            if (value == null) dict[name] = "";
        }
    }

    /// <summary>A copy for one sender, in which every value has a name.</summary>
    public EventParameters Build(IAnalyticsSender sender)
    {
        // Without an array there is nothing to name, and the result is this very object. An empty
        // array still leads to a clone.
        var built = this;
        if (array != null)
        {
            built = Clone();
            foreach (var (key, value) in sender.MakeParamsFromValues(array).dict) built.dict.Add(key, value);
            // The placed values have names now. Emptying the array keeps a second Build from
            // adding them again, which would throw on the duplicate names.
            built.array = [];
        }
        Debugger.Verbose($"EventParameters Build. sender: {sender.AnalyticsType}, value:{new Lazy(built)}");
        return built;
    }

    /// <summary>
    /// Covers the named values only, so call Build first if there are placed ones. A failure gives
    /// an empty text instead of an exception.
    /// </summary>
    public string ToJson()
    {
        try { return SimpleJsonConverter.Serialize(dict); }
        catch (Exception e)
        {
            Debugger.Verbose($"EventParameters ToJson Failed {e}");
            return "";
        }
    }

    /// <summary>
    /// The dictionary and the array are new, but the values in them are shared with the original.
    /// </summary>
    public EventParameters Clone() => new(new Data { dict = GetDict(), array = (object?[]?)array?.Clone() });
    public Dictionary<string, object?> GetDict() => new(dict);
    public Dictionary<string, string> ToStringDictionary() => dict.ToDictionary(p => p.Key, p => p.Value?.ToString() ?? "");

    // Writes the values as text only if the log's line is really written.
    readonly struct Lazy(EventParameters parameters)
    {
        public override string ToString() => parameters.ToJson();
    }
}
