/*
 * Animates two sorts of shine. `EffectStar` hides its lines on waking; `Act` shows them, resets
 * the shared angle and countdown, and starts a routine that turns and fades them until the
 * countdown ends. `Shining` has no countdown: it runs an endlessly looping tween from enabling to
 * disabling.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Lets thin lines flash up and turn for a moment, like a star.</summary>
public sealed class EffectStar : Component
{
    public const float TARGET_TICK = .1f;
    const float Fade = .02f, LineAngle = 20;
    float angleSpeed, myAngle, tick;

    public required IReadOnlyList<Visual> lines { get; init; }

    protected override void OnWake() => Show(false);

    void Show(bool isShown)
    {
        foreach (var line in lines) line.IsShown = isShown;
    }

    public void Act()
    {
        Show(true);
        (angleSpeed, myAngle, tick) = (100, World.Effects.Range(0f, 180f), TARGET_TICK);
        // Two routines would both count `tick` down and cut the flash short, so an earlier one has
        // to end first.
        StopAllRoutines();
        StartRoutine(Shine());
    }

    IEnumerator<object?> Shine()
    {
        const float second = 1f / Clock.TicksPerSecond;
        for (; tick > 0; tick -= second, myAngle -= angleSpeed * second)
        {
            for (var i = 0; i < lines.Count; i++)
            {
                lines[i].Rotation = myAngle - LineAngle * i;
                // The smaller of time passed and time left sets the alpha: with .01 left it's .01
                // / .02 = .5.
                lines[i].Tint = Color.White.WithAlpha(Math.Clamp(Math.Min(TARGET_TICK - tick + second, tick) / Fade, 0, 1));
            }
            yield return null;
        }
        Show(false);
    }
}

/// <summary>Turns its object slowly for as long as it's active.</summary>
public sealed class Shining : Component
{
    Tween? turn;

    protected override void OnEnable()
    {
        turn?.Kill();
        Object.Rotation = 0;
        turn = Object.RotateTo(-360, 20).SetEase(Ease.Linear).SetLoops(-1);
    }

    protected override void OnDisable()
    {
        turn?.Kill();
        turn = null;
    }
}
