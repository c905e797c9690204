using Glintmoor.Stress;

namespace Glintmoor.Game.Tests;

/// The small brother of `./stress`, which does the same thousands of times.
public class StressTests
{
    [Fact]
    public void A_killed_game_leaves_all_of_a_moment_or_none_of_it() => Assert.Equal("", string.Join('\n', Kills.Run(2, 2).Problems));

    [Fact]
    public void A_damaged_save_is_rescued_or_told() => Assert.Equal("", string.Join('\n', Damage.Run(300).Problems));
}
