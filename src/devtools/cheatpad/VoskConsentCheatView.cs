/*
 * Two tabs for the developers' pad, each with buttons that open windows of the game and, below
 * them, buttons that change the language. `CheatList.Make` builds both from a title, pairs of name
 * and action, and a list of languages. The consent tab derives its pairs from the values of
 * `WindowType`, whereas the account tab writes them out. A click runs the button's action and then
 * calls `Shortcut.StepAside`.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Consent;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>The developers' pad's tab that opens any of the consent windows, in any language.</summary>
public sealed class VoskConsentCheatView : Component
{
    /// <summary>
    /// The buttons keep this order; ten languages in three columns take four rows.
    /// </summary>
    public static IReadOnlyList<DeviceLanguage> languages { get; } =
    [
        DeviceLanguage.English, DeviceLanguage.Japanese, DeviceLanguage.Chinese, DeviceLanguage.German, DeviceLanguage.Russian,
        DeviceLanguage.French, DeviceLanguage.Spanish, DeviceLanguage.Portuguese, DeviceLanguage.Italian, DeviceLanguage.Korean,
    ];

    [Template(nameof(VoskConsentCheatView))]
    static SceneObject Layout()
    {
        // A new value of `WindowType` gets its button by itself, but it also needs a case in
        // `Show`, which otherwise throws when the button is clicked.
        var windows = Enum.GetValues<VoskConsentBehaviour.WindowType>().Select(static w => (w.ToString(), (Action)(() => ShowWindow(w))));
        return CheatList.Make("Consent", windows, languages).With(new VoskConsentCheatView(), new Recycler());
    }

    static VoskConsentBehaviour host => VoskConsentBehaviour.Instance;

    // Opens a window, unless another one still waits for an answer.
    static void ShowWindow(VoskConsentBehaviour.WindowType type)
    {
        // An open window is recognised as a child of the host's object, so any child at all blocks
        // the next window.
        if (host.Object.Children.Count > 0) Shortcut.Say("Answer the window that is open.");
        else Flow.Run(() => Show(type));
    }

    static Task Show(VoskConsentBehaviour.WindowType type) => type switch
    {
        VoskConsentBehaviour.WindowType.ConsentKR => host.ShowTOSKR(),
        // Players in the EU get the same window as the rest of the world: `BeginCmp` asks them about advertisements.
        VoskConsentBehaviour.WindowType.ConsentEU or VoskConsentBehaviour.WindowType.ConsentWorld => host.ShowTOSWorld(),
        VoskConsentBehaviour.WindowType.TargetingAds => host.ShowTargetingAds(),
        VoskConsentBehaviour.WindowType.ATT => host.ShowATTPrePrompt(),
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    };
}

/// <summary>The developers' pad's tab that opens the dialogs about deleting the account.</summary>
public sealed class AccountDeletionCheatView : Component
{
    static readonly DeviceLanguage[] languages = [DeviceLanguage.English, DeviceLanguage.Korean, DeviceLanguage.Japanese];

    [Template(nameof(AccountDeletionCheatView))]
    static SceneObject Layout() => CheatList.Make("AccountDeletion",
    [
        ("Consent", static () => Flow.Run(AccountDeletionHelper.Show)),
        ("Fail", static () => Flow.Run(static () => AccountDeletionHelper.ShowFailPopup(default))),
        ("Complete", static () => Flow.Run(AccountDeletionHelper.ShowCompleteAndQuitPopup)),
    ], languages).With(new AccountDeletionCheatView(), new Recycler());
}

/// <summary>Builds a tab of the pad with buttons that open windows, and below them buttons for languages.</summary>
static class CheatList
{
    const float Width = 616, Gap = 10, Height = 62;

    /// <summary>
    /// `windows` may be a lazy query, as the consent tab's is; it is run once, while the grid
    /// copies its buttons into `Children`.
    /// </summary>
    public static Element Make(string title, IEnumerable<(string Name, Action Clicked)> windows, IEnumerable<DeviceLanguage> languages) =>
        new()
        {
            Children =
            [
                new Column
                {
                    Top = 4, Width = Width, Spacing = Gap, Align = Align.Start,
                    Children =
                    [
                        new Label(title, TextStyle.Heading.At(24)) { Height = 30 },
                        Buttons(2, windows),
                        new Label("Language", TextStyle.Heading.At(24)) { Height = 40 },
                        Buttons(3, languages.Select(static l => (l.ToString(), (Action)(() => Speak(l))))),
                    ],
                },
            ],
        };

    static void Speak(DeviceLanguage language)
    {
        FindAndLocalizeAllText.SpeakEverywhere(language);
        Shortcut.Say($"These windows speak {language} now.");
    }

    /// <summary>
    /// The cells share the width that the gaps leave: two columns give (616 - 10) / 2 = 303 each,
    /// and three give (616 - 20) / 3, about 198.7. Changing `Width` or `Gap` therefore resizes the
    /// buttons of both tabs.
    /// </summary>
    static Grid Buttons(int columns, IEnumerable<(string Name, Action Clicked)> all) => new()
    {
        Columns = columns, Spacing = Gap,
        Cell = new((Width - (columns - 1) * Gap) / columns, Height),
        Children = [.. all.Select(static a => Button(a.Name, a.Clicked))],
    };

    static Button Button(string name, Action clicked) => new(name, ButtonStyle.Secondary)
    {
        TextSize = 22,
        Name = name,
        Clicked = () =>
        {
            // The action comes first, so if it throws, `StepAside` isn't reached. Windows are
            // started through `Flow.Run` and not awaited here, so the next line doesn't wait for
            // the player's answer.
            clicked();
            Shortcut.StepAside();
        },
    };
}
