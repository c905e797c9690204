/*
 * Plays the star race against a whole game without screens and checks that stars, prizes and names
 * survive lost answers, kills and wrong clocks. A test usually calls Start, then Running to get
 * into a race that takes stars, then Win, and moves the clock behind the race's end to claim.
 * Stars are sent in the background, so tests wait with Until or Tick before they read the table or
 * leave the race. StarRushManager holds the state and the table that the checks read, and Refresh
 * brings both up to date.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

public sealed class StarRaceTests : IDisposable
{
    readonly WholeGame game = new() { HasScreens = false, IsOnline = true, Cleared = 30 };

    public void Dispose() => game.Dispose();

    static StarRushManager Race => StarRushManager.Instance;

    /// <summary>
    /// Opening the game doesn't load the race. The data has to be there before MultiContents
    /// starts, and the wait at the end makes sure that a test finds a state and a level that may
    /// take part.
    /// </summary>
    void Start()
    {
        game.Open();
        Flow.Run(static async () =>
        {
            await DataManager.Instance.InitAsync();
            await MultiContents.Init();
        });
        game.Until(static () => Race.State != null && StarRace.IsOkLevel);
    }

    /// <summary>
    /// Ends the game without Close, so work that was under way stays unfinished, and starts it
    /// again on what was stored.
    /// </summary>
    void Kill()
    {
        game.Kill();
        Start();
    }

    /// <summary>
    /// Later takes a span, so the moment, in Unix milliseconds, is turned into its distance from
    /// the game's own clock.
    /// </summary>
    void MoveTo(long moment) => game.Later(DateTimeOffset.FromUnixTimeMilliseconds(moment) - game.Now);

    // The service does what it's asked, but its answer to the call with this number gets lost, counted from now. 0 loses none.
    void LoseAnswer(int number) => game.LoseAnswers(path => path.EndsWith("/entry") && --number == 0);

    /// <summary>
    /// 40 is twice 4 * 5, so each lost answer (race % 4) meets each value of race % 5, the one that
    /// kills included, twice.
    /// </summary>
    const int Races = 40;

    // Unless a race takes stars now, moves the clock into the next one, which begins an hour after the last.
    void Running()
    {
        // The flag is judged on a fresh state. The 3,601,000 ms are the hour and one second more,
        // which puts the clock inside the new race and not on its edge. The last Refresh then
        // reads that race.
        Refresh();
        if (!StarRace.IsStarGettable) MoveTo(Race.State!.CurrRushEndTime + 3_601_000);
        Refresh();
    }

    /// <summary>
    /// The assertion stops a test right here if the state couldn't be read, before it compares old
    /// numbers.
    /// </summary>
    void Refresh() => Assert.True(game.Await(static () => StarRace.ReadyAsync(true, true, false)));
    /// <summary>
    /// The second argument falls as the stars rise: Win(3) passes 0 and Win(1) passes 2. The win is
    /// told inside Preferences.Together, so what it stores is kept as a whole.
    /// </summary>
    static void Win(int stars) => Preferences.Together(
        () => StarRace.OnWon(new ClearInfo(DataManager.BaseTheme.levels[30], 3 - stars, 3, 1000, 31, false, 0)));

    [Fact]
    public void Every_prize_reaches_the_wallet_once_whatever_gets_lost()
    {
        Start();
        var places = new HashSet<int>();
        for (var race = 0; race < Races; race++)
        {
            Running();
            // Gives between 1 and 34 stars (11 * 3 + 1), so that the player ends on different
            // places. The check on places at the end makes sure that this worked.
            for (var i = 0; i < race % 12; i++) Win(3);
            Win(1);
            // A place above 0 shows that the service knows of the stars. Without this wait the
            // race could end before they arrive.
            game.Until(static () => Race.State!.CurrRanking > 0);
            MoveTo(Race.CurrStarRush!.EndTime + 1000);
            Refresh();
            Assert.True(StarRace.IsRewardable);
            places.Add(Race.State!.CurrRanking);
            var prize = StarRace.GetRewardByDayOfWeek(Race.State!.CurrRanking);
            // Taken before the claim and raised by the prize, which is either coins or an item, so
            // the larger of the two counts is the amount. A place without a prize leaves it as it
            // is.
            var expected = Owned();
            if (prize != null) expected[prize.coinCount > 0 ? Goods.Coin : prize.itemName!] += Math.Max(prize.coinCount, prize.itemCount);

            // Loses none for 0, otherwise the first, second or third answer from /entry.
            LoseAnswer(race % 4);
            var claim = StarRace.ClaimAsync();
            if (race % 5 == 4)
            {
                // Kills the game 0, 1 or 2 ticks into the claim, at different steps of it.
                game.Tick(race % 3);
                Kill();
            }
            else game.Until(() => claim.IsCompleted);
            LoseAnswer(0);
            Refresh();
            // If the prize is still open after the loss or the kill, the player claims again. If
            // the first claim got through, there is nothing left to do, and the wallet must look
            // the same either way.
            if (StarRace.IsRewardable) game.Await(StarRace.ClaimAsync);
            Refresh();
            Assert.Equal(expected, Owned());
            // One more claim has to come back empty and leave the wallet alone.
            Assert.Null(game.Await(StarRace.ClaimAsync));
            Assert.Equal(expected, Owned());
        }
        Assert.True(places.Count > 3);
        Assert.Empty(game.Errors);

        // Counts all goods, not just the prize's own, so a prize booked under a wrong name fails
        // too.
        static Dictionary<string, int> Owned() => Goods.All.ToDictionary(static g => g.Id, static g => Wallet.GetItemCount(g.Id));
    }

    /// <summary>The player leaves the board before the answer, and opens it again.</summary>
    [Fact]
    public void Whoever_claims_twice_hears_of_his_prize_both_times()
    {
        Start();
        Running();
        // 300 stars put the player on the first place, whose prize is 100 coins.
        for (var i = 0; i < 100; i++) Win(3);
        game.Until(static () => Race.State!.CurrRanking == 1);
        MoveTo(Race.CurrStarRush!.EndTime + 1000);
        Refresh();
        var before = Coins;
        // Holds the answer back for two seconds, so the second claim is made while the first is
        // still open. Both return the 100 coins, but the wallet grows by 100 and not by 200.
        game.Services.Faults.Next(Fault.Late, "/functions", seconds: 2);
        var first = StarRace.ClaimAsync();
        Assert.Equal(100, game.Await(StarRace.ClaimAsync)?.coinCount);
        Assert.Equal(100, game.Await(() => first)?.coinCount);
        Assert.Equal(before + 100, Coins);
    }

    [Fact]
    public void Every_star_counts_once_whatever_gets_lost()
    {
        Start();
        var won = 0;
        Running();
        for (var level = 0; level < 60; level++)
        {
            // The lost answer, the stars and the ticks repeat after 4, 3 and 7 levels, so they
            // keep falling together differently. Every tenth level ends in a kill, the last one
            // too, and the 60 wins add up to 120 stars.
            LoseAnswer(level % 4);
            Win(1 + level % 3);
            won += 1 + level % 3;
            game.Tick(level % 7);
            if (level % 10 == 9) Kill();
        }
        LoseAnswer(0);
        // Stars whose answer was lost may still wait to be sent. With answers no longer lost,
        // three rounds give them time to arrive before the count.
        for (var i = 0; i < 3; i++)
        {
            Refresh();
            game.Tick(20);
        }
        Assert.Equal(won, Race.CurrStarRush!.MyData!.StarCount);
        Assert.Empty(game.Errors);
    }

    /// <summary>The game is left open for weeks, whatever race it was in. The next win counts in the race that runs now.</summary>
    [Fact]
    public void A_game_that_was_left_open_goes_on_in_the_present_race()
    {
        Start();
        Running();
        Win(2);
        game.Until(static () => Race.State!.CurrRanking > 0);
        MoveTo(Race.CurrStarRush!.EndTime - 2000);
        // The test doesn't refresh between these two checks: two seconds before the end and one
        // second after it, the flags have to follow the clock by themselves.
        Assert.True(!StarRace.IsRewardable && StarRace.IsStarGettable);
        MoveTo(Race.CurrStarRush!.EndTime + 1000);
        Assert.True(StarRace.IsRewardable && !StarRace.IsStarGettable);
        // A prize that wasn't claimed keeps the player out of the next races.
        game.Later(TimeSpan.FromDays(12));
        Win(3);
        game.Tick(20);
        // The three new stars must not be added to the ended race.
        Assert.Equal(2, Race.CurrStarRush!.MyData!.StarCount);
        game.Await(StarRace.ClaimAsync);
        game.Later(TimeSpan.FromDays(7));
        Win(3);
        // The end has to lie ahead of the clock, otherwise three stars in a race that is already
        // over would pass.
        game.Until(static () => Race.State!.CurrRanking > 0
            && Race.CurrStarRush is { MyData.StarCount: 3 } table
            && StarRace.End(table) > World.Current.Clock.Now.UtcDateTime);
        Assert.Empty(game.Errors);
    }

    /// <summary>On the evening after a race the player wins levels before reading how the race has ended.</summary>
    [Fact]
    public void Stars_won_behind_an_ended_race_count_in_the_next_one()
    {
        Start();
        Running();
        Win(2);
        game.Until(static () => Race.State!.CurrRanking > 0);
        // An hour and a second after the end the next race runs, while the prize of the last one
        // is still unclaimed.
        MoveTo(Race.CurrStarRush!.EndTime + 3_601_000);
        Refresh();
        Assert.True(StarRace.IsRewardable);
        Win(3);
        game.Tick(20);
        // The three stars have no race to go to yet, so they must outlive the kill. With the one
        // won afterwards they make the 4 that appear once the prize is claimed, and the old race
        // keeps its 2.
        Kill();
        Win(1);
        game.Tick(20);
        Assert.Equal(2, Race.CurrStarRush!.MyData!.StarCount);
        game.Await(StarRace.ClaimAsync);
        game.Until(static () => !StarRace.IsRewardable && Race.CurrStarRush is { MyData.StarCount: 4 });
        Assert.Empty(game.Errors);
    }

    /// <summary>An earlier version was killed while it sent three of its seven stars. They had arrived, or they hadn't.</summary>
    [Theory, InlineData(0, 7), InlineData(3, 10)]
    public void Stars_that_an_earlier_version_has_not_delivered_count_once(int before, int expected)
    {
        Start();
        Running();
        Win(3);
        game.Until(static () => Race.CurrStarRush is { MyData.StarCount: 3 });
        var end = Race.CurrStarRush!.EndTime;
        // Before is the count from which the three asked stars started. With 0, the 3 in the table
        // show that they arrived, so 4 of the 7 are left: 3 + 4 = 7. With 3, nothing has arrived
        // and all seven are due: 3 + 7 = 10.
        Preferences.SetString("StarRace_Unsent", $$"""{"End":{{end}},"Since":1,"Count":7,"Asked":3,"Before":{{before}}}""");
        // The second start must find nothing left to send, or the count would grow again.
        for (var start = 0; start < 2; start++)
        {
            game.Close();
            Start();
            Refresh();
            game.Tick(20);
            Assert.Equal(expected, Race.CurrStarRush?.MyData?.StarCount);
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>The next stars count at once, and a race that isn't over is there again once the clock is right.</summary>
    [Theory, InlineData(60, 1), InlineData(-60, 3)]
    public void A_wrong_clock_neither_freezes_the_race_nor_takes_its_stars(int days, int expected)
    {
        Start();
        game.Later(TimeSpan.FromDays(100));
        Running();
        Win(2);
        game.Until(static () => Race.State!.CurrRanking > 0);
        // Goes to the wrong date and back. With -60 the win on the way counts 1 in another race,
        // and after the return the 2 old stars are there again and make 3. With 60 the count is 1
        // both times.
        foreach (var journey in new[] { days, -days })
        {
            game.Close();
            game.Later(TimeSpan.FromDays(journey));
            Start();
            Refresh();
            if (StarRace.IsRewardable) game.Await(StarRace.ClaimAsync);
            Refresh();
            Win(1);
            game.Tick(20);
            Refresh();
            Assert.Equal(journey == days ? 1 : expected, Race.CurrStarRush?.MyData?.StarCount);
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>Nobody can win for another player, or claim a prize before the race is over.</summary>
    [Fact]
    public void The_backend_keeps_to_its_rules()
    {
        Start();
        Running();
        string Own() => UserIdManager.Instance.GetCurrentUserId()!;
        ErrorCode Reward(string id) => game.Await(() => Race.RequestGetReward(id)).Item1;
        // Without a star he hasn't taken part, which is checked before the race's end is.
        Assert.Equal(ErrorCode.NotParticipatedEvent, Reward(Own()));
        Win(3);
        game.Until(static () => Race.State!.CurrRanking > 0);
        Assert.Equal(ErrorCode.NoAuthority, game.Await(static () => CommonAPI.RequestClearStage("somebody", 30, 31, 3)));
        Assert.Equal(ErrorCode.NoAuthority, Reward("somebody"));
        Assert.Equal(ErrorCode.EventStillRunning, Reward(Own()));
        // Asks for 1000 stars but gets 3, so together with the first win the count is 6.
        game.Await(static () => CommonAPI.RequestClearStage(UserIdManager.Instance.GetCurrentUserId()!, 30, 31, 1000));
        Assert.Equal(6, Race.CurrStarRush!.MyData!.StarCount);
        MoveTo(Race.CurrStarRush!.EndTime + 1000);
        Assert.Equal(ErrorCode.None, Reward(Own()));
        Assert.Equal(ErrorCode.AlreadyReceiveReward, Reward(Own()));
    }

    [Theory]
    [InlineData("2026-06-17T12:00", 4, "ready_linebreaker"), InlineData("2026-06-19T23:30", 10, "ready_bombbreaker")]
    [InlineData("2026-06-23T23:30", 7, "ready_rainbow")]
    [InlineData("2026-06-17T12:00", 11, null), InlineData("2026-06-17T12:00", 0, null)]
    public void Each_day_has_a_booster_of_its_own(string end, int place, string? booster)
    {
        // Nothing is loaded here. The prize depends on the place and on the end of the race set by
        // hand, read as UTC.
        game.Open();
        Race.CurrStarRush = new()
        {
            EndTime = new DateTimeOffset(DateTime.Parse(end, CultureInfo.InvariantCulture), TimeSpan.Zero).ToUnixTimeMilliseconds(),
        };
        Assert.Equal(booster, StarRace.GetRewardByDayOfWeek(place)?.itemName);
        // The third place gets its 30 coins whatever the day is.
        Assert.Equal(30, StarRace.GetRewardByDayOfWeek(3)!.coinCount);
    }

    [Theory, InlineData(long.MaxValue), InlineData(long.MinValue)]
    public void An_absurd_end_disturbs_nobody(long end)
    {
        game.Open();
        // Neither value fits into a date, so a plain conversion would throw. Left still has to
        // answer, with time remaining for the largest end and none for the smallest.
        Race.CurrStarRush = new() { EndTime = end };
        Assert.Equal(end > 0, StarRace.Left > TimeSpan.Zero);
    }

    /// <summary>The boards show the name that the player has in their team, so only players without one are asked.</summary>
    [Theory]
    [InlineData("Zoë-Ann", 0)]
    [InlineData("", 2)]
    public void Only_the_nameless_are_asked_for_a_name_each_time(string name, int questions)
    {
        Start();
        Game.Teams.Service.TeamDBController.Instance.GetVantle().MyUserName = name;
        var asked = 0;
        for (var race = 0; race < 2; race++)
        {
            var told = ChangeNamePopup.AskNameless();
            // Either outcome ends the wait: a player with a name is done without a question, and
            // one without sees the popup.
            game.Until(() => told.IsCompleted || IsAt(nameof(ChangeNamePopup)));
            if (told.IsCompleted) continue;
            asked++;
            // After a refused name the field keeps the focus.
            game.Type("ab");
            game.Press(Key.Enter);
            Assert.Contains(game.World.Root.GetAllInChildren<TextField>(), static f => f.HasFocus);
            // He leaves without a name, so he is asked again in the next round.
            game.Press(Key.Escape);
            game.Until(() => told.IsCompleted);
            // Races that end at the same time ask only once.
            Assert.True(ChangeNamePopup.AskNameless().IsCompleted);
            // Lets the pause after a question run out. Until then a new call ends at once, as just
            // checked.
            game.Tick(15 * 60 + 1);
        }
        Assert.Equal(questions, asked);
        // The name from the team also has to reach the database that the boards read.
        if (name.Length > 0) game.Until(() => Game.Account.Realtime.Drumond.TeamDBController.Instance.MyData.Name == name);
    }

    [Fact]
    public void A_name_that_he_has_set_is_offered_to_him_for_his_team()
    {
        Start();
        // The back key also closes the question whether the name is right.
        var told = ChangeNamePopup.Ask();
        game.Type("Bell");
        game.Press("OK");
        // Turns "Bell" down at the second question, so only "Bella" is confirmed below.
        game.Press(Key.Escape);
        game.Until(() => told.IsCompleted);
        told = ChangeNamePopup.Ask();
        game.Type("Bella");
        game.Press("OK");
        game.Press("Confirm");
        game.Until(() => told.IsCompleted && Game.Account.Realtime.Drumond.TeamDBController.Instance.MyData.Name == "Bella");
        // OK is pressed without typing, so the result can only be the name that the field offered.
        var asked = Game.Teams.Service.Screens.InputNamePopup.Ask();
        game.Press("OK");
        game.Until(() => asked.IsCompleted);
        Assert.Equal("Bella", asked.Result);
    }

    [Fact]
    public void While_the_table_comes_the_board_misses_nobody()
    {
        Start();
        Running();
        Win(2);
        game.Until(static () => Race.State!.CurrRanking > 0);
        // Set before the board opens, so that the board has to show itself while the table is
        // still under way.
        game.Services.Faults.Next(Fault.Late, "/functions");
        _ = StarRaceBoardPopup.Ask();
        game.UntilAt(nameof(StarRaceBoardPopup));
        Assert.DoesNotContain(Texts, static t => t.Contains("can't be shown"));
    }

    /// <summary>The board first shows the player's row among players with fewer stars. It climbs to its place without waiting for the answer.</summary>
    [Fact]
    public void A_late_answer_keeps_nobody_from_his_place()
    {
        Start();
        Running();
        Win(2);
        game.Until(static () => Race.State!.CurrRanking > 0);
        Refresh();
        game.Services.Faults.Next(Fault.Late, "/functions", 10);
        _ = StarRaceBoardPopup.Ask();
        game.UntilAt(nameof(StarRaceBoardPopup));
        // Four seconds are enough for the climb but well short of the ten that the answer takes,
        // so the stored place can't have waited for it.
        game.Tick(4 * Clock.TicksPerSecond);
        Assert.Equal(Race.State!.CurrRanking, Preferences.GetInt("StarRace_Board_LastPlace"));
    }
}
