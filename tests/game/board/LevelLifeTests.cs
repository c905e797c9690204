/*
 * Plays levels on a TestGame to check how a board starts, ends, is reset and goes on. A test takes
 * a calm level, changes its data, starts it and mostly waits with Settle until the board rests
 * before it acts or compares. Some tests call GM.Reset in the middle of an effect instead, to see
 * that nothing of it stays. Colours are numbered by their place in "rygbpo", and cells are named
 * by column and row from the lower left corner.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

namespace Glintmoor.Game.Tests.Boards;

/// <summary>How a level begins, ends and begins anew, also with incomplete or wrong data.</summary>
public class LevelLifeTests
{
    /// <summary>
    /// Level arrays run from the top row down: (0, 8) is 0, (4, 4) is 40 and (8, 0) is 80.
    /// </summary>
    static int Index(int x, int y) => (8 - y) * 9 + x;

    /// <summary>`business` is something long that still goes on when the player starts the level again.</summary>
    [Theory]
    [InlineData("rainbows"), InlineData("bombs"), InlineData("converting rainbow"), InlineData("tap")]
    [InlineData("tree"), InlineData("case"), InlineData("swap")]
    public void Nothing_of_the_play_before_reaches_a_new_one(string business)
    {
        var level = TestGame.Calm();
        // "swap" has no case, so its hit and its drag happen on the plain calm board.
        switch (business)
        {
            case "rainbows": level.Put(4, 4, 4).Put(5, 4, 4); break;
            case "bombs": level.Put(4, 4, 3, 'p').Put(5, 4, 3, 'o'); break;
            case "converting rainbow": level.Put(4, 4, 4).Put(5, 4, 3, 'g'); break;
            case "tap": LevelShapes.PutSquare(level, Index(6, 4), 22); break;
            case "tree": LevelShapes.PutSquare(level, Index(6, 4), 30); break;
            case "case": level.Put(6, 4, 0, 'r', 35); break;
        }
        using var game = TestGame.Start(level);
        game.Settle();
        game.Run(() =>
        {
            // Eight lit stones, a tree with one blow left or a full case: the hit below then sets
            // off the long effect at once.
            if (game[6, 4].Panel.GO?.Get<BurstCakePlate>() is { } tap)
                for (var stone = 0; stone < 8; stone++) tap.LightNext();
            if (game[6, 4].Panel.GO?.Get<LavaCake>() is { } tree) tree.Durability = 1;
            if (game[6, 4].Panel.GO?.Get<JamJar>() is { } jewels) jewels.Durability = 0;
            game[6, 4].Hit();
        });
        // Only the first three kinds of business put a special piece at (4, 4). Those are dragged
        // onto each other once the board is at rest. In the others the drag comes .3 seconds into
        // the effect of the hit.
        if (level.pieces![Index(4, 4)] == 0) game.Wait(.3);
        else game.Settle();
        game.Drag((4, 4), (5, 4));
        game.Wait(.4);
        var calm = TestGame.Calm();
        game.Run(() =>
        {
            game.GM.Reset(new Level(calm));
            game.GM.StartGame();
        });
        // Late actions of the old play get 4 seconds to reach the new board, where the comparison
        // would show them.
        game.Wait(4);
        game.Settle();
        using var fresh = TestGame.Start(calm);
        fresh.Settle();
        Assert.Equal(fresh.Picture(), game.Picture());
        Assert.All(game.GM.Boards, b => Assert.Equal((0, 0), (b.UnstableCount, b.PD is NormalPiece ? 0 : 1)));
        Assert.Equal(0, game.GM.Score);
    }

    /// <summary>New jewels fall only into the five columns on the left. The others get theirs from the side.</summary>
    [Fact]
    public void No_cell_stays_empty_beside_the_columns_that_are_fed()
    {
        // Holes fill the upper right corner in steps, so the highest open cells of columns 5 to 8
        // are (5, 6), (6, 5), (7, 4) and (8, 3).
        var level = TestGame.Calm();
        for (var x = 5; x < 9; x++)
            for (var y = 12 - x; y < 9; y++) level.panels![Index(x, y)] = 1;
        level.defaultSpawnColumn = [0, 1, 2, 3, 4];
        using var game = TestGame.Start(level);
        game.Settle();
        foreach (var (x, y) in new[] { (5, 6), (6, 5), (8, 3), (8, 0) }) game.Hit(x, y);
        game.Settle();
        Assert.DoesNotContain(game.GM.Boards, static b => b.IsFillable);
    }

    [Fact]
    public void A_level_may_leave_out_what_is_zero()
    {
        var level = TestGame.Calm();
        level.numToGet = null;
        level.sinkers = null;
        level.blockers = null;
        level.normalProbability = null;
        level.blockerInfos = null;
        (level.isClearNormalBlockGame, level.isClearUnderLayerGame) = (false, true);
        using var game = TestGame.Start(level.Put(8, 0, stones: 1).Put(6, 3, 26));
        game.Settle();
        game.Hit(6, 3);
        game.Settle();
        game.Move();
        game.Settle();
        // One of 30 moves is used: the direct hit costs none.
        Assert.Equal(29, game.GM.RemainMoves);
    }

    [Fact]
    public void A_bag_of_one_colour_has_no_other()
    {
        var level = TestGame.Calm();
        level.normalProbability = [0, 0, 20, 0, 0, 0];
        using var game = TestGame.Start(level);
        // The bag holds nothing but colour 2, so a draw that gets 2 as its argument must still end
        // and give 2.
        Assert.Equal(2, game.World.Run(() => game.GM.GetRandomColorIndex(2)));
    }

    /// <summary>The bag holds a colour as often as its weight says. After 13 losses in a row, the goal's colours weigh more.</summary>
    [Theory]
    [InlineData(12, -1, new[] { 30, 30, 10, 10, 10, 10 }, new[] { 30, 30, 10, 10, 10, 10 })]
    [InlineData(13, -1, new[] { 30, 30, 10, 10, 10, 10 }, new[] { 35, 35, 8, 8, 8, 8 })]
    [InlineData(13, 4, new[] { 10, 40, 30, 10, 10, 0 }, new[] { 7, 45, 27, 7, 15, 0 })]
    public void After_many_losses_the_goals_colours_come_more_often(int losses, int wanted, int[] weights, int[] expected)
    {
        // The expected weights fit this rule: two colours gain 5 each, and the others that have a
        // weight share the loss of 10. In the second row 10 - 10 / 4 = 7.5 becomes 8. In the
        // third, 10 - 10 / 3 = 6.7 becomes 7 and 30 becomes 27, while the weight of 0 stays 0.
        var level = TestGame.Calm();
        (level.isClearNormalBlockGame, level.numToGet) = (wanted >= 0, new int[6]);
        if (wanted >= 0) level.numToGet[wanted] = 5;
        using var game = TestGame.Start(level);
        game.Run(() =>
        {
            (game.GM.CurrentLevel!.StraightFailCount, level.normalProbability) = (losses, weights);
            // Builds the bag from the losses and the weights, so both have to be set before.
            game.GM.GetColorIndices();
            var bag = new int[6];
            // Draws the whole bag exactly once, which makes the counts certain and not a matter of
            // chance. Through rounding it holds 100, 102 or 101 jewels in the three rows.
            for (var i = 0; i < expected.Sum(); i++) bag[game.GM.GetRandomColorIndex(-1)]++;
            Assert.Equal(expected, bag);
        });
    }

    /// <summary>Items for the start take the cells that the level leaves to chance first, and then any other jewel's.</summary>
    [Fact]
    public void What_a_play_begins_with_lies_on_the_board_once()
    {
        var level = TestGame.Calm();
        level.colors![Index(4, 0)] = level.colors[Index(7, 3)] = 0;
        using var game = TestGame.Start(level, prepare: static board => Array.Fill(board.startItems, true));
        // The two free cells may get these pieces in either order. Bomb and five then have to
        // replace jewels whose colour the level sets.
        Assert.Equal([true, true], new[] { game[4, 0], game[7, 3] }.Select(static b => b.PD is LinePiece or XPiece));
        Assert.Equal(
            ["BombPiece", "SpecialFive"],
            game.GM.Boards.Where(static b => b.PD is SpecialPiece and not (LinePiece or XPiece)).Select(static b => b.PD!.ClassName).Order());
        // The items are used up, or the next play would get them again.
        Assert.DoesNotContain(true, game.GM.startItems);
        game.Settle();
    }

    /// <summary>A level that is left in the middle of a turn leaves nothing on the next board.</summary>
    [Theory]
    [InlineData("belt"), InlineData("tree"), InlineData("case"), InlineData("deal")]
    public void The_next_board_is_clean(string mechanism)
    {
        // A full purple case needs a purple jewel elsewhere on the board to take.
        var level = TestGame.Calm().Put(0, 0, color: 'p');
        var codes = Enumerable.Repeat(".", 81).ToArray();
        (codes[Index(5, 3)], codes[Index(6, 3)]) = (">", ">");
        if (mechanism == "belt") LevelShapes.LayBelts(level, codes);
        if (mechanism == "tree") LevelShapes.PutSquare(level, Index(5, 3), PanelIds.Tree);
        if (mechanism == "case") level.Put(6, 3, 0, 'p', 35);
        // Cuts each mechanism off at eight different points, after 10, 20 and so on up to 80
        // ticks.
        for (var ticks = 10; ticks < 90; ticks += 10)
        {
            using var game = TestGame.Start(level);
            game.Settle();
            game.Run(() =>
            {
                if (mechanism == "tree")
                    (game[5, 3].Panel.GO!.Get<LavaCake>()!.Durability, game[5, 3].Panel.GO!.Get<LavaCake>()!.CanDestroy) = (1, true);
                if (mechanism == "case") game[6, 3].Panel.GO!.Get<JamJar>()!.Durability = 0;
                if (mechanism == "deal") Whirl.Show(game.GM.Boards, 2);
                else game.GM.OnPlayerMove();
                game[5, 3].Hit();
                game.GM.ActiveDropPump();
                game.World.Tick(ticks);
                game.GM.Reset(new Level(TestGame.Calm()));
                // Only a single tick, so that leftovers can't pass the checks by fading away in
                // time.
                game.World.Tick();
                Assert.Equal(81, game.GM.CellLayer.GetAllInChildren<Block>().Count);
                Assert.DoesNotContain(game.GM.Object.Children, static c => c is { IsActive: true, Name: "DummyPiece" or "Fragments" });
                Assert.All(game.GM.Boards, static b => Assert.Equal(b.Position, b.Piece!.Position));
            });
        }
    }

    /// <summary>The records of these belts and scrolls lead in a circle, or to a cell that belongs to none.</summary>
    [Fact]
    public void Belts_and_scrolls_that_lead_nowhere_stop_there()
    {
        var level = TestGame.Calm();
        string Belt(string type, string from, string to) => $$"""{"Type":"{{type}}","In":"{{from}}","Out":"{{to}}"}""";
        // This belt runs from column 4 over 5 to 6, whose way out leads back to 5. The record at
        // (8, 0) has no beginning and points off the board.
        level.conveyorInfos![Index(4, 3)] = Belt("BEGIN", "LEFT", "RIGHT");
        level.conveyorInfos[Index(5, 3)] = Belt("MIDDLE", "LEFT", "RIGHT");
        level.conveyorInfos[Index(6, 3)] = Belt("MIDDLE", "RIGHT", "LEFT");
        level.conveyorInfos[Index(8, 0)] = Belt("MIDDLE", "LEFT", "RIGHT");
        // Two middle parts that point at each other: whoever follows them finds neither a
        // beginning nor an end.
        LevelShapes.PutScroll(level, Index(4, 1), "MIDDLE", ConveyorControl.DIRECTION.RIGHT);
        LevelShapes.PutScroll(level, Index(5, 1), "MIDDLE", ConveyorControl.DIRECTION.LEFT);
        using var game = TestGame.Start(level);
        game.Settle();
        game.Run(() => MagicScrollPanel.Strike(game[4, 1]));
        game.Move();
        game.Settle();
        Assert.Equal(2, game.GM.GetBoards<MagicScrollPanel>().Count());
    }

    [Fact]
    public void More_moves_for_a_trial_leave_the_level_as_it_is()
    {
        using var game = TestGame.Start(TestGame.Calm());
        var level = game.World.Run(() => new Level(TestGame.Calm()));
        // The same Level object is reset three times. If the doubling were written into it, the
        // second trial would get 120 moves and the last play wouldn't get 30.
        int Allowed(bool isTrial) => game.World.Run(() =>
        {
            (game.GM.isSolverMode, game.GM.ApplyMoveMultiplier) = (isTrial, static moves => 2 * moves);
            game.GM.Reset(level);
            return game.GM.AllowedMoves;
        });
        Assert.Equal((60, 60, 30), (Allowed(true), Allowed(true), Allowed(false)));
    }

    [Fact]
    public void A_met_goal_ends_in_bonus_time_and_stars()
    {
        var level = TestGame.Calm();
        // Asks for three jewels of colour 5. The first move brings them, so 29 of 30 moves are
        // left for the bonus.
        level.numToGet = [0, 0, 0, 0, 0, 3];
        (bool IsWon, int Stars, int Score) end = default;
        using var game = TestGame.Start(level, prepare: _ => GorvRelay.OnGameOver += (isWon, stars, score) => end = (isWon, stars, score));
        game.Settle();
        game.Move();
        game.Settle(20_000);
        Assert.Equal(GORV_GAMESTATE.OVER, game.GM.State);
        Assert.Equal((true, 3), (end.IsWon, end.Stars));
        Assert.Equal(29, game.GM.modMoves);
        // Each move left made a line piece, for a thousand points each.
        Assert.True(end.Score > 29_000);
    }

    /// <summary>A tap that skips bonus time brings the result in the same tick, with not a point less.</summary>
    [Fact]
    public void Skipping_bonus_time_costs_nothing()
    {
        var level = TestGame.Calm();
        level.numToGet = [0, 0, 0, 0, 0, 3];
        (int Stars, int Score) Play(bool isImpatient)
        {
            (int, int) end = default;
            var begun = false;
            using var game = TestGame.Start(level, prepare: _ =>
            {
                GorvRelay.OnGameOver += (_, stars, score) => end = (stars, score);
                GorvRelay.OnStartBonus += () => begun = true;
            });
            game.Settle();
            game.Move();
            while (!begun) game.Wait(.1);
            // Goes one second into the bonus, so that the skip comes in the middle of it and not
            // before it.
            game.Wait(1);
            if (isImpatient)
            {
                game.Run(game.GM.StopBonusTime);
                game.World.Tick();
                Assert.Equal((GORV_GAMESTATE.OVER, true), (game.GM.State, game.World.IsWatched));
            }
            game.Settle(20_000);
            return end;
        }
        Assert.Equal(Play(false), Play(true));
    }

    [Fact]
    public void A_lost_level_goes_on_with_more_moves()
    {
        // The p at (2, 1) completes the "pp" of the bottom row when it's dragged down. That move
        // is saved for after the continue.
        var level = TestGame.Calm("..p......", "pp.......");
        level.allowedMoves = 1;
        using var game = TestGame.Start(level);
        game.Settle();
        game.Move();
        game.Settle();
        Assert.Equal((GORV_GAMESTATE.OVER, GAMEOVER_REASON.MOVE), (game.GM.State, game.GM.GameoverReason));
        game.Run(() =>
        {
            game.GM.AddExtraMoves(5);
            game.GM.ContinueGame();
        });
        game.Settle();
        game.Drag((2, 1), (2, 0));
        game.Settle();
        // None left, 5 added and one spent on the drag make 4.
        Assert.Equal((GORV_GAMESTATE.PLAY, 4), (game.GM.State, game.GM.RemainMoves));
    }

    [Fact]
    public void A_play_tells_reports_how_it_went()
    {
        // Panel 1 makes a hole in the upper left corner, which the board's text below shows as 9.
        var level = TestGame.Calm();
        (level.panels![0], level.givenTime) = (1, 60);
        using var game = TestGame.Start(level);
        game.Settle();
        var digits = game.Picture().Select(static row => string.Concat(row.Select(static jewel => jewel == '-' ? 9 : "rygbpo".IndexOf(jewel))));
        var left = 0f;
        game.Run(() =>
        {
            Assert.Equal(string.Join("\n", digits) + "\n", game.GM.ToString());
            (game.GM.ContinueCount, game.GM.HammerCount, game.GM.solverRetryCount) = (1, 2, 2);
            // The continue count stands first and the hammer count third. The solver's retries
            // aren't in it.
            Assert.Equal("1_0_2_0", game.GM.GetItemUseLogString());
            // Each call changes what the next one answers, here starting from a retry count of 2.
            Assert.Equal((true, false, true), (game.GM.CanRetryInSolverMode(), game.GM.CanRetryInSolverMode(), game.GM.CanRetryInSolverMode()));
            GorvRelay.OnChangeRemainTime += seconds => left = seconds;
            // One call is one second: the time played becomes 1, and the 60 seconds given become
            // 59.
            game.GM.Timer();
            Assert.Equal((1, 59), (game.GM.PlayTime, left));
            Assert.Equal("initial", GameManager.LastStageNameForGA);
            Profile.LastStageName = "1/grass land@7";
            // The part before the slash and the space are dropped, the @ becomes a colon, and the
            // number is filled up to three digits.
            Assert.Equal("grassland:007", GameManager.LastStageNameForGA);
        });
    }
}
