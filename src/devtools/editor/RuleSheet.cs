/*
 * Shows the level's title fields and rules as a scrolling list. Refresh takes the lines from the
 * page and names this sheet as the list's generator; the list then asks for sizes and holders by
 * index and tells when a line enters or leaves sight. Line views live in `views` and move between
 * their holders and `waiting`. A changed control runs RuleView's Set, which writes the rule and
 * then calls OnChanged to bring the other views and the page up to date.
 */
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The level's title and all its rules, in a list that makes only the lines in sight.</summary>
sealed class RuleSheet : Element, IAutoContentGenerator
{
    /// <summary>
    /// These have to leave room for the views: a rule is 96 high, or 66 if narrow, and its row
    /// begins 4 below the top, which makes 100 of 104 and 70 of 74.
    /// </summary>
    const float head = 288, headingHeight = 48, lineHeight = 104, columnsHeight = 74;

    readonly LevelEditorPage page;
    readonly ScrollView view;
    readonly Element waiting = new() { Active = false };
    readonly VerticalAutoContent list;
    /// <summary>
    /// Keyed by the index in `lines`, so the entries are only valid until `lines` is replaced.
    /// </summary>
    readonly Dictionary<int, RuleLineView> views = [];
    List<RuleLine> lines = [];

    public RuleSheet(LevelEditorPage page)
    {
        (this.page, TakesTouch, Name) = (page, true, "Rules");
        Add(new Image("popup-panel") { Left = -6, Right = -6, Top = -6, Bottom = -14 });
        Add(view = new ScrollView(new Element { Width = 620 }) { Left = 0, Right = 0, Top = 18, Bottom = 20, Name = "List" });
        Add(waiting);
        view.Content.Add(list = new VerticalAutoContent { viewRect = view });
    }

    public void Refresh()
    {
        // A hidden sheet skips the work, so it has to be refreshed once it's active.
        if (!Active) return;
        // The empty first line holds the place of the title, so that an index means the same in
        // `lines`, in `views` and in the list.
        lines = [new("", []), .. page.winningConditions.MakeLines()];
        foreach (var old in views.Values) old.Destroy();
        views.Clear();
        // Comes after the new lines are set and the old views are gone, because the list gets its
        // sizes and views from them.
        list.SetGenerator(this);
        view.Offset = default;
    }

    // Called when a rule was changed. Updates all lines, since one rule can change another.
    void OnChanged()
    {
        // Runs before the views refresh, so that they read the values it leaves behind.
        page.winningConditions.FollowCounts();
        // Lines that haven't been in sight have no view yet; they read their values when
        // OnUpdateItemInfo makes one.
        foreach (var line in views.Values) line.Refresh();
        page.Check();
    }

    // ---- The list asks ----

    public float GetSize(int index) => index == 0
        ? head
        : lines[index].Rules.Length switch { 0 => headingHeight, LevelEditorPage.BoardWidth => columnsHeight, _ => lineHeight };
    /// <summary>
    /// A title, one heading and two ordinary lines, for example, make 288 + 48 + 2 * 104 = 544.
    /// </summary>
    public float GetTotalSize() => lines.Select((_, i) => GetSize(i)).Sum();
    public Element OnInstantiate() => new() { Width = 620 };

    /// <summary>Puts a line's view into the list. While the line is out of sight, its view is kept below `waiting`.</summary>
    public void OnUpdateItemInfo(int index, Element createdObject)
    {
        // The height is set here because OnInstantiate isn't told for which line the holder is
        // meant.
        createdObject.Height = GetSize(index);
        if (!views.TryGetValue(index, out var line))
            views[index] = line = index == 0 ? new TitleView(page) : new RuleLineView(lines[index], OnChanged);
        createdObject.Add(line);
        // A new view has no values until its first refresh.
        line.Refresh();
    }

    public void OnRelease(Element createdObject)
    {
        // The view has to leave the holder before that is destroyed, or `views` would keep a
        // destroyed element and show it when the line returns.
        foreach (var line in views.Values)
            if (line.Parent == createdObject) waiting.Add(line);
        createdObject.Destroy();
    }
}

/// <summary>Shows a `RuleLine`: a heading, or rules side by side.</summary>
class RuleLineView : Element
{
    readonly RuleView[] rules = [];

    /// <summary>
    /// For the title, which has a fixed size instead of stretching. The height has to equal `head`
    /// in RuleSheet.
    /// </summary>
    protected RuleLineView() => (Width, Height) = (620, 288);

    public RuleLineView(RuleLine line, Action changed)
    {
        Stretch = true;
        if (line.Rules.Length == 0)
        {
            Add(new Label(line.Heading, TextStyle.Heading.At(24)) { Left = 36, Right = 28, Bottom = 4, Align = Align.Start });
            return;
        }
        // The number of rules alone decides this, by the same test as in GetSize. An ordinary line
        // must therefore not have exactly `BoardWidth` rules.
        var isNarrow = line.Rules.Length == LevelEditorPage.BoardWidth;
        rules = [.. line.Rules.Select(rule => new RuleView(rule, isNarrow, changed))];
        // Rules without a check box are dropped, so the array can be shorter than `Rules` and its
        // indexes can differ. The call comes when the line is first seen, and again after each
        // rebuild of the sheet.
        line.Made?.Invoke([.. rules.Select(static r => r.Switch).OfType<Toggle>()]);
        // Four wide rules fill the row exactly: 4 * 133 + 3 * 8 = 556, which is 620 less 32 on
        // each side.
        Add(new Row { Left = 32, Right = 32, Top = 4, Justify = Align.Start, Spacing = isNarrow ? 4 : 8, Children = rules });
    }

    public virtual void Refresh()
    {
        foreach (var rule in rules) rule.Refresh();
    }
}

/// <summary>Shows a `Rule`: its picture and name, and the control that changes it.</summary>
sealed class RuleView : Element
{
    readonly Rule rule;
    readonly Stepper? number;
    readonly CheckBox? box;
    /// <summary>
    /// True while Refresh writes to the controls. If a control reports such a write as a change,
    /// Set ignores it; otherwise it would store the value again and start another refresh of all
    /// lines.
    /// </summary>
    bool isRefreshing;

    public Toggle? Switch => box;

    public RuleView(Rule rule, bool isNarrow, Action changed)
    {
        this.rule = rule;
        (Width, Height) = (isNarrow ? 57 : 133, isNarrow ? 66 : 96);
        Name = rule.Title;
        Add(new Image("inset") { Stretch = true, TakesTouch = false, Opacity = .55f });
        void Set(int value)
        {
            if (isRefreshing) return;
            rule.Set(value);
            changed();
        }
        // Narrow rules get a check box whatever `IsSwitch` says, so they have to work with 0 and
        // 1.
        if (isNarrow)
        {
            Add(new Label(rule.Title, TextStyle.Body.At(16)) { Top = 2 });
            Add(box = new CheckBox { Bottom = 2, UniformScale = .72f, Changed = on => Set(on ? 1 : 0), Name = "Switch" });
            return;
        }
        Add(new Image(rule.Icon) { Left = 4, Top = 12, Width = 30, Height = 30, KeepsAspect = true, TakesTouch = false });
        Add(new Label(rule.Title, TextStyle.Body.At(16)) { Left = 37, Right = 4, Top = 6, Height = 44, Wraps = true, Align = Align.Start });
        if (rule.IsButton)
            Add(new Button("Take", ButtonStyle.Secondary) { Bottom = 5, Width = 117, Height = 40, TextSize = 18, Clicked = () => Set(1) });
        else if (rule.IsSwitch)
            Add(box = new CheckBox { Bottom = 1, UniformScale = .78f, Changed = on => Set(on ? 1 : 0), Name = "Switch" });
        else
            Add(number = new Stepper
            {
                Bottom = 6, Width = 121,
                Least = rule.Least, Most = rule.Most, Step = rule.Step, Caption = rule.Caption, Names = rule.Names,
                Changed = Set,
                Name = "Number",
            });
    }

    public void Refresh()
    {
        isRefreshing = true;
        if (number != null) number.Value = rule.Get();
        // Only 1 shows as on; any other number shows as off.
        if (box != null) box.IsOn = rule.Get() == 1;
        isRefreshing = false;
        // A missing `Applies` gives null, which differs from false, so the rule stays usable.
        IsInteractable = rule.Applies?.Invoke() != false;
        Opacity = IsInteractable ? 1 : .4f;
    }
}

/// <summary>The first line: fields for the level's name, idea and author, and buttons to save, reload or clear it.</summary>
sealed class TitleView : RuleLineView
{
    readonly TextField name, idea, author;
    readonly LevelEditorPage page;

    public TitleView(LevelEditorPage page)
    {
        this.page = page;
        name = Field(10, "Name", "The level's name", value => page.Title = value);
        idea = Field(72, "Idea", "Its idea, in one sentence", value => page.Idea = value);
        author = Field(134, "Author", "Who made it", value => page.winningConditions.author = value);
        Add(new Row
        {
            Top = 204, Spacing = 10,
            Children =
            [
                new Button("Save as new", ButtonStyle.Secondary)
                {
                    Width = 178, Height = 62, TextSize = 21, Name = "SaveNew",
                    Clicked = page.SaveNew,
                },
                new Button("Read again", ButtonStyle.Secondary)
                {
                    Width = 178, Height = 62, TextSize = 21, Name = "Reload",
                    Clicked = page.Reload,
                },
                new Button("Clear board", ButtonStyle.Danger)
                {
                    Width = 178, Height = 62, TextSize = 21, Name = "Clear",
                    Clicked = page.Clear,
                },
            ],
        });
    }

    /// <summary>
    /// The new text is stored before ShowAdvice runs, so the advice can take it into account. This
    /// path doesn't go through the sheet's OnChanged.
    /// </summary>
    TextField Field(float top, string caption, string hint, Action<string> changed)
    {
        Add(new Label(caption, TextStyle.Body.At(20)) { Left = 36, Top = top, Height = 54, Align = Align.Start });
        var field = new TextField
        {
            Left = 116, Right = 34, Top = top, Height = 54,
            TextSize = 20, Placeholder = hint, Limit = 120, Name = caption,
            Changed = value => { changed(value); page.ShowAdvice(); },
        };
        Add(field);
        return field;
    }

    /// <summary>
    /// Reads everything back from the page, so the fields also follow a level that was loaded or
    /// cleared; a missing author shows as empty text.
    /// </summary>
    public override void Refresh() => (name.Text, idea.Text, author.Text) = (page.Title, page.Idea, page.winningConditions.author ?? "");
}
