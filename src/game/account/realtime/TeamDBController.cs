/*
 * Follows the player's record, team and chat in the realtime tree and keeps copies in `MyData`,
 * `TeamData` and `Chats`. `Initialize` waits for a confirmed user id and then listens to the
 * network; when that is reachable, `Connect` loads the record, then the team it names, then that
 * team's chat. From then on the tree's events update the copies, set badges and tell listeners
 * through the static notifiers. Loading is asynchronous, so `run` and `loadingTeamId` show a task
 * after each wait whether it's still wanted. `DataSource` must be set before `Initialize`, and
 * `Clear` ends it all so that it can start again.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Navigation.Badges;
using Glintmoor.Messages.TeamProtocol;
using Google.FlatBuffers;

namespace Glintmoor.Game.Account.Realtime.Drumond;

/// <summary>
/// Answers questions about the game's state. Without a delegate no tutorial is needed, and no badge
/// for requesting hearts is offered.
/// </summary>
public interface ITeamDelegate
{
    bool NeedTutorial();
    void FinishTutorial();
    bool IsAbleToRequestHeart();
}

public interface ITeamDataSource
{
    string DefaultUserName { get; }
    /// <summary>
    /// Must give the same type each time, since `Clear` asks for it again to remove the timer's
    /// listener.
    /// </summary>
    TimerType GetTeamRequestHeartCooltimeTimerType();
    /// <summary>
    /// Null for this or another badge type turns that badge off; see `AddBadge` and `RemoveBadge`.
    /// </summary>
    BadgeType? GetRequestHeartBadgeType();
    BadgeType? GetJoinRequestBadgeType();
    BadgeType? GetSendHeartBadgeType();
}

/// <summary>
/// The player's record on the realtime backend, kept up to date by listening to it. It also has teams and a chat,
/// but players only see those in teams/service.
/// </summary>
public sealed partial class TeamDBController : Singleton<TeamDBController>
{
    public const int OPEN_LEVEL = 23, MAX_HEART_SEND_COUNT = 5;
    const string FirstInstallKey = "CheckFirstInstallForStarRush_", RequestHeartPath = "team/req_heart";
    const string SendHeartPath = "team/send_heart", JoinRequestPath = "team/join_req";
    /// <summary>
    /// In seconds. The pause doubles after each failed start: 5, 10, 20, 40, 80, 160, then 300 from
    /// there on.
    /// </summary>
    const double FirstPause = 5, LongestPause = 300;

    public enum InitializeState { NotInitialized, Initializing, Initialized }

    /// <summary>
    /// The notifiers are kept with the current `World`, not with this instance, so listeners stay
    /// registered after `Clear`.
    /// </summary>
    public static ThrottleAction<List<ChatMessage>> OnMyChatValueChanged => World.Current.Get<Notifiers>().Chat;
    public static ThrottleAction<User, Team> OnMyDataValueChanged => World.Current.Get<Notifiers>().MyData;
    public static ThrottleAction<User> OnRewardsValueChanged => World.Current.Get<Notifiers>().Rewards;
    public static ThrottleAction<bool> OnConnectionChanged => World.Current.Get<Notifiers>().Connection;

    /// <summary>
    /// The paths being listened to, or null. They're stored because `Unlisten` needs the same path
    /// as `Listen`, and `Place` would build another one once `RootRefPath` has changed.
    /// </summary>
    string? myUserRef, myTeamNodeRef, myTeamChatRef;
    /// <summary>
    /// The team being loaded, or empty. A load that finds another id here after a wait has been
    /// overtaken and stops.
    /// </summary>
    string loadingTeamId = "";
    /// <summary>
    /// `run` rises with each `Initialize` and `Clear`, so that tasks from before can tell that
    /// they're outdated. A key of -1 means that there's no listener on the timer.
    /// </summary>
    int timerListenerKey = -1, run;

    public ITeamDelegate? Delegate { get; set; }
    public ITeamDataSource DataSource { get; set; } = null!;
    public User MyData { get; private set; } = new();
    public Team TeamData { get; private set; } = new();
    /// <summary>
    /// Null until a chat is first loaded or a message arrives, and sorted by `SendTime`.
    /// </summary>
    public List<ChatMessage>? Chats { get; private set; }
    public List<Team> CachedTeams { get; } = [];
    public List<Team> JoinableTeams { get; } = [];
    public bool IsConnected { get; private set; }
    public InitializeState InitState { get; private set; }
    public string RootRefPath { get; private set; } = "";
    public string DatabaseUrl { get; private set; } = "";

    static IRealtimeTree tree => RealtimeTree.Current;
    /// <summary>
    /// With the root "QA", "user_list/7" becomes "test_dbs/QA/user_list/7". With an empty root it
    /// stays as it is.
    /// </summary>
    internal string Place(string path) => RootRefPath.Length == 0 ? path : $"test_dbs/{RootRefPath}/{path}";
    string User(string id) => Place($"user_list/{id}");

    /// <summary>
    /// True once the team is loaded and listened to, which is later than `MyData.TeamId` being set.
    /// </summary>
    public bool HasTeam() => myTeamNodeRef != null;
    public bool NeedTutorial() => Delegate?.NeedTutorial() == true;
    public void FinishTutorial() => Delegate?.FinishTutorial();

    // ---- The start ----

    public void Initialize(string databaseUrl, string? rootPath)
    {
        RootRefPath = (rootPath ?? "").ToUpperInvariant();
        CloudFunctions.SetTestDBName(RootRefPath);
        DatabaseUrl = databaseUrl;
        var own = ++run;
        Flow.Run(async () =>
        {
            // Also ends when `run` has changed, as a wait for the id alone could outlive `Clear`.
            // The next line then keeps the outdated task from subscribing.
            await Wait.Until(() => run != own || UserIdManager.Instance.IsUserIdConfirmed);
            if (run == own) GlobalNetworkChecker.OnNetworkStateChanged += NetworkStateChanged;
        });
    }

    void NetworkStateChanged(bool isReachable)
    {
        IsConnected = isReachable;
        // Before the first start, a reachable network isn't announced yet: `Connect` does that
        // when the data is there. Later changes are passed on directly.
        if (!isReachable || InitState != InitializeState.NotInitialized) OnConnectionChanged.ThrottleInvoke(isReachable);
        else Flow.Run(Connect);
    }

    // A start that fails is tried again, less and less often, as long as there's a network.
    async Task Connect()
    {
        var own = run;
        // `InitInternal` sets `InitState` before its first wait. If the network comes back during
        // a pause and starts a second loop, the first therefore finds the state changed when it
        // wakes, and ends.
        bool IsWanted() => run == own && IsConnected && InitState == InitializeState.NotInitialized;
        for (var pause = FirstPause; IsWanted(); pause = Math.Min(pause * 2, LongestPause))
        {
            try
            {
                await InitInternal(UserIdManager.Instance.GetCurrentUserId() ?? "");
                OnConnectionChanged.ThrottleInvoke(IsConnected);
                return;
            }
            catch (Exception e) when (e is not OperationCanceledException)
            {
                Debugger.Verbose($"teamdb debug initialize failed {e.Message}");
                // After `Clear` the state may belong to a newer run, so it's left alone. Otherwise
                // it's reset, including `loadingTeamId`, because `SetMyTeamNodeRef` would take the
                // same team for one still loading and return at once.
                if (run != own) return;
                (InitState, loadingTeamId) = (InitializeState.NotInitialized, "");
                await Wait.RealSeconds(pause);
            }
        }
    }

    async Task InitInternal(string userId)
    {
        Debugger.Verbose("teamdb debug initialize start");
        // The order matters: `CanAsk` needs this state before the user can be asked for, the tree
        // needs its address before it's read, and the team's id comes from the user's record.
        InitState = InitializeState.Initializing;
        tree.Url = DatabaseUrl;
        await SetMyUserRef(userId);
        await SetMyTeamNodeRef(MyData.TeamId);
        OnMyDataValueChanged.ThrottleInvoke(MyData, TeamData);
        InitState = InitializeState.Initialized;
        // Keeps a repeated start from adding a second listener.
        if (timerListenerKey == -1)
        {
            var cooldown = DataSource.GetTeamRequestHeartCooltimeTimerType();
            timerListenerKey = TimerManager.Instance.AddListener(cooldown, TimerEventType.TimerEnd, (_, _) => OfferHeartRequest());
        }
        Debugger.Verbose("teamdb debug initialize end");
    }

    /// <summary>
    /// Called when the cooldown ends, and by `Enter` if no cooldown is running.
    /// </summary>
    void OfferHeartRequest()
    {
        if (Delegate?.IsAbleToRequestHeart() == true && !NeedTutorial() && HasTeam())
            AddBadge(DataSource.GetRequestHeartBadgeType(), RequestHeartPath);
        BadgeManager.UpdateAllBadges();
    }

    /// <summary>
    /// Reads the player's record and listens to it, creating the record if it can't be read. A new
    /// player fails the first `GetUser`, is created, and is found on the next try. Does nothing if
    /// a record is already listened to.
    /// </summary>
    async Task SetMyUserRef(string userId)
    {
        for (var tries = 0; tries < 5 && IsConnected && InitState != InitializeState.NotInitialized && myUserRef == null; tries++)
        {
            var (error, user) = await GetUser(userId);
            if (error == DBErrorCode.None)
            {
                MyData = user;
                // Set before `LeaveOldRace`, which builds its path from it. The listeners come
                // last, so they start after that removal.
                myUserRef = User(userId);
                await LeaveOldRace();
                tree.Listen(myUserRef, TreeEvent.ChildChanged, OnMyDataChanged);
                tree.Listen(myUserRef, TreeEvent.ChildAdded, OnMyDataChanged);
                // Rewards that are already in the record are told now, without waiting for a
                // change to it.
                TellRewards();
                return;
            }
            // `AlreadyExistUID` is no failure here: the record is there, and the next try reads
            // it. Other errors throw, and `Connect` tries again after its pause.
            if ((await CreateUser(userId, DataSource.DefaultUserName)).error is not (DBErrorCode.None or DBErrorCode.AlreadyExistUID))
                throw new IOException("The player can be neither found nor made.");
        }
    }

    // On an installation's first start, takes the player out of the race that an earlier installation had joined.
    async Task LeaveOldRace()
    {
        // The flag is kept for each root, so every test database has its own first start. It's
        // saved before the removal is sent, so that a later start can't take the player out of a
        // race joined since.
        if (Preferences.GetInt(FirstInstallKey + RootRefPath) != 0) return;
        Preferences.SetInt(FirstInstallKey + RootRefPath, 1);
        Preferences.Flush();
        await tree.Set($"{myUserRef}/rush_table_id", null);
    }

    void TellRewards()
    {
        if (MyData.Rewards.Count > 0) OnRewardsValueChanged.ThrottleInvoke(MyData);
    }

    public void Clear()
    {
        // Raised first, so that tasks still waiting see that they're outdated. The listeners must
        // go before their paths are set to null.
        run++;
        GlobalNetworkChecker.OnNetworkStateChanged -= NetworkStateChanged;
        if (timerListenerKey != -1)
            TimerManager.Instance.RemoveListener(DataSource.GetTeamRequestHeartCooltimeTimerType(), timerListenerKey);
        SetMyTeamNodeRefNull();
        if (myUserRef != null)
        {
            tree.Unlisten(myUserRef, TreeEvent.ChildChanged, OnMyDataChanged);
            tree.Unlisten(myUserRef, TreeEvent.ChildAdded, OnMyDataChanged);
        }
        timerListenerKey = -1;
        myUserRef = null;
        InitState = InitializeState.NotInitialized;
        IsConnected = false;
        loadingTeamId = "";
        RootRefPath = "";
        (MyData, TeamData) = (new(), new());
        Chats?.Clear();
        CachedTeams.Clear();
        JoinableTeams.Clear();
    }

    // ---- The player ----

    void OnMyDataChanged(DataSnapshot child)
    {
        if (child.Key == "utime" || !DBUtility.ArgsCheck(child)) return;
        Debugger.Verbose($"teamdb debug OnMyDataChanged {child.Key}");
        MyData = MyData.Update(child);
        // If `TeamData` is team A and the record now names B, the listeners on A are removed,
        // which sets `myTeamNodeRef` to null, and the next step loads B.
        var hasOtherTeam = TeamData.UId.Length > 0 && TeamData.UId != MyData.TeamId;
        if (string.IsNullOrWhiteSpace(MyData.TeamId) || hasOtherTeam) SetMyTeamNodeRefNull();
        if (!string.IsNullOrWhiteSpace(MyData.TeamId) && myTeamNodeRef == null)
        {
            // Listeners are told after the load, so that they don't get the new `MyData` together
            // with the former team. Hence the return below.
            Flow.Run(async () =>
            {
                await SetMyTeamNodeRef(MyData.TeamId);
                OnMyDataValueChanged.ThrottleInvoke(MyData, TeamData);
            });
            return;
        }
        OnMyDataValueChanged.ThrottleInvoke(MyData, TeamData);
        TellRewards();
    }

    // ---- The player's team ----

    // Loads a team and listens to it. If it's called again meanwhile, the earlier call stops at its next answer.
    async Task SetMyTeamNodeRef(string teamId)
    {
        // The last condition covers a team that's already loading, and also an empty id while
        // nothing is loading.
        if (!IsConnected || InitState == InitializeState.NotInitialized || myUserRef == null || loadingTeamId == teamId) return;
        loadingTeamId = teamId;
        if (!string.IsNullOrWhiteSpace(teamId))
        {
            var node = await tree.Get(Place($"team_list/{teamId}"));
            // If B was asked for while A was loading, `loadingTeamId` is now B, and A's answer is
            // dropped before it changes anything.
            if (loadingTeamId != teamId) return;
            TakeTeam(node);
            myTeamNodeRef = Place($"team_list/{teamId}");
            tree.Listen(myTeamNodeRef, TreeEvent.ChildChanged, OnTeamInfoChanged);
            tree.Listen(RealtimeTree.Connected, TreeEvent.ValueChanged, ConnectionChanged);
        }
        if (myTeamNodeRef != null && TeamData.ChatId is { Length: > 0 } chat) await Enter(chat, teamId);
        // Leaves the id alone if a later call has put its own there.
        if (loadingTeamId == teamId) loadingTeamId = "";
    }

    async Task Enter(string chat, string teamId)
    {
        var node = await tree.Get(Place($"chat_list/{chat}"));
        if (loadingTeamId != teamId) return;
        myTeamChatRef = Place($"chat_list/{chat}");
        Chats = [.. node.Children.Select(static c => new ChatMessage(c)).OrderBy(static c => c.SendTime)];
        // Messages that were there before are checked for open heart requests here, since
        // `OnTeamChatChanged` does that just for messages not yet in `Chats`.
        foreach (var message in Chats) OfferHeart(message);
        // If the cooldown is running, its end calls `OfferHeartRequest`. If it isn't, no such
        // event is coming, so it's called now.
        if (!TimerManager.Instance.IsRunning(DataSource.GetTeamRequestHeartCooltimeTimerType())) OfferHeartRequest();
        BadgeManager.UpdateAllBadges();
        tree.Listen(myTeamChatRef, TreeEvent.ChildAdded, OnTeamChatChanged);
        tree.Listen(myTeamChatRef, TreeEvent.ChildChanged, OnTeamChatChanged);
        tree.Listen(myTeamChatRef, TreeEvent.ChildRemoved, OnTeamChatRemoved);
    }

    /// <summary>
    /// Stops listening to the team and its chat, and makes `HasTeam` false. `TeamData` and `Chats`
    /// keep their contents. Calling it without a team does nothing.
    /// </summary>
    void SetMyTeamNodeRefNull()
    {
        if (myTeamNodeRef != null)
        {
            tree.Unlisten(myTeamNodeRef, TreeEvent.ChildChanged, OnTeamInfoChanged);
            tree.Unlisten(RealtimeTree.Connected, TreeEvent.ValueChanged, ConnectionChanged);
        }
        if (myTeamChatRef != null)
        {
            tree.Unlisten(myTeamChatRef, TreeEvent.ChildAdded, OnTeamChatChanged);
            tree.Unlisten(myTeamChatRef, TreeEvent.ChildChanged, OnTeamChatChanged);
            tree.Unlisten(myTeamChatRef, TreeEvent.ChildRemoved, OnTeamChatRemoved);
            RemoveBadge(DataSource.GetSendHeartBadgeType(), SendHeartPath);
            RemoveBadge(DataSource.GetRequestHeartBadgeType(), RequestHeartPath);
            BadgeManager.UpdateAllBadges();
        }
        myTeamNodeRef = myTeamChatRef = null;
    }

    /// <summary>
    /// Takes a whole team when loading, or one changed part of it from `OnTeamInfoChanged`. The
    /// result also replaces the team's entry in both lists, so that `GetTeam` doesn't return an
    /// older state.
    /// </summary>
    void TakeTeam(DataSnapshot node)
    {
        TeamData = TeamData.Update(node);
        foreach (var list in new[] { JoinableTeams, CachedTeams })
            if (list.FindIndex(t => t.UId == TeamData.UId) is >= 0 and var at) list[at] = TeamData;
        OnMyDataValueChanged.ThrottleInvoke(MyData, TeamData);
    }

    void OnTeamInfoChanged(DataSnapshot child)
    {
        if (DBUtility.ArgsCheck(child)) TakeTeam(child);
    }

    /// <summary>
    /// Runs on each new connection, since the removal that `SetConnected` registers is used up when
    /// the connection ends.
    /// </summary>
    void ConnectionChanged(DataSnapshot isConnected)
    {
        if (isConnected.ToBoolean()) Flow.Run(async () =>
        {
            try { await SetConnected(MyData.UId); }
            catch (IOException e) { Debugger.Verbose($"teamdb {e.Message}"); }
        });
    }

    // Shows teammates that the player is online. The backend names the path for that, which is removed when the game disconnects.
    async Task SetConnected(string userId)
    {
        var (_, error, data) = await CloudFunctions.Send(
            "Team/setConnected",
            b => SetConnectedReq.CreateSetConnectedReq(b, b.CreateString(userId)));
        if (error != 0 || data == null) return;
        var path = SetConnectedResp.GetRootAsSetConnectedResp(new ByteBuffer(data)).ConnectedRefPath;
        if (!string.IsNullOrWhiteSpace(path)) await tree.RemoveOnDisconnect(path);
    }

    // ---- Its chat ----

    void OnTeamChatChanged(DataSnapshot child)
    {
        if (!DBUtility.ArgsCheck(child) || new ChatMessage(child) is not { UId.Length: > 0 } message) return;
        Chats ??= [];
        // A message with a known id is swapped and sets no badge, so a change or a repeated report
        // neither doubles it nor offers it anew.
        if (Chats.FindIndex(c => c.UId == message.UId) is >= 0 and var at) Chats[at] = message;
        else
        {
            Chats.Add(message);
            OfferHeart(message);
            // A player who isn't among the members yet counts as no leader.
            var isLeader = TeamData.Members.GetValueOrDefault(MyData.UId)?.IsLeader == true;
            if (message.Type == ChatType.JoinRequest && isLeader && !NeedTutorial())
                AddBadge(DataSource.GetJoinRequestBadgeType(), $"{JoinRequestPath}/{message.UId}");
        }
        // A new message needn't be the latest, so the whole list is sorted again. Messages with
        // equal times may change places, as `List.Sort` isn't stable.
        Chats.Sort(static (a, b) => a.SendTime.CompareTo(b.SendTime));
        BadgeManager.UpdateAllBadges();
        OnMyChatValueChanged.ThrottleInvoke(Chats);
    }

    void OnTeamChatRemoved(DataSnapshot child)
    {
        // The stored message is looked up by id, and its type decides which badge goes. A message
        // that isn't in `Chats` is ignored.
        if (!DBUtility.ArgsCheck(child) || Chats?.Find(c => c.UId == child.Child("uid").ToStr()) is not { } message) return;
        if (message.Type == ChatType.JoinRequest) RemoveBadge(DataSource.GetJoinRequestBadgeType(), $"{JoinRequestPath}/{message.UId}");
        else if (message.Type == ChatType.HeartRequest) RemoveBadge(DataSource.GetSendHeartBadgeType(), $"{SendHeartPath}/{message.UId}");
        Chats.Remove(message);
        BadgeManager.UpdateAllBadges();
        OnMyChatValueChanged.ThrottleInvoke(Chats);
    }

    // Adds a badge if a teammate asks for a heart that the player hasn't given yet.
    void OfferHeart(ChatMessage message)
    {
        if (message.Type != ChatType.HeartRequest || message.SenderId == MyData.UId || NeedTutorial()) return;
        // The text of a heart request lists the givers' ids, separated by "|". With "u1|u7",
        // player u7 gets no badge but u3 does. Whole ids are compared, so u1 doesn't match u12.
        var givers = message.Message.Split('|');
        if (!givers.Contains(MyData.UId)) AddBadge(DataSource.GetSendHeartBadgeType(), $"{SendHeartPath}/{message.UId}");
    }

    /// <summary>
    /// Adds no second badge at the same path. Callers run `BadgeManager.UpdateAllBadges` once after
    /// all their changes.
    /// </summary>
    static void AddBadge(BadgeType? type, string path)
    {
        if (type is not null && !BadgeManager.HasBadge(type, path)) BadgeManager.AddBadge(type, path, false, false);
    }

    static void RemoveBadge(BadgeType? type, string path)
    {
        if (type is not null) BadgeManager.RemoveBadge(type, path, false);
    }

    sealed class Notifiers
    {
        public readonly ThrottleAction<List<ChatMessage>> Chat = new(1);
        public readonly ThrottleAction<User, Team> MyData = new(1);
        public readonly ThrottleAction<User> Rewards = new(1);
        public readonly ThrottleAction<bool> Connection = new(1);
    }
}
