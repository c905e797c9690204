using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Services.Chests;
using Glintmoor.Services.Rankings;
using Glintmoor.Services.Stars;
using TeamDBController = Glintmoor.Game.Teams.Service.TeamDBController;

namespace Glintmoor.Game.Tests.Competition;

/// <summary>Boat race, star race and team chest at once, in a game that is never closed.</summary>
public sealed class RaceWeeksTests
{
    static readonly string[] kinds = ["boat race", "star race", "team chest", "team chest place"];
    readonly Dictionary<string, HashSet<string>> paid = kinds.ToDictionary(static k => k, static _ => new HashSet<string>());
    Laptop laptop = null!;
    WholeGame game = null!;
    int wins;

    // Whether the player closes the first chest of each kind without a claim. The prize waits for them.
    bool isHasty;

    readonly HashSet<string> left = [];

    static VantleChestManager Chest => VantleChestManager.Instance;

    /// <summary>Races and chests end at noon UTC: in Tokyo while the player watches, in New York while the computer sleeps, with a screen left open.</summary>
    [Fact]
    public void For_two_weeks_everything_begins_ends_and_pays_on_time()
    {
        var traveller = new RaceWeeksTests { isHasty = true };
        Parallel.Invoke(
            () => LiveThrough("Asia/Tokyo", "2026-06-15T13:00"),
            () => traveller.LiveThrough("America/New_York", "2026-10-26T13:00"));
    }

    void LiveThrough(string zone, string start)
    {
        const int races = 6;
        laptop = new(zone, start);
        using var own = game = new WholeGame { IsOnline = true, Cleared = 40, Time = laptop }.Open();
        game.Rest();
        game.Until(static () => TeamDBController.Instance.IsKnown && TorvaneHelper.IsReady);
        JoinTeam();
        for (var day = 0; day < 14; day++)
        {
            Play();
            Win(8 + day % 3 * 6);
            Play();
            IsUpToDate(laptop.Now);
            game.Press(new[] { nameof(StarRaceBadge), nameof(KeldorRaceSceneBanner), nameof(VantleChestBanner) }[day % 3]);
            var noon = new DateTimeOffset(laptop.Now.UtcDateTime.Date.AddHours(12), TimeSpan.Zero);
            if (noon > laptop.Now)
            {
                laptop.SleepUntil(noon.AddSeconds(-3));
                for (var i = 0; i < 8; i++) Second();
                Play();
                IsUpToDate(laptop.Now);
            }
            laptop.SleepUntil(9);
            for (var i = 0; i < 5; i++) Second();
        }
        Play();
        Assert.True(
            paid["star race"].Count >= races - 1 && paid["boat race"].Count > 4 && paid["team chest"].Count >= 4,
            string.Join(", ", paid.Select(static p => $"{p.Value.Count} {p.Key}")));
        Assert.Empty(game.Errors);
    }

    void JoinTeam()
    {
        game.Await(static () => TeamDBController.Instance.ChangeNameAsync("Robin"));
        var team = game.Await(static () => TeamDBController.Instance.SearchTeamAsync("Moss and", null, 1)).data.Teams[0].UId;
        Assert.Equal(DBErrorCode.None, game.Await(() => TeamDBController.Instance.JoinTeamAsync(team, "")).error);
    }

    // Everything that has ended was claimed, and what runs now is known as soon as the services have answered.
    void IsUpToDate(DateTimeOffset now)
    {
        Assert.False(
            StarRace.IsRewardable || KeldorRaceHelper.HasReward() || Chest.HasReward,
            $"{now}: {StarRace.IsRewardable} {KeldorRaceHelper.HasReward()} {Chest.HasReward}");
        var rush = Rush.At(now);
        if (rush.TakesIn(now)) game.Until(static () => StarRace.IsStarGettable, $"a star race at {now}");
        if (now <= Season.At(now).LastJoin)
        {
            game.Until(static () => KeldorRaceHelper.KeldorRaceData!.State != LeaderBoardState.NotJoined, $"a boat race at {now}");
            // The other boats may have arrived just now.
            if (KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.Finished) Play();
            game.Until(static () => KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.Progressing, $"a boat race at {now}");
        }
        if (now < Week.At(now).End) Assert.Equal(Week.At(now).Id, Chest.State.EventId);
    }

    void Win(int levels)
    {
        for (var i = 0; i < levels; i++, wins++)
        {
            Preferences.Together(
                () => LevelEvents.TellWon(new(DataManager.BaseTheme.levels[41 + wins], 0, 1 + wins % 3, 1000, 42 + wins, false, 0)));
            Second();
        }
    }

    // Opens the boat race once, presses buttons that lead on or claim a prize, and closes all other popups until no more come.
    void Play()
    {
        var (hasLooked, waited) = (false, 0);
        for (var quiet = 0; quiet < 12; Second())
        {
            // In a lobby that the player doesn't leave, the next greeting comes only after a minute.
            if (quiet == 6) laptop.Idle += 65;
            Note();
            if (PopupManager.IsChanging) continue;
            quiet = PopupManager.CurrentPopup == null ? quiet + 1 : 0;
            if (quiet == 3 && !hasLooked) hasLooked = Tap(nameof(KeldorRaceSceneBanner));
            if (quiet > 0) continue;
            var popup = PopupManager.CurrentPopup!.GetName();
            var buttons = popup switch
            {
                nameof(KeldorRaceRewardPopup) or nameof(VantleChestRewardPopup) when isHasty && left.Add(popup) => [],
                nameof(StarRaceBoardPopup) => ["Continue"],
                nameof(KeldorRaceEnterPopup) => ["RaceStart"],
                nameof(KeldorRaceProgressPopup) => ["OpenPrize"],
                nameof(KeldorRaceRewardPopup) => ["Claim", "Chest"],
                nameof(VantleChestPopup) => ["ClaimPlace", "OpenBox", "Close"],
                nameof(VantleChestRewardPopup) => ["Claim", "OpenChest"],
                _ => Array.Empty<string>(),
            };
            // A chest that opens or a boat that arrives takes a while before its button can be pressed.
            if (buttons.Any(Tap)) waited = 0;
            else if (buttons.Length == 0 || ++waited > 6) game.SendAway();
        }
    }

    void Second() => game.Tick(Clock.TicksPerSecond);

    bool Tap(string name)
    {
        if (ScreenMultiLock.IsLock || game.Find(name) is not { Enabled: true } button) return false;
        button.Click();
        return true;
    }

    void Note()
    {
        foreach (var kind in kinds)
            if (Preferences.GetString("ServiceClaimed_" + kind) is { Length: > 0 } id) paid[kind].Add(id);
    }
}
