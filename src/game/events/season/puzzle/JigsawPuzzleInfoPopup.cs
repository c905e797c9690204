// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.

namespace Glintmoor.Game.Events.Season.Puzzle;

/// <summary>How the event works.</summary>
public sealed class JigsawPuzzleInfoPopup() : RulesPopup<JigsawPuzzleInfoPopup>("How to play",
    ("star-on", "Win a level", "Each one brings\na piece of the picture."),
    ("puzzle-piece", "Find what's hidden", "Behind some pieces there's a gift for you."),
    ("img_GoldChest_small", "Finish the picture", "A chest opens, and the next picture begins."));
