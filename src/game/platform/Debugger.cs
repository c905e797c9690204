/*
 * Filters log lines by level and passes them to the engine's log or to the handlers of
 * `OnSendAllowedLog`. A line at or above the current level goes to the writer, one below it can
 * only reach the handlers. Setting `DebuggerInitializer` also subscribes to the engine's log, so
 * lines reported there reach the handlers through `OnLogCallbackHandler`. Handlers get nothing
 * until an initializer is set and says that logging isn't blocked. Level, handlers and categories
 * are shared through the world's state.
 */
using System.Runtime.CompilerServices;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>
/// The order counts, since levels are compared by size. `Silent` stands last so that as the current
/// level it shuts out the lines of all levels before it.
/// </summary>
public enum LogLevel { Verbose, Debug, Info, Warning, Error, Assert, Silent }

public interface IDebuggerWriter
{
    void Log(LogLevel level, string text);
    void SetStackTraceLogType(LogLevel level, StackTraceKind mode);
}

public interface IDebuggerInitializer
{
    bool IsDebuggerBlocked();
}

/// <summary>
/// A `default` value isn't `Ok`: its `isOk` is false and its `reason` is null.
/// </summary>
public readonly record struct ErrorReason(bool isOk, string reason)
{
    public static readonly ErrorReason Ok = new(true, "");
}

[AttributeUsage(AttributeTargets.Class)]
public sealed class LogCategoryAttribute(string category) : Attribute
{
    public string category { get; } = category;
}

/// <summary>
/// Writes the game's log. Failed assertions are reported, and the game goes on. Messages that
/// are interpolated texts are only put together if their line is written.
/// </summary>
public static class Debugger
{
    const string AssertPrefix = "[ASSERT]_";
    static State state => World.Current.Get<State>();

    public static LogLevel CurrentLogLevel { get => state.Level; set => state.Level = value; }
    public static void SetCurrentLogLevel(LogLevel level) => state.Level = level;

    public static bool EnableLocalLog
    {
        get => state.EnableLocalLog;
        set
        {
            // Also resets the level to `Verbose` or `Info`, so a level chosen earlier is lost. Set
            // `CurrentLogLevel` after this.
            state.EnableLocalLog = value;
            InitializeLogLevel();
        }
    }

    [ReceiveInterface(ReceiveInterfaceAssignType.MustExist, ReceiveInterfaceLoadType.SubsystemRegistration)]
    public static IDebuggerInitializer DebuggerInitializer
    {
        set
        {
            state.Initializer = value;
            InitializeLogLevel();
            // Removing the handler first keeps it subscribed just once when the initializer is set
            // again; otherwise each line would be passed on twice.
            Engine.Log.Written -= OnLogCallbackHandler;
            Engine.Log.Written += OnLogCallbackHandler;
        }
    }

    /// <summary>Raised for every line that may be sent to the crash reporter, also for those that are below `CurrentLogLevel`.</summary>
    public static event Action<LogLevel, string> OnSendAllowedLog
    {
        // Adding to a delegate reads, combines and writes back. Without the lock, two threads
        // doing so at once could lose a handler.
        add { lock (state) state.Allowed += value; }
        remove { lock (state) state.Allowed -= value; }
    }

    /// <summary>
    /// Plain texts come here, while interpolated ones choose the `VerboseText` overload where there
    /// is one. `Info`, `Warning` and `Error` have none, so their texts are put together before the
    /// call.
    /// </summary>
    public static void Verbose(string message) => Log(LogLevel.Verbose, message);
    public static void Debug(string message) => Log(LogLevel.Debug, message);
    public static void Info(string message) => Log(LogLevel.Info, message);
    public static void Warning(string message) => Log(LogLevel.Warning, message);
    public static void Error(string message) => Log(LogLevel.Error, message);
    public static void Log(string message) => Log(LogLevel.Verbose, message);
    public static void LogVerbose(string message) => Log(LogLevel.Verbose, message);
    public static void LogWarning(string message) => Log(LogLevel.Warning, message);
    public static void LogError(string message) => Log(LogLevel.Error, message);

    public static void Verbose(ref VerboseText message) => Write(LogLevel.Verbose, ref message);
    public static void LogVerbose(ref VerboseText message) => Write(LogLevel.Verbose, ref message);
    public static void Log(ref VerboseText message) => Write(LogLevel.Verbose, ref message);
    public static void Debug(ref VerboseText message) => Write(LogLevel.Debug, ref message);

    static void Write(LogLevel level, ref VerboseText message)
    {
        // The level is tested again in `Log`, because `VerboseText` asks only about `Debug`. With
        // the current level at `Debug` and no handlers, a verbose text is put together but then
        // dropped. Taking the text also gives back its buffer.
        if (message.IsHeard) Log(level, message.Text.ToStringAndClear());
    }

    /// <summary>
    /// The cheap comparison comes first, so the initializer is asked only for lines below the
    /// level, and only if someone listens.
    /// </summary>
    static bool IsHeard(LogLevel level) => level >= state.Level || state.Allowed != null && !IsBlocked();

    public static void Log(LogLevel level, string message)
    {
        if (!IsHeard(level)) return;
        var line = GetLogPrefix() + message;
        // At level `Info`, a debug line goes straight to the handlers and never to the writer,
        // while a warning goes to the writer.
        if (level < state.Level) InvokeSendAllowedLog(level, line);
        else state.Writer.Log(level, line);
    }

    /// <summary>Writes a line only if its category is one of `allowedCategories`.</summary>
    public static void LogWithCategory(string category, LogLevel level, string message)
    {
        // Stricter than `Log`: a line below the current level is dropped even if handlers would
        // take it. The set of categories starts empty, so nothing is written until one is added.
        if (level >= state.Level && IsAllowedCategory(category)) Log(level, message);
    }

    public static ISet<string> allowedCategories => state.AllowedCategories;
    public static bool IsAllowedCategory(string category) => allowedCategories.Contains(category);

    /// <summary>
    /// On the main thread in tick 120 this gives "M|120|", and on thread 7 it gives "T7|". The
    /// clock is read only on the main thread.
    /// </summary>
    static string GetLogPrefix() =>
        World.Current.IsMainThread ? $"M|{World.Current.Clock.Ticks}|" : $"T{System.Environment.CurrentManagedThreadId}|";

    /// <summary>Reports a condition that doesn't hold. Never stops the caller.</summary>
    public static void Assert(bool condition, string message = "")
    {
        if (condition) return;
        // Spaces in the message become underscores, so "no key" starts the text as
        // "[ASSERT]_no_key". The stack trace leaves out this method and begins with the caller.
        var text = $"{AssertPrefix}{message.Replace(' ', '_')}\n{new System.Diagnostics.StackTrace(1, true)}";
        // At level `Silent` the writer is skipped, but the handlers are still offered the text.
        if (state.Level <= LogLevel.Assert) state.Writer.Log(LogLevel.Assert, text);
        InvokeSendAllowedLog(LogLevel.Assert, text);
    }

    public static void SetStackTraceLogType(LogLevel level, StackTraceKind mode) => state.Writer.SetStackTraceLogType(level, mode);

    static void InitializeLogLevel() => state.Level = state.EnableLocalLog ? LogLevel.Verbose : LogLevel.Info;

    static void InvokeSendAllowedLog(LogLevel level, string text)
    {
        if (state.Allowed != null && !IsBlocked()) state.Allowed?.Invoke(level, text);
    }

    // Whether no line may be sent. To find out, the player's country and consent
    // are read, which may write lines, too: those are never sent.
    static bool IsBlocked()
    {
        // Without an initializer everything is blocked. `Checking` is true while this thread is
        // already asking, so a line written during the check counts as blocked instead of starting
        // the check again without end.
        if (state.Initializer is not { } initializer || state.Checking.Value) return true;
        state.Checking.Value = true;
        // The mark is cleared even if the initializer throws; otherwise this thread would never
        // send a line again.
        try { return initializer.IsDebuggerBlocked(); }
        finally { state.Checking.Value = false; }
    }

    static void OnLogCallbackHandler(LogLine line) => InvokeSendAllowedLog(LogLevelMethods.FromLogType(line.Kind), line.Text);

    sealed class State
    {
        public LogLevel Level = LogLevel.Info;
        public bool EnableLocalLog;
        public IDebuggerInitializer? Initializer;
        public readonly IDebuggerWriter Writer = new ConsoleDebuggerWriter();
        public readonly HashSet<string> AllowedCategories = [];
        public Action<LogLevel, string>? Allowed;
        /// <summary>
        /// One mark for each thread, so a check on one thread doesn't block lines from another.
        /// </summary>
        public readonly ThreadLocal<bool> Checking = new();
    }

    /// <summary>An interpolated text that is only put together if lines of the level `Debug` are written or sent.</summary>
    [InterpolatedStringHandler]
    public ref struct VerboseText
    {
        internal DefaultInterpolatedStringHandler Text;
        internal readonly bool IsHeard;

        public VerboseText(int literalLength, int formattedCount, out bool isHeard)
        {
            // If this is false, the compiler's code skips the appends and doesn't evaluate the
            // values in the braces. Those mustn't have effects that the game needs.
            isHeard = IsHeard = Debugger.IsHeard(LogLevel.Debug);
            Text = isHeard ? new DefaultInterpolatedStringHandler(literalLength, formattedCount) : default;
        }

        public void AppendLiteral(string value) => Text.AppendLiteral(value);
        public void AppendFormatted<T>(T value) => Text.AppendFormatted(value);
        public void AppendFormatted<T>(T value, string? format) => Text.AppendFormatted(value, format);
    }
}

public static class LogLevelMethods
{
    /// <summary>
    /// Not the exact reverse of `ToLogType`: a debug line becomes `LogKind.Log` and comes back as
    /// `Info`, and exceptions come back as `Assert`.
    /// </summary>
    public static LogLevel FromLogType(LogKind kind) => kind switch
    {
        LogKind.Error => LogLevel.Error,
        LogKind.Assert or LogKind.Exception => LogLevel.Assert,
        LogKind.Warning => LogLevel.Warning,
        _ => LogLevel.Info,
    };

    public static LogKind ToLogType(this LogLevel level) => level switch
    {
        LogLevel.Warning => LogKind.Warning,
        LogLevel.Error => LogKind.Error,
        LogLevel.Assert => LogKind.Assert,
        _ => LogKind.Log,
    };

    public static string ToPrefix(this LogLevel level) => level.ToString()[..1];
}

public sealed class ConsoleDebuggerWriter : IDebuggerWriter
{
    public void Log(LogLevel level, string text) => Engine.Log.Write(level.ToLogType(), text);
    /// <summary>
    /// `Verbose`, `Debug`, `Info` and `Silent` all map to `LogKind.Log`, so a mode set for one of
    /// them is set for that shared kind.
    /// </summary>
    public void SetStackTraceLogType(LogLevel level, StackTraceKind mode) => Engine.Log.SetStackTrace(level.ToLogType(), mode);
}
