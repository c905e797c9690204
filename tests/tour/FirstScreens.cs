namespace Glintmoor.Tour;

static class FirstScreens
{
    [Stop("loading", 0)]
    static void Loading(Visitor visitor)
    {
        visitor.Show("LoadingScene");
        visitor.Wait(1.5);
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
