/*
 * Keeps a level's score, combo and goal counts, and tells whether its goals are met and how many
 * stars the score earns. Where a collecting method keeps a count here, it raises it at once, and
 * `Fly` then carries an icon to the goal, whose shown number changes on arrival. So
 * `IsClearedLevel` can be true while icons are still under way. `Reset` must have run first: it
 * sets the `Definition` that holds the targets, and puts the counts back to their start.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Score, combos, and what is collected for the goals. A count never exceeds its target.</summary>
public sealed partial class GameManager
{
    /// <summary>How many pieces of each kind are on the board.</summary>
    public IEnumerable<(string Kind, int Count)> GetRemainingPieceInfomation() =>
        boards.Where(static b => b.PD != null).GroupBy(static b => b.PD!.ClassName).Select(static k => (k.Key, k.Count()));

    /// <summary>Called when something counts for a weekday's goal, with that day and the number.</summary>
    public Action<DayOfWeek, int>? DailyProgress { get; set; }

    public void IncreaseScore(int num, Point pt, int colorIndex)
    {
        if (num > 0) Score += num;
    }

    /// <summary>
    /// `Reset` starts the combo at 1, so only the step from 1 to 2 counts as a new cascade. A run
    /// from 1 to 4 adds one to `cascadeHappenCount` and lifts `maxCascadeCount` to at least 4.
    /// </summary>
    public void IncreaseCombo()
    {
        if (ComboCount == 1) cascadeHappenCount++;
        ComboCount++;
        maxCascadeCount = Math.Max(maxCascadeCount, ComboCount);
        GorvRelay.FireOnIncreaseCombo(ComboCount);
    }

    // ---- Collecting ----

    public void CollectJewel(System.Numerics.Vector2 pos, Sprite? sprite, int colorIndex)
    {
        const int blue = 3;
        // Comes before the goal's checks, so these jewels count for the day even when the level
        // doesn't ask for them or has enough.
        if (colorIndex == blue) DailyProgress?.Invoke(DayOfWeek.Monday, 1);
        // The cast turns a negative index, such as -1 for no colour, into a huge number, so one
        // comparison rejects both ends before the arrays are read.
        if ((uint)colorIndex >= 6 || JewelMatchCounts[colorIndex] >= Definition.numToGet![colorIndex]) return;
        // With a target of 20 and 19 collected, the count becomes 20 and `remain` 0. The next
        // jewel of that colour stops at the check above.
        var remain = Definition.numToGet[colorIndex] - ++JewelMatchCounts[colorIndex];
        Fly(pos, sprite, $"JEWEL_{colorIndex}", () => GorvRelay.FireOnCollectJewel(colorIndex, remain));
    }

    public void CollectSpecialJewel(Board? bd, PieceDefinition pd, SJ_COMBINE_TYPE combineType)
    {
        DayOfWeek? day = combineType switch
        {
            SJ_COMBINE_TYPE.L => DayOfWeek.Tuesday,
            SJ_COMBINE_TYPE.B => DayOfWeek.Thursday,
            SJ_COMBINE_TYPE.R => DayOfWeek.Saturday,
            _ => null,
        };
        if (day is { } known) DailyProgress?.Invoke(known, 1);
        // The three kinds that count for a day aren't announced as combinations, and neither is X,
        // which does nothing here.
        if (combineType is not (SJ_COMBINE_TYPE.L or SJ_COMBINE_TYPE.B or SJ_COMBINE_TYPE.R or SJ_COMBINE_TYPE.X))
            Display?.OnCombination(combineType);
    }

    /// <summary>
    /// Tells listeners twice: at once, when the count changes, and again for the display when the
    /// icon lands. `pt` must lie on a cell, as its position is where the flight starts.
    /// </summary>
    public void CollectBlocker(BlockerPiece pd, int colorIndex, Point pt)
    {
        if (pd.Type is not { } goal || !Definition.isClearBlockerGame) return;
        var type = (int)goal;
        if (type >= Definition.blockers!.Length || BlockerCounts[type] >= Definition.blockers[type]) return;
        var remain = Definition.blockers[type] - ++BlockerCounts[type];
        GorvRelay.FireOnCollectBlocker(goal, remain);
        void Arrived() => GorvRelay.FireOnCollectBlockerForDisplay(goal, remain);
        Fly(this[pt]!.Position, pd.GetSprite(colorIndex), $"BLOCKER_{goal}", Arrived);
    }

    /// <summary>Collects the keys that stand on goal cells. Returns true if there were any: then the board has to refill.</summary>
    public bool CollectTreasure()
    {
        var collected = false;
        foreach (var cell in GoalCells())
        {
            // A key that isn't stable yet stays on its cell and can be taken by a later call.
            if (cell.PD is not TreasurePiece treasure || !cell.IsStable) continue;
            // Only the counting depends on the level's goal. The key leaves the board either way,
            // so the result is true even if nothing was counted.
            if (Definition.isCollectSinkerGame) IncreaseTreasure(cell, treasure);
            cell.RemovePiece(force: false);
            collected = true;
        }
        return collected;
    }

    void IncreaseTreasure(Board bd, TreasurePiece treasure)
    {
        if (!CountTreasure(treasure.Type, out var remain)) return;
        GorvRelay.FireOnCollectTreasure(treasure.Type, remain);
        void Arrived() => GorvRelay.FireOnCollectTreasureForDisplay(treasure.Type, remain);
        Fly(bd.Position, treasure.GetSprite(0), $"INGREDIENT_{treasure.Type}", Arrived);
    }

    public void CollectMagicGem(Board bd)
    {
        if (CountTreasure(TREASURE_TYPE.MAGIC_GEM, out var remain))
            Fly(bd, "MagicGem", "INGREDIENT_MAGIC_GEM", () => GorvRelay.FireOnCollectTreasureForDisplay(TREASURE_TYPE.MAGIC_GEM, remain));
    }

    /// <summary>
    /// Takes one off what is still wanted of a type, for keys and magic gems alike. With a target
    /// of 2 and 1 collected, the count becomes 2 and `remain` 0. When it returns false, nothing was
    /// counted and `remain` is 0 or less, so callers must not show it.
    /// </summary>
    bool CountTreasure(TREASURE_TYPE type, out int remain)
    {
        // A type beyond the end of the level's list has a target of 0, and so is never counted.
        remain = Definition.sinkers!.ElementAtOrDefault((int)type) - TreasureCounts[(int)type];
        if (remain <= 0) return false;
        TreasureCounts[(int)type]++;
        remain--;
        return true;
    }

    public void CollectSnow(System.Numerics.Vector2 pos)
    {
        // A level without this goal has a target of 0, which ends the call here.
        if (SnowCount >= Definition.fixedMultiBlockerTargetCount) return;
        var remain = Definition.fixedMultiBlockerTargetCount - ++SnowCount;
        Fly(pos, SpriteCacheHelper.Get("magicbook01"), "SNOW", () => GorvRelay.onChangeRemainSnow(remain));
    }

    public void CollectSpiderWeb(Board bd)
    {
        if (SpiderWebCount >= Definition.SpiderWebCount) return;
        var remain = Definition.SpiderWebCount - ++SpiderWebCount;
        Fly(bd, "curtain01", "SPIDER_WEB", () => GorvRelay.FireOnChangeRemainSpiderWeb(remain));
    }

    public void CollectMagicScroll(Board bd)
    {
        // Changes no count: it takes this scroll off only in the number to show, so `RemainCount`
        // must still include it.
        var remain = MagicScrollPanel.RemainCount - 1;
        if (remain >= 0) Fly(bd, "magicscroll_m", "MAGIC_SCROLL", () => GorvRelay.FireOnChangeRemainMagicScroll(remain));
    }

    /// <summary>Flies an icon to its goal. `callback` runs when it arrives, and updates the goal's number.</summary>
    public void AnimateGainETC(BoardPanel bp, string type, Action callback) =>
        Fly(bp.Owner, GetSpriteName(type), type.ToUpperInvariant(), callback);
    public void AnimateGainIcing(BoardPanel bp, string type, Action callback) =>
        Fly(bp.Owner, "magicbook_m", type.ToUpperInvariant(), callback);
    /// <summary>
    /// The caller keeps the count. The number passed in is the one shown on landing, even if more
    /// are collected during the flight.
    /// </summary>
    public void AnimateGainPenguin(GamePiece gp, int remainCount) =>
        Fly(gp.Owner, "butterfly_m", "PENGUIN", () => GorvRelay.FireOnChangeRemainPenguinForDisplay(remainCount));

    public void AnimateGainIce(GamePiece gp, int remainCount) =>
        Fly(gp.Owner, "ice02", "ICEBRICK", () => GorvRelay.onChangeRemainIceBrick(remainCount));

    public static string GetSpriteName(string type) => type switch
    {
        "Snow" => "magicbook01",
        "Cage" => "cage",
        "IceBrick" => "ice02",
        "MetalBrick" => "metalbrick",
        "SpiderWeb" => "curtain01",
        "MagicScroll" => "magicscroll_m",
        _ => "",
    };

    void Fly(Board from, string sprite, string goalKey, Action arrived) =>
        Fly(from.Position, SpriteCacheHelper.Get(sprite), goalKey, arrived);

    /// <summary>
    /// `arrived` runs at once if there is no display or no picture to fly, so a caller can't rely
    /// on a delay.
    /// </summary>
    void Fly(System.Numerics.Vector2 from, Sprite? sprite, string goalKey, Action arrived)
    {
        if (Display == null)
        {
            arrived();
            return;
        }
        var icon = Pool.GetItem("GainedMissionItem");
        if (icon is not Picture picture)
        {
            arrived();
            return;
        }
        picture.Sprite = sprite;
        icon.WorldPosition = from;
        icon.Z = -45;
        GorvUtils.autoScale(icon, 1);
        // `Reset` raises `Play`. An icon that lands after a new play has begun is ignored, or it
        // would write an old number over the new goal's.
        var play = Play;
        Display.AnimateGainMissionItem(icon, goalKey, () =>
        {
            if (play == Play) arrived();
        });
    }

    // ---- Whether the goals are met ----

    public bool IsCollectedAllJewel => Reached(Definition.numToGet, JewelMatchCounts);
    public bool IsCollectedAllIngredient => Reached(Definition.sinkers, TreasureCounts);
    public bool IsCollectedAllBlocker => Reached(Definition.blockers, BlockerCounts);

    /// <summary>
    /// Compares only the indices that both arrays have. Without targets the loop doesn't run and
    /// the goal counts as reached.
    /// </summary>
    static bool Reached(int[]? targets, int[] counts)
    {
        for (var i = 0; i < counts.Length && i < targets?.Length; i++)
            if (counts[i] < targets[i]) return false;
        return true;
    }

    /// <summary>Every goal whose flag the level sets is met. A level without any flag is cleared at once.</summary>
    public bool IsClearedLevel()
    {
        var level = Definition;
        // Looks for one flagged goal that is still open. Some goals compare a count with its
        // target, others wait until nothing of their kind remains.
        return !(level.isClearUnderLayerGame && ShadedCount != 0
            || level.isClearBlockerGame && !IsCollectedAllBlocker
            || level.isClearCageGame && CagePanel.TotalCount > 0
            || level.isClearIceBrickGame && IceBrickBasePiece.TotalCount > 0
            || level.isClearMetalBrickGame && MetalBrickPanel.TotalCount > 0
            || level.isClearFixedMultiBlocker && SnowCount < level.fixedMultiBlockerTargetCount
            || level.isClearColorMatchBlocker && ColorIcingPanel.TotalCount > 0
            || level.isClearMoveBombGame && TimeBomb.TotalCount > 0
            || level.isClearRandomChangerGame && Mystery.TotalCount > 0
            || level.isClearNormalBlockGame && !IsCollectedAllJewel
            || level.isCollectSinkerGame && !IsCollectedAllIngredient
            || level.isClearClimberGame && PenguinMatchCount < level.climberTargetCount
            || level.isClearSpiderWebGame && SpiderWebCount < level.SpiderWebCount
            || level.isClearMagicScrollGame && MagicScrollPanel.RemainCount > 0
            || level.isClearIncreaserGame && SnowmanPanel.TotalCount > 0);
    }

    /// <summary>
    /// Counts the thresholds reached from the first on, up to three, and stops at the first one
    /// missed. With 1000, 2000 and 3000, a score of 2500 gives 2. A level without thresholds gives
    /// 0.
    /// </summary>
    public int GetStarGrade()
    {
        if (Definition.scoreToReach is not { } stars) return 0;
        var grade = 0;
        while (grade < Math.Min(3, stars.Length) && score >= stars[grade]) grade++;
        return grade;
    }
}
