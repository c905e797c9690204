using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// Under which id other players know this one. It's made once, reserved for good, and follows a social identity to other machines.
public sealed class UserIdManager : Singleton<UserIdManager>
{
    internal const string StoredKey = "Qarn_Drumond_UserId";
    CancellationTokenSource cts = new();
    string? userId;

    public string? PrevUserId { get; set; }

    /// The id may be used; whoever needs it waits for this.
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

    /// A social id becomes a part of a path: one that would lead elsewhere has no place there.
    static string? PlaceOf(string? socialId) =>
        string.IsNullOrWhiteSpace(socialId) || socialId.AsSpan().IndexOfAny("./#$[]") >= 0 ? null : $"map_id/{socialId}";

    public async Task<string?> GetMatchedUserIdWithFacebookId(string? facebookId) =>
        PlaceOf(facebookId) is { } place ? (await RealtimeTree.Current.Get(place).WaitAsync(cts.Token)).Value as string : "";

    public async Task UploadUserIdWithFacebookId(string? facebookId)
    {
        if (!string.IsNullOrWhiteSpace(userId) && PlaceOf(facebookId) is { } place)
            await RealtimeTree.Current.Set(place, userId).WaitAsync(cts.Token);
    }

    /// It counts from the next loading on.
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
