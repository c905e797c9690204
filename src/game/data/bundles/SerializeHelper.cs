/*
 * Converts objects to JSON and back with one set of options, and keeps such values in Preferences
 * as text. Callers learn of bad JSON from a null or default result.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

/// <summary>Reads and writes JSON. Logs errors instead of throwing them.</summary>
public static class SerializeHelper
{
    static readonly JsonSerializerOptions options = new(Json.Pretty)
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        ReferenceHandler = ReferenceHandler.IgnoreCycles,
    };

    public static string? Serialize(object? data)
    {
        // Takes the type from the object itself, as callers such as SetValueAsyncEditorOnly pass
        // their data as a plain object.
        try { return JsonSerializer.Serialize(data, data?.GetType() ?? typeof(object), options); }
        catch (Exception e) when (e is JsonException or NotSupportedException)
        {
            Log.Error($"Json Serialize Error!!: {e.Message}, {data}");
            return null;
        }
    }

    public static T? Deserialize<T>(string jsonStr)
    {
        try { return JsonSerializer.Deserialize<T>(jsonStr, options); }
        catch (JsonException e)
        {
            Log.Error($"Json Deserialize Error!!: {e.Message}, {jsonStr}");
            return default;
        }
    }

    public static void SaveJson(string key, object data) => Preferences.SetString(key, Serialize(data) ?? "");
    /// <summary>
    /// Null or empty text gives the default without reaching the parser, which would log it as an
    /// error.
    /// </summary>
    public static T? LoadJson<T>(string key) => Preferences.GetString(key) is { Length: > 0 } text ? Deserialize<T>(text) : default;
}
