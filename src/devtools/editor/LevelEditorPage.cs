using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.CheatPad;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The page on which developers draw levels: the board, the palette and the rules. They can try the level at any moment.</summary>
public sealed partial class LevelEditorPage : PageHandler
{
    public const int BoardWidth = 9, MaxCellCount = 81;
    public const float CELL_GAP_DISTANCE = 66.6f, KEYBOARD_INPUT_DELAY = .4f;

    public readonly Point boardSize = new(BoardWidth, BoardWidth);
    public Camera cam = null!;

    /// <summary>`curtain` covers the page while the variants of a brush are open. A click on it closes them.</summary>
    public Element curtain = null!, cellContainer = null!;
    public Func<Element> cellMold = LECell.Make;

    /// <summary>The switches for the columns into which jewels, keys and blockers fall. They are shown among the rules.</summary>
    public Toggle[] defaultSpawnToggles = [], treasureSpawnToggles = [], blockerSpawnToggles = [];

    /// <summary>The brushes for pieces and panels, by the numbers of their kinds. Kinds without a brush are null.</summary>
    public LEItem?[] pieces = [], panels = [];
    public LEItem? shade, etc, vacant;
    public LEItem[] portal = [];
    public EditLevelConditions conditions = null!;
    public EditWinningConditions winningConditions = null!;
    public Label levelInfoLabel = null!, levelNumLabel = null!;
    public readonly List<LECell> cells = [];
    public readonly List<LEItem> tools = [];
    public Level level = new();

    int levelIdx;
    bool needContinuousKey;
    float inputHoldSec;

    public static LevelEditorPage? Instance => World.Current.Get<State>().Page;

    protected override void OnWake()
    {
        World.Get<State>().Page ??= this;
        LEHelper.Cells.Clear();
        for (var i = 0; i < MaxCellCount; i++)
        {
            var view = cellMold();
            view.Position = new Vector2(i % BoardWidth - BoardWidth / 2, i / BoardWidth - BoardWidth / 2) * CELL_GAP_DISTANCE;
            cellContainer.Add(view);
            var cell = view.Require<LECell>();
            cell.leScene = this;
            cell.Init(i);
            cells.Add(cell);
        }
        LEHelper.Cells.AddRange(cells);
        TurnTo(0);
        LevelTexts.Current?.Serve(this);
    }

    protected override void OnDestroy()
    {
        if (World.Get<State>().Page == this) World.Get<State>().Page = null;
    }

    public int LevelIdx
    {
        get => levelIdx;
        set
        {
            levelIdx = conditions.levelIndex = value;
            Debugger.Verbose($"LevelIdx : {value}");
        }
    }

    // ---- Entering and leaving ----

    /// <summary>Shows the level in `param`, or else what the last visit left.</summary>
    public override void OnWillEnter(object? param)
    {
        MasterOverlay.SetMode(MasterOverlay.OverlayMode.Hide);
        LendRightButton(true);
        (asksOtherwise, ApplicationEvents.Current.AsksBeforeClosing) = (ApplicationEvents.Current.AsksBeforeClosing, AsksBeforeClosing);
        if (LEHelper.CurrentItem == null)
        {
            LEHelper.CurrentItem = tools[0];
            tools[0].Switch.IsOn = true;
        }
        if (param is Level wanted) Enter(wanted.ThemeId ?? "", wanted.Index + 1);
        else if (levelIdx == 0) Load(conditions.themeID, 1);
    }

    // Opens a level. Unsaved changes of the last visit stay if it's the same level. Otherwise the developer is asked first.
    void Enter(string theme, int number)
    {
        if (!IsChanged) Load(theme, number);
        else if ((theme, number) != (conditions.themeID, levelIdx)) Flow.Run(this, async () =>
        {
            await Wait.Until(static () => !PageManager.IsChanging);
            Open(theme, number);
        });
    }

    /// <summary>Leaves the page again if no level could be loaded: players' packages hold no texts, and a single one can be missing.</summary>
    public override void OnDidEnter(object? param)
    {
        if (levelIdx > 0) return;
        if (LevelTexts.Current == null) Say("The texts of the levels aren't here: start the game with ./play.");
        Flow.Run(this, static async () =>
        {
            await Wait.Until(static () => !PageManager.IsChanging);
            PageManager.Change("LevelPage");
        });
    }

    public override void OnWillLeave()
    {
        trial.End();
        LendRightButton(false);
        ApplicationEvents.Current.AsksBeforeClosing = asksOtherwise;
    }

    // What the game asks before the window closes while another page is open.
    Func<bool>? asksOtherwise;

    // Asks before the window closes with unsaved changes. If it's closed once more, no question follows.
    bool AsksBeforeClosing()
    {
        if (!IsChanged || PopupManager.CurrentPopup is KeepChangesPopup) return false;
        Flow.Run(this, async () =>
        {
            if (await MayLeaveLevel()) ApplicationEvents.Current.CloseWindow?.Invoke();
        });
        return true;
    }

    // While this page is open, the right mouse button erases instead of opening the developers' pad.
    static void LendRightButton(bool isLent)
    {
        if (CheatPadManager.Instance.CheatPadObject != null) CheatPadManager.Instance.ActivateGestureDetector(!isLent);
    }

    public override void OnEscape() => Flow.Run(this, GoBack);

    // Closes what lies above the board. If nothing does, leaves the page.
    async Task GoBack()
    {
        if (trial.IsOn) trial.End();
        else if (chooser.Active) ShowChooser(false);
        else if (curtain.Active) HideVariants();
        else if (await MayLeaveLevel()) PageManager.Change("LevelPage");
    }

    // ---- Levels ----

    public void Load(string theme, int number) => conditions.LoadLevel(number, theme, true);

    /// <summary>The level as it was when it was opened or last saved.</summary>
    public LevelSheet? Saved { get; private set; }

    /// <summary>The level's name and idea, which its text has in its first lines.</summary>
    public string Title = "", Idea = "";

    /// <summary>Shows a level from its text.</summary>
    public void Show(LevelSheet sheet)
    {
        trial.End();
        level.editModeData = sheet.Board;
        (conditions.themeID, LevelIdx, Title, Idea) = (sheet.Theme, sheet.Number, sheet.Name, sheet.Idea);
        winningConditions.SetConditionsInspector(level);
        conditions.author = level.author;
        conditions.isHardLevel = level.isHardLevel;
        conditions.isSuperHardLevel = level.isSuperHardLevel;
        TakeCells(sheet.Board);
        conditions.Repaint();
        OnSaved();
        Check();
    }

    void TakeCells(Level.GameData board)
    {
        foreach (var cell in cells)
        {
            cell.TakeFrom(board);
            cell.UpdateForLoadedLevelData();
        }
    }

    /// <summary>Remembers the level as it is now, since its text is the same.</summary>
    public void OnSaved()
    {
        var now = Sheet;
        Saved = now with { Board = DataBuilder.Decode<Level.GameData>(DataBuilder.Encode(now.Board)) };
        ShowState(now);
    }

    public LevelSheet Sheet => new(conditions.themeID, levelIdx, Title, Idea, MakeBoard());

    public bool IsChanged => Saved != null && HasChanged(Sheet);

    /// <summary>Whether `now` says something else than `Saved`.</summary>
    public bool HasChanged(LevelSheet now) =>
        Saved != null && (now.Name != Saved.Name || now.Idea != Saved.Idea || !CompareLevelGameData(now.Board, Saved.Board));

    /// <summary>The board as it's seen, with its rules.</summary>
    public Level.GameData MakeBoard()
    {
        var board = level.editModeData!.Copy();
        static T[] All<T>(T value) => [.. Enumerable.Repeat(value, MaxCellCount)];
        board.panels = All(0);
        board.strengths = All(1);
        board.backlayers = All(-1);
        board.pieces = All(0);
        board.colors = All(0);
        board.panelInfos = All("");
        board.conveyorInfos = All("");
        board.startPieces = null;
        board.fallBackTime = board.portalTypes = board.portalIndices = board.sinkerGoal = board.climberSpawn = null;
        board.magicScrollInfos = null;
        // Cells are added in the order of the level's files, from the top row down.
        for (var y = BoardWidth - 1; y >= 0; y--)
            for (var x = 0; x < BoardWidth; x++) cells[x + BoardWidth * y].AddTo(board);
        winningConditions.GetConditionsInspector(Over(board));
        return board;
    }

    // Wraps a board into a level, for methods that need one. It's always the same object, as `ContextPool` keeps every level made.
    static Level Over(Level.GameData board)
    {
        var over = World.Current.Get<State>().Over;
        over.editModeData = board;
        return over;
    }

    /// <summary>The board as it is after the page has loaded it: rules that its text leaves out have their default values.</summary>
    public static Level.GameData Normal(Level.GameData board)
    {
        var (inspector, level) = (new EditWinningConditions(), Over(board.Copy()));
        inspector.SetConditionsInspector(level);
        return inspector.GetConditionsInspector(level).editModeData!;
    }

    // ---- Saving ----

    /// <summary>Saves the level, unless it has a fault that the build would refuse.</summary>
    public void Save()
    {
        if (IsSound() && Reaches(() => conditions.SaveLevel(levelIdx, conditions.themeID)) && !IsChanged)
            Say($"Level {levelIdx} is saved.");
    }

    /// <summary>Saves the level as a new draft, beside the game's own levels, and opens that.</summary>
    public void SaveNew()
    {
        if (IsSound() && LevelTexts.Current is { } texts) Reaches(() => conditions.SaveNewLevel(texts.NextDraft, LevelTexts.Drafts));
    }

    // Runs `save`. If the disk refuses, tells the developer why and returns false.
    static bool Reaches(Action save)
    {
        try
        {
            save();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Say($"It can't be saved: {e.Message}");
            return false;
        }
    }

    bool IsSound()
    {
        Check();
        if (Faults.Count == 0) return true;
        note.PunchScale(new Vector2(.06f), .3);
        return false;
    }

    /// <summary>Turns all cells into holes. The rules and goals stay.</summary>
    public void Clear()
    {
        foreach (var cell in cells)
        {
            cell.RemovePortal();
            cell.RemoveAll();
        }
        leaves.Selected = Palette.Leaves.Length - 1;
        Check();
    }

    /// <summary>Drops all changes, and reads the level's text again.</summary>
    public void Reload() => Load(conditions.themeID, levelIdx);

    // Whether another level may replace this one. With unsaved changes, the developer is asked.
    async Task<bool> MayLeaveLevel()
    {
        if (!IsChanged) return true;
        switch (await KeepChangesPopup.Ask("This level isn't saved yet."))
        {
            case KeepChanges.Save:
                Save();
                return !IsChanged;
            case KeepChanges.Drop:
                Reload();
                return true;
            default: return false;
        }
    }

    void Open(string theme, int number) => Flow.Run(this, async () =>
    {
        if (!await MayLeaveLevel()) return;
        ShowChooser(false);
        Load(theme, number);
    });

    // ---- What is wrong ----

    public IReadOnlyList<LevelFault> Faults { get; private set; } = [];

    /// <summary>
    /// Writes the level as a text and reads that again, to find its faults. The cells take over what follows from the whole board,
    /// such as how belts join.
    /// </summary>
    public void Check()
    {
        isStale = false;
        if (LevelTexts.Current is not { } texts) return;
        var sheet = Sheet;
        (var read, Faults) = texts.Read(sheet);
        if (!Faults.Any(static f => f.About is "belts" or "scrolls" or "panels")) TakeJoints(read);
        foreach (var cell in cells) cell.ActiveSelection(false);
        foreach (var fault in Faults)
            if (fault.Cell >= 0) LEHelper.At(fault.Cell % BoardWidth, BoardWidth - 1 - fault.Cell / BoardWidth)?.ActiveSelection(true);
        ShowState(sheet);
    }

    void TakeJoints(Level.GameData read)
    {
        foreach (var cell in cells)
        {
            var i = cell.X + BoardWidth * (BoardWidth - 1 - cell.Y);
            var panel = read.panelInfos![i];
            var belt = read.conveyorInfos![i];
            var scroll = read.magicScrollInfos?[i] ?? "";
            if ((panel, belt, scroll) == (cell.panelInfo, cell.conveyorInfo, cell.magicScrollInfo)) continue;
            (cell.panelInfo, cell.conveyorInfo, cell.magicScrollInfo) = (panel, belt, scroll);
            cell.UpdateForLoadedLevelData();
        }
    }

    // ---- Painting ----

    readonly HashSet<LECell> painted = [];
    bool isStale;
    Vector2? eraser;

    public bool IsPaintable => !curtain.Active && !trial.IsOn && PopupManager.CurrentPopup == null;

    /// <summary>Whether this stroke has already painted the cell. Something large isn't painted over itself.</summary>
    public bool IsPainted(LECell cell) => painted.Contains(cell);

    public void OnPainted(LECell cell)
    {
        painted.Add(cell);
        if (LEHelper.CurrentItem is { IsLarge: true } item)
            foreach (var (x, y) in new[] { (1, 0), (0, 1), (1, 1) })
                if ((item.IsPlate ? LEHelper.At(cell.X - x, cell.Y - y) : LEHelper.At(cell.X + x, cell.Y + y)) is { } part)
                    painted.Add(part);
        OnChanged();
    }

    public void OnChanged() => isStale = true;

    protected override void OnUpdate()
    {
        Erase();
        var isDrawing = Input.Current.IsPointerDown && painted.Count > 0 || eraser != null;
        if (!isDrawing && (painted.Count > 0 || isStale)) EndStroke();
        TurnPages();
    }

    /// <summary>Ends the stroke and any path that it draws. Called when the mouse button is released, wherever the pointer is.</summary>
    public void EndStroke()
    {
        painted.Clear();
        LEHelper.EndDrawing();
        if (winningConditions.isAutoScoreGame) winningConditions.CalculateAutoScore();
        Check();
    }

    // Erases while the right mouse button is held, also the cells that a fast mouse has jumped over.
    void Erase()
    {
        if (!Input.Current.IsSecondaryDown || !IsPaintable || chooser.Active || rules.Active)
        {
            eraser = null;
            return;
        }
        var (from, to) = (eraser ?? Input.Current.Pointer, Input.Current.Pointer);
        eraser = to;
        var steps = 1 + (int)(Vector2.Distance(from, to) / (CELL_GAP_DISTANCE / 4));
        LECell? last = null;
        for (var i = 1; i <= steps; i++)
            if (CellAt(Vector2.Lerp(from, to, (float)i / steps)) is { } cell && cell != last) (last = cell).TrackingEraser();
    }

    public LECell? CellAt(Vector2 place)
    {
        var at = cellContainer.ToLocal(place) / CELL_GAP_DISTANCE + new Vector2(BoardWidth / 2f);
        return LEHelper.At((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y));
    }

    // Page up and page down go through the levels, on and on while they're held.
    void TurnPages()
    {
        var input = Input.Current;
        var by = input.IsTyping || trial.IsOn || PopupManager.CurrentPopup != null ? 0
            : input.IsKeyHeld(Key.PageDown) ? 1
            : input.IsKeyHeld(Key.PageUp) ? -1
            : 0;
        if (by == 0)
        {
            (needContinuousKey, inputHoldSec) = (false, 0);
            return;
        }
        inputHoldSec += 1f / Clock.TicksPerSecond;
        if (needContinuousKey && inputHoldSec < KEYBOARD_INPUT_DELAY) return;
        (needContinuousKey, inputHoldSec) = (true, 0);
        if (levelIdx + by > 0 && !IsChanged) conditions.LoadLevel(levelIdx + by, conditions.themeID, false);
    }

    sealed class State
    {
        public readonly Level Over = new();
        public LevelEditorPage? Page;
    }
}
