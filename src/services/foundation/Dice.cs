using System.Numerics;

namespace Glintmoor.Services.Foundation;

/// <summary>Random numbers that don't depend on the order of calls: the same arguments always give the same number.</summary>
public sealed class Dice(ulong seed)
{
    /// <summary>From 0 up to 1. `number` is mostly a player's or a team's, `what` tells what the chance decides.</summary>
    public double Chance(int number, int what) => (Bits(number, what) >> 11) / (double)(1UL << 53);
    public ulong Bits(int number, int what) => Mix(seed + Mix((ulong)number << 32 | (uint)what));

    public static ulong Mix(ulong x)
    {
        x = (x ^ x >> 30) * 0xbf58476d1ce4e5b9;
        x = (x ^ x >> 27) * 0x94d049bb133111eb;
        return BitOperations.RotateLeft(x ^ x >> 31, 17) + 0x9e3779b97f4a7c15;
    }

    public static ulong Hash(string text) =>
        text.Aggregate(14695981039346656037UL, static (hash, letter) => (hash ^ letter) * 1099511628211);
}
