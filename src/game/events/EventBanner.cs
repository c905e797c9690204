using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Events;

/// <summary>The texts and pictures of a banner. It opens once the player has won level <paramref name="limitLevel"/>.</summary>
public sealed record EventInfo(string title, string description, string IconImage, int limitLevel = 0)
{
    public string Card { get; init; } = "bg_banner_purple";
}

/// <summary>A feature's line in the events tab: a picture, what's on, and for how long.</summary>
public abstract class EventBanner(EventInfo info) : Component
{
    internal const float Height = 156;
    const string Closed = "Keep playing more levels to open it";
    const float volidateTextDispearTime = 1.5f;
    static readonly Material grey = new() { Grey = .75f };

    readonly Card card = new(info.Card) { Stretch = true, TakesTouch = false };
    readonly Image icon = new(info.IconImage) { Left = 16, Width = 120, Height = 120, KeepsAspect = true, TakesTouch = false };
    readonly Label titleText =
        new(info.title, TextStyle.Title.At(31)) { Left = 152, Right = 24, Top = 18, Height = 40, Align = Align.Start };
    readonly Label descriptionText = new("", TextStyle.Label.At(20)) { Left = 152, Right = 36, Top = 58, Height = 30, Align = Align.Start };
    readonly Countdown additionalInfoText = new(TextStyle.Label.At(20).In("#ffe27a")) { Ended = "Finished" };
    readonly Image clock = new("icon-clock") { Width = 26, Height = 26, TakesTouch = false };
    readonly Image locked = new("lock") { Left = 100, Bottom = 20, Width = 46, Height = 46, TakesTouch = false };
    readonly NoticeDot notice = new() { Right = -8, Top = -10, Active = false };
    readonly ProgressBar bar = new() { Left = 152, Right = 28, Bottom = 24, Active = false };
    readonly Label barText = new("", TextStyle.Label.At(22));
    Button button = null!;

    public EventInfo Info => info;

    /// <summary>Whether the banner is in the list at all.</summary>
    public virtual bool CheckActivation() => true;

    /// <summary>Whether the player can use the feature now. If not, the banner is grey.</summary>
    public virtual bool IsAvailable => HasLevel;
    protected bool HasLevel => DataManager.PlayedMaxLevel >= info.limitLevel;

    /// <summary>Whether there's something for the player to do.</summary>
    protected abstract bool UpdateNotify { get; }

    /// <summary>Whether the banner has a notice dot, which the tab then shows, too. Can also be asked while the tab is closed.</summary>
    public bool WantsAttention => CheckActivation() && IsAvailable && UpdateNotify;

    protected virtual string Title => info.title;
    protected virtual string Description => info.description;

    /// <summary>A picture in place of `EventInfo.IconImage`, for banners whose picture changes. Null leaves it as it is.</summary>
    protected virtual Sprite? Icon => null;
    protected virtual Func<TimeSpan>? Left => null;

    /// <summary>How full the bar is and the text on it, for banners with a bar in place of the countdown. Null hides the bar.</summary>
    protected virtual (float Part, string Text)? Progress => null;

    /// <summary>Shown in place of the countdown when `Left` is null.</summary>
    protected virtual string AdditionalInfo => "";
    protected virtual string WhyClosed => $"Open at level {info.limitLevel + 1}";
    protected abstract void OnTap();

    internal Element Tree(EventsFlowPage page)
    {
        additionalInfoText.Finished = page.UpdateUI;
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                card,
                icon,
                locked,
                titleText,
                descriptionText,
                new Row { Left = 152, Bottom = 22, Height = 34, Spacing = 8, Children = [clock, additionalInfoText] },
                bar.Holding(barText),
            ],
        };
        button = new Button(face) { Stretch = true, Name = GetType().Name, Clicked = OnButtonClick };
        return new Element { Width = 568, Height = Height, Name = "Banner", Children = [button, notice] }.With(this);
    }

    public void UpdateUI()
    {
        Object.Active = CheckActivation();
        if (!Object.Active) return;
        (titleText.Text, descriptionText.Text) = (Title, HasLevel ? Description : Closed);
        icon.Sprite = Icon ?? icon.Sprite;
        additionalInfoText.Show(HasLevel ? Left : null, HasLevel ? AdditionalInfo : "");
        clock.Active = HasLevel && Left != null;
        bar.Active = Progress != null;
        if (Progress is { } progress) (bar.Value, barText.Text) = (progress.Part > 0 ? Math.Max(.1f, progress.Part) : 0, progress.Text);
        // With nothing below them, title and description move to the card's middle.
        var isLow = !clock.Active && !bar.Active && (!HasLevel || AdditionalInfo.Length == 0);
        (titleText.Top, descriptionText.Top) = isLow ? (38, 78) : (18, 58);
        locked.Active = !HasLevel;
        card.Material = icon.Material = IsAvailable ? null : grey;
        notice.Active = WantsAttention;
    }

    // Opens the feature, or shows `WhyClosed` if it isn't available.
    void OnButtonClick()
    {
        if (IsAvailable) OnTap();
        // The text belongs to the list's parent: within the list it would be cut off at the edge.
        else if (Pool.GetItem<UIVolidateText>(nameof(UIVolidateText), Object.Parent!.Parent!.Parent) is { } text)
        {
            text.Object.WorldPosition = Object.WorldPosition;
            text.Init(WhyClosed, new Vector2(0, 100), volidateTextDispearTime);
        }
    }
}
