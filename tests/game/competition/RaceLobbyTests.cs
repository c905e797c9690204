/*
 * Plays whole games to check how races, the lobby and its popups fit together. Each test opens its
 * own online game with 40 cleared levels, so level 41 is the next one, and disposes it at the end.
 * A test acts through buttons, through calls to the race helper, or both, and then waits for a
 * popup, a text or a state to appear. The game moves on only while it is ticked or waited for, so
 * a test can place a late answer, a jump of the clock or a power failure at a chosen moment.
 * Nothing is kept in the class between tests.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Events.Daily;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Services;
using Glintmoor.Game.Teams.Events.Chest;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

public sealed class RaceLobbyTests
{
    [Fact]
    public void Who_joins_below_a_levels_page_finds_his_place_in_the_lobby()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        game.Press("PlayLevel");
        game.UntilAt(nameof(FreeBoosterPopup));
        // The booster popup lies above the level's page, so it has to go before the page's race
        // button can be pressed.
        game.Press("Close");
        game.Press("JoinRace");
        // The count is of wins out of the 15 that the race needs, and a player who has just joined
        // has none.
        game.Until(static () => Texts.Contains("0/15"));
        var badge = game.World.Root.GetInChildren<KeldorRaceSceneBanner>()!.Object;
        // The place is the label that starts with a number sign, searched for only inside the
        // lobby's race badge.
        Assert.Contains(badge.GetAllInChildren<Label>(), static l => l.Text.StartsWith('#'));
    }

    [Fact]
    public void Who_leaves_before_he_hears_that_he_has_joined_finds_his_place_in_the_lobby()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        // Holds back the answer to the registration for three seconds, so that the page can be
        // left while the join is still open.
        game.Services.Faults.Next(Fault.Late, "/keldor/Register", seconds: 3);
        game.Press("PlayLevel");
        game.UntilAt(nameof(FreeBoosterPopup));
        game.Press("Close");
        game.Press("JoinRace");
        game.Tick(60);
        game.SendAway();
        // No button is pressed again: the late answer alone has to bring the state to Progressing.
        game.Until(static () => KeldorRaceHelper.KeldorRaceData?.State == LeaderBoardState.Progressing);
    }

    [Fact]
    public void The_lobby_and_the_events_tab_tell_the_same_time_before_and_after_joining()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        Assert.Equal(Shown<KeldorRaceSceneBanner>("Home"), Shown<DedizErurBanner>("Events"));
        game.Await(static () => KeldorRaceHelper.JoinAsync());
        // Asks for the race's data after the join, so that the second comparison is about the race
        // the player is now in.
        game.Await(static () => KeldorRaceHelper.GetKeldorRaceDataAsync(true));
        Assert.Equal(Shown<KeldorRaceSceneBanner>("Home"), Shown<DedizErurBanner>("Events"));

        // Opens the tab, gives it 60 ticks to settle and reads the countdown inside the first T of
        // the whole tree. A missing banner or countdown fails the test with an exception.
        string Shown<T>(string tab) where T : Component
        {
            game.Press(tab);
            game.Tick(60);
            return game.World.Root.GetInChildren<T>()!.Object.GetInChildren<Countdown>()!.Text;
        }
    }

    /// <summary>The service answers while the player is in the shop. The popup waits until they're back at home.</summary>
    [Fact]
    public void A_new_race_is_told_at_home()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Enter(41);
        // Delays up to 20 calls by 0.2 seconds each, so the answer about the new race isn't there
        // yet when the player turns to the shop.
        game.Services.Faults.Next(Fault.Late, "/keldor", times: 20, seconds: .2);
        game.GiveUp();
        game.Tick(33);
        game.Press("Shop");
        game.Tick(120);
        // Were the popup shown as soon as the answer came, it would already be open here, in the
        // shop.
        Assert.Null(PopupManager.CurrentPopup);
        game.Press("Home");
        game.UntilAt(nameof(KeldorRaceEnterPopup));
    }

    /// <summary>The player's place is told only once the boats have arrived.</summary>
    [Fact]
    public void A_lost_race_opens_with_its_end()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        game.Await(static () => KeldorRaceHelper.JoinAsync());
        // Three wins of 15 leave the race unfinished, and they are the "3/15" that the popup has
        // to show at the end.
        for (var i = 0; i < 3; i++) game.Await(static () => KeldorRaceHelper.SubmitAsync());
        game.Later(TimeSpan.FromDays(5));
        // The popups of a new day come first.
        game.Until(() =>
        {
            // Closes whatever comes before the race's popup but leaves that one open, since the
            // checks below read its labels.
            if (PopupManager.CurrentPopup is not KeldorRaceProgressPopup) game.SendAway();
            return PopupManager.CurrentPopup is KeldorRaceProgressPopup;
        });
        static string[] Told() => [.. ((Component)PopupManager.CurrentPopup!).Object.GetAllInChildren<Label>().Select(static l => l.Text)];
        // Intersect keeps the order of the labels, so this asks for both texts and also for
        // "Finished" to come first.
        Assert.Equal(["Finished", "The race is over!"], Told().Intersect(["Finished", "The race is over!"]));
        // Both conditions look at the same reading of the labels, so the count and the place must
        // be shown together.
        game.Until(static () => Told() is var told && told.Contains("3/15") && told.Any(static t => t.Contains("You finished")));
    }

    /// <summary>The race ends while the player watches it. The result isn't told again, and the player may join the next race.</summary>
    [Fact]
    public void A_lost_race_is_told_once()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        game.Await(static () => KeldorRaceHelper.JoinAsync());
        game.Press(nameof(KeldorRaceSceneBanner));
        game.UntilAt(nameof(KeldorRaceProgressPopup));
        game.Later(TimeSpan.FromDays(5));
        // The ending has to count as seen while the popup is still open. Closing it earlier would
        // leave the result untold.
        game.Until(static () => Endings.IsSeen(KeldorRaceHelper.KeldorRaceData!.Ending));
        game.Press("Close");
        // After the old race's popup comes the offer of the next one, with the player not yet
        // joined.
        game.Until(static () => IsAt(nameof(KeldorRaceEnterPopup))
            && KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.NotJoined);
        Assert.Contains(Texts, static t => t.StartsWith("Cheer up!"));
    }

    /// <summary>The player closes the greeting that offers the chest, and opens it below a level's page.</summary>
    [Fact]
    public void A_chest_that_is_left_for_later_opens_below_a_levels_page()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        game.Await(static () => KeldorRaceHelper.JoinAsync());
        // The fifteenth win fills the race, which earns the chest. The restart then lets the lobby
        // greet the player with it.
        for (var i = 0; i < 15; i++) game.Await(static () => KeldorRaceHelper.SubmitAsync());
        game.Restart();
        game.Until(() =>
        {
            if (PopupManager.CurrentPopup is not KeldorRaceEnterPopup) game.SendAway();
            return PopupManager.CurrentPopup is KeldorRaceEnterPopup;
        });
        // Resting leaves the greeting without a claim, so the coins counted next don't include the
        // prize.
        game.Rest();
        var before = Coins;
        game.Press("PlayLevel");
        game.UntilAt(nameof(FreeBoosterPopup));
        foreach (var button in new[] { "Close", "OpenRace", "Chest", "Claim" })
        {
            // A button may appear before it can be pressed, as while the chest opens, so each step
            // waits until its button is enabled.
            game.Until(() => game.Find(button) is { Enabled: true });
            game.Press(button);
        }
        // The prize is exactly 60 coins, the player is back on the level's page, and the race's
        // button is gone because nothing is left to claim.
        game.Until(() => IsAt(nameof(ReadyPopup)) && Coins == before + 60 && game.Find("OpenRace") == null);
    }

    /// <summary>The next start counts the win before the game knows the player's team and race.</summary>
    [Fact]
    public void What_a_win_brings_to_race_and_goal_is_there_also_if_the_power_fails_during_its_bonus()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        var teams = Game.Teams.Service.TeamDBController.Instance;
        teams.GetVantle().MyUserName = "Robin";
        game.Await(async () => await teams.JoinTeamAsync((await teams.SearchTeamAsync("Moss and", null, 1)).data.Teams[0].UId, ""));
        Assert.True(teams.HasTeam);
        // If no star race takes players in at this hour, half a day later one does.
        if (!StarRace.IsStarGettable) game.Later(TimeSpan.FromHours(12));
        game.Enter(41);
        // Puts two steps into the goal of this weekday before the win, so the count after the
        // restart can't be below two.
        DailyMission.AddProgress(CollectionSystem.Instance.GetDayOfWeek(), 2);
        GorvUtils.GM.ClearDecided!(0);
        GorvUtils.GM.ExecuteBonusTime();
        // Waits until the bonus is under way, with fewer than 15 moves left, so that the kill
        // falls in its middle.
        game.Until(static () => GorvUtils.GM is { State: GORV_GAMESTATE.BONUS, RemainMoves: < 15 });
        game.Kill();
        game.Open();
        // The game learns only later which team the player is in, so the trophies may still wait.
        game.Until(static () => Preferences.HasKey("VantleChest_Unsent") || VantleChestManager.Instance.VantleChestPoint > 0);
        game.Until(static () => StarRace.IsAlreadyInvolved);
        game.Rest();
        // The two steps from before must have survived, and the win may have added two at most.
        Assert.InRange(CollectionSystem.Instance.GetCurrentMissionCount(), 2, 4);
        Assert.Empty(game.Errors);
    }

    /// <summary>The next race takes the player in once they have read how the last one ended.</summary>
    [Fact]
    public void Who_plays_on_without_a_rest_soon_races_for_stars_again()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        if (!StarRace.IsStarGettable) game.Later(TimeSpan.FromHours(12));
        game.Enter(41);
        game.Win();
        game.Until(static () => StarRace.IsAlreadyInvolved);
        game.Rest();
        game.Enter(42);
        // Level 42 is already open when the clock passes the end of the race by six hours, so the
        // result has to wait for the level.
        game.Later(StarRace.Left + TimeSpan.FromHours(6));
        Assert.True(StarRace.IsRewardable);
        NoNewGift();
        // Level 42 is already entered, so the first round only wins it. If the prize still waits
        // after that, a second round leaves the page and plays level 43. A third round would fail
        // at the range check.
        for (var level = 42; StarRace.IsRewardable; level++)
        {
            // The result comes after this level or, if the popups of the new day come first, after the next one.
            Assert.InRange(level, 42, 43);
            if (level > 42) game.SendAway();
            if (level > 42) game.Enter(level);
            game.Win();
            game.UntilAt("ClearPopup");
            game.Press("Next");
            game.Until(() =>
            {
                // Closes all popups on the way to the next level's page, among them the star
                // race's result once it comes, which ends the loop.
                if (PopupManager.CurrentPopup is not ReadyPopup) game.SendAway();
                return IsAt(nameof(ReadyPopup));
            });
        }
    }

    // Marks all gifts of the pass as seen. For a new one "Next" would stop in the lobby.
    static void NoNewGift()
    {
        // The progress comes first, because gifts that it unlocks would count as unseen again if
        // the number were cleared before.
        PremiumPassManager.Instance.AddProgress(1000);
        PremiumPassManager.Instance.Unseen = 0;
        _ = PremiumPassManager.Instance.UpdateNewStep();
    }
}
