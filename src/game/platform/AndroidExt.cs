/*
 * Answers the game's questions about its device and carries out its requests, mostly through the
 * IPhone taken at construction. Three things are remembered: the locale once it's known, the
 * device id in Preferences, and the callback of an alert that waits for its answer. Text shares,
 * permission requests and alerts each get a new NativeInterfaceManager, which links the phone's
 * answer to the caller's callback.
 */
using System.Numerics;
using System.Security.Cryptography;
using System.Text;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Passes the game's requests to its device on to `Phone`.</summary>
public sealed class AndroidExt : NativeInterfaceBase
{
    internal const string DeviceUniqueId = "DeviceUniqueId";
    const string NoAdvertisingId = "00000000-0000-0000-0000-000000000000";

    /// <summary>
    /// Taken once for each instance, whereas the static volume methods ask `Phone.Current` at each
    /// call.
    /// </summary>
    readonly IPhone phone = Phone.Current;
    readonly Lock gate = new();
    string _locale = "";
    Action<bool>? _alertCallback;

    /// <summary>May be called on any thread, as each line of the log needs the player's country.</summary>
    public override string GetCurrentLocaleID()
    {
        lock (gate)
        {
            // The country wins, and the language stands in if it's null or empty. The first result
            // that isn't empty is kept, so a later change on the device goes unnoticed. An empty
            // result isn't kept in effect, as the next call asks again.
            if (_locale.Length == 0) _locale = phone.Country is { Length: > 0 } country ? country : phone.Language;
            return _locale;
        }
    }

    public override int GetBundleVersionCode() => phone.VersionCode;
    public override int GetAndroidAPILevel() => phone.ApiLevel;
    public override Vector2 GetContentSize() => phone.ScreenSize;
    public override Vector2 GetDeviceSize() => phone.ScreenSize;
    public override bool IsMusicPlaying() => phone.IsMusicPlaying;
    public override void SetPreferredMinViewSize(float width, float height) => phone.LimitWindow(new(width, height));
    public override float GetUsedMemoryByMegabytes() => phone.UsedMemoryMegabytes;

    // ---- Identity ----

    /// <summary>Thirty-two hexadecimal digits, made from the device's id.</summary>
    public override string VendorIdentifier()
    {
        var id = StaticAdvertiserIdentifier();
        if (string.IsNullOrEmpty(id))
        {
            Debugger.Warning("AndroidExt::VendorIdentifier - ADID not found using UUID");
            id = Profile.UUID;
        }
        // MD5 gives 16 bytes, each written as two lowercase digits, so the length is the same for
        // every form of id. Another hash or encoding here could give known devices a new identity.
        return Convert.ToHexStringLower(MD5.HashData(Encoding.ASCII.GetBytes(id)));
    }

    public string StaticAdvertiserIdentifier()
    {
        // The stored id comes first, so the identity stays the same even if the phone later
        // reports another InstallationId.
        var stored = Preferences.GetString(DeviceUniqueId);
        if (IsValidAdvertisingId(stored)) return stored;
        // A made id ends in "_GUID" and passes `IsValidAdvertisingId`. It must be stored, or each
        // call would make a different one.
        var id = phone.InstallationId is var own && IsValidAdvertisingId(own) ? own : $"{Guid.NewGuid()}_GUID";
        Preferences.SetString(DeviceUniqueId, id);
        Preferences.Flush();
        return id;
    }

    /// <summary>
    /// Rejects only null, the empty string and the two placeholders. The format isn't checked,
    /// which lets the made ids with their suffix through.
    /// </summary>
    public static bool IsValidAdvertisingId(string? id) => !string.IsNullOrEmpty(id) && id is not ("empty" or NoAdvertisingId);

    // ---- Pages ----

    public override bool CanOpenURL(string url)
    {
        Need(url, "CanOpenUrl url");
        return phone.CanOpen(url);
    }

    public override void OpenURL(string url) => phone.Open(url);

    /// <summary>Opens nothing, as no store for desktops has the game. Only writes that to the log.</summary>
    public override void OpenStore(string appid)
    {
        Need(appid, "OpenStore appid");
        Debugger.Info($"There is no store page for {appid} on this device.");
    }

    public override void OpenReviewPage(string appid)
    {
        Need(appid, "OpenReviewPage appid");
        // Ends in `OpenStore`, so on this device a request for a review only writes to the log as
        // well.
        OpenStore(appid);
    }

    public override void ShowWebPage(string url)
    {
        Need(url, "ShowWebPage url");
        Log.Error("ShowWebPage needs its native module installed");
    }

    public override void ShowShare(string title, string message, Action<bool>? callback)
    {
        Need(title, "ShowShare title");
        Need(message, "ShowShare message");
        // A new manager for each call keeps this callback apart from those of other shares.
        phone.Share(title, message, new NativeInterfaceManager { onShareClosed = callback }.showShareClosed);
    }

    /// <summary>Shares the text without the picture if the game may not save pictures.</summary>
    public override void ShowShare(string title, string message, Bitmap texture, Action<bool>? callback)
    {
        if (HasImageSharePermission(KeepsPictures)) phone.Share(title, message, texture, callback);
        else ShowShare(title, message, callback);
    }

    // ---- Permissions ----

    const string KeepsPictures = "android.permission.WRITE_EXTERNAL_STORAGE";
    /// <summary>
    /// The codes of `PermissionFor` that matter here. With any other code, a picture is shared as
    /// text only and the player isn't asked.
    /// </summary>
    const int Granted = 2, CanBeAsked = 1;

    public override int HasPermission(string permission)
    {
        Debugger.Verbose("AndroidExt.HasPermission: " + permission);
        Need(permission, "HasPermission permission");
        return phone.PermissionFor(permission);
    }

    public override void GrantPermission(string permission, Action<int>? callback)
    {
        Debugger.Verbose("AndroidExt.GrantPermission : " + permission);
        Need(permission, "GrantPermission permission");
        phone.AskPermission(permission, new NativeInterfaceManager { onPermissionGranted = callback }.OnPermissionGranted);
    }

    // Whether the permission is granted. If the player can still be asked, asks them, which helps the next time.
    bool HasImageSharePermission(string permissionKey)
    {
        var code = HasPermission(permissionKey);
        // The answer counts for this call only if it arrives before `GrantPermission` returns.
        // Otherwise `code` is still 1 at the return below, the result is false, and a permission
        // granted later takes effect at the next share.
        if (code == CanBeAsked) GrantPermission(permissionKey, answer => code = answer);
        return code == Granted;
    }

    // ---- Loudness of everything that plays ----

    public static int GetMediaVolume() => Phone.Current.MediaVolume;

    public static void SetMediaVolume(int volume)
    {
        Debugger.Assert(volume >= 0, "AndroidExt.SetMediaVolume volume instance is less than 0");
        Phone.Current.MediaVolume = volume;
    }

    // ---- Alerts ----

    public override bool IsAsking => _alertCallback != null;

    /// <summary>
    /// Same as `ShowAlert`, except that the negative button may be null, which is passed on as an
    /// empty label.
    /// </summary>
    public override void SystemAlert(string title, string message, string positiveButton, string? negativeButton, Action<bool>? callback) =>
        ShowAlert(title, message, positiveButton, negativeButton ?? "", callback);

    /// <summary>Shows one alert at a time: while the first one waits for its answer, a second one is ignored.</summary>
    public override void ShowAlert(string title, string message, string positiveButton, string negativeButton, Action<bool>? callback)
    {
        Need(title, "ShowAlert title");
        Need(message, "ShowAlert message");
        Need(positiveButton, "ShowAlert positiveButton");
        if (_alertCallback != null)
        {
            Log.Info("alertCallBack is not null!! 2nd call is ignored..");
            return;
        }
        // Set before the phone shows the alert, because the answer may come at once. Set
        // afterwards, it would overwrite the null from `Answer` and block later alerts.
        _alertCallback = callback;
        void Answer(bool yes)
        {
            // Cleared before `callback` runs, since that may show the next alert.
            _alertCallback = null;
            callback?.Invoke(yes);
        }
        var listener = new NativeInterfaceManager
        {
            onAlertButtonClicked = label => Answer(label == positiveButton),
            onAlertButtonCanceled = () => Answer(false),
        };
        // The phone answers with a bool but the listener works with labels. So a yes travels as
        // `positiveButton`, which the comparison above turns back into true, and a no takes the
        // route for cancelling.
        phone.ShowAlert(title, message, positiveButton, negativeButton, yes =>
        {
            if (yes) listener.alertButtonClicked(positiveButton);
            else listener.alertButtonCanceled();
        });
    }

    /// <summary>
    /// Builds the message from the method and the argument: an empty title in `ShowAlert` gives
    /// "AndroidExt.ShowAlert title instance is null or empty".
    /// </summary>
    static void Need(string? value, string name) =>
        Debugger.Assert(!string.IsNullOrEmpty(value), $"AndroidExt.{name} instance is null or empty");
}
