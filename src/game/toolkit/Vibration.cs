using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Lets the device shake in the player's hands.</summary>
public abstract class Vibration
{
    public enum IOSVibrationType { NONE = -1, LIGHT, MIDIUM, HEAVY }

    public static Vibration Instance => World.Current.Get<VibrationAndroid>();

    public abstract bool IsHapticSupported { get; }
    public abstract void Vibrate(long androidMillisecs, IOSVibrationType iosVibrationType);
}

/// <summary>Vibrates for the given milliseconds, whatever the iOS type says. On a desktop the gamepad does it, if there is one.</summary>
public sealed class VibrationAndroid : Vibration
{
    public override bool IsHapticSupported => Phone.Current.CanVibrate;
    public override void Vibrate(long androidMillisecs, IOSVibrationType iosVibrationType) =>
        Phone.Current.Vibrate(androidMillisecs / 1000.0);
}
