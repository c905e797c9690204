/*
 * Plays the edited board on the game's single board object, which this canvas borrows during the
 * trial. The public Begin fetches that object, hides the editor and hooks the game's events, then
 * the private Begin starts a round from `sheet`, as does the button for another try. Events
 * refresh the labels until End unhooks them, quits the round and gives the board back.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>Lets the developer play the edited board as it is now. The result is neither stored nor reported.</summary>
sealed class LevelTrial : Canvas
{
    readonly Element editor;
    readonly Label name = new("", TextStyle.Number.At(26)) { Top = 22, Width = 400, ReadsTags = false };
    readonly Label moves = new("", TextStyle.Number.At(60)) { Width = 90 };
    readonly Label result = new("", TextStyle.Title.At(34)) { Bottom = 190 };
    readonly GoalWell goals = new(ground: PlayOverlay.Plate());
    List<LevelGoal> wanted = [];
    LevelSheet? sheet;
    SceneObject? home;

    public LevelTrial(Element editor)
    {
        this.editor = editor;
        (Order, Active, Name) = (20, false, "Trial");
        Add(name);
        Add(new Row
        {
            Top = 66, Spacing = 10,
            Children = [new Element { Width = 112, Height = 128, Children = [PlayOverlay.Plate(), moves] }, goals],
        });
        Add(result);
        Add(new Row
        {
            Bottom = 64, Spacing = 20,
            Children =
            [
                new Button("Again", ButtonStyle.Secondary) { Width = 200, Height = 92, Name = "Again", Clicked = Begin },
                new Button("Back to the editor") { Width = 330, Height = 92, TextSize = 30, Name = "EndTrial", Clicked = End },
            ],
        });
    }

    public bool IsOn => Active;

    static GameManager GM => GorvUtils.GM;

    public void Begin(LevelSheet sheet)
    {
        this.sheet = sheet;
        // While a trial is on, a further call only swaps the sheet and restarts. Borrowing again
        // would hook each handler twice and overwrite `home` with this canvas.
        if (!IsOn)
        {
            // The game has only one board. It's borrowed from the page on which levels are played.
            if (!GorvUtils.HasGM) BoardScene.Make(Parent);
            (home, Active, editor.Active) = (GM.Object.Parent, true, false);
            Parent!.Add(GM.Object);
            GorvRelay.OnPlayerMove += Update;
            GorvRelay.OnBoardStable += Update;
            GorvRelay.OnGameOver += OnGameOver;
        }
        Begin();
    }

    void Begin()
    {
        // Encoding and decoding gives the round a board of its own, so play can't alter the sheet
        // and each new try starts from the same state.
        var level = new Level(DataBuilder.Decode<Level.GameData>(DataBuilder.Encode(sheet!.Board)));
        Cameras.Main.Position = default;
        GM.Reset(level);
        GM.StartGame();
        (name.Text, result.Text, wanted) = (sheet.Name, "", LevelGoals.Of(level));
        Update();
    }

    void Update()
    {
        moves.Text = $"{GM.RemainMoves}";
        // A goal that was exceeded shows 0: a remainder of -2 becomes Math.Max(0, -2).
        goals.Show(wanted, static (slot, goal) => slot.UpdateUI(goal.Sprite, $"{Math.Max(0, goal.Remain())}"));
    }

    void OnGameOver(bool isWin, int grade, int score)
    {
        Update();
        result.Text = isWin ? $"Won with {grade} {(grade == 1 ? "star" : "stars")}, {score:N0} points" : "Lost";
        result.PunchScale(new Vector2(.15f), .4);
    }

    public void End()
    {
        // Makes a second call harmless, as `home` and the handlers are only valid while the trial
        // is on.
        if (!IsOn) return;
        // The handlers go before EndGame, so nothing raised by quitting can write a result here.
        GorvRelay.OnPlayerMove -= Update;
        GorvRelay.OnBoardStable -= Update;
        GorvRelay.OnGameOver -= OnGameOver;
        GM.EndGame(GAMEOVER_REASON.QUIT);
        home?.Add(GM.Object);
        (Active, editor.Active) = (false, true);
    }
}
