/*
 * Holds the winning conditions of the level being edited and moves them between the editor and a
 * `Level`. `SetConditionsInspector` first completes the level's lists and then copies its values
 * here, the rules change them, and `GetConditionsInspector` writes them back. Fields with equal
 * names travel through `Carry`, the rest is copied by hand in both methods. `FollowCounts` derives
 * the goals' flags from their counts, so it has to run after the last edit and before the values
 * are written back. Presets and mixtures are loaded on first use and then shared by the rules.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Solver;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>How the edited level is won, and what falls in while it's played. It works on the editor's own copy of the board.</summary>
public sealed partial class EditWinningConditions : Component
{
    public enum GAME_MODE { TIMER, MOVE, MAX }

    /// <summary>
    /// The lengths to which `SetConditionsInspector` brings a level's lists. `blockerTypes` follows
    /// the enum, so the lists grow along with it when a level is loaded. `EvenWeight` is given to
    /// all six colours if a level has no weights.
    /// </summary>
    const int jewels = 6, blockerTypes = (int)BLOCKER_TYPE.MAX_COUNT, treasureTypes = 2, specialTypes = 14, EvenWeight = 100;

    // Fields that a level has, too, with the same name and type. `Carry` copies them by name.
    static readonly string[] flags =
    [
        nameof(moveBombEnable), nameof(isMaxMovesGame), nameof(isClearUnderLayerGame), nameof(isClearIncreaserGame),
        nameof(isClearBlockerGame), nameof(isClearCageGame), nameof(isClearIceBrickGame),
        nameof(isClearMetalBrickGame), nameof(isClearFixedMultiBlocker), nameof(isClearColorMatchBlocker),
        nameof(isClearMoveBombGame), nameof(isClearRandomChangerGame), nameof(isClearNormalBlockGame),
        nameof(isCollectSinkerGame), nameof(isCollectBoosterGame), nameof(isClearClimberGame),
        nameof(isClearSpiderWebGame), nameof(isClearMagicScrollGame), nameof(scoreRequiredWin), nameof(scoreEndsGame),
        nameof(shadesRequiredWin), nameof(shadesEndsGame), nameof(chocolateRequiredWin), nameof(chocolateEndsGame),
        nameof(typesRequiredWin), nameof(sinkerEnable), nameof(treasureRequiredWin), nameof(treasureEndsGame),
        nameof(randomchangerEnable), nameof(isHardLevel), nameof(isSuperHardLevel),
    ];

    /// <summary>
    /// These must be int on both sides, since `Carry&lt;int&gt;` asks for exactly that type. A
    /// field that is in none of the three lists has to be copied by hand in both directions, or its
    /// value is lost.
    /// </summary>
    static readonly string[] numbers =
    [
        nameof(moveBombGenerateInterval), nameof(moveBombMinNumber), nameof(moveBombMaxNumber),
        nameof(moveBombGenerateCount), nameof(defaultFallBackTime), nameof(fixedMultiBlockerTargetCount),
        nameof(allowedMoves), nameof(sinkerMaxOnScreen), nameof(sinkerGenerateCount), nameof(climberMaxOnScreen),
        nameof(climberTargetCount), nameof(climberGenerateInterval), nameof(randomchangerGenerateInterval),
        nameof(randomchangerMinNumber), nameof(randomchangerMaxNumber), nameof(randomChangerGenerateCount),
        nameof(sinkerGenerateInterval), nameof(blockSpreaderGeneratePiece), nameof(blockSpreaderGenerateColor),
        nameof(difficulty), nameof(bonusTypeIndex),
    ];

    /// <summary>
    /// Arrays that may be null, as with the spawn columns, where null means that all are open.
    /// </summary>
    static readonly string[] lists =
    [
        nameof(numToGet), nameof(specialPieces), nameof(sinkers), nameof(blockers),
        nameof(randomchangerConvertProbability), nameof(specificBlockGenerate), nameof(defaultSpawnColumn),
        nameof(treasureSpawnColumn), nameof(blockerSpawnColumn),
    ];

    /// <summary>
    /// `nameof` guards the names only on this class. If `Level` lacks one or has it with another
    /// type, the assertion reports it and the loop goes on with the next name.
    /// </summary>
    static void Carry<T>(IEnumerable<string> names, object from, object to)
    {
        foreach (var name in names)
            if (!PmbxTool.GetMemberValue<T>(from, name, out var value) || !PmbxTool.SetMemberValue(to, name, value!))
                Debugger.Assert(false, $"A level has no {name}.");
    }

    // ---- From a level and back ----

    /// <summary>Fills itself from the level and brings the level's lists into their full length.</summary>
    public void SetConditionsInspector(Level level)
    {
        // Completes the level itself before anything is copied, so that `Carry` hands on lists of
        // full length and the rules find an entry for each index.
        level.scoreToReach ??= new int[3];
        level.numToGet ??= new int[jewels];
        FitSpawnRules(level);
        level.blockers = Fitted(level.blockers, blockerTypes);
        level.sinkers = Fitted(level.sinkers, treasureTypes);
        level.specialPieces = Fitted(level.specialPieces, specialTypes);
        // The helper takes a `List` by reference and may put another in its place, so the array is
        // turned into one and back. A level without these weights passes null, and the helper has
        // to leave a list behind.
        var outcomes = level.randomchangerConvertProbability?.ToList();
        MysteryHelper.SafeAssignProbabilitySet(ref outcomes);
        level.randomchangerConvertProbability = [.. outcomes!];
        // Never null, since mixed funnels read it, and the developer may add one.
        level.specificBlockGenerate ??= [];

        Carry<bool>(flags, level, this);
        Carry<int>(numbers, level, this);
        Carry<int[]>(lists, level, this);
        author = level.author;
        isTimerGame = level.isTimerGame;
        TimeGiven = level.givenTime;
        isAutoScoreGame = level.isScoreGame;
        // Copied by hand because the names differ: `typesEndsGame` in the level, `typeEndsGame`
        // here. The same goes for `isScoreGame`.
        typeEndsGame = level.typesEndsGame;
        (scoreToReach, scoreMilestone2, scoreMilestone3) = (Score(level, 0), Score(level, 1), Score(level, 2));
        // This is the level's own array, so a change to a spawn rule is seen in the level at once.
        // `FitSpawnRules` has just built it from copies, which keeps the array that the level had
        // before out of it.
        blockerInfos = level.blockerInfos!;
        // Copied, so that editing a weight leaves the level's array alone until it's written back.
        // Without weights in the level, each colour gets 100.
        normalProbability = [.. level.normalProbability ?? Enumerable.Repeat(EvenWeight, jewels)];
        // Falls back to the normal weights, which must be set by now. The copy keeps the two lists
        // apart when one of them is edited.
        easyProbability = [.. level.easyProbability ?? [.. normalProbability]];
    }

    /// <summary>
    /// Older or shorter lists may lack a star, which then counts as 0. The array itself must not be
    /// null.
    /// </summary>
    static int Score(Level level, int star) => level.scoreToReach!.ElementAtOrDefault(star);

    /// <summary>
    /// Gives a new array of exactly this length: for 3, the values 5, 1 become 5, 1, 0, and 5, 1,
    /// 2, 9 become 5, 1, 2. Null gives only zeros.
    /// </summary>
    static int[] Fitted(int[]? values, int length) => [.. Enumerable.Range(0, length).Select(i => values?.ElementAtOrDefault(i) ?? 0)];

    /// <summary>
    /// Makes a separate object, so that editing a rule doesn't change the one it came from. A field
    /// that `ImpressionInfo` gains has to be added here, too, or it is lost on loading.
    /// </summary>
    static ImpressionInfo CopyOf(ImpressionInfo? rule) => rule == null ? new() : new()
    {
        enable = rule.enable,
        interval = rule.interval,
        minCount = rule.minCount,
        maxCount = rule.maxCount,
        spawnCount = rule.spawnCount,
        spawnType = rule.spawnType,
    };

    // Gives the level a rule for each kind of blocker that falls in. An old rule for compasses becomes the first one.
    void FitSpawnRules(Level level)
    {
        var old = level.blockerInfos;
        // Always one rule for each type, found by index. Missing or null entries become fresh
        // rules with the class's defaults.
        level.blockerInfos = [.. Enumerable.Range(0, blockerTypes).Select(i => CopyOf(old?.ElementAtOrDefault(i)))];
        if (!level.effectAbsorberEnable) return;
        // The old rule wins: whatever stood at index 0 is replaced as a whole.
        var first = level.blockerInfos[0] = new ImpressionInfo();
        first.enable = true;
        first.interval = level.effectAbsorberGenerateInterval;
        first.minCount = level.effectAbsorberMinNumber;
        first.maxCount = level.effectAbsorberMaxNumber;
        first.spawnCount = level.effectAbsorberGenerateCount;
        // The old values are cleared here and in the level, so the change happens only once. If
        // the flag stayed on, the next load would put the old numbers over what the developer has
        // set since.
        effectAbsorberEnable = level.effectAbsorberEnable = false;
        effectAbsorberGenerateInterval = effectAbsorberMinNumber = effectAbsorberMaxNumber = effectAbsorberGenerateCount = 0;
        level.effectAbsorberGenerateInterval = level.effectAbsorberGenerateCount = 0;
        level.effectAbsorberMinNumber = level.effectAbsorberMaxNumber = 0;
    }

    /// <summary>Writes the rules into a level. The time limit is left out, since no level of this game has one.</summary>
    public Level GetConditionsInspector(Level level)
    {
        // The way back for `SetConditionsInspector`. `isTimerGame` and `TimeGiven` are read there
        // but not written here.
        Carry<bool>(flags, this, level);
        Carry<int>(numbers, this, level);
        Carry<int[]>(lists, this, level);
        level.author = author;
        level.isScoreGame = isAutoScoreGame;
        level.typesEndsGame = typeEndsGame;
        level.blockerInfos = blockerInfos;
        level.scoreToReach ??= new int[3];
        // The three stars are single fields here and one array in the level. An array that the
        // level already has must have room for three scores.
        level.scoreToReach[0] = scoreToReach;
        level.scoreToReach[1] = scoreMilestone2;
        level.scoreToReach[2] = scoreMilestone3;
        // Without weights here, the level keeps its own. Otherwise it gets a copy that later edits
        // don't touch.
        if (normalProbability != null) level.normalProbability = [.. normalProbability];
        if (easyProbability != null) level.easyProbability = [.. easyProbability];
        return level;
    }

    /// <summary>Switches goals with a count on or off: they are on if the count isn't 0.</summary>
    public void FollowCounts()
    {
        // A null list counts as empty. The flags set below have no switch among the rules, so the
        // counts alone decide them, and values set by hand are overwritten.
        static bool Any(int[]? counts) => counts?.Any(static n => n > 0) == true;
        isClearNormalBlockGame = Any(numToGet);
        isClearBlockerGame = Any(blockers);
        isCollectSinkerGame = Any(sinkers);
        (isClearFixedMultiBlocker, isClearClimberGame) = (fixedMultiBlockerTargetCount > 0, climberTargetCount > 0);
        // Super hard includes hard. Taking super hard away leaves the level hard, since this only
        // ever switches on.
        isHardLevel |= isSuperHardLevel;
    }

    /// <summary>
    /// Looks only at the cells that a board can have. A level without panels gives false, as null
    /// isn't equal to true.
    /// </summary>
    public static bool HasPanel(Level level, int panelNumber) =>
        level.panels?.Take(LevelEditorPage.MaxCellCount).Contains(panelNumber) == true;

    public GAME_MODE Mode => isTimerGame ? GAME_MODE.TIMER : GAME_MODE.MOVE;

    /// <summary>Sets the scores for the three stars, from what there is to clear.</summary>
    public void CalculateAutoScore()
    {
        // Outside a page, or if the page makes no board, the scores stay as they are. Both
        // magnifications are passed on for the second and third star.
        if (Object.GetInParents<LevelEditorPage>()?.MakeBoard() is { } board)
            (scoreToReach, scoreMilestone2, scoreMilestone3) = StarScoreCalculator.GetScores(board, magnification2, magnification3);
    }

    // ---- Presets ----

    /// <summary>Named lists of weights that levels share.</summary>
    public ProbabilityPreset Preset
    {
        get
        {
            // Loaded once and kept, so all callers share the same entries and must copy weights
            // before they change them.
            if (preset != null) return preset;
            var isThere = new JsonResourceLoader<ProbabilityPreset>("winningConditionPreset", new()).TryLoad(out preset);
            Debugger.Assert(isThere, "");
            // Fills the lists of names before the preset is handed out for the first time.
            preset.Init();
            return preset;
        }
    }

    /// <summary>Mixtures of colours that go well together.</summary>
    public WinningConditionsEditorSettings Settings
    {
        get
        {
            // Kept after loading, like the preset. The path must be set before the first use.
            if (wcEditorSettings == null)
                new JsonResourceLoader<WinningConditionsEditorSettings>(wcEditorSettingPath!, new()).TryLoad(out wcEditorSettings);
            return wcEditorSettings;
        }
    }

    /// <summary>
    /// Gives the plain index, -1 for no match, whereas the rules made by `Ready` add 1 to make room
    /// for "own".
    /// </summary>
    public int GetRegenPieceConvertProbabilityIdx(int[] probability) =>
        ProbabilityPreset.Find(Preset.regenPieceConvertProbability, probability);

    public sealed class WinningConditionsEditorSettings
    {
        /// <summary>
        /// One row for each mixture, with weights in the order of the colours. While it is empty,
        /// the `Mixture` rule offers only "own".
        /// </summary>
        public int[][] typeProbabilities = [];
    }

    public sealed class ProbabilityPreset
    {
        public sealed class Entry
        {
            public string name = "";
            /// <summary>
            /// The layout depends on the list that holds the entry: for
            /// `randomchangerConvertProbability` one weight for each outcome, for
            /// `specificBlockGenerate` kinds and weights by turns.
            /// </summary>
            public int[] prob = [];
        }

        public List<Entry> randomchangerConvertProbability = [], cavebossAttackProbability = [];
        public List<Entry> regenPieceConvertProbability = [], specificBlockGenerate = [];
        /// <summary>
        /// Derived from the entries by `Init`, in the same order, so an index fits both lists.
        /// </summary>
        public List<string> randomchangerConvertProbabilityNames = [], cavebossAttackProbabilityNames = [];
        public List<string> regenPieceConvertProbabilityNames = [], specificBlockGenerateNames = [];
        public int randomchangerConvertProbabilityIdx, cavebossAttackProbabilityIdx, regenPieceConvertProbabilityIdx;
        public int specificBlockGenerateIdx;

        /// <summary>
        /// Builds the names anew each time, so it can run again and must do so if entries are added
        /// or renamed.
        /// </summary>
        public void Init()
        {
            static List<string> Names(List<Entry> entries) => [.. entries.Select(static e => e.name)];
            randomchangerConvertProbabilityNames = Names(randomchangerConvertProbability);
            cavebossAttackProbabilityNames = Names(cavebossAttackProbability);
            regenPieceConvertProbabilityNames = Names(regenPieceConvertProbability);
            specificBlockGenerateNames = Names(specificBlockGenerate);
        }

        /// <summary>Index of the first entry with these weights, or -1.</summary>
        public static int Find(List<Entry> entries, int[]? probability) =>
            probability == null ? -1 : entries.FindIndex(e => e.prob.SequenceEqual(probability));

        /// <summary>
        /// `Find` gives -1 for weights of the developer's own, which becomes 0 here. An index of 0
        /// can thus mean the first entry or no match at all, and only `Find` tells them apart.
        /// </summary>
        public void UpdateIdx(EditWinningConditions target)
        {
            randomchangerConvertProbabilityIdx = Math.Max(0, Find(randomchangerConvertProbability, target.randomchangerConvertProbability));
            cavebossAttackProbabilityIdx = Math.Max(0, Find(cavebossAttackProbability, target.cavebossAttackProbability));
            specificBlockGenerateIdx = Math.Max(0, Find(specificBlockGenerate, target.specificBlockGenerate));
        }
    }
}
