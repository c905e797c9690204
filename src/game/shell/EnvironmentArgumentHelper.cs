using Glintmoor.Engine;

namespace Glintmoor.Game.Shell;

/// Turns a start into that of a tool.
public interface IEnvironmentArgumentHandler
{
    /// Names are in small letters.
    bool IsValidArgument(Dictionary<string, string> arguments);

    /// In place of the first page.
    void Activate(Dictionary<string, string> arguments);
}

/// Words of the command line like "LevelEditor=21", and who answers to them.
public static class EnvironmentArgumentHelper
{
    static State state => World.Current.Get<State>();

    public static bool HasValidHandler => state.Handlers.Exists(static h => h.IsValidArgument(state.Arguments));

    public static void StartApplication() => ParseArguments(World.Current.Options.Arguments);

    /// The last of a name counts. A value ends at a second "=".
    public static void ParseArguments(IEnumerable<string> arguments)
    {
        foreach (var argument in arguments)
        {
            var pieces = argument.Split('=');
            state.Arguments[pieces[0].ToLowerInvariant()] = pieces.Length > 1 ? pieces[1] : "";
        }
    }

    public static void AddHandler(IEnvironmentArgumentHandler handler) => state.Handlers.Add(handler);

    public static void ActivateHandler()
    {
        foreach (var handler in state.Handlers.ToArray())
            if (handler.IsValidArgument(state.Arguments)) handler.Activate(state.Arguments);
    }

    sealed class State
    {
        public readonly Dictionary<string, string> Arguments = new(StringComparer.Ordinal);
        public readonly List<IEnvironmentArgumentHandler> Handlers = [];
    }
}
