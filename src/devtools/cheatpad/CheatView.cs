/*
 * Lists the shortcuts afresh whenever the view is shown. `OnEnable` asks `CheatManager` for them,
 * and `Add` makes a heading and a grid of pooled buttons for each object that has some.
 * `OnDisable` gives the buttons back and removes the groups. The line at the bottom shows the name
 * of a pressed shortcut, until a text from `Shortcut.Said` replaces it.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>The pad's tab with a button for each shortcut of the screens behind it.</summary>
public sealed class CheatView : Recycler
{
    const float Foot = 50, Gap = 12;

    /// <summary>
    /// Two buttons and the gap take 2 * 306 + 12 = 624 of the 632 units.
    /// </summary>
    readonly Column cheatParent = new() { Spacing = Gap, Width = 632, Align = Align.Stretch, Padding = new(0, 4, 0, 8) };
    readonly List<CheatPadButton> buttons = [];
    readonly Label said = new("", TextStyle.Body.At(20)) { Left = 8, Right = 8, Bottom = 0, Height = Foot - 8, Wraps = true };

    [Template(nameof(CheatView))]
    static SceneObject Layout()
    {
        var view = new CheatView();
        return new Element
        {
            Children = [new ScrollView(view.cheatParent) { Left = 0, Right = 0, Top = 0, Bottom = Foot, Name = "Cheats" }, view.said],
        }.With(view);
    }

    protected override void OnEnable()
    {
        Shortcut.Said += Show;
        said.Text = "";
        // Grouped by object, not by class, so two screens of one class get a heading each.
        foreach (var screen in CheatManager.Instance.GetCheatInfos().GroupBy(static i => i.caller)) Add(screen);
        if (buttons.Count == 0) said.Text = "The screen behind the pad has no shortcuts.";
    }

    void Add(IGrouping<object, CheatInfo> screen)
    {
        cheatParent.Add(new CheatPadLabel { caption = screen.Key.GetType().Name }.Tree());
        var grid = new Grid { Columns = 2, Cell = new(306, 70), Spacing = Gap };
        cheatParent.Add(grid);
        foreach (var info in screen)
        {
            if (Pool.GetItem<CheatPadButton>(nameof(CheatPadButton), grid) is not { } button) continue;
            button.Initialize(info, name => said.Text = name);
            buttons.Add(button);
        }
    }

    void Show(string text) => said.Text = text;

    protected override void OnDisable()
    {
        // Without this, each opening would add one more call of `Show`.
        Shortcut.Said -= Show;
        foreach (var button in buttons) Pool.AbandonImmediate(button.Object);
        // The next `OnEnable` goes by the count to tell whether it found any.
        buttons.Clear();
        // The pool takes the buttons back before these groups are really destroyed, at the end of the tick.
        foreach (var group in cheatParent.Children.ToArray()) group.Destroy();
    }
}
