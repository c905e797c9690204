// No player gets here: the game's own teams live in services/teams.
using System.Text.Json;
using System.Text.Json.Nodes;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Messages.TeamProtocol;
using Google.FlatBuffers;

namespace Glintmoor.Services.Realtime;

/// <summary>Teams in the shared tree. A call always acts for the player who sent it, whatever ids it names. Only the leader may change the team.</summary>
partial class EntryService
{
    /// <summary>
    /// LongestText limits both a team's description and a chat message.
    /// </summary>
    const int MostMembers = 50, TeamsPerStep = 20, LongestName = 30, LongestText = 200;

    /// <summary>
    /// Each call gets a method that returns its finished reply, or null if it has nothing of its
    /// own to say. Refusals are thrown as Failure.
    /// </summary>
    Dictionary<string, Func<Question, byte[]?>> TeamCalls => new()
    {
        ["Team/createTeam"] = CreateTeam,
        ["Team/getTeamList"] = GetTeams,
        ["Team/searchTeams"] = SearchTeams,
        ["Team/editTeam"] = EditTeam,
        ["Team/joinTeam"] = JoinTeam,
        ["Team/leaveTeam"] = LeaveTeam,
        ["Team/promoteMember"] = PromoteMember,
        ["Team/kickMember"] = KickMember,
        ["Team/acceptJoinRequest"] = AcceptJoinRequest,
        ["Team/declineJoinRequest"] = DeclineJoinRequest,
        ["Team/sendChatMessage"] = SendChatMessage,
        ["Team/requestHeart"] = RequestHeart,
        ["Team/sendHeart"] = SendHeart,
        ["Team/report"] = Report,
        ["TeamChest/getTeamChestState"] = GetChestState,
        ["TeamChest/getReward"] = GetChestReward,
        ["TeamRush/getTeamRushState"] = GetRushState,
        ["TeamRush/getReward"] = GetRushReward,
    };

    // The state of the team's chest and rush, if the player is in a team or the call asks for it.
    (byte[]? Chest, byte[]? Rush) TeamStates(Question question) =>
        !string.IsNullOrEmpty(question.User) && (question.WantsTeamState || TeamIdOf(question, question.User).Length > 0)
            ? (ChestState(question), RushState(question))
            : default;

    // ---- What the tree holds ----

    static string Self(Question question) =>
        string.IsNullOrEmpty(question.User) ? throw new Failure(ErrorCode.NotExistUserID) : question.User;
    /// <summary>
    /// "N" gives 32 hex digits without dashes or slashes, so an id fits into a path of the tree as
    /// one step.
    /// </summary>
    static string NewId() => Guid.NewGuid().ToString("N");
    /// <summary>
    /// Missing and null count as 0, which lets callers add to counts that were never written. A
    /// value that isn't a number throws.
    /// </summary>
    static int Number(JsonNode? from, string key) => (int?)(from as JsonObject)?[key] ?? 0;
    static bool Leads(JsonNode? member) => (bool?)(member as JsonObject)?["is_leader"] ?? false;
    /// <summary>
    /// Adds an empty object if there is none, so reading the members can change the node that is
    /// passed in.
    /// </summary>
    static JsonObject MembersOf(JsonObject team) => (JsonObject)(team["members"] ??= new JsonObject());
    /// <summary>
    /// Gives an empty id for a player without a record as well as for one without a team, so
    /// callers only test the length.
    /// </summary>
    string TeamIdOf(Question question, string user) =>
        tree.Get(question.At($"user_list/{user}/team_id")) is JsonValue id ? (string?)id ?? "" : "";

    // Returns a copy. Changes to it only count after `Keep`.
    JsonObject Team(Question question, string? id) =>
        tree.Get(question.At($"team_list/{Id(id)}"))?.DeepClone() as JsonObject ?? throw new Failure(ErrorCode.NotExistTeamID);

    void Keep(Question question, JsonObject team)
    {
        // Counted anew at each store, because GetTeams relies on this number to find teams with
        // room.
        team["curr_member_count"] = MembersOf(team).Count;
        tree.Set(question.At($"team_list/{Text(team, "uid")}"), team);
    }

    // The player's own team. Fails if `teamId` names another one, or if `asLeader` and they don't lead it.
    JsonObject Home(Question question, string? teamId, bool asLeader = false)
    {
        var team = Team(question, teamId);
        // Looks up the caller's own id among the members, so naming a team isn't enough to act in
        // it.
        var own = MembersOf(team)[Self(question)] ?? throw new Failure(ErrorCode.UserNotJoinTeam);
        return !asLeader || Leads(own) ? team : throw new Failure(ErrorCode.NoAuthority);
    }

    // Notes which team a player is in, and which one they have asked to join. Without one the
    // id is empty, not missing: games don't notice a value that's missing.
    void Settle(Question question, string id, string team, string pending = "")
    {
        // Players without a record are passed over in silence, so a team can still let go of them.
        if (tree.Get(question.At($"user_list/{id}"))?.DeepClone() is not JsonObject user) return;
        user["team_id"] = team;
        // Cleared unless the caller passes an id. Entering a team, leaving one and being declined
        // all end a pending request this way.
        user["pending_team_id"] = pending;
        user["utime"] = now().ToUnixTimeMilliseconds();
        tree.Set(question.At($"user_list/{id}"), user);
    }

    // ---- Founding and finding ----

    byte[]? CreateTeam(Question question)
    {
        var wanted = CreateTeamReq.GetRootAsCreateTeamReq(question.Data);
        var (self, name) = (Self(question), wanted.TeamName?.Trim() ?? "");
        var founder = User(question, self);
        // The name is measured after trimming: 30 characters pass, 31 don't. A missing description
        // passes, since null isn't greater than the limit, and is stored as empty text.
        if (name.Length is 0 or > LongestName || wanted.TeamDesc?.Length > LongestText) throw new Failure(ErrorCode.InappropriateParameter);
        if (TeamIdOf(question, self).Length > 0) throw new Failure(ErrorCode.AlreadyHasJoinedTeam);
        var (id, chat) = (NewId(), NewId());
        // Has no members yet and isn't stored yet. Enter does both. The member limit is forced
        // into range: 0 becomes 1, and 80 becomes 50.
        var team = new JsonObject
        {
            ["uid"] = id,
            ["name"] = name,
            ["desc"] = wanted.TeamDesc ?? "",
            ["badge"] = wanted.BadgeIdx,
            ["min_level"] = wanted.MinLevel,
            ["closed"] = wanted.IsClosed,
            ["max_member_count"] = Math.Clamp(wanted.MaxMemberCount, 1, MostMembers),
            ["heart_count_reset_time"] = Ms(TeamWeek.NextMonday(now())),
            ["chat_id"] = chat,
        };
        // Teams searches this list of names instead of the teams themselves. The two stay in step
        // because EditTeam doesn't accept a new name.
        tree.Set(question.At($"team_search_list/{id}"), name);
        Enter(question, team, self, wanted.FounderLevel, leads: true);
        var reply = new FlatBufferBuilder(256);
        return Finish(reply, CreateTeamResp.CreateCreateTeamResp(
            reply,
            reply.CreateString(id),
            reply.CreateString(chat),
            reply.CreateString(Text(founder, "name"))));
    }

    /// <summary>
    /// Nothing is read until the result is walked through, and ids without a team are skipped.
    /// These nodes aren't cloned, unlike those from Team, so they are only for reading.
    /// </summary>
    IEnumerable<JsonObject> Teams(Question question, Func<string, bool> isMeant) =>
        (tree.Get(question.At("team_search_list")) as JsonObject ?? [])
            .Where(t => isMeant((string?)t.Value ?? ""))
            .Select(t => tree.Get(question.At($"team_list/{t.Key}")))
            .OfType<JsonObject>();

    // Teams that have room for the player and don't require a higher level, a page at a time.
    byte[]? GetTeams(Question question)
    {
        var wanted = GetTeamsReq.GetRootAsGetTeamsReq(question.Data);
        // Filtered before paging, so a page isn't thinned out by teams that don't fit. If a team
        // fills up between two calls, the later ones move forward by a place.
        var open = Teams(question, static _ => true)
            .Where(t => Number(t, "min_level") <= wanted.UserLevel && Number(t, "curr_member_count") < Number(t, "max_member_count"));
        var reply = new FlatBufferBuilder(4096);
        // Step 2 skips 40 teams, and Write takes the next 20. A negative step counts as 0. The
        // teams must be written before the vector that points to them, because FlatBuffers can't
        // nest the two.
        var page = Write(reply, open.Skip(Math.Max(0, wanted.Step) * TeamsPerStep));
        return Finish(reply, GetTeamsResp.CreateGetTeamsResp(reply, GetTeamsResp.CreateTeamsVector(reply, page)));
    }

    byte[]? SearchTeams(Question question)
    {
        var word = SearchTeamsReq.GetRootAsSearchTeamsReq(question.Data).Keyword?.Trim() ?? "";
        var reply = new FlatBufferBuilder(4096);
        // Every name contains the empty text, so without this test an empty search would match all
        // teams. Otherwise any part of a name will do, and only the first 20 matches are sent.
        var found = word.Length == 0 ? [] : Teams(question, name => name.Contains(word, StringComparison.OrdinalIgnoreCase));
        return Finish(reply, SearchTeamsResp.CreateSearchTeamsResp(reply, SearchTeamsResp.CreateTeamsVector(reply, Write(reply, found))));
    }

    static Offset<Team>[] Write(FlatBufferBuilder reply, IEnumerable<JsonObject> teams) => [.. teams.Take(TeamsPerStep).Select(t =>
    {
        // The members are finished before their team begins, for the same reason: a table can't be
        // started inside another one.
        Offset<TeamMember>[] members = [.. MembersOf(t).Select(m => Write(reply, m.Key, m.Value))];
        return Messages.TeamProtocol.Team.CreateTeam(
            reply,
            reply.CreateString(Text(t, "uid")),
            reply.CreateString(Text(t, "name")),
            Number(t, "badge"),
            reply.CreateString(Text(t, "desc")),
            Number(t, "min_level"),
            (bool?)t["closed"] ?? false,
            Number(t, "max_member_count"),
            members.Length,
            reply.CreateString(Text(t, "chat_id")),
            Messages.TeamProtocol.Team.CreateMembersVector(reply, members));
    })];

    static Offset<TeamMember> Write(FlatBufferBuilder reply, string id, JsonNode? member) => TeamMember.CreateTeamMember(
        reply,
        Leads(member),
        Number(member, "weekly_heart_count"),
        reply.CreateString(id),
        reply.CreateString(Text((JsonObject)member!, "user_name")),
        Number(member, "level"));

    byte[]? EditTeam(Question question)
    {
        var wanted = EditTeamReq.GetRootAsEditTeamReq(question.Data);
        // This is a copy, so the edits below count only if all of them pass and Keep is reached.
        var team = Home(question, wanted.TeamId, asLeader: true);
        try
        {
            // Missing edits are parsed as empty text, which isn't JSON, so they end in the catch
            // below.
            if (JsonNode.Parse(wanted.Edits ?? "") is not JsonObject edits) throw new Failure(ErrorCode.InappropriateParameter);
            // Only these four keys are accepted, each with its own type. {"badge": 3, "name": "x"}
            // fails as a whole because of the name, and the badge stays as it was, too.
            foreach (var (key, value) in edits)
                team[key] = (key, value?.GetValueKind()) switch
                {
                    ("desc", JsonValueKind.String) when ((string)value!).Length <= LongestText => (string)value!,
                    ("badge" or "min_level", JsonValueKind.Number) => (int)value!,
                    ("closed", JsonValueKind.True or JsonValueKind.False) => (bool)value!,
                    _ => throw new Failure(ErrorCode.InappropriateParameter),
                };
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidOperationException)
        {
            // Gives broken JSON and numbers that aren't whole, such as a badge of 2.5, the same
            // answer as a key that isn't allowed.
            throw new Failure(ErrorCode.InappropriateParameter);
        }
        Keep(question, team);
        return null;
    }

    // ---- Coming and going ----

    // Lets the player join an open team at once. A closed one gets a request in its chat.
    byte[]? JoinTeam(Question question)
    {
        var wanted = JoinTeamReq.GetRootAsJoinTeamReq(question.Data);
        var (self, team) = (Self(question), Team(question, wanted.TeamId));
        var (user, id) = (User(question, self), Text(team, "uid"));
        if (TeamIdOf(question, self).Length > 0) throw new Failure(ErrorCode.AlreadyHasJoinedTeam);
        // KickMember leaves this mark, which also keeps a kicked player from sending a request to
        // a closed team.
        if (tree.Get(question.At($"team_bars/{id}/{self}")) != null) throw new Failure(ErrorCode.KickMemberID);
        if (wanted.UserLevel < Number(team, "min_level")) throw new Failure(ErrorCode.LevelIsNotEnough);
        CheckRoom(team);
        // For a closed team, an earlier request stands in the way only while the team it went to
        // exists. The id of a deleted team may remain in the player's record and is ignored.
        if (!((bool?)team["closed"] ?? false)) Enter(question, team, self, wanted.UserLevel);
        else if (Text(user, "pending_team_id") is { Length: > 0 } other && tree.Get(question.At($"team_list/{other}")) != null)
            throw new Failure(ErrorCode.PendingJoinRequest);
        else
        {
            Post(question, team, Talk.JoinRequest, self, level: wanted.UserLevel);
            // Still no team, but the id of the one that was asked. Enter needs it to find the
            // request and delete it.
            Settle(question, self, "", id);
        }
        return null;
    }

    /// <summary>
    /// Enter doesn't look at the limit itself, so whoever adds a member to an existing team calls
    /// this first.
    /// </summary>
    static void CheckRoom(JsonObject team)
    {
        if (MembersOf(team).Count >= Number(team, "max_member_count")) throw new Failure(ErrorCode.TeamIsFull);
    }

    // Adds a member. A request to join another team is deleted.
    void Enter(Question question, JsonObject team, string id, int level, bool leads = false)
    {
        var user = User(question, id);
        // When a request is accepted, `asked` is this very team, so this also clears the request
        // that led here.
        if (Text(user, "pending_team_id") is { Length: > 0 } asked && tree.Get(question.At($"team_list/{asked}")) is JsonObject other)
            Forget(question, other, id);
        // Keyed by the player's id and added at the end, which keeps the members in the order they
        // joined.
        MembersOf(team)[id] = new JsonObject
        {
            ["user_id"] = id,
            ["user_name"] = Text(user, "name"),
            ["level"] = level,
            ["is_leader"] = leads,
            ["weekly_heart_count"] = 0,
        };
        Keep(question, team);
        // The team and the player's record each name the other, so both are written. This also
        // clears the pending request.
        Settle(question, id, Text(team, "uid"));
        // A founder gets no message, as there is nobody to tell.
        if (!leads) Post(question, team, Talk.System, id, $"{Text(user, "name")} has joined the team.");
    }

    byte[]? LeaveTeam(Question question)
    {
        Leave(question, Home(question, LeaveTeamReq.GetRootAsLeaveTeamReq(question.Data).TeamId), Self(question));
        return null;
    }

    // If the leader goes, the longest member leads. If the last member goes, the team is deleted.
    void Leave(Question question, JsonObject team, string id)
    {
        var (members, uid) = (MembersOf(team), Text(team, "uid"));
        // Read before the member is removed, because the entry is gone afterwards and both are
        // still needed below.
        var (led, name) = (Leads(members[id]), Text((JsonObject)members[id]!, "user_name"));
        members.Remove(id);
        Settle(question, id, "");
        // Has an effect only during a rush. It uses the rush's own entry, so it doesn't matter
        // that the player is already out of `members`.
        Exile(question, uid, id);
        // Takes back the player's open heart request, so the team can't go on answering someone
        // who has left.
        Forget(question, team, id);
        if (members.Count == 0)
        {
            // Must return without Keep, which would write the empty team back into the tree.
            string[] places = [$"chat_list/{Text(team, "chat_id")}", $"team_search_list/{uid}", $"team_bars/{uid}", $"team_list/{uid}"];
            foreach (var place in places) tree.Set(question.At(place), null);
            return;
        }
        // A JsonObject keeps its entries in the order they were added, so the first one left has
        // been here longest.
        if (led) members.First().Value!["is_leader"] = true;
        // Until here the member was missing only from the copy.
        Keep(question, team);
        Post(question, team, Talk.System, id, $"{name} has left the team.");
    }

    // Makes another member the leader, in place of the one who calls.
    byte[]? PromoteMember(Question question)
    {
        var wanted = PromoteMemberReq.GetRootAsPromoteMemberReq(question.Data);
        var team = Home(question, wanted.TeamId, asLeader: true);
        var next = MembersOf(team)[wanted.MemberId ?? ""] ?? throw new Failure(ErrorCode.NotExistMemberID);
        // The order matters: a leader who names themselves loses the role on this line and gets it
        // back on the next, so the team isn't left without one.
        MembersOf(team)[Self(question)]!["is_leader"] = false;
        next["is_leader"] = true;
        Keep(question, team);
        return null;
    }

    // Removes a member, who can never join this team again.
    byte[]? KickMember(Question question)
    {
        var wanted = KickMemberReq.GetRootAsKickMemberReq(question.Data);
        var (team, id) = (Home(question, wanted.TeamId, asLeader: true), wanted.MemberId ?? "");
        // Leaders go by way of LeaveTeam, which doesn't bar them from coming back.
        if (id == question.User) throw new Failure(ErrorCode.InappropriateParameter);
        if (MembersOf(team)[id] == null) throw new Failure(ErrorCode.NotExistMemberID);
        // Entries under `team_bars` last until the team itself is deleted.
        tree.Set(question.At($"team_bars/{Text(team, "uid")}/{id}"), true);
        Leave(question, team, id);
        return null;
    }

    byte[]? AcceptJoinRequest(Question question)
    {
        var wanted = AcceptJoinRequestReq.GetRootAsAcceptJoinRequestReq(question.Data);
        var team = Home(question, wanted.TeamId, asLeader: true);
        var request = Message(question, team, wanted.MsgId, Talk.JoinRequest);
        // Checked again, because the team may have filled up since the player asked.
        CheckRoom(team);
        // The player and the level come from the stored request, not from the leader's call.
        // Someone who has joined another team meanwhile has no request here any more, since Enter
        // deleted it.
        Enter(question, team, Text(request, "sender_id"), Number(request, "level"));
        return null;
    }

    byte[]? DeclineJoinRequest(Question question)
    {
        var wanted = DeclineJoinRequestReq.GetRootAsDeclineJoinRequestReq(question.Data);
        var team = Home(question, wanted.TeamId, asLeader: true);
        // Must be read before Forget deletes the message that holds it.
        var asker = Text(Message(question, team, wanted.MsgId, Talk.JoinRequest), "sender_id");
        Forget(question, team, asker);
        // Clears the pending id, without which JoinTeam would refuse the player's next request to
        // a closed team. They have no team to lose, since entering one deletes the request.
        Settle(question, asker, "");
        return null;
    }
}
