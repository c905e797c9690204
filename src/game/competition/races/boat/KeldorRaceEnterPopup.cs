using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>Invites to a race, and tells how the last one ended.</summary>
public sealed class KeldorRaceEnterPopup : Popup<KeldorRaceEnterPopup, KeldorRaceData, bool>
{
    const string FirstStartDescription = "Clear {0} levels before other racers\nand get amazing rewards!";
    const string RestartDescription = "Well done! The race is over!\nKeep playing to join another race!";
    const string CloseRaceDescription = "Well done! You finished {0}!\nKeep playing to start\nanother Boat Race!";
    const string LostDescription = "Cheer up!\nYou can do better next time!";
    const string ClosedDescription = "This race is closed.";
    const string StartButton = "Race Start";
    const string CloseButton = "Continue";
    const string EnterPopupSeasonKey = "KeldorRaceEnterPopupSeasonKey";

    // Seconds that the lobby's greetings wait for the service.
    const double Patience = .25;

    readonly KeldorRaceTimer timer = new() { Top = 66 };
    readonly Label description = new("", TextStyle.Heading.At(26)) { Top = 410, Width = 430, Height = 106 };
    readonly Image mainImage = new() { Width = 236, Height = 236, Position = new(0, 10), TakesTouch = false };
    readonly Image buffering =
        new Image("spinner") { Bottom = 52, Width = 72, Height = 72, TakesTouch = false }.With(new KeldorRaceRotate { zSpeed = -300 });
    readonly Button confirmButton = new(StartButton) { Bottom = 32, Width = 320, Height = 104, TextSize = 44, Name = "RaceStart" };
    readonly Element prizeRoot = new() { Top = 520, Width = 400, Height = 92 };
    RacePrize[] prizes = [];
    bool connecting;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public bool Interactable => !connecting;

    /// <summary>Id of the last season for which the lobby has invited the player.</summary>
    public static string KeldorRaceEnterPopupSeasonId
    {
        get => DataManager.Config.Get(EnterPopupSeasonKey, "");
        set => DataManager.Config.Set(EnterPopupSeasonKey, value);
    }

    public override SceneObject Tree()
    {
        timer.OnTimerFinished += ShowCloseAsync;
        // A window onto the lake.
        var window = new Element
        {
            Top = 122, Width = 444, Height = 280,
            Cutout = new Cutout { Box = new(-222, -140, 444, 280), Shape = Sprites.Find("lake-window") },
            Children =
            [
                new Image("bg-race") { Position = new(86, -176), Scale = new(.84f), TakesTouch = false },
                RaceLake.Glimmer(14, new(420, 90), (24, 66), .4f).At(0, -90),
                mainImage,
            ],
        };
        var page = Page(500, 760, new Ribbon("Boat Race"), true,
            window,
            new Image("lake-frame") { Top = 112, TakesTouch = false },
            timer, description, confirmButton, buffering, prizeRoot);
        // The popup opens by itself. It's moved up, so that a player who clicks where the next level's button was doesn't join a race.
        Panel.AnchoredPosition = new(0, 70);
        return page;
    }

    protected override void Enter()
    {
        ShowConnecting(false);
        SetData(Question);
        ShowPrizes();
        _ = TweenVerbs.Sequence(mainImage)
            .Append(mainImage.MoveTo(new Vector2(0, 18), 1.2).SetEase(Ease.InOutSine))
            .SetLoops(-1, LoopKind.BackAndForth);
    }

    // Shows the prizes of the first three places. A click on one tells what's in it.
    void ShowPrizes()
    {
        ReleasePrizes();
        prizes = [.. new[] { 2, 1, 3 }.Select((place, i) =>
            new RacePrize(place, KeldorRaceDataHelper.PrizeOf(Question?.RankingDocument, place), false)
            {
                Position = new(122 * (i - 1) - 10, -38),
                UniformScale = place == 1 ? 1 : .84f,
            })];
        foreach (var prize in prizes) prizeRoot.Add(prize);
    }

    void ReleasePrizes()
    {
        foreach (var prize in prizes)
        {
            prize.Release();
            prize.Destroy();
        }
        prizes = [];
    }

    public override void OnDidLeave() => ReleasePrizes();

    public void ShowConnecting(bool connect)
    {
        connecting = connect;
        (confirmButton.Active, buffering.Active) = (!connect, connect);
    }

    public void SetData(KeldorRaceData? data)
    {
        Debugger.Assert(data != null, "KeldorRaceEnterPopup :: SetData : keldorRaceData is null");
        var canJoin = KeldorRaceDataHelper.IsJoinAble(data);
        timer.Active = data?.RankingDocument != null;
        if (data?.RankingDocument is { } document) timer.SetFinishTime(document.lastTimeToJoin);
        switch (data?.State)
        {
            case LeaderBoardState.Finished when data.HasReward: ShowContinue(); break;
            case LeaderBoardState.Finished when canJoin: ShowOpen(data.IsWithoutReward ? LostDescription : RestartDescription); break;
            case LeaderBoardState.Finished: ShowClose(); break;
            case LeaderBoardState.Progressing: break;
            default:
                if (canJoin) ShowOpen(string.Format(FirstStartDescription, KeldorRaceHelper.MaxScore));
                else ShowClose();
                break;
        }
    }

    void Show(string text, string label, string image, Action action)
    {
        (description.Text, confirmButton.Text, mainImage.Sprite) = (text, label, SpriteCacheHelper.Get(image));
        confirmButton.Clicked = action;
    }

    // Tells how the player finished. If they weren't in the race, it says that the race is closed.
    string Ended => Question.IsWithoutReward ? LostDescription
        : Question.Mine is { } mine ? string.Format(CloseRaceDescription, KeldorRaceDataHelper.RankToString(mine.Rank))
        : ClosedDescription;

    public void ShowOpen(string text) => Show(text, StartButton, "img_contents", OnClickStartButton);
    public void ShowClose() => Show(Ended, CloseButton, "img_contents_finish", OnClickQuit);
    public void ShowContinue() => Show(Ended, CloseButton, "img_contents_finish", OnClickContinue);

    // Called when the time to join runs out while the popup is open. A join that's under way goes on.
    void ShowCloseAsync()
    {
        if (!connecting && confirmButton.Text == StartButton) ShowClose();
    }

    // ---- Buttons ----

    void OnClickStartButton()
    {
        if (!connecting) Flow.Run(this, OnClickStartAsync);
    }

    async Task OnClickStartAsync()
    {
        ShowConnecting(true);
        var joined = await Wait.For(KeldorRaceHelper.JoinAsync());
        if (joined is not (JoinResultType.Success or JoinResultType.AlreadyJoined))
        {
            ShowConnecting(false);
            KeldorRaceToastMessageAnimPopup.Show("Can not join the race. Please try again later.");
            return;
        }
        GoOn(await Wait.For(KeldorRaceHelper.GetKeldorRaceDataAsync(true)));
    }

    // If the player has opened the chest meanwhile, the popup offers the next race.
    void OnClickContinue()
    {
        if (connecting || KeldorRaceHelper.KeldorRaceData is not { } data) return;
        if (data.HasReward) GoOn(data);
        else SetData(data);
    }

    // Opens the popup with the lake, once this one has closed.
    static void GoOn(KeldorRaceData data) => Flow.Run(async () =>
    {
        await PopupManager.Settled();
        PopupManager.CloseByName(nameof(KeldorRaceEnterPopup), true, true);
        await PopupManager.Settled();
        await KeldorRaceProgressPopup.Ask(data);
    });

    void OnClickQuit()
    {
        if (!connecting) Answer(false);
    }

    public override void OnClickClose() => OnClickQuit();

    /// <summary>The back key works even while a join is under way, unlike the close button.</summary>
    public override void OnEscape()
    {
        if (!CanEscape()) return;
        KeldorRaceHelper.PlayButtonSound();
        Answer(false);
    }

    public override void OnClickCurtain()
    {
        KeldorRaceHelper.PlayButtonSound();
        OnClickQuit();
    }

    // ---- In the lobby ----

    /// <summary>Shows the popup when the player enters the lobby. Between levels, the banner of the `ReadyPopup` leads to the race.</summary>
    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => ShowKeldorRaceEnterPopupAsync();
        public Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter) => Task.FromResult(FlowResult.WorkNothing);
    }

    public static async Task<FlowResult> ShowKeldorRaceEnterPopupAsync()
    {
        if (!ServerTime.Instance.IsValidServerTime || !KeldorRaceHelper.IsUnlockedLevel()) return FlowResult.WorkNothing;
        var loading = KeldorRaceHelper.GetKeldorRaceDataAsync(true);
        await Task.WhenAny(loading, Wait.Seconds(Patience));
        if (loading.IsCompleted) return loading.IsCompletedSuccessfully ? await Greet() : FlowResult.WorkNothing;
        var late = World.Current.Get<Late>();
        if (!late.IsAwaited) _ = Flow.Run(() => GreetLater(loading, late));
        return FlowResult.WorkNothing;
    }

    sealed class Late { public bool IsAwaited; }

    // If the service answers too late for the greetings, the popup comes once the lobby is idle.
    static async Task GreetLater(Task<KeldorRaceData> loading, Late late)
    {
        late.IsAwaited = true;
        try
        {
            await loading;
            await LobbyRest.Come();
            await Greet();
        }
        finally { late.IsAwaited = false; }
    }

    static async Task<FlowResult> Greet()
    {
        if (!await LobbyRest.Turn()) return FlowResult.WorkNothing;
        // The player may have opened the race themselves while `Turn` waited.
        if (KeldorRaceHelper.KeldorRaceData is not { RankingDocument: { } document } data) return FlowResult.WorkNothing;
        switch (data.State)
        {
            case LeaderBoardState.Finished when KeldorRaceDataHelper.HasReward(data.ReceiveRewardResult?.rewardInfo):
                await Ask(data);
                break;
            case LeaderBoardState.Finished when data.IsWithoutReward:
                await KeldorRaceProgressPopup.Ask(data);
                await KeldorRaceHelper.ConfirmAsync();
                break;
            // A season only counts as announced if its popup is shown.
            case LeaderBoardState.NotJoined when document.isJoinable
                && !KeldorRaceHelper.IsEventEndTime()
                && KeldorRaceEnterPopupSeasonId != document.rankingUniqueId
                && DailyGreeting.Take():
                KeldorRaceEnterPopupSeasonId = document.rankingUniqueId;
                await Ask(data);
                break;
        }
        return FlowResult.GoToNext;
    }
}

/// <summary>Tells how the boat race works.</summary>
public sealed class DedizErurInfoPopup() : PictureRulesPopup<DedizErurInfoPopup>("How to race",
    (Picture("boat-1"), "Each level you win moves your boat."),
    (Group(Picture("boat-2", 62).At(-34, 26), Picture("boat-4", 62).At(30, 4), Picture("boat-3", 62).At(-20, -32)),
        "Four others sail too. Be faster!"),
    (Group(Picture("icon_medal_2_s", 66).At(-36, -14), Picture("icon_medal_3_s", 66).At(36, -14), Picture("icon_medal_1_s", 82).At(0, 14)),
        $"The first three after {KeldorRaceHelper.MaxScore} levels win."),
    (Picture("icon_rank1_box_close"), "Open your chest, then start another race."))
{
    public override void OnEscape()
    {
        if (CanEscape()) ClosePopup();
    }

    public static void ClosePopup() => PopupManager.CloseByName(nameof(DedizErurInfoPopup), null, true);
}
