using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

/// One thing that a level asks for: the key by which the board calls it, its picture, how the statistics call it,
/// how many there are, and how many are still missing on the running board.
public sealed record LevelGoal(string Key, string Sprite, string LogName, int Target, Func<int> Remain)
{
    public int Reached => Math.Clamp(Target - Remain(), 0, Target);
    public bool IsMet => Remain() < 1;
}

/// The goals of a level in the order in which every screen shows them.
public static class LevelGoals
{
    const int MysteryPiece = 20;
    static GameManager GM => GorvUtils.GM;

    public static List<LevelGoal> Of(Level level)
    {
        List<LevelGoal> goals = [];
        One(level.isClearUnderLayerGame, "ICE", "tile01", "Glass",
            () => level.backlayersCount, static () => GM.ShadedCount);
        Each(level.isClearBlockerGame, level.blockers, i => new(
            $"BLOCKER_{(BLOCKER_TYPE)i}", MissionHelper.GetBlockerSpriteName(i), "Compass",
            level.blockers![i], () => level.blockers[i] - GM.BlockerCounts[i]));
        One(level.isClearCageGame, "CAGE", "cage", "Chain",
            () => level.CageCount, static () => CagePanel.TotalCount);
        One(level.isClearIceBrickGame, "ICEBRICK", "ice02", "Icebrick",
            () => level.IceBrickCount, static () => IceBrickBasePiece.TotalCount);
        One(level.isClearMetalBrickGame, "METALBRICK", "metalbrick", "Metalbrick",
            () => level.MetalBrickCount, static () => MetalBrickPanel.TotalCount);
        One(level.isClearFixedMultiBlocker, "SNOW", "magicbook01", "Magicbook",
            () => level.fixedMultiBlockerTargetCount, () => level.fixedMultiBlockerTargetCount - GM.SnowCount);
        One(level.isClearColorMatchBlocker, "ICING", "magicbook_m", "Colorbook",
            () => level.ColorMatchblockerCount, static () => ColorIcingPanel.TotalCount);
        One(level.isClearMoveBombGame, "TIMEBOMB", "timebomb_m", "Timebomb",
            () => level.MoveBombCount, static () => TimeBomb.TotalCount);
        One(level.isClearRandomChangerGame, "MYSTERY", "potion_m", "Mystery",
            () => level.pieces?.Count(p => p == MysteryPiece) ?? 0, static () => Mystery.TotalCount);
        Each(level.isClearNormalBlockGame, level.numToGet, i => new(
            $"JEWEL_{i}", MissionHelper.GetJewelSpriteName(i), ((COLOR_TYPE)i).ToString(),
            level.numToGet![i], () => level.numToGet[i] - GM.JewelMatchCounts[i]));
        Each(level.isCollectSinkerGame, level.sinkers, i => new(
            $"INGREDIENT_{(TREASURE_TYPE)i}", MissionHelper.GetTreasureSpriteName(i), "Sinker",
            level.sinkers![i], () => level.sinkers[i] - GM.TreasureCounts[i]));
        One(level.isClearClimberGame, "PENGUIN", "butterfly_m", "Butterfly",
            () => level.climberTargetCount, () => level.climberTargetCount - GM.PenguinMatchCount);
        One(level.isClearSpiderWebGame, "SPIDER_WEB", "curtain01", "Curtain",
            () => level.SpiderWebCount, () => level.SpiderWebCount - GM.SpiderWebCount);
        One(level.isClearMagicScrollGame, "MAGIC_SCROLL", "magicscroll_m", "Magicscroll",
            () => MagicScrollPanel.CountIn(level.magicScrollInfos), static () => MagicScrollPanel.RemainCount);
        One(level.isClearIncreaserGame, "BUBBLE", "growthSmoke", "Smoke",
            () => level.IncreaserCount, static () => SnowmanPanel.TotalCount);
        return goals;

        void One(bool has, string key, string sprite, string logName, Func<int> target, Func<int> remain)
        {
            if (has) goals.Add(new(key, sprite, logName, target(), remain));
        }

        void Each(bool has, int[]? targets, Func<int, LevelGoal> make)
        {
            for (var i = 0; has && i < targets?.Length; i++)
                if (targets[i] > 0) goals.Add(make(i));
        }
    }
}

/// Pictures of goals by number.
public static class MissionHelper
{
    static readonly string[] blockers = ["compass01", "ice02", "magicpot", "Quartz", "helm"];
    static readonly string[] treasures = ["sinker_key", "MagicGem"];
    static readonly string[] jewels = ["block_r", "block_y", "block_g", "block_b", "block_p", "block_o"];
    static readonly string[] colors = ["r", "y", "g", "b", "p", "o"];

    public static string GetBlockerSpriteName(int type) =>
        Of(blockers, type, $"GetBlockerSpriteName : BLOCKER_TYPE is {(BLOCKER_TYPE)type}");
    public static string GetTreasureSpriteName(int type) =>
        Of(treasures, type, $"GetTreasureSpriteName : TREASURE_TYPE is {(TREASURE_TYPE)type}");
    public static string GetJewelSpriteName(int index) => Of(jewels, index, $"GetJewelSpriteName : index is {index}");
    public static string GetStringColor(int colorIndex) => Of(colors, colorIndex, $"GetStringColor : colorIndex is {colorIndex}");

    static string Of(string[] names, int index, string problem)
    {
        if (index >= 0 && index < names.Length) return names[index];
        Debugger.Assert(false, "MissionHelper." + problem);
        return "";
    }
}
