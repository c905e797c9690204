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
        // A mark at its start says how the text was written.
        using var text = new StreamReader(Unpacked.Read(zip), Encoding.UTF8);
        return text.ReadToEnd();
    }
}

/// What was packed to fill the memory is refused.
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

/// Text as the Base64 form of its raw DEFLATE stream.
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

/// Objects as Base64 text. Only the type that the reader names is ever made from it.
public static class Serializer
{
    public static string SerializeWithBinaryFormatter(object target) => Json.Write(target).Base64Encode(Encoding.UTF8);

    public static T DeserializeWithBinaryFormatter<T>(string serializedText) =>
        Json.Read<T>(serializedText.Base64Decode(Encoding.UTF8)) ?? throw new FormatException($"The text holds no {typeof(T).Name}.");
}
