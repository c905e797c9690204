using System.Numerics;
using System.Runtime.CompilerServices;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Utility;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using Glintmoor.Window;

namespace Glintmoor.Tour;

/// <summary>Plays a fresh game with mouse and keys, and takes pictures of what it sees.</summary>
public sealed partial class Visitor : IDisposable
{
    readonly Studio studio;
    readonly Album album;
    readonly string stop;
    readonly (int Width, int Height) size;
    List<string> problems = [];
    readonly GlintmoorServices services;
    readonly bool isGuest;
    bool isDisappointed;
    Vector2 hand;

    public Visitor(Studio studio, Album album, string stop, (int, int) size, params string[] arguments)
        : this(studio, album, stop, size, null, arguments) { }

    Visitor(Studio studio, Album album, string stop, (int, int) size, GlintmoorServices? known, string[] arguments)
    {
        (this.studio, this.album, this.stop, this.size, isGuest) = (studio, album, stop, size, known != null);
        services = known ?? new GlintmoorServices(new ServicesOptions { Now = () => World!.Clock.Now });
        World = new World(new WorldOptions { Seed = 7, Arguments = arguments, Net = services.Net, Services = Settings(arguments) });
        studio.Connect(World);
        World.Run(() =>
        {
            Log.Written += Note;
            Screen.Current.Size = new Vector2(size.Item1, size.Item2) / Math.Min(size.Item1 / Camera.Stage.X, size.Item2 / Camera.Stage.Y);
            ApplicationEvents.Current.Screen = () => (new(size.Item1, size.Item2), 160);
            Startup.Prepare(with: Toolbox.Bring);
        });
    }

    // With "--pages" the game has a page in a store, and one for support.
    Dictionary<string, string> Settings(string[] arguments)
    {
        var settings = new Dictionary<string, string>(services.Settings);
        if (arguments.Contains("--pages"))
            (settings["store_page"], settings["support_page"]) = ("https://store.example.org/", "https://support.example.org/");
        return settings;
    }

    public World World { get; }

    /// <summary>Makes the next answers of the services fail.</summary>
    public Faults Faults => services.Faults;

    /// <summary>Another player's game, with the same services behind it. What goes wrong there is noted here.</summary>
    public Visitor Beside(params string[] arguments) =>
        new(studio, album, stop + "-other", size, services, arguments) { problems = problems };

    /// <summary>What the game has reported as an error, and what the visitor has waited for in vain.</summary>
    public IReadOnlyList<string> Problems => problems;

    void Note(LogLine line)
    {
        if (line.Kind is not (LogKind.Log or LogKind.Warning)) problems.Add($"{line.Kind}: {line.Text}\n{line.Stack}");
    }

    /// <summary>Starts the game as a player does.</summary>
    public void StartGame() => World.Run(static () => Startup.Begin());

    /// <summary>Starts the game with a player who hasn't agreed to anything yet.</summary>
    public void StartAsNewPlayer() => World.Run(static () => Startup.Begin(asksForTerms: true));

    /// <summary>Puts a template alone on the stage.</summary>
    public SceneObject? Show(string template) => World.Run(() => Startup.Show(template));

    public void Wait(double seconds) => World.Tick((int)Math.Ceiling(seconds * Clock.TicksPerSecond));

    /// <summary>Waits until the condition holds. If it never does, that's a problem, and the first one gets a picture.</summary>
    public bool WaitFor(Func<bool> condition, double atMost = 20, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        for (var left = atMost * Clock.TicksPerSecond; left > 0; left--)
        {
            if (World.Run(condition)) return true;
            World.Tick();
            // Other threads need real time.
            Thread.Sleep(left % 8 == 0 ? 1 : 0);
        }
        problems.Add($"Waited {atMost} s in vain for {what}.");
        if (!isDisappointed) Photograph("in-vain");
        isDisappointed = true;
        return false;
    }

    // ---- Mouse and keys ----

    /// <summary>Presses a point of the stage: 640 by 1136, counted from the lower left.</summary>
    public void Press(float x, float y) => Drag(new(x, y), new(x, y));

    /// <summary>Presses the middle of an active element, found by its name or path, as soon as it's there and nothing lies over it.</summary>
    public void Press(string name, double wait = .4)
    {
        if (WaitFor(() => Find(name) is { } found && IsInReach(found), what: $"a way to press '{name}'")) PressAt(name, wait);
    }

    /// <summary>Presses the middle of an element, whatever lies over it.</summary>
    public void PressAt(string name, double wait = .4)
    {
        if (Find(name) is { } element) Drag(Middle(element), Middle(element), wait);
    }

    // Whether a click on the middle of the element goes to it, to a part of it, or to an element around it.
    static bool IsInReach(Element element) => !Pointer.Current.IsImpatient(element.Bounds.Center)
        && Pointer.Current.HitTest(element.Bounds.Center) is { } hit
        && (IsIn(hit, element) || IsIn(element, hit) || hit.GetInParents<IPointerClick>() == element.GetInParents<IPointerClick>());

    static bool IsIn(SceneObject? part, SceneObject whole)
    {
        while (part != null && part != whole) part = part.Parent;
        return part != null;
    }

    public void Drag(Vector2 from, Vector2 to, double wait = .4)
    {
        const int steps = 6;
        Point(InputKind.PointerMove, from);
        Point(InputKind.PointerDown, from);
        for (var i = 1; i <= steps && from != to; i++) Point(InputKind.PointerMove, Vector2.Lerp(from, to, i / (float)steps));
        Point(InputKind.PointerUp, to);
        Wait(wait);
    }

    void Point(InputKind kind, Vector2 at)
    {
        hand = at;
        Tell(new InputEvent(kind, at, Button: 1));
    }

    /// <summary>Holds a button of the mouse where it stands.</summary>
    public void Hold(int button, double seconds)
    {
        Tell(new InputEvent(InputKind.PointerDown, hand, button));
        Wait(seconds);
        Tell(new InputEvent(InputKind.PointerUp, hand, button));
    }

    /// <summary>Turns the wheel over the middle of the stage, down where it's less than 0, as soon as a list is there.</summary>
    public void Scroll(float steps)
    {
        if (!WaitFor(static () => Pointer.Current.HitTest(Camera.Stage / 2)?.GetInParents<IWheel>() != null, what: "a list")) return;
        Hover(Camera.Stage / 2);
        Wheel(steps);
        Wait(.4);
    }

    /// <summary>Turns the wheel where the mouse is.</summary>
    public void Wheel(float steps) => Tell(new InputEvent(InputKind.Wheel, new(0, steps)));

    public void Type(string text) => Tell(new InputEvent(InputKind.Text, Text: text));

    public void Press(Key key)
    {
        Tell(new InputEvent(InputKind.KeyDown, hand, Key: key));
        Tell(new InputEvent(InputKind.KeyUp, hand, Key: key));
    }

    void Tell(InputEvent happened)
    {
        World.Run(() => Input.Current.Report(happened));
        World.Tick();
    }

    public Element? Find(string name) =>
        Run(() => World.Root.GetAllInChildren<Element>()
            .LastOrDefault(e => e.IsActive && (e.Name == name || name.Contains('/') && e.GetFullName().EndsWith(name))));

    Vector2 Middle(Element element) => World.Run(() => element.Bounds.Center);

    // ---- Pictures ----

    /// <summary>Saves what a player would see now as "stop.png" or "stop-detail.png".</summary>
    public void Photograph(string? detail = null) => Save(Look(size.Width, size.Height), detail);

    /// <summary>A motion, step by step on one sheet: the whole window, or only the board.</summary>
    public void Film(string detail, int pictures = 10, double every = .05, bool boardOnly = false)
    {
        const int width = 400;
        var height = boardOnly ? width * 1136 / 640 : width * size.Height / size.Width;
        var sheet = boardOnly ? new Sheet(width, width, pictures, 5) : new Sheet(width, height, pictures, 8);
        for (var i = 0; i < pictures; i++)
        {
            sheet.Add(Look(width, height), boardOnly ? width * 234 / 640 : 0);
            Wait(every);
        }
        Save(sheet.Picture, detail);
    }

    public Bitmap Look(int width, int height) => studio.Photograph(World, width, height);

    public void Save(Bitmap picture, string? detail = null) => album.Add(detail == null ? stop : $"{stop}-{detail}", picture);

    public void Dispose()
    {
        World.Dispose();
        if (!isGuest) services.Dispose();
    }
}
