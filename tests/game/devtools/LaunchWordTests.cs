using Glintmoor.Engine;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Devtools;

public class LaunchWordTests
{
    [Fact]
    public void A_tool_hears_of_a_start_that_names_it()
    {
        using var world =
            new World(new() { Arguments = ["Glintmoor", "LEVELEDITOR=21", "leveleditor=Twenty=2", "=nobody", "--developer"] });
        world.Run(static () =>
        {
            EnvironmentArgumentHelper.StartApplication();
            Assert.False(EnvironmentArgumentHelper.HasValidHandler);
            Handler editor = new("leveleditor"), other = new("rungroup");
            EnvironmentArgumentHelper.AddHandler(other);
            Assert.False(EnvironmentArgumentHelper.HasValidHandler);
            EnvironmentArgumentHelper.AddHandler(editor);
            Assert.True(EnvironmentArgumentHelper.HasValidHandler);
            EnvironmentArgumentHelper.ActivateHandler();
            Assert.Equal(["Twenty"], editor.Heard);
            Assert.Empty(other.Heard);
        });
    }

    sealed class Handler(string name) : IEnvironmentArgumentHandler
    {
        public readonly List<string> Heard = [];
        public bool IsValidArgument(Dictionary<string, string> arguments) => arguments.ContainsKey(name);
        public void Activate(Dictionary<string, string> arguments) => Heard.Add(arguments[name]);
    }
}
