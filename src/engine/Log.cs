namespace Glintmoor.Engine;

public enum LogKind { Log, Warning, Error, Assert, Exception }

public enum StackTraceKind { None, OwnCode, Full }

public readonly record struct LogLine(LogKind Kind, string Text, string Stack, Exception? Exception);

/// <summary>The console: every line of the game passes here, from any thread.</summary>
public static class Log
{
    static State state => World.Current.Get<State>();

    /// <summary>Reports each line on the thread that wrote it. Lines written by a listener are not reported again.</summary>
    public static event Action<LogLine> Written
    {
        add { lock (state.Gate) state.Listeners = [.. state.Listeners, value]; }
        remove { lock (state.Gate) state.Listeners = state.Listeners.Where(l => l != value).ToArray(); }
    }

    public static void Info(string text) => Write(LogKind.Log, text);
    public static void Warning(string text) => Write(LogKind.Warning, text);
    public static void Error(string text) => Write(LogKind.Error, text);
    public static void Exception(Exception e) => Write(LogKind.Exception, $"{e.GetType().Name}: {e.Message}", e);

    /// <summary>Which lines carry a stack trace; by default errors and worse.</summary>
    public static void SetStackTrace(LogKind kind, StackTraceKind trace) => state.Traces[(int)kind] = trace;
    public static StackTraceKind GetStackTrace(LogKind kind) => state.Traces[(int)kind];

    public static void Write(LogKind kind, string text, Exception? exception = null)
    {
        if (World.CurrentOrNone is null)
        {
            Complain($"{kind}: {text}");
            return;
        }
        var log = state;
        var listeners = log.Listeners;
        if (listeners.Length == 0 || log.Reporting.Value) return;
        var line = new LogLine(kind, text, Stack(log.Traces[(int)kind], exception), exception);
        log.Reporting.Value = true;
        try
        {
            foreach (var listener in listeners)
                try { listener(line); }
                catch (Exception e) { Complain($"A log listener failed: {e}"); }
        }
        finally { log.Reporting.Value = false; }
    }

    // Writes to the error output, which may be a file on a full disk: then the text is dropped.
    static void Complain(string text)
    {
        try { System.Console.Error.WriteLine(text); }
        catch (IOException) { }
    }

    static string Stack(StackTraceKind kind, Exception? exception)
    {
        if (kind == StackTraceKind.None) return "";
        var trace = exception?.StackTrace ?? new System.Diagnostics.StackTrace(2, true).ToString();
        if (kind == StackTraceKind.Full) return trace;
        return string.Join('\n', trace.Split('\n').Where(l => l.Contains("Glintmoor")).Take(12));
    }

    sealed class State
    {
        public readonly Lock Gate = new();
        public readonly ThreadLocal<bool> Reporting = new();
        public readonly StackTraceKind[] Traces =
            [StackTraceKind.None, StackTraceKind.None, StackTraceKind.OwnCode, StackTraceKind.OwnCode, StackTraceKind.OwnCode];
        public Action<LogLine>[] Listeners = [];
    }
}
