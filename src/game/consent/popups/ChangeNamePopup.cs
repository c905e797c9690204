/*
 * Lets the player type a name, confirm it, and save it in the player database. Enter starts in
 * Input mode; OK checks the name with FaultOf and turns to Confirm, where Back returns to typing
 * and Yes saves through Set. AskNameless decides whether to open the popup at all, and can hand
 * the team's name straight to Set. The popup's answer is true only if saving has worked.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Consent.Popups;

/// <summary>Asks for the name that other players see: it's typed first, and then confirmed. Answers whether the player has set one.</summary>
public sealed class ChangeNamePopup : Popup<ChangeNamePopup, bool>
{
    enum Mode { Input, Confirm }

    /// <summary>
    /// Both ends are allowed: 15 characters pass and 16 don't. The placeholder and the messages in
    /// FaultOf repeat these numbers in words, so they have to change together.
    /// </summary>
    const int Least = 3, Most = 15;

    // Seconds after a refusal in which the player isn't asked again, as several races may end together.
    const double Grace = 15;

    readonly Ribbon titleField = new("");
    readonly Label description = new("", TextStyle.Body.At(23)) { Top = 76, Width = 450, Wraps = true };
    readonly TextField inputField = new()
    {
        Top = 166, Width = 468,
        KeepsFocus = true, Placeholder = "at least 3 characters needed", Name = "PlayerName",
    };
    readonly Button okButton = new("OK") { Bottom = 34, Width = 220, Height = 88, Name = "OK" };
    readonly Button backButton = new("Back", ButtonStyle.Secondary) { Width = 200, Height = 88, Name = "Back" };
    readonly Button confirmButton = new("Yes") { Width = 200, Height = 88, Name = "Confirm" };
    readonly Row choice;

    public static string PopupName => nameof(ChangeNamePopup);
    public static void Queue() => PopupManager.Queue(PopupName);
    public static new void Show() => PopupManager.Show(PopupName);

    static string TeamName => Teams.Service.TeamDBController.Instance.GetVantle().MyUserName;

    /// <summary>
    /// Negative infinity makes the time since the last refusal infinite, so the first question is
    /// never held back.
    /// </summary>
    sealed class Refusal { public double At = double.NegativeInfinity; }

    /// <summary>Asks players who haven't set a name yet. If the player has a name in their team, it's taken without a question or a check.</summary>
    public static async Task AskNameless()
    {
        var (clock, refusal) = (World.Current.Clock, World.Current.Get<Refusal>());
        // After a refusal at second 100, calls are ignored until second 115. A failed save counts
        // as a refusal too, as the popup then also answers false.
        if (TeamDBController.Instance.MyData.NameChangeCount > 0 || clock.RealTime - refusal.At < Grace) return;
        // Not awaited: if it fails, the next call tries again.
        if (!string.IsNullOrEmpty(TeamName)) _ = Flow.Run(static () => Set(TeamName));
        else if (!await Ask()) refusal.At = clock.RealTime;
    }

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public ChangeNamePopup()
    {
        choice = new Row { Bottom = 34, Spacing = 18, Children = [backButton, confirmButton] };
        inputField.Changed = _ => okButton.Enabled = inputField.Text.Length >= Least;
        inputField.Ended = (_, why) =>
        {
            // The Enter key obeys the button's state, so a name that's too short can't be sent by
            // the keyboard either.
            if (why == EditEnd.Escaped) OnEscape();
            else if (why == EditEnd.Entered && okButton.Enabled) OnClickOk();
        };
        okButton.Clicked = OnClickOk;
        backButton.Clicked = () => Turn(Mode.Input);
        confirmButton.Clicked = () => Flow.Run(this, OnClickConfirm);
    }

    public override SceneObject Tree() => Page(520, 400, titleField, true, description, inputField, okButton, choice);

    /// <summary>
    /// Clears the text before turning, because Turn sets the OK button by the length of the text.
    /// </summary>
    protected override void Enter()
    {
        inputField.Text = "";
        Turn(Mode.Input);
    }

    /// <summary>
    /// Sets everything that differs between the modes, so that either can follow the other. The
    /// typed text is kept, and Back lets the player correct it instead of starting anew.
    /// </summary>
    void Turn(Mode mode)
    {
        var isInput = mode == Mode.Input;
        titleField.Text = isInput ? "What's your name?" : "Confirm your name";
        description.Text = "You can't change it after setting it\n"
            + (isInput ? "Enter your name:" : "Do you want to set it to this name?");
        inputField.IsReadOnly = !isInput;
        (okButton.Active, choice.Active) = (isInput, !isInput);
        // Removes the message about the last name.
        UIVolidateText.Unsay();
        okButton.Enabled = inputField.Text.Length >= Least;
        if (isInput) inputField.Focus();
        else inputField.Blur();
    }

    /// <summary>Returns why a name can't be used, or null if it can.</summary>
    public static string? FaultOf(string name)
    {
        if (name.Length < Least) return "At least 3 characters needed!";
        if (!name.All(char.IsAsciiLetterOrDigit)) return "Only English and Digits are supported";
        if (name.Length > Most) return "Name has to be less than 16 characters!";
        // The lists are compared with the whole name in lower case: "Bob7" is looked up as "bob7".
        // So a key with a capital letter would never match, and a listed word inside a longer name
        // doesn't count. The whitelist wins over the blacklist.
        var key = name.ToLowerInvariant();
        var isAllowed = SorvikManager.Instance.GetData<WhiteList>().Any(w => w.key == key)
            || !SorvikManager.Instance.GetData<Blacklist>().Any(b => b.key == key);
        return isAllowed ? null : "Invalid name.";
    }

    void OnClickOk()
    {
        // Null from FaultOf means that the name can be used.
        if (FaultOf(inputField.Text) is not { } fault)
        {
            Turn(Mode.Confirm);
            return;
        }
        Tell(fault);
        inputField.Focus();
    }

    // Shows a message that floats up from the "OK" button.
    void Tell(string message)
    {
        // If the pool has no item to give, the message is left out, but OnClickOk still gives the
        // focus back to the field.
        if (Pool.GetItem<UIVolidateText>(nameof(UIVolidateText), Panel) is not { } text) return;
        text.Object.Position = okButton.Position;
        text.Init(message, new(0, 100), 3);
    }

    async Task OnClickConfirm()
    {
        var isSet = false;
        ScreenLock.Lock(true);
        // The lock is released even if saving throws, or the screen would stay locked.
        try { isSet = await Set(inputField.Text); }
        finally { ScreenLock.Unlock(); }
        // Every failure gets this one message, whatever the error code was. The popup is answered
        // in either case.
        if (!isSet) MessageBoxAnim.Show("Network is unstable.\nPlease try after a while.", 2000, 50);
        Answer(isSet);
    }

    /// <summary>
    /// Without a user id it fails at once and asks nothing of the database. Otherwise an existing
    /// user is renamed and a missing one is created with the name. It doesn't call FaultOf, so a
    /// caller that needs the check has to make it first.
    /// </summary>
    static async Task<bool> Set(string name)
    {
        var (players, id) = (TeamDBController.Instance, UserIdManager.Instance.GetCurrentUserId());
        var result = id == null ? new DBResult(DBErrorCode.NoInternetConnection)
            : players.IsMyUserExist() ? await players.ChangeName(id, name)
            : await players.CreateUser(id, name);
        if (result.error != DBErrorCode.None) return false;
        // Only marked after the database has accepted the name.
        PlayerName.IsCustom = true;
        return true;
    }
}
