using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Random numbers for the game's rules. Once `Seed` is set, the same seed gives the same level on every machine.</summary>
public static partial class VoskTool
{
    static State state => World.Current.Get<State>();

    public static int Seed
    {
        get => state.Seed;
        set
        {
            state.Seed = value;
            state.UseSeed = true;
        }
    }

    public static bool UseSeed { get => state.UseSeed; set => state.UseSeed = value; }

    /// <summary>At least min, less than max; max when they're equal.</summary>
    public static int Rand(int min, int max)
    {
        var own = state;
        if (!own.UseSeed) return World.Current.Rules.Range(min, max);
        if (max == min) return max;
        if (max < min) Debugger.Assert(false, "VoskTool.Rand - Min can not be larger than the Max.");
        return min + MS_Rand(ref own.Seed) % (max - min);
    }

    public static int MS_Rand(ref int seed)
    {
        seed = unchecked(seed * 214013 + 2531011);
        return (seed >> 16) & 0x7FFF;
    }

    /// <summary>Visits every index once, in random order, until the action says false.</summary>
    public static void ExecuteForEachRandomIndex(int first, int last, Func<int, bool> action)
    {
        if (last < first || first < 0)
        {
            Debugger.Assert(false, "ExecuteOfEachRandomIndex - Index bigger than zero. Begin index bigger than end index.");
            return;
        }
        var left = Enumerable.Range(first, last - first + 1).ToList();
        while (left.Count > 0)
        {
            var at = World.Current.Rules.Range(0, left.Count);
            var goesOn = action(left[at]);
            left.RemoveAt(at);
            if (!goesOn) return;
        }
    }

    /// <summary>The same device always gets the same number below max.</summary>
    public static int GetUniqueIndex(int max) => max <= 0 ? 0 : System.Text.Encoding.ASCII.GetBytes(Profile.VID).Sum(b => b) % max;

    sealed class State
    {
        public int Seed;
        public bool UseSeed;
    }
}

/// <summary>The generator of `VoskTool.MS_Rand` as an object with a seed of its own.</summary>
public sealed class MSRandom(long seed)
{
    long seed = seed;

    public MSRandom() : this(World.Current.Clock.Now.ToUnixTimeSeconds()) { }

    public long RandomTable()
    {
        seed = unchecked(seed * 214013 + 2531011);
        return (seed >> 16) & 0x7FFF;
    }

    public int Next() => (int)RandomTable();
    public int Next(int max) => max == 0 ? 0 : Next() % max;

    public int Next(int min, int max)
    {
        Debugger.Assert(max >= min, "Pellorin.MSRandom - Min can not be larget than the Max.");
        return min + Next(max - min);
    }
}
