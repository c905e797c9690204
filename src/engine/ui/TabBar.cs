/*
 * Lays out equally wide tabs and keeps one of them open. Clicks and code both go through
 * `Selected`, which calls `Show` to restyle the tabs and move the plate, then `Changed`. `Show`
 * hands each picture to `Bring`, which either sets its place and scale at once or glides there.
 */
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>The bar along the foot of the stage. The open tab's icon grows and rises out of it.</summary>
public sealed class TabBar : Element
{
    const float Resting = 66, Open = 100;
    const double Seconds = .2;

    readonly Image plate = new("tab-selected") { Bottom = 0, TakesTouch = false };
    readonly Tab[] tabs;
    /// <summary>
    /// Starts at -1 so that the constructor's `Selected = 0` counts as a change and runs `Show`.
    /// </summary>
    int selected = -1;

    sealed record Tab(Button Button, Image Icon, Label Label, NoticeDot Dot);

    public TabBar(params (string Icon, string Text)[] content)
    {
        (Left, Right, Bottom, Height) = (0, 0, 0, 128);
        TakesTouch = true;
        Add(new Image("tab-bar-side") { Left = -Screen.Beside, Right = -Screen.Beside, Top = 0, Bottom = 0 });
        // A window that is taller than the stage shows what lies below its foot, be it a single pixel.
        Add(new Plane
        {
            Left = -Screen.Beside, Right = -Screen.Beside, Bottom = -Camera.Stage.Y, Height = Camera.Stage.Y,
            Tint = "#2f2277", TakesTouch = false,
        });
        // Starts at 1, since lines only stand between tabs: four tabs get three.
        for (var i = 1; i < content.Length; i++)
            Add(new Plane
            {
                Left = i * Camera.Stage.X / content.Length - 1,
                Width = 3, Top = 36, Bottom = 14, Tint = "#1d114580", TakesTouch = false,
            });
        Add(plate);
        // Must come before the calls of `Make`, which divides the stage's width by `tabs.Length`.
        tabs = new Tab[content.Length];
        for (var i = 0; i < content.Length; i++) tabs[i] = Make(i, content[i].Icon, content[i].Text);
        Selected = 0;
    }

    /// <summary>Called with the index of the new tab, also when code has selected it.</summary>
    public Action<int>? Changed { get; set; }

    public int Selected
    {
        get => selected;
        set
        {
            // An index out of range is ignored, and so is a click on the open tab: neither calls
            // `Changed`.
            if (value == selected || value < 0 || value >= tabs.Length) return;
            selected = value;
            Show();
            Changed?.Invoke(value);
        }
    }

    /// <summary>
    /// Here an index out of range throws, unlike in `Selected`.
    /// </summary>
    public void ShowNotice(int tab, bool on) => tabs[tab].Dot.Active = on;

    Tab Make(int index, string picture, string text)
    {
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Image(picture) { Width = Resting, Height = Resting, Y = 10, KeepsAspect = true, TakesTouch = false }.Into(out var icon),
                new Label(text) { Bottom = 8, Width = 116 }.Into(out var label),
                new NoticeDot { X = 32, Y = 38, UniformScale = .8f, Active = false }.Into(out var dot),
            ],
        };
        var width = Camera.Stage.X / tabs.Length;
        var button = new Button(face)
        {
            Left = index * width, Width = width, Top = 0, Bottom = 0, Name = text,
            Clicked = () => Selected = index,
        };
        Add(button);
        return new Tab(button, icon, label, dot);
    }

    void Show()
    {
        // Goes through all tabs, not just the new one, so the tab that was open shrinks back too.
        for (var i = 0; i < tabs.Length; i++)
        {
            var (tab, isOpen) = (tabs[i], i == selected);
            tab.Label.Style = isOpen ? TextStyle.Label.At(22) : TextStyle.BodyOnDark.At(19);
            Bring(tab.Icon, new(0, isOpen ? 36 : 10), isOpen ? Open / Resting : 1);
        }
        // Counted from the bar's centre: with four tabs on a stage 800 wide, the first gives .5 *
        // 800 / 4 - 400 = -300.
        var middle = (selected + .5f) * Camera.Stage.X / tabs.Length - Camera.Stage.X / 2;
        Bring(plate, new(middle, plate.Y), 1);
    }

    void Bring(Image picture, Vector2 place, float scale)
    {
        if (!IsActive)
        {
            (picture.Position, picture.UniformScale) = (place, scale);
            return;
        }
        // Ends a glide that is still running, or two would pull at the same picture when tabs
        // change quickly.
        Tweens.Current.KillTarget(picture);
        picture.MoveTo(place, Seconds).SetEase(Ease.OutBack);
        picture.ScaleTo(scale, Seconds).SetEase(Ease.OutBack);
    }
}
