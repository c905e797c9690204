/*
 * Checks that popups are whole each time they open, whichever animation brings them, and that
 * values written to the preferences can be read back with their types. Make builds a popup for one
 * of three animations, and it is registered as the template "Way". The test shows and closes it
 * twice, so that the second round meets whatever the first left behind in the pool.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Navigation;

/// <summary>However a popup comes and goes, it's whole while it's open and can come again.</summary>
public sealed class PopupWaysTests
{
    sealed class Plain : PopupHandler;

    sealed class Switched : CanvasPopupHandler;

    sealed class Stacked : BasePopupHandler;

    /// <summary>
    /// The animation moves the same panel that hangs in the canvas, so both must get the one
    /// `root`. "pop" is also the case with the other kind of handler, and any name besides "slide"
    /// and "pop" gives the custom scaling.
    /// </summary>
    static SceneObject Make(string way)
    {
        var root = new PopupPanel(300, 200);
        Component motion = way switch
        {
            "slide" => new SlideAnimation
            {
                _root = root,
                _inDirection = SlideAnimation.DIRECTION.LEFT,
                _outDirection = SlideAnimation.DIRECTION.UP,
            },
            "pop" => new DefaultAnimation { _root = root },
            _ => new PopupCustomScaleAnimation { _root = root, outDuration = .2f },
        };
        return new Canvas { Children = [root] }.With(way == "pop" ? new Switched() : new Plain(), motion, new Recycler());
    }

    [Theory]
    [InlineData("slide")]
    [InlineData("pop")]
    [InlineData("wobble")]
    public void It_comes_and_goes_twice(string way)
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            Templates.Register("Way", () => Make(way));
            PopupManager.MemoryPolicy = new PopupPoolPolicy();
            for (var time = 0; time < 2; time++)
            {
                object? answer = null;
                PopupManager.Show("Way", null, value => answer = value);
                world.Tick(60);
                var panel = ((Component)PopupManager.CurrentPopup!).Object.GetInChildren<PopupPanel>()!;
                // The panel has to end in the middle of the screen at full size, even after it was
                // moved or shrunk on its way out. The scale is rounded because an animation may
                // stop a hair beside 1.
                Assert.Equal((320f, 568f, 1f), (panel.WorldPosition.X, panel.WorldPosition.Y, MathF.Round(panel.UniformScale, 3)));
                PopupManager.Close("done", true);
                world.Tick(60);
                Assert.Equal(("done", 0), (answer, PopupManager.GetPopupStackCount()));
            }
            // One item after two rounds means that the second took the first one's popup out of
            // the pool and gave it back. A popup made anew would have left two.
            Assert.Equal(1, Pool.GetPreparedItemCount("Way"));
        });
    }

    [Fact]
    public void All_can_be_lifted_together_and_typed_values_are_kept()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            Templates.Register("Stacked", static () => new Canvas().With(new Stacked()));
            // The offset is set before the popup is shown. The order of -3930 expected below is
            // -4000 raised by these 70.
            BasePopupHandler.AdditionalSortingOrder = 70;
            PopupManager.Show("Stacked");
            Assert.Equal(-3930, ((BasePopupHandler)PopupManager.CurrentPopup!).Canvas!.Order);

            new IntPrefs("int").Set(3);
            new FloatPrefs("float").Set(1.5f);
            new StringPrefs("string").Set("Ž");
            new DateTimePrefs("date", default).Set(new(2024, 3, 5, 17, 4, 9));
            new JsonPrefs<List<int>>("json").Set([1, 2]);
            // A new object with the same key does the reading, so the value has to come from the
            // preferences and not from the object that wrote it.
            Assert.Equal(3, new IntPrefs("int").Get());
            Assert.Equal(1.5f, new FloatPrefs("float").Get());
            Assert.Equal("Ž", new StringPrefs("string").Get());
            // The saved text has the month first: 5 March 2024 becomes 03/05/2024. Read with the
            // day first it would be 3 May, so writing and reading must keep to one format.
            Assert.Equal("03/05/2024 17:04:09", Preferences.GetString("date"));
            Assert.Equal(new DateTime(2024, 3, 5, 17, 4, 9), new DateTimePrefs("date", default).Get());
            Assert.Equal([1, 2], new JsonPrefs<List<int>>("json").Get()!);
        });
    }
}
