using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using static Glintmoor.Game.Boards.Engine.ConveyorControl;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The part that paints and erases the cell.</summary>
public sealed partial class LECell
{
    LevelEditorPage palette => leScene!;

    public void UpdateCell()
    {
        if (LEHelper.CurrentItem is not { } item) return;
        switch (item.Type)
        {
            case LEItem.TYPE.PIECE: UpdatePiece(item); break;
            case LEItem.TYPE.PANEL: UpdatePanel(item); break;
            case LEItem.TYPE.SHADE: UpdateShade(item); break;
            case LEItem.TYPE.ETC: UpdateETC(item); break;
            case LEItem.TYPE.PORTAL: UpdatePortal(item); break;
            case LEItem.TYPE.CONVEYOR: UpdateConveyor(item); break;
        }
    }

    void UpdatePiece(LEItem item)
    {
        if (!CanPlacePiece) return;
        startPiece = item.Index >= 0;
        // On a panel, such as a chain, `pStrength` is the number of the panel's layers and stays.
        if (panelIndex == 0) pStrength = (int)item.Strength;
        (pieceIndex, colorIndex) = (Math.Max(0, item.Index), Math.Max(0, (int)item.Color));
        if (!IsTimeBomb) fallbackTime = 0;
        DrawPiece();
        UpdateImageActive();
    }

    // ---- Panels ----

    void UpdatePanel(LEItem item)
    {
        // At the edge there's no room for something large.
        if (item.IsLarge && Four.Contains(null)) return;
        RemoveWhole();
        panelInfo = magicScrollInfo = "";
        switch (item.Index)
        {
            case 0:
                RemovePanel();
                (panelIndex, startPiece, pStrength) = (0, true, (int)item.Strength);
                break;
            case 1 or 2:
                // Holes and walls can't hold anything else.
                RemoveShade();
                RemoveETC();
                RemovePortal();
                RemoveConveyor();
                ResetPanel(item.Index);
                break;
            case Burst or Tree or Shelf:
                RemovePanel();
                MakeWhole(item);
                break;
            default:
                RemovePanel();
                (panelIndex, pStrength) = (item.Index, (int)item.Strength);
                if (item.HasColor) colorIndex = Math.Max(0, (int)item.Color);
                break;
        }
        if (IsSwitchPanel)
        {
            switchPanelGroupIndex = Math.Max(1, item.SwitchPanelGroupIndex);
            TrackingSwitchPanel();
        }
        if (!CanPlacePiece) ResetPiece();
        UpdateForLoadedLevelData();
    }

    // The four cells of something large: this one at the lower left, then right, above, and above right.
    IEnumerable<LECell> Four => [this, LEHelper.At(X + 1, Y)!, LEHelper.At(X, Y + 1)!, LEHelper.At(X + 1, Y + 1)!];

    void MakeWhole(LEItem item)
    {
        foreach (var (part, cell) in Four.Index())
            cell.Set2X2PanelData(
                item.Index == Burst ? Burst + part : item.Index,
                (int)item.Strength,
                item.Index == Burst ? "" : InfoText.Write(new PancakeFountainPlatePanel.Info(part)));
    }

    void Set2X2PanelData(int index, int strength, string infoString)
    {
        RemoveWhole();
        RemovePanel();
        (panelIndex, pStrength, panelInfo) = (index, strength, infoString);
        ResetPiece();
        UpdateForLoadedLevelData();
    }

    // Which of the four parts of something large the cell shows; -1 for none.
    int LargePart => IsBurstCakePanel ? panelIndex - Burst
        : panelIndex is Tree or Shelf ? InfoText.Read<PancakeFountainPlatePanel.Info>(panelInfo)?.Index ?? 0
        : None;

    // If the cell shows a part of something large, removes that from all four cells.
    void RemoveWhole()
    {
        var part = LargePart;
        if (part < 0 || LEHelper.At(X - part % 2, Y - part / 2) is not { } root) return;
        foreach (var cell in root.Four.OfType<LECell>().Where(c => c.LargePart >= 0).ToArray())
        {
            cell.RemovePanel();
            cell.UpdateForLoadedLevelData();
        }
    }

    // ---- Stones, marks, portals ----

    void UpdateShade(LEItem item)
    {
        if (panelIndex is 1 or 2) return;
        backlayers = (int)item.Shaded;
        DrawBelow();
    }

    // Sets the cell's mark: keys go here, or butterflies come from here. It can only have one.
    void UpdateETC(LEItem item)
    {
        if (panelIndex is 1 or 2) return;
        (hasTreaserGoal, hasPenguinSpawn) = (item.Index == 0, item.Index == 1);
        DrawBelow();
    }

    // Makes the cell an end of a portal. It gets the first number without such an end, so that ends pair up in the order of drawing.
    void UpdatePortal(LEItem item)
    {
        var type = (int)item.Portal;
        if (panelIndex is 1 or 2 || portalType == type) return;
        portalType = type;
        portalIndex = Enumerable.Range(1, LevelEditorPage.MaxCellCount)
            .First(n => !LEHelper.Cells.Exists(c => c != this && c.portalType == type && c.portalIndex == n));
        DrawBelow();
    }

    // ---- Belts and plates ----

    /// <summary>What the cell's belt does, or null without a belt.</summary>
    public Info? Conveyor => conveyorInfo.Length > 0 ? ConvertToPanelInfo(conveyorInfo) : null;

    // The belt that lay here before the one that is being drawn.
    string covered = "";

    void UpdateConveyor(LEItem item)
    {
        if (panelIndex is 1 or 2) return;
        if (item.IsPlate)
        {
            if (X > 0 && Y > 0) MakePlate(item);
            return;
        }
        var before = conveyorInfo.Length > 0 ? conveyorInfo : covered;
        RemoveConveyor();
        covered = before;
        conveyorImg.Take(item.icon);
        UpdateImageActive();
    }

    // Makes a turning plate of four cells. This one is its upper right quarter; the others follow counterclockwise.
    void MakePlate(LEItem item)
    {
        var isClockwise = item.Index == ClockwiseItem;
        LECell[] quarters = [this, LEHelper.At(X - 1, Y)!, LEHelper.At(X - 1, Y - 1)!, LEHelper.At(X, Y - 1)!];
        if (quarters.Any(static q => q.panelIndex is 1 or 2)) return;
        foreach (var quarter in quarters) quarter.RemoveConveyor();
        for (var q = 0; q < 4; q++)
        {
            var (from, to) = ((DIRECTION)q, (DIRECTION)((q + 1) % 4));
            quarters[q].DrawConveyor(new Info
            {
                Type = TYPE.MIDDLE,
                In = isClockwise ? from : to,
                Out = isClockwise ? to : from,
                ImageType = isClockwise ? IMAGE_TYPE.PLATE_CLOCKWISE : IMAGE_TYPE.PLATE_COUNTERCLOCKWISE,
            });
        }
    }

    /// <summary>Removes the cell's belt, or all four quarters of its plate.</summary>
    public void RemoveConveyor()
    {
        if (Conveyor is { ImageType: not IMAGE_TYPE.DEFAULT } plate)
        {
            conveyorInfo = "";
            // The two neighbours on the plate, and the one beyond both.
            var (a, b) = (LEHelper.Beside(this, (int)plate.In), LEHelper.Beside(this, (int)plate.Out));
            var across = a == null ? null : LEHelper.Beside(a, (int)plate.Out);
            foreach (var other in new[] { a, b, across })
                if (other?.Conveyor?.ImageType == plate.ImageType) other.ClearConveyor();
        }
        ClearConveyor();
    }

    void ClearConveyor()
    {
        (conveyorPortalIndex, conveyorInfo, covered) = (0, "", "");
        ActiveConveyorPortal(None);
        conveyorImg.Clear();
        UpdateImageActive();
    }

    /// <summary>Restores the belt that lay here before, after a click that hasn't drawn a path.</summary>
    public void KeepConveyor()
    {
        var before = covered;
        ClearConveyor();
        if (before.Length > 0 && ConvertToPanelInfo(before) is { ImageType: IMAGE_TYPE.DEFAULT } belt) DrawConveyor(belt);
    }

    // ---- Erasing ----

    /// <summary>Takes away what the brush would paint.</summary>
    public new void Remove()
    {
        switch (LEHelper.CurrentItem?.Type)
        {
            case LEItem.TYPE.PIECE: RemovePiece(); break;
            case LEItem.TYPE.PANEL when panelIndex is not (0 or 1):
                if (LargePart >= 0) RemoveWhole();
                else RemovePanel();
                break;
            // Only the brush for holes fills them. So erasing obstacles doesn't change the board's outline.
            case LEItem.TYPE.PANEL when panelIndex == 1 && LEHelper.CurrentItem.Index == 1: RemovePanel(); break;
            case LEItem.TYPE.SHADE: RemoveShade(); break;
            case LEItem.TYPE.ETC: RemoveETC(); break;
            case LEItem.TYPE.PORTAL: RemovePortal(); break;
            case LEItem.TYPE.CONVEYOR: RemoveConveyor(); break;
            default: return;
        }
        UpdateForLoadedLevelData();
    }

    /// <summary>Removes the piece, so that the cell gets a random jewel. With Shift held, it's empty when the level begins.</summary>
    public void RemovePiece()
    {
        startPiece = !(CanPlacePiece && Holds(Key.Shift));
        (pieceIndex, fallbackTime) = (0, 0);
        if (!HasPanelColor) colorIndex = 0;
    }

    public void RemovePanel()
    {
        colorIndex = 0;
        ClearPanel(0);
        magicScrollInfo = "";
        panelSubImg.Clear();
    }

    public void ResetPanel(int resetIndex)
    {
        colorIndex = 0;
        ClearPanel(resetIndex);
        defaultImg.IsShown = false;
    }

    void ClearPanel(int index)
    {
        (panelIndex, pStrength, panelInfo) = (index, None, "");
        if (!IsTimeBomb) fallbackTime = 0;
        if (!IsConveyor) conveyorPortalIndex = 0;
        switchPanelIndex = switchPanelGroupIndex = 0;
        frontPanelImg.Clear();
        backPanelImg.Clear();
    }

    public void ResetPiece()
    {
        (pieceIndex, fallbackTime, startPiece) = (0, 0, true);
        if (!HasPanelColor) colorIndex = 0;
        if (!IsConveyor) conveyorPortalIndex = 0;
        pieceImg.Clear();
        pieceSubImg.Clear();
    }

    public void RemoveShade()
    {
        backlayers = None;
        shadeImg.Clear();
    }

    public void RemoveETC() => hasTreaserGoal = hasPenguinSpawn = sinkerGoalImg.Active = climberSpawnImg.Active = false;

    public void RemovePortal()
    {
        portalType = portalIndex = 0;
        portalImg.Clear();
    }

    public void RemoveAll()
    {
        RemovePiece();
        ResetPanel(1);
        RemoveConveyor();
        RemoveShade();
        RemoveETC();
        UpdateImageActive();
    }

    public void ResetAllData()
    {
        panelIndex = pieceIndex =
            colorIndex = portalType = portalIndex = fallbackTime = conveyorPortalIndex = switchPanelGroupIndex = switchPanelIndex = 0;
        pStrength = backlayers = None;
        panelInfo = conveyorInfo = magicScrollInfo = covered = "";
        hasTreaserGoal = hasPenguinSpawn = false;
    }

    public void ResetAll()
    {
        ResetAllData();
        ResetAllImages();
    }
}
