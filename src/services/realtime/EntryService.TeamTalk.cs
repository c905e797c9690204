// No player gets here: the game's own teams live in services/teams.
using System.Text.Json.Nodes;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Messages.TeamProtocol;
using Google.FlatBuffers;

namespace Glintmoor.Services.Realtime;

/// <summary>The chat of a team. Requests to join or for hearts are messages in it, too.</summary>
partial class EntryService
{
    const int MostLines = 100, MostHearts = 5, Reporters = 3;

    /// <summary>
    /// Numbered from 1, so System is 2, HeartRequest 3 and JoinRequest 4. Messages are stored with
    /// these numbers, so a new kind belongs at the end: moving one would change what old messages
    /// mean.
    /// </summary>
    enum Talk { Normal = 1, System, HeartRequest, JoinRequest }

    string ChatOf(Question question, JsonObject team) => question.At($"chat_list/{Text(team, "chat_id")}");

    (string Id, long Time) Post(Question question, JsonObject team, Talk type, string sender, string text = "", int level = 0)
    {
        var (id, chat, time) = (NewId(), ChatOf(question, team), now().ToUnixTimeMilliseconds());
        // System messages carry no name, though `sender_id` still says whom they are about.
        var name = type == Talk.System ? "" : Text(User(question, sender), "name");
        var line = new JsonObject
        {
            ["uid"] = id,
            ["send_time"] = time,
            ["sender"] = name,
            ["sender_id"] = sender,
            ["msg"] = text,
            ["type"] = (int)type,
        };
        // The level is kept for AcceptJoinRequest, which enters the player with it.
        if (type == Talk.JoinRequest) line["level"] = level;
        tree.Set($"{chat}/{id}", line);
        // Runs after the new message is stored, so that one counts as well: with 101 messages the
        // oldest is deleted. The array keeps the loop apart from its own deletions.
        foreach (var old in Lines(question, team).SkipLast(MostLines).ToArray()) tree.Set($"{chat}/{old.Key}", null);
        return (id, time);
    }

    // The messages, the oldest first.
    IEnumerable<KeyValuePair<string, JsonNode?>> Lines(Question question, JsonObject team) =>
        (tree.Get(ChatOf(question, team)) as JsonObject ?? []).OrderBy(static l => (long?)l.Value?["send_time"] ?? 0);

    /// <summary>
    /// Returns a copy, so changes must be stored again. Without a `type` any kind of message will
    /// do; with one, another kind fails.
    /// </summary>
    JsonObject Message(Question question, JsonObject team, string? id, Talk? type = null)
    {
        var message = tree.Get($"{ChatOf(question, team)}/{Id(id)}")?.DeepClone() as JsonObject
            ?? throw new Failure(ErrorCode.NotExistChatMessageID);
        return type == null || Number(message, "type") == (int)type ? message : throw new Failure(ErrorCode.ChatTypeMismatch);
    }

    // Deletes a player's requests, for hearts and to join, from the team's chat.
    void Forget(Question question, JsonObject team, string id)
    {
        foreach (var (key, line) in Lines(question, team).ToArray())
        {
            if (line is not JsonObject own || Text(own, "sender_id") != id) continue;
            // What the player said, and the system's messages about them, stay in the chat.
            if (Number(own, "type") is (int)Talk.HeartRequest or (int)Talk.JoinRequest) tree.Set($"{ChatOf(question, team)}/{key}", null);
        }
    }

    byte[]? SendChatMessage(Question question)
    {
        var wanted = SendChatMessageReq.GetRootAsSendChatMessageReq(question.Data);
        if (string.IsNullOrWhiteSpace(wanted.Msg) || wanted.Msg.Length > LongestText) throw new Failure(ErrorCode.InappropriateParameter);
        // Home fails for players outside the team, so only members can write in its chat.
        var (id, time) = Post(question, Home(question, wanted.TeamId), Talk.Normal, Self(question), wanted.Msg);
        var reply = new FlatBufferBuilder(64);
        return Finish(reply, SendChatMessageResp.CreateSendChatMessageResp(reply, time, reply.CreateString(id)));
    }

    // A new request replaces the player's last one.
    byte[]? RequestHeart(Question question)
    {
        var (team, self) = (Home(question, RequestHeartReq.GetRootAsRequestHeartReq(question.Data).TeamId), Self(question));
        // Has to come before Post, or the new request would be deleted along with the old one.
        Forget(question, team, self);
        var (id, time) = Post(question, team, Talk.HeartRequest, self);
        var reply = new FlatBufferBuilder(64);
        return Finish(reply, ReqeustHeartResp.CreateReqeustHeartResp(reply, time, reply.CreateString(id)));
    }

    // Each teammate may give one heart. The request keeps their ids in `msg`.
    byte[]? SendHeart(Question question)
    {
        var wanted = SendHeartReq.GetRootAsSendHeartReq(question.Data);
        var (team, self) = (Home(question, wanted.TeamId), Self(question));
        var request = Message(question, team, wanted.MsgId, Talk.HeartRequest);
        // "a|b" means two givers. Without RemoveEmptyEntries, a request nobody has answered would
        // seem to have one.
        var (asker, givers) = (Text(request, "sender_id"), Text(request, "msg").Split('|', StringSplitOptions.RemoveEmptyEntries));
        // All refusals come before the first write, so a refused heart changes nothing. With five
        // givers noted, a sixth is turned away.
        if (asker == self) throw new Failure(ErrorCode.NoAuthority);
        if (givers.Contains(self)) throw new Failure(ErrorCode.AlreadySendHeart);
        if (givers.Length >= MostHearts) throw new Failure(ErrorCode.ReachMaxHeartSendCount);
        request["msg"] = string.Join('|', givers.Append(self));
        tree.Set($"{ChatOf(question, team)}/{wanted.MsgId}", request);

        var (members, at) = (MembersOf(team), now());
        // Each heart gets an id of its own, so several waiting for the same player don't replace
        // each other.
        tree.Set(question.At($"user_list/{asker}/rewards/{NewId()}"), new JsonObject
        {
            ["type"] = (int)RewardType.heart,
            ["count"] = 1,
            ["receive_time"] = Ms(at),
            ["sender"] = Text((JsonObject)members[self]!, "user_name"),
        });
        // No timer resets the weekly counts. The first heart given after the reset time does so
        // for all members and sets the next time, and a missing time counts as long past.
        if (Ms(at) >= ((long?)team["heart_count_reset_time"] ?? 0))
        {
            foreach (var (_, member) in members) member!["weekly_heart_count"] = 0;
            team["heart_count_reset_time"] = Ms(TeamWeek.NextMonday(at));
        }
        // Counts hearts given, not received. It must follow the reset, which would otherwise wipe
        // out this heart.
        members[self]!["weekly_heart_count"] = Number(members[self], "weekly_heart_count") + 1;
        // The count and the reset were only made in the copy from Home, and are stored here.
        Keep(question, team);
        return null;
    }

    // Reports a message. It's deleted once `Reporters` members have done so.
    byte[]? Report(Question question)
    {
        var wanted = ReportChatReq.GetRootAsReportChatReq(question.Data);
        var (team, self) = (Home(question, wanted.TeamId), Self(question));
        var message = Message(question, team, wanted.MsgId, Talk.Normal);
        if (Text(message, "sender_id") == self) throw new Failure(ErrorCode.NoAuthority);
        var reports = (JsonObject)(message["reports"] ??= new JsonObject());
        // Reports are keyed by member, so reporting twice counts once.
        reports[self] = true;
        // Two reporters leave the message in place with their ids. The third makes the value null,
        // which deletes it.
        tree.Set($"{ChatOf(question, team)}/{wanted.MsgId}", reports.Count < Reporters ? message : null);
        return null;
    }
}
