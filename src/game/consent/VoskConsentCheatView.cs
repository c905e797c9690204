/*
 * Builds two developer panels, one for the consent windows and one for the dialogs about deleting
 * an account. Each Layout hands CheatList.Make a title, named actions and its languages, and
 * attaches its own view to the result. Window buttons start their action through Flow.Run, and
 * language buttons call SpeakEverywhere, so the language is chosen apart from the window.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;

namespace Glintmoor.Game.Consent;

/// For developers: every window at once, in every language.
public sealed class VoskConsentCheatView : Component
{
    public static IReadOnlyList<DeviceLanguage> languages { get; } =
    [
        DeviceLanguage.English, DeviceLanguage.Japanese, DeviceLanguage.Chinese, DeviceLanguage.German, DeviceLanguage.Russian,
        DeviceLanguage.French, DeviceLanguage.Spanish, DeviceLanguage.Portuguese, DeviceLanguage.Italian, DeviceLanguage.Korean,
    ];

    /// <summary>
    /// The buttons come from the enum itself, so a new WindowType gets one without a change here.
    /// It also needs a case in ShowWindow, or its click ends in the ArgumentOutOfRangeException.
    /// </summary>
    [Template(nameof(VoskConsentCheatView))]
    static SceneObject Layout() => CheatList.Make("Consent",
        Enum.GetValues<VoskConsentBehaviour.WindowType>().Select(static w => (w.ToString(), (Action)(() => ShowWindow(w)))), languages).With(new VoskConsentCheatView());

    /// <summary>
    /// ConsentEU and ConsentWorld share one window, so their two buttons do the same.
    /// </summary>
    static void ShowWindow(VoskConsentBehaviour.WindowType type) => Flow.Run(() => VoskConsentBehaviour.Instance is var host ? type switch
    {
        VoskConsentBehaviour.WindowType.ConsentKR => host.ShowTOSKR(),
        VoskConsentBehaviour.WindowType.ConsentEU or VoskConsentBehaviour.WindowType.ConsentWorld => host.ShowTOSWorld(),
        VoskConsentBehaviour.WindowType.TargetingAds => host.ShowTargetingAds(),
        VoskConsentBehaviour.WindowType.ATT => host.ShowATTPrePrompt(),
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    } : Task.CompletedTask);
}

/// The same for the dialogs about the account.
public sealed class AccountDeletionCheatView : Component
{
    static readonly DeviceLanguage[] languages = [DeviceLanguage.English, DeviceLanguage.Korean, DeviceLanguage.Japanese];

    [Template(nameof(AccountDeletionCheatView))]
    static SceneObject Layout() => CheatList.Make("AccountDeletion",
    [
        ("Consent", static () => Flow.Run(AccountDeletionHelper.Show)),
        ("Fail", static () => Flow.Run(static () => AccountDeletionHelper.ShowFailPopup(default))),
        ("Complete", static () => Flow.Run(AccountDeletionHelper.ShowCompleteAndQuitPopup)),
    ], languages).With(new AccountDeletionCheatView());
}

/// Things to open on the left, languages on the right.
static class CheatList
{
    /// <summary>
    /// Both columns fit the panel's width: 260 + 20 + 260 is 540 of 600.
    /// </summary>
    public static Element Make(string title, IEnumerable<(string Name, Action Clicked)> windows, IEnumerable<DeviceLanguage> languages) => new PopupPanel(600, 900)
    {
        Children =
        [
            new Ribbon(title) { Top = -46 },
            new Row
            {
                Top = 80, Spacing = 20, Align = Align.Start,
                Children = [Column(windows), Column(languages.Select(static l => (l.ToString(), (Action)(() => FindAndLocalizeAllText.SpeakEverywhere(l)))))],
            },
        ],
    };

    /// <summary>
    /// Ten languages take 10 * 66 + 9 * 8 = 732, which with the row's top of 80 ends at 812 of the
    /// panel's 900. An eleventh still fits, a twelfth doesn't.
    /// </summary>
    static Column Column(IEnumerable<(string Name, Action Clicked)> all) => new()
    {
        Spacing = 8,
        Children = [.. all.Select(static a => new Button(a.Name, ButtonStyle.Secondary) { Width = 260, Height = 66, TextSize = 24, Name = a.Name, Clicked = a.Clicked })],
    };
}
