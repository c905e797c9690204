using System.Numerics;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Engine.Tests.Ui;

/// <summary>A stage without a window. Tests put elements on it, and send it mouse and keys.</summary>
sealed class Stage : IDisposable
{
    public readonly World World = new();
    public readonly List<string> Heard = [];

    public static void Run(Action<Stage> test)
    {
        using var stage = new Stage();
        stage.World.Run(() =>
        {
            _ = Pointer.Current;
            test(stage);
        });
    }

    public T Show<T>(T element) where T : Element
    {
        World.Add(new Canvas { Children = [element] });
        return element;
    }

    public void Tell(InputKind kind, float x = 0, float y = 0) => Input.Current.Report(new(kind, new Vector2(x, y)));
    public void Press(Key key, bool releases = true)
    {
        Input.Current.Report(new(InputKind.KeyDown, Key: key));
        if (releases) Input.Current.Report(new(InputKind.KeyUp, Key: key));
        World.Tick();
    }

    public void Type(string text)
    {
        Input.Current.Report(new(InputKind.Text, Text: text));
        World.Tick();
    }

    public void Click(Vector2 at)
    {
        Tell(InputKind.PointerDown, at.X, at.Y);
        Tell(InputKind.PointerUp, at.X, at.Y);
        World.Tick();
    }

    public void Drag(params Vector2[] way)
    {
        Tell(InputKind.PointerDown, way[0].X, way[0].Y);
        foreach (var at in way[1..])
        {
            World.Tick();
            Tell(InputKind.PointerMove, at.X, at.Y);
        }
        Tell(InputKind.PointerUp, way[^1].X, way[^1].Y);
        World.Tick();
    }

    public void Dispose() => World.Dispose();
}
