/*
 * Reads a binary-formatted dictionary record by record, without creating the types it names. Read
 * first checks the root's type, then gathers the entries it can use.
 */
using System.Formats.Nrbf;
using System.Runtime.Serialization;

namespace Glintmoor.Game.Data;

/// <summary>A dictionary of plain values as the first versions of the game stored it. Anything else in it is refused.</summary>
static class LegacyDictionary
{
    public static IEnumerable<KeyValuePair<string, object>> Read(byte[] bytes)
    {
        using var stream = new MemoryStream(bytes);
        var root = NrbfDecoder.DecodeClassRecord(stream);
        if (!root.TypeNameMatches(typeof(Dictionary<string, object>)))
            throw new SerializationException($"A dictionary was expected, not {root.TypeName.FullName}.");
        var entries = new List<KeyValuePair<string, object>>();
        // If the member holds another kind of array, the result is an empty list, not an error.
        if (root.GetArrayRecord("KeyValuePairs") is not SZArrayRecord<SerializationRecord> pairs) return entries;
        // An entry with a null key or another type of value is skipped, and the rest are kept.
        foreach (var pair in pairs.GetArray().OfType<ClassRecord>())
            if (pair.GetString("key") is { } key && pair.GetRawValue("value") is bool or int or long or float or double or string)
                entries.Add(new(key, pair.GetRawValue("value")!));
        return entries;
    }

    /// <summary>
    /// Meant for a catch filter. Subclasses match too, such as ArgumentNullException.
    /// </summary>
    public static bool IsDamage(Exception e) =>
        e is FormatException or SerializationException or IOException or NotSupportedException or InvalidCastException
            or KeyNotFoundException or ArgumentException or InvalidOperationException;
}
