using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>How the challenge works, in three lines.</summary>
public sealed class ChallengeInfoPopup() : RulesPopup<ChallengeInfoPopup>("Weekend",
    ("lamp-on", "Win a level", "Each win in a row lights one of five lanterns."),
    ("img_reward_02", "Find the treasure", "Five lit lanterns open one. There are three each weekend."),
    ("lamp-off", "Don't lose", "One loss puts out all lanterns, and you start the phase again."));

/// <summary>Tells in the lobby that the challenge is open. Answers whether the player goes there.</summary>
public sealed class ChallengeNotiPopup : Popup<ChallengeNotiPopup, bool>
{
    const string LastDateKey = "CHALLENGE_LASTDATE";
    readonly Countdown timer = new(TextStyle.Heading.At(30)) { Ended = "Completed!" };
    readonly LampRow lamps = new(72) { Top = 246 };

    static string countKey => "CHALLENGE_POPUP_COUNT_" + ChallengeManager.Instance.DS?.GetType().Name;

    public override SceneObject Tree() => Page(510, 660, new Ribbon("Weekend Challenge") { Width = 456 }, true,
        new PageRays(top: -130),
        new Image("img_reward_01") { Left = 52, Top = 108, Width = 136, Height = 136, TakesTouch = false },
        new Image("img_reward_02") { Right = 52, Top = 108, Width = 136, Height = 136, TakesTouch = false },
        new Image("img_reward_03") { Top = 58, Width = 190, Height = 190, TakesTouch = false },
        lamps,
        new Label("Each win lights a lantern.\nFive wins in a row open a treasure!", TextStyle.Heading.At(25))
        {
            Top = 358, Width = 440, Height = 70,
        },
        new Row
        {
            Top = 440, Height = 48, Spacing = 10,
            Children = [new Image("icon-clock") { Width = 36, Height = 36, TakesTouch = false }, timer],
        },
        new Button("Play") { Bottom = 34, Width = 326, Height = 108, TextSize = 56, Name = "PlayChallenge", Clicked = OnClickPlay });

    protected override void Enter()
    {
        // The invitation closes when the weekend ends.
        timer.Finished = () => Answer(false);
        timer.Show(static () => PackSaleHelper.WeekendBundleSaleLeft);
        lamps.Show(5);
        Preferences.SetInt(WeekendRun.NoticeKey, 1);
        CountToday();
        Preferences.SetInt(countKey, Preferences.GetInt(countKey) + 1);
    }

    /// <summary>Marks today as done, so that `Step` doesn't open the popup again. Visiting the challenge counts, too.</summary>
    internal static void CountToday() => Preferences.SetString(LastDateKey, Today);
    static string Today => ChallengeManager.Text(ChallengeManager.Now.Date);

    void OnClickPlay()
    {
        if (PopupManager.IsChanging) return;
        AnalyticsHelper.LogEvent("ChallengePopup", 1, Preferences.GetInt(countKey, 1), 1);
        // Change the page first, so that it's there before the popup has gone.
        ChallengeVisit.Open("popup");
        Answer(true);
    }

    /// <summary>Once a day, while there's something to win.</summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            WeekendRun.Renew();
            if (!ChallengeManager.Instance.DS.IsInEvent || WeekendRun.IsComplete) return FlowResult.WorkNothing;
            if (Preferences.GetString(LastDateKey) == Today || !DailyGreeting.Take()) return FlowResult.WorkNothing;
            return await Ask() ? FlowResult.StopFlow : FlowResult.GoToNext;
        }
    }
}

/// <summary>A phase's treasure opens. What's in it is the player's already.</summary>
public sealed class ChallengeRewardPopup : ChestPopup<ChallengeRewardPopup, Treasure>
{
    static readonly string[] boxes = ["BrownChest", "BlueChest", "StarChest"];

    protected override ChestContent Content =>
        new(Question.ToRewards(), $"Treasure {Question.Phase}", boxes[Math.Clamp(Question.Phase, 1, boxes.Length) - 1]);

    public static async Task Open(Treasure treasure)
    {
        await Ask(treasure);
        WeekendRun.Unseen = null;
    }

    /// <summary>Opens a treasure in the lobby if the game ended before the player saw it. The weekend may be over by then.</summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (WeekendRun.Unseen is not { } treasure) return FlowResult.WorkNothing;
            await Open(treasure);
            return FlowResult.GoToNext;
        }
    }
}
