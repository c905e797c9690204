namespace Glintmoor.Engine.Ui;

/// <summary>A number in the corner of something, such as how many of a booster are left.</summary>
public sealed class CountBadge : Element
{
    readonly Label number;

    public CountBadge(float textSize = 22)
    {
        (Width, Height) = (44, 40);
        Add(new Image("badge-number") { Stretch = true, TakesTouch = false });
        Add(number = new Label("", TextStyle.Label.At(textSize)) { Y = 1, Width = 27 });
    }

    public string Text { set => number.Text = value; }
    public float TextSize { set => number.Style = TextStyle.Label.At(value); }
}

/// <summary>A round dot that asks for attention, with a number if there is one.</summary>
public sealed class NoticeDot : Element
{
    readonly Label number;

    public NoticeDot(string text = "")
    {
        Width = Height = 36;
        Add(new Image("badge-dot") { Stretch = true, TakesTouch = false });
        Add(number = new Label(text, TextStyle.Label.At(20)) { Width = 26 });
    }

    public string Text { get => number.Text; set => number.Text = value; }
}
