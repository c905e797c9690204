using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Consent.Popups;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// The player's table: who has how many trophies, what each place brings, and after the season his prize.
public sealed class MasterLeagueBoardPopup : Popup<MasterLeagueBoardPopup>
{
    const string Finished = "Finished", LastTableKey = "MasterLeague_Board_LastTable", LastPlaceKey = "MasterLeague_Board_LastPlace";
    static readonly TextStyle white = TextStyle.Number.At(25), yellow = white.In("#fff000");

    readonly Label engageText = new("", TextStyle.Heading.At(26)) { Top = 106, Width = 500, Height = 36 };
    readonly Countdown remainTimeText = new(white) { Ended = Finished, HasSeconds = true };
    readonly Standings<MasterLeagueUserItem> list;
    readonly MasterLeagueBoardRewardDisplay rewardDisplay = new();
    readonly Element prizeCard;
    readonly Button button = new("Continue") { Bottom = 24, Width = 310, Height = 96, TextSize = 44, Name = "Continue" };
    readonly Image waiting =
        new Image("spinner") { Width = 84, Height = 84, TakesTouch = false, Active = false }.With(new ShineRotate { zSpeed = -300 });
    readonly Label nobody = new("", TextStyle.Body.At(22)) { Width = 420, Height = 80, Wraps = true, Active = false };
    readonly Particles sparks = new(new ParticleStyle
    {
        Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
        Count = 40, Life = (.6f, 1.3f),
        Speed = (250, 950), Angle = (0, 360), Gravity = 700, Drag = .3f,
        Size = (16, 42),
    }) { Position = new(0, 290) };

    ChampionsLeagueTableInfo.LeagueUser[] userDatas = [];
    bool isBusy;

    public static string PopupName => nameof(MasterLeagueBoardPopup);

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public MasterLeagueBoardPopup()
    {
        list = new((row, place, user) => row.SetData(place, userDatas[user])) { Top = 258, Bottom = 132 };
        prizeCard = rewardDisplay.Tree();
        prizeCard.Top = 144;
        remainTimeText.Finished = () => Flow.Run(this, SeeEnd);
        button.Clicked = OnClickRewardGet;
    }

    public override SceneObject Tree() => Page(576, 960, new Ribbon("Master League"), true,
        remainTimeText.OnPlate(top: 56, width: 250), engageText, prizeCard, list, waiting, nobody, button, sparks);

    protected override void Enter()
    {
        isBusy = false;
        MasterLeague.SetBoardVisited();
        list.ToTop();
        RefreshUIs();
        Flow.Run(this, RefreshUIsAsync);
    }

    // ---- What it shows ----

    static int Place => MasterLeague.GetMyRankIndex() + 1;

    /// What's known is there at once; what everybody has done since comes when the service answers.
    async Task RefreshUIsAsync()
    {
        waiting.Active = userDatas.Length == 0;
        var table = MasterLeague.Manager.TableInfo?.TableId;
        var (lastTable, lastPlace) = (Preferences.GetString(LastTableKey), Preferences.GetInt(LastPlaceKey));
        var isKnown = await MasterLeague.SyncWithServer();
        waiting.Active = false;
        // Whoever has gone before the answer sees his climb the next time.
        if (isBusy || !IsActivePopup()) return;
        RefreshUIs();
        if (Place < 1) return;
        Preferences.SetString(LastTableKey, table ?? "");
        Preferences.SetInt(LastPlaceKey, Place);
        if (MasterLeague.HasRewardForClaim) Celebrate();
        else if (isKnown && (lastTable == table ? lastPlace : userDatas.Length) is var before && before > Place)
        {
            await list.Climb(before - 1, rewardDisplay.Display);
            _ = prizeCard.PunchScale(new(.06f), .35, 4, .5f);
        }
    }

    void RefreshUIs()
    {
        userDatas = MasterLeague.LeagueUserInfos ?? [];
        list.Show(userDatas.Length, Place - 1);
        rewardDisplay.Display(Place);
        var isRunning = MasterLeague.Left > TimeSpan.Zero;
        remainTimeText.Style = isRunning ? white : yellow;
        remainTimeText.Show(isRunning ? static () => MasterLeague.Left : null, Finished);
        (engageText.Text, button.Text) = isRunning ? ("Collect trophies and get awesome rewards!", "Continue")
            : HasPrize ? ("Congratulations!", "Claim") : ("Cheer up! You can do better next time!", "Continue");
        nobody.Active = userDatas.Length == 0 && !waiting.Active;
        nobody.Text = "The table can't be shown right now.\nPlease try again later.";
    }

    static bool HasPrize => MasterLeague.GetRewardInfo(Place - 1) != null;

    /// The season ends before the player's eyes.
    async Task SeeEnd()
    {
        remainTimeText.Style = yellow;
        button.Enabled = false;
        try { await MasterLeague.SyncWithServer(); }
        finally { button.Enabled = true; }
        if (isBusy || !IsActivePopup()) return;
        RefreshUIs();
        Celebrate();
    }

    void Celebrate()
    {
        if (!HasPrize) return;
        VoskSoundHelper.Play("giftbox_reward");
        sparks.Play();
        _ = prizeCard.PunchScale(new(.08f), .5, 5, .5f);
    }

    // ---- Leaving, with what was won ----

    void OnClickRewardGet() => Flow.Run(ProcessExchangeRewardAsync);
    public override void OnClickClose() => OnClickRewardGet();

    /// Button, close and back key do the same: they claim once if something is due, and then they leave.
    async Task ProcessExchangeRewardAsync()
    {
        // Who doesn't want to wait may go: what is set aside for him comes to him in the lobby.
        if (isBusy || !MasterLeague.HasRewardForClaim)
        {
            await Leave();
            return;
        }
        isBusy = true;
        waiting.Active = true;
        var hadPrize = HasPrize;
        var isClaimed = await MasterLeague.Claim();
        if (IsHere)
        {
            waiting.Active = false;
            var isPaid = isClaimed && await MasterLeague.CheckAndConsumeReward();
            if (hadPrize && !isPaid) KeldorRaceToastMessageAnimPopup.Show("That didn't work. Try again:\nyour prize waits for you.");
            if (IsHere) await Leave();
        }
        if (isClaimed) await MasterLeague.RestartMasterLeagueFlowAsync();
    }

    bool IsHere => this.Exists() && PopupManager.GetOpenedPopups.Contains(this);

    static async Task Leave()
    {
        await Wait.Until(static () => !PopupManager.IsChanging);
        PopupManager.CloseByName(PopupName, null, true);
    }

    public override void OnDidLeave()
    {
        base.OnDidLeave();
        list.Clear();
    }

    // ---- In the lobby ----

    public static async Task ShowAsync()
    {
        await PopupHelper.QueueAsync(PopupName);
        await ChangeNamePopup.AskNameless();
    }

    /// A prize that waits.
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (!MasterLeague.HasRewardForClaim || !MasterLeague.HasRank) return FlowResult.WorkNothing;
            await ShowAsync();
            return FlowResult.StopFlow;
        }
    }
}
