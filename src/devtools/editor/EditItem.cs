using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>A button of the palette whose right click opens pictures to choose from.</summary>
public sealed class EditItem : Component, IHover, IPointerClick
{
    Toggle toggle = null!;
    bool isMouseOver, isMouseDown;

    /// <summary>Whether the panel with the pictures is open. `SetSubPanelActive` opens and closes it. Both are null for a button without one.</summary>
    public Func<bool>? IsOpen { get; init; }
    public Action<bool>? SetSubPanelActive { get; init; }
    public LEImage[] subImages = [];

    protected override void OnWake() => toggle = (Toggle)Object;

    public void OnHover(bool isOver) => isMouseOver = isOver;

    protected override void OnUpdate()
    {
        var isDown = isMouseOver && Input.Current.IsSecondaryDown;
        if (isDown && !isMouseDown) OnRightClick();
        isMouseDown = isDown;
    }

    void OnRightClick()
    {
        toggle.IsOn = true;
        SetSubPanelActive?.Invoke(IsOpen?.Invoke() != true);
    }

    /// <summary>The left mouse button closes the panel that the right one has opened.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (e.Held < LEItem.LongPress && IsOpen?.Invoke() == true) SetSubPanelActive?.Invoke(false);
    }

    public void OnSelected()
    {
        if (!toggle.IsOn) SetSubPanelActive?.Invoke(false);
    }

    public void OnSubSelected(int index)
    {
        (toggle.FindAnywhere("Icon") as LEImage)?.Take(subImages[index]);
        SetSubPanelActive?.Invoke(false);
    }
}
