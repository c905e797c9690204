using Glintmoor.Levels;

namespace Glintmoor.Game.Tests.Levels;

/// Takes all cores, so nothing that watches a clock may run beside it.
[CollectionDefinition("All cores", DisableParallelization = true)]
public class AllCores;

[Collection("All cores")]
public class SoakTests
{
    /// A slice of "./levels soak", which takes ten thousand.
    [Fact]
    public void Random_boards_are_played_to_their_end() => Assert.Empty(Trial.Soak(120));
}
