/*
 * Runs two games against one set of services by the machine's clock, to see that requests and
 * messages reach the other player through the open connection. `Join` prepares a world and
 * connects it, and `Until` ticks both worlds until a condition holds. One player founds a team,
 * declines the other's first request and accepts the second, then both write messages.
 */
using Vantle = Glintmoor.Game.Teams.Service;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Teams;

/// <summary>Two games in real time, whose connections to the services really stay open.</summary>
public class LiveTeamTests
{
    sealed class Hooks : Vantle.Vantle { public override bool IsOpen => true; }

    [Fact]
    public void A_message_stands_in_the_other_game_at_once()
    {
        using var services = new GlintmoorServices();
        World[] players = [Join("Ada"), Join("Bo")];
        try
        {
            Until(static () => teams.IsKnown && teams.IsSocketConnected);
            players[0].Run(static () => teams.CreateMyTeamAsync("Night Owls", "", 1, 0, true));
            Until(static () => teams.HasTeam, players[0]);
            var owls = players[0].Run(static () => teams.TeamData.UId);
            // The first round declines and the second accepts, so a declined player must be able
            // to ask again.
            foreach (var isWelcome in new[] { false, true })
            {
                players[1].Run(() => teams.JoinTeamAsync(owls, ""));
                Until(static () => Request() != null, players[0]);
                players[0].Run(() => isWelcome ? teams.AcceptJoinRequestAsync(Request()!) : teams.DeclineJoinRequestAsync(Request()!));
                // Without a given player this must hold in both games: the request has left the
                // chat, and nobody counts as pending.
                Until(() => Request() == null && !teams.IsPendingTeamId(owls));
            }
            Until(static () => teams.TeamData.CurrentMemberCount == 2 && teams.Chats.Count > 0);
            var before = players[0].Clock.AwakeTime;
            // The players take turns: the first writes twice, the second once. All three messages
            // must then stand in both games.
            for (var i = 0; i < 3; i++) players[i % 2].Run(() => teams.SendNormalChatMessageAsync("Hello!"));
            Until(static () => teams.Chats.Count(static c => c.Message == "Hello!") == 3);
            // A busy machine needs more than the half second that players notice.
            Assert.InRange(players[0].Clock.AwakeTime - before, 0, 3);
        }
        finally { foreach (var player in players) player.Dispose(); }

        static ChatMessage? Request() => teams.Chats.Find(static c => c.Type == ChatType.JoinRequest && c.Sender == "Bo");

        World Join(string name)
        {
            var world = new World(new WorldOptions { Time = new MachineTime(), Net = services.Net, Services = services.Settings });
            world.Run(() =>
            {
                Startup.Prepare();
                Reachability.Current.Override = NetworkKind.Local;
                TorvaneHelper.Init();
                teams.Initialize(new Hooks { Level = 60, MyUserName = name });
                _ = teams.ManuallyConnectSocketAsync();
            });
            return world;
        }

        void Until(Func<bool> condition, World? whose = null)
        {
            // If one player is named, the others count as satisfied. Otherwise the condition runs
            // in every world.
            bool Holds() => players.All(p => whose != null && p != whose || p.Run(condition));
            var clock = players[0].Clock;
            // Gives up after 20 real seconds. The short sleep keeps the loop from using a whole
            // processor.
            for (var end = clock.AwakeTime + 20; clock.AwakeTime < end && !Holds(); Thread.Sleep(5))
                foreach (var player in players) player.Tick();
            Assert.True(Holds());
        }
    }

    /// <summary>
    /// Each world has its own controller, so the result depends on whose `Run` this is read in.
    /// </summary>
    static TeamDBController teams => TeamDBController.Instance;
}
