using System.Security.Cryptography;
using System.Text;

namespace Glintmoor.Services.Foundation;

/// <summary>
/// The encryption of some services: bytes as Base64, enciphered with AES-128-CBC (the
/// key is also the initialisation vector), and as Base64 again.
/// </summary>
public sealed class Cipher
{
    public const int KeyLength = 16;
    readonly byte[] key;

    public Cipher(string key)
    {
        this.key = Encoding.UTF8.GetBytes(key);
        if (this.key.Length != KeyLength) throw new ArgumentException($"The key of the enciphered services needs {KeyLength} letters.");
    }

    /// <summary>Takes the random digits of a GUID. Loading the system's cryptography for it would hold up the start.</summary>
    public static string NewKey() => Guid.NewGuid().ToString("N")[^KeyLength..];

    public byte[] Open(Call call)
    {
        try
        {
            using var aes = Make();
            return Convert.FromBase64String(Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(call.Text), key)));
        }
        catch (Exception e) when (e is FormatException or CryptographicException) { throw new Refusal(Refusal.BadInput); }
    }

    public string Seal(ReadOnlySpan<byte> bytes)
    {
        using var aes = Make();
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(Convert.ToBase64String(bytes)), key));
    }

    /// <summary>Deciphers what `Write` has made: a plain text, without the inner Base64 of `Seal`.</summary>
    public string Read(string sealedText)
    {
        try
        {
            using var aes = Make();
            return Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(sealedText), key));
        }
        catch (Exception e) when (e is FormatException or CryptographicException) { throw new Refusal(Refusal.BadInput); }
    }

    public string Write(string text)
    {
        using var aes = Make();
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), key));
    }

    Aes Make()
    {
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }
}
