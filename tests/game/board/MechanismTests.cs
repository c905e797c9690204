/*
 * Checks what moves, spreads, counts or bursts on a board without being swapped. A test puts
 * pieces and panels by number into a level, starts it, lets it settle, causes a turn or a hit and
 * then compares colours, kinds or counts. A turn comes from Move or Drag, or from OnPlayerMove
 * followed by ActiveDropPump where no jewels should be swapped. Listeners on GorvRelay are added
 * in `prepare` if they should be there from the start, or after the first Settle if they should
 * hear only what follows.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Levels;

namespace Glintmoor.Game.Tests.Boards;

/// <summary>What acts by itself on a board, most of it after a move.</summary>
public class MechanismTests
{
    /// <summary>
    /// The top row comes first: (0, 8) is 0 and (5, 3) is 50.
    /// </summary>
    static int Index(int x, int y) => (8 - y) * 9 + x;

    /// <summary>
    /// Reads the cells in the given order as one string. Each needs a colour index from 0 to 5, or
    /// the lookup throws.
    /// </summary>
    static string Colors(TestGame game, params (int X, int Y)[] cells) =>
        string.Concat(cells.Select(c => "rygbpo"[game[c.X, c.Y].ColorIndex]));

    [Fact]
    public void A_belt_carries_its_pieces_one_cell_on_after_each_move()
    {
        // The belt holds p, o, r from left to right. One step on, the r that leaves at the end
        // comes back in at the beginning: "rpo".
        var level = TestGame.Calm().Put(5, 3, color: 'p').Put(6, 3, color: 'o').Put(7, 3, color: 'r');
        var codes = Enumerable.Repeat(".", 81).ToArray();
        foreach (var x in new[] { 5, 6, 7 }) codes[Index(x, 3)] = ">";
        LevelShapes.LayBelts(level, codes);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Move();
        game.Settle();
        Assert.Equal("rpo", Colors(game, (5, 3), (6, 3), (7, 3)));
    }

    /// <summary>
    /// The end of each belt has the same number as the beginning of the other.
    /// There are still two potions, and listeners are told of no change.
    /// </summary>
    [Fact]
    public void Belts_that_feed_each_other_swap_what_leaves_them()
    {
        const int potion = 20;
        var told = new List<int>();
        var level = TestGame.Calm().Put(5, 5, color: 'p').Put(6, 5, potion, 'o').Put(5, 2, color: 'y').Put(6, 2, potion, 'b');
        var codes = Enumerable.Repeat(".", 81).ToArray();
        // The upper belt begins with 3 and ends with 2, the lower one begins with 2 and ends with
        // 3. So the upper potion 'o' comes out at (5, 2) and the lower one 'b' at (5, 5), which
        // gives "bpoy".
        codes[Index(5, 5)] = ">3";
        codes[Index(6, 5)] = ">2";
        codes[Index(5, 2)] = ">2";
        codes[Index(6, 2)] = ">3";
        LevelShapes.LayBelts(level, codes);
        using var game = TestGame.Start(level);
        game.Settle();
        // Listens only after the start, so that what is told while the level is set up doesn't
        // count.
        game.Run(() => GorvRelay.OnChangeRemainMystery += told.Add);
        game.Move();
        game.Settle();
        Assert.Equal("bpoy", Colors(game, (5, 5), (6, 5), (5, 2), (6, 2)));
        Assert.Empty(told);
        Assert.Equal(2, game.World.Run(static () => Mystery.TotalCount));
    }

    /// <summary>Both ends of the belt lie at a hole in the board.</summary>
    [Theory]
    [InlineData(">", 1, 0), InlineData("<", 1, 0), InlineData("^", 0, 1), InlineData("v", 0, 1)]
    public void What_a_belt_carries_is_never_seen_beyond_its_ends(string code, int right, int up)
    {
        // Five cells in a row with (5, 3) in the middle: the outer two become holes, and the three
        // between them the belt.
        var cells = Enumerable.Range(-2, 5).Select(i => (X: 5 + i * right, Y: 3 + i * up)).ToArray();
        var level = TestGame.Calm();
        var codes = Enumerable.Repeat(".", 81).ToArray();
        foreach (var (x, y) in cells[1..^1]) codes[Index(x, y)] = code;
        foreach (var (x, y) in new[] { cells[0], cells[^1] }) level.Put(x, y, panel: 1);
        LevelShapes.LayBelts(level, codes);
        using var game = TestGame.Start(level);
        game.Settle();
        // The boxes are a little smaller than a cell, so that a piece which only meets the edge of
        // a hole doesn't count as seen there.
        var holes = new[] { cells[0], cells[^1] }.Select(c => Box.Around(game[c.X, c.Y].Position, new(GameManager.Size * .8f))).ToArray();
        var ends = new[] { game[cells[1].X, cells[1].Y], game[cells[^2].X, cells[^2].Y] };
        var carried = false;
        game.Move();
        for (var i = 0; i < 300; i++)
        {
            game.Wait(1d / Clock.TicksPerSecond);
            // Notes that the belt did move during these ticks. Without this the test could pass on
            // a belt that stands still.
            carried |= ends.Any(static e => e.State == Board.STATE.SWAP);
            Assert.DoesNotContain(game.World.Root.GetAllInChildren<PieceTracker>(), p => holes.Any(Seen((Visual)p.Object).Touches));
        }
        Assert.True(carried);
    }

    // The part of `view` that its cutout leaves visible, in world coordinates.
    static Box Seen(Visual view)
    {
        // Bounds and cutout are both in the view's own coordinates, so they are intersected before
        // the result is moved into the world.
        var box = view.Cutout is { } cutout ? view.LocalBounds.Intersect(cutout.Box) : view.LocalBounds;
        // The left matrix applies first: scale, then shift. The other way round the position would
        // be scaled too.
        return box.Transform(Matrix3x2.CreateScale(view.Scale) * Matrix3x2.CreateTranslation(view.WorldPosition));
    }

    [Theory]
    [InlineData(true, "oprb"), InlineData(false, "rbop")]
    public void A_plate_turns_by_a_quarter(bool clockwise, string after)
    {
        // Read from (5, 4) clockwise, the plate begins as "prbo". A quarter clockwise brings the o
        // from (5, 3) up to (5, 4), "oprb". The other way the r comes from (6, 4), "rbop".
        var level = TestGame.Calm().Put(5, 3, color: 'o').Put(5, 4, color: 'p').Put(6, 4, color: 'r').Put(6, 3, color: 'b');
        LevelShapes.PutPlate(level, Index(5, 3), clockwise);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Move();
        game.Settle();
        Assert.Equal(after, Colors(game, (5, 4), (6, 4), (6, 3), (5, 3)));
    }

    [Fact]
    public void Funnels_of_a_group_hand_their_pieces_on()
    {
        // Each funnel gives to the next and the last to the first: the p of (4, 5) goes to (8, 3),
        // the o of (8, 3) to (6, 1) and the p of (6, 1) to (4, 5).
        var level = TestGame.Calm().Put(4, 5, 0, 'p', 31).Put(8, 3, 0, 'o', 31).Put(6, 1, 0, 'p', 31);
        LevelShapes.NumberSwitches(level);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Move();
        game.Settle();
        Assert.Equal("ppo", Colors(game, (4, 5), (8, 3), (6, 1)));
        // If a pot or a potion has put an obstacle over a funnel, no jewel is pushed into it.
        game.Run(() =>
        {
            // With (8, 3) covered, the ring is left with two funnels, which exchange their p and
            // o.
            game[8, 3].RemovePiece();
            game[8, 3].ResetPanel(game.GM.GetPanelType<SnowPanel>(), 1, null, -1);
            game.GM.OnPlayerMove();
            game.GM.ActiveDropPump();
        });
        game.Settle();
        Assert.Equal((false, "op"), (game[8, 3].IsFilled, Colors(game, (4, 5), (6, 1))));
    }

    /// <summary>No move is left when the funnels complete the only purple line, which meets the goal.</summary>
    [Fact]
    public void What_a_mechanism_does_after_the_last_move_counts()
    {
        // The two funnels exchange their jewels, so the p from (5, 6) arrives at (5, 3) beside the
        // two in (6, 3) and (7, 3). Three purple ones, colour 4, are what the goal asks for.
        var level = TestGame.Calm().Put(5, 3, 0, 'o', 31).Put(6, 3, color: 'p').Put(7, 3, color: 'p').Put(5, 6, 0, 'p', 31);
        LevelShapes.NumberSwitches(level);
        (level.allowedMoves, level.numToGet) = (1, [0, 0, 0, 0, 3, 0]);
        bool? won = null;
        using var game = TestGame.Start(level, prepare: _ => GorvRelay.OnGameOver += (isWon, _, _) => won = isWon);
        game.Settle();
        game.Move();
        game.Settle();
        // Also fails if the level never ended, as `won` is then still null.
        Assert.True(won);
    }

    /// <summary>The bomb's time is up, but in the same turn the belt brings it into a line.</summary>
    [Fact]
    public void A_bomb_that_is_gone_ends_no_level()
    {
        // The belt moves the bomb from (5, 3) to (6, 3), under the two purple jewels at (6, 4) and
        // (6, 5). Its fuse of 1 runs out in that same turn, so the line has to be cleared before
        // the level is judged.
        var level = TestGame.Calm().Put(5, 3, 14, 'p').Put(6, 4, color: 'p').Put(6, 5, color: 'p');
        (level.defaultFallBackTime, level.fallBackTime) = (9, new int[81]);
        level.fallBackTime[Index(5, 3)] = 1;
        var codes = Enumerable.Repeat(".", 81).ToArray();
        codes[Index(5, 3)] = codes[Index(6, 3)] = ">";
        LevelShapes.LayBelts(level, codes);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Move();
        game.Settle();
        Assert.Equal((false, GORV_GAMESTATE.PLAY), (game.GM.Boards.Any(static b => b.PD is TimeBombPiece), game.GM.State));
    }

    [Fact]
    public void Pieces_fall_through_a_portal()
    {
        // Type 1 is the way in, at the bottom of column 4, and type 2 the way out, at the top of
        // column 8. The common index 1 joins them.
        var level = TestGame.Calm();
        (level.portalTypes, level.portalIndices) = (new int[81], new int[81]);
        (level.portalTypes[Index(4, 0)], level.portalTypes[Index(8, 8)]) = (1, 2);
        level.portalIndices[Index(4, 0)] = level.portalIndices[Index(8, 8)] = 1;
        using var game = TestGame.Start(level);
        game.Settle();
        var before = Colors(game, (4, 0), (4, 1), (8, 8));
        // The hit makes room at the bottom of column 8. Its jewels go down by one, the one from
        // (4, 0) comes out at (8, 8), and the one from (4, 1) follows to (4, 0).
        game.Hit(8, 0);
        game.Settle();
        Assert.Equal(before, Colors(game, (8, 8), (4, 0), (8, 7)));
    }

    [Fact]
    public void A_cell_below_a_way_in_takes_nothing_out_of_it()
    {
        var level = TestGame.Calm();
        (level.portalTypes, level.portalIndices) = (new int[81], new int[81]);
        (level.portalTypes[Index(4, 5)], level.portalTypes[Index(8, 8)]) = (1, 2);
        level.portalIndices[Index(4, 5)] = level.portalIndices[Index(8, 8)] = 1;
        using var game = TestGame.Start(level);
        game.Settle();
        // Keeps the piece itself and not its colour, since another jewel of the same colour could
        // have taken its place.
        var waiting = game[4, 5].Piece;
        game.Hit(4, 4);
        game.Settle();
        // The cell has to be filled all the same, from somewhere other than the way in above it.
        Assert.True(game[4, 4].IsFilled);
        Assert.Same(waiting, game[4, 5].Piece);
    }

    /// <summary>Portals that are panels belong together by their strength. Both let pieces pass while there's room below the way out.</summary>
    [Fact]
    public void Portals_of_one_strength_are_a_pair()
    {
        var level = TestGame.Calm();
        // Columns 2 and 6 get one kind of portal, 4 and 8 the other. With strengths 1, 2, 2, 1
        // from left to right, 2 belongs to 8 and 4 to 6.
        foreach (var (x, layers) in new[] { (2, 1), (6, 2) }) level.Put(x, 4, panel: 56, layers: layers);
        foreach (var (x, layers) in new[] { (4, 2), (8, 1) }) level.Put(x, 4, panel: 57, layers: layers);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Run(() =>
        {
            Board OtherSide(int x) => ((PortalPanel)game[x, 4].PND!).GetOtherSide(game[x, 4])!;
            Assert.Equal([8, 6, 4, 2], new[] { 2, 4, 6, 8 }.Select(x => OtherSide(x).X));
            bool[] Open() => [.. new[] { 2, 4, 6, 8 }.Select(x => game[x, 4].Panel.IsFallable())];
            Assert.Equal([false, false, false, false], Open());
            // Emptied without a tick, so nothing can fall in before the check. Room below column 8
            // opens that way out and its partner in column 2, while the other pair stays shut.
            game[8, 3].Piece = null;
            Assert.Equal([true, false, false, true], Open());
        });
    }

    [Fact]
    public void A_key_is_collected_on_its_goal_cell()
    {
        // Two keys are asked for but only one is there, so collecting it doesn't meet the goal.
        var level = TestGame.Calm().Put(6, 1, 8);
        (level.isCollectSinkerGame, level.sinkers, level.sinkerGoal) = (true, [2, 0], [6, 0]);
        using var game = TestGame.Start(level);
        game.Settle();
        Assert.Equal(0, game.GM.TreasureCounts[0]);
        // Clears the cell below the key, which then falls from (6, 1) to (6, 0).
        game.Hit(6, 0);
        game.Settle();
        Assert.Equal(1, game.GM.TreasureCounts[0]);
        Assert.DoesNotContain(game.GM.Boards, b => b.PD is IcePopPiece);
    }

    [Fact]
    public void A_jewel_that_has_just_landed_stays_there_until_the_butterfly_below_it_flies()
    {
        const int butterfly = 19;
        using var game = TestGame.Start(TestGame.Calm().Put(1, 7, butterfly, 'b'));
        game.Settle();
        game.Move();
        game.Run(() =>
        {
            while (game[1, 8].PD is not PenguinPiece) game.World.Tick();
            // Follows the object and not the cell, because the cell may get another piece
            // meanwhile.
            var jewel = game[1, 7].Piece!.GO!;
            for (var (tick, before) = (0, jewel.WorldPosition); tick < 40; tick++, before = jewel.WorldPosition)
            {
                game.World.Tick();
                // A jewel that is put onto another cell at once would jump by a whole cell in one
                // tick. Half a cell is the limit here.
                Assert.InRange(Vector2.Distance(before, jewel.WorldPosition), 0, GameManager.Size / 2);
            }
        });
    }

    [Fact]
    public void A_butterfly_rises_and_comes_back_in_its_colour_after_it_escaped()
    {
        // Only one butterfly may be on the board, so a new one can come at (7, 0) only after this
        // one is gone.
        var level = TestGame.Calm().Put(6, 7, 19, 'p');
        (level.climberMaxOnScreen, level.climberSpawn) = (1, [7, 0]);
        using var game = TestGame.Start(level);
        game.Settle();
        // The first turn lifts it from (6, 7) to the top row. The move after that lets it escape.
        game.Run(() => { game.GM.OnPlayerMove(); game.GM.ActiveDropPump(); });
        game.Settle();
        Assert.IsType<PenguinPiece>(game[6, 8].PD);
        game.Move();
        game.Settle();
        Assert.IsType<NormalPiece>(game[6, 8].PD);
        Assert.Equal((typeof(PenguinPiece), 4), (game[7, 0].PD!.GetType(), game[7, 0].ColorIndex));
    }

    [Fact]
    public void A_time_bomb_counts_the_moves_and_ends_the_level()
    {
        var level = TestGame.Calm().Put(6, 3, 14, 'p');
        level.defaultFallBackTime = 2;
        using var game = TestGame.Start(level);
        game.Settle();
        for (var move = 1; move <= 2; move++)
        {
            // The fuse starts at 2 and is read before each turn, so it shows 2 and then 1. The
            // second turn brings it to 0 and ends the level.
            Assert.Equal(3 - move, game[6, 3].Piece!.FallBackTime);
            game.Run(() => { game.GM.OnPlayerMove(); game.GM.ActiveDropPump(); });
            game.Settle();
        }
        Assert.Equal((GORV_GAMESTATE.OVER, GAMEOVER_REASON.TIMEBOMB), (game.GM.State, game.GM.GameoverReason));
    }

    /// <summary>The colour tile acts after the bomb. The fuse still stays at 0, and a continue adds to it.</summary>
    [Fact]
    public void A_time_bomb_that_bursts_on_a_colour_tile_has_burst()
    {
        // The default fuse of 9 differs from the 1 set for this cell, so a bomb that the colour
        // tile gave a new fuse would be noticed.
        var level = TestGame.Calm().Put(6, 3, 14, 'p', 27);
        (level.defaultFallBackTime, level.fallBackTime) = (9, new int[81]);
        level.fallBackTime[Index(6, 3)] = 1;
        using var game = TestGame.Start(level);
        game.Settle();
        game.Move();
        game.Settle();
        Assert.Equal((GAMEOVER_REASON.TIMEBOMB, 0), (game.GM.GameoverReason, game[6, 3].Piece!.FallBackTime));
        game.Run(game.GM.ContinueGame);
        // The continue adds 5 to the fuse of 0.
        Assert.Equal(5, game[6, 3].Piece!.FallBackTime);
    }

    [Fact]
    public void A_time_bomb_that_goes_counts_for_its_goal()
    {
        var left = new List<int>();
        using var game = TestGame.Start(
            TestGame.Calm().Put(6, 3, 14, 'p').Put(8, 3, 14, 'p'), prepare: _ => GorvRelay.OnChangeRemainTimeBomb += left.Add);
        game.Settle();
        game.Hit(6, 3);
        game.Settle();
        // Two bombs were there and one was hit, so the last number told is 1.
        Assert.Equal(1, left[^1]);
    }

    [Fact]
    public void Smoke_spreads_by_one_cell_when_a_move_leaves_it_alone()
    {
        // The three p are far from the smoke at (7, 3). Dragging (2, 1) down makes a line of them
        // that doesn't touch it.
        using var game = TestGame.Start(TestGame.Calm("..p......", "pp.......").Put(7, 3, panel: 7));
        game.Settle();
        int Smoke() => game.GM.GetBoards<SnowmanPanel>().Count();
        game.Move();
        game.Settle();
        // The first move doesn't make it spread yet. Only the second one does.
        Assert.Equal(1, Smoke());
        game.Drag((2, 1), (2, 0));
        game.Settle();
        Assert.Equal(2, Smoke());
    }

    /// <summary>One line piece sets off another, which clears the row with the smoke. Until then the smoke mustn't spread.</summary>
    [Fact]
    public void Smoke_waits_for_the_lines_that_still_clear()
    {
        var most = 0;
        // The chain: the full case takes all 'o' jewels and so sets off the line piece at (7, 6).
        // That one clears column 7 with the line piece at (7, 0), which clears the bottom row and
        // with it the smoke at (5, 0).
        using var game = TestGame.Start(
            TestGame.Calm().Put(5, 0, panel: 7).Put(7, 0, 1, 'p').Put(7, 6, 2, 'o').Put(2, 4, 0, 'o', 35),
            prepare: _ => GorvRelay.OnChangeRemainSnowman += count => most = Math.Max(most, count));
        game.Settle();
        // Cleared by hand, so that this flag can't be the reason why no smoke comes.
        game.Run(() => SnowmanPanel.IsCreatedThisTurn = false);
        game.Run(() =>
        {
            game[2, 4].Panel.GO!.Get<JamJar>()!.Durability = 0;
            game.GM.OnPlayerMove();
            game.GM.ActiveDropPump();
        });
        game.Settle();
        // The highest count told shows smoke that came and went in between, which the final board
        // wouldn't show.
        Assert.Equal((false, false), (most > 1, game.GM.GetBoards<SnowmanPanel>().Any()));
    }

    [Fact]
    public void A_scroll_rolls_up_by_one_cell_with_each_strike()
    {
        var level = TestGame.Calm();
        LevelShapes.PutScroll(level, Index(6, 2), "BEGIN", ConveyorControl.DIRECTION.UP);
        LevelShapes.PutScroll(level, Index(6, 3), "END", ConveyorControl.DIRECTION.UP);
        using var game = TestGame.Start(level);
        game.Settle();
        foreach (var left in new[] { 1, 0 })
        {
            game.Run(() => MagicScrollPanel.Strike(game[6, 2]));
            game.Settle();
            // A cell under the scroll holds no piece. After the first strike one such cell is left
            // and 80 are filled, and after the second all 81.
            Assert.Equal((left, 81 - left), (game.GM.GetBoards<MagicScrollPanel>().Count(), game.GM.Boards.Count(static b => b.IsFilled)));
            Assert.Equal(left, game.World.Run(() => MagicScrollPanel.RemainCount));
        }
    }

    /// <summary>The upright scroll begins on the middle cell of the other one.</summary>
    [Fact]
    public void A_scroll_that_stands_on_another_counts_by_itself()
    {
        var told = new List<int>();
        var level = TestGame.Calm();
        foreach (var (x, type) in new[] { (5, "BEGIN"), (6, "MIDDLE"), (7, "END") })
            LevelShapes.PutScroll(level, Index(x, 1), type, ConveyorControl.DIRECTION.RIGHT);
        // Together the scrolls cover four cells. The strike takes away the upright one, and the
        // three cells of the lying one stay.
        LevelShapes.PutScroll(level, Index(6, 2), "END", ConveyorControl.DIRECTION.UP);
        using var game = TestGame.Start(level, prepare: _ => GorvRelay.OnChangeRemainMagicScroll += told.Add);
        game.Settle();
        game.Run(() => MagicScrollPanel.Strike(game[6, 2]));
        game.Settle();
        // RemainCount counts scrolls and GetBoards counts cells: one scroll, three cells.
        Assert.Equal((1, 3), (game.World.Run(() => MagicScrollPanel.RemainCount), game.GM.GetBoards<MagicScrollPanel>().Count()));
        Assert.Equal([1], told);
    }

    /// <summary>A match of four, found from its left end. The line piece takes the place of thick ice, none of which may be left.</summary>
    [Fact]
    public void A_special_made_in_thick_ice_takes_all_of_it()
    {
        var left = new List<int>();
        // The ice at (0, 0) and the three p beside it already form the match when the level
        // starts, so no move is needed. The other ice at (8, 3) isn't touched and is the one that
        // has to remain in the count.
        using var game = TestGame.Start(
            TestGame.Calm(".ppp.....").Put(0, 0, 42, 'p').Put(8, 3, 41, 'o'),
            prepare: _ => GorvRelay.OnChangeRemainIceBrick += left.Add);
        game.Settle();
        Assert.Equal((1, 1), (game.World.Run(() => IceBrickBasePiece.TotalCount), left[^1]));
    }

    /// <summary>The case takes three jewels of its colour, one after the other from the cell above. Then every jewel of that colour goes.</summary>
    [Fact]
    public void A_full_jewel_case_takes_all_of_its_colour()
    {
        // The purple jewels above the case have one other jewel between them. Each hit on (6, 4)
        // removes that one and lets the next purple one come down.
        using var game = TestGame.Start(
            TestGame.Calm().Put(6, 3, 0, 'p', 35).Put(6, 4, color: 'p').Put(6, 6, color: 'p').Put(6, 8, color: 'p').Put(0, 0, color: 'p'));
        game.Settle();
        // `taken` is what the case already holds: the first jewel goes in while the board settles,
        // the other two after one hit each.
        for (var taken = 1; taken < 3; taken++)
        {
            Assert.Equal((true, "p"), (game[6, 3].PND is JamJarPanel, Colors(game, (0, 0))));
            game.Hit(6, 4);
            game.Settle();
        }
        // The case has made room for a plain cell, and the p in the far corner was replaced by the
        // g that fell there.
        Assert.Equal((true, "g"), (game[6, 3].PND is BasicPanel, Colors(game, (0, 0))));
    }

    [Theory]
    [InlineData(8), InlineData(9)]
    public void A_jewel_case_can_not_take_what_is_behind_bars(int panel)
    {
        using var game = TestGame.Start(TestGame.Calm().Put(6, 3, 0, 'p', 35).Put(6, 4, 0, 'p', panel));
        game.Settle();
        Assert.False(game[6, 4].PND is BasicPanel);
        // The jewel lies exactly on its own cell, so the case hasn't begun to pull it in either.
        Assert.Equal(game[6, 4].Position, game[6, 4].Piece!.Position);
        game.Hit(6, 4);
        game.Settle();
        // The hit opens the bars and spares the jewel. The case then takes it and needs 2 instead
        // of 3.
        Assert.Equal(2, game[6, 3].Panel.GO!.Get<JamJar>()!.Durability);
    }

    [Fact]
    public void A_mould_makes_a_line_of_its_colour()
    {
        using var game = TestGame.Start(TestGame.Calm().Put(6, 3, 0, 'p', 55).Put(6, 4, color: 'p'));
        game.Settle();
        Assert.IsAssignableFrom<LinePiece>(game[6, 3].PD);
        Assert.True(game[6, 3].PND is BasicPanel && game[6, 3].ColorIndex == 4);
    }

    /// <summary>Cases and moulds take nothing before the player's first move.</summary>
    [Theory]
    [InlineData(35), InlineData(55)]
    public void A_jewel_that_lies_there_from_the_start_fills_no_case_and_no_mould(int panel)
    {
        var level = BoardText.Plain();
        // Nine cases or moulds in a row, with the colours r, y, g, b, p by turns, so that many
        // pairs of a jewel and a container could fit by chance.
        for (var x = 0; x < 9; x++) level.Put(x, 3, 0, "rygbp"[x % 5], panel);
        for (var seed = 1ul; seed < 9; seed++)
        {
            using var game = TestGame.Start(level, seed);
            game.Settle();
            // A mould has no count to read here, so one that is still there stands for 3, the
            // number that an untouched case shows.
            int Left(int x) => panel == 35 ? game[x, 3].Panel.GO!.Get<JamJar>()!.Durability : game[x, 3].PND is CookieCutterPanel ? 3 : 0;
            Assert.All(Enumerable.Range(0, 9), x => Assert.Equal(3, Left(x)));
        }
    }

    [Theory]
    [InlineData(MysteryHelper.OutTypeName.Bomb, typeof(BombPiece), "")]
    [InlineData(MysteryHelper.OutTypeName.Cage, typeof(CagePanel), "1 chain")]
    [InlineData(MysteryHelper.OutTypeName.ColorIcing, typeof(ColorIcingPanel), "1 book")]
    public void A_potion_becomes_what_the_level_says_and_goals_hear_of_it(MysteryHelper.OutTypeName outcome, Type kind, string told)
    {
        var (level, heard) = (TestGame.Calm().Put(6, 3, 20, 'p'), "");
        // The chosen outcome has the weight 1 and all others 0, which leaves nothing to chance.
        level.randomchangerConvertProbability = [.. Enumerable.Range(0, MysteryHelper.OutTypeCount).Select(i => i == (int)outcome ? 1 : 0)];
        using var game = TestGame.Start(level);
        game.Settle();
        game.Run(() =>
        {
            GorvRelay.OnChangeRemainCage += n => heard += $"{n} chain";
            GorvRelay.OnChangeRemainIcing += n => heard += $"{n} book";
        });
        game.Hit(6, 3);
        game.Clear();
        // A bomb replaces the piece, while the other two outcomes replace the panel of the cell.
        var made = outcome == MysteryHelper.OutTypeName.Bomb ? game[6, 3].PD!.GetType() : game[6, 3].PND!.GetType();
        Assert.Equal((kind, told), (made, heard));
    }

    [Fact]
    public void A_cage_that_comes_while_another_one_flies_to_its_goal_is_counted()
    {
        var level = TestGame.Calm().Put(6, 3, 20, 'p').Put(1, 3, 0, 'r', 9);
        // Outcome 2 is the cage, as the check at the end shows.
        level.randomchangerConvertProbability = [.. Enumerable.Range(0, MysteryHelper.OutTypeCount).Select(static i => i == 2 ? 1 : 0)];
        using var game = TestGame.Start(level);
        game.Settle();
        var (display, told) = (new SlowDisplay(), -1);
        game.Run(() =>
        {
            game.GM.Display = display;
            GorvRelay.OnChangeRemainCage += n => told = n;
        });
        // Breaks the first cage. Its icon stays on its way, because the display only stores the
        // callback, and the potion makes the second cage in the meantime.
        game.Hit(1, 3);
        game.Settle();
        game.Hit(6, 3);
        game.Clear();
        // Lets the icon arrive only now. The count told then has to include the new cage: 1 and
        // not 0. Single also checks that just one icon was sent.
        game.Run(Assert.Single(display.OnTheirWay));
        Assert.Equal((typeof(CagePanel), 1), (game[6, 3].PND!.GetType(), told));
    }

    /// <summary>
    /// Holds back the arrival of collected items until the test calls the stored actions itself.
    /// The other members do nothing.
    /// </summary>
    sealed class SlowDisplay : IBoardDisplay
    {
        public List<Action> OnTheirWay { get; } = [];
        public void AnimateGainMissionItem(SceneObject icon, string goalKey, Action arrived) => OnTheirWay.Add(arrived);
        public void SetTapToSkip(bool isOn) { }
        public void PlayShuffleText() { }
        public void OnStartClearRibbon() { }
        public void OnCombination(SJ_COMBINE_TYPE pair) { }
        public void ShowBonusMove(Vector2 position) { }
    }

    /// <summary>Two cells of the shelf that are struck by the same blow count as one hit.</summary>
    [Fact]
    public void A_bookshelf_gives_one_book_for_each_blow()
    {
        var level = TestGame.Calm();
        level.fixedMultiBlockerTargetCount = 9;
        LevelShapes.PutSquare(level, Index(5, 3), 33);
        using var game = TestGame.Start(level);
        game.Settle();
        for (var blow = 1; blow <= 2; blow++)
        {
            // Two cells of the shelf and a plain jewel far from it in one blow: the count still
            // goes up by only one.
            game.Run(() => { game[5, 3].Hit(); game[6, 4].Hit(); game[8, 0].Hit(); });
            game.Settle();
            Assert.Equal(blow, game.GM.SnowCount);
        }
    }

    /// <summary>Crystals that a cascade breaks are replaced only in the next turn. Otherwise the cascade would never end.</summary>
    [Fact]
    public void Crystals_come_so_many_a_turn_though_none_is_left()
    {
        var level = TestGame.Calm();
        // The fourth entry is the one for crystals, and the empty ones before it only keep its
        // place.
        level.blockerInfos = [new(), new(), new(), new() { enable = true, minCount = 2, maxCount = 8, spawnCount = 2 }];
        using var game = TestGame.Start(level);
        game.Settle();
        bool CanCome(int column) => game.GM.GetPieceType<SugarCookiePiece>().CanSpawn(new(column, 8));
        // All nine columns ask within one turn, and only two are told yes, as many as spawnCount
        // allows.
        Assert.Equal(2, game.World.Run(() => Enumerable.Range(0, 9).Count(CanCome)));
    }

    [Fact]
    public void A_cushion_gives_one_gem_for_each_move()
    {
        var level = TestGame.Calm().Put(6, 3, panel: 34);
        level.sinkers = [0, 5];
        using var game = TestGame.Start(level);
        game.Settle();
        // The numbers expected after each round. The second round hits again without a move and
        // gets nothing, and the third makes a move first and gets the second gem.
        foreach (var gems in new[] { 1, 1, 2 })
        {
            if (gems == 2) game.Move();
            game.Settle();
            game.Hit(6, 3);
            game.Settle();
            Assert.Equal(gems, game.GM.TreasureCounts[(int)TREASURE_TYPE.MAGIC_GEM]);
        }
    }

    [Fact]
    public void A_tree_throws_pieces_after_four_blows()
    {
        var level = TestGame.Calm();
        level.blockSpreaderGeneratePiece = 26;
        LevelShapes.PutSquare(level, Index(5, 3), 30);
        using var game = TestGame.Start(level);
        for (var blow = 1; blow <= 4; blow++)
        {
            game.Settle();
            // Checked before each blow, so this covers the first three. What the fourth one throws
            // is counted after the loop.
            Assert.DoesNotContain(game.GM.Boards, b => b.PD is JollyfishPiece);
            game.Run(() => { game[5, 3].Hit(); game[8, 0].Hit(); });
        }
        game.Clear();
        // Piece 26, which the level names for the tree, is a JollyfishPiece.
        Assert.Equal(4, game.GM.Boards.Count(b => b.PD is JollyfishPiece));
    }

    [Fact]
    public void A_tree_rests_in_bonus_time()
    {
        var level = TestGame.Calm();
        LevelShapes.PutSquare(level, Index(5, 3), 30);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Run(() => game.GM.State = GORV_GAMESTATE.BONUS);
        for (var blow = 1; blow <= 4; blow++)
        {
            game.Hit(5, 3);
            game.Wait(1);
        }
        // Four blows would make the tree throw in normal play. Here none of them has lowered its
        // count.
        Assert.Equal(4, game[5, 3].Panel.GO!.Get<LavaCake>()!.Durability);
    }

    /// <summary>Two more cells of a tap with all its stones lit are struck at once: it still explodes once, and the board goes on.</summary>
    [Fact]
    public void A_lit_tap_explodes_once()
    {
        var level = TestGame.Calm();
        LevelShapes.PutSquare(level, Index(4, 4), 22);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Run(() =>
        {
            // All eight stones are lit by hand, so the first hit already makes the tap explode.
            for (var stone = 0; stone < 8; stone++) game[4, 4].Panel.GO!.Get<BurstCakePlate>()!.LightNext();
            game[4, 4].Hit();
            game[5, 5].Hit();
        });
        game.Wait(.1);
        // Strikes a third cell .1 seconds later, while the explosion may still be under way.
        game.Hit(5, 4);
        game.Settle();
        Assert.DoesNotContain(game.GM.Boards, b => b.PND is BurstCakePanel);
    }
}
