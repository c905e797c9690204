/*
 * Checks the parts of the team chest one at a time: how popups and bubbles stack and fade, which
 * picture a prize gets, and how answers of the service turn into the chest's progress. xUnit makes
 * a new instance for each test, so each gets its own World, prepared in the constructor and
 * disposed afterwards. Code that touches the game runs inside `world.Run`, and `world.Tick` lets
 * animations go on between such runs. `Box`, `Own` and `Reply` build the service's answers for the
 * last two tests, which feed them to the converter without asking a service.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;
using ChestError = Glintmoor.Game.Teams.Events.Chest.Server.DBErrorCode;
using HoverBubble = Glintmoor.Game.Teams.Events.Chest.HoverBubble;
using UIBlocker = Glintmoor.Game.Teams.Service.Screens.UIBlocker;

namespace Glintmoor.Game.Tests.Teams;

public sealed class ChestPartTests : IDisposable
{
    readonly World world = new();

    public ChestPartTests() => world.Run(Startup.Prepare);
    public void Dispose() => world.Dispose();

    /// <summary>
    /// Makes the popup's cancellation token visible to the test. It can be read only while the
    /// popup has its `PopupCts`.
    /// </summary>
    sealed class Plain : Game.Teams.Events.Chest.BasePopupHandler
    {
        public CancellationToken Token => PopupCts!.Token;
        public override SceneObject Tree() => Over(new PopupPanel(300, 200));
    }

    /// <summary>
    /// Nothing behind the popup in front can be clicked, it's darker there than elsewhere, and the work that a popup has started ends
    /// with it.
    /// </summary>
    [Fact]
    public void Popups_of_the_chest_lie_above_each_other_with_their_dusk()
    {
        world.Run(static () =>
        {
            foreach (var name in new[] { "First", "Second" }) Templates.Register(name, static () => new Plain().Tree());
            PopupUtility.Show("First");
            PopupUtility.Show("Second");
        });
        world.Tick(120);
        // The token leaves the run as its result, because it has to be looked at again once the
        // popup is closed.
        var token = world.Run(() =>
        {
            var popups = PopupManager.GetOpenedPopups.Cast<Plain>().Reverse().ToArray();
            var blockers = world.Root.GetAllInChildren<UIBlocker>();
            // Each popup's canvas lies 1000 above the one before, and its blocker one below its
            // own canvas: 1000 and 999, then 2000 and 1999. The blocker at 1999 therefore covers
            // the first popup but not the second. Both lists are sorted, so the order of
            // enumeration doesn't matter.
            Assert.Equal([1000, 2000], popups.Select(static p => p.Canvas!.Order).Order());
            Assert.Equal([999, 1999], blockers.Select(static b => b.canvas.Order).Order());
            Assert.Contains(world.Root.GetAllInChildren<Shade>(), static s => s.Parent is Canvas { Order: 1999, Opacity: .8f });
            return popups.Single(static p => p == PopupManager.CurrentPopup).Token;
        });
        world.Run(static () => PopupUtility.CloseAll());
        world.Tick(120);
        Assert.True(token.IsCancellationRequested);
        world.Run(static () => Assert.False(PopupHelper.IsPopupOpen()));
        // Closed popups may leave their blockers in the tree, so only active ones count.
        Assert.Empty(world.Run(() => world.Root.GetAllInChildren<UIBlocker>().Where(static b => b.Object.IsActive)));
    }

    [Fact]
    public void A_bubble_goes_by_itself_and_comes_anew()
    {
        var bubble = world.Run(() =>
        {
            // `Make` returns the element to put into the tree and hands out the bubble that
            // controls it. The bubble's canvas ends up 100 above the canvas around it, here 5000 +
            // 100.
            var made = HoverBubble.Make(new Label("Hello"), out var bubble);
            world.Add(new Canvas { Order = 5000, Children = [new Element { Children = [made] }] });
            bubble.Show("data");
            Assert.Equal((5100, "data"), (bubble.canvas.Order, bubble.Data));
            return bubble;
        });
        // The second `Show` comes after 100 ticks and starts the time anew. 138 ticks later the
        // bubble must be partly transparent, so these numbers have to change with the length of
        // its stay or its fade.
        world.Tick(100);
        world.Run(() => bubble.Show());
        // A bubble that is shown again while it fades comes back.
        world.Tick(138);
        Assert.InRange(bubble.canvas.Opacity, .01f, .99f);
        world.Run(() => bubble.Show());
        // 100 ticks after the third `Show` the bubble is still there, and 170 ticks after it it's
        // gone.
        world.Tick(100);
        Assert.True(bubble.Object.Active);
        world.Tick(70);
        Assert.False(bubble.Object.Active);
    }

    /// <summary>
    /// The count can choose the picture: 10 coins get `coin01`, 11 get `coin04`. Names are matched
    /// by case, so `Hammer` has no picture and gives null.
    /// </summary>
    [Theory]
    [InlineData("coin", 10, "coin01"), InlineData("coin", 11, "coin04"), InlineData("cross_hammer", 1, "crosshammer")]
    [InlineData("ready_rainbow_timer", 15, "ready_rainbow"), InlineData("Hammer", 1, null)]
    public void Every_prize_has_its_picture(string item, int count, string? picture)
    {
        Assert.Equal(picture, VantleChestManager.GetSpriteName(new(RewardType.COUNT, item, count)));
        if (picture != null) world.Run(() => Assert.NotNull(Sprites.Find(picture)));
    }

    /// <summary>
    /// All boxes hold the same prize and differ only in their goal and in whether they were taken.
    /// </summary>
    static Reward Box(int goal, bool rewarded = false) => new("coin:1", goal, true, null, rewarded, null);
    /// <summary>
    /// The boxes are keyed `r0`, `r1` and so on in the order of the arguments, so a test can mix up
    /// goals and keys.
    /// </summary>
    static Dictionary<string, Dictionary<string, Reward>> Own(params Reward[] boxes) =>
        new() { ["1"] = boxes.Index().ToDictionary(static b => $"r{b.Index}", static b => b.Item) };

    /// <summary>
    /// The team is always `t1` with boxes at 10, 20 and 30. The badge and the place are text, as
    /// the converter has to read them as numbers.
    /// </summary>
    static ClickBadgeResponse Reply(
        Dictionary<string, Dictionary<string, Dictionary<string, Reward>>> own, string badge = "7", string place = "2") => new(
            new(
                "t1",
                "Owls",
                30,
                Own(Box(10), Box(20), Box(30)),
                new() { ["1"] = new() { ["item"] = "coin:5" } },
                new() { ["badgeIndex"] = badge },
                default,
                default),
            [new("ada", "Ada", 30, default)],
            own,
            new() { [place] = Box(0, true) });

    /// <summary>A player who has opened a box of another team in the same event can't open any here.</summary>
    [Fact]
    public void Nobody_opens_the_boxes_of_two_teams() => world.Run(static () =>
    {
        static bool CanOpen(params (string Team, bool IsTaken)[] own) =>
            CanAccessPublicReward(Reply(own.ToDictionary(static o => o.Team, static o => Own(Box(10, o.IsTaken)))));
        // In turn: no boxes of one's own, one team with a taken box, two teams with nothing taken,
        // and two teams of which one has a taken box. Only the last closes the boxes.
        Assert.Equal(
            [true, true, true, false],
            new[] { CanOpen(), CanOpen(("other", true)), CanOpen(("a", false), ("b", false)), CanOpen(("a", false), ("b", true)) });
    });

    [Fact]
    public void Replies_are_read_as_they_are_meant() => world.Run(static () =>
    {
        // `t1` is both the team in `Reply` and the key of the player's own boxes below. The
        // controller gets it before anything is converted.
        var hooks = new Vantle { MyTeamId = "t1" };
        TeamDBController.Instance.Initialize(hooks);
        // The player's own boxes come in any order.
        var progress = ConvertClickBadgeResponseToVantleChestProgress(Reply(new() { ["t1"] = Own(Box(30), Box(10, true), Box(20)) }), "e1");
        // Own boxes are matched by goal, not by position: the taken one comes second in the
        // answer, but its goal of 10 belongs to the first public box.
        Assert.Equal([true, false, false], progress.PublicRewards!.Select(static r => r.DidClaim));
        Assert.Equal(("e1", 7, 1, 30, 2, true), (
            progress.EventId,
            progress.BadgeIndex,
            progress.Tier,
            progress.LargestGoalCount(),
            progress.MyPrivateReward!.Ranking,
            progress.MyPrivateReward.DidClaim));
        Assert.False(ConvertGetOngoingResponseToVantleChestState(new([], new(null))).HasData);
        // The entry whose kind is written `Chest` is left out, and the others come back with the
        // oldest first.
        var unrewarded = ConvertUnrewarded([
            new("1", "t", "new", "chest", true, new(2026, 2, 2)),
            new("2", "t", "x", "Chest", true, default),
            new("3", "t", "old", "chest", true, new(2026, 1, 1)),
        ]);
        Assert.Equal(["old", "new"], unrewarded.Select(static u => u.EventId));
        // Error texts are compared by case, so a capital letter is enough to make the error
        // unknown.
        Assert.Equal((ChestError.NotFoundEvent, ChestError.UnknownError), (
            QarnVantlechestServerConnector.GetDBErrorCode("event not found"),
            QarnVantlechestServerConnector.GetDBErrorCode("Event not found")));
        Assert.Equal(
            "[DBResult:UnknownError, Data:VantleChestProgress]",
            $"{new Game.Teams.Events.Chest.Server.DBResult<VantleChestProgress>(ChestError.UnknownError, default)}");
    });
}
