/*
 * Lets the player type a name, checks it at each change and hands it to the TeamDBController. Ask
 * opens the popup with a suggestion and waits for the result. Enter fills the field, and Validate
 * switches the OK button and the error text. OnClickOk starts the change of name and closes the
 * popup with the trimmed name, which Ask returns. If the argument is true, isForce hides the close
 * button and makes CanEscape refuse.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Asks for the name that teammates see. The popup's argument is a name to start with, or true if the player has to choose one.</summary>
public sealed class InputNamePopup : BasePopupHandler
{
    public enum ValidateResult { OK, BadWord, Occupied, TooShort }

    /// <summary>
    /// ValidateName checks Least against the trimmed text, while Most is the limit of the text
    /// field.
    /// </summary>
    const int Least = 3, Most = 15;

    readonly TextField inputField = new()
    {
        Top = 124, Width = 420,
        Limit = Most, KeepsFocus = true, Placeholder = "Your name", Name = "TeamUserName",
    };
    readonly Label errorMessage = new("", TextStyle.Body.At(20).In("#c01f4a")) { Top = 204, Width = 440, Height = 28 };
    readonly Button okButton = new("OK") { Bottom = 34, Width = 220, Height = 88, Name = "OK" };
    bool isForce;

    public InputNamePopup()
    {
        inputField.Changed = _ => Validate();
        // Enter counts as a click on OK only while the button is enabled, or it would let an
        // invalid name through.
        inputField.Ended = (_, why) =>
        {
            if (why == EditEnd.Escaped) OnEscape();
            else if (why == EditEnd.Entered && okButton.Enabled) okButton.Click();
        };
        okButton.Clicked = OnClickOk;
    }

    /// <summary>Returns the player's choice, or "" if they closed the popup. A name that they have chosen elsewhere in the game is suggested.</summary>
    public static async Task<string> Ask()
    {
        // The long name is needed because TeamDBController alone means another class here. Without
        // a custom name the argument is null: the field starts empty and the popup can be closed.
        var known = PlayerName.IsCustom ? Account.Realtime.Drumond.TeamDBController.Instance.MyData.Name : null;
        return await PopupUtility.ShowAsync(nameof(InputNamePopup), known) as string ?? "";
    }

    public override SceneObject Tree() => Page(520, 360, new Ribbon("What's your name?"), true,
        new Label("Your teammates see it. It can't be changed later.", TextStyle.Body.At(21)) { Top = 76, Width = 450 },
        inputField, errorMessage, okButton);

    protected override void Enter()
    {
        isForce = Param is true;
        if (Object.Find("Root")?.Find("Close") is { } quitButton) quitButton.Active = !isForce;
        inputField.Text = Param as string ?? "";
        // Checks the starting text too, so that OK is disabled for an empty field before anything
        // is typed.
        Validate();
    }

    public override void OnDidEnter(object? param)
    {
        base.OnDidEnter(param);
        inputField.Focus();
    }

    protected override bool CanEscape() => !isForce && base.CanEscape();

    /// <summary>
    /// Bad words are tested first, so a short one is reported as BadWord. Spaces around the name
    /// don't count: " ab " is TooShort.
    /// </summary>
    public static ValidateResult ValidateName(string value) =>
        BadWordFilter.IsContainBadWord(value) ? ValidateResult.BadWord
            : value.Trim().Length < Least ? ValidateResult.TooShort
            : ValidateResult.OK;

    void Validate()
    {
        var result = ValidateName(inputField.Text);
        okButton.Enabled = result == ValidateResult.OK;
        errorMessage.Text = result switch
        {
            ValidateResult.OK => "",
            ValidateResult.TooShort => "At least three characters needed!",
            _ => "Invalid name. Please type another one.",
        };
    }

    void OnClickOk()
    {
        // ValidateName only measured the trimmed text; the field still has the spaces.
        var name = inputField.Text.Trim();
        inputField.Blur();
        // Isn't awaited, so the caller may get the name before the change is done.
        _ = TeamDBController.Instance.ChangeNameAsync(name);
        PopupUtility.Close(name);
    }
}
