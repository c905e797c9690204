// Players never see these teams: theirs are in teams/service.
using Glintmoor.Engine;
using Glintmoor.Messages.TeamProtocol;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.TeamProtocol;

namespace Glintmoor.Game.Account.Realtime.Drumond;

/// <summary>
/// Operations on teams: found, join, lead, talk, and give hearts. Most are requests
/// to the backend. It then changes the realtime tree, to which this class listens.
/// </summary>
partial class TeamDBController
{
    /// <summary>
    /// Sends one request, unless `CanAsk` is false. The reply may be null even when the error is
    /// `None`, so callers check both. `question` must create its strings before its table is begun,
    /// since FlatBuffers can't nest them; passing `b.CreateString(...)` as arguments does this, as
    /// arguments are evaluated before the call.
    /// </summary>
    async Task<(DBErrorCode Error, ByteBuffer? Reply)> Ask<T>(string api, Func<FlatBufferBuilder, Offset<T>> question) where T : struct
    {
        if (!CanAsk) return (DBErrorCode.NoInternetConnection, null);
        var (_, error, data) = await CloudFunctions.Send(api, question);
        return (error.ToDBErrorCode(), data == null ? null : new ByteBuffer(data));
    }

    /// <summary>
    /// For requests of which just the error matters. `MyData`, `TeamData` and `Chats` are still the
    /// old ones when it returns, and follow once the listeners hear of the change.
    /// </summary>
    async Task<DBResult> Do<T>(string api, Func<FlatBufferBuilder, Offset<T>> question) where T : struct =>
        new((await Ask(api, question)).Error);

    // ---- Members ----

    public Task<DBResult> JoinTeam(string teamId, string userId, int userLevel) => Do(
        "Team/joinTeam",
        b => JoinTeamReq.CreateJoinTeamReq(b, b.CreateString(teamId), b.CreateString(userId), userLevel));

    /// <summary>
    /// The listeners on the team aren't removed here. That happens in `OnMyDataChanged`, when the
    /// player's record no longer names the team.
    /// </summary>
    public Task<DBResult> LeaveTeam(string teamId, string userId) => Do(
        "Team/leaveTeam",
        b => LeaveTeamReq.CreateLeaveTeamReq(b, b.CreateString(teamId), b.CreateString(userId)));

    /// <summary>
    /// The three ids are all strings, so the compiler won't notice if they're swapped. `KickMember`
    /// takes them in the same order.
    /// </summary>
    public Task<DBResult> PromoteMember(string teamId, string userId, string memberId) => Do(
        "Team/promoteMember",
        b => PromoteMemberReq.CreatePromoteMemberReq(b, b.CreateString(teamId), b.CreateString(userId), b.CreateString(memberId)));

    public Task<DBResult> KickMember(string teamId, string userId, string memberId) => Do(
        "Team/kickMember",
        b => KickMemberReq.CreateKickMemberReq(b, b.CreateString(teamId), b.CreateString(userId), b.CreateString(memberId)));

    /// <summary>
    /// The request is named by its message alone, without a user id. Its badge goes when that
    /// message is removed from the chat, in `OnTeamChatRemoved`.
    /// </summary>
    public Task<DBResult> AcceptJoinRequest(string teamId, string msgId) => Do(
        "Team/acceptJoinRequest",
        b => AcceptJoinRequestReq.CreateAcceptJoinRequestReq(b, b.CreateString(teamId), b.CreateString(msgId)));

    public Task<DBResult> DeclineJoinRequest(string teamId, string msgId) => Do(
        "Team/declineJoinRequest",
        b => DeclineJoinRequestReq.CreateDeclineJoinRequestReq(b, b.CreateString(teamId), b.CreateString(msgId)));

    // ---- Teams ----

    /// <summary>Founds a team. The player belongs to it once their own record says so.</summary>
    public async Task<DBResult<Team>> CreateTeam(
        string teamName, string teamDesc, int badgeIndex, int minLevel, bool isClosed, int maxMemberCount,
        string founderId, int founderLevel)
    {
        var (error, data) = await Ask("Team/createTeam", b => CreateTeamReq.CreateCreateTeamReq(
            b,
            b.CreateString(teamName),
            b.CreateString(teamDesc),
            badgeIndex,
            minLevel,
            isClosed,
            maxMemberCount,
            b.CreateString(founderId),
            founderLevel));
        if (error != DBErrorCode.None) return new(error, new());
        // Without a reply the team still comes back as a success, but with an empty `UId`,
        // `ChatId` and founder's name.
        var made = data == null ? default(CreateTeamResp?) : CreateTeamResp.GetRootAsCreateTeamResp(data);
        // Put together from the arguments and the reply, which saves reading the tree. It's stored
        // neither in `TeamData` nor in the lists; `SetMyTeamNodeRef` loads the team when the
        // player's record names it.
        return new(new Team
        {
            UId = made?.TeamId ?? "",
            Name = teamName,
            Description = teamDesc,
            BadgeIndex = badgeIndex,
            MinLevel = minLevel,
            IsClosed = isClosed,
            MaxMemberCount = maxMemberCount,
            CurrentMemberCount = 1,
            ChatId = made?.ChatId ?? "",
            Members = Team.Founder(founderId, made?.FounderName ?? "", founderLevel),
        });
    }

    /// <param name="edits">"desc", "badge", "min_level" and "closed", as far as they change</param>
    public async Task<DBResult> EditTeam(string teamId, string userId, IReadOnlyDictionary<string, object?> edits)
    {
        var (error, _) = await Ask(
            "Team/editTeam",
            b => EditTeamReq.CreateEditTeamReq(b, b.CreateString(teamId), b.CreateString(userId), b.CreateString(Json.Write(edits))));
        // Applies the same edits at once if it's the team held in `TeamData`, so the caller sees
        // them without waiting for the listener. `OnMyDataValueChanged` isn't invoked here.
        if (error == DBErrorCode.None && teamId == TeamData.UId) TeamData = TeamData.Update(edits);
        return new(error);
    }

    /// <summary>Takes the team from `JoinableTeams` or `CachedTeams` if its members are known there. Otherwise reads it from the realtime tree.</summary>
    public async Task<DBResult<Team>> GetTeam(string teamId)
    {
        if (!CanAsk) return new(DBErrorCode.NoInternetConnection, new());
        // A named entry in `JoinableTeams` goes before one in `CachedTeams`. If the first has a
        // name but no members, the second isn't looked at, and the team is read from the tree.
        var known = JoinableTeams.Find(t => t.UId == teamId) is { Name.Length: > 0 } joinable
            ? joinable
            : CachedTeams.Find(t => t.UId == teamId);
        if (known is { Name.Length: > 0, Members.Count: > 0 }) return new(known);
        var node = await tree.Get(Place($"team_list/{teamId}"));
        if (!node.Exists) return new(DBErrorCode.NotExistTeamID, new());
        var team = new Team().Update(node);
        // Puts the full team where a list already has its id, so the next call finds its members
        // there. A team in neither list isn't added.
        Renew(JoinableTeams, team);
        Renew(CachedTeams, team);
        return new(team);
    }

    /// <summary>
    /// Swaps the entry with the same `UId`, keeping its place. `FindIndex` gives -1 if there's
    /// none; then the list stays as it is and the result is false, which tells `TakeIn` to add the
    /// team.
    /// </summary>
    static bool Renew(List<Team> list, Team team)
    {
        if (list.FindIndex(t => t.UId == team.UId) is not (>= 0 and var at)) return false;
        list[at] = team;
        return true;
    }

    /// <param name="step">the page of the list, from 0 on</param>
    public async Task<List<Team>> GetTeamList(int step, int userLevel)
    {
        var (error, data) = await Ask(
            "Team/getTeamList",
            b => GetTeamsReq.CreateGetTeamsReq(b, b.CreateString(RootRefPath), step, userLevel));
        // A failed request and a page without teams both give an empty list.
        if (error != DBErrorCode.None || data == null) return [];
        var found = GetTeamsResp.GetRootAsGetTeamsResp(data);
        return TakeIn(JoinableTeams, found.TeamsLength, found.Teams);
    }

    /// <summary>
    /// Works like `GetTeamList`, but collects its finds in `CachedTeams`, where `GetTeam` looks
    /// second.
    /// </summary>
    public async Task<List<Team>> SearchTeam(string teamName)
    {
        var (error, data) = await Ask(
            "Team/searchTeams",
            b => SearchTeamsReq.CreateSearchTeamsReq(b, b.CreateString(RootRefPath), b.CreateString(teamName)));
        if (error != DBErrorCode.None || data == null) return [];
        var found = SearchTeamsResp.GetRootAsSearchTeamsResp(data);
        return TakeIn(CachedTeams, found.TeamsLength, found.Teams);
    }

    /// <summary>
    /// Merges an answer into `list` and returns just the teams of that answer. If the list holds A
    /// and B and the answer B and C, the list becomes A, new B, C and the result is B, C. Entries
    /// that come as null are dropped.
    /// </summary>
    static List<Team> TakeIn(List<Team> list, int count, Func<int, Proto.Team?> at)
    {
        // Made into a list at once, so that the caller and `list` share the same `Team` objects. A
        // lazy query would build new ones each time it's read.
        List<Team> found = [.. Enumerable.Range(0, count).Select(at).OfType<Proto.Team>().Select(static t => new Team(t))];
        foreach (var team in found)
            if (!Renew(list, team)) list.Add(team);
        return found;
    }

    /// <summary>Removes the members first, so that nobody is left in a team that's gone.</summary>
    public async Task RemoveTeam(string teamId)
    {
        if (!CanAsk) return;
        var team = Place($"team_list/{teamId}");
        // The chat's id is stored inside the team, so it must be read before the team is removed.
        var chat = (await tree.Get($"{team}/chat_id")).ToStr();
        // Members without a `user_id` are skipped, as there's no record to find for them. Each
        // write is awaited by itself, so one that throws leaves the later steps undone.
        foreach (var member in (await tree.Get($"{team}/members")).Children)
            if (member.Child("user_id").ToStr() is { Length: > 0 } id) await tree.Set($"{User(id)}/team_id", "");
        await tree.Set(team, null);
        // With an empty id the path would end at `chat_list/` and name no single chat.
        if (!string.IsNullOrWhiteSpace(chat)) await tree.Set(Place($"chat_list/{chat}"), null);
        await tree.Set(Place($"team_search_list/{teamId}"), null);
    }

    // ---- Talk ----

    public async Task<DBResult<ChatMessage>> SendChatMessage(string teamId, string sender, string senderId, string msg)
    {
        var (error, data) = await Ask(
            "Team/sendChatMessage",
            b => SendChatMessageReq.CreateSendChatMessageReq(b, b.CreateString(teamId), b.CreateString(senderId), b.CreateString(msg)));
        if (error != DBErrorCode.None || data == null) return new(error, new());
        var sent = SendChatMessageResp.GetRootAsSendChatMessageResp(data);
        // The id and the time come from the backend, while `sender` isn't sent and just fills the
        // result. The message isn't added to `Chats` here; `OnTeamChatChanged` does that when the
        // tree reports it.
        return new(new ChatMessage(sent.SendTime, sent.MsgId ?? "", sender, senderId, msg, ChatType.Normal));
    }

    public async Task<DBResult<ChatMessage>> RequestHeart(string teamId, string sender, string senderId)
    {
        var (error, data) = await Ask(
            "Team/requestHeart",
            b => RequestHeartReq.CreateRequestHeartReq(b, b.CreateString(teamId), b.CreateString(senderId)));
        // Unlike in `SendChatMessage`, a reply is read even if an error comes with it, so the
        // caller can get both and must look at the error first.
        if (data == null) return new(error, new());
        var sent = ReqeustHeartResp.GetRootAsReqeustHeartResp(data);
        return new(error, new ChatMessage(sent.SendTime, sent.MsgId ?? "", sender, senderId, "", ChatType.Normal));
    }

    /// <summary>
    /// `Chats` isn't changed here. When the tree reports the changed message, `OnTeamChatChanged`
    /// swaps it by its `UId`.
    /// </summary>
    public Task<DBResult> SendHeart(string teamId, string msgId, string userId) => Do(
        "Team/sendHeart",
        b => SendHeartReq.CreateSendHeartReq(b, b.CreateString(teamId), b.CreateString(msgId), b.CreateString(userId)));

    /// <summary>
    /// Here the user's id comes before the team's, unlike in the other requests, and swapped
    /// strings would still compile.
    /// </summary>
    public Task<DBResult> Report(string userId, string teamId, string msgId) => Do(
        "Team/report",
        b => ReportChatReq.CreateReportChatReq(b, b.CreateString(userId), b.CreateString(teamId), b.CreateString(msgId)));
}
