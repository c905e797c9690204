/*
 * Lets players in separate games act on the same services and checks that their games agree, also
 * when answers get lost or connections break. Join gives a World for one player, and within its
 * Run the name teams means that player's controller. Do carries out a call in a world and gives
 * its result, while Until waits for news that comes without a call, in places with a limit in
 * seconds. Faults.Next spoils an answer on a given path, so it has to be set before the call it is
 * meant for. Ids are plain strings and may be carried from one world to another.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Services;
using static Glintmoor.Game.Teams.Service.DBErrorCode;

namespace Glintmoor.Game.Tests.Teams;

public sealed class TeamTests : TeamGame
{
    [Fact]
    public void Whatever_a_player_does_stands_with_the_others_without_a_click()
    {
        var hooks = new Hooks();
        var (ada, bo) = (Join("Ada", hooks: hooks), Join("Bo"));
        Assert.Equal(None, Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 50, true)).error);
        // Hooks counts what the game has charged: a new team is paid for once, and whoever founds
        // it leads it.
        Assert.Equal((1, "Night Owls", MemberRank.Leader), ada.Run(() => (hooks.Paid, teams.TeamData.Name, teams.MyData.Rank)));
        Assert.Equal(AlreadyHasJoinedTeam, Do(ada, static () => teams.CreateMyTeamAsync("Day Owls", "", 3, 0, false)).error);

        var owls = Find(bo, "Night Owls");
        // The team was made closed, so joining ends in a request. Bo has no team yet, only a
        // pending id.
        Assert.Equal(PendingJoinRequest, Do(bo, () => teams.JoinTeamAsync(owls, "BySearch")).error);
        Assert.True(bo.Run(() => teams.IsPendingTeamId(owls) && !teams.HasTeam));
        Until(ada, static () => Request() != null, 1);
        Assert.Equal(None, Do(ada, static () => teams.DeclineJoinRequestAsync(Request()!)).error);
        // Nobody calls anything in Bo's game. The refusal has to get there by itself and end the
        // waiting.
        Until(bo, () => !teams.IsPendingTeamId(owls), 1.5);
        Until(ada, static () => Request() == null, 1);

        // A refusal isn't for ever, and Bo may ask again. Being kicked is, as the end of this test
        // shows.
        Assert.Equal(PendingJoinRequest, Do(bo, () => teams.JoinTeamAsync(owls, "BySearch")).error);
        Until(ada, static () => Request() != null, 1);
        Assert.Equal(None, Do(ada, static () => teams.AcceptJoinRequestAsync(Request()!)).error);
        Until(bo, static () => teams.HasTeam && teams.Chats.Count > 0, 1.5);
        Until(ada, static () => teams.TeamData.CurrentMemberCount == 2, 1.5);

        Assert.Equal(None, Do(bo, static () => teams.SendNormalChatMessageAsync("<b>Hello</b>")).error);
        // The count must be exactly one in both games. The writer's own copy and the one from the
        // service may not stand side by side, and the tags must arrive as they were written.
        foreach (var world in new[] { ada, bo })
            Until(world, static () => teams.Chats.Count(static c => c.Message == "<b>Hello</b>") == 1, .6);

        var id = bo.Run(static () => teams.MyData.UId)!;
        Assert.Equal(None, Do(ada, () => teams.PromoteMemberAsync(id)).error);
        Until(bo, static () => teams.MyData.Rank == MemberRank.CoLeader, 1.5);
        Assert.Equal(None, Do(ada, () => teams.KickMemberAsync(id, "Bo")).error);
        // With the team its chat goes too, so nothing of it is left to be read.
        Until(bo, static () => !teams.HasTeam && teams.Chats.Count == 0, 1.5);
        Assert.Equal(KickedMemberID, Do(bo, () => teams.JoinTeamAsync(owls, "BySearch")).error);
        // Bo found this team by the same name at the beginning. For a kicked player the search
        // leaves it out.
        Assert.Empty(Do(bo, static () => teams.SearchTeamAsync("Night Owls", null, 10)).data.Teams);
    }

    // Bo's request to join. Invented players ask as well.
    static ChatMessage? Request() => teams.Chats.Find(static c => c.Type == ChatType.JoinRequest && c.Sender.StartsWith("Bo"));

    /// <summary>The service may have done what it was asked, even if its answer got lost.</summary>
    [Theory]
    [InlineData(Fault.Late)]
    [InlineData(Fault.Lost)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Failed)]
    public void No_answer_costs_a_team_a_name_or_a_coin(Fault fault)
    {
        // With Late, Lost and Damaged the service has done its work and only the answer suffers.
        // With Refused and Failed nothing has been done, and the player has to try again.
        var isDone = fault is not (Fault.Refused or Fault.Failed);
        var hooks = new Hooks();
        var (ada, bo) = (Join("Ada", hooks: hooks), Join("Bo"));
        void Spoil(string path) => services.Faults.Next(fault, "/vantle" + path);

        Spoil("/teams/create");
        Assert.Equal(isDone ? None : UnknownError, Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 0, false)).error);
        // With Lost the first attempt counts and costs 1. With Failed it costs nothing, and the
        // second attempt brings the sum to 1. Either way it ends at one payment.
        Assert.Equal(isDone ? 1 : 0, hooks.Paid);
        if (!isDone) Assert.Equal(None, Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 0, false)).error);
        Assert.Equal(1, hooks.Paid);

        // The player loses nothing if the services don't answer a question.
        foreach (var path in new[] { "/teams/members/read", "/teams/read" })
        {
            Spoil(path);
            // The result doesn't matter here. What counts is that the name and rank known before
            // are still there.
            Do(ada, static () => teams.UpdateMyInfoAsync());
            Assert.Equal(("Night Owls", MemberRank.Leader), ada.Run(static () => (teams.TeamData.Name, teams.MyData.Rank)));
        }

        var owls = Find(bo, "Night Owls");
        Spoil("/teams/members/create");
        Assert.Equal(isDone ? None : UnknownError, Do(bo, () => teams.JoinTeamAsync(owls, "")).error);
        if (!isDone) Assert.Equal(None, Do(bo, () => teams.JoinTeamAsync(owls, "")).error);
        Until(ada, static () => teams.TeamData.CurrentMemberCount == 2);

        Spoil("/teams/members/updateScore");
        Do(bo, static () => teams.ChangeNameAsync("Bodil"));
        Do(bo, static () => teams.UpdateMyInfoAsync());
        Wait(1);
        Assert.Equal("Bodil", bo.Run(static () => teams.MyData.Name));
        // Ada reads the members from the service, so the new name must have got there and not only
        // into Bo's own game.
        Do(ada, static () => teams.UpdateMyInfoAsync());
        Assert.Contains(ada.Run(static () => teams.TeamData.Members!.Values.ToArray()), static m => m.UserName == "Bodil");

        var id = bo.Run(static () => teams.MyData.UId)!;
        Spoil("/teams/members/updateRank");
        Assert.Equal(isDone ? None : UnknownError, Do(ada, () => teams.PromoteMemberAsync(id)).error);
        Spoil("/teams/update");
        Assert.Equal(isDone ? None : UnknownError, Do(ada, static () => teams.EditTeamAsync(5, "Late", true, 50)).error);
        Spoil("/teams/members/delete");
        Assert.Equal(isDone ? None : UnknownError, Do(bo, static () => teams.LeaveTeamAsync()).error);
        // If leaving has failed, Bo must still be in the team, and not be shown as gone while the
        // service keeps them.
        Assert.Equal(!isDone, bo.Run(static () => teams.HasTeam));

        // Bo learns whether the team has taken them in, even if the answer to the leader gets lost.
        if (!isDone)
        {
            // Brings both groups of faults to the same state before the next part: the team is
            // closed and Bo is outside it.
            Do(ada, static () => teams.EditTeamAsync(5, "Late", true, 50));
            Do(bo, static () => teams.LeaveTeamAsync());
        }
        // The refusal has to come first. Once accepted, Bo would be a member and couldn't ask
        // again.
        foreach (var isWelcome in new[] { false, true })
        {
            Assert.Equal(PendingJoinRequest, Do(bo, () => teams.JoinTeamAsync(owls, "")).error);
            Until(ada, static () => Request() != null);
            // Accepting changes the rank of the one who asks, so it takes another path than
            // refusing.
            Spoil(isWelcome ? "/teams/members/updateRank" : "/teams/members/refuseJoin");
            Task<DBResult> Answer() => isWelcome ? teams.AcceptJoinRequestAsync(Request()!) : teams.DeclineJoinRequestAsync(Request()!);
            // The game itself repeats a refusal that has failed.
            var isHeard = isDone || !isWelcome;
            // With Failed, a refusal still gives None at the first try, but an acceptance gives
            // UnknownError and is sent a second time.
            Assert.Equal(isHeard ? None : UnknownError, Do(ada, Answer).error);
            if (!isHeard) Assert.Equal(None, Do(ada, Answer).error);
            Until(bo, () => teams.HasTeam == isWelcome && !teams.IsPendingTeamId(owls));
            Until(ada, static () => Request() == null);
        }
    }

    /// <summary>The service has done what it was asked, and the game finds that out by itself.</summary>
    [Fact]
    public void Whoever_missed_an_answer_looks_again()
    {
        var hooks = new Hooks();
        var (ada, bo) = (Join("Ada", hooks: hooks), Join("Bo"));
        void Miss() => services.Faults.Next(Fault.Lost, "/vantle/teams/members/read");
        // The lost answer is the one about the members that follows the creation, not the creation
        // itself. Nobody asks again by hand, so Until passes only if the game does so.
        Miss();
        Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 0, true));
        Until(ada, static () => teams.HasTeam);
        Assert.Equal(1, hooks.Paid);
        var owls = Find(bo, "Night Owls");
        // Bo's game misses its answer this time, and still the request must reach Ada.
        Miss();
        Do(bo, () => teams.JoinTeamAsync(owls, ""));
        Until(ada, static () => Request() != null);
    }

    [Fact]
    public void Who_is_let_in_reads_what_was_said_before()
    {
        var bo = Join("Bo");
        var gate = Find(bo, "The Heather Gate");
        Do(bo, () => teams.JoinTeamAsync(gate, ""));
        // More than 50 messages can't come from Bo alone, so the talk from before has been
        // fetched. The long limit leaves the team time to answer.
        Until(bo, static () => teams.Chats.Count > 50, 60);
        // The chat must hold exactly two entries of Bo's, each once and in this order, though old
        // and new messages come together here.
        Assert.Equal(
            [ChatSubType.AcceptJoin, ChatSubType.Join],
            bo.Run(static () => teams.Chats.Where(static c => c.SenderId == teams.MyData.UId).Select(static c => c.SubType).ToArray()));
    }

    /// <summary>Every message arrives once, however the connection breaks.</summary>
    [Fact]
    public void A_line_that_breaks_loses_and_doubles_nothing()
    {
        var (ada, bo) = (Join("Ada"), Join("Bo"));
        Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 0, false));
        var owls = Find(bo, "Night Owls");
        Do(bo, () => teams.JoinTeamAsync(owls, ""));
        var said = 0;
        foreach (var fault in new[] { Fault.Lost, Fault.Refused, Fault.Damaged, Fault.Failed })
            for (var i = 0; i < 3; i++)
            {
                services.Faults.Next(fault, "/vantle/socket");
                // The number is fixed before the tries, so each try sends the same text, and a
                // message that got through twice would show up as a double.
                var text = $"{said++}";
                // If sending has failed, the player sends the message again, unless it has arrived after all.
                for (var tries = 0; tries < 5 && Do(bo, () => teams.SendNormalChatMessageAsync(text)).error != None; tries++)
                {
                    // The game must be connected again and have a second to fetch what it missed.
                    // Looking earlier could miss a message that has arrived, and sending it again
                    // would double it.
                    Until(bo, static () => teams.IsSocketConnected);
                    Wait(1);
                    if (bo.Run(() => teams.Chats.Exists(c => c.Message == text))) break;
                }
            }
        // A fault that hasn't struck yet would otherwise spoil the next part, where each message
        // is sent only once.
        services.Faults.Clear();
        Wait(20);
        // While one game is minimised, the other goes on writing. Then the services restart.
        Assert.Equal(None, Do(bo, () => teams.SendNormalChatMessageAsync($"{said++}")).error);
        for (var i = 0; i < 3; i++)
        {
            // This call is only started and its result dropped. The comparison at the end shows
            // whether the message arrived.
            _ = bo.Run(() => teams.SendNormalChatMessageAsync($"{said++}"));
            Wait(10, ada);
        }
        // The services are started anew under the running games, which then have 8 seconds to
        // connect again.
        StartServices();
        Wait(8);
        Assert.Equal(None, Do(bo, () => teams.SendNormalChatMessageAsync($"{said++}")).error);
        Wait(8);
        // There are 12 messages under faults, then 1, 3 and 1 more, so both games must hold 0 to
        // 16, in order and each once.
        foreach (var world in new[] { ada, bo })
            Assert.Equal(Enumerable.Range(0, said).Select(static n => $"{n}"), Numbers(world));
    }

    [Fact]
    public void A_game_that_begins_anew_has_missed_nothing()
    {
        var (ada, bo) = (Join("Ada"), Join("Bo"));
        Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 0, false));
        var owls = Find(bo, "Night Owls");
        Do(bo, () => teams.JoinTeamAsync(owls, ""));
        var (said, id) = (0, bo.Run(static () => teams.MyData.UId));
        // The number goes up inside the call, which runs once, and a failed sending ends the test
        // at once. So there are no gaps that the comparison would have to allow for.
        void Say(World world) => Assert.Equal(None, Do(world, () => teams.SendNormalChatMessageAsync($"{said++}")).error);
        for (var i = 0; i < 3; i++)
        {
            Say(bo);
            // One player leaves in the middle of the talk, which goes on. In one round the services restart meanwhile.
            Say(ada);
            // Ada speaks once just before Bo's game ends and twice while it is away. Bo has to
            // find all three on coming back.
            End(bo);
            Say(ada);
            if (i == 1) StartServices();
            Wait(8);
            Say(ada);
            bo = Join("Bo");
            // The old talk must be there before Bo writes again, otherwise the order of the
            // numbers wouldn't be tested.
            Until(bo, static () => teams.HasTeam && teams.Chats.Count > 0, 5);
            Say(bo);
        }
        Wait(2);
        // Joining under the same name gives back the same player, with id and team, and not a new
        // one.
        Assert.Equal((id, "Night Owls", "Bo"), bo.Run(static () => (teams.MyData.UId, teams.TeamData.Name, teams.MyData.Name)));
        // Three rounds of five messages make the numbers 0 to 14.
        foreach (var world in new[] { ada, bo }) Assert.Equal(Enumerable.Range(0, said).Select(static n => $"{n}"), Numbers(world));
    }

    /// <summary>
    /// Keeps only normal messages that are numbers, in the order of the chat. Notices of the
    /// service and the words of invented players drop out.
    /// </summary>
    static string[] Numbers(World world) => world.Run(static () =>
    {
        var numbers = teams.Chats.Where(static c => c.Type == ChatType.Normal && int.TryParse(c.Message, out _));
        return numbers.Select(static c => c.Message!).ToArray();
    });

    [Fact]
    public void Members_give_each_other_lives()
    {
        var (hers, his) = (new Hooks(lives: true), new Hooks(lives: true));
        var (ada, bo) = (Join("Ada", hooks: hers), Join("Bo", hooks: his));
        Do(ada, static () => teams.CreateMyTeamAsync("Night Owls", "", 3, 0, false));
        var owls = Find(bo, "Night Owls");
        Do(bo, () => teams.JoinTeamAsync(owls, ""));
        Wait(1);
        Assert.Equal(None, Do(ada, static () => teams.RequestHeartAsync()).error);
        Until(bo, static () => Asked() != null, 1);
        Assert.Equal(None, Do(bo, static () => teams.SendHeartAsync(Asked()!)).error);
        // The life arrives in the game of the one who asked, without a further call there.
        Until(ada, () => hers.Lives == 1, 2);
        // Bo's own copy of the request must name one giver as well.
        Until(bo, static () => Asked() is { HeartSenderIdList.Count: 1 }, 1);
        // Help is counted for the one who gives it, and not for the one who gets it.
        Assert.Equal((1, 0), (his.HelpCount, hers.HelpCount));
    }

    /// <summary>
    /// Looks in the chat of the world it is called in, so each player gets their own copy of the
    /// request.
    /// </summary>
    static ChatMessage? Asked() => teams.Chats.Find(static c => c.Type == ChatType.HeartRequest);

    [Fact]
    public void Before_anything_has_begun_there_is_no_team()
    {
        using var world = new World();
        world.Run(static () =>
        {
            Assert.False(teams.IsOpen || teams.Initialized || teams.HasTeam || teams.IsMyUserExist);
            // Without a player MyData is an empty user and not null. The comparison goes by
            // content, since these are two objects.
            Assert.Equal(new User(), teams.MyData);
            // The index counts from zero, the pictures from one with two digits: 0 gives 01 and 94
            // gives 95.
            Assert.Equal(("img_teamBadge_01", "img_teamBadge_95"), (teams.GetTeamBadgeSpriteKey(0), teams.GetTeamBadgeSpriteKey(94)));
            // Result can be read at once because the call ends without waiting if there is no
            // connection. No tick is needed for it.
            Assert.Equal(NoInternetConnection, teams.JoinTeamAsync("x", "").Result.error);
        });
    }
}
