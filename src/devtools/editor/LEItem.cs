using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>A brush of the palette: what it puts into a cell, and the pictures that the cell then shows. Held for a moment it offers its variants.</summary>
public sealed class LEItem : Component, IHover, IPointerDown, IPointerUp, IPointerClick, IPointerLeave, IWheel
{
    public enum TYPE { PIECE, PANEL, SHADE, ETC, PORTAL, CONVEYOR }
    public enum COLOR { NONE = -1, RANDOM, RED, YELLOW, GREEN, BLUE, PURPLE, ORANGE, SHARED }
    public enum STRENGTH { NONE = -1, s1 = 1, s2, s3, s4, s5, s6, s7, s8, s9, s10, s11, s12 }
    public enum SHADED { NONE = -1, ONE, TWO, THREE }
    public enum PORTAL { NONE, IN, OUT }
    public enum LOCATION { NONE = -1, FRONT, BACK }

    /// <summary>In what the variants of a brush differ.</summary>
    public enum BTN_TYPE
    {
        POINTER_ON_STRENGTH, POINTER_ON_ETC, POINTER_SWITCH_GROUP, POINTER_ON_COLOR,
        POINTER_ON_EMPTY, POINTER_ON_CREATOR, POINTER_ON_SHADE, POINTER_ON_DROP_DIRECTION,
        POINTER_ON_PUZZLE, POINTER_ON_FAIRY, POINTER_ON_NOT, POINTER_ON_NOT_SCALE,
    }

    internal const float LongPress = .5f;

    public TYPE type;
    public COLOR color = COLOR.NONE;
    public STRENGTH strength = STRENGTH.NONE;
    public SHADED backlayers = SHADED.NONE;
    public PORTAL portal;
    public LOCATION location = LOCATION.NONE;
    public int index, switchPanelGroupIndex, passParameter;
    public SceneObject? variants;
    public LEImage? icon;
    public LEImage[] variantImages = [], subImages = [];
    public BTN_TYPE Event_btn_type = BTN_TYPE.POINTER_ON_NOT;

    /// <summary>The numbers of the variants. `Event_btn_type` tells what they mean.</summary>
    public int[] Event_btn_index = [];
    public Label? passParamTextField;
    /// <summary>The brush's name for the developer, and the name of its button in the scene.</summary>
    public string Title = "", ObjectName = "";
    bool isMouseOver;
    double pressedSec;

    public TYPE Type => type;
    public COLOR Color => color;
    public STRENGTH Strength => strength;
    public SHADED Shaded => backlayers;
    public PORTAL Portal => portal;
    public LOCATION Location => location;
    public int Index => index;
    public int SwitchPanelGroupIndex => switchPanelGroupIndex;
    public LEImage? subImage => subImages.ElementAtOrDefault(0);

    public Toggle Switch => (Toggle)Object;

    /// <summary>The picture on its button.</summary>
    public LEImage? Icon => Object.FindAnywhere("Icon") as LEImage;

    public bool HasColor => Event_btn_type == BTN_TYPE.POINTER_ON_COLOR;
    public bool IsPlate => index is LECell.ClockwiseItem or LECell.CounterclockwiseItem;

    /// <summary>Whether the brush covers four cells at once.</summary>
    public bool IsLarge => IsPlate || type == TYPE.PANEL && index is LECell.Burst or LECell.Tree or LECell.Shelf;

    /// <summary>Whether the brush draws a path from cell to cell.</summary>
    public bool IsPath => type == TYPE.CONVEYOR && !IsPlate || type == TYPE.PANEL && index == LECell.Scroll;

    /// <summary>One line that tells how the brush is used.</summary>
    public string Advice => $"{Title}: {LeftButton} Right button: erase.";

    string LeftButton =>
        IsPath ? "draw from cell to cell."
        : IsLarge ? "covers four cells."
        : type == TYPE.PORTAL ? "the wheel changes its number."
        : Event_btn_index.Length > 1 ? "hold it for variants."
        : "paint with it.";

    public int PassParameter
    {
        get => passParameter;
        set
        {
            passParameter = value;
            if (passParamTextField != null) passParamTextField.Text = $"{value}";
        }
    }

    // ---- Choosing a variant ----

    void Select()
    {
        SetVariantsActive(false);
        LEHelper.CurrentItem = this;
        Switch.IsOn = true;
        LevelEditorPage.Instance?.ShowAdvice();
    }

    public void OnSelectedEmpty(int index)
    {
        (this.index, strength) = (index, 0);
        Select();
    }

    public void OnSelectedColor(int index)
    {
        color = (COLOR)index;
        Select();
    }

    public void OnSelectedStrength(int index)
    {
        strength = (STRENGTH)index;
        if (subImage != null) subImage.Active = index == 2;
        Select();
    }

    public void OnSelectedShade(int index)
    {
        backlayers = (SHADED)index;
        Select();
    }

    public void OnSelectedCreator(int index)
    {
        (this.index, strength) = (index, 0);
        Select();
    }

    public void OnSelectedETC(int index)
    {
        this.index = index;
        Select();
    }

    public void OnSelectedSwitchPanelGroupIndex(int index)
    {
        switchPanelGroupIndex = index;
        Select();
    }

    public void OnSelectedConveyor() => Select();

    /// <summary>Chooses the variant with this number.</summary>
    public void Choose(int number)
    {
        switch (Event_btn_type)
        {
            case BTN_TYPE.POINTER_ON_COLOR: OnSelectedColor(number); break;
            case BTN_TYPE.POINTER_ON_STRENGTH: OnSelectedStrength(number); break;
            case BTN_TYPE.POINTER_ON_SHADE: OnSelectedShade(number); break;
            case BTN_TYPE.POINTER_SWITCH_GROUP: OnSelectedSwitchPanelGroupIndex(number); break;
            default: Select(); break;
        }
    }

    /// <summary>Opens or closes the panel with the variants, which is made on first use.</summary>
    public void SetVariantsActive(bool active)
    {
        if (active && Event_btn_index.Length > 1) variants ??= LevelEditorPage.Instance?.MakeVariants(this);
        if (variants == null) return;
        variants.Active = active;
        if (LevelEditorPage.Instance is { } page) page.curtain.Active = active;
    }

    public void UpdateImage(LEImage img) => Icon?.Take(img);

    // ---- The mouse ----

    public void OnHover(bool isOver) => isMouseOver = isOver;
    public void OnPointerDown(PointerEvent e) => (isMouseOver, pressedSec) = (true, World.Clock.RealTime);
    public void OnPointerUp(PointerEvent e) => pressedSec = 0;
    public void OnPointerLeave(PointerEvent e) => (isMouseOver, pressedSec) = (false, 0);

    /// <summary>Chooses the brush. After a long press the variants stay open when the button is released.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (variants is { Active: true }) LEHelper.CurrentItem = this;
        else Select();
    }

    protected override void OnUpdate()
    {
        if (pressedSec == 0 || !isMouseOver || !Input.Current.IsPointerDown || World.Clock.RealTime - pressedSec <= LongPress) return;
        SetVariantsActive(true);
        pressedSec = World.Clock.RealTime;
    }

    /// <summary>Changes the moves of a bomb. Unlike on the board, no key is needed.</summary>
    public void OnWheel(PointerEvent e)
    {
        if (passParamTextField != null && e.Delta.Y != 0) PassParameter = Math.Max(0, PassParameter + (e.Delta.Y < 0 ? 1 : -1));
    }
}
