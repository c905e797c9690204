/*
 * Passes all reading and writing through two sets of System.Text.Json options, which `Make` builds
 * alike except for indentation. Both are frozen before use, so threads can share them. Three
 * converters take over enumerations, `object` and `Color` at every depth: the one for `object`
 * hands a value back to the serializer under its runtime type, with the same options.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Glintmoor.Engine;

/// <summary>
/// How the whole game reads and writes JSON: public fields and properties, names without regard to case,
/// enumerations as numbers, null values included. Read as `object`, a text gives plain values, and dates stay texts.
/// </summary>
public static class Json
{
    public static JsonSerializerOptions Options { get; } = Make(false);
    public static JsonSerializerOptions Pretty { get; } = Make(true);

    /// <summary>
    /// Serializes by runtime type, so a value held as a base class or interface keeps the members
    /// of its real class. Null has no type, goes as `object` and gives the text null.
    /// </summary>
    public static string Write(object? value, bool pretty = false) =>
        JsonSerializer.Serialize(value, value?.GetType() ?? typeof(object), pretty ? Pretty : Options);

    public static T? Read<T>(string text) => JsonSerializer.Deserialize<T>(text, Options);

    /// <summary>Reads a small text, since the first one takes much longer than any other. Call it early, on another thread.</summary>
    public static void Prepare() => _ = Read<Sample>("{\"names\":[\"\"],\"place\":1,\"share\":1.5,\"isOpen\":true,\"inner\":{}}");

    sealed class Sample
    {
        public string[]? Names { get; set; }
        public int Place { get; set; }
        public float Share { get; set; }
        public bool IsOpen { get; set; }
        public Sample? Inner { get; set; }
    }

    static JsonSerializerOptions Make(bool pretty)
    {
        var options = new JsonSerializerOptions
        {
            IncludeFields = true,
            PropertyNameCaseInsensitive = true,
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
            WriteIndented = pretty,
            Converters = { new EnumConverters(), new PlainConverter(), new ColorConverter() },
        };
        // The flag fills in the reflection-based resolver, which freezing requires. Later changes
        // to the options throw, so converters must be added above.
        options.MakeReadOnly(populateMissingResolver: true);
        return options;
    }

    // Reads `object` as long, double, bool, string, List or Dictionary, in the order of the text.
    sealed class PlainConverter : JsonConverter<object>
    {
        public override object? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.True: return true;
                case JsonTokenType.False: return false;
                // 3 becomes a long; 3.5, 3.0 and whole numbers beyond long's range become a
                // double. Without the cast to object, the conditional would turn the long into a
                // double too.
                case JsonTokenType.Number: return reader.TryGetInt64(out var whole) ? (object)whole : reader.GetDouble();
                case JsonTokenType.String: return reader.GetString();
                case JsonTokenType.StartArray:
                    // Each nested call returns with the reader on the last token of its value, so
                    // the end token that stops this loop is the list's own.
                    var list = new List<object?>();
                    while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) list.Add(Read(ref reader, type, options));
                    return list;
                case JsonTokenType.StartObject:
                    var members = new Dictionary<string, object?>();
                    while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                    {
                        var name = reader.GetString()!;
                        reader.Read();
                        // A name that comes twice keeps its last value. Unlike the members of
                        // classes, these keys are case-sensitive.
                        members[name] = Read(ref reader, type, options);
                    }
                    return members;
                // Nulls inside lists and objects end here through the direct calls above; the
                // serializer handles a null at the top itself.
                default: return null;
            }
        }

        public override void Write(Utf8JsonWriter writer, object value, JsonSerializerOptions options)
        {
            // A bare object can't go back to the serializer: its runtime type is `object`, which
            // would choose this converter again without end.
            if (value.GetType() == typeof(object))
            {
                writer.WriteStartObject();
                writer.WriteEndObject();
            }
            else JsonSerializer.Serialize(writer, value, value.GetType(), options);
        }
    }

    // As designers write them: "#rrggbb" or "#rrggbbaa".
    sealed class ColorConverter : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => Color.Parse(reader.GetString()!);
        public override void Write(Utf8JsonWriter writer, Color value, JsonSerializerOptions options) =>
            writer.WriteStringValue(value.ToHex());
    }

    // Writes the number; reads the number or the name.
    sealed class EnumConverters : JsonConverterFactory
    {
        public override bool CanConvert(Type type) => type.IsEnum;

        public override JsonConverter CreateConverter(Type type, JsonSerializerOptions options) =>
            (JsonConverter)Activator.CreateInstance(typeof(Converter<>).MakeGenericType(type))!;

        sealed class Converter<T> : JsonConverter<T> where T : struct, Enum
        {
            /// <summary>
            /// A number isn't checked against the defined members: 99 can give a value without a
            /// name. An unknown name throws.
            /// </summary>
            public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
                reader.TokenType == JsonTokenType.Number ? (T)Enum.ToObject(typeof(T), reader.GetInt64()) : Named(reader.GetString());

            public override T ReadAsPropertyName(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
                Named(reader.GetString());

            static T Named(string? text) =>
                Enum.TryParse<T>(text, true, out var value) ? value : throw new JsonException($"'{text}' is no {typeof(T).Name}.");

            public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
                writer.WriteNumberValue(Convert.ToInt64(value));

            /// <summary>
            /// JSON keys must be strings, so they carry the name. A value without one is written as
            /// its digits, which `Enum.TryParse` accepts on the way back.
            /// </summary>
            public override void WriteAsPropertyName(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
                writer.WritePropertyName(value.ToString());
        }
    }
}
