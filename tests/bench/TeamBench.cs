/*
 * Times the team chat once it holds hundreds of messages, alone and beside a running board. Both
 * benchmarks enter a world, prepare the game, give `TeamDBController` its `Hooks` and only then
 * build and fill the chat. After that they repeat the steps of a frame: update the chat, tick the
 * world, build the draw list. `Chat` tells the frame that brings a message from one at rest, while
 * `ChatDuringCascade` times board and chat together.
 */
using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using Glintmoor.Window;

namespace Glintmoor.Bench;

/// <summary>Measures a team's chat that already has many messages.</summary>
static class TeamBench
{
    const int Messages = 500, News = 60;

    sealed class Hooks : Vantle { public override bool IsOpen => true; }

    public static void Chat(Studio studio)
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        TeamDBController.Instance.Initialize(new Hooks());
        world.Tick(5);
        var chat = new TeamChatUI();
        world.Add(new Canvas { Children = [chat.Tree()] });
        List<ChatMessage> said = [.. Enumerable.Range(0, Messages).Select(Say)];
        chat.UpdateChat(said);
        var (list, art) = (new DrawList(), studio.ArtAt(1));
        double[] added = new double[News], resting = new double[News];
        long bytes = 0, idle = 0;
        // The ten rounds below zero do the same work but aren't recorded, which keeps first-time
        // costs such as JIT compilation out of the values. They add messages too, so round 0
        // measures the chat with 511.
        for (var i = -10; i < News; i++)
        {
            said.Add(Say(said.Count));
            var before = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            chat.UpdateChat(said);
            world.Tick();
            list.Build(world, art, 1);
            var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            var used = GC.GetAllocatedBytesForCurrentThread() - before;
            // A second's worth of ticks lets whatever the new message set off run down, so that
            // the next measured frame is one at rest.
            world.Tick(60);
            list.Build(world, art, 1);
            before = GC.GetAllocatedBytesForCurrentThread();
            start = Stopwatch.GetTimestamp();
            world.Tick();
            list.Build(world, art, 1);
            if (i < 0) continue;
            (added[i], resting[i]) = (time, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            (bytes, idle) = (bytes + used, idle + GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Array.Sort(added);
        Array.Sort(resting);
        // The times are medians, the bytes are averages over the 60 recorded rounds.
        Program.Print($"a new message below {Messages} others, with its frame", added[News / 2], bytes / News);
        Program.Print("    the frame after it, at rest", resting[News / 2], idle / News);
    }

    /// <summary>Measures a board's frames while teammates write four messages a second.</summary>
    public static void ChatDuringCascade(Studio studio)
    {
        // A second has 60 ticks, so a message in every 15th makes four a second.
        const int often = 15;
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        TeamDBController.Instance.Initialize(new Hooks());
        var board = BoardScene.Make();
        board.Reset(new Level(BoardText.Plain()));
        board.StartGame();
        var chat = new TeamChatUI();
        world.Add(new Canvas { Children = [chat.Tree()] });
        List<ChatMessage> said = [.. Enumerable.Range(0, Messages).Select(Say)];
        chat.UpdateChat(said);
        var (list, art, times) = (new DrawList(), studio.ArtAt(1), new List<double>());
        for (var i = 0; i < 3000 && board.State == GORV_GAMESTATE.PLAY; i++)
        {
            // A move is only asked for when the board can take one. It happens before the clock
            // starts, so the solver's own work isn't counted.
            if (board.CanMove && board.IsStable && board.IsAllBoardStable) board.solver.Solve();
            var start = Stopwatch.GetTimestamp();
            if (i % often == 0)
            {
                said.Add(Say(said.Count));
                chat.UpdateChat(said);
            }
            world.Tick();
            list.Build(world, art, 1);
            if (i > 600) times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        times.Sort();
        // If all 3000 frames run, 2399 are counted and the index is 2375: 23 slower frames lie
        // above the printed one.
        Program.Print("the slowest of a hundred frames of a cascade while others chat", times[times.Count * 99 / 100]);
    }

    /// <summary>
    /// The number decides everything, so runs are comparable. Number 7 comes from player 7 and
    /// repeats its sentence four times; the varying lengths give the chat entries of different
    /// sizes.
    /// </summary>
    static ChatMessage Say(int number) => new()
    {
        UId = $"{number}",
        SenderId = $"player {number % 20}",
        Sender = $"Player {number % 20}",
        Type = ChatType.Normal,
        SendTime = new DateTime(2026, 1, 5).AddMinutes(number),
        Message = $"Number {number}: " + string.Concat(Enumerable.Repeat("who is stuck here? ", number % 4 + 1)),
    };
}
