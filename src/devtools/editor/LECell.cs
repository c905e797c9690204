/*
 * Holds the state of one board cell, converts it to and from the arrays of a level, and turns
 * pointer and wheel input into changes of it. The pointer hands a cell to the brush or, for paths,
 * to LEHelper, which calls back into the cell as the path grows. The wheel adjusts numbers and
 * belts already on the cell. TakeFrom fills only the fields, so drawing has to follow it, and
 * AddTo reads the same fields back into a level. Both need the level's main arrays to exist.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>One cell of the board in the editor: what the level says of it, and the brush that changes it.</summary>
public sealed partial class LECell : Component, IPointerEnter, IPointerLeave, IHover, IWheel
{
    internal const int Burst = PanelIds.Tap, Tree = PanelIds.Tree, Switch = PanelIds.Switch, Shelf = PanelIds.Shelf;
    internal const int Scroll = PanelIds.Scroll, Lamp = PanelIds.Lamp, BeltItem = 62;
    internal const int ClockwiseItem = 56, CounterclockwiseItem = 57;
    /// <summary>
    /// Means "nothing" where 0 is a real value: a strength or backlayer that isn't set, or an index
    /// outside a group.
    /// </summary>
    const int None = -1;

    public int Index { get; private set; }
    public Point PT { get; private set; }
    public int X => PT.x;
    public int Y => PT.y;

    // ---- What the level says ----

    public int panelIndex, pStrength = None, backlayers = None, pieceIndex, colorIndex;
    /// <summary>
    /// Each is empty when the cell has no such thing. Code tests the length of `conveyorInfo` to
    /// find a belt, so it must not be filled with a placeholder.
    /// </summary>
    public string panelInfo = "", conveyorInfo = "", magicScrollInfo = "";
    public bool startPiece = true, hasTreaserGoal, hasPenguinSpawn, isMouseOver;
    public int portalType, switchPanelGroupIndex;
    public LevelEditorPage? leScene;

    /// <summary>
    /// Setting one of these four numbers also updates its label, so the picture can't lag behind
    /// the value. Assign the property and leave the label alone.
    /// </summary>
    public int portalIndex { get; set => Show(portalIndexLabel, field = value); }
    public int fallbackTime { get; set => Show(fallbackTimeLabel, field = value); }
    public int conveyorPortalIndex { get; set => Show(conveyorPortalIndexLabel, field = value); }
    public int switchPanelIndex { get; set => Show(switchPanelIndexLabel, field = value); }

    /// <summary>
    /// Numbers of 0 or less hide the label, so 0 serves as "no number" for all four properties.
    /// </summary>
    static void Show(Label label, int value) => (label.Active, label.Text) = (value > 0, value > 0 ? $"{value}" : "");

    // ---- Questions ----

    public bool CanPlacePiece => Kinds.Panel(panelIndex) is { HoldsPiece: true };
    public bool IsTimeBomb => Kinds.Piece(pieceIndex) is { CountsDown: true };
    public bool IsIceBrick => Kinds.Piece(pieceIndex) is { Cover: not null };
    public bool IsColorIcing => panelIndex == PanelIds.ColorBook;
    public bool IsCookieCutter => panelIndex == PanelIds.Mould;
    public bool IsJamJar => panelIndex == PanelIds.Case;
    /// <summary>
    /// The four quarters have consecutive panel numbers, from Burst for the lower left up to 25 for
    /// the upper right. The other large panels keep one number and store the part in `panelInfo`.
    /// </summary>
    public bool IsBurstCakePanel => panelIndex is >= Burst and <= 25;
    public bool IsCakePanel => panelIndex is >= 18 and <= 21;
    public bool IsLampPanel => panelIndex == Lamp;
    public bool IsMagicScroll => panelIndex == Scroll;
    public bool IsSwitchPanel => panelIndex == Switch;
    public bool IsPortal => portalType != 0;
    /// <summary>
    /// Goes by the picture, not by `conveyorInfo`. A cell that the belt brush has just touched has
    /// a picture but no info yet, so this is true while `Conveyor` is null.
    /// </summary>
    public bool IsConveyor => conveyorImg.Sprite != null;

    // Whether `colorIndex` is the colour of the panel. Then the piece above it has none.
    bool HasPanelColor => Kinds.Panel(panelIndex) is { HasColor: true };

    /// <summary>The index of a piece among the treasures, or -1 for other pieces. `GetBlockerIndex` is the same for blockers.</summary>
    public static int GetTreasureIndex(int pieceIndex) => pieceIndex is >= 8 and <= 12 ? pieceIndex - 8 : None;
    public static int GetBlockerIndex(int pieceIndex) => pieceIndex is 26 or 27 ? pieceIndex - 26 : None;

    /// <summary>
    /// Joins separate ranges of panel numbers into one run from 0 to 8: 11 gives 0, 17 gives 6, 32
    /// gives 7 and 33 gives 8.
    /// </summary>
    public int GetCreatorPanelIndex => panelIndex switch { >= 11 and <= 17 => panelIndex - 11, 32 => 7, 33 => 8, _ => None };
    public int GetCreatorPanelIndexWithout33 => panelIndex == 33 ? None : GetCreatorPanelIndex;
    public static int GetPieceIndex(int pieceIndex) => pieceIndex;

    /// <summary>Which part of a tap's picture one of its four cells shows. From 0: upper right, upper left, lower left, lower right.</summary>
    public static int GetBurstCakeImageIdx(int panelIndex) => panelIndex switch { 22 => 2, 23 => 3, 24 => 1, _ => 0 };

    /// <summary>
    /// Writes into the given level and returns that same object.
    /// </summary>
    public Level.GameData AddTo(Level.GameData level)
    {
        // Y counts upwards, but a level's arrays begin with the top row, so the row is flipped:
        // the highest Y lands in row 0. TakeFrom uses the same formula, and the two must change
        // together. `LEHelper.Cells` isn't flipped.
        var i = X + LevelEditorPage.BoardWidth * (LevelEditorPage.BoardWidth - 1 - Y);
        level.panels![i] = panelIndex;
        // A switch has no layers and stores its group here instead. A panel without a number gets
        // 1, and an unset strength of -1 also becomes 1.
        level.strengths![i] = IsSwitchPanel ? Math.Max(1, switchPanelGroupIndex) : CanHaveLayers ? Math.Max(1, pStrength) : 1;
        level.backlayers![i] = backlayers;
        level.pieces![i] = pieceIndex;
        level.colors![i] = colorIndex;
        level.panelInfos![i] = panelInfo;
        level.conveyorInfos![i] = conveyorInfo;
        // The optional arrays are created by the first cell that differs from the default, and
        // stay null if none does. TakeFrom reads null as that same default.
        if (!startPiece) (level.startPieces ??= All(true))[i] = false;
        if (fallbackTime > 0) (level.fallBackTime ??= All(0))[i] = fallbackTime;
        if (portalType > 0) ((level.portalTypes ??= All(0))[i], (level.portalIndices ??= All(0))[i]) = (portalType, portalIndex);
        if (magicScrollInfo.Length > 0) (level.magicScrollInfos ??= All(""))[i] = magicScrollInfo;
        // Marks are stored as a flat list of coordinates, x then y for each cell: marks at (2, 3)
        // and (4, 0) give 2, 3, 4, 0.
        if (hasTreaserGoal) level.sinkerGoal = [.. level.sinkerGoal ?? [], X, Y];
        if (hasPenguinSpawn) level.climberSpawn = [.. level.climberSpawn ?? [], X, Y];
        return level;
    }

    /// <summary>
    /// Always covers the whole board, so that cells which never write to the array still have a
    /// valid default in it.
    /// </summary>
    static T[] All<T>(T value) => [.. Enumerable.Repeat(value, LevelEditorPage.MaxCellCount)];

    /// <summary>Takes what a level says of this cell, without drawing it yet.</summary>
    public void TakeFrom(Level.GameData level)
    {
        var i = X + LevelEditorPage.BoardWidth * (LevelEditorPage.BoardWidth - 1 - Y);
        static bool Holds(int[]? places, int x, int y) =>
            places != null && Enumerable.Range(0, places.Length / 2).Any(n => places[2 * n] == x && places[2 * n + 1] == y);
        // Has to come first. The belt's portal number and the switch's two numbers aren't read
        // below, so without this they would keep the values of the level shown before.
        ResetAllData();
        panelIndex = level.panels![i];
        pStrength = level.strengths![i];
        backlayers = level.backlayers![i];
        pieceIndex = level.pieces![i];
        colorIndex = level.colors![i];
        panelInfo = level.panelInfos![i];
        conveyorInfo = level.conveyorInfos![i];
        magicScrollInfo = level.magicScrollInfos?[i] ?? "";
        startPiece = level.startPieces?[i] != false;
        hasTreaserGoal = Holds(level.sinkerGoal, X, Y);
        hasPenguinSpawn = Holds(level.climberSpawn, X, Y);
        portalType = level.portalTypes?[i] ?? 0;
        portalIndex = level.portalIndices?[i] ?? 0;
        fallbackTime = level.fallBackTime?[i] ?? 0;
    }

    bool CanHaveLayers => Kinds.Panel(panelIndex) is { HasNumber: true };

    // ---- The pointer ----

    /// <summary>Called when the pressed pointer comes over the cell: the brush paints it.</summary>
    public void OnPointerEnter(PointerEvent e)
    {
        isMouseOver = true;
        if (LEHelper.CurrentItem is not { } item || leScene is { IsPaintable: false }) return;
        // Follow calls UpdateCell itself for cells new to the path. Something large covers four
        // cells, so it isn't painted again on a cell that the page reports as painted.
        if (item.IsPath) LEHelper.Follow(this);
        else if (!item.IsLarge || leScene?.IsPainted(this) != true) UpdateCell();
        Debugger.Verbose($"{item.Type} {item.Index}");
        // Must come after painting, because IsTimeBomb looks at the piece that UpdateCell has just
        // set. UpdatePiece leaves the time of a bomb to this line.
        if (IsTimeBomb && item.Type == LEItem.TYPE.PIECE) fallbackTime = item.PassParameter;
        leScene?.OnPainted(this);
    }

    public void OnPointerLeave(PointerEvent e) => isMouseOver = false;
    public void OnHover(bool isOver)
    {
        isMouseOver = isOver;
        // Clears the selection only if it's still this cell. Otherwise a late leave would wipe out
        // the neighbour that the pointer has already entered.
        if (isOver) LEHelper.SelectedCell = this;
        else if (LEHelper.SelectedCell == this) LEHelper.SelectedCell = null;
        leScene?.ShowPlace();
    }

    public void OnWheel(PointerEvent e)
    {
        // Without this a purely sideways scroll would count as -1.
        if (e.Delta.Y == 0) return;
        var by = e.Delta.Y < 0 ? 1 : -1;
        // A bomb or a portal above a belt comes first. With Control the wheel is the belt's.
        var isForBelt = IsConveyor && Holds(Key.Control);
        if (!isForBelt) TrackingMouseWheel(by);
        if (isForBelt || !IsTimeBomb && !IsPortal) TrackingConveyorDrawing(by);
        leScene?.OnChanged();
    }

    static bool Holds(Key key) => Input.Current.IsKeyHeld(key);

    // Changes the moves of a bomb, a switch's place in its group (with Alt and S), or a portal's number. If there's a bomb
    // and a portal, the bomb needs Alt.
    void TrackingMouseWheel(int by)
    {
        if (IsTimeBomb && (Holds(Key.Alt) || !IsPortal)) ChangeFallbackTime(by);
        else if (IsSwitchPanel && Holds(Key.Alt) && Holds(Key.S))
        {
            switchPanelIndex = Math.Max(0, switchPanelIndex + by);
            TrackingSwitchPanel();
        }
        else if (IsPortal)
        {
            portalIndex = Math.Max(1, portalIndex + by);
            DrawBelow();
        }
    }

    public void ChangeFallbackTime(int amount)
    {
        if (IsTimeBomb) fallbackTime = Math.Max(0, fallbackTime + amount);
    }

    /// <summary>
    /// Only `panelInfo` carries the place in the group into the level, so this must run after
    /// either number changes.
    /// </summary>
    public void TrackingSwitchPanel() => panelInfo = InfoText.Write(new SwitchPanel.Info(switchPanelGroupIndex, switchPanelIndex));

    // Turns a belt's open end, or with Control changes its portal number.
    void TrackingConveyorDrawing(int by)
    {
        // Both checks are needed: a belt cell can have its picture before it has any info.
        if (!IsConveyor || Holds(Key.Alt) || Conveyor is not { } info) return;
        info = info with { ImageType = ConveyorControl.IMAGE_TYPE.DEFAULT };
        var isEnd = info.Type == ConveyorControl.TYPE.END;
        if (info.Type == ConveyorControl.TYPE.MIDDLE)
        {
            if (Holds(Key.Control)) conveyorPortalIndex = 0;
            return;
        }
        // Directions run left, down, right, up, from 0 to 3, and the remainder leads from up back
        // to left.
        static ConveyorControl.DIRECTION Next(ConveyorControl.DIRECTION way) => (ConveyorControl.DIRECTION)(((int)way + 1) % 4);
        if (Holds(Key.Control)) DrawConveyor(info with { PortalIndex = Math.Max(0, conveyorPortalIndex + by) });
        else DrawConveyor(isEnd ? info with { Out = Next(info.Out) } : info with { In = Next(info.In) });
        CheckConnectedConveyor();
    }

    // Two belts whose ends face each other become one.
    void CheckConnectedConveyor()
    {
        if (Conveyor is not { } info) return;
        // The open side is where an end leads out or where a beginning comes in.
        var (isEnd, way) = (info.Type == ConveyorControl.TYPE.END, (int)(info.Type == ConveyorControl.TYPE.END ? info.Out : info.In));
        if (LEHelper.Beside(this, way) is not { Conveyor: { } other } next
                || other.Type != (isEnd ? ConveyorControl.TYPE.BEGIN : ConveyorControl.TYPE.END))
            return;
        // Opposite directions differ by 2. If this end leads out to the right (2), the neighbour
        // must come in from the left: (2 + 2) % 4 = 0.
        if ((int)(isEnd ? other.In : other.Out) != (way + 2) % 4) return;
        DrawConveyor(info with { Type = ConveyorControl.TYPE.MIDDLE, PortalIndex = 0 });
        next.DrawConveyor(other with { Type = ConveyorControl.TYPE.MIDDLE });
    }

    public void TrackingEraser()
    {
        Remove();
        leScene?.OnChanged();
    }
}
