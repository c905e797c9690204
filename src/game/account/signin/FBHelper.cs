// Players never get here: the game uses the social network only to sign in, by `FacebookLoginBridge`.
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Account;

/// <summary>A user of the social network.</summary>
public sealed class FBUser
{
    /// <summary>
    /// Takes one user entry of a reply, already parsed from JSON. The picture's address lies two
    /// levels deeper, as in picture → data → url. If a level is missing or isn't a dictionary, an
    /// empty one stands in for it, so that `PictureURL` becomes "" instead of the constructor
    /// throwing.
    /// </summary>
    public FBUser(IReadOnlyDictionary<string, object?> user)
    {
        ID = Text(user, "id", "ID");
        Name = Text(user, "name", "Name");
        var picture = user.GetValueOrDefault("picture") as Dictionary<string, object?>;
        var data = picture?.GetValueOrDefault("data") as Dictionary<string, object?>;
        PictureURL = Text(data ?? [], "url", "Picture");
    }

    public string ID { get; }
    public string Name { get; }
    public string PictureURL { get; }

    /// <summary>The picture's file, or null until it was downloaded.</summary>
    public byte[]? Picture { get; private set; }

    /// <summary>
    /// Yields "" for a key that is missing or whose value isn't a string, so that the properties
    /// are never null. An id that came as the number 12 would thus end as "", after a failed
    /// assertion. `name` only serves the assertion's message.
    /// </summary>
    static string Text(IReadOnlyDictionary<string, object?> from, string key, string name)
    {
        var text = from.GetValueOrDefault(key) as string;
        Debugger.Assert(text != null, $"FBUser Initialize : {name} is missing");
        return text ?? "";
    }

    /// <summary>
    /// Looks for the picture in this object, then in the shared cache, and only then downloads it.
    /// The callback gets false if there's still none. `Picture` stays null then, so a later call
    /// tries again.
    /// </summary>
    public void RequestPicture(Action<bool>? callback) => Flow.Run(async () =>
    {
        // Each friends request builds new `FBUser` objects, so a picture loaded for an earlier
        // object of the same user is found only by its ID in the cache.
        Picture ??= FBHelper.GetPicture(this);
        if (Picture == null)
        {
            using var request = new WebRequest("GET", PictureURL).Send();
            await Wait.Until(() => request.IsDone);
            // An empty body counts as a failure, too. Otherwise it would be cached, and no later
            // call would download the picture.
            if (request is { Error: null, Reply.Length: > 0 }) FBHelper.CachePicture(this, Picture = request.Reply);
        }
        callback?.Invoke(Picture != null);
    });

    public override string ToString() => $"ID : {ID}, Name : {Name}, PictureURL : {PictureURL}";
}

public enum FB_ERROR_TYPE { NONE, NOT_REACHABLE, NOT_LOGINED, UNKNOWN }

/// <summary>The profiles of the player and their friends at the social network.</summary>
public static class FBHelper
{
    const string pictureSizeAPI = "picture.width(40).height(40)", Invitation = "Come and play with me on the moor!", Greeting = "Glintmoor";
    const string Present = "You've got present !", PresentData = "{\"type\":\"request\",\"item\":\"Bomb\"}";
    static readonly string[] permissions = ["user_friends,publish_actions,read_friendlists"];

    /// <summary>
    /// `text` is non-null only together with UNKNOWN, and is then the network's own error. `isOk`
    /// alone doesn't tell that a request was made: offline, but still logged in, callers get true
    /// with NOT_REACHABLE, so they must look at `error` as well.
    /// </summary>
    public delegate void Answer(bool isOk, FB_ERROR_TYPE error, string? text);

    static State state => World.Current.Get<State>();
    static ISocialNetwork network => OutsideServices.Current.SocialNetwork;

    public static FBUser? Me => state.Me;
    public static IReadOnlyList<FBUser> Friends => state.Friends;
    public static IReadOnlyList<FBUser> InvitableFriends => state.InvitableFriends;
    public static bool IsNetworkConnected => Reachability.Current.IsReachable;

    /// <summary>
    /// The cache is keyed by the user's ID and lives in the world's state, so it outlasts the
    /// `FBUser` objects that filled it.
    /// </summary>
    public static byte[]? GetPicture(FBUser user) => state.Pictures.GetValueOrDefault(user.ID);
    public static void CachePicture(FBUser user, byte[] picture) => state.Pictures[user.ID] = picture;

    /// <summary>
    /// Goes through up to three steps: reachability, initialization, sign-in. Initialization is
    /// skipped if it was done before, else the sign-in starts from its callback.
    /// </summary>
    public static void Login(Answer callback)
    {
        if (!IsNetworkConnected)
        {
            callback(network.IsLoggedIn, FB_ERROR_TYPE.NOT_REACHABLE, null);
            return;
        }
        if (network.IsInitialized)
        {
            SignIn(callback);
            return;
        }
        ScreenLock.Lock("Initializing...");
        network.Initialize(() =>
        {
            // Unlocks before going on, because `SignIn` may take a screen lock of its own, with a
            // different text.
            ScreenLock.Unlock();
            SignIn(callback);
        });
    }

    static void SignIn(Answer callback)
    {
        // Someone who is already logged in gets the answer at once, without a lock or a window.
        if (network.IsLoggedIn)
        {
            callback(true, FB_ERROR_TYPE.NONE, null);
            return;
        }
        ScreenLock.Lock("Signing...");
        network.LogIn(permissions, pass =>
        {
            ScreenLock.Unlock();
            if (pass == null || !network.IsLoggedIn) return;
            callback(true, FB_ERROR_TYPE.NONE, null);
            AnalyticsHelper.LogEvent("FB.Login", pass.UserId, "");
        });
    }

    public static void Logout()
    {
        network.LogOut();
        state.Me = null;
    }

    public static void RequestProfile(Answer callback) =>
        Ask("/me?fields=id,name," + pictureSizeAPI, callback, static reply => state.Me = new(reply.Content));
    public static void RequestFriends(Answer callback) =>
        Ask("/me/friends?fields=id,name," + pictureSizeAPI, callback, static reply => state.Friends = GetUsers(reply));
    public static void RequestInvitableFriends(Answer callback) =>
        Ask("/me/invitable_friends?fields=id,name," + pictureSizeAPI, callback, static reply => state.InvitableFriends = GetUsers(reply));
    public static void RequestPresents(Answer callback) => Ask("/me/apprequests", callback, static _ => { });

    public static void SendAppInvitations(IReadOnlyList<string> to, Answer callback) => Send(Invitation, to, "", callback);
    public static void SendPresent(IReadOnlyList<string> to, Answer callback) => Send(Present, to, PresentData, callback);

    /// <summary>
    /// If `CanAsk` refuses, it has already answered the caller, so nothing more may be called here.
    /// Otherwise `Finish` gives the answer when the reply comes.
    /// </summary>
    static void Ask(string path, Answer callback, Action<SocialReply> take)
    {
        if (CanAsk(callback)) network.Get(path, reply => Finish(reply, callback, take));
    }

    static void Send(string message, IReadOnlyList<string> to, string data, Answer callback)
    {
        if (CanAsk(callback)) network.Send(Greeting, message, to, data, reply => Finish(reply, callback, static _ => { }));
    }

    /// <summary>
    /// True means that the callback wasn't called and the request may go out. False means that it
    /// was called with the reason. A missing connection is reported before a missing login.
    /// </summary>
    static bool CanAsk(Answer callback)
    {
        if (IsNetworkConnected && network.IsLoggedIn) return true;
        var reason = IsNetworkConnected ? FB_ERROR_TYPE.NOT_LOGINED : FB_ERROR_TYPE.NOT_REACHABLE;
        callback(!IsNetworkConnected && network.IsLoggedIn, reason, null);
        return false;
    }

    /// <summary>
    /// Runs `take` before the callback, so that a callback can already read the new `Me`, `Friends`
    /// or `InvitableFriends`. After an error `take` is skipped and the former profiles stay.
    /// </summary>
    static void Finish(SocialReply reply, Answer callback, Action<SocialReply> take)
    {
        if (reply.Error == null) take(reply);
        else Debugger.Warning(reply.Error);
        callback(reply.Error == null, reply.Error == null ? FB_ERROR_TYPE.NONE : FB_ERROR_TYPE.UNKNOWN, reply.Error);
    }

    /// <summary>
    /// A reply whose "data" is missing or no list gives an empty list, so callers needn't check for
    /// null.
    /// </summary>
    public static IReadOnlyList<object?> GetData(SocialReply reply)
    {
        Debugger.Assert(reply.Error == null, "GetData : the answer has an error.");
        Debugger.Assert(reply.Content.ContainsKey("data"), "GetData : Invaild Format");
        return reply.Content.GetValueOrDefault("data") as List<object?> ?? [];
    }

    /// <summary>
    /// Entries that aren't dictionaries are left out, so the result can be shorter than the reply's
    /// list.
    /// </summary>
    public static List<FBUser> GetUsers(SocialReply reply) =>
        [.. GetData(reply).OfType<Dictionary<string, object?>>().Select(static u => new FBUser(u))];

    sealed class State
    {
        public FBUser? Me;
        public List<FBUser> Friends = [], InvitableFriends = [];
        public readonly Dictionary<string, byte[]> Pictures = [];
    }
}
