/*
 * Draws one cell of the level editor's board as a stack of layers whose pictures come from the
 * palette. `Make` builds the element once, `Init` gives it an index and a blank look, and
 * `UpdateForLoadedLevelData` redraws it from the cell's fields. The drawing methods only choose
 * pictures; `UpdateImageActive` then decides which layers are visible, so it has to follow each
 * change of a picture. Drawing a belt or a scroll also writes its info back into the cell's
 * fields.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>What a cell looks like: layers that copy their pictures from the palette.</summary>
public sealed partial class LECell
{
    /// <summary>
    /// The tint follows the index and not row plus column, so the floor is a chequerboard only if
    /// the board's width is odd.
    /// </summary>
    static readonly Color evenFloor = Color.White, oddFloor = "#d9d2ff";

    /// <summary>
    /// Layers start inactive and appear once they have a picture. Their order on the cell is that
    /// of the children in `Make`, not that of these fields.
    /// </summary>
    readonly LEImage defaultImg = Layer("Floor");
    readonly LEImage shadeImg = Layer("Stone");
    readonly LEImage conveyorImg = Layer("Belt");
    readonly LEImage portalImg = Layer("Portal");
    readonly LEImage backPanelImg = Layer("Back");
    readonly LEImage pieceImg = Layer("Piece");
    readonly LEImage pieceSubImg = Layer("PieceSub");
    readonly LEImage frontPanelImg = Layer("Front");
    readonly LEImage panelSubImg = Layer("PanelSub");
    /// <summary>
    /// The marks take no touch, which leaves it to the cell's own element.
    /// </summary>
    readonly Image sinkerGoalImg =
        new("sinker-goal") { Bottom = -8, Width = 58, KeepsAspect = true, TakesTouch = false, Active = false, Name = "KeyGoal" };
    readonly Image climberSpawnImg =
        new("climber-spawn") { Bottom = -6, Width = 46, Height = 46, TakesTouch = false, Active = false, Name = "ButterflySpawn" };
    readonly Image selectionImg =
        new("cell-fault") { Left = -5, Right = -5, Top = -5, Bottom = -5, TakesTouch = false, Active = false, Name = "Selection" };
    readonly Label fallbackTimeLabel = new("", TextStyle.Heading.At(20)) { X = -2, Y = -6, Active = false, Name = "Time" };
    readonly Label portalIndexLabel = Number(Align.Start), conveyorPortalIndexLabel = Number(Align.End);
    readonly Label switchPanelIndexLabel = Number(Align.End);
    /// <summary>
    /// Child n is the gate for way n, which `ActiveConveyorPortal` relies on. The gates share one
    /// picture, turned by 90 degrees for each way, so way 3 is at 270.
    /// </summary>
    readonly Element conveyorPortal = new()
    {
        Stretch = true, Name = "ConveyorPortal",
        Children = [.. Enumerable.Range(0, 4).Select(Gate)],
    };

    /// <summary>
    /// Static, like the two helpers below, since the initializers of fields can't call instance
    /// methods.
    /// </summary>
    static LEImage Layer(string name) => new() { Stretch = true, Name = name, Active = false };
    static Label Number(Align side) => new("", TextStyle.Label.At(18)) { Left = 3, Right = 3, Top = 0, Align = side, Active = false };
    static Image Gate(int way) => new("belt-gate") { Stretch = true, Rotation = way * 90, TakesTouch = false, Active = false };

    /// <summary>Makes a cell. `Init` gives it its place on the board.</summary>
    public static Element Make()
    {
        // The component is made first because its fields hold the layers that become the element's
        // children. `With` then joins the two, and the caller gets the element.
        var cell = new LECell();
        return new Element
        {
            Width = LevelEditorPage.CELL_GAP_DISTANCE, Height = LevelEditorPage.CELL_GAP_DISTANCE, TakesTouch = true, Name = "Cell",
            Children =
            [
                cell.defaultImg, cell.shadeImg, cell.conveyorImg, cell.conveyorPortal,
                cell.portalImg, cell.backPanelImg, cell.pieceImg, cell.pieceSubImg, cell.frontPanelImg, cell.panelSubImg,
                cell.climberSpawnImg, cell.sinkerGoalImg,
                cell.fallbackTimeLabel, cell.portalIndexLabel, cell.conveyorPortalIndexLabel, cell.switchPanelIndexLabel, cell.selectionImg,
            ],
        }.With(cell);
    }

    /// <summary>
    /// Cells are counted row by row. On a board 9 wide, index 22 would be column 4 in row 2, both
    /// counted from 0.
    /// </summary>
    public void Init(int index)
    {
        (Index, PT) = (index, new(index % LevelEditorPage.BoardWidth, index / LevelEditorPage.BoardWidth));
        ResetAllImages();
    }

    /// <summary>
    /// Resets the pictures only; what the cell contains stays in its fields. The piece layer needs
    /// no clearing, as it takes the palette's first piece, or nothing while the page isn't known
    /// yet.
    /// </summary>
    public void ResetAllImages()
    {
        foreach (var layer in new[] { shadeImg, portalImg, backPanelImg, frontPanelImg, conveyorImg, pieceSubImg, panelSubImg })
            layer.Clear();
        defaultImg.Sprite = Sprites.Find("board-cell");
        defaultImg.Tint = Index % 2 == 1 ? oddFloor : evenFloor;
        defaultImg.Active = defaultImg.IsShown = true;
        pieceImg.Take(leScene?.pieces.ElementAtOrDefault(0)?.variantImages.ElementAtOrDefault(0));
        sinkerGoalImg.Active = climberSpawnImg.Active = false;
        ActiveConveyorPortal(None);
        UpdateImageActive();
    }

    /// <summary>
    /// A layer without a picture is hidden. Pieces also need a panel that lets them stand there,
    /// and the second picture a cell that starts with a piece. Floor, gates and marks are switched
    /// elsewhere.
    /// </summary>
    void UpdateImageActive()
    {
        foreach (var layer in new[] { shadeImg, portalImg, backPanelImg, frontPanelImg, conveyorImg, panelSubImg })
            layer.Active = layer.Sprite != null;
        pieceImg.Active = CanPlacePiece && pieceImg.Sprite != null;
        pieceSubImg.Active = CanPlacePiece && startPiece && pieceSubImg.Sprite != null;
    }

    /// <summary>Shows or hides the mark for cells with a fault.</summary>
    public void ActiveSelection(bool active) => selectionImg.Active = active;

    /// <summary>
    /// At most one gate is shown. An index outside 0 to 3 hides all four, which is what `None` is
    /// used for.
    /// </summary>
    public void ActiveConveyorPortal(int index)
    {
        for (var way = 0; way < 4; way++) conveyorPortal.Children[way].Active = way == index;
    }

    /// <summary>Draws everything anew from what the level says.</summary>
    public void UpdateForLoadedLevelData()
    {
        leScene ??= LevelEditorPage.Instance;
        // An index that the palette doesn't know becomes 0 in the cell's data, too, so that the
        // lookups below find an item. Parts of large panels are spared, as they may have no item
        // of their own.
        if (palette.panels.ElementAtOrDefault(panelIndex) == null && LargePart < 0) panelIndex = 0;
        if (palette.pieces.ElementAtOrDefault(pieceIndex) == null) pieceIndex = 0;
        // Must come before `DrawPanel`, which picks the picture by the group.
        if (IsSwitchPanel && InfoText.Read<SwitchPanel.Info>(panelInfo) is { } info)
            (switchPanelGroupIndex, switchPanelIndex) = (info.GroupIndex, info.Index);
        DrawPiece();
        defaultImg.IsShown = panelIndex is not (1 or 2 or 3);
        DrawPanel();
        DrawBelow();
        // Cleared first, since `DrawConveyor` runs only for cells with a belt and an old belt
        // would otherwise stay visible.
        conveyorImg.Clear();
        ActiveConveyorPortal(None);
        if (Conveyor is { } belt) DrawConveyor(belt);
        UpdateImageActive();
    }

    void DrawPiece()
    {
        pieceImg.Clear();
        pieceSubImg.Clear();
        // Leaves both layers empty. Opacity and scale keep their old values, which doesn't show
        // without a picture.
        if (!CanPlacePiece) return;
        if (!startPiece) pieceImg.Take(palette.vacant?.icon);
        else if (palette.pieces[pieceIndex] is { } item)
        {
            // The colour picks the variant and is held within the range: with four variants,
            // colour 6 shows the last one. Items without variants show their icon.
            pieceImg.Take(
                item.variantImages.Length > 0 ? item.variantImages[Math.Clamp(colorIndex, 0, item.variantImages.Length - 1)] : item.icon);
            if (IsIceBrick) pieceSubImg.Take(item.subImage);
        }
        // Random jewels are drawn pale, so that pieces chosen by the developer stand out.
        pieceImg.Opacity = startPiece && pieceIndex == 0 && colorIndex == 0 ? .5f : 1;
        // Pieces in chains, cages or ice are drawn a little smaller.
        pieceImg.UniformScale = panelIndex is 8 or 9 || IsIceBrick ? .85f : 1;
    }

    void DrawPanel()
    {
        backPanelImg.Clear();
        frontPanelImg.Clear();
        panelSubImg.Clear();
        if (panelIndex is 0 or 1) return;
        // All burst cakes share one item in the palette, and the cell's own index only picks the
        // variant.
        var item = palette.panels[IsBurstCakePanel ? Burst : panelIndex]!;
        // The first fitting case wins. Most panels go by strength, so strength 3 takes variant 2,
        // and 0 and 1 both take variant 0. A switch of group 0 asks for -1, finds nothing and gets
        // the item's icon.
        var picture = item.variantImages.ElementAtOrDefault(panelIndex switch
        {
            >= Burst and <= 25 => GetBurstCakeImageIdx(panelIndex),
            Tree or Shelf => LargePart,
            _ when HasPanelColor => colorIndex,
            Switch => switchPanelGroupIndex - 1,
            _ => Math.Max(pStrength - 1, 0),
        }) ?? item.icon;
        (item.Location == LEItem.LOCATION.FRONT ? frontPanelImg : backPanelImg).Take(picture);
        // Applies to lamps only at strength 2, but to switches always. Groups count from 1, so
        // group 2 takes picture 1.
        if (IsLampPanel && pStrength == 2 || IsSwitchPanel)
            panelSubImg.Take(item.subImages.ElementAtOrDefault(Math.Max(0, switchPanelGroupIndex - 1)));
        // Comes last because the scroll's own picture replaces the one chosen above.
        if (magicScrollInfo.Length > 0 && InfoText.Read<MagicScrollPanel.Info>(magicScrollInfo) is { } scroll) DrawMagicScroll(scroll);
    }

    /// <summary>
    /// `backlayers` is itself the index of the picture, with a negative value for none. Portal
    /// types and indexes count from 1, and the six colours repeat, so portal 7 looks like portal 1.
    /// </summary>
    void DrawBelow()
    {
        shadeImg.Take(backlayers < 0 ? null : palette.shade?.variantImages.ElementAtOrDefault(backlayers));
        // Each pair of portals has a colour of its own, as in the game.
        portalImg.Take(portalType == 0 ? null : palette.portal[portalType - 1].variantImages[Math.Max(0, portalIndex - 1) % 6]);
        (sinkerGoalImg.Active, climberSpawnImg.Active) = (hasTreaserGoal, hasPenguinSpawn);
        UpdateImageActive();
    }

    /// <summary>
    /// Stores the belt as well as drawing it, so the text in `conveyorInfo` always fits the
    /// picture. It also empties `covered`.
    /// </summary>
    public void DrawConveyor(ConveyorControl.Info info)
    {
        (conveyorInfo, conveyorPortalIndex, covered) = (InfoText.Write(info), info.PortalIndex, "");
        var (from, to) = ((int)info.In, (int)info.Out);
        var isPlate = info.ImageType != ConveyorControl.IMAGE_TYPE.DEFAULT;
        // Only the open ends of a belt get a gate: the last cell where it goes out, the first
        // where it comes in. Plates are tested first because their type must not bring up a gate.
        ActiveConveyorPortal(info.Type switch
        {
            _ when isPlate => None,
            ConveyorControl.TYPE.END => to,
            ConveyorControl.TYPE.BEGIN => from,
            _ => None,
        });
        // Plates have a finished picture for each way and need no turning. Clockwise ones are
        // picked by where the belt comes in, the others by where it goes out.
        if (info.ImageType == ConveyorControl.IMAGE_TYPE.PLATE_CLOCKWISE)
            conveyorImg.Take(palette.panels[ClockwiseItem]!.variantImages[from]);
        else if (isPlate) conveyorImg.Take(palette.panels[CounterclockwiseItem]!.variantImages[to]);
        else
        {
            // Ways are numbered 0 to 3 around the cell, so opposite ones differ by 2: from 1 to 3
            // is straight, from 1 to 2 is a curve.
            var isStraight = Math.Abs(from - to) == 2;
            conveyorImg.Take(palette.panels[BeltItem]!.variantImages[isStraight ? 0 : 1]);
            // One curve picture serves both turns. From 0 to 1 it's used as it is, from 0 to 3
            // it's flipped, and the rotation below then turns it to the way in.
            conveyorImg.Flip = !isStraight && to == (from + 3) % 4;
            conveyorImg.Rotation = from * 90;
        }
        UpdateImageActive();
    }

    /// <summary>
    /// Keeps the info in the cell, as `DrawConveyor` does, and refreshes the visible layers itself,
    /// so it also works when called alone. The type picks the picture, and the direction turns it
    /// in steps of 90 degrees.
    /// </summary>
    public void DrawMagicScroll(MagicScrollPanel.Info info)
    {
        magicScrollInfo = InfoText.Write(info);
        frontPanelImg.Take(palette.panels[Scroll]!.variantImages[(int)info.Type]);
        frontPanelImg.Rotation = (int)info.Dir * 90;
        UpdateImageActive();
    }
}
