using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Consent.Popups;

namespace Glintmoor.Game.Competition.Leagues;

/// The player's table in a competition: who has how many points, what each place brings, and after the end his prize.
public abstract class PrizeBoard<TSelf, TRow, TUser> : Popup<TSelf>
    where TSelf : PrizeBoard<TSelf, TRow, TUser>
    where TRow : LeaderBoardUserItem, new()
{
    const string Finished = "Finished";
    const double Patience = .8;
    static readonly TextStyle white = TextStyle.Number.At(25), yellow = white.In("#fff000");

    readonly string title, call;
    readonly Label engageText = new("", TextStyle.Heading.At(26)) { Top = 106, Width = 500, Height = 36 };
    readonly Countdown remainTimeText = new(white) { Ended = Finished, HasSeconds = true };
    readonly Standings<TRow> list;
    readonly Element prizeCard;
    readonly Button button = new("Continue") { Bottom = 24, Width = 310, Height = 96, TextSize = 44, Name = "Continue" };
    readonly Label nobody = new("", TextStyle.Body.At(22)) { Width = 420, Height = 80, Wraps = true, Active = false };
    readonly Particles sparks = new(Sparkle.Burst) { Position = new(0, 290) };
    protected readonly LeaderBoardPlaceDisplay rewardDisplay;
    protected readonly Image waiting =
        new Image("spinner") { Width = 84, Height = 84, TakesTouch = false, Active = false }.With(new ShineRotate { zSpeed = -300 });

    IReadOnlyList<TUser> users = [];

    /// <param name="call">what to do for a better place</param>
    protected PrizeBoard(string title, string call, LeaderBoardPlaceDisplay rewardDisplay)
    {
        (this.title, this.call, this.rewardDisplay) = (title, call, rewardDisplay);
        list = new((row, place, user) => Fill(row, place, users[user])) { Top = 258 };
        prizeCard = rewardDisplay.Tree();
        prizeCard.Top = 144;
        remainTimeText.Finished = () => Flow.Run(this, SeeEnd);
        button.Clicked = OnClickClose;
    }

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree() => Page(576, 1000, new Ribbon(title), true,
        [remainTimeText.OnPlate(top: 56, width: 250), engageText, prizeCard, list, waiting, nobody, button, sparks, .. ForDevelopers]);

    protected virtual Element[] ForDevelopers => [];

    /// The table, and whoever has no name yet may choose one.
    public static async Task ShowAsync()
    {
        await PopupHelper.QueueAsync(typeof(TSelf).Name);
        await ChangeNamePopup.AskNameless();
    }

    // ---- How the competition stands ----

    /// From the first place on.
    protected abstract IReadOnlyList<TUser> Users { get; }

    /// <param name="place">from 0 on</param>
    protected abstract void Fill(TRow row, int place, TUser user);

    /// The player's own, from 1 on; 0 if he has none.
    protected abstract int Place { get; }

    /// Where he last saw himself at this table.
    protected abstract int? SeenPlace { get; set; }

    protected abstract TimeSpan Left { get; }
    protected abstract bool HasPrize { get; }

    /// It's over, and the player hasn't taken yet what is his.
    protected abstract bool IsRewardable { get; }

    /// Why so few are shown, if they are too few.
    protected abstract string? Missing(int shown);

    /// Whether the service has answered.
    protected abstract Task<bool> Update();

    /// Takes what the place has brought, and shows it. False if that didn't work.
    protected abstract Task<bool> Claim();

    // ---- What it shows ----

    protected override void Enter()
    {
        list.ToTop();
        Refresh();
        if (Left > TimeSpan.Zero) list.StandBack(LastSeen - 1, rewardDisplay.Display);
        // Nobody is missed while he's asked for.
        (waiting.Active, nobody.Active) = (nobody.Active, false);
        Flow.Run(this, Load);
    }

    /// What's known is there at once; what everybody has done since comes when the service answers.
    async Task Load()
    {
        var answer = Update();
        // Who waits longer isn't kept among those whom he has overtaken already.
        if (!await Wait.Within(Patience, () => answer.IsCompleted)) await Climb();
        await Wait.For(answer);
        if (IsBusy) return;
        waiting.Active = false;
        // Whoever has gone before the answer sees his climb the next time.
        if (!IsActivePopup()) return;
        Refresh();
        if (Place >= 1 && Left <= TimeSpan.Zero)
        {
            SeenPlace = Place;
            Celebrate();
        }
        else await Climb();
    }

    /// From where the player last saw himself to where he stands by now.
    async Task Climb()
    {
        if (Place < 1 || Left <= TimeSpan.Zero || IsBusy || !IsActivePopup()) return;
        var before = LastSeen;
        SeenPlace = Place;
        if (before <= Place) return;
        await list.Climb(before - 1, rewardDisplay.Display);
        _ = prizeCard.PunchScale(new(.06f), .35, 4, .5f);
    }

    /// Who sees the table for the first time begins at its end.
    int LastSeen => SeenPlace ?? users.Count;

    protected void Refresh()
    {
        users = Users;
        list.Show(users.Count, Place - 1);
        rewardDisplay.Display(Place);
        var isRunning = Left > TimeSpan.Zero;
        remainTimeText.Style = isRunning ? white : yellow;
        remainTimeText.Show(isRunning ? () => Left : null, Finished);
        (engageText.Text, button.Text) = isRunning ? (call, "Continue")
            : HasPrize ? ("Congratulations!", "Claim")
            : ("Cheer up! You can do better next time!", "Continue");
        nobody.Text = Missing(users.Count) ?? "";
        nobody.Active = nobody.Text.Length > 0;
    }

    /// The end comes before the player's eyes.
    async Task SeeEnd()
    {
        remainTimeText.Style = yellow;
        button.Enabled = false;
        try { await Update(); }
        finally { button.Enabled = true; }
        if (IsBusy || !IsActivePopup()) return;
        Refresh();
        Celebrate();
    }

    protected virtual void Celebrate()
    {
        if (!IsRewardable || !HasPrize) return;
        VoskSoundHelper.Play("giftbox_reward");
        sparks.Play();
        _ = prizeCard.PunchScale(new(.08f), .5, 5, .5f);
    }

    // ---- Leaving, with what was won ----

    /// Button, close and back key do the same: they claim once if something is due, and then they leave.
    public override void OnClickClose() => Flow.Run(ClaimAndLeave);

    async Task ClaimAndLeave()
    {
        if (IsBusy || !IsRewardable)
        {
            // Who doesn't want to wait may go: his prize comes all the same. Only while it flies he stays.
            if (!IsBusy || waiting.Active) await Leave();
            return;
        }
        await Once(async () =>
        {
            waiting.Active = true;
            var hadPrize = HasPrize;
            var isPaid = await Claim();
            if (!IsHere) return;
            waiting.Active = false;
            if (hadPrize && !isPaid) KeldorRaceToastMessageAnimPopup.Show("That didn't work. Try again:\nyour prize waits for you.");
            await Leave();
        });
    }

    protected bool IsHere => this.Exists() && PopupManager.GetOpenedPopups.Contains(this);

    protected async Task Leave()
    {
        await PopupManager.Settled();
        if (IsHere) Close(null);
    }

    public override void OnDidLeave()
    {
        base.OnDidLeave();
        list.Clear();
    }
}
