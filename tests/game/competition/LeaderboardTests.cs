using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

public sealed class LeaderboardTests : DailyGame
{
    readonly GlintmoorServices services =
        new(new ServicesOptions { Now = static () => new DateTimeOffset(2027, 3, 3, 18, 0, 0, TimeSpan.Zero) });

    public override void Dispose()
    {
        services.Dispose();
        base.Dispose();
    }

    /// In the lobby, with some levels behind him.
    World Play(string name, int levels)
    {
        var world = Open(name, isWhole: true, net: services.Net, services: services.Settings);
        Until(world, static () => IsOn("PlayPage"));
        world.Run(() =>
        {
            Clear(levels);
            PageManager.Change("LevelPage");
        });
        Rest(world);
        return world;
    }

    static Board? Shown(SubGroup where = SubGroup.Local) => LeaderboardDataHelper.Known(Group.Players, where);

    void Look(World world)
    {
        Press(world, "Ranks");
        Until(world, static () => Shown() != null && !LeaderboardDataHelper.IsWillUpdate(Group.Players));
        world.Tick(30);
    }

    [Fact]
    public void Ten_levels_lift_a_beginner_and_another_player_sees_it()
    {
        using var ada = Play("ada", 4);
        Look(ada);
        var before = ada.Run(static () => Shown()!.Mine!.Rank);
        Press(ada, "Home");
        ada.Run(static () =>
        {
            Clear(14);
            _ = LeaderboardDataHelper.UploadPlayerData();
        });
        Rest(ada);
        Look(ada);
        var (after, id) = ada.Run(static () => (Shown()!.Mine!.Rank, ((TalmorPlayerItemData)Shown()!.Mine!).UserId));
        Assert.InRange(before - after, 20, 300);

        using var ben = Play("ben", 2);
        Look(ben);
        Assert.Equal((14, 14), ben.Run(() => Shown(SubGroup.Global)!.Rows
            .Cast<TalmorPlayerItemData>()
            .Where(r => r.UserId == id)
            .Select(static r => (r.Score1, r.Score2))
            .Single()));
        Assert.Empty(Errors);
    }

    /// Whatever the services do, nobody is kept from anything, and the tab comes to life by itself.
    [Theory]
    [InlineData(Fault.Late, "/talmor")]
    [InlineData(Fault.Lost, "/talmor")]
    [InlineData(Fault.Damaged, "/talmor")]
    [InlineData(Fault.Refused, "/torvane")]
    [InlineData(Fault.Failed, "/talmor")]
    public void Bad_services_lock_nothing_and_the_board_comes_with_better_ones(Fault fault, string path)
    {
        services.Faults.Next(fault, path, 1000);
        using var world = Play("ada", 4);
        Press(world, "Ranks");
        world.Tick(60 * 20);
        Assert.False(world.Run(static () => ScreenLock.IsLock || ScreenMultiLock.IsLock));
        Assert.Null(world.Run(static () => Shown()));
        services.Faults.Clear();
        Until(world, static () => Shown()?.Mine != null);
        world.Tick(30);
        Assert.Contains(world.Root.GetAllInChildren<Label>(), static l => l.IsActive && l.Text == "Level 4");
    }

    [Fact]
    public void Fifty_visits_leave_as_much_as_the_first()
    {
        using var world = Play("ada", 4);
        int Count()
        {
            Look(world);
            foreach (var tab in new[] { "World", "Teams", "Players" })
            {
                Press(world, tab);
                world.Tick(40);
            }
            Press(world, "Home");
            world.Tick(120);
            return world.Run(() => world.Root.GetAllInChildren<Element>().Count());
        }
        Count();
        var first = Count();
        for (var i = 0; i < 48; i++) Count();
        Assert.InRange(Count(), 1, first + 5);
    }

    [Fact]
    public void Rows_stand_by_score_then_by_name_and_numbers_have_an_end()
    {
        using var world = Open();
        world.Run(static () =>
        {
            var board = new TalmorPlayerItemDataCollection([
                new() { name = "c", score1 = 30 },
                new() { name = "b", score1 = 50 },
                new() { score1 = 50 },
                new() { name = "a", score1 = 50 },
            ]);
            Assert.Equal(["AnonymousPlayer", "a", "b", "c"], board.Select(static r => r.Name));
            Assert.Equal([1, 2, 3, 4], board.Select(static r => r.Rank));
            Assert.False(new TalmorPlayerItemDataCollection(null).HasData);
            var rows = new TalmorPlayerItemDataCollection([
                .. Enumerable.Range(0, 1001).Select(static i => new PlayerItemData { name = "x", score1 = -i }),
            ]).Datas!;
            Assert.Equal(("1000", "1000+"), (rows[999].RankText, rows[1000].RankText));
        });
    }
}
