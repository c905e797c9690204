/*
 * Puts three badges in a row, the middle one hidden, and checks where BadgeOrderCtrl places them
 * and how it scales the row to the view. Each badge takes its visibility from its constructor when
 * the row asks it to update.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Tests.Lobby;

public class BadgeTests
{
    sealed class Badge(bool isShown) : BadgeHandler("icon-star", "")
    {
        public override void UpdateActivation() => IsShown = isShown;
        protected override void OnClickBadge() { }
    }

    [Fact]
    public void A_row_of_badges_leaves_no_gap_and_fits_the_view()
    {
        using var world = new World();
        world.Run(static () =>
        {
            SceneObject[] badges = [.. new[] { true, false, true }.Select(static s => new Element().With(new Badge(s)))];
            var (root, aspect) = (new SceneObject { Position = new(3, 7) }, .56f);
            var row = new BadgeOrderCtrl { root = root, Aspect = () => aspect };
            World.Current.Add(root);
            World.Current.Add(new SceneObject { Position = new(1, 0), Children = badges }.With(row));
            // The row keeps its own x of 1 and takes the y of 7 from the root.
            Assert.Equal((new(1, 7), .75f), (row.Object.Position, row.Object.Scale.X));
            // The hidden badge takes up no room: the third one stands a single step of 2.5 from
            // the first, at -1.64 - 2.5 = -4.14.
            Assert.Equal(
                (-1.64f, false, -4.14f, 1.85f),
                (badges[0].Position.X, badges[1].Active, badges[2].Position.X, badges[2].Position.Y));
            // The row reads the aspect through a delegate that captures this variable, so the next
            // UpdateBadge sees the new value.
            aspect = 1.6f;
            row.UpdateBadge();
            Assert.Equal(.85f, row.Object.Scale.X);
        });
    }
}
