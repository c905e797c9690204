/*
 * Gives endless levels by walking a saved sequence of level positions. Init loads the tables,
 * GeneratePatterns builds and saves a sequence from them, and CurrentLevel picks the entry that
 * LevelIndex points to. Moving LevelIndex into another pass of PatternLength levels makes a new
 * sequence. Init has to come before any generating, since empty tables would give an empty
 * sequence.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

/// <summary>Levels for a player who has cleared them all: again and again, in an order that follows a pattern of difficulties.</summary>
public sealed class MasterData
{
    const string LevelKey = "MasterLevel", GeneratedPatternsKey = "MasterGeneratedPatterns";
    const string DeletedCacheKey = "DeletedCachedMasterDataOnce";

    List<int> difficultyPatterns = [];
    IReadOnlyList<LevelDifficultyIndex> levelDifficultyIndices = [];
    /// <summary>
    /// Copy of the saved sequence, so that CurrentLevel needn't read the settings each time.
    /// </summary>
    List<int>? cachedGeneratedPatterns;

    public int PatternMultiplier => 10;
    public int PatternLength => difficultyPatterns.Count * PatternMultiplier;

    public static bool IsMaster => DataManager.PlayedMaxLevel >= DataManager.PlayableMaxLevel;
    /// <summary>
    /// With 5 difficulties a pass has 50 levels, so index 49 is in pass 0 and 50 in pass 1. The 1
    /// prevents division by zero.
    /// </summary>
    public static int PatternIndex => LevelIndex / Math.Max(1, Own.PatternLength);
    static MasterData Own => DataManager.Master;

    /// <summary>How many levels the player has cleared in this order.</summary>
    public static int LevelIndex
    {
        get => DataManager.Config.Get(LevelKey, 0);
        set
        {
            // Taken before the new value is stored, or the comparison below would never differ.
            var pass = PatternIndex;
            DataManager.Config.Set(LevelKey, value);
            // Only the key's presence matters, not its value.
            if (!Preferences.HasKey(DeletedCacheKey))
            {
                Own.GeneratePatterns(0);
                Preferences.SetInt(DeletedCacheKey, 0);
            }
            if (PatternIndex != pass) Own.GeneratePatterns(0);
        }
    }

    /// <summary>The saved order of the levels, or null.</summary>
    public static IReadOnlyList<int>? GeneratedPatterns
    {
        get => DataManager.Config.HasKey(GeneratedPatternsKey) ? DataManager.Config.Get<List<int>>(GeneratedPatternsKey, []) : null;
        set => DataManager.Config.Set(GeneratedPatternsKey, value!.ToList());
    }

    public static Level CurrentLevel
    {
        get
        {
            if (!DataManager.Config.HasKey(GeneratedPatternsKey)) Own.GeneratePatterns(0);
            var sequence = Own.cachedGeneratedPatterns ??= [.. GeneratedPatterns!];
            var levels = DataManager.BaseTheme.levels;
            // Wraps around when the sequence is shorter than a pass, as it is when difficulties
            // were skipped.
            var place = sequence.Count == 0 ? LevelIndex : sequence[LevelIndex % sequence.Count];
            return levels[place % levels.Length];
        }
    }

    /// <summary>Starts a new order of levels. It's the same for all players of a league.</summary>
    public static void Reset(int leagueInfoStartTimestamp)
    {
        // Must come first: the setter may generate an unseeded order, which the next line
        // replaces.
        LevelIndex = 0;
        Own.GeneratePatterns(leagueInfoStartTimestamp);
    }

    public void Init()
    {
        difficultyPatterns = SorvikManager.Instance.GetData<DifficultyPattern>().FirstOrDefault()?.Difficulty ?? [];
        levelDifficultyIndices = SorvikManager.Instance.GetData<LevelDifficultyIndex>();
        Log.Info("MasterData Init Complete");
        if (IsMaster) cachedGeneratedPatterns = GeneratedPatterns?.ToList() ?? GeneratePatterns(0);
    }

    /// <summary>The same seed and tables give the same sequence everywhere; 0 gives another each time.</summary>
    public List<int> GeneratePatterns(int seed)
    {
        var count = DataManager.MaxLevel;
        var levels = levelDifficultyIndices.Where(l => l.LevelIndex >= 0 && l.LevelIndex < count)
            .GroupBy(l => l.DifficultyIndex, l => l.LevelIndex)
            .ToDictionary(g => g.Key, g => new Queue<int>(Shuffled([.. g], seed)));
        var sequence = new List<int>(PatternLength);
        for (var round = 0; round < PatternMultiplier; round++)
            foreach (var difficulty in difficultyPatterns)
            {
                if (!levels.TryGetValue(difficulty, out var waiting))
                {
                    // Reported in the first round only, not ten times.
                    if (round == 0) Log.Error($"No level has the difficulty {difficulty} of the pattern.");
                    continue;
                }
                // The level goes to the back of its queue, so 4 and 7 give 4, 7, 4: none repeats
                // before its whole group has had a turn.
                var next = waiting.Dequeue();
                waiting.Enqueue(next);
                sequence.Add(next);
            }
        GeneratedPatterns = sequence;
        return cachedGeneratedPatterns = sequence;
    }

    static int[] Shuffled(int[] list, int seed)
    {
        var chance = seed == 0 ? World.Current.Effects : new RandomSource((ulong)(uint)seed);
        // Swaps a random entry of the first k into place k - 1, which then stays fixed.
        for (var k = list.Length; k > 1; k--)
        {
            var j = chance.Range(0, k);
            (list[k - 1], list[j]) = (list[j], list[k - 1]);
        }
        return list;
    }
}
