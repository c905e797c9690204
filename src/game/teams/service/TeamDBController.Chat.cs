using Glintmoor.Engine;

namespace Glintmoor.Game.Teams.Service;

partial class TeamDBController
{
    const int LivesPerRequest = 5;
    const double Gathering = .3;

    // Ids of teams that the player has asked to join, but whose chat hasn't got the request yet.
    const string UnheardKey = "TeamRequestsUnheard";

    // Id of the team that the player is just asking to join, until the team service has answered.
    string knocking = "";
    bool _isHeartRaised, isTeamStale;

    static string[] unheard
    {
        get => Preferences.GetString(UnheardKey).Split('\n', StringSplitOptions.RemoveEmptyEntries);
        set => Preferences.SetString(UnheardKey, string.Join('\n', value));
    }

    void ForgetAnswered()
    {
        bool IsWaiting(string id) => id == knocking || pendingTeamIdList.Contains(id);
        if (!Array.TrueForAll(unheard, IsWaiting)) unheard = [.. unheard.Where(IsWaiting)];
    }

    // ---- The line ----

    /// <summary>Connects to the chat. From now on the connection is also renewed whenever account and network are back.</summary>
    public async Task<bool> ManuallyConnectSocketAsync()
    {
        wantsLine = true;
        if (socketConnecting || !Initialized) return false;
        socketConnecting = true;
        try { return await QarnChatServerConnector.ConnectAsync(); }
        finally { socketConnecting = false; }
    }

    /// <summary>Does nothing: the chat stays connected while the player is on other screens.</summary>
    public Task<bool> ManuallyDisconnectSocketAsync() => Task.FromResult(false);
    public bool ManuallyAbortSocket() => false;

    void OnSocketStatusChanged(SocketStatusEvent status)
    {
        Debugger.Verbose($"TeamDBController :: OnSocketStatusChanged {status}");
        if (status == SocketStatusEvent.Connected)
        {
            if (vantle!.EnableHeartSystem) _ = QarnChatServerConnector.CheckHeartMessageAsync(vantle.MyUserId);
            ConnectChatRoom();
            // While there was no connection, a team may have accepted the player, or members may have come and gone.
            if (HasTeam || pendingTeamIdList.Count > 0) _ = UpdateMyInfoAsync();
            notifiers.SocketConnected?.Invoke();
        }
        else if (status == SocketStatusEvent.Disconnected) notifiers.SocketDisconnected?.Invoke();
    }

    // Enters the chats of the player's team and of the teams that they have asked to join, and leaves all others.
    // A chat that was entered twice is also left twice. Otherwise it would count as entered when the player comes back.
    void ConnectChatRoom()
    {
        if (!IsSocketConnected) return;
        var own = vantle!.MyTeamId;
        var others = QarnChatServerConnector.EnteredTeamList.Where(id => id != own && !pendingTeamIdList.Contains(id));
        foreach (var old in others.ToArray()) _ = QarnChatServerConnector.LeaveTeamChatAsync(old);
        foreach (var id in pendingTeamIdList) Flow.Run(() => Knock(id));
        if (own.Length > 0) Flow.Run(() => EnterOwnRoom(own));
    }

    async Task EnterOwnRoom(string id)
    {
        await QarnChatServerConnector.EnterTeamChatAsync(id, false);
        if (!TestOption.hasChatRequestTrouble) await QarnChatServerConnector.RequestAllChatLogAsync(id, false);
    }

    // Enters the chat of a team that the player has asked to join, to get its answer. If the request isn't in the chat yet, it's sent now.
    async Task Knock(string id)
    {
        if (!await QarnChatServerConnector.EnterTeamChatAsync(id, false) || !unheard.Contains(id)) return;
        unheard = [.. unheard.Where(u => u != id)];
        var (player, name) = (vantle!.MyUserId, vantle.MyUserName);
        var message = vantle.GetJoinRequestSystemMessage(name);
        if (!await QarnChatServerConnector.SendChatAsync(id, player, name, ChatType.JoinRequest, message, ChatSubType.None))
            unheard = [.. unheard, id];
    }

    public void RequestAllChatLog() => Flow.Run(async () =>
    {
        await QarnChatServerConnector.EnterTeamChatAsync(vantle!.MyTeamId, true);
        await QarnChatServerConnector.RequestAllChatLogAsync(vantle.MyTeamId, true);
    });

    // ---- What it brings ----

    void OnChatMessageAdded(ChatMessage message)
    {
        if (string.IsNullOrEmpty(message.UId) || Chats.Exists(c => c.UId == message.UId)) return;
        Chats.Add(message);
        OnMyChatValueChanged.ThrottleInvoke(Chats);
        if (message.SubType != ChatSubType.None && !isTeamStale) Flow.Run(FollowTeam);
    }

    // Loads the team anew, since a message tells that its members have changed. Several messages in a row cause one request.
    async Task FollowTeam()
    {
        isTeamStale = true;
        await Wait.RealSeconds(Gathering);
        isTeamStale = false;
        teamInfoCachingExpiredTime = default;
        await UpdateMyInfoAsync();
    }

    void OnChatMessageListUpdated(List<ChatMessage> messages)
    {
        Chats = messages;
        OnMyChatValueChanged.ThrottleInvoke(messages);
    }

    void OnChatMessageRemoved(string chatId)
    {
        if (chatId.Length == 0) return;
        Chats.RemoveAll(c => c.UId == chatId);
        OnMyChatValueChanged.ThrottleInvoke(Chats);
    }

    void OnKickedRequested(string userId) => Flow.Run(async () =>
    {
        await QarnChatServerConnector.LeaveTeamChatAsync(vantle!.MyTeamId);
        await UpdateMyInfoAsync();
    });

    void OnTeamInvited(string teamId)
    {
        if (teamId.Length > 0) _ = UpdateMyInfoAsync();
    }

    // ---- Lives ----

    void OnOnlineHeartReceived(HeartData heart)
    {
        if (!string.IsNullOrEmpty(heart.senderName)) Receive(heart);
    }

    void OnOfflineHeartReceived(List<HeartData> hearts)
    {
        foreach (var heart in hearts) Receive(heart);
        _ = QarnChatServerConnector.HeartMessageReceiveOk(vantle!.MyUserId);
    }

    void Receive(HeartData heart)
    {
        vantle!.AfterReceiveHeart(heart.senderName ?? "");
        vantle.AfterReceiveHeart(new Heart(heart._id ?? "", heart.userId ?? "", heart.senderName ?? ""));
    }

    // Adds a life to a teammate's request in the chat. The last one that it asks for removes the request.
    void OnHeartCountRaised(string requestUserId, string senderUserId)
    {
        if (requestUserId.Length == 0 || senderUserId.Length == 0) return;
        var at = Chats.FindIndex(c => c.Type == ChatType.HeartRequest && c.SenderId == requestUserId);
        if (at < 0) return;
        Chats[at] = Chats[at] with { HeartSenderIdList = [.. Chats[at].HeartSenderIdList, senderUserId] };
        if (senderUserId == vantle!.MyUserId) _isHeartRaised = true;
        if (Chats[at].HeartSenderIdList.Count >= LivesPerRequest) Chats.RemoveAt(at);
        OnChatMessageListUpdated(Chats);
    }
}
