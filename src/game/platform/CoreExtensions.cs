/*
 * Holds small helpers that keep no shared state: a guard for paired actions, shortcuts for scene
 * objects, text tests and Base64 conversion, and AES encryption of texts. `Cipher.Encrypt` goes
 * from text to UTF-8 bytes, to AES in CBC mode, to Base64, and `Decrypt` takes the same steps
 * backwards, so both need the same key and vector.
 */
using System.Numerics;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Calls `start` at once, and `end` when it's disposed, at the end of a `using` block.</summary>
public sealed class DisposeGuard : IDisposable
{
    readonly Action? end;

    public DisposeGuard(Action? start, Action? end)
    {
        // Stored before `start` runs. If `start` throws, no guard comes into being and `end` isn't
        // called.
        this.end = end;
        start?.Invoke();
    }

    /// <summary>
    /// Each call runs `end` again, so dispose a guard only once if `end` mustn't be repeated.
    /// </summary>
    public void Dispose() => end?.Invoke();
}

public static class TransformExt
{
    public static void SetLocalPositionX(this SceneObject tr, float value) => tr.X = value;
    public static void SetLocalPositionY(this SceneObject tr, float value) => tr.Y = value;
    public static void SetLocalPositionZ(this SceneObject tr, float value) => tr.Z = value;
    public static void AddLocalPositionX(this SceneObject tr, float delta) => tr.X += delta;
    public static void AddLocalPositionY(this SceneObject tr, float delta) => tr.Y += delta;
    public static void AddLocalPositionZ(this SceneObject tr, float delta) => tr.Z += delta;
    public static void SetLocalPositionXY(this SceneObject tr, float x, float y) => tr.Position = new Vector2(x, y);
    public static void SetLocalScaleXY(this SceneObject tr, float x, float y) => tr.Scale = new Vector2(x, y);
    /// <summary>
    /// Gives null if there is no child at `path`, so callers needn't look for the child first.
    /// </summary>
    public static T? GetChildComponentNamed<T>(this SceneObject parent, string path) where T : class => parent.Find(path)?.Get<T>();
}

public static class StringExt
{
    public static string Base64Encode(this string text, Encoding encoding) => Convert.ToBase64String(encoding.GetBytes(text));
    /// <summary>
    /// Needs the encoding that was used for encoding. Text that isn't Base64 throws a
    /// `FormatException`.
    /// </summary>
    public static string Base64Decode(this string text, Encoding encoding) => encoding.GetString(Convert.FromBase64String(text));

    /// <summary>
    /// Judges only the shape and decodes nothing: "QUJD" passes, "QUJ" fails because its length is
    /// no multiple of four. Blank space at the ends is ignored, inside it fails. An empty text
    /// passes.
    /// </summary>
    public static bool IsBase64String(this string text)
    {
        text = text.Trim();
        var letters = text.TrimEnd('=');
        return text.Length % 4 == 0
            && text.Length - letters.Length <= 3
            && letters.All(c => char.IsAsciiLetterOrDigit(c) || c is '+' or '/');
    }

    /// <summary>"*" stands for any letters, "?" for exactly one; capitals don't matter.</summary>
    public static bool Like(this string text, string pattern) =>
        Regex.IsMatch(text, "^" + Regex.Escape(pattern).Replace(@"\*", ".*").Replace(@"\?", ".") + @"\z",
            RegexOptions.IgnoreCase | RegexOptions.Singleline | RegexOptions.CultureInvariant);
}

/// <summary>Encrypts and decrypts texts with AES. The caller chooses key and initialisation vector.</summary>
public static class Cipher
{
    /// <summary>
    /// The key must have 16, 24 or 32 bytes and the vector 16, or AES throws.
    /// </summary>
    public static string Encrypt(string plainText, byte[] key, byte[] iv)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), iv));
    }

    public static string Decrypt(string base64, byte[] key, byte[] iv)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(base64), iv));
    }
}
