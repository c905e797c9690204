/*
 * Opens a chest whose Give throws as soon as its prize is claimed, and checks that the task from
 * Ask still ends, with false as its result.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class ChestPopupTests
{
    sealed class BrokenChest : PrizeChest<BrokenChest, int>
    {
        public override SceneObject Tree() => Stage(new Element());

        protected override void Enter()
        {
            Fill([]);
            Flow.Run(this, () => LetOut());
        }

        protected override Task<bool> Give() => throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void Nobody_is_kept_at_a_chest_that_fails()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        // The chest is declared in the tests' own assembly, so its template has to be registered
        // before Ask can build it.
        game.Run(static () => Templates.Register(typeof(BrokenChest).Assembly));
        var asked = game.Run(static () => BrokenChest.Ask(0));
        game.Press("Claim");
        game.Until(() => asked.IsCompleted);
        // Completion alone isn't enough: a failed task is completed too, and reading its Result
        // would throw here.
        Assert.False(asked.Result);
    }
}
