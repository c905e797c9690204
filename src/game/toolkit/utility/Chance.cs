using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using Glintmoor.Engine;
using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Toolkit.Utility;

/// Chance that gathers around a middle.
public static class GaussianRandom
{
    const int RandomTryCount = 500;

    public static double NextNormal()
    {
        double u1 = World.Current.Effects.Value, u2 = World.Current.Effects.Value;
        return Math.Sqrt(-2 * Math.Log(1 - u1)) * Math.Sin(2 * Math.PI * (1 - u2));
    }

    public static double Next(double mean, double stdDeviation) => NextNormal() * stdDeviation + mean;

    /// The middle itself if nothing else falls between the limits.
    public static double NextClamped(double mean, double stdDeviation, double min, double max)
    {
        for (var i = 0; i < RandomTryCount; i++)
            if (Next(mean, stdDeviation) is var value && value > min && value < max) return value;
        return mean;
    }
}

/// Puts each device into one of several groups, always the same.
public static class UserUniqueIndex
{
    public static int GetUniqueIndex(int max) =>
        (int)(Math.Abs((long)BinaryPrimitives.ReadInt32LittleEndian(MD5.HashData(Encoding.ASCII.GetBytes(Profile.VID)))) % max);
}
