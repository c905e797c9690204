/*
 * Asks a question with two buttons and returns the answer as a nullable bool. Ask opens the popup
 * by its class name and waits, Enter copies the texts from the argument into the controls, and
 * each button closes the popup with its own value, which ends the wait.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A question with two answers: false for the green button, true for the red one, and null if the player closes the popup.</summary>
public sealed class CommonTwoButtonPopup : BasePopupHandler
{
    /// <summary>
    /// Hides the inherited property of the same name, which is why Enter has to write base.Param to
    /// reach the argument.
    /// </summary>
    public new sealed record Param(string title, string message, string greenButtonText, string redButtonText);

    readonly Ribbon title = new("");
    readonly Label message = new("", TextStyle.Body.At(26) with { IsEnglish = true }) { Top = 74, Width = 440, Height = 130 };
    readonly Button greenBtn = new("") { Width = 206, Height = 88, TextSize = 32, Name = "Green" };
    readonly Button redBtn = new("", ButtonStyle.Danger) { Width = 206, Height = 88, TextSize = 32, Name = "Red" };

    public CommonTwoButtonPopup()
    {
        greenBtn.Clicked = static () => PopupUtility.Close(false);
        redBtn.Clicked = static () => PopupUtility.Close(true);
    }

    /// <summary>
    /// A result that isn't a bool becomes null through `as`, so callers must tell null from false
    /// where the difference matters.
    /// </summary>
    public static async Task<bool?> Ask(Param question) => await PopupUtility.ShowAsync(nameof(CommonTwoButtonPopup), question) as bool?;

    public override SceneObject Tree() =>
        Page(520, 330, title, true, message, new Row { Bottom = 34, Height = 88, Spacing = 18, Children = [redBtn, greenBtn] });

    protected override void Enter()
    {
        // Works only if the popup was opened with a Param; with no argument, reading the texts
        // throws.
        var asked = (Param)base.Param!;
        (title.Text, message.Text, greenBtn.Text, redBtn.Text) = (asked.title, asked.message, asked.greenButtonText, asked.redButtonText);
    }
}
