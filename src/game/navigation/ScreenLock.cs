/*
 * Blocks the screen through two kinds of lock, each with its state in the current World.
 * ScreenLock is a plain flag shown by the static IndicatorWithMessage, while ScreenMultiLock
 * counts its locks and drives an indicator that it gets from `Make`. The shorter constructors and
 * `Lock` overloads fill in defaults and end in the `Lock` with three arguments. Constructing an
 * instance locks and `Dispose` unlocks, so a `using` block can hold the screen for its duration.
 */
using System.Diagnostics;
using Glintmoor.Engine;
using Debugger = Glintmoor.Game.Platform.Debugger;

namespace Glintmoor.Game.Navigation;

/// <summary>Keeps clicks off the whole screen. A single `Unlock` ends it, however often `Lock` was called.</summary>
public sealed class ScreenLock : IDisposable
{
    static State state => World.Current.Get<State>();

    public ScreenLock() => Lock();
    public ScreenLock(bool enableCurtain) => Lock(enableCurtain);
    public ScreenLock(string message) => Lock(message);
    public ScreenLock(bool enableCurtain, string message) => Lock(enableCurtain, message);
    public ScreenLock(bool enableCurtain, string message, bool enableIndicator) => Lock(enableCurtain, message, enableIndicator);

    /// <summary>
    /// Setting this changes the flag alone. Unlike `Lock` and `Unlock`, it neither shows nor hides
    /// the indicator.
    /// </summary>
    public static bool IsLock { get => state.IsLock; set => state.IsLock = value; }
    public static string Text { get => IndicatorWithMessage.Text; set => IndicatorWithMessage.Text = value; }

    public static void Lock() => Lock(false, "", false);
    public static void Lock(bool enableCurtain) => Lock(enableCurtain, "Loading...", false);
    public static void Lock(string message) => Lock(true, message, true);
    public static void Lock(bool enableCurtain, string message) => Lock(enableCurtain, message, false);

    public static void Lock(bool enableCurtain, string message, bool enableIndicator)
    {
        LockTrace.Write("@@ ScreenLock Called! @@");
        IndicatorWithMessage.Show(enableCurtain, message, enableIndicator);
        state.IsLock = true;
    }

    public static void Unlock()
    {
        if (Debugger.EnableLocalLog) Debugger.LogVerbose("@@ ScreenLock Unlock @@");
        IndicatorWithMessage.Hide();
        state.IsLock = false;
    }

    public void Dispose() => Unlock();

    sealed class State { public bool IsLock; }
}

/// <summary>Keeps clicks off the whole screen until `Unlock` was called as often as `Lock`.</summary>
public sealed class ScreenMultiLock : IDisposable
{
    static State state => World.Current.Get<State>();

    public ScreenMultiLock() => Lock();
    public ScreenMultiLock(bool enableCurtain) => Lock(enableCurtain);
    public ScreenMultiLock(string message) => Lock(message);
    public ScreenMultiLock(bool enableCurtain, string message) => Lock(enableCurtain, message);
    public ScreenMultiLock(bool enableCurtain, string message, bool enableIndicator) => Lock(enableCurtain, message, enableIndicator);

    public static bool IsLock => state.LockCount > 0;

    /// <summary>
    /// Without an indicator, so before the first `Lock` or `Initialize`, this reads as empty and a
    /// text set here is dropped.
    /// </summary>
    public static string Text
    {
        get => state.Indicator?.InternalText ?? "";
        set
        {
            if (state.Indicator is { } indicator) indicator.InternalText = value;
        }
    }

    /// <summary>
    /// Replaces the indicator but keeps LockCount, so locks that are already held still need their
    /// `Unlock`.
    /// </summary>
    public static void Initialize() => state.Indicator = IndicatorWithMessage.Make();

    public static void Lock() => Lock(false, "", false);
    public static void Lock(bool enableCurtain) => Lock(enableCurtain, "Loading...", false);
    public static void Lock(string message) => Lock(true, message, true);
    public static void Lock(bool enableCurtain, string message) => Lock(enableCurtain, message, false);

    public static void Lock(bool enableCurtain, string message, bool enableIndicator)
    {
        LockTrace.Write("@@ ScreenMultiLock Called! @@");
        if (!state.Indicator.Exists()) Initialize();
        state.LockCount++;
        // Runs for nested locks too, so the indicator gets the latest settings. An `Unlock` that
        // leaves other locks open doesn't restore the earlier ones.
        state.Indicator?.ShowInternal(enableCurtain, message, enableIndicator);
    }

    public static void Unlock()
    {
        if (Debugger.EnableLocalLog) Debugger.LogVerbose("@@ ScreenMultiLock Unlock @@");
        if (!state.Indicator.Exists()) Initialize();
        // Keeps the count from going below zero. At -1, the next `Lock` would only reach 0, and
        // IsLock would be false although the screen was just locked.
        if (state.LockCount == 0)
        {
            Debugger.LogVerbose("Cannot Unlock: check your Lock,Unlock pair");
            return;
        }
        // After two locks the first `Unlock` goes from 2 to 1 and leaves the indicator up; the
        // second reaches 0 and hides it.
        if (--state.LockCount == 0) state.Indicator?.HideInternal();
    }

    public void Dispose() => Unlock();

    sealed class State
    {
        public int LockCount;
        public IndicatorWithMessage? Indicator;
    }
}

static class LockTrace
{
    /// <summary>Logs which code has locked the screen, to find out why a screen doesn't react.</summary>
    public static void Write(string title)
    {
        if (!Debugger.EnableLocalLog) return;
        // Skips two frames, `Write` and the `Lock` that called it, so the list starts with whoever
        // called that `Lock`.
        var lines = new StackTrace(2).GetFrames().Take(9)
            .Select(f => f.GetMethod()).Select(m => $" >> {m?.DeclaringType?.Name ?? "Anonymous"}.{m?.Name}");
        Debugger.LogVerbose($"{title}\n{string.Join('\n', lines)}");
    }
}
