/*
 * Keeps the on/off state of switches, check boxes and radio buttons in `Toggle` and leaves the
 * drawing to the subclasses' `Show`. A click goes through the `IsOn` setter, which asks the group
 * whether turning off is allowed, stores the state, has the group turn the others off, redraws,
 * and calls `Changed` last. `ToggleGroup` stores no choice of its own: it searches its toggles for
 * the one that's on.
 */
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>Something that's on or off. `Changed` is also called when code changes it.</summary>
public class Toggle : Element, IPointerClick
{
    bool isOn;

    public Toggle() => TakesTouch = true;

    public Action<bool>? Changed { get; set; }
    /// <summary>
    /// Leaves the old group before it joins the new one; null just leaves.
    /// </summary>
    public ToggleGroup? Group { get; set { field?.Remove(this); field = value; value?.Add(this); } }

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            // If the group needs a choice, its chosen toggle can't be turned off directly: a
            // second click on it changes nothing.
            if (!value && Group is { AllowsNone: false } group && group.On == this) return;
            isOn = value;
            // `isOn` is already set here, so the others report `Changed(false)` before this one
            // reports `Changed(true)`.
            if (value) Group?.Turned(this);
            Show();
            Changed?.Invoke(value);
        }
    }

    /// <summary>
    /// Skips the group's check, which could refuse: with A on and B just turned on, `On` still
    /// finds A if A was added first.
    /// </summary>
    internal void TurnOff()
    {
        if (!isOn) return;
        isOn = false;
        Show();
        Changed?.Invoke(false);
    }

    protected virtual void Show() { }

    public void OnPointerClick(PointerEvent e)
    {
        if (AnswersTouch) IsOn = !IsOn;
    }
}

/// <summary>A card with a toggle and its words: a click anywhere on it counts.</summary>
public sealed class ToggleCard(Toggle toggle) : Component, IPointerClick
{
    public void OnPointerClick(PointerEvent e) => toggle.OnPointerClick(e);
}

/// <summary>Toggles of which at most one is on.</summary>
public sealed class ToggleGroup
{
    readonly List<Toggle> toggles = [];

    public bool AllowsNone { get; init; }
    public Toggle? On => toggles.Find(t => t.IsOn);

    internal void Add(Toggle toggle) => toggles.Add(toggle);
    internal void Remove(Toggle toggle) => toggles.Remove(toggle);

    internal void Turned(Toggle on)
    {
        foreach (var toggle in toggles)
            if (toggle != on) toggle.TurnOff();
    }
}

/// <summary>A switch whose knob slides.</summary>
public sealed class Switch : Toggle
{
    readonly Image track, knob;

    public Switch()
    {
        Width = 112;
        Height = 64;
        Add(track = new Image("toggle-off") { Stretch = true, TakesTouch = false });
        Add(knob = new Image("toggle-knob") { TakesTouch = false, Position = new(-24, 1) });
    }

    protected override void Show()
    {
        track.Sprite = Sprites.Find(IsOn ? "toggle-on" : "toggle-off");
        var place = new Vector2(IsOn ? 24 : -24, 1);
        // Slides the knob only while the switch is active; otherwise the knob is put in its place
        // at once.
        if (IsActive) knob.MoveTo(place, .15).SetEase(Ease.OutQuad);
        else knob.Position = place;
    }
}

/// <summary>A box with a check mark.</summary>
public sealed class CheckBox : Toggle
{
    readonly Image mark = new("icon-check") { Width = 56, Height = 56, Y = 2, TakesTouch = false, IsShown = false };

    public CheckBox()
    {
        Width = Height = 52;
        Add(new Image("checkbox") { Stretch = true, TakesTouch = false });
        Add(mark);
    }

    protected override void Show() => mark.IsShown = IsOn;
}

/// <summary>One of several choices; belongs in a group.</summary>
public sealed class RadioButton : Toggle
{
    readonly Image picture = new("radio-off") { Stretch = true, TakesTouch = false };

    public RadioButton()
    {
        Width = Height = 52;
        Add(picture);
    }

    protected override void Show() => picture.Sprite = Sprites.Find(IsOn ? "radio-on" : "radio-off");
}
