namespace Glintmoor.Engine.Ui;

/// <summary>A text whose links can be clicked. It calls `Missed` for clicks beside them, so that its owner can use those.</summary>
public sealed class LinkedText : Label, IPointerClick
{
    public LinkedText(string text, TextStyle style) : base(text, style) => TakesTouch = true;

    /// <summary>Called with the name of the link that was clicked.</summary>
    public Action<string>? Pressed { get; set; }

    /// <summary>Called after a click that meets no link.</summary>
    public Action? Missed { get; set; }

    public void OnPointerClick(PointerEvent e)
    {
        if (LinkAt(ToLocal(e.Position)) is { } link) Pressed?.Invoke(link);
        else Missed?.Invoke();
    }
}
