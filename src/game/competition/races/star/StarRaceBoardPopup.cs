using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Leagues;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Star;

/// The player's table: who has how many stars, what each place brings, and after the end his prize.
public sealed partial class StarRaceBoardPopup : Popup<StarRaceBoardPopup>
{
    const string LastOpenKey = "StarRace_Board_LastOpenEndTime", LastPlaceKey = "StarRace_Board_LastPlace";
    const int Places = 20;

    readonly Label engageText = new("", TextStyle.Heading.At(26)) { Top = 106, Width = 500, Height = 36 };
    readonly Countdown remainTimeText = new(TextStyle.Number.At(25)) { Ended = Finished, HasSeconds = true };
    readonly Standings<StarRaceUserItem> list;
    readonly StarRaceBoardRewardDisplay rewardDisplay = new();
    readonly Element prizeCard;
    readonly Button button = new("Continue") { Bottom = 24, Width = 310, Height = 96, TextSize = 44, Name = "Continue" };
    readonly Image waiting =
        new Image("spinner") { Width = 84, Height = 84, TakesTouch = false, Active = false }.With(new ShineRotate { zSpeed = -300 });
    readonly Label nobody = new("", TextStyle.Body.At(22)) { Width = 420, Height = 80, Wraps = true, Active = false };
    readonly Row debugRoot;
    readonly Particles sparks = new(new ParticleStyle
    {
        Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
        Count = 40, Life = (.6f, 1.3f),
        Speed = (250, 950), Angle = (0, 360), Gravity = 700, Drag = .3f,
        Size = (16, 42),
    }) { Position = new(0, 290) };

    const string Finished = "Finished";
    static readonly TextStyle white = TextStyle.Number.At(25), yellow = white.In("#fff000");

    List<StarRushUser> users = [];
    int myIdx = -1;
    bool isBusy;

    static StarRushManager manager => StarRushManager.Instance;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public StarRaceBoardPopup()
    {
        list = new((row, place, user) => row.SetData(place, users[user])) { Top = 258, Bottom = 132 };
        prizeCard = rewardDisplay.Tree();
        prizeCard.Top = 144;
        remainTimeText.Finished = () => Flow.Run(this, SeeEnd);
        button.Clicked = () => Flow.Run(HandleRewardClosing);
        debugRoot = new Row
        {
            Bottom = -64, Spacing = 12, Active = false,
            Children =
            [
                new Button("Prize", ButtonStyle.Secondary) { Width = 150, Height = 60, Clicked = () => Flow.Run(OnClickDebugGetReward) },
                new Button("Dummy", ButtonStyle.Secondary) { Width = 150, Height = 60, Clicked = () => Flow.Run(() => OnClickAddDummy()) },
            ],
        };
    }

    public override SceneObject Tree() => Page(576, 960, new Ribbon("Star Race"), true,
        remainTimeText.OnPlate(top: 56, width: 236), engageText, prizeCard, list, waiting, nobody, button, sparks, debugRoot);

    protected override void Enter()
    {
        isBusy = false;
        debugRoot.Active = Profile.IsEnableCheat;
        ListUpdate();
        // Nobody is missed while he's asked for.
        Flow.Run(this, Load);
        ShowState();
    }

    /// What's known is there at once; what everybody has done since comes when the backend answers.
    async Task Load()
    {
        waiting.Active = users.Count < 2;
        var known = await StarRace.ReadyAsync(true, true, true);
        waiting.Active = false;
        // Whoever has gone before the answer sees his climb the next time.
        if (isBusy || !IsActivePopup()) return;
        if (manager.CurrStarRush is { } table)
        {
            var before = Preferences.GetInt(LastOpenKey) == Seconds(table) ? Preferences.GetInt(LastPlaceKey) : Places;
            Preferences.SetInt(LastOpenKey, Seconds(table));
            ListUpdate();
            ShowState();
            Preferences.SetInt(LastPlaceKey, myIdx + 1);
            if (StarRace.Left <= TimeSpan.Zero) Celebrate();
            else if (known && before > myIdx + 1)
            {
                await list.Climb(before - 1, rewardDisplay.Display);
                _ = prizeCard.PunchScale(new(.06f), .35, 4, .5f);
            }
        }
        else ShowState();
    }

    static int Seconds(StarRushTable table) => (int)(table.EndTime / 1000);

    // ---- States ----

    void ShowState()
    {
        var isPlaying = manager.CurrStarRush != null && StarRace.Left > TimeSpan.Zero;
        remainTimeText.Style = isPlaying ? white : yellow;
        remainTimeText.Show(isPlaying ? static () => StarRace.Left : null, Finished);
        if (isPlaying) (engageText.Text, button.Text) = ("Collect stars and get rewards!", "Continue");
        else if (StarRace.GetRewardByDayOfWeek(Place) != null) (engageText.Text, button.Text) = ("Congratulations!", "Claim");
        else (engageText.Text, button.Text) = ("Cheer up! You can do better next time!", "Continue");
        rewardDisplay.Display(Place);
        nobody.Active = users.Count < 2 && !waiting.Active;
        nobody.Text = users.Count == 0
            ? "This race is over.\nYour next star enters you in a new one."
            : "The others can't be shown right now.\nPlease try again later.";
    }

    static int Place => manager.State?.CurrRanking ?? 0;

    /// The race ends before the player's eyes.
    async Task SeeEnd()
    {
        remainTimeText.Style = yellow;
        button.Enabled = false;
        try { await StarRace.ReadyAsync(true, false, true); }
        finally { button.Enabled = true; }
        if (isBusy || !IsActivePopup()) return;
        ListUpdate();
        ShowState();
        Celebrate();
    }

    void Celebrate()
    {
        Endings.Seen(StarRace.Ending);
        if (!StarRace.IsRewardable || StarRace.GetRewardByDayOfWeek(Place) == null) return;
        VoskSoundHelper.Play("giftbox_reward");
        sparks.Play();
        _ = prizeCard.PunchScale(new(.08f), .5, 5, .5f);
    }

    // ---- The list ----

    void ListUpdate()
    {
        users = manager.CurrStarRush is { } table
            ? [.. table.Users.OrderByDescending(static u => u.StarCount).ThenBy(static u => u.UpdateTime)]
            : [];
        myIdx = Place - 1;
        list.Show(users.Count, myIdx);
    }

    // ---- Leaving, with what was won ----

    public override void OnClickClose() => Flow.Run(HandleRewardClosing);

    async Task HandleRewardClosing()
    {
        // Who doesn't want to wait may go: the prize reaches his wallet all the same.
        if (isBusy || !StarRace.IsRewardable || !Reachability.Current.IsReachable)
        {
            if (!isFlying) Leave();
            return;
        }
        isBusy = true;
        waiting.Active = true;
        await HandleRewardGet(await StarRace.ClaimAsync());
    }

    bool isFlying;

    async Task HandleRewardGet(RewardData.Item? reward)
    {
        if (!this.Exists() || !PopupManager.GetOpenedPopups.Contains(this)) return;
        waiting.Active = false;
        if (reward == null && StarRace.IsRewardable && StarRace.GetRewardByDayOfWeek(Place) != null)
            KeldorRaceToastMessageAnimPopup.Show("That didn't work. Try again:\nyour prize waits for you.");
        if (reward != null)
        {
            isFlying = true;
            MasterOverlay.SetMode(MasterOverlay.OverlayMode.VisibleCoinWithoutPlus);
            try { await reward.Fly(reward.coinCount < 1 ? rewardDisplay.ItemTransform : rewardDisplay.CoinTransform); }
            finally { isFlying = false; }
        }
        Leave();
    }

    static void Leave() => Flow.Run(static async () =>
    {
        await Wait.Until(static () => !PopupManager.IsChanging);
        PopupManager.CloseByName(nameof(StarRaceBoardPopup), null, true);
    });

    public override void OnDidLeave()
    {
        base.OnDidLeave();
        list.Clear();
    }
}
