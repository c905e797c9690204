namespace Glintmoor.Engine;

/// <summary>The world's main camera. It shows everything that names no other `Camera`.</summary>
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
