/*
 * Photographs the loading screen and two screens of widgets, each from a fresh start. The loading
 * bar is caught once it has passed .6, and the text field is used before its picture.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Tour;

static class FirstScreens
{
    [Stop("loading", 0)]
    static void Loading(Visitor visitor)
    {
        visitor.StartGame();
        visitor.WaitFor(() => visitor.World.Root.GetInChildren<ProgressBar>()!.Value > .6f);
        visitor.Photograph();
    }

    [Stop("widgets", 1)]
    static void Widgets(Visitor visitor)
    {
        visitor.Show("WidgetGallery");
        visitor.Wait(.5);
        visitor.Photograph();
    }

    [Stop("widget-states", 2)]
    static void WidgetStates(Visitor visitor)
    {
        var screen = visitor.Show("WidgetStates")!;
        visitor.Wait(.1);
        // Emptied first, so the field holds just the typed text, which mixes Latin, Japanese and
        // Greek letters.
        visitor.Run(() => screen.GetInChildren<TextField>()!.Text = "");
        visitor.Press(320, 700);
        visitor.Type("Žofie 花子 Σοφία");
        visitor.Press(Key.Left);
        visitor.Press(576, 40);
        visitor.Drag(new(72, 700), new(130, 700));
        visitor.Photograph();
    }
}
