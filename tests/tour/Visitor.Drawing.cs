using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Shell;

namespace Glintmoor.Tour;

/// <summary>What the stops of the level editor need in addition: drawing with the mouse, and a restart.</summary>
partial class Visitor
{
    Visitor(Visitor before, string folder, string[] arguments)
    {
        studio = before.studio;
        album = before.album;
        stop = before.stop + "-restarted";
        size = before.size;
        services = before.services;
        isGuest = true;
        problems = before.problems;
        World = new World(
            new WorldOptions { Seed = 7, DataFolder = folder, Arguments = arguments, Net = services.Net, Services = Settings(arguments) });
        studio.Connect(World);
        World.Run(() =>
        {
            Log.Written += Note;
            Startup.Prepare(with: Toolbox.Bring);
        });
    }

    /// <summary>The same player's next start, with what lies in `folder`.</summary>
    public Visitor Restart(string folder, params string[] arguments) => new(this, folder, arguments);

    /// <summary>Draws a line through all points without letting go.</summary>
    public void Draw(IEnumerable<Vector2> points, int button = 1, double wait = .1)
    {
        var way = points.ToArray();
        Point(InputKind.PointerMove, way[0], button);
        Point(InputKind.PointerDown, way[0], button);
        foreach (var (from, to) in way.Zip(way.Skip(1)))
            for (var i = 1; i <= 3; i++) Point(InputKind.PointerMove, Vector2.Lerp(from, to, i / 3f), button);
        Point(InputKind.PointerUp, way[^1], button);
        Wait(wait);
    }

    /// <summary>Brings the mouse over an element, without a press.</summary>
    public void Hover(string name)
    {
        if (Find(name) is { } element) Hover(Middle(element));
        else problems.Add($"There is no '{name}'.");
    }

    public void Hover(Vector2 at) => Point(InputKind.PointerMove, at, 1);

    /// <summary>Presses a place for this many seconds.</summary>
    public void Hold(Vector2 at, double seconds)
    {
        Point(InputKind.PointerDown, at, 1);
        Wait(seconds);
        Point(InputKind.PointerUp, at, 1);
        Wait(.2);
    }

    void Point(InputKind kind, Vector2 at, int button)
    {
        hand = at;
        Tell(new InputEvent(kind, at, Button: button));
    }
}
