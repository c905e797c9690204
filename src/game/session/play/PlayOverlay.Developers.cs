using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Play;

/// <summary>Developers have a row of buttons below the boosters. It's made when one of them comes to a level, and for nobody else.</summary>
partial class PlayOverlay
{
    const float CheatWidth = 84, CheatHeight = 58;
    Element? cheatBtns;
    Button? dataSetButton;

    static PlayPage? page => PageManager.CurrentPage as PlayPage;

    void ShowCheats()
    {
        if (!Profile.IsEnableCheat)
        {
            if (cheatBtns != null) cheatBtns.Active = false;
            return;
        }
        if (cheatBtns == null)
        {
            cheatBtns = new Row
            {
                Bottom = 22, Spacing = 8, Name = "Cheats",
                Children =
                [
                    CheatButton("Edit", ButtonStyle.Secondary, static () => page?.CallEditScene()),
                    CheatButton("Fail", ButtonStyle.Danger, static () => page?.ForceFailGame()),
                    ClearButton(1, static () => page?.ForceClearGame1()),
                    ClearButton(2, static () => page?.ForceClearGame2()),
                    ClearButton(3, static () => page?.ForceClearGame()),
                ],
            };
            if (DataSetHandler.Instance.LevelSets.Length > 1)
                cheatBtns.Add(dataSetButton = new Button("", ButtonStyle.Secondary)
                {
                    Width = 150, Height = CheatHeight, TextSize = 16, Name = "DataSet",
                    Clicked = OnToggleDataSet,
                });
            root.Add(cheatBtns);
        }
        cheatBtns.Active = true;
        if (dataSetButton == null) return;
        dataSetButton.Enabled = DataSetHandler.IsABTesting;
        dataSetButton.Text = $"DataSet : {Root.GetPostfix()}\nDifficulty : {(GM.IsEasyProbabilityStep ? "Easy(cascade:+10%)" : "Normal")}";
    }

    static Button CheatButton(string text, ButtonStyle style, Action clicked) => new(text, style)
    {
        Width = CheatWidth, Height = CheatHeight, TextSize = 21, Name = text + "Level",
        Clicked = clicked,
    };

    static Button ClearButton(int stars, Action clicked)
    {
        var row = new Row { Bottom = 6 };
        for (var i = 0; i < stars; i++) row.Add(new Image("star-on") { Width = 24, Height = 24, TakesTouch = false });
        var plate = new Image("button-small-primary") { Stretch = true, TakesTouch = false };
        return new Button(new Element { Stretch = true, Children = [plate, row] })
        {
            Width = CheatWidth, Height = CheatHeight,
            Name = $"Clear{stars}",
            Clicked = clicked,
        };
    }

    void OnToggleDataSet()
    {
        dataSetButton!.Enabled = false;
        Engine.Flow.Run(this, async () =>
        {
            await DataSetHandler.Instance.ToggleAsync();
            page?.ChangeDataSet();
        });
    }
}
