namespace Glintmoor.Engine;

/// <summary>A seeded source of chance (xoshiro256**). The same seed gives the same numbers on every machine.</summary>
public sealed class RandomSource
{
    ulong a, b, c, d;

    public RandomSource(ulong seed) => Seed(seed);

    public void Seed(ulong seed)
    {
        a = Mix(ref seed);
        b = Mix(ref seed);
        c = Mix(ref seed);
        d = Mix(ref seed);
    }

    static ulong Mix(ref ulong x)
    {
        var z = x += 0x9E3779B97F4A7C15;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        return z ^ (z >> 31);
    }

    public ulong NextBits()
    {
        var result = ulong.RotateLeft(b * 5, 7) * 9;
        var t = b << 17;
        c ^= a;
        d ^= b;
        b ^= c;
        a ^= d;
        c ^= t;
        d = ulong.RotateLeft(d, 45);
        return result;
    }

    /// <summary>At least min, less than max; min when the range is empty.</summary>
    public int Range(int min, int max) =>
        max <= min ? min : min + (int)Math.BigMul(NextBits(), (ulong)((long)max - min), out _);

    /// <summary>At least min, at most max.</summary>
    public float Range(float min, float max) => min + (max - min) * Value;

    /// <summary>At least 0, less than 1.</summary>
    public float Value => (NextBits() >> 40) * (1f / (1 << 24));

    public T Pick<T>(IReadOnlyList<T> items) => items[Range(0, items.Count)];
}
