using Glintmoor.Stress;

namespace Glintmoor.Game.Tests;

/// <summary>Loads the whole machine, so it runs alone.</summary>
[CollectionDefinition(nameof(StressTests), DisableParallelization = true)]
public class Alone;

/// <summary>A short run of `./stress`, which does the same thousands of times.</summary>
[Collection(nameof(StressTests))]
public class StressTests
{
    [Fact]
    public void A_killed_game_leaves_all_of_a_moment_or_none_of_it() => Assert.Equal("", string.Join('\n', Kills.Run(2, 2).Problems));

    [Fact]
    public void A_game_killed_while_another_save_is_taken_over_has_one_of_the_two() =>
        Assert.Equal("", string.Join('\n', Choices.Run(2, 2).Problems));

    [Fact]
    public void A_level_whose_text_was_being_written_has_the_old_one_or_the_new_one() =>
        Assert.Equal("", string.Join('\n', Texts.Run(4).Problems));

    [Fact]
    public void A_damaged_save_is_rescued_or_told() => Assert.Equal("", string.Join('\n', Damage.Run(200).Problems));
}
