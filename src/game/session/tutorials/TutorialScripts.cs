using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Session.Play;
using Phase = Glintmoor.Game.Session.Tutorials.TutorialOverlay.Phase;

namespace Glintmoor.Game.Session.Tutorials;

/// <summary>What is explained in one level.</summary>
public sealed record TutorialScript(int Level, params Phase[] Phases)
{
    /// <summary>The booster that the player gets to know.</summary>
    public GAME_ITEM? Unlocks { get; init; }
}

/// <summary>All explanations. Cells count from the lower left; textY is where the words stand (see Phase).</summary>
public static class TutorialScripts
{
    static readonly TutorialScript[] all =
    [
        new(1,
            new Phase
            {
                blks = At(4, 5, 3, 6, 4, 6, 5, 6), jewels = "aaba", movableBlks = [0, 2], dir = 1, hasSkip = true,
                text = "Hey, try matching the\nsame color of jewels!",
            },
            new Phase { focus = ["Goals"], hasDone = true, text = "Let's solve the mission now!" }),
        new(2, new Phase
        {
            blks = At(2, 7, 3, 7, 4, 7, 4, 6, 5, 7, 4, 8, 8, 7, 8, 6, 8, 5, 8, 4, 7, 5, 6, 5), jewels = "aabaaaccdccc",
            textY = -2.3f, hasSkip = true,
            text = "Let's make various special jewels!",
        }),
        new(3,
            new Phase
            {
                blks = At(2, 8, 3, 8, 4, 7, 4, 8, 5, 8, 6, 8), jewels = "AAABAA",
                movableBlks = [2, 3], pivot = 2, dir = 1, textY = -1.5f, hasSkip = true,
                text = "Shall we make a rainbow?",
            },
            new Phase { blks = At(4, 7, 4, 8), followsRainbow = true, textY = -1.5f, hasSkip = true, text = "Cool! Combine the rainbow!" }),
        new(6, new Phase
        {
            blks = Area((2, 2, 6, 6)), shows = NewIn(6), textY = -2.5f, hasDone = true,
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
            new Phase { blks = At(2, 6), shows = NewIn(6), dir = 5, textY = -2.5f, hasSkip = true, text = "Tap the Board to clear the stone!" })
        {
            Unlocks = GAME_ITEM.CROSS_HAMMER,
        },
        new(9,
            new Phase { focus = ["item_rainbow"], hasSkip = true, text = "Use the Rainbow and clear all jewels of the same color!" },
            new Phase { blks = At(4, 4), jewels = "A", dir = 5, hasSkip = true, text = "Tap here and see what happens!" })
        {
            Unlocks = GAME_ITEM.RAINBOW,
        },
        LookAround(13, "Make matches next to Compasses to collect them!", 8.5f, (2, 1, 6, 2), (1, 3, 7, 4)),
        Look(16, "If Jewels are falling in the Portal,\nthey appear someplace else!", 3),
        Look(21, "The Scroll shrinks if you match around it. Roll it up all the way to collect it!", -2),
        Look(31, "The Compass is covered!\nMake 2 matches next to it and collect them all!", 9),
        Look(41, "Make matches under the Keys, and bring them down to clear this level!", 3.5f),
        Look(51, "The Spinner will rotate at every turn you make!", 2.5f),
        Look(61, "Make a match with the color behind the Cages to break the Cage.", 9),
        Do(81, "Conveyor Belts will move jewels at every turn you make!", -2.5f),
        new(101,
            new Phase { shows = NewIn(101), textY = -2, hasSkip = true, hasNext = true, text = "Blocks will drop through Curtains." },
            new Phase
            {
                blks = At(3, 4, 4, 4, 5, 4, 4, 3), jewels = "abaa", movableBlks = [1, 3], pivot = 3, dir = 1, textY = -1.5f, hasSkip = true,
                text = "Make a match next to the Curtains to collect them!",
            }),
        new(121, new Phase
        {
            blks = At(4, 1, 3, 2, 4, 2, 4, 3), jewels = "aaba", shows = NewIn(121), showsAround = true,
            movableBlks = [1, 2], pivot = 1, dir = 2, textY = 7.6f, hasSkip = true,
            text = "The Butterfly will move upward\nat every turn. Make matches\nbefore it flies away!",
        }),
        Look(141, "To clear the Colored Glint Book, make a match with the same color of jewel next to it!", 8),
        Look(161, "The Glint Tile will change the Jewel's color at every turn!", -2.5f),
        Look(181, "Watch out! If you match the Glint Potion, it will release obstacles to interrupt you.", -2.5f),
        Look(201, "There's a Time Bomb, it will explode when the time is out! Match it before it explodes.", 8.7f,
            (3, 3, 3, 3), (5, 3, 5, 3), (3, 5, 3, 5), (5, 5, 5, 5)),
        LookAround(221, "When a jewel of the same color is placed on top of the Jewel Mold,\nit will turn into a special jewel!", -1.5f,
            (3, 4, 3, 8)),
        Look(241, "Make 8 matches next to\na Glint Tap to explode it.", 9.2f),
        Look(261, "Collect the Smoke by matching next to it to stop it from spreading!", 8.9f, (3, 1, 5, 3), (4, 4, 4, 6)),
        Look(281, "Make matches next to a Bookshelf to collect books.", -1.5f, (3, 3, 4, 4)),
        Look(301, "Make a match near Lamps to break them all. When all the lamps are lit, they disappear!", 9.2f),
        Look(341, "Metal bricks can only be removed using special blocks.", 8, (2, 3, 6, 4)),
        Look(381, "Make a match with the color next to the Ice to break it.", 7),
        Look(421, "When the Smoke Pot is cleared, it will leave behind Smoke that will start spreading out.", 2.5f),
        Look(461, "Jewels on the Switch Funnel will teleport between the other funnels!", 7, (1, 1, 1, 1), (7, 1, 7, 1)),
        Look(501, "Make a match next to it, and the Crystal will turn into a jewel of the same color.", -1.5f),
        Do(601, "Collect 3 in the Jewel Case! These Jewel Cases collect pieces matching their color.", 7),
        Do(701, "Make 4 matches next to\na Glint Tree to make more jewels you need.", -1),
    ];

    public static TutorialScript? Find(int level) => Array.Find(all, s => s.Level == level);

    /// <summary>Whether a tutorial asks for a move with the jewel in a cell. No chosen booster may take its place, or the move wouldn't work.</summary>
    public static bool Needs(int level, Point cell) =>
        Find(level)?.Phases.Any(phase => phase.jewels.Length > 0 && phase.blks!.Contains(cell)) == true;

    /// <summary>The level in which players get to know a booster.</summary>
    public static int LevelOf(GAME_ITEM booster) => Array.Find(all, s => s.Unlocks == booster)?.Level ?? 1;

    // Explains what's new in a level, on the cells of `areas` or, without any, wherever it lies.
    static TutorialScript Look(int level, string text, float textY, params (int, int, int, int)[] areas) =>
        new(level, About(level, text, textY, areas, false, false));

    // Like `Look`, but the areas also have cells without the new thing.
    static TutorialScript LookAround(int level, string text, float textY, params (int, int, int, int)[] areas) =>
        new(level, About(level, text, textY, areas, false, true));

    // Like `Look`, but the player can end the tutorial with a move.
    static TutorialScript Do(int level, string text, float textY) => new(level, About(level, text, textY, [], true, false));

    static Phase About(int level, string text, float textY, (int, int, int, int)[] areas, bool isTouchOnTarget, bool showsAround) => new()
    {
        blks = areas.Length > 0 ? Area(areas) : null, shows = NewIn(level), showsAround = showsAround,
        isTouchOnTarget = isTouchOnTarget, textY = textY, hasDone = true, text = text,
    };

    static Novelty NewIn(int level) => Kinds.Novelties.First(n => n.From == level);

    static Point[] At(params int[] pairs) => [.. pairs.Chunk(2).Select(static p => new Point(p[0], p[1]))];

    // All cells of the given rectangles.
    static Point[] Area(params (int X, int Y, int Right, int Top)[] areas) =>
        [.. from a in areas
            from y in Enumerable.Range(a.Y, a.Top - a.Y + 1)
            from x in Enumerable.Range(a.X, a.Right - a.X + 1)
            select new Point(x, y)];
}
