using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>The id by which other players know this one. It's created once and reserved for good. A social login brings it to other devices.</summary>
public sealed class UserIdManager : Singleton<UserIdManager>
{
    internal const string StoredKey = "Qarn_Drumond_UserId";
    CancellationTokenSource cts = new();
    string? userId;

    public string? PrevUserId { get; set; }

    /// <summary>Whether the id may be used. Whatever needs the id must wait for this.</summary>
    public bool IsUserIdConfirmed { get; private set; }

    public string? GetCurrentUserId() => userId;
    public void ConfirmUserId() => IsUserIdConfirmed = true;

    internal static string NewId() => $"{Guid.NewGuid()}_qarnuid";

    public async Task LoadUserId()
    {
        if (Preferences.GetString(StoredKey) is var stored && !string.IsNullOrWhiteSpace(stored))
        {
            userId = stored;
            return;
        }
        var id = NewId();
        while ((await RealtimeTree.Current.Get($"occupied_uid/{id}")).Exists) id = NewId();
        await RealtimeTree.Current.Set($"occupied_uid/{id}", true);
        Keep(userId = id);
    }

    static void Keep(string id)
    {
        Preferences.SetString(StoredKey, id);
        Preferences.Flush();
    }

    public void Clear()
    {
        (IsUserIdConfirmed, userId) = (false, null);
        cts.Cancel();
        cts = new();
    }

    // The path at which a social id's user id is stored. Null for ids with characters that would lead to another path.
    static string? PlaceOf(string? socialId) =>
        string.IsNullOrWhiteSpace(socialId) || socialId.AsSpan().IndexOfAny("./#$[]") >= 0 ? null : $"map_id/{socialId}";

    public async Task<string?> GetMatchedUserIdWithFacebookId(string? facebookId) =>
        PlaceOf(facebookId) is { } place ? (await RealtimeTree.Current.Get(place).WaitAsync(cts.Token)).Value as string : "";

    public async Task UploadUserIdWithFacebookId(string? facebookId)
    {
        if (!string.IsNullOrWhiteSpace(userId) && PlaceOf(facebookId) is { } place)
            await RealtimeTree.Current.Set(place, userId).WaitAsync(cts.Token);
    }

    /// <summary>Stores the user id that belongs to a social login. It's used after the next `LoadUserId`.</summary>
    public async Task DownloadUserIdWithFacebookId(string? facebookId)
    {
        if (await GetMatchedUserIdWithFacebookId(facebookId) is { } found && !string.IsNullOrWhiteSpace(found)) Keep(found);
    }

    public void ForceSetPrevUserId()
    {
        if (string.IsNullOrWhiteSpace(PrevUserId)) return;
        Keep(userId = PrevUserId);
        PrevUserId = null;
    }
}
