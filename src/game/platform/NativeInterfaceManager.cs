/*
 * Holds the callbacks of one request, which are set when the object is created and can't be
 * exchanged afterwards. The method for the device's answer calls the matching callback, and an
 * answer without a callback is dropped.
 */
namespace Glintmoor.Game.Platform;

/// <summary>Passes the device's answer to one request on to that request's callbacks.</summary>
public sealed class NativeInterfaceManager
{
    public Action<string>? onAlertButtonClicked { get; init; }
    public Action? onAlertButtonCanceled { get; init; }
    public Action<bool>? onShareClosed { get; init; }
    public Action<int>? onPermissionGranted { get; init; }

    public void alertButtonClicked(string positiveButton)
    {
        Debugger.Assert(
            !string.IsNullOrEmpty(positiveButton),
            "NativeInterfaceManager.alertButtongClicked positiveButton instance is null or empty");
        onAlertButtonClicked?.Invoke(positiveButton);
    }

    public void alertButtonCanceled() => onAlertButtonCanceled?.Invoke();
    /// <summary>
    /// The flag isn't inverted on its way: listeners get true when sharing was cancelled, not when
    /// it succeeded.
    /// </summary>
    public void showShareClosed(bool isCanceled) => onShareClosed?.Invoke(isCanceled);
    public void OnPermissionGranted(int granted) => onPermissionGranted?.Invoke(granted);
}
