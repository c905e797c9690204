/*
 * Shows a bubble with a team's name and badge at a given place, and hands its data to
 * OnClickBubble when it is clicked. Tree builds the elements and has to run before ShowWithData.
 * ShowWithData sets the time at which the bubble ends, OnUpdate watches that time, and Attention
 * lets it be put off while the mouse is over the button. Click, escape, blocker, popup and timeout
 * all close it through Hide, which fades it out and only then deactivates it.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;

/// <summary>A bubble that leads from a board's line to the team. It hides by itself after a while.</summary>
public sealed class HoverBubble : Component, IEscapeListener
{
    const string Blocker = "Talmor_UIBlocker";
    const double Comes = .2, Stays = 2;
    const float Wide = 376, High = 116, Margin = 12;

    readonly Image badge = new() { Left = 22, Top = 18, Width = 62, Height = 62, TakesTouch = false };
    readonly Label title = new("", TextStyle.Heading.At(25))
    {
        Left = 96, Top = 17, Width = 222, Height = 34,
        Align = Align.Start, ReadsTags = false, Ellipsis = true,
    };
    Element scaleRoot = null!;
    Canvas canvas = null!;
    /// <summary>
    /// The time on the world's clock at which the bubble hides by itself.
    /// </summary>
    double end;
    /// <summary>
    /// `isLeaving` is true from the start of Hide until the next ShowWithData, so a second Hide
    /// can't restart the fade.
    /// </summary>
    bool isLeaving, isWatched;

    public Action<object?>? OnClickBubble { get; set; }
    public object? Data { get; private set; }

    public SceneObject Tree()
    {
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Image("bubble") { Stretch = true, TakesTouch = false }, badge, title,
                new Label("Visit the team", TextStyle.Body.At(19)) { Left = 96, Top = 51, Width = 176, Height = 26, Align = Align.Start },
                new Image("icon-next") { Right = 20, Top = 30, Width = 38, Height = 38, TakesTouch = false },
            ],
        };
        var button = new Button(face)
        {
            Stretch = true, Name = "VisitTeam", Sound = "Talmor_button_click",
            Clicked = OnClickBubbleInternal,
        };
        scaleRoot = new Element { Width = Wide, Height = High, Children = [button.With(new Attention { Bubble = this })] };
        return (canvas = new Canvas { Active = false, Name = "TeamBubble", Children = [scaleRoot] }).With(this);
    }

    public void ShowWithData(Vector2 pos, object? data, string name, Sprite? picture)
    {
        (Data, title.Text, badge.Sprite) = (data, name, picture);
        // The bubble goes above the canvas that holds it, and the blocker just below the bubble. A
        // parent with order 5 gives 105 and 104.
        if (Object.TraverseParents().OfType<Canvas>().FirstOrDefault() is { } parent)
            (canvas.Layer, canvas.Order) = (parent.Layer, parent.Order + 100);
        // The bubble may still be fading out, which would hide it again at the end.
        Stop();
        UIBlocker.Setup(Object.Id, Hide, canvas.Layer, canvas.Order - 1, Blocker, .8f);
        (Object.Active, canvas.Opacity, scaleRoot.UniformScale, isLeaving, isWatched) = (true, 0, 1, false, false);
        scaleRoot.WorldPosition = pos;
        scaleRoot.PunchScale(new(.05f), Comes, 1, 1);
        canvas.FadeTo(1, Comes);
        // The time to appear is added to the stay, so the bubble closes after 2.2 seconds unless
        // the mouse holds it.
        end = World.Clock.Time + Comes + Stays;
    }

    /// <summary>The top bar can be clicked while the bubble is open. A popup opened from there hides the bubble.</summary>
    protected override void OnEnable()
    {
        EscapeButtonHandler.Instance.PushListener(this);
        PopupEvent.OnWillEnter += Hide;
    }

    protected override void OnDisable()
    {
        EscapeButtonHandler.Instance.Remove(this);
        PopupEvent.OnWillEnter -= Hide;
    }

    public void OnEscape() => Hide();

    void Stop()
    {
        Tweens.Current.KillTarget(canvas);
        Tweens.Current.KillTarget(scaleRoot);
    }

    protected override void OnUpdate()
    {
        // While watched, the end stays at least one second ahead. A bubble due to end at 12.2 that
        // is still watched at 12 now ends at 13, and the larger value wins, so hovering never
        // shortens the stay.
        if (isWatched) end = Math.Max(end, World.Clock.Time + Stays / 2);
        if (!isLeaving && World.Clock.Time >= end) Hide();
    }

    public void Hide()
    {
        if (!Object.Active || isLeaving) return;
        isLeaving = true;
        UIBlocker.Hide(Object.Id);
        // Stops the fade-in, which would otherwise work against the fade-out.
        Stop();
        scaleRoot.PunchScale(new(.1f), Comes, 1, 1);
        canvas.FadeTo(0, Comes).OnComplete(() => Object.Active = false);
    }

    void OnClickBubbleInternal()
    {
        Hide();
        // Hide leaves Data alone, so the callback still receives it. It is cleared only
        // afterwards.
        OnClickBubble?.Invoke(Data);
        Data = null;
    }

    // Keeps the bubble open while the mouse is over it, as the player is about to click.
    sealed class Attention : Component, IHover
    {
        public required HoverBubble Bubble { get; init; }
        public void OnHover(bool isOver) => Bubble.isWatched = isOver;
    }

    [Template(Blocker)]
    static SceneObject Layout() => UIBlocker.Layout();
}
