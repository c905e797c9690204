/*
 * Works out one, two and three star scores for a level. GetScores takes the worth of the level's
 * goals from GetBaseScore, adds a jewel's score for each allowed move, and raises the upper two by
 * a bonus per move. The worth of each mechanic comes from the MechanicScores table of the current
 * world, which must be there before a call. Nothing is stored between calls, but many steps write
 * their part to the log.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>Proposes the scores for a level's three stars from what there is to clear.</summary>
public static class StarScoreCalculator
{
    const int BonusPoint = 1000;
    const string Jewel = "NORMAL_PIECE";

    static MechanicScores Table => World.Current.Get<MechanicScores>();

    /// <summary>
    /// Both magnifications are applied to the one star score, not to each other, so the caller must
    /// pass a larger third one to keep the scores in order.
    /// </summary>
    public static (int One, int Two, int Three) GetScores(Level.GameData level, float magnification2, float magnification3)
    {
        var one = GetBaseScore(level) + level.allowedMoves * GetMechanicScore(Jewel, false);
        // With 20 allowed moves and a magnification of 0.5 this adds 20 * 1000 * 0.5 = 10000 to
        // the first score.
        int Above(float magnification) => one + (int)MathF.Round(level.allowedMoves * BonusPoint * magnification);
        return (one, Above(magnification2), Above(magnification3));
    }

    /// <summary>The score for the level's goals alone.</summary>
    public static int GetBaseScore(Level.GameData level)
    {
        int Worth(string key) => GetMechanicScore(key, true);
        // A missing array gives 0, and negative entries are left out instead of lowering the sum:
        // 5, -1, 3 gives 8.
        static int Sum(int[]? counts) => counts?.Where(n => n > 0).Sum() ?? 0;
        var score = 0;
        // The goals don't exclude each other: each flag that is set adds its part, and a level
        // without any scores 0.
        if (level.isClearUnderLayerGame) score += GetNormalShadeScore(level, true);
        if (level.isClearIncreaserGame) score += level.IncreaserCount * Worth("GROW_PIECE");
        if (level.isClearBlockerGame) score += Table.All.Where(r => r.IsBlocker).Sum(r => BlockerScore(level, r));
        if (level.isClearCageGame) score += Worth("FIXED_CHANGEABLE_LOCK") * level.CageCount;
        // The scores of all movable match locks are added up first, then multiplied by the bricks:
        // locks of 100 and 200 with 3 bricks give 900.
        if (level.isClearIceBrickGame) score += Table.All.Where(r => r.IsMovableMatchLock).Sum(r => Worth(r.Key)) * level.IceBrickCount;
        if (level.isClearMetalBrickGame) score += Worth("FIXED_SPECIAL_BLOCKER_PIECE") * level.MetalBrickCount;
        if (level.isClearFixedMultiBlocker) score += Worth("FIXED_BLOCKER_PIECE") * level.fixedMultiBlockerTargetCount;
        if (level.isClearColorMatchBlocker) score += Worth("FIXED_COLOR_BLOCKER_PIECE") * level.ColorMatchblockerCount;
        if (level.isClearMoveBombGame) score += Worth("TIME_BOMB_PIECE") * level.MoveBombCount;
        if (level.isClearRandomChangerGame) score += Worth("MYSTERY_PIECE") * level.RandomChangerCount;
        if (level.isClearNormalBlockGame) score += Sum(level.numToGet) * Worth(Jewel);
        if (level.isCollectSinkerGame) score += Sum(level.sinkers) * Worth("TREASURE_PIECE");
        // Takes each special piece in the table once; no count from the level enters here.
        if (level.isCollectBoosterGame) score += Table.All.Where(r => r.IsSpecialPiece).Sum(r => Worth(r.Key));
        if (level.isClearClimberGame) score += Worth("CLIMBER_PIECE") * level.climberTargetCount;
        if (level.isClearMagicScrollGame) score += Worth("ROLL_UP_PIECE") * MagicScrollPanel.CountIn(level.magicScrollInfos);
        if (level.isClearSpiderWebGame) score += Worth("PASS_THROUGH_BLOCKER_PIECE") * level.SpiderWebCount;
        return score;
    }

    public static int GetNormalShadeScore(Level.GameData level, bool showLog)
    {
        var (count, each) = (level.backlayersCount, GetMechanicScore("NORMAL_SHADE", false));
        if (showLog) Log.Info($"Score Details Shade :{count * each} \t(Count: {count}, ScorePerCount: {each})");
        return count * each;
    }

    public static int GetMechanicScore(string key, bool showLog)
    {
        var score = GetMechanicData(key).GetTotalScore();
        if (showLog) Log.Info($"Score Details {key} : {score})");
        return score;
    }

    public static MechanicScoreData GetMechanicData(string key) => Table[key];

    static int BlockerScore(Level.GameData level, MechanicScoreData record)
    {
        // blockerInfos and blockers belong together by position. If the record's first index is
        // found at 2 and blockers holds 4, 0, 3, the score counts three times. A blocker that
        // isn't found, or has no count at its position, adds 0.
        var at = Array.FindIndex(level.blockerInfos ?? [], info => info.spawnType == record.Indexes[0]);
        return at < 0 || at >= (level.blockers?.Length ?? 0) ? 0 : GetMechanicScore(record.Key, true) * level.blockers![at];
    }
}
