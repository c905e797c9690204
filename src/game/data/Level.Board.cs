/*
 * Lets code read and change a level's board through the level itself. Each property goes through
 * the private Board, which asks GetGameData at that moment: a level without a key gives its
 * editModeData, any other gives the cached board or one loaded just then. No value is kept here,
 * so what one Level sets is seen by others with the same key. The cache has ten places, and a
 * board that lost its place is loaded anew, so changes made through the setters last only as long
 * as the cached object does.
 */
namespace Glintmoor.Game.Data;

/// <summary>The members of a level's board, `GameData`, as members of the level itself.</summary>
public sealed partial class Level
{
    // A level whose file is missing reads as an empty board; the loader has reported it.
    GameData Board => GetGameData() ?? new GameData();

    /// <summary>
    /// The board's key isn't forwarded, since Level has a key of its own, which GetGameData stamps
    /// on each board it loads. If there is no board, a setter writes to a temporary GameData that
    /// is dropped at once, and the next read gives null again.
    /// </summary>
    public string? author { get => Board.author; set => Board.author = value; }
    /// <summary>
    /// Without a board this reads as 0, like the other numbers; flags read as false and lists as
    /// null. Such a 0 looks the same as a stored one, so code that must tell them apart has to call
    /// GetGameData and test for null.
    /// </summary>
    public int difficulty { get => Board.difficulty; set => Board.difficulty = value; }
    public int episodeIdx { get => Board.episodeIdx; set => Board.episodeIdx = value; }
    /// <summary>
    /// The getter hands out the board's own array. Writing to panels[3] therefore changes the
    /// cached board for all its readers, while assigning a new array leaves any array fetched
    /// earlier as it was.
    /// </summary>
    public int[]? panels { get => Board.panels; set => Board.panels = value; }
    /// <summary>
    /// Each use of a property looks up the board again, so a loop over cells does better to fetch
    /// its lists once. A failed load isn't remembered either: without a board, each read asks the
    /// loader again.
    /// </summary>
    public int[]? strengths { get => Board.strengths; set => Board.strengths = value; }
    /// <summary>
    /// Can be null even on a board that was loaded without trouble, because IsWhole insists on
    /// panels alone and lets the other cell lists be missing.
    /// </summary>
    public int[]? backlayers { get => Board.backlayers; set => Board.backlayers = value; }
    public int[]? pieces { get => Board.pieces; set => Board.pieces = value; }
    public int[]? colors { get => Board.colors; set => Board.colors = value; }
    public string[]? panelInfos { get => Board.panelInfos; set => Board.panelInfos = value; }
    public bool[]? startPieces { get => Board.startPieces; set => Board.startPieces = value; }
    /// <summary>
    /// One entry for each cell, unlike defaultFallBackTime, which is a single number for the board.
    /// </summary>
    public int[]? fallBackTime { get => Board.fallBackTime; set => Board.fallBackTime = value; }
    public int[]? portalTypes { get => Board.portalTypes; set => Board.portalTypes = value; }
    public int[]? portalIndices { get => Board.portalIndices; set => Board.portalIndices = value; }
    public string[]? conveyorInfos { get => Board.conveyorInfos; set => Board.conveyorInfos = value; }
    public string[]? magicScrollInfos { get => Board.magicScrollInfos; set => Board.magicScrollInfos = value; }
    public string[]? puzzleInfos { get => Board.puzzleInfos; set => Board.puzzleInfos = value; }
    public int[]? pieceStrengths { get => Board.pieceStrengths; set => Board.pieceStrengths = value; }
    public int[]? startBlockers { get => Board.startBlockers; set => Board.startBlockers = value; }
    /// <summary>
    /// The flag and allowedMoves are separate values, and nothing keeps them in step. Setting
    /// allowedMoves to 20 leaves this flag as it was, so code that builds a board has to set both.
    /// </summary>
    public bool isMaxMovesGame { get => Board.isMaxMovesGame; set => Board.isMaxMovesGame = value; }
    public int allowedMoves { get => Board.allowedMoves; set => Board.allowedMoves = value; }
    public bool isTimerGame { get => Board.isTimerGame; set => Board.isTimerGame = value; }
    /// <summary>
    /// A float, where the other single numbers of the board are int. It is as independent of
    /// isTimerGame as allowedMoves is of its flag.
    /// </summary>
    public float givenTime { get => Board.givenTime; set => Board.givenTime = value; }
    /// <summary>
    /// This isn't one of the cell lists, so IsWhole doesn't look at its length. Code that takes an
    /// entry by its index has to allow for null and for a short list.
    /// </summary>
    public int[]? scoreToReach { get => Board.scoreToReach; set => Board.scoreToReach = value; }
    public bool isHardLevel { get => Board.isHardLevel; set => Board.isHardLevel = value; }
    public bool isSuperHardLevel { get => Board.isSuperHardLevel; set => Board.isSuperHardLevel = value; }
    /// <summary>
    /// The goals are separate flags, not one choice, so a board can have several of them set, or
    /// none. Setting one doesn't clear another.
    /// </summary>
    public bool isClearUnderLayerGame { get => Board.isClearUnderLayerGame; set => Board.isClearUnderLayerGame = value; }
    public bool isClearIncreaserGame { get => Board.isClearIncreaserGame; set => Board.isClearIncreaserGame = value; }
    public bool isClearNormalBlockGame { get => Board.isClearNormalBlockGame; set => Board.isClearNormalBlockGame = value; }
    public bool isCollectSinkerGame { get => Board.isCollectSinkerGame; set => Board.isCollectSinkerGame = value; }
    public bool isClearClimberGame { get => Board.isClearClimberGame; set => Board.isClearClimberGame = value; }
    public int[]? numToGet { get => Board.numToGet; set => Board.numToGet = value; }
    public int climberTargetCount { get => Board.climberTargetCount; set => Board.climberTargetCount = value; }
    public bool isClearBlockerGame { get => Board.isClearBlockerGame; set => Board.isClearBlockerGame = value; }
    public bool isClearCageGame { get => Board.isClearCageGame; set => Board.isClearCageGame = value; }
    /// <summary>
    /// Not the same value as isFixedMultiBlocker below. The two have their own fields, stored under
    /// the numbers 89 and 182, and setting one leaves the other alone.
    /// </summary>
    public bool isClearFixedMultiBlocker { get => Board.isClearFixedMultiBlocker; set => Board.isClearFixedMultiBlocker = value; }
    /// <summary>
    /// Easily confused with isClearColorMatchningBlockerGame below, which is another field with
    /// another number, 195 against 90 here.
    /// </summary>
    public bool isClearColorMatchBlocker { get => Board.isClearColorMatchBlocker; set => Board.isClearColorMatchBlocker = value; }
    public bool isClearMoveBombGame { get => Board.isClearMoveBombGame; set => Board.isClearMoveBombGame = value; }
    public bool isClearRandomChangerGame { get => Board.isClearRandomChangerGame; set => Board.isClearRandomChangerGame = value; }
    /// <summary>
    /// A list of its own: sinker1 and sinker2 further down are single numbers, and they aren't read
    /// from its entries.
    /// </summary>
    public int[]? sinkers { get => Board.sinkers; set => Board.sinkers = value; }
    public int[]? blockers { get => Board.blockers; set => Board.blockers = value; }
    public int fixedMultiBlockerTargetCount { get => Board.fixedMultiBlockerTargetCount; set => Board.fixedMultiBlockerTargetCount = value; }
    public bool isClearSpiderWebGame { get => Board.isClearSpiderWebGame; set => Board.isClearSpiderWebGame = value; }
    public bool isClearMagicScrollGame { get => Board.isClearMagicScrollGame; set => Board.isClearMagicScrollGame = value; }
    public bool isClearIceBrickGame { get => Board.isClearIceBrickGame; set => Board.isClearIceBrickGame = value; }
    public bool isClearMetalBrickGame { get => Board.isClearMetalBrickGame; set => Board.isClearMetalBrickGame = value; }
    public bool sinkerEnable { get => Board.sinkerEnable; set => Board.sinkerEnable = value; }
    public int sinkerMaxOnScreen { get => Board.sinkerMaxOnScreen; set => Board.sinkerMaxOnScreen = value; }
    public int[]? sinkerGoal { get => Board.sinkerGoal; set => Board.sinkerGoal = value; }
    public int[]? normalProbability { get => Board.normalProbability; set => Board.normalProbability = value; }
    public bool moveBombEnable { get => Board.moveBombEnable; set => Board.moveBombEnable = value; }
    public int moveBombGenerateInterval { get => Board.moveBombGenerateInterval; set => Board.moveBombGenerateInterval = value; }
    /// <summary>
    /// The setters don't compare this with moveBombMaxNumber. Whoever changes one bound has to keep
    /// the pair in order.
    /// </summary>
    public int moveBombMinNumber { get => Board.moveBombMinNumber; set => Board.moveBombMinNumber = value; }
    public int moveBombMaxNumber { get => Board.moveBombMaxNumber; set => Board.moveBombMaxNumber = value; }
    public int defaultFallBackTime { get => Board.defaultFallBackTime; set => Board.defaultFallBackTime = value; }
    public int[]? specialPieces { get => Board.specialPieces; set => Board.specialPieces = value; }
    public int climberMaxOnScreen { get => Board.climberMaxOnScreen; set => Board.climberMaxOnScreen = value; }
    public int[]? climberSpawn { get => Board.climberSpawn; set => Board.climberSpawn = value; }
    /// <summary>
    /// Stored apart from climberspawnInterval, which GameData lists among the values without a
    /// meaning in play. A change of the interval belongs here.
    /// </summary>
    public int climberGenerateInterval { get => Board.climberGenerateInterval; set => Board.climberGenerateInterval = value; }
    /// <summary>
    /// The spelling follows GameData, and C# tells upper case from lower: this name and the next
    /// ones have a small c, but randomChangerGenerateCount has a capital one.
    /// </summary>
    public bool randomchangerEnable { get => Board.randomchangerEnable; set => Board.randomchangerEnable = value; }
    public int randomchangerGenerateInterval { get => Board.randomchangerGenerateInterval; set => Board.randomchangerGenerateInterval = value; }
    public int randomchangerMinNumber { get => Board.randomchangerMinNumber; set => Board.randomchangerMinNumber = value; }
    public int randomchangerMaxNumber { get => Board.randomchangerMaxNumber; set => Board.randomchangerMaxNumber = value; }
    public int[]? randomchangerConvertProbability { get => Board.randomchangerConvertProbability; set => Board.randomchangerConvertProbability = value; }
    public int[]? defaultSpawnColumn { get => Board.defaultSpawnColumn; set => Board.defaultSpawnColumn = value; }
    public int sinkerGenerateInterval { get => Board.sinkerGenerateInterval; set => Board.sinkerGenerateInterval = value; }
    public int sinkerGenerateCount { get => Board.sinkerGenerateCount; set => Board.sinkerGenerateCount = value; }
    public int moveBombGenerateCount { get => Board.moveBombGenerateCount; set => Board.moveBombGenerateCount = value; }
    public int randomChangerGenerateCount { get => Board.randomChangerGenerateCount; set => Board.randomChangerGenerateCount = value; }
    /// <summary>
    /// Copies made with GameData.Copy share this array. Replacing an entry shows in the board and
    /// its copy alike, while assigning a new array changes only the board it is assigned to.
    /// </summary>
    public ImpressionInfo[]? blockerInfos { get => Board.blockerInfos; set => Board.blockerInfos = value; }
    public int[]? treasureSpawnColumn { get => Board.treasureSpawnColumn; set => Board.treasureSpawnColumn = value; }
    public int blockSpreaderGeneratePiece { get => Board.blockSpreaderGeneratePiece; set => Board.blockSpreaderGeneratePiece = value; }
    public int blockSpreaderGenerateColor { get => Board.blockSpreaderGenerateColor; set => Board.blockSpreaderGenerateColor = value; }
    public int[]? blockerSpawnColumn { get => Board.blockerSpawnColumn; set => Board.blockerSpawnColumn = value; }
    public int[]? specificBlockGenerate { get => Board.specificBlockGenerate; set => Board.specificBlockGenerate = value; }
    public int sinker1 { get => Board.sinker1; set => Board.sinker1 = value; }
    public int sinker2 { get => Board.sinker2; set => Board.sinker2 = value; }
    public bool effectAbsorberEnable { get => Board.effectAbsorberEnable; set => Board.effectAbsorberEnable = value; }
    public int effectAbsorberGenerateInterval { get => Board.effectAbsorberGenerateInterval; set => Board.effectAbsorberGenerateInterval = value; }
    public int effectAbsorberMinNumber { get => Board.effectAbsorberMinNumber; set => Board.effectAbsorberMinNumber = value; }
    public int effectAbsorberMaxNumber { get => Board.effectAbsorberMaxNumber; set => Board.effectAbsorberMaxNumber = value; }
    public int effectAbsorberGenerateCount { get => Board.effectAbsorberGenerateCount; set => Board.effectAbsorberGenerateCount = value; }
    /// <summary>
    /// GameData counts this one, and those from easyProbability to bonusTypeIndex, among the values
    /// without a meaning in play. They are forwarded like the rest, so look there before building a
    /// rule on one of them.
    /// </summary>
    public bool isCollectBoosterGame { get => Board.isCollectBoosterGame; set => Board.isCollectBoosterGame = value; }
    public int[]? easyProbability { get => Board.easyProbability; set => Board.easyProbability = value; }
    public int[]? hardProbability { get => Board.hardProbability; set => Board.hardProbability = value; }
    public bool scoreRequiredWin { get => Board.scoreRequiredWin; set => Board.scoreRequiredWin = value; }
    public bool scoreEndsGame { get => Board.scoreEndsGame; set => Board.scoreEndsGame = value; }
    public bool shadesRequiredWin { get => Board.shadesRequiredWin; set => Board.shadesRequiredWin = value; }
    public bool shadesEndsGame { get => Board.shadesEndsGame; set => Board.shadesEndsGame = value; }
    public bool chocolateRequiredWin { get => Board.chocolateRequiredWin; set => Board.chocolateRequiredWin = value; }
    public bool chocolateEndsGame { get => Board.chocolateEndsGame; set => Board.chocolateEndsGame = value; }
    public bool typesRequiredWin { get => Board.typesRequiredWin; set => Board.typesRequiredWin = value; }
    public bool typesEndsGame { get => Board.typesEndsGame; set => Board.typesEndsGame = value; }
    public bool treasureRequiredWin { get => Board.treasureRequiredWin; set => Board.treasureRequiredWin = value; }
    public bool treasureEndsGame { get => Board.treasureEndsGame; set => Board.treasureEndsGame = value; }
    public int sinkerChanceToSpawn { get => Board.sinkerChanceToSpawn; set => Board.sinkerChanceToSpawn = value; }
    public bool useTypeProbability { get => Board.useTypeProbability; set => Board.useTypeProbability = value; }
    public bool isFixedMultiBlocker { get => Board.isFixedMultiBlocker; set => Board.isFixedMultiBlocker = value; }
    public bool isCageGame { get => Board.isCageGame; set => Board.isCageGame = value; }
    public bool isEffectAbsorberGame { get => Board.isEffectAbsorberGame; set => Board.isEffectAbsorberGame = value; }
    public int effectAbsorberTargetCount { get => Board.effectAbsorberTargetCount; set => Board.effectAbsorberTargetCount = value; }
    public bool isClearColorMatchningBlockerGame { get => Board.isClearColorMatchningBlockerGame; set => Board.isClearColorMatchningBlockerGame = value; }
    public int colorMatchBlockerTargetCount { get => Board.colorMatchBlockerTargetCount; set => Board.colorMatchBlockerTargetCount = value; }
    public int climberspawnInterval { get => Board.climberspawnInterval; set => Board.climberspawnInterval = value; }
    public bool isScoreGame { get => Board.isScoreGame; set => Board.isScoreGame = value; }
    public int bonusTypeIndex { get => Board.bonusTypeIndex; set => Board.bonusTypeIndex = value; }

    /// <summary>
    /// Each entry of 0 or more adds itself plus one, and negative entries add nothing. Entries of
    /// -1, 0 and 2 give 0 + 1 + 3 = 4.
    /// </summary>
    public int backlayersCount => Board.backlayersCount;
    /// <summary>
    /// This and the counts below have no setter, because they are worked out from the board's lists
    /// at each read. To change a count, change the list. Without a board they are all 0.
    /// </summary>
    public int IncreaserCount => Board.IncreaserCount;
    /// <summary>
    /// Gives the same number as IncreaserCount, since both count the same kind of panel. Adding the
    /// two would count each of those panels twice.
    /// </summary>
    public int SnowmanCount => Board.SnowmanCount;
    public int SnowCount => Board.SnowCount;
    public int CageCount => Board.CageCount;
    public int ColorMatchblockerCount => Board.ColorMatchblockerCount;
    public int SpiderWebCount => Board.SpiderWebCount;
    public int MetalBrickCount => Board.MetalBrickCount;
    /// <summary>
    /// Counted in pieces, as are the three counts after it, while those from IncreaserCount to
    /// MetalBrickCount look at panels.
    /// </summary>
    public int DefaultBlockerCount => Board.DefaultBlockerCount;
    public int MoveBombCount => Board.MoveBombCount;
    public int RandomChangerCount => Board.RandomChangerCount;
    /// <summary>
    /// Not a plain number of cells, as a piece of thick ice counts as two.
    /// </summary>
    public int IceBrickCount => Board.IceBrickCount;
}
