using System.Security.Cryptography;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Services.Foundation;

/// <summary>
/// Passwords, session keys and ids are computed from one key, which is made once and lies with the player's secrets.
/// So none is stored, and they still hold when everything else is lost.
/// </summary>
public sealed class Keys
{
    const int Length = 32;
    readonly byte[] key;

    public Keys(string? folder)
    {
        if (folder == null)
        {
            key = RandomNumberGenerator.GetBytes(Length);
            return;
        }
        var home = Path.Combine(folder, "private");
        PlayerFolder.Make(home);
        var file = new PreferenceFile(Path.Combine(home, "services.json"));
        if (file.Load().GetValueOrDefault("key") is string { Length: Length * 2 } text && text.All(char.IsAsciiHexDigit))
        {
            key = Convert.FromHexString(text);
            return;
        }
        key = RandomNumberGenerator.GetBytes(Length);
        file.Save([new("key", Convert.ToHexString(key))]);
    }

    public string For(string purpose, string id) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes($"{purpose} {id}")))[..Length];

    public bool Fits(string purpose, string id, string? given) =>
        given != null && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(given), Encoding.UTF8.GetBytes(For(purpose, id)));
}
