using Glintmoor.Game.Data;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

/// <summary>A player of the league comes back while the services fail.</summary>
public sealed class GreetingTests
{
    [Fact]
    public void Bad_services_hold_up_no_greeting()
    {
        using var known = new WholeGame().Open();
        known.UntilAt("PlayPage");
        known.Clear(DataManager.MaxLevel);
        PageManager.Change(nameof(LevelPage));
        known.Rest();
        known.Close();
        var alone = Come(known, null);
        foreach (var fault in new[] { Fault.Late, Fault.Lost, Fault.Damaged, Fault.Refused, Fault.Failed })
        {
            var ill = Come(known, fault);
            Assert.Equal((fault, alone.Who), (fault, ill.Who));
            // The extra ticks are for the boat race, the only service that the greetings wait for.
            Assert.InRange(ill.All, 1, alone.All + 20);
        }
    }

    // Returns how many ticks after reaching the lobby the last greeting was closed, and which popups have greeted the player.
    static (int All, string Who) Come(WholeGame known, Fault? fault)
    {
        using var game = known.Copy();
        game.IsOnline = fault != null;
        if (fault is { } kind) game.Services.Faults.Next(kind, "/", 1_000_000);
        game.Open();
        var (ticks, lobby, quiet, who) = (0, 0, 0, new List<string>());
        for (; quiet < 300 && ticks < 20_000; ticks++)
        {
            game.Tick();
            if (lobby == 0 && IsAt(nameof(LevelPage))) lobby = ticks;
            var speaker = PopupManager.CurrentPopup?.GetName();
            quiet = lobby > 0 && speaker == null ? quiet + 1 : 0;
            if (speaker == null) continue;
            who.Add(speaker);
            game.SendAway();
        }
        Assert.False(ScreenLock.IsLock || ScreenMultiLock.IsLock);
        return (ticks - quiet - lobby, string.Join(' ', who.Distinct()));
    }
}
