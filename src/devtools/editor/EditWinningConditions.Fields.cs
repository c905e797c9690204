/*
 * Holds the rules of a level that the editor can change, as plain fields grouped into moves and
 * stars, goals, and what falls in. The initial values are the rules that hold until something else
 * is assigned. Many arrays may be null, so code that reads them has to allow for that.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The rules as fields. They have the same names as in the level's file, so that `Carry` can copy them by name.</summary>
public sealed partial class EditWinningConditions
{
    public string? author;
    /// <summary>
    /// One equal weight for each jewel. The two lists are built separately, so changing one leaves
    /// the other alone.
    /// </summary>
    public List<int>? normalProbability = [.. Enumerable.Repeat(EvenWeight, jewels)];
    public List<int>? easyProbability = [.. Enumerable.Repeat(EvenWeight, jewels)];

    // ---- Moves and stars ----

    public bool isTimerGame, isMaxMovesGame, isAutoScoreGame, scoreRequiredWin = true, scoreEndsGame, isHardLevel, isSuperHardLevel;
    public float TimeGiven = 120, magnification2 = .2f, magnification3 = .35f;
    /// <summary>
    /// The three scores start in rising order: 10,000, then 20,000, then 30,000.
    /// </summary>
    public int allowedMoves = 40, scoreToReach = 10_000, scoreMilestone2 = 20_000, scoreMilestone3 = 30_000;
    public int difficulty = -1, bonusTypeIndex;

    // ---- Goals ----

    public bool isClearUnderLayerGame;
    public bool isClearIncreaserGame;
    public bool isClearBlockerGame;
    public bool isClearCageGame;
    public bool isClearIceBrickGame;
    public bool isClearMetalBrickGame;
    public bool isClearFixedMultiBlocker;
    public bool isClearColorMatchBlocker;
    public bool isClearMoveBombGame;
    public bool isClearRandomChangerGame;
    public bool isClearNormalBlockGame;
    public bool isCollectSinkerGame;
    public bool isCollectBoosterGame;
    public bool isClearClimberGame;
    public bool isClearSpiderWebGame;
    public bool isClearMagicScrollGame;
    /// <summary>
    /// These start true, unlike the goal flags above and unlike `scoreEndsGame`.
    /// </summary>
    public bool shadesRequiredWin = true, shadesEndsGame = true, chocolateRequiredWin = true, chocolateEndsGame = true;
    public bool typesRequiredWin = true, typeEndsGame = true, treasureRequiredWin = true, treasureEndsGame = true;
    public int fixedMultiBlockerTargetCount, climberTargetCount;
    /// <summary>
    /// The entries start at 0, one for each kind in the last two arrays.
    /// </summary>
    public int[]? numToGet = new int[9], specialPieces = new int[specialTypes], sinkers = new int[treasureTypes];
    /// <summary>
    /// Has the same length as `blockerInfos` below, so a change of `blockerTypes` resizes both.
    /// </summary>
    public int[]? blockers = new int[blockerTypes];

    // ---- What falls in ----

    public bool effectAbsorberEnable, moveBombEnable, sinkerEnable, randomchangerEnable, useRandomchangerPreset;
    /// <summary>
    /// The switches above start false, but the numbers are already filled in: setting
    /// `effectAbsorberEnable` alone gives an interval of 5 and a count of 1.
    /// </summary>
    public int effectAbsorberGenerateInterval = 5, effectAbsorberMinNumber = 1;
    public int effectAbsorberMaxNumber = 1, effectAbsorberGenerateCount = 1;
    public int moveBombGenerateInterval = 5, moveBombMinNumber = 1, moveBombMaxNumber = 1, moveBombGenerateCount = 1;
    public int defaultFallBackTime = 9;
    public int sinkerMaxOnScreen = 1, sinkerGenerateCount = 1, sinkerGenerateInterval = 3;
    public int climberMaxOnScreen = 4, climberGenerateInterval = 5;
    /// <summary>
    /// Unlike the two groups above that start at 1, the minimum and maximum here start at 0.
    /// </summary>
    public int randomchangerGenerateInterval = 5, randomchangerMinNumber, randomchangerMaxNumber, randomChangerGenerateCount = 1;
    public int blockSpreaderGeneratePiece, blockSpreaderGenerateColor;
    /// <summary>
    /// The initializer belongs to the first name only; `specificBlockGenerate` starts as null.
    /// </summary>
    public int[]? randomchangerConvertProbability = new int[MysteryHelper.OutTypeCount], specificBlockGenerate;
    /// <summary>
    /// No array exists until one is assigned, so null has to be told apart from an empty array.
    /// </summary>
    public int[]? defaultSpawnColumn, treasureSpawnColumn, blockerSpawnColumn;
    public ImpressionInfo[] blockerInfos = new ImpressionInfo[blockerTypes];

    // ---- Kinds that this game hasn't: neither read from a level nor written to one ----

    public bool iscaveBossGame, doubleLifeEnable;
    public int cavebossHealth = 30, cavebossAttackInterval = 5, cavebossAttackerDropProbability = 20;
    public int cavebossAttackerMinNumber, cavebossAttackerMaxNumber;
    public int cavebossAttackMinNumber = 1, cavebossAttackMaxNumber = 3;
    /// <summary>
    /// The first two start as nine zeros, the third as null.
    /// </summary>
    public int[]? cavebossAttackProbability = new int[9], cavebossAttackerSpawnColumn = new int[9], doubleLifeSpawnColumn;
    public int doubleLifeGenerateInterval, doubleLifeMinNumber, doubleLifeMaxNumber, doubleLifeGenerateCount;

    public WinningConditionsEditorSettings? wcEditorSettings;
    public string? wcEditorSettingPath = "winningConditionSettings";
    /// <summary>
    /// Private, unlike the fields above, so other classes can't set it directly.
    /// </summary>
    ProbabilityPreset? preset;
}
