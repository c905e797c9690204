/*
 * Opens and closes one game ten times, after 0 to 900 ticks, once with late answers and once
 * without faults for each length, and expects an empty error log.
 */
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Teams;

public sealed class ClosingTests
{
    /// <summary>Flows that still wait for an answer are cancelled, which is no error.</summary>
    [Fact]
    public void A_game_that_closes_while_services_are_asked_logs_no_error()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 60 };
        foreach (var ticks in new[] { 0, 20, 60, 300, 900 })
            foreach (var isLate in new[] { true, false })
            {
                // 1000 late answers are more than enough to keep requests waiting at the close.
                if (isLate) game.Services.Faults.Next(Fault.Late, times: 1000);
                else game.Services.Faults.Clear();
                game.Open();
                game.Tick(ticks);
                game.Close();
            }
        Assert.Empty(game.Errors);
    }
}
