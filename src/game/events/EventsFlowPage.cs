/*
 * Shows the events tab as a scrolling column of banners and keeps them up to date. Make creates
 * the page, lets each banner build its part of the tree and attaches the page to the result. The
 * tab's callbacks refresh the banners directly, whereas popup and midnight events go through
 * Follow, which acts only between OnEnter and OnExit.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Events.Daily.Weekday;

namespace Glintmoor.Game.Events;

/// <summary>The lobby's tab that tells what's on.</summary>
public sealed class EventsFlowPage : Component, ICoreFlowPage
{
    /// <summary>
    /// Where the list starts. The picture above it ends at 26 + 104 = 130, which leaves 16 free.
    /// </summary>
    const float Head = 146;

    // The space between banners. Chosen so that the fifth one is partly seen, and no title is cut off or covered by the tab's picture.
    const float Gap = 23;

    readonly EventBanner[] banners;
    readonly Column contents = new() { Spacing = Gap, Padding = new(0, 22, 0, 22), Width = 596 };
    bool isOpen;

    EventsFlowPage(EventBanner[] banners) => this.banners = banners;

    public CoreFlowPageType PageType => CoreFlowPageType.Events;
    /// <summary>
    /// Asks the banners afresh, so the answer doesn't depend on when UpdateUI last ran.
    /// </summary>
    public bool WantsAttention => Array.Exists(banners, static b => b.WantsAttention);

    public static Element Make(params EventBanner[] banners)
    {
        var page = new EventsFlowPage(banners);
        // A banner gets the page so that the end of its countdown refreshes the whole list, not
        // just itself.
        foreach (var banner in banners) page.contents.Add(banner.Tree(page));
        return new Element
        {
            Name = "EventsPage",
            Children =
            [
                new Element
                {
                    Left = 4, Top = 92, Width = 632, Height = 924,
                    Children =
                    [
                        new Image("page-panel") { Left = -4, Right = -4, Top = -4, Bottom = -10 },
                        new Image("tab-events") { Left = 44, Top = 26, Width = 104, Height = 104, TakesTouch = false },
                        new Label("Events", TextStyle.Title.At(44)) { Left = 168, Top = 34, Height = 54, Align = Align.Start },
                        new Label("What's on across the moor", TextStyle.BodyOnDark.At(22))
                        {
                            Left = 170, Top = 88, Height = 30, Align = Align.Start,
                        },
                        new ScrollView(page.contents) { Left = 18, Right = 18, Top = Head, Bottom = 17, Name = "Events" },
                    ],
                },
            ],
        }.With(page);
    }

    public void Init(CoreFlowPages pages) { }

    public void OnAppear() => UpdateUI();

    public void OnEnter()
    {
        isOpen = true;
        ConnectionStepLogHelper.SendEnterEvent();
        UpdateUI();
    }

    public void OnExit() => isOpen = false;
    public void Refresh() => UpdateUI();

    public void UpdateUI()
    {
        // Includes hidden banners, since their own UpdateUI is what shows them again once
        // CheckActivation allows it.
        foreach (var banner in banners) World.Guard(banner.UpdateUI);
    }

    [Cheat("CompleteTodayMission")]
    public void CompleteTodayMission()
    {
        // Names the level after OpenLevel: a value of 9 is shown as 10.
        if (!DailyMission.IsEventOpen) Shortcut.Say($"Daily goals open at level {DailyMissionDataSource.OpenLevel + 1}.");
        else
        {
            DailyMission.CompleteTodayMission();
            UpdateUI();
            Shortcut.Say($"Today's goal: {DailyMission.TodayProgressString}");
        }
    }

    protected override void OnEnable()
    {
        // OnDisable must remove the same handlers. Otherwise a disabled page would still be
        // called, and enabling it again would make Follow run twice for each event.
        PopupEvent.OnWillLeave += Follow;
        Midnight.Passed += Follow;
    }

    protected override void OnDisable()
    {
        PopupEvent.OnWillLeave -= Follow;
        Midnight.Passed -= Follow;
    }

    void Follow()
    {
        if (isOpen) UpdateUI();
    }
}
