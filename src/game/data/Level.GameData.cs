/*
 * Holds one level's board in its stored form and counts what lies on it. LevelDataLoader decodes a
 * board from the bundle and passes it on only if IsWhole holds; GetGameData then sets its key and
 * puts it in the cache, where the properties of Level reach these fields. Boards read from text or
 * built in code don't go through that check, so their lists can have other lengths. The counts at
 * the end are taken from the lists at each read, and so follow every edit.
 */
using ProtoBuf;

namespace Glintmoor.Game.Data;

public sealed partial class Level
{
    /// <summary>One level's board as its file holds it: what lies on the 81 cells, the goals and the rules of spawning.</summary>
    [ProtoContract]
    public sealed class GameData
    {
        // ---- Identity ----

        [ProtoMember(1)] public string? key;
        /// <summary>
        /// The number, not the name or the place in the class, identifies a field in the protobuf
        /// data. Changing one would make existing files lose or misread the value. The numbers
        /// aren't in order here, so search the whole class before giving one to a new field. The
        /// text form is JSON, where these numbers play no part.
        /// </summary>
        [ProtoMember(235)] public string? author;
        /// <summary>
        /// A value that is absent from the file leaves the field at 0, so absent and 0 can't be
        /// told apart after loading.
        /// </summary>
        [ProtoMember(105)] public int difficulty;
        [ProtoMember(168)] public int episodeIdx;

        // ---- Cells: 81 entries each, the top row first, each row from the left ----

        [ProtoMember(2)] public int[]? panels;
        /// <summary>
        /// The cell lists run in parallel: strengths[10] belongs to the same cell as panels[10].
        /// Code that moves a cell has to move its entry in each list that isn't null.
        /// </summary>
        [ProtoMember(3)] public int[]? strengths;
        [ProtoMember(4)] public int[]? backlayers;
        [ProtoMember(5)] public int[]? pieces;
        [ProtoMember(6)] public int[]? colors;
        /// <summary>
        /// A repeated protobuf field has no way to hold a null entry, and leaving one out would
        /// shift the cells after it. Each cell therefore needs a string.
        /// </summary>
        [ProtoMember(7)] public string[]? panelInfos;
        [ProtoMember(8)] public bool[]? startPieces;
        [ProtoMember(48)] public int[]? fallBackTime;
        [ProtoMember(78)] public int[]? portalTypes;
        [ProtoMember(79)] public int[]? portalIndices;
        [ProtoMember(115)] public string[]? conveyorInfos;
        [ProtoMember(231)] public string[]? magicScrollInfos;
        [ProtoMember(118)] public string[]? puzzleInfos;
        [ProtoMember(193)] public int[]? pieceStrengths;
        [ProtoMember(121)] public int[]? startBlockers;

        /// <summary>
        /// The length that IsWhole demands. With 81 panels and no strengths a board passes; with 80
        /// strengths it fails, and so does a board without panels. LevelDataLoader turns a failing
        /// board into null, so loops up to this number suit boards from the bundle, once a list is
        /// known not to be null.
        /// </summary>
        public const int Cells = 81;

        /// <summary>Whether every list about cells has an entry for each cell, or is missing.</summary>
        public bool IsWhole => panels != null && new Array?[]
        {
            panels, strengths, backlayers, pieces, colors, panelInfos, startPieces, fallBackTime,
            portalTypes, portalIndices, conveyorInfos, magicScrollInfos, puzzleInfos, pieceStrengths, startBlockers,
        }.All(static a => a is null or { Length: Cells });

        // ---- Moves, time and score ----

        [ProtoMember(10)] public bool isMaxMovesGame;
        [ProtoMember(20)] public int allowedMoves;
        [ProtoMember(137)] public bool isTimerGame;
        [ProtoMember(140)] public float givenTime;
        /// <summary>
        /// IsWhole covers only the cell lists. This one and the lists in the sections below can
        /// come with any length, or as null.
        /// </summary>
        [ProtoMember(23)] public int[]? scoreToReach;
        [ProtoMember(134)] public bool isHardLevel;
        [ProtoMember(135)] public bool isSuperHardLevel;

        // ---- Goals and their targets ----

        [ProtoMember(12)] public bool isClearUnderLayerGame;
        [ProtoMember(13)] public bool isClearIncreaserGame;
        [ProtoMember(14)] public bool isClearNormalBlockGame;
        [ProtoMember(15)] public bool isCollectSinkerGame;
        [ProtoMember(17)] public bool isClearClimberGame;
        /// <summary>
        /// Shared by every copy made with Copy, as all the lists are. Assign a new array before
        /// changing entries of a copy, or the first board changes too.
        /// </summary>
        [ProtoMember(30)] public int[]? numToGet;
        [ProtoMember(55)] public int climberTargetCount;
        [ProtoMember(87)] public bool isClearBlockerGame;
        [ProtoMember(88)] public bool isClearCageGame;
        [ProtoMember(89)] public bool isClearFixedMultiBlocker;
        [ProtoMember(90)] public bool isClearColorMatchBlocker;
        [ProtoMember(91)] public bool isClearMoveBombGame;
        [ProtoMember(92)] public bool isClearRandomChangerGame;
        [ProtoMember(93)] public int[]? sinkers;
        [ProtoMember(94)] public int[]? blockers;
        [ProtoMember(107)] public int fixedMultiBlockerTargetCount;
        [ProtoMember(230)] public bool isClearSpiderWebGame;
        [ProtoMember(232)] public bool isClearMagicScrollGame;
        [ProtoMember(233)] public bool isClearIceBrickGame;
        [ProtoMember(234)] public bool isClearMetalBrickGame;

        // ---- Colours and spawning ----

        [ProtoMember(33)] public bool sinkerEnable;
        [ProtoMember(36)] public int sinkerMaxOnScreen;
        [ProtoMember(38)] public int[]? sinkerGoal;
        /// <summary>
        /// Of the easy, normal and hard lists, this is the one that has a meaning in play. The
        /// other two are kept in the last section.
        /// </summary>
        [ProtoMember(41)] public int[]? normalProbability;
        [ProtoMember(43)] public bool moveBombEnable;
        [ProtoMember(44)] public int moveBombGenerateInterval;
        [ProtoMember(45)] public int moveBombMinNumber;
        [ProtoMember(46)] public int moveBombMaxNumber;
        /// <summary>
        /// One number for the board; the times for single cells are in fallBackTime.
        /// </summary>
        [ProtoMember(47)] public int defaultFallBackTime;
        [ProtoMember(53)] public int[]? specialPieces;
        [ProtoMember(54)] public int climberMaxOnScreen;
        [ProtoMember(56)] public int[]? climberSpawn;
        /// <summary>
        /// The interval used in play, in contrast to climberspawnInterval below.
        /// </summary>
        [ProtoMember(57)] public int climberGenerateInterval;
        [ProtoMember(58)] public bool randomchangerEnable;
        [ProtoMember(59)] public int randomchangerGenerateInterval;
        [ProtoMember(60)] public int randomchangerMinNumber;
        [ProtoMember(61)] public int randomchangerMaxNumber;
        [ProtoMember(62)] public int[]? randomchangerConvertProbability;
        [ProtoMember(80)] public int[]? defaultSpawnColumn;
        [ProtoMember(81)] public int sinkerGenerateInterval;
        [ProtoMember(82)] public int sinkerGenerateCount;
        [ProtoMember(84)] public int moveBombGenerateCount;
        [ProtoMember(85)] public int randomChangerGenerateCount;
        [ProtoMember(95)] public ImpressionInfo[]? blockerInfos;
        [ProtoMember(96)] public int[]? treasureSpawnColumn;
        [ProtoMember(102)] public int blockSpreaderGeneratePiece;
        [ProtoMember(103)] public int blockSpreaderGenerateColor;
        [ProtoMember(104)] public int[]? blockerSpawnColumn;
        [ProtoMember(106)] public int[]? specificBlockGenerate;
        [ProtoMember(151)] public int sinker1;
        [ProtoMember(152)] public int sinker2;
        [ProtoMember(155)] public bool effectAbsorberEnable;
        [ProtoMember(156)] public int effectAbsorberGenerateInterval;
        [ProtoMember(157)] public int effectAbsorberMinNumber;
        [ProtoMember(158)] public int effectAbsorberMaxNumber;
        [ProtoMember(169)] public int effectAbsorberGenerateCount;

        // ---- Kept in the files, without a meaning in play ----

        [ProtoMember(16)] public bool isCollectBoosterGame;
        /// <summary>
        /// Removing a field of this section would drop its value when a board is read and written
        /// again.
        /// </summary>
        [ProtoMember(40)] public int[]? easyProbability;
        [ProtoMember(42)] public int[]? hardProbability;
        [ProtoMember(141)] public bool scoreRequiredWin;
        [ProtoMember(142)] public bool scoreEndsGame;
        [ProtoMember(143)] public bool shadesRequiredWin;
        [ProtoMember(144)] public bool shadesEndsGame;
        [ProtoMember(145)] public bool chocolateRequiredWin;
        [ProtoMember(146)] public bool chocolateEndsGame;
        [ProtoMember(147)] public bool typesRequiredWin;
        [ProtoMember(148)] public bool typesEndsGame;
        [ProtoMember(149)] public bool treasureRequiredWin;
        [ProtoMember(150)] public bool treasureEndsGame;
        [ProtoMember(153)] public int sinkerChanceToSpawn;
        [ProtoMember(154)] public bool useTypeProbability;
        [ProtoMember(182)] public bool isFixedMultiBlocker;
        [ProtoMember(183)] public bool isCageGame;
        [ProtoMember(184)] public bool isEffectAbsorberGame;
        [ProtoMember(185)] public int effectAbsorberTargetCount;
        /// <summary>
        /// The spelling is part of the name that Level forwards, so both have to be renamed
        /// together. The number 195 stays as it is.
        /// </summary>
        [ProtoMember(195)] public bool isClearColorMatchningBlockerGame;
        [ProtoMember(196)] public int colorMatchBlockerTargetCount;
        [ProtoMember(227)] public int climberspawnInterval;
        [ProtoMember(228)] public bool isScoreGame;
        [ProtoMember(229)] public int bonusTypeIndex;

        /// <summary>A copy that shares its lists with the original.</summary>
        public GameData Copy() => (GameData)MemberwiseClone();

        // ---- Counts ----

        /// <summary>Hits that clear every back layer.</summary>
        public int backlayersCount => backlayers?.Sum(v => v >= 0 ? v + 1 : 0) ?? 0;
        public int IncreaserCount => Panels(PanelIds.Smoke);
        /// <summary>
        /// The same kind as IncreaserCount, so the two are always equal.
        /// </summary>
        public int SnowmanCount => Panels(PanelIds.Smoke);
        public int SnowCount => Panels(PanelIds.Books);
        public int CageCount => Panels(PanelIds.Cage);
        public int ColorMatchblockerCount => Panels(PanelIds.ColorBook);
        public int SpiderWebCount => Panels(PanelIds.Curtain);
        public int MetalBrickCount => Panels(PanelIds.Metal);
        /// <summary>
        /// Compares with a bare number, where the other counts use a named kind. It looks in
        /// pieces, so a panel of 15 isn't counted.
        /// </summary>
        public int DefaultBlockerCount => Pieces(15);
        public int MoveBombCount => Pieces(PieceIds.TimeBomb);
        public int RandomChangerCount => Pieces(PieceIds.Potion);
        /// <summary>
        /// Thick ice has double weight. One Ice, two ThickIce and one IcedRow give 1 + 2 * 2 + 1 +
        /// 0 = 6. Each read goes through pieces four times, so keep the result if it's needed
        /// often.
        /// </summary>
        public int IceBrickCount => Pieces(PieceIds.Ice) + 2 * Pieces(PieceIds.ThickIce) + Pieces(PieceIds.IcedRow) + Pieces(PieceIds.IcedColumn);

        /// <summary>
        /// A missing list counts as 0. Only exact matches count, whatever the cell's strength.
        /// </summary>
        int Panels(int kind) => panels?.Count(p => p == kind) ?? 0;
        int Pieces(int kind) => pieces?.Count(p => p == kind) ?? 0;
    }
}
