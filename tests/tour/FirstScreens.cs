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
}
