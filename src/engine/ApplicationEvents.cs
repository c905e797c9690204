namespace Glintmoor.Engine;

/// <summary>What happens to the program as a whole. The window raises it; the game listens.</summary>
public sealed class ApplicationEvents
{
    public static ApplicationEvents Current => World.Current.Get<ApplicationEvents>();

    /// <summary>True when the window is minimised or the system has slept, false on return. No tick runs in between.</summary>
    public event Action<bool>? Paused;
    public event Action<bool>? Focused;

    /// <summary>Raised first when the game closes, while everything still runs as usual.</summary>
    public event Action? QuitRequested;
    public event Action? Quitting;

    /// <summary>The last thing of all: what must reach the disk does so here.</summary>
    public event Action? Flushing;

    public bool IsPaused { get; private set; }
    public bool IsQuitting { get; private set; }

    /// <summary>Set by the game. Called only when the player closes the window: returns true to keep it open and ask them something first.</summary>
    public Func<bool>? AsksBeforeClosing { get; set; }

    /// <summary>Set by the window: closes it at once.</summary>
    public Action? CloseWindow { get; set; }

    /// <summary>Set by the window: brings it back in front of all others. May be called on any thread.</summary>
    public Action? BringToFront { get; set; }

    /// <summary>Set by the window: limits how small the player can make it, in pixels.</summary>
    public Action<System.Numerics.Vector2>? LimitWindow { get; set; }

    /// <summary>Set by the window: its size in pixels, and how many of them its display shows in an inch.</summary>
    public Func<(System.Numerics.Vector2 Size, float PerInch)>? Screen { get; set; }

    /// <summary>Set by the window: returns a method that shakes the gamepad for some seconds, or null without a gamepad.</summary>
    public Func<Action<double>?>? Rumble { get; set; }

    public void Pause(bool paused)
    {
        if (paused == IsPaused) return;
        IsPaused = paused;
        Tell(Paused, paused);
    }

    public void Focus(bool focused) => Tell(Focused, focused);

    /// <summary>Every way of closing comes here, once: request, pause, quit, flush.</summary>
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
