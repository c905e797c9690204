/*
 * Shows the popups around signing in: the choice between two saves, the result, and the offer to
 * sign in or out. Tree lays out the elements, which are kept in fields so that Enter can fill them
 * with the current values. DataConflictResolver asks the choice popup and acts on its answer.
 * Clicks in the login popup start work that ends in DataSyncManager.QuitPopupWithResult, which
 * shows the result and, once that is closed, closes the login popup too if it's then the current
 * one.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;

namespace Glintmoor.Game.Account;

/// <summary>
/// The account's numbers come first, then the device's. All four are ints, so the compiler won't
/// notice if they're swapped, and the player would then choose by the wrong numbers.
/// </summary>
public sealed record DataSyncChoicePopupParam(int serverLevel, int serverCoin, int localLevel, int localCoin);

/// <summary>
/// Shows two saves side by side. Answers true to keep this device's, false for the account's, or null if the player closes it.
/// The other save is lost then, so the one with fewer levels needs a second, slower click.
/// </summary>
public sealed class DataSyncChoicePopup : Popup<DataSyncChoicePopup, DataSyncChoicePopupParam, bool?>
{
    const string Which = "You have another save.\nWhich one would you like to keep?";
    readonly Label serverLevelText = Number(), serverCoinText = Number(), localLevelText = Number(), localCoinText = Number();
    readonly Label question = new("", TextStyle.Body.At(24)) { Top = 76, Width = 460 };
    readonly Button server = Keep("SyncServer"), local = Keep("SyncLocal");

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree() => Page(540, 560, new Ribbon("Two saves"), true,
        question,
        new Row
        {
            Top = 166, Height = 360, Spacing = 20,
            Children =
            [
                Save("icon_save", "Your account", serverLevelText, serverCoinText, server),
                Save("icon-home", "This game", localLevelText, localCoinText, local),
            ],
        });

    static Label Number() => new("", TextStyle.Heading.At(32));

    /// <summary>
    /// Both clicks of a confirmation land on the same button, so a quick double click has to count
    /// as one. Otherwise it would run through the warning unread.
    /// </summary>
    static Button Keep(string name) => new("Keep") { Bottom = 20, Width = 190, Height = 80, Name = name, TakesDoubleAsOne = true };

    static Card Save(string icon, string name, Label level, Label coins, Button keep) => new()
    {
        Width = 236, Height = 360,
        Children =
        [
            new Image(icon) { Top = 22, Width = 84, Height = 84, KeepsAspect = true, TakesTouch = false },
            new Label(name, TextStyle.Heading.At(24)) { Top = 112 },
            new Element { Top = 152, Height = 44, Children = [level] },
            new Row
            {
                Top = 202, Height = 48, Spacing = 8,
                Children = [new Image("coin01") { Width = 40, Height = 40, TakesTouch = false }, coins],
            },
            keep,
        ],
    };

    protected override void Enter()
    {
        serverLevelText.Text = $"Lvl {Question.serverLevel}";
        localLevelText.Text = $"Lvl {Question.localLevel}";
        serverCoinText.Text = $"{Question.serverCoin:n0}";
        localCoinText.Text = $"{Question.localCoin:n0}";
        // Question and buttons are set afresh, because AskAgain may have changed them.
        question.Text = Which;
        // Each button gets the other save's levels minus its own. With 40 levels in the account
        // and 25 here, the account's button gets -15 and this game's gets 15, so only the latter
        // warns.
        Offer(server, false, Question.localLevel - Question.serverLevel);
        Offer(local, true, Question.serverLevel - Question.localLevel);
    }

    // behind: by how many levels the other save is ahead
    void Offer(Button keep, bool isLocal, int behind)
    {
        (keep.Text, keep.Style) = ("Keep", behind > 0 ? ButtonStyle.Secondary : ButtonStyle.Primary);
        // Only levels decide whether a warning comes. With equal levels both buttons answer at
        // once, even if the coins differ.
        keep.Clicked = behind > 0 ? () => AskAgain(keep, isLocal, behind) : () => Answer(isLocal);
    }

    /// <summary>
    /// Changes only the clicked button. The other one keeps its text and action, so the player can
    /// still turn to the other save.
    /// </summary>
    void AskAgain(Button keep, bool isLocal, int behind)
    {
        // A difference of 1 reads "1 level", one of 15 reads "15 levels".
        question.Text = $"You would lose {behind:n0} level{(behind == 1 ? "" : "s")}.\nAre you sure?";
        (keep.Text, keep.Style) = ("I'm sure", ButtonStyle.Danger);
        // Replaces the action that led here, so the next click answers instead of asking again.
        keep.Clicked = () => Answer(isLocal);
    }
}

/// <summary>Tells how signing in or out has ended.</summary>
public sealed class DataSyncResultPopup : Popup<DataSyncResultPopup, DataSyncResultPopupParam, bool>
{
    readonly Ribbon titleText = new("");
    readonly Label descriptionText = new("", TextStyle.Body.At(24)) { Top = 214, Width = 400, Wraps = true };
    readonly Image icon = new() { Top = 64, Width = 140, Height = 140, KeepsAspect = true, TakesTouch = false };

    /// <summary>
    /// OK does the same as closing the popup. QuitPopupWithResult only waits for the end and
    /// doesn't use the answer.
    /// </summary>
    public override SceneObject Tree() => Page(480, 420, titleText, true, icon, descriptionText,
        new Button("OK") { Bottom = 30, Width = 220, Height = 84, Name = "OK", Clicked = OnClickClose });

    protected override void Enter()
    {
        var (result, type) = Question;
        titleText.Text = GetTitleText(result);
        // The name is empty if there's no bridge for this type. The text for a failure doesn't use
        // it.
        descriptionText.Text = GetDescriptionText(result, DataSyncManager.NameOf(type));
        icon.Sprite = Sprites.Find(DataSyncManager.GetLoginSpriteName(result, type));
    }

    /// <summary>
    /// Signing out counts as a success too, so only FAIL gets the other title.
    /// </summary>
    static string GetTitleText(DataSyncResultType result) => result == DataSyncResultType.FAIL ? "Try Again" : "Success";

    static string GetDescriptionText(DataSyncResultType result, string name) => result switch
    {
        DataSyncResultType.CONNECTED => $"You've successfully signed in to {name}",
        DataSyncResultType.DISCONNECTED => $"You've successfully signed out of {name}",
        _ => "Please check your internet connection and try again.",
    };
}

/// <summary>Lets the player sign in or, once they have, sign out.</summary>
public sealed class DataSyncLoginPopup : Popup<DataSyncLoginPopup>
{
    readonly Ribbon title = new("");
    readonly Label description = new("", TextStyle.Body.At(24)) { Top = 214, Width = 400, Wraps = true };
    readonly Image icon = new() { Top = 64, Width = 140, Height = 140, KeepsAspect = true, TakesTouch = false };
    readonly Button facebookButton, appleButton, signOutButton;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public DataSyncLoginPopup()
    {
        // "Connect" is only a first text. Enter calls Show, which replaces it with the name of the
        // service, while the sign-out button keeps its own.
        facebookButton = Choice("Connect", "ConnectFacebook", () => ProcessConnect(LoginBridge.TYPE.FACEBOOK));
        appleButton = Choice("Connect", "ConnectApple", () => ProcessConnect(LoginBridge.TYPE.APPLE));
        signOutButton = Choice("Sign out", "SignOut", OnClickSignOut, ButtonStyle.Danger);
    }

    static Button Choice(string text, string name, Action clicked, ButtonStyle style = ButtonStyle.Primary) =>
        new(text, style) { Width = 340, Height = 84, Name = name, Clicked = clicked };

    public override SceneObject Tree() => Page(480, 470, title, true, icon, description,
        new Column { Bottom = 30, Spacing = 14, Children = [facebookButton, appleButton, signOutButton] });

    protected override void Enter()
    {
        // Read anew on each entry, since the same popup serves both directions. Texts, icon and
        // buttons all follow from this state.
        var isSignedIn = TorvaneHelper.IsSocialLoggedIn;
        title.Text = isSignedIn ? "Sign out" : "Sign in";
        description.Text = isSignedIn
            ? $"Do you want to disconnect from {DataSyncManager.NameOf(TorvaneHelper.LoggedInType)}? Your progress will no longer be saved."
            : "Sign in to save your progress and continue playing on any device!";
        // The picture shows what the popup offers, not the present state, hence the negation:
        // "img_fb" for a player who is signed out, "img_fb_disconnect" for one who is signed in.
        icon.Sprite = Sprites.Find(DataSyncManager.GetPlatformSpriteName(!isSignedIn));
        Show(facebookButton, LoginBridge.TYPE.FACEBOOK);
        Show(appleButton, LoginBridge.TYPE.APPLE);
        signOutButton.Active = isSignedIn;
    }

    static void Show(Button button, LoginBridge.TYPE type)
    {
        button.Active = CanShowLoginButton(type);
        button.Text = DataSyncManager.NameOf(type);
    }

    /// <summary>
    /// Once the player is signed in, both of these buttons are hidden and only the one to sign out
    /// is left. Before that, a service shows up only where the platform supports it.
    /// </summary>
    static bool CanShowLoginButton(LoginBridge.TYPE type) =>
        !TorvaneHelper.IsSocialLoggedIn && TorvaneHelper.IsCurrentPlatformSupported(type);

    static void ProcessConnect(LoginBridge.TYPE type) => Flow.Run(() => DataSyncManager.ProcessSocialLogin(type));

    static void OnClickSignOut() => Flow.Run(static async () =>
    {
        // Taken before signing out, so that the result can still name the service that the player
        // has left.
        var type = TorvaneHelper.LoggedInType;
        await TorvaneHelper.SocialLogout();
        // An IOException while loading the user id is only logged, so the player still gets to see
        // that signing out worked. Other exceptions would end the flow before the result.
        await DataSyncManager.Quietly(UserIdManager.Instance.LoadUserId);
        DataSyncManager.QuitPopupWithResult(new(DataSyncResultType.DISCONNECTED, type));
    });

    public override void OnClickClose()
    {
        // Does nothing while another popup, such as the result, is the current one.
        if (PopupManager.CurrentPopup == this) base.OnClickClose();
    }

    /// <summary>Offers the popup once in the lobby.</summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            // Must open at once rather than be queued. A queued popup might not be open yet when
            // the wait below first checks, and the flow would go on without it.
            if (!DataSyncManager.TryShowDataSyncPopup(queue: false)) return FlowResult.WorkNothing;
            // Holds the lobby's flow until the player is done, whether they signed in or just
            // closed the popup.
            await Wait.Until(static () => !PopupHelper.IsPopupOpen(nameof(DataSyncLoginPopup)));
            return FlowResult.GoToNext;
        }

        /// <summary>
        /// The offer belongs to entering the page, so continuing has nothing to do and doesn't use
        /// the parameter.
        /// </summary>
        public Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter) => Task.FromResult(FlowResult.WorkNothing);
    }
}
