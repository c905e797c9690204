using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>Moves a value back and forth. `Take` sets the value; after `Rests` seconds it goes on from there.</summary>
sealed class Sway(float from, float to, float seconds, Action<float> show) : Component
{
    const double Rests = 2;
    float phase;
    double free;

    protected override void OnUpdate()
    {
        if (World.Clock.Time < free) return;
        phase += MathF.PI / seconds / Clock.TicksPerSecond;
        show(from + (to - from) * (1 - MathF.Cos(phase)) / 2);
    }

    public void Take(float value)
    {
        var part = Math.Clamp((value - from) / (to - from), 0, 1);
        phase = MathF.Acos(1 - 2 * part);
        free = World.Clock.Time + Rests;
        show(from + (to - from) * part);
    }
}
