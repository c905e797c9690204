using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Levels;

/// <summary>Lets a designer play a level's text with the mouse, and shows its name, moves and goals.</summary>
public static class TryOut
{
    /// <summary>Returns why a level's text can't be played, or null.</summary>
    public static string? FaultIn(string file)
    {
        using var world = new World();
        try { return world.Run(() => LevelText.Read(file)).Errors is { Count: > 0 } errors ? string.Join('\n', errors) : null; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return e.Message; }
    }

    /// <summary>Begins anew after each game, and reads the file again for it.</summary>
    public static void Show(string file)
    {
        const double pause = 2;
        var manager = BoardScene.Make();
        var name = new Label("", TextStyle.Number.At(26)) { Top = 34 };
        var moves = new Label("", TextStyle.Number.At(64)) { Width = 120 };
        var well = new GoalWell(ground: PlayOverlay.Plate());
        World.Current.Add(new Canvas { Order = -100, Children = [new EveningMoor()] });
        World.Current.Add(new Canvas { Order = 10, Children = [name, new Row { Top = 74, Spacing = 10, Children = [moves, well] }] });
        List<LevelGoal> goals = [];
        var told = "";
        GorvRelay.OnPlayerMove += Update;
        GorvRelay.OnBoardStable += Update;
        GorvRelay.OnGameOver += (isWin, grade, score) =>
        {
            Update();
            name.Text = $"{(isWin ? "Won" : "Lost")}: {grade} stars, {score} points";
            TweenVerbs.Later(pause, Begin);
        };
        Begin();

        void Begin()
        {
            if (FaultIn(file) is { } fault)
            {
                // Looks again until the designer has mended the text.
                if (fault != told) Log.Error(told = fault);
                TweenVerbs.Later(pause, Begin);
                return;
            }
            told = "";
            var text = LevelText.Read(file);
            var level = new Level(text.Board);
            manager.Reset(level);
            manager.StartGame();
            name.Text = text.Name;
            goals = LevelGoals.Of(level);
            Update();
        }

        void Update()
        {
            moves.Text = $"{manager.RemainMoves}";
            well.Show(goals, static (slot, goal) => slot.UpdateUI(goal.Sprite, $"{Math.Max(0, goal.Remain())}"));
        }
    }
}
