using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

/// <summary>What developers do to a level. It ends as if it had been played.</summary>
public sealed partial class PlayPage
{
    [Cheat("Edit this level")]
    public void CallEditScene()
    {
        if (IsOver) return;
        Shortcut.StepAside();
        PageManager.Change("LevelEditorPage", currentLevel);
    }

    [Cheat("Fail")]
    public void ForceFailGame() => Force(GAMEOVER_REASON.MOVE, 0, 0);

    [Cheat("Clear with 1 star")]
    public void ForceClearGame1() => Force(GAMEOVER_REASON.NONE, 1, 1111);

    [Cheat("Clear with 2 stars")]
    public void ForceClearGame2() => Force(GAMEOVER_REASON.NONE, 2, 6666);

    [Cheat("Clear with 3 stars")]
    public void ForceClearGame() => Force(GAMEOVER_REASON.NONE, 3, 123456);

    // True if the level hasn't begun or is over already. Then the developer is told so.
    static bool IsOver
    {
        get
        {
            if (GM.State is GORV_GAMESTATE.PLAY or GORV_GAMESTATE.PAUSE) return false;
            Shortcut.Say(GM.State == GORV_GAMESTATE.PENDING ? "The level hasn't begun." : "The level is over.");
            return true;
        }
    }

    static void Force(GAMEOVER_REASON reason, int grade, int score)
    {
        if (IsOver) return;
        Shortcut.StepAside();
        GM.EndGame(reason);
        GorvRelay.FireOnGameOver(grade > 0, grade, score);
    }

    /// <summary>The same place in another set of levels.</summary>
    public void ChangeDataSet() => ResetGame(DataManager.BaseTheme.levels[Math.Min(currentLevel.Index, DataManager.MaxLevel - 1)]);
}
