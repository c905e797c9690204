/*
 * Shows the player's star race in the lobby, as a badge and as a banner in the events tab. Listen
 * ties changes of the race to a lobby refresh, while UpdateActivation reads StarRace and
 * StarRushManager anew and sets the badge's visibility, countdown and place. The place last shown
 * is kept in the preferences, and CountOn animates from it to the present one. When the time has
 * run out, End loads the race again, so that its result becomes known.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Competition.Leagues;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>The race's badge at the lobby's edge. Its number counts from the place that the player saw last to the present one.</summary>
public sealed class StarRaceBadge() : BadgeHandler("star-on", "Star race")
{
    const string SeenPlaceKey = "StarRace_Badge_Place", SeenRaceKey = "StarRace_Badge_EndTime";
    readonly Label rankText = new("", TextStyle.Number.At(28)) { Position = new(0, 34) };
    bool isCounting;

    static StarRushManager manager => StarRushManager.Instance;

    protected override void OnWake() => Object.Add(rankText);

    /// <summary>Refreshes the lobby when the race changes, and when the network is back. The badge itself can't listen while it's hidden.</summary>
    public static void Listen()
    {
        StarRushManager.OnStarRushTableChanged.AddListener(static _ => RefreshLobby());
        TeamDBController.OnConnectionChanged.AddListener(static isConnected => { if (isConnected) RefreshLobby(); });
    }

    static void RefreshLobby()
    {
        if (LevelPage.IsCurrent) LevelPage.coreFlowPage?.Refresh();
    }

    public override void UpdateActivation()
    {
        IsShown = manager.CurrStarRush != null && (StarRace.IsRewardable || StarRace.IsAlreadyInvolved);
        // The callback checks again, as the prize may have been claimed by the time it runs.
        if (StarRace.IsRewardable)
            Endings.Tell(StarRace.Ending, static () => StarRace.IsRewardable ? StarRaceBoardPopup.ShowAsync() : Task.CompletedTask);
        // A hidden badge leaves the seen place alone, so the change can still be counted once the
        // badge shows.
        if (!Object.Active) return;
        Notice = StarRace.IsRewardable ? "" : null;
        if (StarRace.Left > TimeSpan.Zero) CountDown(static () => StarRace.Left);
        else
        {
            Info = "Finished";
            World.Get<End>().See(manager.CurrStarRush!);
        }
        var place = manager.State?.CurrRanking ?? 0;
        // During a count the text belongs to CountOn.
        if (isCounting) return;
        var seen = Seen;
        rankText.Text = LeaderBoardRewardDisplay.Ordinal(seen > 0 ? seen : place);
        // With 8 seen and 5 now, the badge first reads 8th and then counts to 5th. In a new race
        // nothing was seen, so the place shows at once and is stored.
        if (seen > 0 && seen != place) Flow.Run(this, CountOn);
        else Seen = place;
    }

    /// <summary>
    /// 0 if the stored place belongs to another race, so that no count starts from an old result.
    /// </summary>
    static int Seen
    {
        get => Preferences.GetInt(SeenRaceKey) == Race ? Preferences.GetInt(SeenPlaceKey) : 0;
        set
        {
            if (Seen == value) return;
            Preferences.SetInt(SeenRaceKey, Race);
            Preferences.SetInt(SeenPlaceKey, value);
        }
    }

    /// <summary>
    /// Milliseconds wouldn't fit the preferences' int, but seconds do: 1,700,000,000,000 becomes
    /// 1,700,000,000.
    /// </summary>
    static int Race => (int)((manager.CurrStarRush?.EndTime ?? 0) / 1000);

    // Counts to the present place, once no popup covers the badge.
    async Task CountOn()
    {
        isCounting = true;
        try
        {
            await Wait.Until(static () => LobbyRest.IsIdle);
            await Wait.Seconds(.3);
            // Read only after the waits, during which the place may have changed.
            var (from, to) = (Seen, manager.State?.CurrRanking ?? 0);
            if (to < 1) return;
            Seen = to;
            // Three places take .55 seconds; from ten places on, the limit of 1.2 applies.
            var seconds = Math.Min(1.2, .25 + .1 * Math.Abs(from - to));
            await TweenVerbs.Count(from, to, place => rankText.Text = LeaderBoardRewardDisplay.Ordinal(place), seconds, rankText);
            // A smaller number is a better place and gets the stronger punch.
            _ = rankText.PunchScale(new(to < from ? .5f : .2f), .4, 5, .5f);
        }
        finally { isCounting = false; }
    }

    protected override void OnClickBadge()
    {
        if (manager.State is { } rush && !PopupManager.IsChanging)
            Flow.Run(() => rush.CurrRanking < 1 ? StarRaceNotiPopup.ShowAsync() : StarRaceBoardPopup.ShowAsync());
    }

    // Loads a race that's over, again and again until the backend has answered.
    sealed class End
    {
        const double Pause = 5;
        long seen;

        public void See(StarRushTable table)
        {
            // One load per race, however often the badge updates.
            if (seen == table.EndTime) return;
            seen = table.EndTime;
            Flow.Run(async () =>
            {
                if (!await StarRace.ReadyAsync(true, false, false))
                {
                    await Wait.RealSeconds(Pause);
                    // Must be reset before the refresh, or See would take the race for loaded. The
                    // pause before it keeps a failure that returns at once, as without a network,
                    // from repeating without a break.
                    seen = 0;
                }
                RefreshLobby();
            });
        }
    }
}

/// <summary>The star race in the events tab.</summary>
public sealed class StarRaceBanner()
    : EventBanner(new("Star Race", "Collect stars, climb the table", "star-on", StarRushDataSource.OPEN_LEVEL))
{
    public override bool CheckActivation() => StarRace.IsAlreadyInvolved || StarRace.IsRewardable;
    protected override bool UpdateNotify => StarRace.IsRewardable;
    protected override Func<TimeSpan>? Left => StarRace.Left > TimeSpan.Zero ? static () => StarRace.Left : null;
    protected override string AdditionalInfo => "Finished";
    protected override void OnTap() => Flow.Run(StarRaceBoardPopup.ShowAsync);
}
