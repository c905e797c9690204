using Glintmoor.Game.Session.Play;
using Phase = Glintmoor.Game.Session.Tutorials.TutorialOverlay.Phase;

namespace Glintmoor.Game.Session.Tutorials;

/// What is explained in one level.
public sealed record TutorialScript(int Level, params Phase[] Phases)
{
    /// The booster that the player gets to know.
    public GAME_ITEM? Unlocks { get; init; }
}

/// All explanations. Cells count from the lower left.
public static class TutorialScripts
{
    static readonly TutorialScript[] all =
    [
        new(1,
            new Phase
            {
                blks = At(4, 5, 3, 6, 4, 6, 5, 6), movableBlks = [0, 2], dir = 1, hasSkip = true,
                text = "Hey, try matching the\nsame color of jewels!",
            },
            new Phase { focus = ["Goals"], hasDone = true, text = "Let's solve the mission now!" }),
        new(2, new Phase
        {
            blks = At(2, 7, 3, 7, 4, 7, 4, 6, 5, 7, 4, 8, 8, 7, 8, 6, 8, 5, 8, 4, 7, 5, 6, 5), textY = -2.3f, hasSkip = true,
            text = "Let's make various special jewels!",
        }),
        new(3,
            new Phase
            {
                blks = At(2, 8, 3, 8, 4, 7, 4, 8, 5, 8, 6, 8), movableBlks = [2, 3], pivot = 2, dir = 1, textY = -1.5f, hasSkip = true,
                text = "Shall we make a rainbow?",
            },
            new Phase { blks = At(4, 7, 4, 8), followsRainbow = true, textY = -1.5f, hasSkip = true, text = "Cool! Combine the rainbow!" }),
        new(6, new Phase
        {
            blks = Area((2, 2, 6, 6)), textY = -2.5f, hasDone = true,
            text = "Match the jewelry on top to get\nrid of the stone!",
        }),
        new(7,
            new Phase
            {
                focus = ["item_hammer"], hasSkip = true,
                text = "The Hammer can clear any jewel you want. Hit the Jewel and see what happens.",
            },
            new Phase { blks = At(4, 4), dir = 5, textY = -1.5f, hasSkip = true, text = "Tap the jewel and see what happens." })
        {
            Unlocks = GAME_ITEM.HAMMER,
        },
        new(8,
            new Phase
            {
                focus = ["item_cross_hammer"], hasSkip = true,
                text = "Cross Hammer can clear a row\nand column line on the board.",
            },
            new Phase { blks = At(2, 6), dir = 5, textY = -2.5f, hasSkip = true, text = "Tap the Board to clear the stone!" })
        {
            Unlocks = GAME_ITEM.CROSS_HAMMER,
        },
        new(9,
            new Phase { focus = ["item_rainbow"], hasSkip = true, text = "Use the Rainbow and clear all jewels of the same color!" },
            new Phase { blks = At(4, 4), dir = 5, hasSkip = true, text = "Tap here and see what happens!" })
        {
            Unlocks = GAME_ITEM.RAINBOW,
        },
        Look(13, "Make matches next to Compasses to collect them!", 8.5f, (2, 1, 6, 2), (1, 3, 7, 4)),
        Look(16, "If Jewels are falling in the Portal,\nthey appear someplace else!", 3, (0, 0, 3, 0), (5, 8, 8, 8)),
        Look(21, "The Scroll shrinks if you match around it. Roll it up all the way to collect it!", -2, (3, 0, 3, 6), (5, 0, 5, 6)),
        Look(31, "The Compass is covered!\nMake 2 matches next to it and collect them all!", 9,
            (0, 0, 7, 0), (0, 1, 0, 1), (7, 1, 7, 1), (0, 3, 0, 3), (7, 3, 7, 3), (0, 4, 7, 4), (3, 5, 4, 5)),
        Look(41, "Make matches under the Keys, and bring them down to clear this level!", 3.5f, (2, 8, 2, 8), (6, 8, 6, 8), (1, 2, 7, 2)),
        Look(51, "The Spinner will rotate at every turn you make!", 2.5f, (1, 6, 2, 7), (2, 0, 3, 1), (5, 0, 6, 1), (6, 6, 7, 7)),
        Look(61, "Make a match with the color behind the Cages to break the Cage.", 9, (2, 3, 6, 3), (1, 4, 7, 4)),
        Do(81, "Conveyor Belts will move jewels at every turn you make!", -2.5f, (2, 2, 6, 2), (2, 3, 2, 5), (6, 3, 6, 5), (2, 6, 6, 6)),
        new(101,
            new Phase { blks = Area((1, 5, 7, 6)), textY = -2, hasSkip = true, hasNext = true, text = "Blocks will drop through Curtains." },
            new Phase
            {
                blks = At(3, 4, 4, 4, 5, 4, 4, 3), movableBlks = [1, 3], pivot = 3, dir = 1, textY = -1.5f, hasSkip = true,
                text = "Make a match next to the Curtains to collect them!",
            }),
        new(121, new Phase
        {
            blks = At(4, 1, 3, 2, 4, 2, 4, 3), movableBlks = [1, 2], pivot = 1, dir = 2, textY = 7.6f, hasSkip = true,
            text = "The Butterfly will move upward\nat every turn. Make matches\nbefore it flies away!",
        }),
        Look(141, "To clear the Colored Glint Book, make a match with the same color of jewel next to it!", 8, (2, 0, 6, 0), (1, 4, 7, 4)),
        Look(161, "The Glint Tile will change the Jewel's color at every turn!", -2.5f,
            (3, 2, 4, 2), (3, 3, 6, 3), (2, 4, 6, 4), (2, 5, 5, 5), (4, 6, 5, 6)),
        Look(181, "Watch out! If you match the Glint Potion, it will release obstacles to interrupt you.", -2.5f,
            (4, 1, 4, 1), (6, 3, 6, 3), (2, 4, 2, 4), (4, 6, 4, 6)),
        Look(201, "There's a Time Bomb, it will explode when the time is out! Match it before it explodes.", 8.7f,
            (3, 3, 3, 3), (5, 3, 5, 3), (3, 5, 3, 5), (5, 5, 5, 5)),
        Look(221, "When a jewel of the same color is placed on top of the Jewel Mold,\nit will turn into a special jewel!", -1.5f,
            (3, 4, 3, 8)),
        Look(241, "Make 8 matches next to\na Glint Tap to explode it.", 9.2f, (1, 2, 2, 3), (5, 2, 6, 3)),
        Look(261, "Collect the Smoke by matching next to it to stop it from spreading!", 8.9f, (3, 1, 5, 3), (4, 4, 4, 6)),
        Look(281, "Make matches next to a Bookshelf to collect books.", -1.5f, (3, 3, 4, 4)),
        Look(301, "Make a match near Lamps to break them all. When all the lamps are lit, they disappear!", 9.2f,
            (3, 2, 4, 3), (2, 4, 2, 4), (1, 5, 1, 5), (5, 4, 5, 4), (6, 5, 6, 5)),
        Look(341, "Metal bricks can only be removed using special blocks.", 8, (2, 3, 6, 4)),
        Look(381, "Make a match with the color next to the Ice to break it.", 7, (0, 1, 8, 2)),
        Look(421, "When the Smoke Pot is cleared, it will leave behind Smoke that will start spreading out.", 2.5f,
            (2, 1, 2, 1), (4, 1, 4, 1), (6, 1, 6, 1), (4, 5, 4, 5)),
        Look(461, "Jewels on the Switch Funnel will teleport between the other funnels!", 7, (1, 1, 1, 1), (7, 1, 7, 1)),
        Look(501, "Make a match next to it, and the Crystal will turn into a jewel of the same color.", -1.5f, (1, 5, 3, 7), (6, 5, 8, 7)),
        Do(601, "Collect 3 in the Jewel Case! These Jewel Cases collect pieces matching their color.", 7, (3, 0, 3, 0), (5, 0, 5, 0)),
        Do(701, "Make 4 matches next to\na Glint Tree to make more jewels you need.", -1, (4, 3, 5, 4)),
    ];

    public static TutorialScript? Find(int level) => Array.Find(all, s => s.Level == level);

    /// The level in which players get to know a booster.
    public static int LevelOf(GAME_ITEM booster) => Array.Find(all, s => s.Unlocks == booster)?.Level ?? 1;

    static TutorialScript Look(int level, string text, float textY, params (int, int, int, int)[] areas) =>
        new(level, new Phase { blks = Area(areas), isTouchOnTarget = false, textY = textY, hasDone = true, text = text });

    static TutorialScript Do(int level, string text, float textY, params (int, int, int, int)[] areas) =>
        new(level, new Phase { blks = Area(areas), textY = textY, hasDone = true, text = text });

    static Point[] At(params int[] pairs) => [.. pairs.Chunk(2).Select(static p => new Point(p[0], p[1]))];

    /// All cells from one corner to the other.
    static Point[] Area(params (int X, int Y, int Right, int Top)[] areas) =>
        [.. from a in areas
            from y in Enumerable.Range(a.Y, a.Top - a.Y + 1)
            from x in Enumerable.Range(a.X, a.Right - a.X + 1)
            select new Point(x, y)];
}
