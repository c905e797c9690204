/*
 * Decides which colours a level uses and in which order new pieces get them. GetColorIndices turns
 * the level's weights into a shuffled bag, and GetRandomColorIndex then walks through it, starting
 * over at the end. After many fails, GetEasyProbability shifts the weights towards the colours
 * from GetCascadeColors before the bag is filled. The bag has to be filled before the first draw
 * outside bonus time.
 */
namespace Glintmoor.Game.Boards.Engine;

public enum GORV_DIFFICULT { EASY, NORMAL, HARD }

/// <summary>The bag from which new pieces take their colours: every colour as often as its weight says, in shuffled order.</summary>
public sealed partial class GameManager
{
    const int EvenWeight = 20, BonusColors = 6;

    List<int> colorIndices = [];
    int[] regenColors = [];
    int regenColorIndex;

    public IReadOnlyList<int> ColorIndices => colorIndices;
    public int ColorCount => colorIndices.Count;
    public GORV_DIFFICULT Difficult =>
        ColorCount >= 6 ? GORV_DIFFICULT.HARD : ColorCount == 5 ? GORV_DIFFICULT.NORMAL : GORV_DIFFICULT.EASY;

    /// <summary>After many fails in a row, the colours that the goals ask for come a little more often.</summary>
    public bool IsEasyProbabilityStep => CurrentLevel?.StraightFailCount > 12;

    /// <summary>
    /// A missing or empty list gives all six colours the same weight.
    /// </summary>
    int[] Weights => Definition.normalProbability is { Length: > 0 } given ? given : Enumerable.Repeat(EvenWeight, 6).ToArray();

    /// <summary>
    /// Refills the bag, restarts it and returns the colours in it; storing them in `colorIndices`
    /// is left to the caller. Weights of 20, 20, 20, 20, 0, 0 give 80 places and the colours 0 to
    /// 3.
    /// </summary>
    public List<int> GetColorIndices()
    {
        var weights = Weights;
        // The shift can push a rare colour below zero: a rate of 2 less 5 is -3, which becomes 0
        // and drops the colour.
        if (IsEasyProbabilityStep) weights = [.. GetEasyProbability(weights).Select(w => Math.Max(0, w))];
        var colors = Enumerable.Range(0, 6).Where(c => weights.ElementAtOrDefault(c) > 0).ToList();
        regenColorIndex = 0;
        regenColors = new int[colors.Sum(c => weights[c])];
        if (regenColors.Length == 0)
        {
            Debugger.LogError($"Level {CurrentLevel?.GlobalIndex} has no colours.");
            regenColors = [0, 1, 2];
            return [0, 1, 2];
        }
        int cursor = 0, count = 0;
        VoskTool.ExecuteForEachRandomIndex(0, regenColors.Length - 1, place =>
        {
            // The places come in random order while the colours are dealt in blocks, and that
            // shuffles the bag.
            if (count >= weights[colors[cursor]]) (cursor, count) = (cursor + 1, 0);
            regenColors[place] = colors[cursor];
            count++;
            return true;
        });
        return colors;
    }

    /// <summary>The next colour in the bag (`regenColors`) that isn't `except`. In bonus time, any of the six colours.</summary>
    public int GetRandomColorIndex(int except)
    {
        // The limit allows at least one full round of the bag, and ends the search if it holds
        // nothing but `except`.
        for (var tries = 0; tries <= Math.Max(regenColors.Length, 64); tries++)
        {
            int candidate;
            if (State == GORV_GAMESTATE.BONUS) candidate = VoskTool.Rand(0, BonusColors);
            else
            {
                candidate = regenColors[regenColorIndex];
                // A rejected colour is used up too. After the last place the same order repeats
                // without a new shuffle.
                regenColorIndex = (regenColorIndex + 1) % regenColors.Length;
            }
            if (candidate != except) return candidate;
        }
        return except;
    }

    /// <summary>The colour of some matchable piece on the board.</summary>
    public int GetExistColorIndex()
    {
        // Stays 0 if no piece is matchable.
        var color = 0;
        VoskTool.ExecuteForEachRandomIndex(0, boards.Length - 1, i =>
        {
            if (boards[i].PD is not { isMatchable: true }) return true;
            color = boards[i].ColorIndex;
            return false;
        });
        return color;
    }

    /// <summary>
    /// Converts weights to percentages and moves about ten points from the other colours to the
    /// favoured ones. With 20, 20, 20, 20, 0, 0 and a goal for colour 0, colours 0 and 1 are
    /// favoured, and 25 each becomes 30, 30, 20, 20, 0, 0.
    /// </summary>
    public List<int> GetEasyProbability(IReadOnlyList<int> normalProbability)
    {
        const int shift = 10;
        var rates = GetJewelDropRate(normalProbability);
        var favoured = GetCascadeColors(normalProbability);
        var plus = favoured.Count == 0 ? 0 : shift / favoured.Count;
        var others = GetUsedJewelCount(rates) - favoured.Count;
        // With no other colour in use nothing is taken away, which also avoids a division by zero.
        var minus = others >= 1 ? shift / others : 0;
        return rates.Select((rate, color) => (int)MathF.Round(rate) + (rate <= 0 ? 0 : favoured.Contains(color) ? plus : -minus)).ToList();
    }

    /// <summary>
    /// Each weight's share in percent; all zero if the weights add up to zero.
    /// </summary>
    public static float[] GetJewelDropRate(IReadOnlyList<int> probability)
    {
        var sum = probability.Sum();
        return probability.Select(w => sum == 0 ? 0 : w / (float)sum * 100).ToArray();
    }

    public static int GetUsedJewelCount(float[] rates) => rates.Count(r => r > 0);

    /// <summary>The colours that the goals ask for, filled up to two with the most frequent ones.</summary>
    public List<int> GetCascadeColors(IReadOnlyList<int> normalProbability)
    {
        var favoured = new List<int>();
        if (Definition.isClearNormalBlockGame)
            for (var color = 0; color < normalProbability.Count; color++)
                if (Definition.numToGet!.ElementAtOrDefault(color) > 0 && normalProbability[color] > 0) favoured.Add(color);
        // The sort is stable, so among equal weights the lower colour comes first.
        var top = Enumerable.Range(0, normalProbability.Count).OrderByDescending(c => normalProbability[c]).Take(2).ToList();
        if (favoured.Count == 0) return top;
        if (favoured.Count == 1) favoured.Add(top.Find(c => c != favoured[0]));
        return favoured;
    }
}
