/*
 * Turns what a level asks for into one list of goals and finds the pictures for them.
 * `LevelGoals.Of` goes through the level's flags in a fixed order and adds a `LevelGoal` for each
 * kind that's wanted, by way of the local functions `All`, `Some` and `Each`. The target is taken
 * once, but `Remain` is a function that reads the counters of the running game at each call, so a
 * goal that was made earlier stays current. `MissionHelper` turns numbers into picture names.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

/// <summary>
/// One thing that a level asks for: the key by which the board calls it, the levels' word for it, its picture, how the statistics call it,
/// how many there are, and how many are still missing on the running board.
/// </summary>
public sealed record LevelGoal(string Key, string Word, string Sprite, string LogName, int Target, Func<int> Remain)
{
    /// <summary>Whether a cell holds something that counts for the goal. Jewels, gems and the books of a shelf can come from any cell.</summary>
    public Func<Board, bool> IsOn { get; init; } = static _ => true;

    /// <summary>The kind of piece that a blocker's goal counts. Null for all other goals.</summary>
    public PieceKind? Piece { get; init; }

    /// <summary>
    /// Clamped because `Remain` can leave the range: with a target of 10, 12 missing gives 0, and
    /// -2 missing gives 10.
    /// </summary>
    public int Reached => Math.Clamp(Target - Remain(), 0, Target);
    /// <summary>
    /// Asks for less than 1, not for 0, because the remainder is negative once more than the target
    /// has been collected.
    /// </summary>
    public bool IsMet => Remain() < 1;
}

/// <summary>The goals of a level in the order in which every screen shows them.</summary>
public static class LevelGoals
{
    static GameManager GM => GorvUtils.GM;

    /// <summary>
    /// The order of the calls below is the order of the goals on the screens. A level with none of
    /// the flags gives an empty list.
    /// </summary>
    public static List<LevelGoal> Of(Level level)
    {
        List<LevelGoal> goals = [];
        All(level.isClearUnderLayerGame, "ICE", "stones", "tile01", "Glass",
            static cell => cell.HasStone, () => level.backlayersCount, static () => GM.ShadedCount);
        Each(level.isClearBlockerGame, level.blockers, i => Blocker((BLOCKER_TYPE)i, level.blockers![i]));
        All(level.isClearCageGame, "CAGE", "cages", "cage", "Chain",
            static cell => cell.PND is CagePanel, () => level.CageCount, static () => CagePanel.TotalCount);
        All(level.isClearIceBrickGame, "ICEBRICK", "ice", "ice02", "Icebrick",
            static cell => cell.PD is IceBrickBasePiece, () => level.IceBrickCount, static () => IceBrickBasePiece.TotalCount);
        All(level.isClearMetalBrickGame, "METALBRICK", "metal", "metalbrick", "Metalbrick",
            static cell => cell.PND is MetalBrickPanel, () => level.MetalBrickCount, static () => MetalBrickPanel.TotalCount);
        Some(level.isClearFixedMultiBlocker, "SNOW", "books", "magicbook01", "Magicbook",
            level.fixedMultiBlockerTargetCount, () => GM.SnowCount);
        All(level.isClearColorMatchBlocker, "ICING", "coloredbooks", "magicbook_m", "Colorbook",
            static cell => cell.PND is ColorIcingPanel, () => level.ColorMatchblockerCount, static () => ColorIcingPanel.TotalCount);
        All(level.isClearMoveBombGame, "TIMEBOMB", "bombs", "timebomb_m", "Timebomb",
            static cell => cell.PD is TimeBombPiece, () => level.MoveBombCount, static () => TimeBomb.TotalCount);
        All(level.isClearRandomChangerGame, "MYSTERY", "flasks", "potion_m", "Mystery",
            static cell => cell.PD is MysteryPiece, () => level.RandomChangerCount, static () => Mystery.TotalCount);
        // `i` stands for the same jewel in `numToGet`, `Letters`, the pictures, `COLOR_TYPE` and
        // `JewelMatchCounts`, so they must all keep one order.
        Each(level.isClearNormalBlockGame, level.numToGet, i => new(
            $"JEWEL_{i}", $"jewels {BoardViews.Letters[i]}", MissionHelper.GetJewelSpriteName(i), ((COLOR_TYPE)i).ToString(),
            level.numToGet![i], () => level.numToGet[i] - GM.JewelMatchCounts[i]));
        Each(level.isCollectSinkerGame, level.sinkers, i => Treasure((TREASURE_TYPE)i, level.sinkers![i]));
        Some(level.isClearClimberGame, "PENGUIN", "butterflies", "butterfly_m", "Butterfly",
            level.climberTargetCount, () => GM.PenguinMatchCount, static cell => cell.PD is PenguinPiece);
        // The game's counter is subtracted from the level's number here, while the other goals
        // made by `All` read what's left directly.
        All(level.isClearSpiderWebGame, "SPIDER_WEB", "curtains", "curtain01", "Curtain",
            static cell => cell.PND is SpiderWebPanel, () => level.SpiderWebCount, () => level.SpiderWebCount - GM.SpiderWebCount);
        All(level.isClearMagicScrollGame, "MAGIC_SCROLL", "scrolls", "magicscroll_m", "Magicscroll",
            static cell => cell.PND is MagicScrollPanel,
            () => MagicScrollPanel.CountIn(level.magicScrollInfos), static () => MagicScrollPanel.RemainCount);
        All(level.isClearIncreaserGame, "BUBBLE", "smoke", "growthSmoke", "Smoke",
            static cell => cell.PND is SnowmanPanel || cell.PD is ChocolateCaramelPiece,
            () => level.IncreaserCount, static () => SnowmanPanel.TotalCount);
        return goals;

        // A goal for everything of its kind that the level holds.
        void All(
            bool has, string key, string word, string sprite, string logName,
            Func<Board, bool> isOn, Func<int> target, Func<int> remain)
        {
            // `target` is a function so that the level is searched just for goals that it has.
            // `remain` isn't called here but kept in the goal.
            if (has) goals.Add(new(key, word, sprite, logName, target(), remain) { IsOn = isOn });
        }

        // For goals with a number set in the level, where the game counts what's reached: 30
        // wanted and 12 reached leave 18.
        void Some(
            bool has, string key, string word, string sprite, string logName,
            int target, Func<int> reached, Func<Board, bool>? isOn = null)
        {
            if (has) goals.Add(new(key, word, sprite, logName, target, () => target - reached()) { IsOn = isOn ?? (static _ => true) });
        }

        void Each(bool has, int[]? targets, Func<int, LevelGoal> make)
        {
            // With null `targets` the comparison is false, and the loop ends at once. Entries of 0
            // make no goal, but the others keep their index: [0, 12, 0, 5] gives goals for 1 and
            // 3.
            for (var i = 0; has && i < targets?.Length; i++)
                if (targets[i] > 0) goals.Add(make(i));
        }
    }

    static LevelGoal Blocker(BLOCKER_TYPE type, int target)
    {
        // May be null. The goal then has an empty word and no `Piece`, but still its key, picture
        // and counter.
        var kind = Kinds.For(type);
        return new($"BLOCKER_{type}", kind?.New?.Name ?? "", MissionHelper.GetBlockerSpriteName((int)type), "Compass",
            target, () => target - GM.BlockerCounts[(int)type])
        {
            Piece = kind, IsOn = cell => cell.PD is BlockerPiece piece && piece.Type == type,
        };
    }

    static LevelGoal Treasure(TREASURE_TYPE type, int target)
    {
        // A key is a piece that lies in a cell, so `IsOn` looks for it there. For gems it's true
        // on each cell.
        var isKey = type == TREASURE_TYPE.ICE_POP;
        return new($"INGREDIENT_{type}", isKey ? "keys" : "gems", MissionHelper.GetTreasureSpriteName((int)type), "Sinker",
            target, () => target - GM.TreasureCounts[(int)type])
        {
            IsOn = cell => !isKey || cell.PD is IcePopPiece,
        };
    }
}

/// <summary>Pictures of goals by number.</summary>
public static class MissionHelper
{
    // Pictures by `BLOCKER_TYPE`. Ice has a goal of its own, but old levels may ask for it as a blocker.
    static readonly string[] blockers =
        [.. Enum.GetValues<BLOCKER_TYPE>()[..^1].Select(static type => Kinds.For(type) is { } kind ? kind.GoalPicture ?? kind.Pictures[0] : "ice02")];
    /// <summary>
    /// The index is the `TREASURE_TYPE`, so a new type needs its picture at the matching place.
    /// </summary>
    static readonly string[] treasures = ["sinker_key", "MagicGem"];
    static readonly string[] jewels = ["block_r", "block_y", "block_g", "block_b", "block_p", "block_o"];
    /// <summary>
    /// In the same order as `jewels`: index 2 is "block_g" there and "g" here.
    /// </summary>
    static readonly string[] colors = ["r", "y", "g", "b", "p", "o"];

    /// <summary>
    /// The list of pictures stops before the last value of `BLOCKER_TYPE`, so that value has none
    /// and ends in the assertion of `Of`.
    /// </summary>
    public static string GetBlockerSpriteName(int type) =>
        Of(blockers, type, $"GetBlockerSpriteName : BLOCKER_TYPE is {(BLOCKER_TYPE)type}");
    public static string GetTreasureSpriteName(int type) =>
        Of(treasures, type, $"GetTreasureSpriteName : TREASURE_TYPE is {(TREASURE_TYPE)type}");
    public static string GetJewelSpriteName(int index) => Of(jewels, index, $"GetJewelSpriteName : index is {index}");
    public static string GetStringColor(int colorIndex) => Of(colors, colorIndex, $"GetStringColor : colorIndex is {colorIndex}");

    static string Of(string[] names, int index, string problem)
    {
        // An index below 0 or past the end is reported with the caller's text, and the name is
        // then empty.
        if (index >= 0 && index < names.Length) return names[index];
        Debugger.Assert(false, "MissionHelper." + problem);
        return "";
    }
}
