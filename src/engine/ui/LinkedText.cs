namespace Glintmoor.Engine.Ui;

/// A text whose links can be clicked. It calls `Missed` for clicks beside them, so that its owner can use those.
public sealed class LinkedText : Label, IPointerClick
{
    public LinkedText(string text, TextStyle style) : base(text, style) => TakesTouch = true;

    /// With the link's name.
    public Action<string>? Pressed { get; set; }

    /// For a click that meets no link.
    public Action? Missed { get; set; }

    public void OnPointerClick(PointerEvent e)
    {
        if (LinkAt(ToLocal(e.Position)) is { } link) Pressed?.Invoke(link);
        else Missed?.Invoke();
    }
}
