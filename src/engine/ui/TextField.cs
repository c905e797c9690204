using System.Globalization;
using System.Numerics;

namespace Glintmoor.Engine.Ui;

public enum EditEnd { Entered, LostFocus, Escaped }

/// <summary>One line to write in, or several.</summary>
public sealed class TextField : Element, IPointerDown, IDrag
{
    const float Edge = 20, Padding = 14;
    readonly Image plate = new("input-field") { Stretch = true, TakesTouch = false };
    readonly Clip view = new() { Left = Edge, Right = Edge, Top = 0, Bottom = 0 };
    readonly Element line = new() { Anchor = new(0, .5f), Pivot = new(0, .5f) };
    readonly Label label = new("", TextStyle.Body.At(24)) { Pivot = new(0, .5f), Align = Align.Start, ReadsTags = false };
    readonly Label hint = new("", TextStyle.Body.At(24).In("#6a446888")) { Left = 22, Right = 22, Align = Align.Start };
    readonly Plane caret = new() { Width = 2, Height = 30, Tint = "#5a2a6e", TakesTouch = false, IsShown = false };
    readonly Marks selection = new() { TakesTouch = false, IsShown = false };
    string text = "", composing = "";
    int at, anchor;
    long focusTick;
    double lastPress = double.MinValue;

    public TextField()
    {
        Height = 72;
        TakesTouch = true;
        foreach (var child in new Element[] { plate, hint, view }) Add(child);
        foreach (var child in new Element[] { selection, label, caret }) line.Add(child);
        view.Add(line);
        Add<Component>(new Keys(this));
    }

    public Action<string>? Changed { get; set; }
    public Action<string, EditEnd>? Ended { get; set; }
    public Action<bool>? FocusChanged { get; set; }

    /// <summary>Counted as text length is, in UTF-16 units; 0 for no limit.</summary>
    public int Limit { get; init; }
    public bool OnlyLettersAndDigits { get; init; }
    public bool IsReadOnly { get; set; }
    public string Placeholder { init => hint.Text = value; }

    /// <summary>True selects the whole text when the field gets the focus, since the player will write something new.</summary>
    public bool SelectsAll { get; init; }

    /// <summary>True keeps the focus at Enter: in a chat the next message follows, and in a search the player may correct the word.</summary>
    public bool KeepsFocus { get; init; }

    /// <summary>True wraps the text into several lines, and scrolls up and down with the caret.</summary>
    public bool HasLines
    {
        get => label.Wraps;
        init
        {
            if (!value) return;
            label.Wraps = hint.Wraps = true;
            label.VerticalAlign = hint.VerticalAlign = Align.Start;
            label.Pivot = line.Pivot = new(0, 1);
            line.Anchor = new(0, 1);
            view.Top = view.Bottom = hint.Top = hint.Bottom = Padding;
        }
    }

    public float TextSize
    {
        init
        {
            (label.Style, hint.Style) = (label.Style.At(value), hint.Style.At(value));
            caret.Height = value * 1.25f;
        }
    }

    /// <summary>Width that's left free on the right side, for something else.</summary>
    public float RightRoom { init => view.Right = hint.Right = Edge + value; }
    public bool HasFocus { get; private set; }

    public string Text
    {
        get => text;
        set
        {
            value = Allowed(value ?? "", 0);
            if (value == text) return;
            // A caret at the end of the text stays at its end, so that the player can write on.
            at = anchor = at == text.Length ? value.Length : Math.Min(at, value.Length);
            text = value;
            Show();
            Changed?.Invoke(text);
        }
    }

    string Allowed(string input, int taken)
    {
        bool IsAllowed(char c) => !char.IsControl(c) && (!OnlyLettersAndDigits || char.IsLetterOrDigit(c) || char.IsSurrogate(c));
        var kept = string.Concat(input.TrimEnd('\r', '\n').ReplaceLineEndings(" ").Where(IsAllowed));
        if (Limit <= 0 || kept.Length <= Limit - taken) return kept;
        var length = Math.Max(0, Limit - taken);
        if (length > 0 && char.IsHighSurrogate(kept[length - 1])) length--;
        return kept[..length];
    }

    // ---- Focus ----

    public void Focus()
    {
        if (HasFocus || IsReadOnly || World is not { } world) return;
        world.Get<Focused>().Take(this);
        HasFocus = true;
        focusTick = world.Clock.Ticks;
        Input.Current.Claim(this);
        Input.Current.Happened += Take;
        Show();
        FocusChanged?.Invoke(true);
    }

    public void Blur(EditEnd why = EditEnd.LostFocus)
    {
        if (!HasFocus) return;
        HasFocus = false;
        composing = "";
        World!.Get<Focused>().Drop(this);
        Input.Current.Release(this);
        Input.Current.Happened -= Take;
        Show();
        FocusChanged?.Invoke(false);
        Ended?.Invoke(text, why);
    }

    /// <summary>Takes the focus from whichever field has it. Called when something in front needs the keys.</summary>
    public static void BlurAny() => World.Current.Get<Focused>().Take(null);

    sealed class Focused
    {
        TextField? field;

        public void Take(TextField? next)
        {
            var before = field;
            field = next;
            before?.Blur();
        }

        public void Drop(TextField old)
        {
            if (field == old) field = null;
        }
    }

    protected override void BecameInactive() => Blur();

    // ---- Writing ----

    void Take(InputEvent e)
    {
        switch (e.Kind)
        {
            case InputKind.Text: composing = ""; Insert(e.Text ?? ""); break;
            case InputKind.Compose: composing = e.Text ?? ""; Show(); break;
            case InputKind.KeyDown: Press(e.Key); break;
            case InputKind.PointerDown when !Bounds.Contains(e.Position) && !IsRefused(e.Position): Blur(); break;
        }
    }

    // Whether a press outside the field leaves it the focus. That's so on a disabled button, which may wait for this text, and for the
    // last clicks of a row whose first one has opened this field's window.
    static bool IsRefused(Vector2 press) => Pointer.Current.IsImpatient(press) || Pointer.Current.HitTest(press)?.GetInParents<Button>() is { Enabled: false };

    void Press(Key key)
    {
        var shift = Input.Current.IsKeyHeld(Key.Shift);
        // On some systems AltGr counts as Control and Alt together, but it writes letters.
        if (Input.Current.IsKeyHeld(Key.Control) && !Input.Current.IsKeyHeld(Key.Alt))
        {
            Command(key);
            return;
        }
        switch (key)
        {
            case Key.Enter when KeepsFocus:
                Input.Current.Use(key);
                Ended?.Invoke(text, EditEnd.Entered);
                break;
            // Lines only break where they're full. So Enter writes a space, as line breaks in pasted text do.
            case Key.Enter when HasLines:
                Input.Current.Use(key);
                Insert(" ");
                break;
            case Key.Enter: Finish(key, EditEnd.Entered); break;
            case Key.Up or Key.Down when HasLines:
                Go(IndexAt(label.ToWorld(PlaceOf(at) + new Vector2(0, key == Key.Up ? LineHeight : -LineHeight))), shift);
                break;
            case Key.Escape: Finish(key, EditEnd.Escaped); break;
            case Key.Tab: Leave(shift ? -1 : 1); break;
            case Key.Left: Go(Step(at, -1), shift); break;
            case Key.Right: Go(Step(at, 1), shift); break;
            case Key.Home: Go(0, shift); break;
            case Key.End: Go(text.Length, shift); break;
            case Key.Backspace: Erase(Step(at, -1)); break;
            case Key.Delete: Erase(Step(at, 1)); break;
        }
    }

    // Gives the focus to the window's next field (1) or the one before (-1). After the last field comes the first.
    void Leave(int by)
    {
        var fields = GetInParents<Canvas>()?.GetAllInChildren<TextField>().Where(static f => f is { IsActive: true, IsReadOnly: false }).ToList();
        if (fields is not { Count: > 1 }) return;
        var next = fields[(fields.IndexOf(this) + by + fields.Count) % fields.Count];
        next.Focus();
        next.SelectAll();
    }

    void SelectAll()
    {
        Go(0, false);
        Go(text.Length, true);
    }

    // The key that ends the writing doesn't also close the popup behind.
    void Finish(Key key, EditEnd why)
    {
        Input.Current.Use(key);
        Blur(why);
    }

    void Command(Key key)
    {
        var clipboard = World!.Get<Clipboard>();
        var (from, to) = (Math.Min(at, anchor), Math.Max(at, anchor));
        switch (key)
        {
            case Key.A: SelectAll(); break;
            case Key.C when to > from: clipboard.Text = text[from..to]; break;
            case Key.X when to > from: clipboard.Text = text[from..to]; Insert(""); break;
            case Key.V: Insert(clipboard.Text); break;
        }
    }

    // The place of the next or the previous character as readers count them: one may take several `char`s.
    int Step(int from, int by)
    {
        if (by > 0) return from < text.Length ? from + StringInfo.GetNextTextElementLength(text, from) : from;
        var last = 0;
        for (var i = 0; i < from; i += StringInfo.GetNextTextElementLength(text, i)) last = i;
        return last;
    }

    void Go(int to, bool selects)
    {
        at = to;
        if (!selects) anchor = to;
        Show();
    }

    void Erase(int other)
    {
        if (at == anchor) anchor = other;
        Insert("");
    }

    void Insert(string input)
    {
        if (IsReadOnly) return;
        var (from, to) = (Math.Min(at, anchor), Math.Max(at, anchor));
        var added = Allowed(input, text.Length - (to - from));
        var next = text[..from] + added + text[to..];
        at = anchor = from + added.Length;
        // When the player writes on in a full field, `Changed` is called again, so that its owner can tell them.
        var isFull = input.Length > 0 && next.Length == Limit;
        var isNew = next != text;
        text = next;
        if (isNew || isFull) Changed?.Invoke(text);
        Show();
    }

    // ---- Look ----

    public void OnPointerDown(PointerEvent e)
    {
        // This click belongs to a row of clicks on something that has just closed in front of the field.
        if (!HasFocus && Pointer.Current.IsImpatient(e.Position)) return;
        var (comesBack, before, now) = (SelectsAll && !HasFocus, lastPress, World!.Clock.RealTime);
        lastPress = now;
        Focus();
        if (comesBack) SelectAll();
        else if (now - before < Haste.Row) SelectWord(IndexAt(e.Position));
        else Go(IndexAt(e.Position), Input.Current.IsKeyHeld(Key.Shift));
    }

    // Selects the word that was double-clicked.
    void SelectWord(int inside)
    {
        var (from, to) = (inside, inside);
        while (from > 0 && text[from - 1] != ' ') from--;
        while (to < text.Length && text[to] != ' ') to++;
        Go(from, false);
        Go(to, true);
    }

    public void OnDrag(PointerEvent e)
    {
        if (HasFocus) Go(IndexAt(e.Position), true);
    }

    int IndexAt(Vector2 point)
    {
        var at = label.ToLocal(point);
        var (best, least) = (0, float.MaxValue);
        for (var i = 0; i <= text.Length; i = i < text.Length ? Step(i, 1) : i + 1)
        {
            var place = PlaceOf(i);
            // The right line counts more than the right letter.
            var distance = MathF.Abs(place.X - at.X) + (HasLines ? 1000 * MathF.Round(MathF.Abs(place.Y - at.Y) / LineHeight) : 0);
            if (distance < least) (best, least) = (i, distance);
        }
        return best;
    }

    float LineHeight => label.Style.Size * label.Style.Leading;

    // The middle of a caret before this character, in the label's coordinates.
    Vector2 PlaceOf(int index)
    {
        if (label.Text.Length == 0) return new(label.LocalBounds.X, HasLines ? label.LocalBounds.Top - LineHeight / 2 : 0);
        var (place, _) = label.CharacterAt(index);
        return new(place.X, HasLines ? place.Y + label.Style.Size * .35f : 0);
    }

    void Show()
    {
        if (HasLines) label.Width = view.Size.X;
        label.Text = text[..at] + composing + text[at..];
        hint.IsShown = label.Text.Length == 0;
        plate.Sprite = Sprites.Find(HasFocus ? "input-field-active" : "input-field");
        var place = PlaceOf(at + composing.Length);
        caret.Position = place + new Vector2(1, 0);
        selection.IsShown = HasFocus && at != anchor;
        if (selection.IsShown) Mark(Math.Min(at, anchor), Math.Max(at, anchor));
        KeepCaretInView(place);
        if (HasFocus) Input.Current.Caret = CaretPlace;
        if (World is { } world) focusTick = world.Clock.Ticks;
    }

    void Mark(int from, int to)
    {
        selection.Boxes.Clear();
        for (var i = from; i < to; i = Step(i, 1))
        {
            var (place, advance) = (PlaceOf(i), label.CharacterAt(i).Advance);
            var (left, bottom) = (Math.Min(place.X, place.X + advance), place.Y - caret.Height * .53f);
            selection.Boxes.Add(new(left, bottom, MathF.Abs(advance), caret.Height * 1.06f));
        }
    }

    // A text longer than the field moves along with the caret.
    void KeepCaretInView(Vector2 place)
    {
        const float margin = 4;
        if (HasLines)
        {
            // Whole lines, so that none is cut at the top.
            var (height, room) = (label.Size.Y, MathF.Max(1, MathF.Floor(view.Size.Y / LineHeight)) * LineHeight);
            var (top, shown) = (-place.Y - LineHeight / 2, line.AnchoredPosition.Y);
            var nearest = Math.Min(Math.Min(top, height - room), Math.Max(shown, top + LineHeight - room));
            line.AnchoredPosition = new(0, height <= room || !HasFocus ? 0 : Math.Max(0, nearest));
            return;
        }
        var width = view.Size.X - margin;
        var shift = HasFocus ? Math.Clamp(line.AnchoredPosition.X, Math.Min(0, width - label.Size.X), 0) : 0;
        line.AnchoredPosition = new(HasFocus ? Math.Clamp(shift, -place.X, Math.Max(-place.X, width - place.X)) : 0, 0);
    }

    /// <summary>Where input methods open their window, on the stage.</summary>
    public Vector2 CaretPlace => caret.WorldPosition;

    protected override void Resized() => Show();

    // What is selected, letter by letter.
    sealed class Marks : Element
    {
        public readonly List<Box> Boxes = [];

        protected internal override void Draw(Painter painter)
        {
            foreach (var box in Boxes) painter.Fill(box, "#9ceaff90");
        }
    }

    sealed class Keys(TextField field) : Component
    {
        protected override void OnUpdate() =>
            field.caret.IsShown = field.HasFocus && (World.Clock.Ticks - field.focusTick) / 32 % 2 == 0;
    }
}

/// <summary>Copied text. The window connects it with the machine's clipboard.</summary>
public sealed class Clipboard
{
    string text = "";
    public Func<string>? Read { get; set; }
    public Action<string>? Write { get; set; }

    public string Text
    {
        get => Read?.Invoke() ?? text;
        set
        {
            text = value;
            Write?.Invoke(value);
        }
    }
}
