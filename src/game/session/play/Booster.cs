/*
 * Keeps the boosters of a level in one table, with their pictures, texts, prices and unlock tests,
 * and finds an entry by its `GAME_ITEM`.
 */
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

public enum GAME_ITEM { NONE, HAMMER, CROSS_HAMMER, RAINBOW }

/// <summary>A booster that is used in a level: how it's called, seen and sold.</summary>
public sealed record Booster(
    GAME_ITEM Kind, string Id, string BigSprite, string Description,
    string LogName, int[] Prices, Func<GameData.Record, bool> Unlocked)
{
    /// <summary>How many each of the three prices buys.</summary>
    public static readonly int[] Counts = [1, 3, 10];

    /// <summary>
    /// Keeps the order of `GAME_ITEM` without `NONE`, as `Of` relies on it. Prices pair with
    /// `Counts`: three hammers cost 70.
    /// </summary>
    public static readonly Booster[] All =
    [
        new(GAME_ITEM.HAMMER, "hammer", "hammer", "Hammer can break any jewel you want!",
            "Hammer", [25, 70, 200], static g => g.HammerUnlocked),
        new(GAME_ITEM.CROSS_HAMMER, "cross_hammer", "crosshammer", "Cross Hammer can break a row and column you want!",
            "CrossHammer", [60, 160, 460], static g => g.CrossHammerUnlocked),
        new(GAME_ITEM.RAINBOW, "rainbow", "booster_rainbow", "Rainbow can break all same-colored jewels you want!",
            "Rainbow", [65, 180, 520], static g => g.RainbowUnlocked),
    ];

    public string Title => Goods.Of(Id).Title;
    public string Sprite => Goods.Of(Id).Picture;

    /// <summary>
    /// `HAMMER` is 1 and gives entry 0. `NONE` would give index -1 and throw, so callers must rule
    /// it out first.
    /// </summary>
    public static Booster Of(GAME_ITEM kind) => All[(int)kind - 1];
    public bool IsUnlocked => Unlocked(Root.Data!.gameData.record);
}
