/*
 * Joins the help buttons of the game's screens to an ISupport service. Help keeps three delegates
 * in the current World's State; the constructor of HelpShiftManager fills them, and until then
 * calls to Help do nothing. The manager adds facts about the player and hands each call on to
 * OutsideServices.Current.Support. HelpPages is such a service, which shows a page in the game or
 * opens the one on the web. Push tokens and messages also pass through the manager.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Support;

/// <summary>What the game's screens call when the player wants help. `HelpShiftManager` sets what happens then.</summary>
public static class Help
{
    static State state => World.Current.Get<State>();

    public static Action? OnShowHelp { set => state.ShowHelp = value; }
    public static Action? OnShowContact { set => state.ShowContact = value; }
    public static Action<string, string>? OnSetCustomMetaData { set => state.SetCustomMetaData = value; }

    public static void ShowHelp() => state.ShowHelp?.Invoke();
    public static void ShowContact() => state.ShowContact?.Invoke();
    public static void SetCustomMetaData(string metaKey, string metaValue) => state.SetCustomMetaData?.Invoke(metaKey, metaValue);

    sealed class State
    {
        public Action? ShowHelp, ShowContact;
        public Action<string, string>? SetCustomMetaData;
    }
}

/// <summary>Opens the support's pages, and passes on what the support needs to know about the player.</summary>
[SendInterface(typeof(IModuleContext))]
public sealed class HelpShiftManager : IModuleContext
{
    readonly Dictionary<string, string> customMetaData = [];
    /// <summary>
    /// The last token that came before Initialize; an earlier one is overwritten.
    /// </summary>
    string receivedToken = "";
    bool isInstalled;

    /// <summary>
    /// Looked up at each use, so the delegates set in the constructor don't hold on to one service.
    /// </summary>
    static ISupport support => OutsideServices.Current.Support;

    public HelpShiftManager()
    {
        var messages = OutsideServices.Current.PushMessages;
        messages.TokenReceived += RegisterToken;
        messages.MessageReceived += OnMessageReceived;
        Help.OnShowHelp = () => support.ShowHelp(Facts());
        Help.OnShowContact = () => support.ShowContact(Facts());
        Help.OnSetCustomMetaData = (key, value) => customMetaData[key] = value;
    }

    public void Initialize()
    {
        var table = PlatformContext.ConfigurationTable;
        support.Install(table.helpshift_appid ?? "", table.helpshift_domain ?? "");
        // Set only after Install, so a token that arrives during it is still kept and then passed
        // on by the next line.
        isInstalled = true;
        if (receivedToken.Length > 0) support.RegisterToken(receivedToken);
    }

    public void RegisterToken(string token)
    {
        if (isInstalled) support.RegisterToken(token);
        else receivedToken = token;
    }

    static void OnMessageReceived(PushMessage message)
    {
        // Messages without an origin, or with another one, are ignored.
        if (message.Data.GetValueOrDefault("origin") == "helpshift") support.Take(message.Data);
    }

    /// <summary>
    /// Refreshes two facts at each call, overwriting what SetCustomMetaData may have stored under
    /// these names. It returns the manager's own dictionary and no copy, so facts set later also
    /// show up in one that a receiver has kept.
    /// </summary>
    Dictionary<string, string> Facts()
    {
        customMetaData["vid"] = Profile.VID;
        customMetaData["agreed_ad_targeting_time"] = Platform.Platform.GetTargetingAdsAgreedTime();
        return customMetaData;
    }
}

/// <summary>The game's own help page. If there's a support page on the web, it has a link to that.</summary>
public sealed class HelpPages : ISupport
{
    static string? SupportPage => ServiceSettings.Get("support_page");

    /// <summary>
    /// A page needs no installation, token or message, so these three do nothing.
    /// </summary>
    public void Install(string appId, string domain) { }
    public void RegisterToken(string token) { }
    public void Take(IReadOnlyDictionary<string, string> message) { }
    public void ShowHelp(IReadOnlyDictionary<string, string> facts) => Phone.Current.Read(Page(facts));

    public void ShowContact(IReadOnlyDictionary<string, string> facts)
    {
        if (SupportPage is { } page) NativeInterface.OpenURL(page);
        else ShowHelp(facts);
    }

    static ReadingMatter Page(IReadOnlyDictionary<string, string> facts)
    {
        // There must be a page named "help", as null isn't handled here.
        var page = ConsentPages.Read("help")!;
        // One line for each fact, such as "vid: 42", without the empty ones. It's put together
        // when the page opens, so the copied text shows the facts of that moment.
        var told = string.Join('\n', facts.Where(static f => f.Value.Length > 0).Select(static f => $"{f.Key}: {f.Value}"));
        // The word before the bar names the entry in Actions below, so the two must be spelled
        // alike.
        var text = page.Text.Replace("{kinds}", KindsMet.Text) + """

            ## For whoever helps you
            They may ask for the numbers of your account and of this installation, how much memory your system has, and whether you buy much or little.
            > CopyFacts | Copy them
            """;
        // Put before the help text, and only with a support page. The "Support" action is in the
        // dictionary either way, but without this link the page's added text doesn't lead to it.
        if (SupportPage != null) text = "## Ask us\nNo answer below? Write to us.\n> Support | Write to us\n" + text;
        return page with
        {
            Text = text,
            Actions = new Dictionary<string, Action>
            {
                ["CopyFacts"] = () =>
                {
                    Phone.Current.Clipboard = told;
                    MessageBoxAnim.Show("Copied!", 1000, 50);
                },
                ["Support"] = static () => NativeInterface.OpenURL(SupportPage!),
            },
        };
    }
}
