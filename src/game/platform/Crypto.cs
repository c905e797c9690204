/*
 * Encrypts and decrypts texts and bytes with one key, kept in the world's state. The text methods
 * only convert to and from UTF-8 and Base64 around `EncryptBinaryWithAES` and
 * `DecryptBinaryWithAES`, which do the actual work. The key comes from the service settings unless
 * `SetKeyIV` replaces it; without one, these methods throw, so ask `HasKey` first.
 */
using System.Security.Cryptography;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Encrypts data for the services that want it so, with AES-128-CBC. They expect the key itself as initialisation vector.</summary>
public static class Crypto
{
    static State state => World.Current.Get<State>();
    static byte[] keyIV => state.KeyIV ?? throw new InvalidOperationException("No payload key is set for the encrypted services.");

    public static bool HasKey => state.KeyIV != null;
    /// <summary>
    /// Must have 16 bytes: AES would take longer keys, but the vector has to be as long as a block.
    /// The array is kept, not copied, so later changes to it change the key.
    /// </summary>
    public static void SetKeyIV(byte[] newKIV) => state.KeyIV = newKIV;

    public static string EncryptWithAES(string? dataText) => Convert.ToBase64String(EncryptStringWithAES(dataText));
    /// <summary>
    /// The bytes become Base64 before they are encrypted, and the result is Base64 again.
    /// `DecryptWithAES` therefore returns the inner Base64 text, which still has to be decoded.
    /// </summary>
    public static string EncryptWithAES(byte[] data) => EncryptWithAES(Convert.ToBase64String(data));
    /// <summary>
    /// Null is encrypted like an empty text; padding still makes that one block of 16 bytes.
    /// </summary>
    public static byte[] EncryptStringWithAES(string? dataText) => EncryptBinaryWithAES(Encoding.UTF8.GetBytes(dataText ?? ""));

    public static byte[] EncryptBinaryWithAES(byte[] data)
    {
        using var aes = Make();
        return aes.EncryptCbc(data, keyIV);
    }

    public static string DecryptWithAES(string base64Encrypted) => DecryptStringWithAES(Convert.FromBase64String(base64Encrypted));

    public static string DecryptStringWithAES(byte[] encrypted)
    {
        using var reader = new StreamReader(new MemoryStream(DecryptBinaryWithAES(encrypted)), Encoding.UTF8);
        return reader.ReadToEnd();
    }

    public static byte[] DecryptBinaryWithAES(byte[] encrypted)
    {
        using var aes = Make();
        return aes.DecryptCbc(encrypted, keyIV);
    }

    static Aes Make()
    {
        var aes = Aes.Create();
        aes.Key = keyIV;
        return aes;
    }

    sealed class State { public byte[]? KeyIV = ServiceSettings.Key("payload_key"); }
}
