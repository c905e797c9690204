namespace Glintmoor.Engine;

/// The world's main camera: the one that sees everything for which no other is named.
public static class Cameras
{
    static State state => World.Current.Get<State>();

    public static Camera Main
    {
        get => state.Main.OrNone() ?? (state.Main = new Camera { Name = "Main Camera" });
        set => state.Main = value;
    }

    sealed class State { public Camera? Main; }
}
