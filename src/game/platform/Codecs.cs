using System.IO.Compression;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public static class GZipCompressor
{
    public static byte[] Compress(string str)
    {
        var bytes = new MemoryStream();
        using (var zip = new GZipStream(bytes, CompressionLevel.Optimal)) zip.Write(Encoding.UTF8.GetBytes(str));
        return bytes.ToArray();
    }

    public static string Decompress(byte[] bytes)
    {
        using var zip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        // The reader finds out the encoding if a mark at the text's start names one.
        using var text = new StreamReader(Unpacked.Read(zip), Encoding.UTF8);
        return text.ReadToEnd();
    }
}

/// <summary>Unpacks data, but refuses texts that are longer than `WebRequest.MostBytes` and could fill the memory.</summary>
static class Unpacked
{
    public static MemoryStream Read(Stream zip)
    {
        var (all, piece) = (new MemoryStream(), new byte[16 * 1024]);
        while (zip.Read(piece) is > 0 and var count)
        {
            all.Write(piece, 0, count);
            if (all.Length > WebRequest.MostBytes) throw new InvalidDataException("The text is too long.");
        }
        all.Position = 0;
        return all;
    }
}

/// <summary>Packs a text with DEFLATE and writes that as Base64.</summary>
public static class Compresser
{
    public static string Zip(string originStr)
    {
        var bytes = new MemoryStream();
        using (var zip = new DeflateStream(bytes, CompressionLevel.Optimal)) zip.Write(Encoding.UTF8.GetBytes(originStr));
        return Convert.ToBase64String(bytes.ToArray());
    }

    public static string Unzip(string compressedStr)
    {
        using var zip = new DeflateStream(new MemoryStream(Convert.FromBase64String(compressedStr)), CompressionMode.Decompress);
        return Encoding.UTF8.GetString(Unpacked.Read(zip).ToArray());
    }
}

/// <summary>Writes objects as Base64 text. Reading a text creates only objects of the type that the caller names.</summary>
public static class Serializer
{
    public static string SerializeWithBinaryFormatter(object target) => Json.Write(target).Base64Encode(Encoding.UTF8);

    public static T DeserializeWithBinaryFormatter<T>(string serializedText) =>
        Json.Read<T>(serializedText.Base64Decode(Encoding.UTF8)) ?? throw new FormatException($"The text holds no {typeof(T).Name}.");
}
