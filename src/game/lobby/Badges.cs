using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// <summary>A badge that decides itself whether it's shown, each time `UpdateActivation` is called.</summary>
public interface IBadge
{
    void UpdateActivation();
    SceneObject Object { get; }
}

/// <summary>A feature's button at the edge of the lobby: a picture, a name, a line for its countdown and a number that asks for attention.</summary>
public abstract class BadgeHandler(string icon, string title) : Component, IBadge
{
    internal const float Width = 120, Height = 150;
    readonly Image picture = new(icon) { Top = 14, Width = 92, Height = 92, KeepsAspect = true, TakesTouch = false };
    readonly Label name = new(title, TextStyle.Label.At(20)) { Bottom = 18, Width = 112 };
    readonly Countdown info = new(TextStyle.Label.At(18).In("#ffd56a")) { Bottom = 10, Width = 108 };
    readonly NoticeDot notice = new() { Right = -10, Top = -10, Active = false };
    readonly ProgressBar gauge = new("gauge-track", "gauge-fill") { Bottom = 11, Width = 98, Active = false };
    readonly Label gaugeText = new("", TextStyle.Label.At(16));

    /// <summary>
    /// Asks its feature anew, and sets <see cref="IsShown"/>, <see cref="Info"/>,
    /// <see cref="Progress"/> or <see cref="CountDown"/>, and <see cref="Notice"/>.
    /// </summary>
    public virtual void UpdateActivation() { }
    protected abstract void OnClickBadge();

    protected bool IsShown { set => Object.Active = value; }

    protected string Info { set => ShowInfo(null, value); }

    /// <summary>Shows a progress bar with a text in place of `Info`.</summary>
    protected (float Part, string Text) Progress
    {
        set
        {
            ShowInfo(null, "");
            gauge.Active = true;
            (picture.Width, picture.Height, name.Bottom) = (76, 76, 38);
            gauge.Value = value.Part > 0 ? Math.Max(.1f, value.Part) : 0;
            gaugeText.Text = value.Text;
        }
    }

    /// <summary>Shows the time left in place of `Info`. When it's over, all badges are updated.</summary>
    protected void CountDown(Func<TimeSpan> left, bool hasSeconds = false)
    {
        info.HasSeconds = hasSeconds;
        ShowInfo(left, "");
    }

    /// <summary>Changes the badge's picture and name, for features that don't always look the same.</summary>
    protected void Show(Sprite? sprite, string title) => (picture.Sprite, name.Text) = (sprite ?? picture.Sprite, title);
    protected Image Picture => picture;

    // Shows a countdown or a text. The picture shrinks to make room for it.
    void ShowInfo(Func<TimeSpan>? left, string text)
    {
        info.Show(left, text);
        gauge.Active = false;
        (picture.Width, picture.Height, name.Bottom) = info.Text.Length > 0 ? (80, 80, 32) : (92, 92, 18);
    }

    /// <summary>The text in the dot that asks for attention. Null hides the dot; an empty text shows it without a number.</summary>
    protected string? Notice { set => (notice.Active, notice.Text) = (value != null, value ?? ""); }

    internal Element Tree(float edge, bool isRight, Action outdated)
    {
        info.Finished = outdated;
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Image("hud-plate") { Left = -6, Right = -6, Top = -7, Bottom = -10, TakesTouch = false },
                picture, name, info, gauge.Holding(gaugeText), notice,
            ],
        };
        var badge = new Element
        {
            Width = Width, Height = Height, Active = false, Name = GetType().Name,
            Children = [new Button(face) { Stretch = true, Name = GetType().Name, Clicked = OnClickBadge }],
        };
        if (isRight) badge.Right = edge;
        else badge.Left = edge;
        return badge.With(this);
    }
}

/// <summary>The badges at both edges of the lobby. Each side shows the first three that have something to offer.</summary>
public sealed class BadgeController : Component
{
    const int maxBadgeCountPerSide = 3;
    const float Edge = 14, First = 224, Step = 162;
    readonly BadgeHandler[] left, right;

    BadgeController(BadgeHandler[] left, BadgeHandler[] right) => (this.left, this.right) = (left, right);

    internal static Element Make(BadgeHandler[] left, BadgeHandler[] right, out BadgeController made)
    {
        var edges = new Element { Stretch = true, Name = "Badges" };
        var controller = made = new BadgeController(left, right);
        foreach (var badge in left) edges.Add(badge.Tree(Edge, isRight: false, controller.UpdateBadge));
        foreach (var badge in right) edges.Add(badge.Tree(Edge, isRight: true, controller.UpdateBadge));
        return edges.With(controller);
    }

    protected override void OnEnable()
    {
        PopupEvent.OnDidEnter += UpdateBadge;
        PopupEvent.OnWillLeave += UpdateBadge;
        Midnight.Passed += UpdateBadge;
    }

    protected override void OnDisable()
    {
        PopupEvent.OnDidEnter -= UpdateBadge;
        PopupEvent.OnWillLeave -= UpdateBadge;
        Midnight.Passed -= UpdateBadge;
    }

    public void UpdateBadge()
    {
        Arrange(left);
        Arrange(right);
    }

    static void Arrange(BadgeHandler[] side)
    {
        var seen = 0;
        foreach (var badge in side)
        {
            var face = (Element)badge.Object;
            var (wasSeen, before) = (face.IsActive, face.Position);
            World.Guard(badge.UpdateActivation);
            if (face.Active && seen == maxBadgeCountPerSide) face.Active = false;
            if (face.Active) Bring(face, First + Step * seen++, wasSeen, before);
        }
    }

    // Puts a badge in its place. One that was visible before glides there, a new one fades in.
    static void Bring(Element badge, float top, bool wasSeen, Vector2 before)
    {
        Tweens.Current.KillTarget(badge);
        badge.Top = top;
        var place = badge.Position;
        if (!wasSeen) badge.Opacity = badge.IsActive ? 0 : 1;
        else if (place != before)
        {
            badge.Position = before;
            badge.MoveTo(place, .2).SetEase(Ease.OutCubic);
        }
        if (badge.Opacity < 1) badge.FadeTo(1, .15);
    }
}
