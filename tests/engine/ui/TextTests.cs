using System.Numerics;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Engine.Tests.Ui;

public class TextTests
{
    static readonly TextStyle style = TextStyle.Body.At(20);

    [Theory]
    [InlineData("Zażółć gęślą jaźń, İstanbul"), InlineData("Съешь же ещё"), InlineData("Γειά σου"), InlineData("こんにちは")]
    [InlineData("안녕하세요"), InlineData("你好，世界"), InlineData("สวัสดี"), InlineData("مرحبا"), InlineData("नमस्ते")]
    [InlineData("🎉🔥")]
    public void Every_script_is_measured_as_its_letters_need(string text)
    {
        var size = Label.Measure(text, style);
        Assert.InRange(size.X, text.Length * 20 * .35f, text.Length * 20 * 1.1f);
        Assert.Equal(size, Label.Measure(text, style));
        Assert.Equal(size.X * 2, Label.Measure(text, style.At(40)).X, .1f);
    }

    [Fact]
    public void A_wrapped_text_keeps_to_one_font()
    {
        // The font of headings has no "ż", so the whole text is set in the font of `Body`, which has all letters.
        var alone = Label.Measure("dommmmmm", style).X;
        Assert.NotEqual(alone, Label.Measure("dommmmmm", TextStyle.Heading.At(20)).X, 1f);
        Assert.Equal(alone, Label.Measure("ż dommmmmm", TextStyle.Heading.At(20), alone + 1).X, .1f);
    }

    [Fact]
    public void Long_texts_wrap_between_words_or_ideographs()
    {
        var line = Label.Measure("One", style).Y;
        Assert.Equal(line, Label.Measure("One two three", style, 500).Y);
        var wrapped = Label.Measure("One two three four five six", style, 100);
        Assert.True(wrapped.X <= 100 && wrapped.Y >= 3 * line - .1f);
        Assert.True(Label.Measure("こんにちはこんにちは", style, 100).Y >= 2 * line - .1f);
        var cut = Label.Measure(new string('m', 30) + " end", style, 100);
        Assert.True(cut.X <= 100 && cut.Y >= 5 * line - .1f);
        Assert.Equal(2 * line, Label.Measure("One\ntwo", style).Y, .1f);
    }

    [Fact]
    public void No_word_is_left_over_below_lines_in_the_middle() => Stage.Run(stage =>
    {
        const string text = "Use them to lay the pieces.";
        var label = stage.Show(new Label(text, style) { Width = Label.Measure("Use them to lay the", style).X + 2, Wraps = true });
        float Line(string word) => label.CharacterAt(text.IndexOf(word, StringComparison.Ordinal)).Place.Y;
        Assert.True(Line("Use") > Line("lay"));
        Assert.Equal(Line("pieces"), Line("lay"));
    });

    [Fact]
    public void The_pen_stands_after_the_last_letter_in_any_script() => Stage.Run(stage =>
    {
        var label = stage.Show(new Label("Zoé ж 12", TextStyle.Body));
        Assert.Equal(label.LocalBounds.Right, label.CharacterAt(8).Place.X, .01);
    });

    [Fact]
    public void A_long_word_fits_even_a_button_that_is_higher_than_wide() => Stage.Run(stage =>
    {
        var label = stage.Show(new Button("Congratulations") { Width = 50, Height = 100 }).GetInChildren<Label>()!;
        Assert.InRange(label.Size.X, 1, 50);
    });

    [Fact]
    public void Tags_are_read_only_where_they_may_be() => Stage.Run(stage =>
    {
        float Width(string text, bool tags) => stage.Show(new Label(text, style) { ReadsTags = tags }).Size.X;
        Assert.Equal(Width("Hi you", false), Width("<b>Hi</b> <color=red>you</color>", true), 1f);
        Assert.True(Width("<b>Hi</b>", false) > 2 * Width("Hi", true));
        Assert.Equal(Width("a < b <3 <unknown>", false), Width("a < b <3 <unknown>", true), .1f);
        Assert.True(Width("\ud83d lone \ude00 <size=oops>", true) > 0);
    });

    [Fact]
    public void What_a_player_wrote_stands_literally_among_tags() =>
        Assert.Equal(
            Label.Measure("Kick <size=90>?", style, readsTags: false).X,
            Label.Measure($"Kick <b>{Label.Quote("<size=90>")}</b>?", style).X, .1f);

    /// <summary>`seen` is the text as its letters stand on the screen, from left to right.</summary>
    [Theory]
    [InlineData("ab אבג cd", "ab גבא cd")]
    [InlineData("אב ab cd גד", "דג ab cd בא")]
    [InlineData("אב joined", "בא joined", true)]
    [InlineData("10\u066c000", "10\u066c000")]
    [InlineData("10\u066c000 coins", "10\u066c000 coins")]
    public void Two_directions_meet_on_one_line(string text, string seen, bool isEnglish = false) => Stage.Run(stage =>
    {
        var label = stage.Show(new Label(text, style with { IsEnglish = isEnglish }) { ReadsTags = false });
        float Middle(int i) => label.CharacterAt(i) is var (place, advance) ? place.X + advance / 2 : 0;
        Assert.Equal(
            seen.Replace(" ", ""),
            string.Concat(Enumerable.Range(0, text.Length).Where(i => text[i] != ' ').OrderBy(Middle).Select(i => text[i])));
    });

    [Fact]
    public void Several_lines_are_written_like_one() => Stage.Run(stage =>
    {
        var field = stage.Show(new TextField { Width = 200, Height = 90, HasLines = true, TextSize = 20 });
        field.Focus();
        stage.Type("one two three four five six seven eight nine");
        stage.Press(Key.Enter);
        stage.Type("ten");
        Assert.EndsWith("nine ten", field.Text);
        var end = field.CaretPlace;
        stage.Press(Key.Up);
        Assert.True(field.CaretPlace.Y > end.Y + 10 && field.Bounds.Contains(field.CaretPlace));
        for (var i = 0; i < 9; i++) stage.Press(Key.Up);
        stage.Type(">");
        Assert.Contains('>', field.Text[..12]);
        Assert.True(field.Bounds.Contains(field.CaretPlace));
    });

    [Fact]
    public void Who_chats_goes_on_after_Enter() => Stage.Run(stage =>
    {
        var field = stage.Show(new TextField { Width = 200, KeepsFocus = true, Ended = (text, why) => stage.Heard.Add($"{text} {why}") });
        field.Focus();
        stage.Type("👍🏽");
        stage.Press(Key.Backspace);
        stage.Type("hi");
        stage.Press(Key.Enter);
        Assert.True(field.HasFocus);
        stage.Press(Key.Escape);
        Assert.Equal((false, "hi"), (field.HasFocus, field.Text));
        Assert.Equal(["hi Entered", "hi Escaped"], stage.Heard);
    });

    [Fact]
    public void Tab_leads_to_the_windows_next_field_and_around() => Stage.Run(stage =>
    {
        TextField first = new() { Width = 200, Y = 90 }, locked = new() { Width = 200, IsReadOnly = true }, last = new() { Width = 200, Y = -90 };
        stage.Show(new Element { Children = [first, locked, last] });
        first.Focus();
        stage.Type("name");
        stage.Press(Key.Tab);
        stage.Type("words");
        stage.Press(Key.Tab);
        stage.Type("new");
        Assert.Equal(("new", "", "words"), (first.Text, locked.Text, last.Text));
    });

    [Fact]
    public void A_name_too_long_for_its_place_ends_in_dots() => Stage.Run(stage =>
    {
        var label = stage.Show(new Label("Maximiliane of the Moor", style) { Width = 120, Ellipsis = true, Align = Align.Start });
        Assert.EndsWith("…", label.ShownText);
        Assert.True(Label.Measure(label.ShownText, style).X <= 120);
        label.Width = 400;
        Assert.Equal(label.Text, label.ShownText);
    });

    [Fact]
    public void A_field_tells_of_every_change_once() => Stage.Run(stage =>
    {
        var heard = stage.Heard;
        var field =
            stage.Show(new TextField { Width = 200, Limit = 5, Changed = heard.Add, Ended = (text, why) => heard.Add($"{text} {why}") });
        field.Text = "ab";
        field.Text = "ab";
        field.Focus();
        stage.Type("cd\n😀");
        stage.Press(Key.Backspace);
        stage.Press(Key.Home);
        stage.Press(Key.Delete);
        stage.Press(Key.Enter);
        stage.Type("unheard");
        Assert.Equal(["ab", "abcd ", "abcd", "bcd", "bcd Entered"], heard);
    });

    [Fact]
    public void A_double_click_takes_a_word_and_a_third_letter_nothing() => Stage.Run(stage =>
    {
        var field = stage.Show(new TextField { Width = 200, SelectsAll = true, Text = "Foxes" });
        for (var i = 0; i < 2; i++) stage.Click(field.Bounds.Center);
        stage.Type("Owls of the moor");
        stage.World.Tick(60);
        for (var i = 0; i < 2; i++) stage.Click(new(field.Bounds.X + 30, field.Bounds.Center.Y));
        stage.Type("Mice");
        stage.Press(Key.Control, releases: false);
        stage.Press(Key.Alt, releases: false);
        stage.Press(Key.A);
        stage.Type("ą");
        Assert.Equal("Miceą of the moor", field.Text);
    });

    [Fact]
    public void Keys_choose_copy_cut_and_paste() => Stage.Run(stage =>
    {
        var field = stage.Show(new TextField { Width = 200, Text = "👨‍👩‍👧 moor" });
        field.Focus();
        void Command(params Key[] keys)
        {
            stage.Press(Key.Control, releases: false);
            foreach (var key in keys) stage.Press(key);
            Input.Current.Report(new(InputKind.KeyUp, Key: Key.Control));
        }
        stage.Press(Key.Home);
        stage.Press(Key.Shift, releases: false);
        stage.Press(Key.Right);
        Input.Current.Report(new(InputKind.KeyUp, Key: Key.Shift));
        Command(Key.C);
        stage.Press(Key.End);
        Command(Key.V);
        Assert.Equal("👨‍👩‍👧 moor👨‍👩‍👧", field.Text);
        Command(Key.A, Key.X);
        Assert.Equal("", field.Text);
        Command(Key.V, Key.V);
        Assert.Equal("👨‍👩‍👧 moor👨‍👩‍👧👨‍👩‍👧 moor👨‍👩‍👧", field.Text);
    });

    [Fact]
    public void The_caret_stays_in_view_of_a_long_text() => Stage.Run(stage =>
    {
        var field = stage.Show(new TextField { Width = 200 });
        field.Focus();
        stage.Type(new string('m', 60));
        Assert.True(field.Bounds.Contains(field.CaretPlace));
        stage.Press(Key.Home);
        Assert.True(field.Bounds.Contains(field.CaretPlace));
        stage.Click(new Vector2(10, 10));
        Assert.False(field.HasFocus);
    });

    [Fact]
    public void A_button_that_is_off_leaves_the_keys_to_the_field() => Stage.Run(stage =>
    {
        var field = stage.Show(new TextField { Width = 200, Y = 200 });
        var button = stage.Show(new Button("OK") { Width = 200, Height = 80, Enabled = false });
        field.Focus();
        stage.Click(button.Bounds.Center);
        stage.Type("Glint");
        Assert.Equal((true, "Glint"), (field.HasFocus, field.Text));
        button.Enabled = true;
        stage.Click(button.Bounds.Center);
        Assert.False(field.HasFocus);
    });
}
