using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

/// <summary>The boat race between the game and its service.</summary>
public sealed class BoatRaceTests
{
    static WholeGame Start(bool hasServicesAtHome = false)
    {
        var game = new WholeGame { HasScreens = false, IsOnline = true, HasServicesAtHome = hasServicesAtHome }.Open();
        game.Until(static () => TorvaneHelper.IsReady);
        return game;
    }

    static KeldorRaceData Look(WholeGame game) => game.Await(static () => KeldorRaceHelper.GetKeldorRaceDataAsync(true));

    // Joins the race, and reports this many won levels.
    static void Race(WholeGame game, int wins)
    {
        game.Clear(30);
        Assert.Equal(JoinResultType.Success, game.Await(static () => KeldorRaceHelper.JoinAsync()));
        for (var i = 0; i < wins; i++) game.Await(static () => KeldorRaceHelper.SubmitAsync());
    }

    [Fact]
    public void One_race_follows_another()
    {
        using var game = Start();
        Assert.Equal(LeaderBoardState.NotJoined, Look(game).State);
        Race(game, 3);
        var running = Look(game);
        Assert.Equal(
            (LeaderBoardState.Progressing, 3, 1, 5),
            (running.State, running.Mine!.Score, running.Mine!.LaneNumber, running.LeaderboardData!.itemDatas.Count));
        for (var i = 0; i < 13; i++) game.Await(static () => KeldorRaceHelper.SubmitAsync());
        // Until the service has told what the player won, they can't start the next race, and so lose nothing.
        game.Services.Faults.Next(Fault.Refused, "/keldor/ReceiveReward");
        Assert.False(Look(game).HasReward);
        Assert.Equal(JoinResultType.AlreadyJoined, game.Await(static () => KeldorRaceHelper.JoinAsync()));
        var over = Look(game);
        Assert.Equal((LeaderBoardState.Finished, 15, 1, true), (over.State, over.Mine!.Score, over.Mine!.Rank, over.HasReward));
        var before = Coins;
        Assert.True(game.Await(() => KeldorRaceHelper.ClaimAsync(over)));
        Assert.False(game.Await(() => KeldorRaceHelper.ClaimAsync(over)));
        Assert.Equal(before + 60, Coins);
        Assert.Equal(LeaderBoardState.NotJoined, Look(game).State);
        Race(game, 1);
        Assert.Equal(1, Look(game).Mine!.Score);
        Assert.Empty(game.Errors);
    }

    /// <summary>The game learns of the chest, although nobody has looked at the race since the last win.</summary>
    [Fact]
    public void The_last_win_tells_of_the_chest_by_itself()
    {
        using var game = Start();
        Race(game, 15);
        game.Until(static () => KeldorRaceHelper.HasReward());
    }

    [Fact]
    public void A_name_that_comes_after_the_start_is_on_the_boat_at_once()
    {
        using var game = Start();
        Race(game, 0);
        var running = Look(game);
        Game.Teams.Service.TeamDBController.Instance.GetVantle().MyUserName = "Robin";
        Assert.Equal("Robin", running.Mine!.Name);
    }

    /// <summary>The player leaves the chest before the service answers, and opens it again.</summary>
    [Fact]
    public void Whoever_claims_twice_hears_of_his_prize_both_times()
    {
        using var game = Start();
        Race(game, 15);
        var (over, before) = (Look(game), Coins);
        game.Services.Faults.Next(Fault.Late, "/keldor/Confirm", seconds: 2);
        var first = KeldorRaceHelper.ClaimAsync(over);
        Assert.True(game.Await(() => KeldorRaceHelper.ClaimAsync(over)));
        Assert.True(game.Await(() => first));
        Assert.Equal(before + 60, Coins);
    }

    /// <summary>A player who doesn't wait for a silent service gets the prize later.</summary>
    [Fact]
    public void A_claim_without_an_answer_keeps_nobody_at_his_chest()
    {
        using var game = Start();
        Race(game, 15);
        var (over, before) = (Look(game), Coins);
        _ = game.Run(() => KeldorRaceRewardPopup.Ask(over));
        game.Tick(60);
        game.Press("Chest");
        game.Tick(120);
        game.Services.Faults.Next(Fault.Late, "/keldor/Confirm", seconds: 8);
        game.Press("Claim");
        game.Tick(150);
        game.Press(Key.Escape);
        game.Tick(60);
        Assert.True(game.Run(NoPopup));
        Assert.Equal(before, Coins);
        game.Until(() => Coins == before + 60);
    }

    /// <summary>The invitation was already on its way when the player opened the chest without it, so it still has the data of the old race.</summary>
    [Fact]
    public void A_late_greeting_leads_to_the_next_race()
    {
        using var game = Start();
        Race(game, 15);
        var over = Look(game);
        Assert.True(game.Await(() => KeldorRaceHelper.ClaimAsync(over)));
        Assert.Equal(LeaderBoardState.NotJoined, Look(game).State);
        _ = KeldorRaceEnterPopup.Ask(over);
        game.Press("RaceStart");
        game.Tick(60);
        game.Press("RaceStart");
        game.Until(static () => PopupManager.CurrentPopup is KeldorRaceProgressPopup
            && KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.Progressing);
        Assert.Empty(game.Errors);
    }

    /// <summary>If the season ends in the middle of a race, the player can start one of the new season at once.</summary>
    [Fact]
    public void A_game_left_open_for_weeks_finds_the_present_season()
    {
        using var game = Start();
        Race(game, 3);
        var first = Look(game).RankingDocument!;
        game.Later(TimeSpan.FromDays(15));
        var over = Look(game);
        Assert.Equal((first.rankingId, true, 3), (over.RankingDocument!.rankingId, over.IsWithoutReward, over.Mine!.Score));
        game.Later(first.endTime.AddDays(15) - game.Now.UtcDateTime);
        Race(game, 1);
        var next = Look(game);
        Assert.Equal((first.seasonNumber + 3, 1), (next.RankingDocument!.seasonNumber, next.Mine!.Score));
    }

    /// <summary>The service is told the total of wins, so late reports lose nothing. A game that starts without the service goes on once it's back.</summary>
    [Fact]
    public void No_point_is_lost_while_the_service_is_away()
    {
        using var game = Start();
        Race(game, 2);
        game.Services.Faults.Next(Fault.Refused, "/keldor/Submit", 2);
        game.Services.Faults.Next(Fault.Damaged, "/keldor/Submit");
        for (var i = 0; i < 3; i++) game.Await(static () => KeldorRaceHelper.SubmitAsync());
        Assert.Equal(5, Look(game).Mine!.Score);
        game.Services.Faults.Next(Fault.Refused, "/keldor/", 20);
        game.Await(static () => KeldorRaceHelper.SubmitAsync());
        game.Services.Faults.Clear();
        game.Close();
        game.Services.Faults.Next(Fault.Refused, "/keldor/", 2);
        game.Open();
        game.Until(static () => TorvaneHelper.IsReady);
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.FailInitialize);
        Assert.Null(Look(game).RankingDocument);
        // A win counts without the service, too, and is saved together with whatever else it brings.
        _ = Preferences.Together(static () => { _ = KeldorRaceHelper.SubmitAsync(); });
        Assert.Contains(@"score\u0022:7,", File.ReadAllText(Path.Combine(game.Folder, "preferences.json")));
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        Assert.Equal(7, Look(game).Mine!.Score);
    }

    /// <summary>The player has joined the race on another machine, or its data is damaged here.</summary>
    [Theory, InlineData(""), InlineData("{")]
    public void A_race_that_only_the_service_knows_goes_on(string known)
    {
        using var game = Start();
        Race(game, 2);
        Preferences.SetString("KeldorMyDataStorage_production", known);
        game.Await(Preferences.Saved);
        game.Kill();
        game.Open();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        game.Await(static () => KeldorRaceHelper.SubmitAsync());
        Assert.Equal(3, Look(game).Mine!.Score);
    }

    /// <summary>One bad answer must not keep the player out of the races for the whole evening.</summary>
    [Fact]
    public void An_answer_with_a_gap_in_its_list_is_asked_for_anew()
    {
        using var game = new WholeGame { HasScreens = false, IsOnline = true };
        game.Net = new Gaps(game.Services.Net);
        game.Open();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        Assert.Null(Look(game).RankingDocument);
        Race(game, 1);
        Assert.Equal(1, Look(game).Mine!.Score);
        Assert.Empty(game.Errors);
    }

    // Answers the first request for each list of races with a list that contains null.
    sealed class Gaps(HttpMessageHandler service) : DelegatingHandler(service)
    {
        readonly HashSet<string> asked = [];

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var path = request.RequestUri!.AbsolutePath;
            lock (asked)
                if (!path.Contains("/keldor/GetRanking") || !asked.Add(path)) return base.SendAsync(request, cancellation);
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent("""{"result":"success","rankings":[null]}""") });
        }
    }

    /// <summary>While nothing can be saved, the prize stays with the service.</summary>
    [Fact]
    public void A_prize_waits_until_the_disk_has_room()
    {
        using var game = Start();
        Race(game, 15);
        var (over, before) = (Look(game), Coins);
        var obstacle = game.FillDisk();
        Assert.False(game.Await(() => KeldorRaceHelper.ClaimAsync(over)));
        game.Kill();
        obstacle.Delete();
        game.Open();
        game.Until(static () => TorvaneHelper.IsReady);
        Assert.True(game.Await(() => KeldorRaceHelper.ClaimAsync(Look(game))));
        Assert.Equal(before + 60, Coins);
    }

    /// <summary>
    /// The game is killed at any tick between the click and the end of the claim,
    /// or an answer of the service gets lost. The player gets the prize once.
    /// </summary>
    [Theory]
    [InlineData(null), InlineData(Fault.Lost), InlineData(Fault.Damaged), InlineData(Fault.Refused), InlineData(Fault.Late)]
    public void A_prize_comes_exactly_once(Fault? fault)
    {
        using var game = Start(hasServicesAtHome: true);
        Race(game, 15);
        var over = Look(game);
        Assert.True(over.HasReward);
        var before = Coins;
        if (fault is { } kind) game.Services.Faults.Next(kind, "/keldor/Confirm");
        var found = game.KillDuring(() =>
        {
            var isClaimed = game.Await(() => KeldorRaceHelper.ClaimAsync(over));
            Assert.Equal(fault != Fault.Refused, isClaimed);
        }, static next =>
        {
            next.Until(static () => TorvaneHelper.IsReady);
            var known = Look(next);
            if (known.HasReward) Assert.True(next.Await(() => KeldorRaceHelper.ClaimAsync(known)));
            return $"{Coins}";
        });
        Assert.Equal([$"{before + 60}"], found);
    }
}
