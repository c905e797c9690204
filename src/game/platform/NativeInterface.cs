/*
 * Gives the game one static entry to its device and forwards nearly every call to a
 * NativeInterfaceBase object. That object, an AndroidExt, lives in a State that belongs to the
 * current World, together with the locale id once it has been read. NativeInterfaceBase answers
 * whatever the device object doesn't override, and its text "empty" stands for a missing id, which
 * the id methods here replace. Methods that open something over the game check their texts, and
 * most of them set a recover point before they forward the call.
 */
using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>
/// What the game needs from its device. Methods that take the player out of the game set a
/// recover point first, so that their return doesn't count as a new visit.
/// </summary>
public static class NativeInterface
{
    /// <summary>
    /// Looked up in the current World at each access, so neither the device object nor the cached
    /// locale is carried over to another World.
    /// </summary>
    static State state => World.Current.Get<State>();
    static NativeInterfaceBase impl => state.impl;

    public static bool IsMusicPlaying() => impl.IsMusicPlaying();

    public static string GetCurrentLocaleID()
    {
        var own = state;
        // An empty text means that the device hasn't been asked yet. Later calls return the first
        // answer, so a change of the device's locale isn't seen while this World lasts.
        if (own.CurrentLocaleID.Length == 0) own.CurrentLocaleID = own.impl.GetCurrentLocaleID();
        return own.CurrentLocaleID;
    }

    public static string GetBundleVersion() => impl.GetBundleVersion();
    public static int GetBundleVersionCode() => impl.GetBundleVersionCode();
    public static int GetAndroidAPILevel() => impl.GetAndroidAPILevel();
    public static string GetBundleIdentifier() => impl.GetBundleIdentifier();
    public static string VendorIdentifier() => impl.VendorIdentifier();
    public static Vector2 GetContentSize() => impl.GetContentSize();
    public static Vector2 GetDeviceSize() => impl.GetDeviceSize();
    public static float GetUsedMemoryByMegabytes() => impl.GetUsedMemoryByMegabytes();
    public static string GetWebViewVersion() => impl.GetWebViewVersion();
    /// <summary>
    /// Built anew from the screen at each access. The phone has a single density, which serves for
    /// both axes, and fractions of a pixel are cut off.
    /// </summary>
    public static DisplayMetrics DisplayMetrics =>
        new((int)Phone.Current.ScreenSize.X, (int)Phone.Current.ScreenSize.Y, Phone.Current.ScreenDpi, Phone.Current.ScreenDpi);
    public static float ScreenDPI => GetScreenDPI();
    public static float GetScreenDPI() => impl.GetScreenDPI();
    public static void SetPreferredMinViewSize(float width, float height) => impl.SetPreferredMinViewSize(width, height);

    public static bool IsTablet()
    {
        // Pixels divided by dots per inch give inches, and the vector's length is the screen's
        // diagonal. For example, 1200 x 1920 at 320 dpi is 3.75 x 6 inches, with a diagonal of
        // about 7.1, so it's a tablet. 1080 x 1920 at 480 dpi is 2.25 x 4 inches, about 4.6, so it
        // isn't. Outside Android the answer is false for any size.
        var inches = new Vector2(DisplayMetrics.widthPixels / DisplayMetrics.xdpi, DisplayMetrics.heightPixels / DisplayMetrics.ydpi);
        return ApplicationUtil.IsRuntimeAndroid && inches.Length() >= 6;
    }

    /// <summary>
    /// Unlike StaticAdvertiserIdentifier this saves nothing, so the result follows the device's
    /// present answer, and the profile's id takes over while there is none.
    /// </summary>
    public static string AdvertiserIdentifier() => impl.AdvertiserIdentifier() is var id and not "empty" ? id : Profile.UUID;

    /// <summary>An id for this device. Once created, it never changes.</summary>
    public static string StaticAdvertiserIdentifier()
    {
        const string key = AndroidExt.DeviceUniqueId;
        // A saved id wins over the device's present one. That keeps the result the same even if
        // the advertiser id is changed or withdrawn later.
        if (Preferences.HasKey(key)) return Preferences.GetString(key);
        var id = impl.AdvertiserIdentifier();
        // Without an advertiser id a random one is made, and its ending "_GUID" tells the two
        // kinds apart.
        if (id == "empty") id = $"{Guid.NewGuid()}_GUID";
        Preferences.SetString(key, id);
        // Written out at once, because an id that was handed out but then lost would be replaced
        // by a different one at the next start.
        Preferences.Flush();
        return id;
    }

    public static bool CanOpenURL(string url)
    {
        Need(url, "CanOpenURL url");
        return impl.CanOpenURL(url);
    }

    public static void OpenURL(string url)
    {
        Need(url, "OpenURL url");
        Platform.SetRecoverPoint("openurl");
        impl.OpenURL(url);
    }

    public static void OpenStore(string appid)
    {
        Need(appid, "OpenStore appid");
        impl.OpenStore(appid);
    }

    public static void OpenReviewPage(string appid)
    {
        Platform.SetRecoverPoint("openReviewPage");
        Need(appid, "OpenReviewPage appid");
        impl.OpenReviewPage(appid);
    }

    public static void ShowWebPage(string url)
    {
        Platform.SetRecoverPoint("webpage");
        Need(url, "ShowWebPage url");
        impl.ShowWebPage(url);
    }

    /// <summary>True while an alert waits for its answer. Another one would be ignored.</summary>
    public static bool IsAsking => impl.IsAsking;

    /// <summary>Shows an alert, with only one button if `negativeButton` is null.</summary>
    public static void SystemAlert(string title, string message, string positiveButton, string? negativeButton, Action<bool>? callback)
    {
        // The message isn't checked below, unlike in ShowAlert, so an alert may consist of a title
        // and buttons only.
        Platform.SetRecoverPoint("alert");
        Need(title, "SystemAlert title");
        Need(positiveButton, "SystemAlert positiveButton");
        impl.SystemAlert(title, message, positiveButton, negativeButton, callback);
    }

    /// <summary>
    /// Passes an empty text for the second button, whereas SystemAlert marks a missing button with
    /// null.
    /// </summary>
    public static void ShowAlert(string title, string message, string positiveButton, Action<bool>? callback) =>
        ShowAlert(title, message, positiveButton, "", callback);

    public static void ShowAlert(string title, string message, string positiveButton, string negativeButton, Action<bool>? callback)
    {
        Platform.SetRecoverPoint("showalert");
        Need(title, "ShowAlert title");
        Need(message, "ShowAlert message");
        impl.ShowAlert(title, message, positiveButton, negativeButton, callback);
    }

    public static void ShowShare(string title, string message, Action<bool>? callback = null)
    {
        Platform.SetRecoverPoint("showshare");
        Need(title, "ShowShare title");
        Need(message, "ShowShare message");
        impl.ShowShare(title, message, callback);
    }

    public static void ShowShare(string title, string message, Bitmap texture, Action<bool>? callback)
    {
        Platform.SetRecoverPoint("showshare");
        Need(title, "ShowShare title");
        Need(message, "ShowShare message");
        impl.ShowShare(title, message, texture, callback);
    }

    /// <summary>Returns 2 if the permission is granted, and 1 if the player can still be asked for it.</summary>
    public static int HasPermission(string permission)
    {
        Need(permission, "HasPermission permission");
        return impl.HasPermission(permission);
    }

    public static void GrantPermission(string permission, Action<int>? callback)
    {
        Need(permission, "GrantPermission permission");
        impl.GrantPermission(permission, callback);
    }

    /// <summary>
    /// Treats null and empty alike. The name holds the method and the argument, so that the message
    /// shows which call was wrong, as in "NativeInterface.OpenURL url instance is null or empty".
    /// </summary>
    static void Need(string? value, string name) =>
        Debugger.Assert(!string.IsNullOrEmpty(value), $"NativeInterface.{name} instance is null or empty");

    sealed class State
    {
        /// <summary>
        /// Typed as the base class, so the static methods can call only what NativeInterfaceBase
        /// declares. A new device function needs a virtual method there first.
        /// </summary>
        public readonly NativeInterfaceBase impl = new AndroidExt();
        public string CurrentLocaleID = "";
    }
}

/// <summary>
/// Sizes are in pixels and densities in pixels per inch. The densities are floats, so a size
/// divided by one keeps its fraction, which IsTablet relies on.
/// </summary>
public readonly record struct DisplayMetrics(int widthPixels, int heightPixels, float xdpi, float ydpi);

/// <summary>Default answers for everything that a device may lack. `AndroidExt` overrides them for what this one has.</summary>
public class NativeInterfaceBase
{
    public virtual bool IsMusicPlaying() => false;
    /// <summary>
    /// This id isn't among the consent regions of Platform, so with this default the player doesn't
    /// need to be asked about advertisements.
    /// </summary>
    public virtual string GetCurrentLocaleID() => "KR";
    public virtual string GetBundleVersion() => Phone.Current.Version;
    public virtual int GetBundleVersionCode() => 0;
    public virtual int GetAndroidAPILevel() => 0;
    public virtual string GetBundleIdentifier() => Phone.Current.PackageId;
    public virtual string VendorIdentifier() => "empty";
    /// <summary>
    /// NativeInterface compares with exactly this text to detect a missing id. Any other text would
    /// be taken for a real id, and StaticAdvertiserIdentifier would save it for good.
    /// </summary>
    public virtual string AdvertiserIdentifier() => "empty";
    public virtual Vector2 GetContentSize() => default;
    public virtual Vector2 GetDeviceSize() => default;
    public virtual bool CanOpenURL(string url) => true;
    public virtual void OpenURL(string url) { }
    public virtual void OpenStore(string appid) { }
    public virtual void OpenReviewPage(string appid) { }
    public virtual bool IsAsking => false;
    /// <summary>
    /// Leaves only a line in the log. The callback isn't called, so no answer may be expected from
    /// this default.
    /// </summary>
    public virtual void SystemAlert(string title, string message, string positiveButton, string? negativeButton, Action<bool>? callback) =>
        Log.Info($"SystemAlert {title} Fail : Not Impl.");
    /// <summary>
    /// One of the few defaults that act: the phone itself opens the address.
    /// </summary>
    public virtual void ShowWebPage(string url) => Phone.Current.Open(url);
    public virtual void ShowShare(string title, string message, Action<bool>? callback) { }
    public virtual void ShowShare(string title, string message, Bitmap texture, Action<bool>? callback) { }
    /// <summary>
    /// Neither of the two documented answers: the permission isn't granted, and the player can't be
    /// asked for it.
    /// </summary>
    public virtual int HasPermission(string permission) => 0;
    public virtual void GrantPermission(string permission, Action<int>? callback) { }
    public virtual float GetScreenDPI() => Phone.Current.ScreenDpi;
    public virtual void SetPreferredMinViewSize(float width, float height) { }
    public virtual void ShowAlert(string title, string message, string positiveButton, string negativeButton, Action<bool>? callback) { }
    public virtual float GetUsedMemoryByMegabytes() => 0;
    public virtual string GetWebViewVersion() => "Unknown";
}

/// <summary>
/// Overrides nothing, so it gives the default answer to everything.
/// </summary>
public sealed class DummyExt : NativeInterfaceBase;
