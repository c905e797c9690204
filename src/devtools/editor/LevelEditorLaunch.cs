using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>Handles the argument "LevelEditor=21", which starts the game in the editor with that level.</summary>
public sealed class LevelEditorLaunch : LevelEditorEnvironmentArgumentHandler
{
    public override void Activate(Dictionary<string, string> arguments)
    {
        var levels = DataManager.BaseTheme.levels;
        var number = int.TryParse(arguments["leveleditor"], out var wanted) ? Math.Clamp(wanted, 1, levels.Length) : 1;
        PageManager.Change(
            LevelTexts.Current == null ? "LevelPage" : nameof(LevelEditorPage),
            LevelTexts.Current == null ? null : levels[number - 1]);
    }
}
