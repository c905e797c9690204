/*
 * Builds the page's tree of elements and keeps it in step with what the developer does. `Layout`
 * fills the page's fields while it makes the elements, and `MakeBrushes` registers each brush so
 * that cells can copy its pictures. Later, `TurnTo` and `ShowChooser` decide which of the brushes,
 * the board and the two sheets are seen. `ShowState` writes the head and the note from a sheet and
 * the faults of the last `Check`, and `ShowPlace` moves the frame that marks the cell under the
 * pointer.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The page's layout. From top to bottom: the level's name with buttons, a line of advice, the board, the brushes, and tabs for them.</summary>
public sealed partial class LevelEditorPage
{
    const float boardMiddle = 688, paletteFoot = 154, paletteHeight = 216, headHeight = 76;

    Element editor = null!, board = null!, brushes = null!, note = null!;
    Label noteText = null!, placeText = null!;
    Image noteSign = null!, aim = null!;
    TabBar leaves = null!;
    RuleSheet rules = null!;
    LevelChooser chooser = null!;
    LevelTrial trial = null!;
    Button save = null!;

    [Template("LevelEditorPage")]
    static SceneObject Layout()
    {
        var page = new LevelEditorPage();
        var conditions = new EditLevelConditions();
        var winning = new EditWinningConditions();
        (page.conditions, page.winningConditions, page.cam) = (conditions, winning, Cameras.Main);
        // The tab for the rules comes after those of the palette, so its index is
        // `Palette.Leaves.Length`. `TurnTo` and the note's click rely on that.
        var leaves = new TabBar([.. Palette.Leaves, ("icon-settings", "Rules")]) { Changed = page.TurnTo };
        page.leaves = leaves;
        // Both sheets begin 134 below the top. The note ends at 85 + 44 = 129, so faults and
        // advice stay readable above an open sheet.
        page.rules = new RuleSheet(page) { Left = 10, Right = 10, Bottom = paletteFoot, Top = headHeight + 58, Active = false };
        conditions.WantRepaint += page.rules.Refresh;
        page.chooser =
            new LevelChooser { Left = 10, Right = 10, Bottom = paletteFoot, Top = headHeight + 58, Active = false, Chosen = page.Open };
        var canvas = new Canvas
        {
            Order = 10,
            Children =
            [
                new Element
                {
                    // Later children lie above earlier ones: the sheets above the board, and the
                    // curtain above everything, so that it catches clicks beside an open panel of
                    // variants.
                    Stretch = true, Name = "Editor",
                    Children =
                    [
                        page.Note(), page.Board(),
                        new Element
                        {
                            Left = 8, Right = 8, Bottom = paletteFoot, Height = paletteHeight, Name = "Palette",
                            Children =
                            [
                                new Image("hud-plate") { Left = -8, Right = -8, Top = -10, Bottom = -14 },
                                new Element { Stretch = true, Name = "Brushes", Children = [.. page.MakeBrushes()] }.Into(out page.brushes),
                            ],
                        },
                        page.rules, page.chooser, leaves, page.Head(),
                        new Curtain
                        {
                            Width = Screen.Widest, Height = 2000, Tint = Color.Clear, Active = false, Name = "Curtain",
                            Clicked = page.HideVariants,
                        }.Into(out page.curtain),
                    ],
                }.Into(out page.editor),
            ],
        };
        // Takes the editor element, so it can only be made after the tree above has filled that
        // field.
        page.trial = new LevelTrial(page.editor);
        // The page's `OnWake` puts cells into `cellContainer` and turns to the first tab. All
        // fields must therefore be filled before the page is attached here.
        return new SceneObject
        {
            Children = [new Canvas { Order = -10000, Children = [new EveningMoor()] }, canvas, page.trial],
        }.With(conditions, winning, page);
    }

    sealed class Curtain : Engine.Ui.Plane, IPointerClick
    {
        public Action? Clicked { get; init; }
        public void OnPointerClick(PointerEvent e) => Clicked?.Invoke();
    }

    Element Head()
    {
        // The same button opens and closes the chooser. The labels inside it are fields of the
        // page, which `ShowState` fills.
        var choose = new Button(new Element
        {
            Stretch = true,
            Children =
            [
                new Image("hud-plate") { Stretch = true, TakesTouch = false },
                new Image("icon-map") { Left = 16, Width = 34, Height = 34, TakesTouch = false },
                new Label("", TextStyle.Number.At(24))
                {
                    Left = 58, Right = 14, Top = 10, Align = Align.Start, Ellipsis = true, ReadsTags = false,
                }.Into(out levelNumLabel),
                new Label("", TextStyle.Label.At(16).In("#cbbdf6"))
                {
                    Left = 58, Right = 14, Bottom = 12, Align = Align.Start,
                }.Into(out levelInfoLabel),
            ],
        }) { Left = 74, Top = 6, Width = 308, Height = 72, Name = "Levels", Clicked = () => ShowChooser(!chooser.Active) };
        return new Element
        {
            Left = 0, Right = 0, Top = 0, Height = headHeight, Name = "Head",
            Children =
            [
                new IconButton("icon-back", 60) { Left = 8, Top = 10, Name = "Back", Clicked = OnEscape },
                choose,
                new Button("Save", ButtonStyle.Secondary)
                {
                    Left = 388, Top = 12, Width = 118, Height = 60, TextSize = 26, Name = "Save",
                    Clicked = Save,
                }.Into(out save),
                new Button("Try") { Left = 512, Top = 12, Width = 118, Height = 60, TextSize = 26, Name = "Try", Clicked = Try },
            ],
        };
    }

    // The line that shows a fault or advice. A click leads to the tab where the fault can be mended.
    Element Note() => new Button(new Element
    {
        Stretch = true,
        Children =
        [
            new Image("icon-info") { Left = 14, Width = 26, Height = 26, TakesTouch = false, KeepsAspect = true }.Into(out noteSign),
            new Label("", TextStyle.BodyOnDark.At(18))
            {
                Left = 50, Right = 74, Align = Align.Start, Wraps = true, Height = 44,
            }.Into(out noteText),
            new Label("", TextStyle.Label.At(16).In("#cbbdf6")) { Right = 12, Name = "Place" }.Into(out placeText),
        ],
    })
    {
        // A fault with a negative cell belongs to no place on the board, so the click opens the
        // rules. Otherwise the selected tab is assigned to itself and stays.
        Top = headHeight + 9, Width = 620, Height = 44, Name = "Note", Sound = null,
        Clicked = () => leaves.Selected = Faults.FirstOrDefault() is { Cell: < 0 } ? Palette.Leaves.Length : leaves.Selected,
    }.Into(out note);

    Element Board()
    {
        // 9 cells of 66.6 make 599.4. The board's lower edge is then at 688 - 299.7 = 388.3, just
        // above the palette, which ends at 154 + 216 = 370.
        const float side = BoardWidth * CELL_GAP_DISTANCE;
        return new Element
        {
            Bottom = boardMiddle - side / 2, Width = side, Height = side, Name = "Board",
            Children =
            [
                new Image("board-frame") { Left = -11, Right = -11, Top = -11, Bottom = -11, TakesTouch = false },
                new Element { Width = side, Height = side, Name = "Cells" }.Into(out cellContainer),
                new Image("cell-aim") { TakesTouch = false, Active = false, Name = "Aim" }.Into(out aim),
            ],
        }.Into(out board);
    }

    // ---- Brushes ----

    IEnumerable<SceneObject> MakeBrushes()
    {
        // One group serves the brushes of all tabs, rather than one group for each tab.
        var (leaves, group) = (Palette.Make(), new ToggleGroup());
        // The indices are the brushes' own numbers. A piece numbered 64 or more, or a panel
        // numbered 80 or more, needs a longer array, or `Enlist` throws.
        pieces = new LEItem?[64];
        panels = new LEItem?[80];
        foreach (var leaf in leaves)
        {
            // Two rows of 108 fill the palette's height, so a leaf has room for 16 brushes.
            var grid = new Grid { Columns = 8, Cell = new(78, paletteHeight / 2), Top = 0, Left = 0, Name = "Leaf" };
            foreach (var item in leaf)
            {
                grid.Add(BrushButton.Make(item, group));
                Enlist(item);
            }
            // The grids keep the order of the leaves, since `TurnTo` shows the child whose index
            // equals that of the tab.
            yield return grid;
        }
    }

    // Registers a brush. Cells copy their pictures from the first brush of each kind.
    void Enlist(LEItem item)
    {
        // The order matters: on the first visit the page selects `tools[0]`.
        tools.Add(item);
        switch (item.Type)
        {
            // Must come before the next case, where a negative index would throw.
            case LEItem.TYPE.PIECE when item.Index < 0: vacant = item; break;
            case LEItem.TYPE.PIECE: pieces[item.Index] ??= item; break;
            // Belts and panels share one array, so their numbers must not overlap unless the first
            // brush's pictures suit both.
            case LEItem.TYPE.PANEL or LEItem.TYPE.CONVEYOR: panels[item.Index] ??= item; break;
            case LEItem.TYPE.SHADE: shade = item; break;
            case LEItem.TYPE.ETC: etc ??= item; break;
            case LEItem.TYPE.PORTAL: portal = [.. portal, item]; break;
        }
    }

    /// <summary>
    /// Called by the brush when its variants are first opened; the brush keeps the result. The
    /// panel is added beside the curtain, and after it, so that it lies above and can be clicked.
    /// </summary>
    internal SceneObject MakeVariants(LEItem item)
    {
        var panel = new VariantPanel(item) { Name = "Variants" };
        curtain.Parent!.Add(panel);
        return panel;
    }

    /// <summary>
    /// The page doesn't remember whose variants are open, so it asks every brush to close them.
    /// Brushes that have never made a panel return without touching the curtain, hence the first
    /// line.
    /// </summary>
    internal void HideVariants()
    {
        curtain.Active = false;
        foreach (var tool in tools) tool.SetVariantsActive(false);
    }

    // ---- Leaves ----

    void TurnTo(int leaf)
    {
        // The tab bar is made before the brushes and both sheets. A change of tab at that stage
        // must not reach the fields that are still null.
        if (brushes == null) return;
        for (var i = 0; i < brushes.Children.Count; i++) brushes.Children[i].Active = i == leaf;
        // The index after the last grid means the rules. No grid is active then.
        rules.Active = leaf == brushes.Children.Count;
        if (rules.Active) rules.Refresh();
        // Comes after `rules.Active` is set, because it also decides whether the board and the
        // palette are seen.
        ShowChooser(false);
        ShowAdvice();
    }

    void ShowChooser(bool on)
    {
        // Passes the open level, so that the chooser starts on its page and marks its card.
        if (on && LevelTexts.Current is { } texts) chooser.Show(texts.Shelves, conditions.themeID, levelIdx);
        chooser.Active = on;
        // The board and the brushes are wider than a sheet, and would be seen on both sides of it.
        brushes.Parent!.Active = board.IsShown = !chooser.Active && !rules.Active;
    }

    // ---- What is said ----

    // Shows the level's name and numbers, and below them the first fault or, without one, what the brush does.
    void ShowState(LevelSheet sheet)
    {
        // `Over` returns one shared level, so the goals are counted at once and the level isn't
        // kept.
        var goals = GetMissionCount(Over(sheet.Board));
        var draft = conditions.themeID == LevelTexts.Drafts ? "Draft, " : "";
        var limit = winningConditions.Mode == EditWinningConditions.GAME_MODE.TIMER
            ? $"{winningConditions.TimeGiven} seconds"
            : $"{winningConditions.allowedMoves} moves";
        // Compares the sheet at hand. `IsChanged` would build the whole board again.
        var unsaved = HasChanged(sheet) ? ", not saved" : "";
        levelNumLabel.Text = $"{levelIdx}  {Title}";
        levelInfoLabel.Text = $"{draft}{limit}, {goals} {(goals == 1 ? "goal" : "goals")}{unsaved}";
        // Only the first fault is told, and it takes precedence over advice. This method doesn't
        // search for faults; that's up to `Check`.
        var fault = Faults.FirstOrDefault();
        noteSign.Sprite = Sprites.Find(fault == null ? "icon-info" : "icon-missed");
        noteText.Style = TextStyle.BodyOnDark.At(18).In(fault == null ? "#e9e2ff" : "#ffc2b8");
        noteText.Text = fault?.Text
            ?? (rules.Active ? "The wheel, or an arrow that's held, changes a number." : LEHelper.CurrentItem?.Advice ?? "");
        save.Enabled = Faults.Count == 0;
    }

    /// <summary>Shows the coordinates of the cell under the pointer, in the form that lessons use.</summary>
    internal void ShowPlace()
    {
        placeText.Text = LEHelper.SelectedCell is { } cell ? $"({cell.X},{cell.Y})" : "";
        aim.Active = LEHelper.SelectedCell != null;
        if (LEHelper.SelectedCell is not { } at) return;
        // For a brush that covers four cells, the frame surrounds all of them.
        var more = LEHelper.CurrentItem is { IsLarge: true } item ? item.IsPlate ? -1 : 1 : 0;
        // A single cell gets a frame of 66.6 + 8 = 74.6, and four cells get 133.2 + 8 = 141.2.
        aim.Size = new(CELL_GAP_DISTANCE * (1 + Math.Abs(more)) + 8);
        // Counts from the middle cell, 4,4. For four cells the centre moves by half a cell: to the
        // lower left for plates, to the upper right for others, as in `OnPainted`. A large panel
        // at 4,4 is framed around 33.3,33.3.
        aim.Position = new Vector2(at.X - BoardWidth / 2 + more / 2f, at.Y - BoardWidth / 2 + more / 2f) * CELL_GAP_DISTANCE;
    }

    internal void ShowAdvice()
    {
        // `OnWake` turns to a tab before any level is loaded. There is no board yet from which
        // `Sheet` could be made.
        if (Saved != null) ShowState(Sheet);
    }

    /// <summary>Shows the developer a short notice: what was done, or why it wasn't.</summary>
    public static void Say(string text) => Shortcut.Say(text);

    void Try()
    {
        // `IsSound` checks the level anew and shakes the note if there's a fault. The trial gets
        // the level as drawn, so it needn't be saved first.
        if (IsSound()) trial.Begin(Sheet);
    }
}
