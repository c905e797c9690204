/*
 * Decides whether two boards say the same, and counts what a player must reach. `HasChanged` uses
 * the comparison to find unsaved changes, and `ShowState` shows the count of goals. The methods
 * keep no state and change nothing in what they're given.
 */
using System.Reflection;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The part that compares levels and counts their goals.</summary>
public sealed partial class LevelEditorPage
{
    /// <summary>
    /// Found by reflection, so a public field added to the board is compared without a change here.
    /// </summary>
    static readonly FieldInfo[] boardFields =
    [
        .. typeof(Level.GameData)
            .GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Where(static f => f.Name != nameof(Level.GameData.key)),
    ];

    /// <summary>Whether all fields but the key are the same. A missing list equals an empty one, except for the rules of what falls in.</summary>
    public static bool CompareLevelGameData(Level.GameData a, Level.GameData b) =>
        Array.TrueForAll(boardFields, field => AreSame(field.GetValue(a), field.GetValue(b)));

    /// <summary>
    /// The order of the cases matters: lists of rules are arrays too, and must be caught before the
    /// general case, which treats null as empty. Floats may differ by a millionth: 100 equals
    /// 100.00005. The tiny lower bound makes 0 equal 0, since the comparison is strict.
    /// </summary>
    static bool AreSame(object? a, object? b) => (a, b) switch
    {
        (ImpressionInfo?[] x, ImpressionInfo?[] y) => x.Length == y.Length && x.Zip(y).All(static p => AreSameRule(p.First, p.Second)),
        (ImpressionInfo?[], null) or (null, ImpressionInfo?[]) => false,
        (Array or null, Array or null) => Items(a).SequenceEqual(Items(b)),
        (float x, float y) => Math.Abs(x - y) < Math.Max(.000001f * Math.Max(Math.Abs(x), Math.Abs(y)), 8 * float.Epsilon),
        _ => Equals(a, b),
    };

    static IEnumerable<object?> Items(object? list) => list is Array array ? array.Cast<object?>() : [];

    static bool AreSameRule(ImpressionInfo? a, ImpressionInfo? b)
    {
        // A missing rule equals only another missing one.
        if (a == null || b == null) return a == b;
        return (a.enable, a.interval, a.minCount, a.maxCount, a.spawnCount, a.spawnType)
            == (b.enable, b.interval, b.minCount, b.maxCount, b.spawnCount, b.spawnType);
    }

    public static int GetMissionCount(Level lv)
    {
        // Each of these goals counts once, however much it demands. Blockers and normal blocks
        // count once per kind: two flags here and a `numToGet` of 10, 0, 5 for normal blocks make
        // four.
        bool[] single =
        [
            lv.isClearUnderLayerGame, lv.isClearCageGame, lv.isClearIceBrickGame, lv.isClearMetalBrickGame,
            lv.isClearFixedMultiBlocker, lv.isClearColorMatchBlocker, lv.isClearMoveBombGame, lv.isClearRandomChangerGame,
            lv.isCollectSinkerGame, lv.isClearClimberGame, lv.isClearSpiderWebGame, lv.isClearMagicScrollGame, lv.isClearIncreaserGame,
        ];
        return single.Count(static goal => goal)
            + GetBlockerGameMissionCount(lv)
            + (lv.isClearNormalBlockGame ? GetNormalBlockGameMissionCount(lv) : 0);
    }

    public static int GetBlockerGameMissionCount(Level lv) => lv.isClearBlockerGame ? lv.blockers?.Count(static n => n > 0) ?? 0 : 0;
    /// <summary>
    /// Unlike the method for blockers, this doesn't look at the goal's flag. `GetMissionCount` does
    /// that first.
    /// </summary>
    public static int GetNormalBlockGameMissionCount(Level lv) => lv.numToGet?.Count(static n => n > 0) ?? 0;
    public static bool HasCandyTree(Level lv) => EditWinningConditions.HasPanel(lv, PanelIds.Tree);
    /// <summary>
    /// Looks at the first 81 pieces at most. A missing list gives false.
    /// </summary>
    public static bool HasMysteryBlock(Level lv) => lv.pieces?.Take(MaxCellCount).Contains(PieceIds.Potion) == true;
}
