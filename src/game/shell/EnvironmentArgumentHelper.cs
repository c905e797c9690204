using Glintmoor.Engine;

namespace Glintmoor.Game.Shell;

/// <summary>Starts a tool in place of the game if the command line asks for it.</summary>
public interface IEnvironmentArgumentHandler
{
    /// <summary>The names in `arguments` are in lower case.</summary>
    bool IsValidArgument(Dictionary<string, string> arguments);

    /// <summary>Called at the moment at which the game would open its first page.</summary>
    void Activate(Dictionary<string, string> arguments);
}

/// <summary>Arguments of the command line such as "LevelEditor=21", and the tools that they start.</summary>
public static class EnvironmentArgumentHelper
{
    static State state => World.Current.Get<State>();

    public static bool HasValidHandler => state.Handlers.Exists(static h => h.IsValidArgument(state.Arguments));

    public static void StartApplication() => ParseArguments(World.Current.Options.Arguments);

    /// <summary>If a name comes twice, its last value counts. A value ends at a second "=".</summary>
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
