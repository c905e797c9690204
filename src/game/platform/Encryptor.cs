using System.Security.Cryptography;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Encrypts and decrypts control messages, with AES-128-CBC and a key that their service knows.</summary>
public static class Encryptor
{
    const int Block = 16;
    static byte[] sharedKey =>
        World.Current.Get<State>().Key ?? throw new InvalidOperationException("No key is set for the control messages.");

    public static bool HasKey => World.Current.Get<State>().Key != null;

    public static string Encrypt(string text) => Encrypt(text, sharedKey, sharedKey);
    public static string Decrypt(string base64) => Decrypt(base64, sharedKey, sharedKey);

    public static string Encrypt(string text, byte[] key, byte[] iv)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), iv));
    }

    public static string Decrypt(string base64, byte[] key, byte[] iv)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return Encoding.UTF8.GetString(UnPad(aes.DecryptCbc(Convert.FromBase64String(base64), iv, PaddingMode.None)));
    }

    // Removes the padding. Older senders count letters instead of bytes, and fill the last block with zeros after the padding.
    static ReadOnlySpan<byte> UnPad(ReadOnlySpan<byte> bytes)
    {
        bytes = bytes.TrimEnd((byte)0);
        if (bytes.Length == 0 || bytes[^1] > Block || bytes[^1] > bytes.Length) throw new CryptographicException("The padding is damaged.");
        return bytes[..^bytes[^1]];
    }

    /// <summary>Changes each letter with one of the key's (XOR) and returns the result as Base64.</summary>
    public static string EncodeWithKey(string text, string key)
    {
        Debugger.Assert(!string.IsNullOrEmpty(text), "Encryptor.EncodeWithKey text instance is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(key), "Encryptor.EncodeWithKey key instance is null or empty");
        return Convert.ToBase64String(text.Select((c, i) => (byte)(c ^ key[i % key.Length])).ToArray());
    }

    sealed class State { public readonly byte[]? Key = ServiceSettings.Key("control_messages_key"); }
}
