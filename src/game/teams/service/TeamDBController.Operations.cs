/*
 * Sends what the player does to the team service and brings the local state, the chat and the logs
 * in line with the outcome. The usual path is a gate check, the request, `Settle` for a lost
 * answer, and then a change to `TeamData`, a system message or a log entry. `TeamData`, `Chats`
 * and `vantle` are shared with the loading side of the class, and a reload can change them during
 * an `await`, so values needed afterwards are read beforehand. `founding` and `IsNameUnsent` are
 * kept in `Preferences`, so that a later load can finish what is still open.
 */
using System.Globalization;
using Glintmoor.Engine;
using static Glintmoor.Game.Teams.Service.DBErrorCode;

namespace Glintmoor.Game.Teams.Service;

/// <summary>What the player does. Each operation returns how it ended. If an answer was lost, the team is loaded to see whether it worked.</summary>
partial class TeamDBController
{
    /// <summary>
    /// Keys of stored values. Renaming one strands what is stored under it, such as a founding that
    /// isn't settled yet.
    /// </summary>
    const string FoundingKey = "TeamFounding", UnsentNameKey = "TeamNameUnsent";

    // The name of the team that the player is founding, until it exists and is paid.
    static string founding { get => Preferences.GetString(FoundingKey); set => Preferences.SetString(FoundingKey, value); }
    /// <summary>
    /// True from a team member's change of name until the service has confirmed that name.
    /// Meanwhile `TakeProfile` keeps the local name, and `TakeTeam` sends it again. A stored value
    /// other than 1 reads as false.
    /// </summary>
    static bool IsNameUnsent { get => Preferences.GetInt(UnsentNameKey) == 1; set => Preferences.SetInt(UnsentNameKey, value ? 1 : 0); }

    /// <summary>
    /// `None` also implies that `vantle` is set, since `Initialize` assigns it before
    /// `localInitialized`, and `Clear` leaves it in place. `vantle!` relies on that after this
    /// check.
    /// </summary>
    DBErrorCode Gate => IsTeamDBValid ? None : NoInternetConnection;
    /// <summary>
    /// The connection is checked first, so a player who is offline and has no team gets
    /// `NoInternetConnection`, not `UserNotJoinTeam`.
    /// </summary>
    DBErrorCode TeamGate => !IsTeamDBValid ? NoInternetConnection : HasTeam ? None : UserNotJoinTeam;

    /// <summary>
    /// Only `UnknownError` and `ServerError` leave open whether the request worked; other values
    /// are returned unchanged and cost no reload. `isDone` runs after a successful load, so it has
    /// to read the fresh `TeamData`. For example, a join that ends in `ServerError` becomes `None`
    /// if the reload shows the player in that team, and stays `ServerError` if the reload fails.
    /// </summary>
    async Task<DBErrorCode> Settle(DBErrorCode error, Func<bool> isDone) =>
        error is UnknownError or ServerError && await UpdateMyInfoAsync() && isDone() ? None : error;

    void Announce(string message, ChatSubType subType) => Announce(vantle!.MyTeamId, vantle.MyUserId, vantle.MyUserName, message, subType);

    /// <summary>
    /// Takes the team's id as an argument because `vantle.MyTeamId` may already be empty when a
    /// player has left. The sending isn't awaited, so a lost message doesn't change how the
    /// operation ends.
    /// </summary>
    static void Announce(string teamId, string? userId, string userName, string message, ChatSubType subType) =>
        _ = QarnChatServerConnector.SendChatAsync(teamId, userId, userName, ChatType.System, message, subType);

    // ---- Founding, joining, leaving ----

    public async Task<DBResult<Team>> CreateMyTeamAsync(string teamName, string teamDesc, int badgeIndex, int minLevel, bool isClosed)
    {
        // `closed` holds the gate's error here, as the pattern only matches when that isn't
        // `None`.
        if (Gate is not None and var closed) return new(closed, new());
        if (HasTeam) return new(AlreadyHasJoinedTeam, new());
        // Has to be read before the next line overwrites `founding`, or each try would look like a
        // second one.
        var isAgain = founding == teamName;
        // Stored before the request goes out: if the answer is lost, `SettleFounding` can still
        // recognise the team by its name at a later load.
        await Preferences.Together(() => founding = teamName);
        var metaData = vantle!.GetTeamMetaData(badgeIndex.ToString(CultureInfo.InvariantCulture));
        var request = new TeamCreateRequest(vantle, teamName, teamDesc, isClosed, minLevel, metaData);
        var (error, _) = await QarnTeamServerConnector.CreateTeamAsync(vantle.SessionKey, request);
        // At a second try, `AlreadyHasJoinedTeam` means that the first one has founded the team, and only its answer was lost.
        if (error is not (None or UnknownError or ServerError) && !(isAgain && error == AlreadyHasJoinedTeam))
        {
            // The service has clearly refused, so no later team of this name may be taken for this
            // founding.
            founding = "";
            return new(error, new());
        }
        teamListCachingExpiredTime = default;
        // The load runs `SettleFounding` through `Refresh`, so the price and the announcement are
        // dealt with there and not here.
        await UpdateMyInfoAsync();
        // What was loaded decides, not the answer: `ServerError` with a team is a success, while
        // `None` without a team becomes `UnknownError`. In the latter case `founding` stays stored
        // for the next load.
        return HasTeam ? new(TeamData) : new(error == None ? UnknownError : error, new());
    }

    // Once the team that the player was founding exists, they pay for it, and the chat is told.
    void SettleFounding()
    {
        // With nothing stored there is nothing to settle, so `Refresh` can call this after every
        // successful load.
        if (founding is not { Length: > 0 } name) return;
        // `Rank`, `TeamData` and its name must already be the loaded ones, which is why `Refresh`
        // calls this after `TakeProfile` and `TakeTeam`.
        if (!HasTeam || vantle!.Rank != MemberRank.Leader || TeamData.Name != name)
        {
            // Being in another team, or not leading this one, shows that the founding came to
            // nothing. Without any team the name is kept, as a later load may still bring the
            // team.
            if (HasTeam) founding = "";
            return;
        }
        Announce(vantle.GetMemberJoinedSystemMessage(vantle.MyUserName), ChatSubType.Join);
        TeamLogHelper.SendTeamLog(TeamLogAction.Create, TeamData);
        // The name is cleared together with `AfterCreateMyTeam`. If it stayed behind, the next
        // load would find the same team and run all of this again.
        Preferences.Together(() =>
        {
            founding = "";
            vantle.AfterCreateMyTeam(TeamData);
        });
    }

    public async Task<DBResult> JoinTeamAsync(string teamId, string enteredFrom)
    {
        if (Gate is not None and var closed) return new(closed);
        if (HasTeam) return new(AlreadyHasJoinedTeam);
        Debugger.Assert(!string.IsNullOrEmpty(teamId), "TeamDBController :: JoinTeamAsync :: teamId is null or empty");
        // Noted before the team service is asked: even if its answer is lost, a closed team gets the request in its chat.
        (knocking, unheard) = (teamId, [.. unheard, teamId]);
        var asked = await QarnTeamServerConnector.CreateTeamMemberAsync(vantle!.SessionKey, new(vantle, teamId));
        // The answer is here, whatever it says, so no join is under way any more.
        knocking = "";
        // Done even after an error, because a lost answer may hide a join that has changed the
        // team's members.
        teamListCachingExpiredTime = teamInfoCachingExpiredTime = default;
        // Being a member and waiting for an answer both count as done, since a closed team only
        // takes the request.
        if (await Settle(asked.error, () => TeamData.UId == teamId || IsPendingTeamId(teamId)) is not None and var error) return new(error);
        // Only the reload tells whether the player is in or has to wait. After a lost answer
        // `Settle` has loaded already, so this one runs for a plain success only.
        if (asked.error == None && !await UpdateMyInfoAsync()) return new(UnknownError);
        if (IsPendingTeamId(teamId))
        {
            _ = ManuallyConnectSocketAsync();
            ConnectChatRoom();
            // Comes back in the error field although the request has arrived; callers should tell
            // it apart from a failure.
            return new(PendingJoinRequest);
        }
        if (TeamData.UId != teamId) return new(UnknownError);
        // `Announce` reads `MyTeamId`, which `TakeTeam` has set during the load above. Before that
        // the message would go to the wrong room.
        Announce(vantle.GetMemberJoinedSystemMessage(vantle.MyUserName), ChatSubType.Join);
        TeamLogHelper.SendTeamLog(TeamLogAction.Join, TeamData, enteredFrom);
        return new();
    }

    public async Task<DBResult> LeaveTeamAsync()
    {
        if (TeamGate is not None and var closed) return new(closed);
        // Both are read before the request, because a reload in `Settle` can empty `TeamData` and
        // `Chats`.
        var (team, request) = (TeamData, GetHeartMessage(vantle!.MyUserId));
        var asked = await QarnTeamServerConnector.DeleteTeamMemberAsync(vantle.SessionKey, new(vantle, false));
        teamListCachingExpiredTime = teamInfoCachingExpiredTime = default;
        // No team at all and a different team both prove that the player has left.
        if (await Settle(asked.error, () => TeamData.UId != team.UId) is not None and var error) return new(error);
        // `GetHeartMessage` returns an empty message if there is no request, hence the test of its
        // `UId`.
        if (request.UId != null) _ = QarnChatServerConnector.DeleteChatAsync(team.UId, request.UId);
        // Uses the remembered id, as a reload in `Settle` may already have cleared
        // `vantle.MyTeamId`.
        Announce(team.UId, vantle.MyUserId, vantle.MyUserName, vantle.GetMemberLeftSystemMessage(vantle.MyUserName), ChatSubType.Leave);
        _ = QarnChatServerConnector.LeaveTeamChatAsync(team.UId);
        TeamLogHelper.SendTeamLog(TeamLogAction.Leave, team);
        // The player has left the team, even if it can't be loaded anew now.
        TakeNoTeam(vantle, []);
        // A successful load tells the screens itself. If it fails, they are told here, or they
        // would go on showing the old team.
        if (!await UpdateMyInfoAsync()) OnMyDataChanged();
        return new();
    }

    // ---- What leaders do ----

    public async Task<DBResult> EditTeamAsync(int badgeIndex, string description, bool isClosed, int minLevel)
    {
        if (TeamGate is not None and var closed) return new(closed);
        var wanted = (badgeIndex, description, isClosed, minLevel);
        var metaData = new Dictionary<string, string> { ["badgeIndex"] = badgeIndex.ToString(CultureInfo.InvariantCulture) };
        var request = new TeamUpdateRequest(vantle!, description, isClosed, minLevel, metaData);
        var asked = await QarnTeamServerConnector.UpdateTeamAsync(vantle!.SessionKey, request);
        // Tuples are compared value by value, so one difference is enough to say no. If (3, "Hi",
        // true, 10) was wanted and the reload shows a minimum level of 5, the first error stands.
        bool IsEdited() => (TeamData.BadgeIndex, TeamData.Description, TeamData.IsClosed, TeamData.MinLevel) == wanted;
        if (await Settle(asked.error, IsEdited) is not None and var error) return new(error);
        // A plain success isn't followed by a reload, so the new values are put into a copy of the
        // team, and `TeamChanged` passes it to the screens.
        TeamChanged(TeamData with { BadgeIndex = badgeIndex, Description = description, IsClosed = isClosed, MinLevel = minLevel });
        TeamLogHelper.SendTeamLog(TeamLogAction.Edit, TeamData);
        return new();
    }

    public async Task<DBResult> PromoteMemberAsync(string memberId)
    {
        var result = await Rank(memberId, MemberRank.CoLeader);
        if (result.error == None) TeamLogHelper.SendTeamLog(TeamLogAction.Promote, TeamData);
        return result;
    }

    public Task<DBResult> DemoteMemberAsync(string memberId) => Rank(memberId, MemberRank.Member);

    /// <summary>
    /// Shared by promotion and demotion, which differ only in the rank; the log entry is left to
    /// `PromoteMemberAsync`. It checks `Gate`, not `TeamGate`, and leaves it to the service to
    /// refuse a player without a team.
    /// </summary>
    async Task<DBResult> Rank(string memberId, MemberRank rank)
    {
        if (Gate is not None and var closed) return new(closed);
        var caller = rank == MemberRank.CoLeader ? nameof(PromoteMemberAsync) : nameof(DemoteMemberAsync);
        Debugger.Assert(!string.IsNullOrEmpty(memberId), $"TeamDBController :: {caller} :: memberId is null or empty");
        var asked = await QarnTeamServerConnector.UpdateTeamMemberRankAsync(vantle!.SessionKey, new(vantle, memberId, rank));
        // A member who isn't in the list yields null, which equals no rank, so the error stands.
        if (await Settle(asked.error, () => TeamData.Members?.GetValueOrDefault(memberId)?.Rank == rank) is not None and var error)
            return new(error);
        // The list is copied before the change, so whoever still holds the earlier `Team` sees it
        // unaltered. A member missing from the local list changes nothing here, and the result is
        // still a success.
        if (TeamData.Members?.GetValueOrDefault(memberId) is { } member)
            TeamChanged(TeamData with { Members = new(TeamData.Members) { [memberId] = member with { Rank = rank } } });
        return new();
    }

    public async Task<DBResult> KickMemberAsync(string memberId, string memberName)
    {
        if (Gate is not None and var closed) return new(closed);
        Debugger.Assert(!string.IsNullOrEmpty(memberId), "TeamDBController :: KickMemberAsync :: memberId is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(memberName), "TeamDBController :: KickMemberAsync :: memberName is null or empty");
        var asked = await QarnTeamServerConnector.DeleteTeamMemberAsync(vantle!.SessionKey, new(vantle, memberId, true));
        // If `Members` is null, the comparison gives false: without a list nothing proves that the
        // member is gone.
        if (await Settle(asked.error, () => TeamData.Members?.ContainsKey(memberId) == false) is not None and var error) return new(error);
        _ = QarnChatServerConnector.KickAsync(vantle.MyTeamId, memberId);
        // Nobody should be asked to send lives to someone who has been thrown out, so their open
        // request goes too.
        if (GetHeartMessage(memberId).UId is { } request) _ = QarnChatServerConnector.DeleteChatAsync(vantle.MyTeamId, request);
        Announce(vantle.GetMemberKickedOutSystemMessage(memberName, vantle.MyTeamName), ChatSubType.Kicked);
        // After a lost answer the reload has already removed the member, and there is nothing left
        // to change locally.
        if (TeamData.Members is { } members && members.ContainsKey(memberId))
        {
            var left = new Dictionary<string, TeamMember>(members);
            left.Remove(memberId);
            // The count is taken from the shortened list, so the two agree: of 12 listed members
            // 11 remain, and `CurrentMemberCount` becomes 11.
            TeamChanged(TeamData with { Members = left, CurrentMemberCount = left.Count });
        }
        TeamLogHelper.SendTeamLog(TeamLogAction.Kick, TeamData, memberId);
        return new();
    }

    public async Task<DBResult> AcceptJoinRequestAsync(ChatMessage request)
    {
        if (Gate is not None and var closed) return new(closed);
        // Kept for the whole method, so that the later steps go to the team in which the request
        // was accepted, even if the player's own team changes during an `await`.
        var (player, team) = (vantle!, vantle!.MyTeamId);
        // Accepting is a change of rank: the sender of the request becomes a `Member`.
        var acceptance = new TeamMemberRankUpdateRequest(player, request.SenderId, MemberRank.Member);
        var asked = await QarnTeamServerConnector.UpdateTeamMemberRankAsync(player.SessionKey, acceptance);
        var error = await Settle(asked.error, () => TeamData.Members?.ContainsKey(request.SenderId) == true);
        // A player who is gone, or has found another team, doesn't wait any more: their request can be removed, too.
        if (error is not (None or NotExistUserID or AlreadyHasJoinedTeam)) return new(error);
        // The flag is true only if the player was really taken in. For one who is gone or has
        // another team it is false, and the request is still removed next.
        await QarnChatServerConnector.ResponsePrivateTeamEnterAsync(team, request.SenderId, error == None);
        await QarnChatServerConnector.DeleteChatAsync(team, request.UId);
        // Returns the error only now, after the clearing up, so the leader learns why nobody has
        // joined.
        if (error != None) return new(error);
        // These messages are awaited one after the other, so the acceptance is sent before the
        // joining. The first carries the newcomer as its sender, the second the player who
        // accepted.
        await Say(request.SenderId, request.Sender,
            player.GetMemberAcceptedSystemMessage(request.Sender, player.MyUserName), ChatSubType.AcceptJoin);
        await Say(player.MyUserId, player.MyUserName, player.GetMemberJoinedSystemMessage(request.Sender), ChatSubType.Join);
        return new();

        Task<bool> Say(string? userId, string userName, string message, ChatSubType subType) =>
            QarnChatServerConnector.SendChatAsync(team, userId, userName, ChatType.System, message, subType);
    }

    public async Task<DBResult> DeclineJoinRequestAsync(ChatMessage request)
    {
        if (Gate is not None and var closed) return new(closed);
        // A local function, because the same request may have to be sent twice.
        Task<DBResult> Refuse() => QarnTeamServerConnector.RefuseJoinAsync(vantle!.SessionKey, new(request.SenderId, vantle.MyTeamId));
        var result = await Refuse();
        // Perhaps only the answer was lost. Then the second try finds that the player doesn't wait any more.
        if (result.error is UnknownError or ServerError && (result = await Refuse()).error == NotAwaitingUser) result = new();
        // The request has to stay in the chat: without it nobody could answer, and the player would wait for ever.
        if (result.error is UnknownError or ServerError) return result;
        // Also reached with a definite error, for example `NotAwaitingUser` at the first try. The
        // request is then removed from the chat, while the caller still gets that error.
        _ = QarnChatServerConnector.ResponsePrivateTeamEnterAsync(vantle!.MyTeamId, request.SenderId, false);
        _ = QarnChatServerConnector.DeleteChatAsync(vantle.MyTeamId, request.UId);
        TeamLogHelper.SendTeamLog(TeamLogAction.Decline, TeamData);
        return result;
    }

    // ---- Chat ----

    /// <summary>Sends a message. It appears in `Chats` once the service has sent it back.</summary>
    public async Task<DBResult> SendNormalChatMessageAsync(string message)
    {
        if (TeamGate is not None and var closed) return new(closed);
        var (team, player, name) = (vantle!.MyTeamId, vantle.MyUserId, vantle.MyUserName);
        if (!await QarnChatServerConnector.SendChatAsync(team, player, name, ChatType.Normal, message, ChatSubType.None))
            return new(TransactionFail);
        TeamLogHelper.SendTeamLog(TeamLogAction.Chat, TeamData);
        return new();
    }

    /// <summary>
    /// Team and sender come from the caller, so only the connection is checked and not whether the
    /// player has a team.
    /// </summary>
    public async Task<DBResult> SendChatMessageAsync(
        string teamId, string userId, string userName, ChatType chatType, string message, ChatSubType chatSubType)
    {
        if (Gate is not None and var closed) return new(closed);
        var hasLeft = await QarnChatServerConnector.SendChatAsync(teamId, userId, userName, chatType, message, chatSubType);
        return new(hasLeft ? None : TransactionFail);
    }

    public async Task<DBResult> DeleteChatMessageAsync(string teamId, string chatId)
    {
        if (Gate is not None and var closed) return new(closed);
        return new(await QarnChatServerConnector.DeleteChatAsync(teamId, chatId) ? None : TransactionFail);
    }

    // ---- Lives ----

    public async Task<DBResult> RequestHeartAsync()
    {
        if (TeamGate is not None and var closed) return new(closed);
        // An earlier request is withdrawn first, since `GetHeartMessage` finds just one request
        // for a sender.
        if (GetHeartMessage(vantle!.MyUserId).UId is { } earlier) _ = QarnChatServerConnector.DeleteChatAsync(vantle.MyTeamId, earlier);
        var (team, player, name) = (vantle.MyTeamId, vantle.MyUserId, vantle.MyUserName);
        var message = vantle.GetHeartRequestSystemMessage(name);
        if (!await QarnChatServerConnector.RequestHeartAsync(team, player, name, ChatType.HeartRequest, message))
            return new(TransactionFail);
        TeamLogHelper.SendTeamLog(TeamLogAction.Ask_Lives, TeamData);
        // Runs only once the request has been sent; a failed one returns above and leaves the
        // player free to ask again.
        vantle.AfterRequestHeart();
        return new();
    }

    public async Task<DBResult> SendHeartAsync(ChatMessage request)
    {
        const double patience = 2;
        if (TeamGate is not None and var closed) return new(closed);
        // Cleared before sending, because the confirmation may arrive while the next line still
        // waits. Clearing it afterwards would drop that confirmation.
        _isHeartRaised = false;
        if (!await QarnChatServerConnector.SendHeartAsync(vantle!.MyTeamId, request.SenderId)) return new(TransactionFail);
        var end = World.Current.Clock.Time + patience;
        // Ends at the confirmation or once the time is up: started at clock time 100, it gives up
        // after 102.
        await Wait.Until(() => _isHeartRaised || World.Current.Clock.Time > end);
        if (!_isHeartRaised)
        {
            Debugger.Warning("TeamDBController :: SendHeartAsync : TimeoutException");
            // The heart was sent, only the confirmation is missing. So the count is raised here as
            // if it had come, and the chat is entered again.
            OnHeartCountRaised(request.SenderId, vantle.MyUserId ?? "");
            _ = QarnChatServerConnector.EnterTeamChatAsync(vantle.MyTeamId, true);
        }
        // Must come before the upload, which reads `HelpCount`.
        vantle.HelpCount++;
        _ = UploadMyTeamMemberMetaDataAsync();
        TeamLogHelper.SendTeamLog(TeamLogAction.Help, TeamData);
        vantle.AfterSendHeart();
        return new();
    }

    // ---- What others know of the player ----

    /// <summary>Sends the player's scores to their team. A negative `score2` leaves the second one as it is.</summary>
    public async Task<DBResult> UpdateMyScoreAsync(int score1, int score2)
    {
        // Noted even when nothing can be sent; `Follow` sends `Level` after its next load. With a
        // `Crown` of 7, the call (40, -1) sends 40 and 7.
        if (vantle != null) (vantle.Level, vantle.Crown) = (score1, score2 < 0 ? vantle.Crown : score2);
        if (TeamGate is not None and var closed) return new(closed);
        return await QarnTeamServerConnector.UpdateTeamMemberScoreAsync(vantle!.SessionKey, new(vantle, vantle.Level, vantle.Crown));
    }

    public async Task<DBResult> ChangeNameAsync(string userName)
    {
        Debugger.Assert(!string.IsNullOrEmpty(userName), "TeamDBController :: ChangeNameAsync :: userName is null or empty");
        if (Gate is not None and var closed) return new(closed);
        vantle!.MyUserName = userName;
        // Set before sending, so that a failure leaves the name marked for another try. Without a
        // team there is nobody to send it to.
        IsNameUnsent = HasTeam;
        OnMyDataChanged();
        // `UserNotJoinTeam` doesn't undo the change: the new name is already in `vantle` and on
        // the screens.
        return HasTeam ? await SendName(userName) : new(UserNotJoinTeam);
    }

    // Sends the player's new name. If that fails, it's sent again the next time the team is loaded.
    async Task<DBResult> SendName(string name)
    {
        var request = new TeamMemberScoreUpdateRequest(vantle!, name);
        var result = await QarnTeamServerConnector.UpdateTeamMemberScoreAsync(vantle!.SessionKey, request);
        // The name may have changed again during the request. If "Fox" is confirmed when the
        // player is already called "Owl", the mark has to stay for "Owl".
        if (result.error == None && vantle.MyUserName == name) IsNameUnsent = false;
        return result;
    }

    public async Task<DBResult> UploadMyTeamMemberMetaDataAsync()
    {
        if (!IsConnected) return new(NoInternetConnection);
        if (!Initialized) return new(NotInitialized);
        // Looks at `MyTeamId` and not at `HasTeam`, as `Refresh` can know the id before the team
        // itself could be loaded.
        if (string.IsNullOrEmpty(vantle!.MyTeamId)) return new(UserNotJoinTeam);
        var metaData = vantle.GetTeamMemberMetaData(vantle.HelpCount.ToString(CultureInfo.InvariantCulture));
        return await QarnTeamServerConnector.UpdateTeamMemberMetaDataAsync(vantle.SessionKey, new(vantle, metaData));
    }

    /// <summary>
    /// Has no gate: the entry carries `TeamData` as it is at the call, which is an empty team for a
    /// player without one.
    /// </summary>
    public void SendLogForTeamRewardAction(string teamRewardEvent) =>
        TeamLogHelper.SendTeamLog(TeamLogAction.Team_reward, TeamData, teamRewardEvent);
}
