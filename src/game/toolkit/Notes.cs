namespace Glintmoor.Game.Toolkit;

/// Effects that come several times in a row climb the ladder on which all sounds of the game are tuned.
public static class Notes
{
    const int Highest = 5;

    static readonly int[] semitones = [0, 2, 4, 7, 9];

    /// The pitch so many steps above a sound's own one; an octave at most.
    public static float Up(int steps)
    {
        steps = Math.Clamp(steps, -Highest, Highest);
        var octave = steps < 0 ? -1 : steps / Highest;
        return MathF.Pow(2, octave + semitones[(steps + Highest) % Highest] / 12f);
    }

    /// The n-th of so many notes, the last of which is always the highest.
    public static float Rising(int n, int count) =>
        Up(count <= 2 * Highest + 1 ? Highest - (count - 1 - n) : 2 * Highest * n / (count - 1) - Highest);
}
