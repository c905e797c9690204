/*
 * Find offers Begin only while a gamepad is connected. Begin starts the motors and sets the time
 * left, which Update must be called regularly to count down before it stops them.
 */
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Input;

namespace Glintmoor.Window;

/// <summary>Lets the first gamepad shake for a moment.</summary>
sealed class Rumble
{
    const float Strength = .6f;
    double left;

    public Action<double>? Find() => GamePad.GetState(PlayerIndex.One).IsConnected ? Begin : null;

    void Begin(double seconds)
    {
        left = seconds;
        GamePad.SetVibration(PlayerIndex.One, Strength, Strength);
    }

    public void Update(double passed)
    {
        if (left <= 0) return;
        left -= passed;
        if (left <= 0) GamePad.SetVibration(PlayerIndex.One, 0, 0);
    }
}
