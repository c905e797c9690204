/*
 * Keeps a local picture of the player's team in step with the team service and hands it to the
 * screens. `Initialize` connects the handlers and starts `Follow`, a loop that waits for network
 * and account and then calls `UpdateMyInfoAsync`; its `Refresh` loads the member and then the
 * team, writes both into `vantle` and `TeamData`, and raises the notifiers. Two counters retire
 * what is outdated: `run` for the loop, `refreshes` for single loads. `Clear` stops the loop and
 * undoes the subscriptions, after which `Initialize` may be called again. Questions about other
 * teams go through small caches with an expiry time.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using static Glintmoor.Game.Teams.Service.DBErrorCode;

namespace Glintmoor.Game.Teams.Service;

/// <summary>
/// The player's team, its chat, and the teams that they have asked to join. Follows the team service and the chat, and tells the
/// screens about each change.
/// </summary>
public sealed partial class TeamDBController : Singleton<TeamDBController>, IApplicationEventListener
{
    sealed class Notifiers
    {
        const float Delay = .1f;
        public readonly ThrottleAction<List<ChatMessage>> Chat = new(Delay, hurries: true);
        public readonly ThrottleAction<User, Team> MyData = new(Delay, hurries: true);
        public readonly ThrottleAction<bool> Connection = new(Delay, hurries: true);
        public Action? SocketConnected, SocketDisconnected;
    }

    /// <summary>
    /// Belongs to the current `World` and not to the controller, so handlers can be added before
    /// `Initialize` and outlast `Clear`.
    /// </summary>
    static Notifiers notifiers => World.Current.Get<Notifiers>();
    public static ThrottleAction<List<ChatMessage>> OnMyChatValueChanged => notifiers.Chat;
    public static ThrottleAction<User, Team> OnMyDataValueChanged => notifiers.MyData;
    public static ThrottleAction<bool> OnConnectionChanged => notifiers.Connection;
    public static event Action OnSocketConnectedAction
    {
        add => notifiers.SocketConnected += value;
        remove => notifiers.SocketConnected -= value;
    }
    public static event Action OnSocketDisconnectedAction
    {
        add => notifiers.SocketDisconnected += value;
        remove => notifiers.SocketDisconnected -= value;
    }

    /// <summary>
    /// Real seconds between two attempts to load the team.
    /// </summary>
    const double Patience = 3;
    List<string> pendingTeamIdList = [];
    /// <summary>
    /// `isOutdated` is set by `Miss` and cleared by a successful `Refresh` or by `Clear`; while it
    /// is set, `Follow` keeps trying.
    /// </summary>
    bool socketConnecting, localInitialized, wantsLine, isOutdated;
    /// <summary>
    /// A `Follow` or `Refresh` remembers its number and gives way once the counter has moved on.
    /// </summary>
    int run, refreshes;
    /// <summary>
    /// The newest load, whose result the overtaken ones return as their own.
    /// </summary>
    Task<bool>? latest;
    Vantle? vantle;
    /// <summary>
    /// The default value lies before any current time, so assigning `default` makes a cache expire
    /// at once.
    /// </summary>
    DateTime teamInfoCachingExpiredTime, teamListCachingExpiredTime;
    Team cachedTeamInfo = new();
    TeamList cachedTeamList = new([]);

    /// <summary>
    /// Replaced as a whole when the team changes, so a reader who keeps a reference has the state
    /// of that moment.
    /// </summary>
    public Team TeamData { get; private set; } = new();
    public List<ChatMessage> Chats { get; private set; } = [];
    public TeamDBTestOption TestOption { get; set; } = new();
    public int callbackOrder => 0;

    /// <summary>Whether the network can be reached.</summary>
    public bool IsConnected { get; private set; }

    /// <summary>Whether the service has told which team the player is in, if any.</summary>
    public bool IsKnown { get; private set; }

    public bool IsOpen => vantle?.IsOpen == true;
    public bool Initialized => localInitialized && TorvaneHelper.IsReady;
    public bool IsTeamDBValid => IsConnected && Initialized;
    public bool IsSocketConnected => QarnChatServerConnector.Connected;
    public User MyData => vantle?.GetUserData() ?? new();
    public bool HasTeam => !string.IsNullOrWhiteSpace(TeamData.UId);
    public bool IsMyUserExist => !string.IsNullOrWhiteSpace(vantle?.MyUserName);
    public bool IsPendingTeamId(string teamId) => pendingTeamIdList.Contains(teamId);
    /// <summary>
    /// Returns an empty message instead of null if there is no request, so callers test its `UId`.
    /// </summary>
    public ChatMessage GetHeartMessage(string? userId) => Chats.Find(c => c.Type == ChatType.HeartRequest && c.SenderId == userId) ?? new();
    /// <summary>
    /// Without a player this is a fresh object at each call, good for reading defaults; changes to
    /// it are lost.
    /// </summary>
    public Vantle GetVantle() => vantle ?? new();
    public string GetTeamBadgeSpriteKey(int badgeIndex) => GetVantle().GetTeamBadgeSpriteKey(badgeIndex);
    public string GetTeamCreatePriceText() => GetVantle().GetTeamCreatePriceText();
    public string GetUnlockText() => GetVantle().GetUnlockText();

    /// <summary>The player's own entry among their team's members.</summary>
    public TeamMember? Me => vantle?.MyUserId is { } id ? TeamData.Members?.GetValueOrDefault(id) : null;

    // ---- From the start to the end ----

    /// <summary>Starts the controller. Further calls do nothing until `Clear`.</summary>
    public void Initialize(Vantle vantle)
    {
        // A second run would subscribe the handlers twice, and each event would be handled double.
        if (localInitialized) return;
        this.vantle = vantle;
        QarnTeamServerConnector.Init(vantle);
        QarnChatServerConnector.Init(vantle);
        GlobalNetworkChecker.SetCheckerWithEngineDefault(5, 2, 600);
        QarnChatServerConnector.OnlineHeartReceived += OnOnlineHeartReceived;
        QarnChatServerConnector.OfflineHeartReceived += OnOfflineHeartReceived;
        QarnChatServerConnector.KickedRequested += OnKickedRequested;
        QarnChatServerConnector.TeamInvited += OnTeamInvited;
        QarnChatServerConnector.ChatMessageAdded += OnChatMessageAdded;
        QarnChatServerConnector.ChatMessageDeleted += OnChatMessageRemoved;
        QarnChatServerConnector.ChatMessageListUpdated += OnChatMessageListUpdated;
        QarnChatServerConnector.HeartCountRaised += OnHeartCountRaised;
        QarnChatServerConnector.SocketStatusChanged += OnSocketStatusChanged;
        GlobalNetworkChecker.OnNetworkStateChanged += NetworkStateChanged;
        ApplicationEventHelper.AddListener(this);
        localInitialized = true;
        // Gives this loop its number. The first start makes `run` 1, `Clear` makes it 2 so that
        // loop 1 ends, and the next start goes on with 3.
        var own = ++run;
        Flow.Run(() => Follow(own));
    }

    public void Clear()
    {
        if (!localInitialized) return;
        // Ends `Follow` at its next check of `own`; an `await` it is in isn't cut short.
        run++;
        // Has to mirror the subscriptions in `Initialize`: a handler left here would run twice
        // after the next start.
        GlobalNetworkChecker.OnNetworkStateChanged -= NetworkStateChanged;
        QarnChatServerConnector.OnlineHeartReceived -= OnOnlineHeartReceived;
        QarnChatServerConnector.OfflineHeartReceived -= OnOfflineHeartReceived;
        QarnChatServerConnector.KickedRequested -= OnKickedRequested;
        QarnChatServerConnector.TeamInvited -= OnTeamInvited;
        QarnChatServerConnector.ChatMessageAdded -= OnChatMessageAdded;
        QarnChatServerConnector.ChatMessageDeleted -= OnChatMessageRemoved;
        QarnChatServerConnector.ChatMessageListUpdated -= OnChatMessageListUpdated;
        QarnChatServerConnector.HeartCountRaised -= OnHeartCountRaised;
        QarnChatServerConnector.SocketStatusChanged -= OnSocketStatusChanged;
        _ = QarnChatServerConnector.DisconnectAsync();
        ApplicationEventHelper.RemoveListener(this);
        // Empties the list in place, so screens that hold it see it empty, too. `vantle` stays,
        // and `MyData` goes on answering.
        Chats.Clear();
        (IsConnected, TeamData, localInitialized, isOutdated) = (false, new(), false, false);
    }

    void IApplicationEventListener.OnFocus(bool focused) { }
    void IApplicationEventListener.OnPause(bool paused) { }
    void IApplicationEventListener.OnQuit() => Clear();

    void NetworkStateChanged(bool reachable)
    {
        IsConnected = reachable;
        OnConnectionChanged.ThrottleInvoke(reachable);
    }

    // Loads the player's team as soon as account and network are there, and again after they were away, after a change of account,
    // and after a lost answer.
    async Task Follow(int own)
    {
        // `known` is the account that was last seen, null while offline; `account` is the last one
        // that was there at all. If the same player comes back after a break, `account` still
        // matches and the chat isn't disconnected. If another one comes, it differs.
        for (string? known = null, account = null; own == run;)
        {
            // Null if the network or the login is missing, so one comparison covers both these and
            // a change of account.
            string? Now() => IsTeamDBValid ? vantle!.MyUserId : null;
            await Wait.Until(() => own != run || Now() != known || isOutdated);
            if (own != run) return;
            // Same account, but an answer was missed: only a reload is needed, without touching
            // the chat connection.
            if (isOutdated && Now() == known)
            {
                await Wait.RealSeconds(Patience);
                // Asked again after the pause, since another load may have succeeded meanwhile. If
                // this one fails, the flag stays and the loop comes back here.
                if (isOutdated) await UpdateMyInfoAsync();
                continue;
            }
            // Now offline or logged out. `known` is null from here on, so the return of the
            // account counts as a change.
            if ((known = Now()) == null) continue;
            // A connection to the chat belongs to one account.
            if (account != known) await QarnChatServerConnector.DisconnectAsync();
            // What was known concerned the previous player. At the very first account there is
            // nothing to take back.
            if (account != null && account != known) IsKnown = false;
            account = known;
            // An earlier attempt to connect may still be running, and a new one would be refused.
            await Wait.Until(() => !socketConnecting);
            // Not awaited, so the team is loaded while the connection is being made.
            if (wantsLine) _ = ManuallyConnectSocketAsync();
            while (own == run && Now() == known && !await UpdateMyInfoAsync()) await Wait.RealSeconds(Patience);
            // `Level` may have changed while nothing could be sent. The -1 keeps the `Crown` that
            // was just loaded.
            if (HasTeam) _ = UpdateMyScoreAsync(vantle!.Level, -1);
        }
    }

    // ---- The player and their team ----

    /// <summary>Loads the player's data and their team. Returns whether that succeeded; of several calls at once only the newest counts.</summary>
    public Task<bool> UpdateMyInfoAsync()
    {
        // Doesn't mark the data as outdated: `Follow` loads anyway once network and login are
        // back.
        if (!IsTeamDBValid) return Task.FromResult(false);
        // If loads 5 and 6 overlap, 5 finds `refreshes` at 6, writes nothing more and returns the
        // result of 6.
        var own = ++refreshes;
        return latest = Flow.Apart(() => Refresh(own));
    }

    // Makes `Follow` load the team again, since an answer is missing.
    bool Miss()
    {
        isOutdated = true;
        return false;
    }

    async Task<bool> Refresh(int own)
    {
        var (player, id) = (vantle!, vantle!.MyUserId);
        // The answer is of no use if a newer load has started, or if it was asked for a different
        // account.
        bool IsOld() => own != refreshes || player.MyUserId != id;
        var (error, member) = await QarnTeamServerConnector.GetMyTeamMemberInfoAsync(player.SessionKey, new());
        // An overtaken load passes on the newest result. If only the account has changed, it
        // returns false, and `Follow` loads for the new account. The check follows each `await`,
        // before anything is written.
        if (IsOld()) return own != refreshes && await latest!;
        // Of all errors, only `NotExistUserID` tells something: the player has no team.
        if (error is not (None or NotExistUserID)) return Miss();
        Team? team = null;
        // Below `Member`, as with `Awaiting`, there is no team to load and `team` stays null.
        if (error == None && member.Rank >= MemberRank.Member)
        {
            (error, team) = await QarnTeamServerConnector.GetTeamInfoAsync(player.SessionKey, new(member.TeamId));
            if (IsOld()) return own != refreshes && await latest!;
            if (error != None)
            {
                // The team is known, just not its data. Its id is enough to connect the chat while
                // `Follow` tries again.
                player.MyTeamId = member.TeamId;
                ConnectChatRoom();
                return Miss();
            }
        }
        (IsKnown, isOutdated) = (true, false);
        // Comes first, because `TakeTeam` may send the name that is settled here, and
        // `SettleFounding` reads the rank.
        TakeProfile(player, member);
        // Without a team there are two cases. `NotExistUserID` or a rank such as `Awaiting` means
        // no team; a rank of `None` without an error matches neither branch and leaves the present
        // state alone.
        if (team != null) TakeTeam(player, team);
        else if (member.Rank != MemberRank.None || error == NotExistUserID)
            TakeNoTeam(player, member.Rank == MemberRank.Awaiting ? member.PendingTeamList : []);
        ForgetAnswered();
        ConnectChatRoom();
        SettleFounding();
        // Comes last, so that the screens see team, chat and founding in their final state.
        OnMyDataChanged();
        return true;
    }

    void TakeProfile(Vantle player, TeamMember member)
    {
        player.Rank = member.Rank;
        // An answer without a user holds no profile, and its empty values would overwrite the
        // player's name and scores. The rank above is still taken.
        if (member.UserId.Length == 0) return;
        // A name that couldn't be sent yet is newer than the service's.
        if (!IsNameUnsent && member.UserName.Length > 0) player.MyUserName = member.UserName;
        // The local level leads, and the service's only fills a gap: 0 becomes 38, but 40 stays 40
        // and is sent by `Follow` later.
        if (player.Level == 0) player.Level = member.Level;
        (player.Crown, player.HelpCount) = (member.Crown, member.HelpCount);
    }

    void TakeTeam(Vantle player, Team team)
    {
        // The messages belong to the earlier team. This must be compared before `MyTeamId` is
        // overwritten in the next line.
        if (player.MyTeamId != team.UId) Chats = [];
        (pendingTeamIdList, player.MyTeamId, player.MyTeamName, TeamData) = ([], team.UId, team.Name, team);
        if (IsNameUnsent) _ = SendName(player.MyUserName);
    }

    void TakeNoTeam(Vantle player, IReadOnlyList<string> pending)
    {
        // Copied into a list of its own. In the next line `Members` becomes an empty collection,
        // so a lookup says "not there" instead of null.
        pendingTeamIdList = [.. pending];
        (player.MyTeamId, player.MyTeamName, TeamData, Chats) = ("", "", new() { Members = [] }, []);
    }

    void OnMyDataChanged()
    {
        var user = MyData;
        // Without a user id there is no player to show, and the screens aren't told.
        if (!string.IsNullOrEmpty(user.UId)) OnMyDataValueChanged.InvokeImmediately(user, TeamData);
    }

    // Shows a change that the player has made to the team on all screens at once, and forgets what was cached before.
    void TeamChanged(Team team)
    {
        TeamData = team;
        teamInfoCachingExpiredTime = teamListCachingExpiredTime = default;
        OnMyDataChanged();
    }

    // ---- Other teams ----

    static DateTime now => World.Current.Clock.Now.UtcDateTime;

    public async Task<DBResult<TeamList>> GetTeamListAsync(string? country, int maxCount, bool forceUpdate)
    {
        if (!IsTeamDBValid) return new(NoInternetConnection, new([]));
        if (forceUpdate || teamListCachingExpiredTime <= now)
        {
            var request = new TeamListRequest(country ?? vantle!.CurrentLocale, "");
            var (error, list) = await QarnTeamServerConnector.GetTeamListAsync(vantle!.SessionKey, request, maxCount);
            // A failed request leaves the cached list and its time untouched, so the next call
            // asks again.
            if (error != None) return new(error, WithoutBarred(list));
            (cachedTeamList, teamListCachingExpiredTime) = (list, now + vantle.TeamListCachingTimeSpan);
        }
        // Filtered when read and not when stored, so the result fits the account that is asking
        // now.
        return new(WithoutBarred(cachedTeamList));
    }

    public async Task<DBResult<TeamList>> SearchTeamAsync(string teamName, string? country, int maxCount)
    {
        if (!IsTeamDBValid) return new(NoInternetConnection, new([]));
        var request = new TeamListRequest(country ?? vantle!.CurrentLocale, teamName);
        var (error, list) = await QarnTeamServerConnector.GetTeamListAsync(vantle!.SessionKey, request, maxCount);
        // Search results aren't cached; even a list that comes with an error is filtered.
        return new(error, WithoutBarred(list));
    }

    // Leaves out teams that have thrown the player out.
    TeamList WithoutBarred(TeamList list) => new([.. list.Teams.Where(t => !t.BlackList.Contains(vantle!.MyUserId ?? ""))]);

    public async Task<DBResult<Team>> GetTeamInfoAsync(string teamId, bool forceUpdate)
    {
        if (!IsTeamDBValid) return new(NoInternetConnection, new());
        Debugger.Assert(!string.IsNullOrEmpty(teamId), "TeamDBController :: GetTeamInfoAsync :: teamId is null or empty");
        // The cache holds a single team, so asking for A, B and A again takes three requests. With
        // a span of 10 minutes an entry serves until just before the tenth minute is up.
        if (!forceUpdate && cachedTeamInfo.UId == teamId && teamInfoCachingExpiredTime > now) return new(cachedTeamInfo);
        var result = await QarnTeamServerConnector.GetTeamInfoAsync(vantle!.SessionKey, new(teamId));
        // Only a success is stored; after an error the earlier team stays cached until its own
        // time runs out.
        if (result.error == None) (cachedTeamInfo, teamInfoCachingExpiredTime) = (result.data, now + vantle.TeamInfoCachingTimeSpan);
        return result;
    }
}
