namespace Glintmoor.Game.Toolkit;

/// <summary>Pitches for sounds that repeat: each step goes to the next note of the five-note scale to which all sounds are tuned.</summary>
public static class Notes
{
    const int Highest = 5;

    static readonly int[] semitones = [0, 2, 4, 7, 9];

    /// <summary>The pitch `steps` notes above a sound's own one, or below it if negative; an octave at most.</summary>
    public static float Up(int steps)
    {
        steps = Math.Clamp(steps, -Highest, Highest);
        var octave = steps < 0 ? -1 : steps / Highest;
        return MathF.Pow(2, octave + semitones[(steps + Highest) % Highest] / 12f);
    }

    /// <summary>The pitch of note `n` of `count`, counted from 0. The last one is always the highest.</summary>
    public static float Rising(int n, int count) =>
        Up(count <= 2 * Highest + 1 ? Highest - (count - 1 - n) : 2 * Highest * n / (count - 1) - Highest);
}
