namespace Glintmoor.Engine;

/// What happens to the program as a whole. The window raises it; the game listens.
public sealed class ApplicationEvents
{
    public static ApplicationEvents Current => World.Current.Get<ApplicationEvents>();

    /// True when it's minimised or the system sleeps, false on return. In between no tick runs.
    public event Action<bool>? Paused;
    public event Action<bool>? Focused;

    /// Somebody wants to close the game; first of all, while it still runs as ever.
    public event Action? QuitRequested;
    public event Action? Quitting;

    /// The last thing of all: what must reach the disk does so here.
    public event Action? Flushing;

    public bool IsPaused { get; private set; }
    public bool IsQuitting { get; private set; }

    /// Set by the game: whether a player who closes the window is asked something first. Asked only then, not when the game ends otherwise.
    public Func<bool>? AsksBeforeClosing { get; set; }

    /// Set by the window: closes it at once.
    public Action? CloseWindow { get; set; }

    /// Set by the window, for any thread: shows it again, in front of the others.
    public Action? BringToFront { get; set; }

    /// Set by the window: nobody can make it smaller than so many stage units.
    public Action<System.Numerics.Vector2>? LimitWindow { get; set; }

    /// Set by the window: its size in pixels, and how many of them its display shows in an inch.
    public Func<(System.Numerics.Vector2 Size, float PerInch)>? Screen { get; set; }

    /// Set by the window: lets a gamepad shake for so many seconds. None without a gamepad.
    public Func<Action<double>?>? Rumble { get; set; }

    public void Pause(bool paused)
    {
        if (paused == IsPaused) return;
        IsPaused = paused;
        Tell(Paused, paused);
    }

    public void Focus(bool focused) => Tell(Focused, focused);

    /// Every way of closing comes here, once: request, pause, quit, flush.
    public void Quit()
    {
        if (IsQuitting) return;
        IsQuitting = true;
        Tell(QuitRequested);
        Pause(true);
        Tell(Quitting);
        Tell(Flushing);
    }

    static void Tell(Action? listeners)
    {
        foreach (var listener in listeners?.GetInvocationList().Cast<Action>() ?? []) World.Guard(listener);
    }

    static void Tell(Action<bool>? listeners, bool value)
    {
        foreach (var listener in listeners?.GetInvocationList().Cast<Action<bool>>() ?? []) World.Guard(() => listener(value));
    }
}
