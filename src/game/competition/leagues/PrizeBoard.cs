using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Consent.Popups;

namespace Glintmoor.Game.Competition.Leagues;

/// <summary>A competition's table: all players with their points and prizes. After the end, the player claims their own prize here.</summary>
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

    /// <param name="call">tells the player how to get a better place</param>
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

    /// <summary>Shows the table. Once it's closed, players without a name are asked to choose one.</summary>
    public static async Task ShowAsync()
    {
        await PopupHelper.QueueAsync(typeof(TSelf).Name);
        await ChangeNamePopup.AskNameless();
    }

    // ---- How the competition stands ----

    /// <summary>The players by place, the leader first.</summary>
    protected abstract IReadOnlyList<TUser> Users { get; }

    /// <param name="place">from 0 on</param>
    protected abstract void Fill(TRow row, int place, TUser user);

    /// <summary>The player's own place, from 1 on; 0 without one.</summary>
    protected abstract int Place { get; }

    /// <summary>The place that the player last saw at this table; null if they haven't seen it yet.</summary>
    protected abstract int? SeenPlace { get; set; }

    protected abstract TimeSpan Left { get; }
    protected abstract bool HasPrize { get; }

    /// <summary>True if the competition is over and the player hasn't claimed its result yet, even if their place has no prize.</summary>
    protected abstract bool IsRewardable { get; }

    /// <summary>Explains why the table shows only `shown` players; null if they are enough.</summary>
    protected abstract string? Missing(int shown);

    /// <summary>Loads the latest table. Returns whether the service has answered.</summary>
    protected abstract Task<bool> Update();

    /// <summary>Claims the prize and shows it. Returns false if that didn't work.</summary>
    protected abstract Task<bool> Claim();

    // ---- What it shows ----

    protected override void Enter()
    {
        list.ToTop();
        Refresh();
        if (Left > TimeSpan.Zero) list.StandBack(LastSeen - 1, rewardDisplay.Display);
        // Until the service has answered, a spinner replaces the note that players are missing.
        (waiting.Active, nobody.Active) = (nobody.Active, false);
        Flow.Run(this, Load);
    }

    // Updates the table, which `Enter` has filled with what was known, once the service has answered.
    async Task Load()
    {
        var answer = Update();
        // If the answer takes longer, the player sees the climb that's known already.
        if (!await Wait.Within(Patience, () => answer.IsCompleted)) await Climb();
        await Wait.For(answer);
        if (IsBusy) return;
        waiting.Active = false;
        // A player who has closed the table before the answer sees their climb the next time.
        if (!IsActivePopup()) return;
        Refresh();
        if (Place >= 1 && Left <= TimeSpan.Zero)
        {
            SeenPlace = Place;
            Celebrate();
        }
        else await Climb();
    }

    // Moves the player's line from the place that they last saw to the present one.
    async Task Climb()
    {
        if (Place < 1 || Left <= TimeSpan.Zero || IsBusy || !IsActivePopup()) return;
        var before = LastSeen;
        SeenPlace = Place;
        if (before <= Place) return;
        await list.Climb(before - 1, rewardDisplay.Display);
        _ = prizeCard.PunchScale(new(.06f), .35, 4, .5f);
    }

    // A player who sees the table for the first time starts at its end.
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

    // Called when the time runs out while the table is open.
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

    /// <summary>Button, close and back key do the same: they claim once if something is due, and then they leave.</summary>
    public override void OnClickClose() => Flow.Run(ClaimAndLeave);

    async Task ClaimAndLeave()
    {
        if (IsBusy || !IsRewardable)
        {
            // The player may leave while the claim is under way, and gets the prize all the same. Only while it flies they have to stay.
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
