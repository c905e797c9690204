/*
 * Runs whole games against one set of services and checks the leaderboard that the player gets to
 * see. Play opens a game that rests in the lobby, Look goes from there to the ranks and waits for
 * fresh data, and Shown reads the board that the game knows at that moment. Games of one test
 * share the services, which is how one player's progress reaches another. Faults set on the
 * services make answers late, broken or missing.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;
using TeamClient = Glintmoor.Game.Teams.Service.TeamDBController;

namespace Glintmoor.Game.Tests.Competition;

public sealed class LeaderboardTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new instance for each test and each row of a theory, so neither
    /// scores nor faults pass from one to the next. The clock stands still, which keeps results
    /// independent of the day of the run.
    /// </summary>
    readonly GlintmoorServices services =
        new(new ServicesOptions { Now = static () => new DateTimeOffset(2027, 3, 3, 18, 0, 0, TimeSpan.Zero) });

    public void Dispose() => services.Dispose();

    // Opens a game whose player has cleared `levels` levels and rests in the lobby. Each country has its own board.
    WholeGame Play(int levels)
    {
        var game = new WholeGame { Arguments = "--country=US", IsOnline = true, Services = services, Cleared = levels }.Open();
        game.Rest();
        return game;
    }

    /// <summary>
    /// Null means that no board has arrived yet.
    /// </summary>
    static Board? Shown(SubGroup where = SubGroup.Local) => LeaderboardDataHelper.Known(Group.Players, where);

    static void Look(WholeGame game)
    {
        game.Press("Ranks");
        // On a second visit the board of the first may still be known, so the wait also asks that
        // no update is pending. Otherwise a test could read the old rank.
        game.Until(static () => Shown() != null && !LeaderboardDataHelper.IsWillUpdate(Group.Players));
        game.Tick(30);
    }

    [Fact]
    public void Ten_levels_lift_a_beginner_and_another_player_sees_it()
    {
        using var ada = Play(4);
        Look(ada);
        var before = Shown()!.Mine!.Rank;
        ada.Press("Home");
        // The number is the total of cleared levels, so 4 becomes 14.
        ada.Clear(14);
        _ = LeaderboardDataHelper.UploadPlayerData();
        ada.Rest();
        Look(ada);
        var (after, id) = (Shown()!.Mine!.Rank, ((TalmorPlayerItemData)Shown()!.Mine!).UserId);
        // A better rank is a smaller number, so the climb is the old rank minus the new one: from
        // 500 to 450 would be 50.
        Assert.InRange(before - after, 20, 300);

        using var ben = Play(2);
        Look(ben);
        // The row is found by its id, and Single fails if the player is missing or listed twice.
        var other = Shown(SubGroup.Global)!.Rows.Cast<TalmorPlayerItemData>().Single(r => r.UserId == id);
        Assert.Equal((14, 14), (other.Score1, other.Score2));
        Assert.Empty(ada.Errors.Concat(ben.Errors));
    }

    /// <summary>The team's new score is shown, even if the player hasn't opened the team's page meanwhile.</summary>
    [Fact]
    public void A_new_level_lifts_his_team_too()
    {
        using var game = Play(30);
        game.Await(static () => TeamClient.Instance.ChangeNameAsync("Robin"));
        Assert.Equal(DBErrorCode.None, game.Await(static () => TeamClient.Instance.CreateMyTeamAsync("Night Owls", "", 3, 0, true)).error);
        game.Enter(31);
        game.Win();
        game.GiveUp();
        game.Rest();
        game.Press("Ranks");
        game.Press("Teams");
        // The new team has only this player, so its score equals his 31 levels.
        game.Until(static () => LeaderboardDataHelper.Known(Group.Team, SubGroup.Global)?.Mine is TalmorTeamItemData { ScoreText: "31" });
    }

    /// <summary>The board stands there before the service has heard of the latest wins.</summary>
    [Fact]
    public void Slow_news_of_the_player_reach_the_board_that_he_looks_at()
    {
        using var game = Play(4);
        Look(game);
        game.Press("Home");
        game.Clear(14);
        game.Rest();
        services.Faults.Next(Fault.Late, "/talmor", seconds: 3);
        game.Press("Ranks");
        game.Until(static () => Texts.Contains("Level 4"));
        game.Tick(30);
        // The list is looked up anew at each call, so the last check reads the one on screen after
        // the news. The button is never released, which keeps the drag going while the data
        // changes.
        TableView List() => game.World.Root.GetAllInChildren<TableView>().Single(static t => t.IsActive && t.Name == "Board");
        var hand = List().Bounds.Center;
        void Move(InputKind kind, float up = 0)
        {
            game.Run(() => Input.Current.Report(new InputEvent(kind, hand += new Vector2(0, up), Button: 1)));
            game.Tick();
        }
        Move(InputKind.PointerMove);
        Move(InputKind.PointerDown);
        Move(InputKind.PointerMove, up: 20);
        game.Until(static () => Texts.Contains("Level 14"));
        // The list that the player is dragging still follows the mouse.
        Move(InputKind.PointerMove, up: 100);
        // The hand has moved 120 in all, 20 before the news and 100 after it, and the offset must
        // be exactly 100.
        Assert.Equal(100, List().Offset.Y);
    }

    /// <summary>Whatever the services do, the game isn't locked, and the board comes by itself once they work again.</summary>
    [Theory]
    [InlineData(Fault.Late, "/talmor")]
    [InlineData(Fault.Lost, "/talmor")]
    [InlineData(Fault.Damaged, "/talmor")]
    [InlineData(Fault.Refused, "/torvane")]
    [InlineData(Fault.Failed, "/talmor")]
    public void Bad_services_lock_nothing_and_the_board_comes_with_better_ones(Fault fault, string path)
    {
        // The fault is set before the game opens, so it gets no good answer first. The case with
        // "/torvane" leaves the board empty too, so the board depends on that service as well.
        services.Faults.Next(fault, path, 1000);
        using var game = Play(4);
        game.Press("Ranks");
        game.Tick(60 * 20);
        Assert.False(ScreenLock.IsLock || ScreenMultiLock.IsLock);
        Assert.Null(Shown());
        services.Faults.Clear();
        game.Until(static () => Shown()?.Mine != null);
        game.Tick(30);
        Assert.Contains("Level 4", Texts);
    }

    [Fact]
    public void Fifty_visits_leave_as_much_as_the_first()
    {
        using var game = Play(4);
        int Count()
        {
            Look(game);
            foreach (var tab in new[] { "World", "Teams", "Players" })
            {
                game.Press(tab);
                game.Tick(40);
            }
            game.Press("Home");
            game.Tick(120);
            return game.World.Root.GetAllInChildren<Element>().Count();
        }
        // The first visit isn't measured, because it may build things that stay for good. The
        // second sets the mark, and 49 more follow: a single element left behind by each would add
        // 49, far more than the 5 allowed.
        Count();
        var first = Count();
        for (var i = 0; i < 48; i++) Count();
        Assert.InRange(Count(), 1, first + 5);
    }

    [Fact]
    public void Rows_stand_by_score_then_by_name_and_numbers_have_an_end()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        var board = new TalmorPlayerItemDataCollection([
            new() { name = "c", score1 = 30 },
            new() { name = "b", score1 = 50 },
            new() { score1 = 50 },
            new() { name = "a", score1 = 50 },
        ]);
        // Three rows tie at 50 and are ordered by name, with the nameless one in front. Equal
        // scores still get ranks of their own.
        Assert.Equal(["AnonymousPlayer", "a", "b", "c"], board.Select(static r => r.Name));
        Assert.Equal([1, 2, 3, 4], board.Select(static r => r.Rank));
        Assert.False(new TalmorPlayerItemDataCollection(null).HasData);
        var rows = new TalmorPlayerItemDataCollection([
            .. Enumerable.Range(0, 1001).Select(static i => new PlayerItemData { name = "x", score1 = -i }),
        ]).Datas!;
        // The falling scores give row i the rank i + 1, so index 999 is the last with an exact
        // number and index 1000, rank 1001, shows "1000+".
        Assert.Equal(("1000", "1000+"), (rows[999].RankText, rows[1000].RankText));
    }
}
