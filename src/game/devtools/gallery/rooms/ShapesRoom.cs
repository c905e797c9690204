/*
 * Gives the Shapes room its one exhibit, Rays. The array is built anew at each call, since
 * Room.Close destroys the exhibits that it showed.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class ShapesRoom
{
    public static Exhibit[] Exhibits => [new Rays()];
}

/// Light that turns behind a prize.
sealed class Rays() : Exhibit("Turning rays", "They turn slowly behind whatever a player has won.", nameof(Shining))
{
    readonly Glint glint = new(110);

    protected override Element Tree() => new()
    {
        Children = [new Image("fx-rays") { Width = 250, Height = 250, TakesTouch = false }.With(new Shining()), glint],
    };
}
