/*
 * Shows the dialogs around deleting an account and around an ended session, and tells callers what
 * the player answered. Dialogs only report through callbacks; `AccountDeletionHelper.Show` and
 * `DialogStage.Tell` turn these into tasks that can be awaited. A `DialogStage` owns the canvas of
 * one flow: it hides the popup behind, builds and translates each dialog it's given, and undoes
 * all this when disposed. Enabled dialogs stand on a stack kept in the current world, so
 * `ClosePopup` can cancel the front one. Nothing here deletes the account itself.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Account;

/// <summary>
/// What `AccountDeletionHelper` needs to know of a popup on its stack in order to close it from
/// outside.
/// </summary>
public interface ICancelablePopup
{
    void Cancel();
}

/// <summary>A dialog about the account. It stands above the game's own popups, and nothing behind it can be used.</summary>
public abstract class AccountDialog : Dialog, ICancelablePopup
{
    /// <summary>
    /// Used both when the shade fades in and when it's lifted at the end, so that the brightness
    /// doesn't jump between the two.
    /// </summary>
    internal const float Darkness = .9f;
    const int InFront = 25000;

    /// <summary>Called when the player leaves the dialog by its close button or by Escape.</summary>
    public Action? OnDidClickClose { get; set; }

    /// <summary>
    /// Closes nothing by itself: whoever set `OnDidClickClose` must take the dialog away.
    /// </summary>
    public virtual void Cancel() => OnDidClickClose?.Invoke();

    protected override void OnEnable()
    {
        base.OnEnable();
        // Registered while enabled, so that a dialog which is hidden for the next step isn't the
        // one that `ClosePopup` cancels.
        AccountDeletionHelper.AddCancelablePopup(this);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        AccountDeletionHelper.RemoveCancelablePopup(this);
    }

    protected override void Leave() => Cancel();

    /// <summary>The canvas on which the dialogs of one flow stand.</summary>
    internal static Canvas Stage(string name) => new()
    {
        Name = name,
        Layer = SortingLayer.Popup,
        Order = InFront,
        Survives = true,
        Children = [new Shade()],
    };

    /// <summary>Puts a dialog's texts, found by their names, into the player's language.</summary>
    public static Action<Element>? Translate
    {
        // Kept in the world rather than in a static field, so another world starts without one. If
        // it's null, dialogs keep the texts written here.
        get => World.Current.Get<Translator>().Translate;
        set => World.Current.Get<Translator>().Translate = value;
    }

    sealed class Translator { public Action<Element>? Translate; }

    /// <summary>
    /// The title's label is named `name` + "Title", as in "DeletionTitle". Without `canClose`
    /// there's no close button, and the content must offer its own way out.
    /// </summary>
    protected PopupPanel Page(float height, string name, string title, bool canClose, params SceneObject[] content)
    {
        var panel = new PopupPanel(560, height) { Children = [Named(new Ribbon(title) { Top = -46 }, name + "Title"), .. content] };
        if (canClose) panel.Add(new CloseButton { Top = -26, Right = -20, Name = "CloseDialog", Clicked = Cancel });
        return panel;
    }

    protected static Label Text(string name, string text, float top, float size = 24) =>
        new(text, TextStyle.Body.At(size)) { Name = name, Top = top, Width = 460, Wraps = true };

    /// <summary>Names the label within a widget, so that `Translate` can find it.</summary>
    protected static T Named<T>(T widget, string name) where T : Element
    {
        // The widget must contain a label, or `First` throws. If there are several, only the first
        // gets the name.
        widget.GetAllInChildren<Label>().First().Name = name;
        return widget;
    }

    /// <summary>
    /// Builds the page, sets its handlers and attaches this dialog to it by `With`.
    /// `DialogStage.Add` calls it when the dialog is shown.
    /// </summary>
    public abstract Element Tree();
}

/// <summary>Says what a deletion takes with it. The player must tick both lines to go on.</summary>
public sealed class AccountDeletionConsentPopup : AccountDialog
{
    readonly CheckBox dataNoticeToggle = new() { Name = "DataNotice" }, subscribeNoticeToggle = new() { Name = "SubscribeNotice" };
    readonly Button agreeBtn = new("Next step", ButtonStyle.Danger) { Bottom = 34, Width = 300, Height = 88, Name = "AgreeDeletion" };

    public Action? OnDidClickAgree { get; set; }

    public override Element Tree()
    {
        dataNoticeToggle.Changed = subscribeNoticeToggle.Changed = _ => Refresh();
        agreeBtn.Clicked = () =>
        {
            // Asked again at the click, so that going on depends on the boxes themselves and not
            // on the button's state alone.
            if (IsAgreed) OnDidClickAgree?.Invoke();
        };
        // Both boxes start empty, so this disables the button before the page is seen.
        Refresh();
        return Page(560, "Deletion", "Delete account", true,
            Text("DeletionText", "This deletes your account and everything in this game. It can't be undone.", 86, 23),
            Notice(dataNoticeToggle, "DeletionData", "My levels, stars, coins and boosters are gone for good.", 176),
            Notice(subscribeNoticeToggle, "DeletionPurchases", "What I bought in the shop is gone as well.", 290),
            Named(agreeBtn, "DeletionGoOn")).With(this);
    }

    /// <summary>
    /// The box stands inside a card whose `ToggleCard` passes clicks on to it, so a tap on the
    /// words ticks it too.
    /// </summary>
    static Card Notice(CheckBox box, string name, string text, float top)
    {
        (box.Left, box.Width, box.Height) = (20, 56, 56);
        return new Card
        {
            Top = top, Width = 480, Height = 100,
            Children =
            [
                box,
                new Label(text, TextStyle.Body.At(22)) { Name = name, Left = 96, Right = 20, Wraps = true, Align = Align.Start },
            ],
        }.With(new ToggleCard(box));
    }

    bool IsAgreed => dataNoticeToggle.IsOn && subscribeNoticeToggle.IsOn;
    void Refresh() => agreeBtn.Enabled = IsAgreed;
}

/// <summary>Asks the player to type a word, so that nobody deletes their account by mistake.</summary>
public sealed class AccountDeletionConfirmPopup : AccountDialog
{
    const string Word = "DELETE";
    readonly TextField inputField = new()
    {
        Top = 206, Width = 420,
        OnlyLettersAndDigits = true, Limit = 16, KeepsFocus = true,
        Placeholder = "Type it here", Name = "DeletionWord",
    };
    /// <summary>
    /// Shown to the player and also compared with the input, so the word to type is the one on the
    /// screen.
    /// </summary>
    readonly Label confirmAnswer = new(Word, TextStyle.Heading.At(44)) { Top = 134 };
    readonly Button agreeBtn = new("Delete", ButtonStyle.Danger) { Bottom = 34, Width = 300, Height = 88, Name = "ConfirmDeletion" };

    public Action? OnDidClickAgree { get; set; }

    public override Element Tree()
    {
        inputField.Changed = text =>
        {
            // The field lets digits in, but they're taken out here: "DEL3ETE" becomes "DELETE".
            var letters = string.Concat(text.Where(char.IsAsciiLetter));
            // Written back only if something was dropped, so a text of letters alone is left as it
            // is and can't set off another change.
            if (letters != text) inputField.Text = letters;
            Refresh();
        };
        // While the field has the focus, Escape ends the input, so it's passed on from here to
        // close the dialog.
        inputField.Ended = (_, why) => { if (why == EditEnd.Escaped) Cancel(); };
        agreeBtn.Clicked = () =>
        {
            if (IsConfirmed) OnDidClickAgree?.Invoke();
        };
        Refresh();
        return Page(440, "Confirm", "Are you sure?", true,
            Text("ConfirmText", "To delete everything, type this word:", 80),
            confirmAnswer, inputField, Named(agreeBtn, "ConfirmDelete")).With(this);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        inputField.Focus();
    }

    /// <summary>
    /// Upper and lower case count: "delete" doesn't enable the button.
    /// </summary>
    bool IsConfirmed => inputField.Text == confirmAnswer.Text;
    void Refresh() => agreeBtn.Enabled = IsConfirmed;
}

/// <summary>Says something and has one button.</summary>
public abstract class AccountNotice(string title, string text, string button, GlintMood mood) : AccountDialog
{
    public Action? OnDidClickOk { get; set; }

    /// <summary>
    /// A notice has no answer but OK, so leaving it in another way counts as the same. Otherwise
    /// `DialogStage.Tell` would go on waiting.
    /// </summary>
    public override void Cancel() => OnDidClickOk?.Invoke();

    public override Element Tree()
    {
        // The names for translation come from the class, such as "AccountDeletionFailPopupText".
        // Renaming a subclass changes the names that `Translate` looks for.
        var name = GetType().Name;
        var ok = new Button(button)
        {
            Bottom = 34, Width = 280, Height = 88, Name = name + "OK",
            Clicked = () => OnDidClickOk?.Invoke(),
        };
        return Page(470, name, title, false,
            new Glint(130) { Top = 62, Mood = mood },
            Text(name + "Text", text, 214),
            Named(ok, name + "Button")).With(this);
    }
}

public sealed class AccountDeletionCompletePopup() : AccountNotice(
    "Account deleted",
    "Your account has been deleted. The game closes now. Next time you start from the beginning.",
    "Close game",
    GlintMood.Sad);

public sealed class AccountDeletionFailPopup() : AccountNotice(
    "Not deleted",
    "Your account couldn't be deleted. Nothing in this game has changed. Please try again later.",
    "OK",
    GlintMood.Worried);

public sealed class SessionExpiredQuitPopup() : AccountNotice(
    "Session expired",
    "Your account is in use elsewhere, or its session has ended. Your progress is saved. Please start the game again.",
    "Close game",
    GlintMood.Worried);

/// <summary>The dialogs before and after an account is deleted.</summary>
public static class AccountDeletionHelper
{
    /// <summary>
    /// Each world has its own stack, so popups of one don't turn up in another.
    /// </summary>
    static Stack<ICancelablePopup> CancelablePopups => World.Current.Get<State>().Open;

    /// <summary>Whether the player has agreed, in two steps.</summary>
    public static async Task<bool> Show()
    {
        // Answers use `TrySetResult`, so a second click or a late cancel is ignored instead of
        // throwing.
        var answered = new TaskCompletionSource<bool>();
        // Disposed when the answer is there or an exception leaves the method, which takes both
        // dialogs away.
        using var stage = new DialogStage("AccountDeletion/AccountDeletionConsentRoot");
        AccountDeletionConsentPopup consent = new() { OnDidClickClose = () => answered.TrySetResult(false) };
        var first = stage.Add(consent);
        consent.OnDidClickAgree = () =>
        {
            // Only hidden, not destroyed, so its ticks are still there if the player comes back
            // from the second step.
            first.Active = false;
            // Made anew for each visit, so the word has to be typed again.
            AccountDeletionConfirmPopup confirm = new() { OnDidClickAgree = () => answered.TrySetResult(true) };
            var second = stage.Add(confirm);
            // Closing the second step goes back to the first and answers nothing; only closing the
            // first one gives false.
            confirm.OnDidClickClose = () =>
            {
                second.Destroy();
                first.Active = true;
            };
        };
        return await answered.Task;
    }

    public static Task ShowFailPopup(ErrorReason error) => DialogStage.Tell(new AccountDeletionFailPopup());
    public static Task ShowCompleteAndQuitPopup() => DialogStage.Tell(new AccountDeletionCompletePopup());

    public static void ClosePopup()
    {
        // Only looks at the front popup, since it takes itself off the stack when it's disabled.
        // With none open, nothing happens.
        if (CancelablePopups.TryPeek(out var front)) front.Cancel();
    }

    public static void AddCancelablePopup(ICancelablePopup popup) => CancelablePopups.Push(popup);

    /// <summary>`popup` needn't be on top: when a whole `DialogStage` ends, one further down may go first.</summary>
    public static void RemoveCancelablePopup(ICancelablePopup popup)
    {
        // A stack is read from the top down, so the rest is reversed before it's pushed again: C,
        // B, A without B becomes A, C, and C is on top as before. `ToArray` must read it all
        // before `Clear`.
        var others = CancelablePopups.Where(p => p != popup).Reverse().ToArray();
        CancelablePopups.Clear();
        foreach (var other in others) CancelablePopups.Push(other);
    }

    sealed class State { public readonly Stack<ICancelablePopup> Open = []; }
}

public static class SessionExpiredHelper
{
    /// <summary>Saves the player's progress, tells them that their session has ended, and closes the game.</summary>
    public static async Task Show()
    {
        // Comes before the notice, since the player may end the game while it's still waiting for
        // an answer.
        Preferences.Flush();
        await DialogStage.Tell(new SessionExpiredQuitPopup());
        Phone.Current.Leave();
    }
}

/// <summary>The canvas for dialogs. It catches clicks beside them, and hides the popup behind, which could look out from under them.</summary>
sealed class DialogStage : IDisposable
{
    readonly Canvas canvas;
    /// <summary>
    /// Found before this stage adds its own canvas. It's null if no popup is open or it has no
    /// "Root" to hide, and then the stage just leaves it out.
    /// </summary>
    readonly Visual? behind = (PopupManager.CurrentPopup as Component)?.Object.Find("Root") as Visual;

    public DialogStage(string name)
    {
        World.Current.Add(canvas = AccountDialog.Stage(name));
        // The first child is the shade that `AccountDialog.Stage` puts there; it begins invisible
        // and fades in.
        canvas.Children[0].Opacity = 0;
        canvas.Children[0].FadeTo(AccountDialog.Darkness, .1);
        behind?.IsShown = false;
    }

    public Element Add(AccountDialog dialog)
    {
        var page = dialog.Tree();
        // Done before the page joins the canvas, so the player doesn't see the untranslated texts.
        AccountDialog.Translate?.Invoke(page);
        canvas.Add(page);
        VoskSoundHelper.Play("pop_up");
        // The caller can hide or destroy this one page while the stage and its shade stay.
        return page;
    }

    public static async Task Tell(AccountNotice notice)
    {
        var answered = new TaskCompletionSource();
        using var stage = new DialogStage(notice.GetType().Name);
        // Set before the notice is shown, so an answer can't come too early to be heard.
        notice.OnDidClickOk = () => answered.TrySetResult();
        stage.Add(notice);
        await answered.Task;
    }

    public void Dispose()
    {
        SceneObject.Destroy(canvas);
        Shade.Lift(canvas, new Shade { Opacity = AccountDialog.Darkness });
        // The popup may have been destroyed while the dialogs were open, so it's checked before
        // it's shown again.
        if (behind.Exists()) behind!.IsShown = true;
    }
}
