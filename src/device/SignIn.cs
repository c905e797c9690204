/*
 * Signs a player in by a typed name and remembers the result for later starts.
 * SignInForDevelopment serves as social network and as machine account, and both roles read the
 * same `player`. SignIn shows a SignInCard, sends the accepted name through Ask and, on success,
 * sets `player` and stores it in Secrets; LogOut clears both. The card answers at most once, with
 * a name or with null.
 */
using System.Text;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Device;

public enum SignInEnd { Succeeded, Cancelled, Failed }

/// <summary>The account with which the player uses this machine.</summary>
public interface IMachineAccount
{
    /// <summary>
    /// The defaults let an account implement only what it has: SignInForDevelopment leaves IdToken
    /// and ServerAuthCode empty this way.
    /// </summary>
    bool IsAvailable => false;
    string Email => "";
    string Id => "";
    string IdToken => "";
    string ServerAuthCode => "";
    string DisplayName => "";

    /// <summary>`answered` is called once, with the reason if it failed.</summary>
    void SignIn(Action<SignInEnd, string> answered) => answered(SignInEnd.Failed, "This machine has no account to sign in with.");
    void SignOut() { }
    void SetDebugMode(bool isOn) { }
}

/// <summary>
/// Lives on the interface's defaults, so SignIn answers Failed before it even returns.
/// </summary>
sealed class NoMachineAccount : IMachineAccount;

/// <summary>Lets developers sign in by a name ("--sign-in"): the same name is the same player in every game that talks to the same services.</summary>
public sealed class SignInForDevelopment(string url) : ISocialNetwork, IMachineAccount
{
    const string Name = "Moorgate", Key = "Device.SignIn";

    sealed record Reply(string? result, string? reason, string? id, string? displayName, string? picture);

    /// <summary>
    /// Read once, at construction, so a stored player counts as logged in without asking the
    /// service.
    /// </summary>
    Reply? player = Secrets.Get(Key) is { Length: > 0 } text ? Json.Read<Reply>(text) : null;

    public bool IsAvailable => true;
    public string DisplayName => Name;
    public bool IsInitialized { get; private set; }
    public bool IsLoggedIn => player != null;
    public SocialPass? Pass => player is { id: { } id } ? new(id, id) : null;

    public void Initialize(Action done)
    {
        IsInitialized = true;
        done();
    }

    public void ActivateApp() { }
    public void SetDataProcessingOptions(string[] options, int country, int state) { }

    /// <summary>
    /// Drops how the sign-in ended and passes only the pass, which is null as long as no player is
    /// known.
    /// </summary>
    public void LogIn(IReadOnlyList<string> permissions, Action<SocialPass?> answered) => SignIn((_, _) => answered(Pass));

    public void LogOut()
    {
        player = null;
        Secrets.Set(Key, null);
    }

    /// <summary>Answers what the game asks about the player and their friends.</summary>
    public void Get(string path, Action<SocialReply> answered) => Flow.Run(async () =>
    {
        // The first match wins, so the order matters: "me/friends?fields=picture" goes to the
        // service as a question about friends. "me?fields=picture" lacks the "picture?" and gets
        // the whole profile from the last branch.
        if (player == null) answered(new("Nobody has signed in.", ""));
        else if (path.Contains("friends")) answered(await Ask("/Friends", new { player.id }));
        else if (path.Contains("picture?")) answered(new(null, Json.Write(new { data = new { url = player.picture ?? "" } })));
        else if (path.Contains("apprequests")) answered(new(null, Json.Write(new { data = Array.Empty<object>() })));
        else
        {
            var picture = new { data = new { url = player.picture ?? "" } };
            answered(new(null, Json.Write(new { player.id, name = player.displayName, picture })));
        }
    });

    /// <summary>
    /// Nothing leaves the machine: the answer just names the recipients, as if the message had
    /// reached them.
    /// </summary>
    public void Send(string title, string message, IReadOnlyList<string> to, string data, Action<SocialReply> answered) =>
        answered(new(null, Json.Write(new { to })));

    /// <summary>
    /// Explicit, because the public DisplayName is the network's name, while the account's is the
    /// player's.
    /// </summary>
    string IMachineAccount.Email => player == null ? "" : $"{player.id}@example.org";
    string IMachineAccount.Id => player?.id ?? "";
    string IMachineAccount.DisplayName => player?.displayName ?? "";

    public void SignIn(Action<SignInEnd, string> answered) => World.Current.Add(new SignInCard(Name, name => Flow.Run(async () =>
    {
        if (name == null)
        {
            answered(SignInEnd.Cancelled, "");
            return;
        }
        var reply = await Ask("/SignIn", new { name });
        var found = reply.Error == null ? Json.Read<Reply>(reply.Text) : null;
        // Sets the field and stores the same reply in one step. A reply without success or without
        // an id leaves both as they were.
        if (found is { result: "success", id.Length: > 0 }) Secrets.Set(Key, Json.Write(player = found));
        answered(player == null ? SignInEnd.Failed : SignInEnd.Succeeded, reply.Error ?? found?.reason ?? "");
    })).Screen);

    public void SignOut() => LogOut();

    /// <summary>
    /// A failed request doesn't throw for its error but returns it in the reply, so callers look at
    /// Error before they read the text.
    /// </summary>
    async Task<SocialReply> Ask(string path, object question)
    {
        var body = Encoding.UTF8.GetBytes(Json.Write(question));
        using var request = new WebRequest("POST", url + path, body, [new("Content-Type", "application/json")]).Send();
        await Wait.Until(() => request.IsDone);
        return new(request.Error, request.ReplyText);
    }
}

/// <summary>Asks for a name, in front of everything. `answered` gets null if the player closes it.</summary>
sealed class SignInCard : Dialog
{
    const int InFront = 30000;
    readonly TextField name = new() { Top = 150, Width = 420, Limit = 20, Placeholder = "Your name", Name = "SignInName" };
    readonly Button accept = new("Sign in") { Bottom = 34, Width = 280, Height = 84, Name = "SignInOK", Enabled = false };
    readonly Action<string?> answered;
    /// <summary>
    /// Keeps `answered` to a single call, as Close can be reached by button, by Enter and by
    /// destruction.
    /// </summary>
    bool isClosed;

    public SignInCard(string place, Action<string?> answered)
    {
        this.answered = answered;
        accept.Clicked = Accept;
        name.Changed = text => accept.Enabled = !string.IsNullOrWhiteSpace(text);
        name.Ended = (_, end) =>
        {
            if (end == EditEnd.Entered) Accept();
        };
        Screen = new Canvas
        {
            Name = "SignIn", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
            Children =
            [
                new Shade { Opacity = .8f },
                new PopupPanel(520, 370)
                {
                    Children =
                    [
                        new Ribbon(place) { Top = -46 },
                        new Label("Who are you?", TextStyle.Body.At(26)) { Top = 88 },
                        name,
                        accept,
                        new CloseButton { Top = -26, Right = -20, Name = "CloseSignIn", Clicked = Leave },
                    ],
                },
            ],
        }.With(this);
    }

    public SceneObject Screen { get; }

    protected override void OnStart() => name.Focus();

    void Accept()
    {
        // Enter gets here even while the button is disabled, so the text is checked again: " Ann "
        // closes with "Ann", while blanks only bring back the focus.
        if (name.Text.Trim() is { Length: > 0 } text) Close(text);
        else name.Focus();
    }

    protected override void Leave() => Close(null);

    protected override void OnDestroy()
    {
        // If something else destroys the card, whoever waits still gets null, unless the world's
        // root is no longer active.
        if (World.Root.IsActive) Leave();
    }

    void Close(string? text)
    {
        if (isClosed) return;
        // Must be set before Destroy: that can lead through OnDestroy back to here, and null would
        // be answered ahead of the name.
        isClosed = true;
        SceneObject.Destroy(Screen);
        answered(text);
    }
}
