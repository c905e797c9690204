/*
 * Describes what the game and the chat service send each other: the names of events, the records
 * they carry and the codes for kinds of messages. QarnChatServerConnector sends and receives these
 * records. QarnChatDataConverter stands between them and the rest of the game, turning codes into
 * enum values and back, and entries of the service into a ChatMessage without null texts or lists,
 * except for its id.
 */
using Glintmoor.Engine;
using static Glintmoor.Game.Teams.Service.QarnChatConstants;

namespace Glintmoor.Game.Teams.Service;

/// <summary>The names that the chat service has for its events and for the types of messages.</summary>
public static class QarnChatConstants
{
    public const string RequestInfoEvent = "requestInfo";
    public const string ResponseInfoEvent = "responseInfo";
    public const string EnterTeamChatEvent = "enterTeamChat";
    public const string EnterTeamResultEvent = "enterTeamResult";
    public const string LeaveTeamChatEvent = "leaveTeamChat";
    public const string LeaveTeamResultEvent = "leaveTeamResult";
    public const string ChatLogEvent = "chatlog";
    public const string ChatEvent = "chat";
    public const string DeleteChatEvent = "deleteChat";
    public const string KickEvent = "kick";
    public const string JoinPrivateTeamResultEvent = "joinPrivateTeamResult";
    public const string RequestHeartEvent = "requestHeart";
    public const string SendHeartEvent = "sendHeart";
    public const string HeartReceiveEvent = "heartReceive";
    public const string RaiseHeartCountEvent = "raiseHeartCount";
    public const string CheckHeartMessageEvent = "checkHeartMessage";
    public const string HeartMessageEvent = "heartMessage";
    public const string HeartMessageReceiveEvent = "heartMessageReceive";

    public const string NormalMessageType = "n";
    public const string HeartMessageType = "h";
    public const string SystemMessageType = "s";
    public const string JoinMessageType = "j";
    public const string KickMessageType = "k";
    public const string EventMessageType = "e";
    public const string GiftMessageType = "g";
    /// <summary>
    /// Sits at index 0 of the converter's table, where codes that it doesn't know end up too.
    /// </summary>
    public const string UnknownMessageType = " ";

    public const string JoinSubType = "join";
    public const string LeaveSubType = "leave";
    public const string KickedSubType = "kicked";
    public const string AcceptJoinSubType = "accept";
    public const string PromoteSubType = "promote";
    public const string DemoteSubType = "demote";
    public const string DefaultSubType = "";
}

public sealed record RequestInfoResponseData(string? cid);
public sealed record SendInfo(string? userId);
public sealed record EnterTeamChatRequestData(string teamId, string? userId, string userName);
public sealed record EnterTeamResultResponseData(bool result);
public sealed record LeaveTeamChatRequestData(string teamId, string? userId, string userName);
public sealed record LeaveTeamResultResponseData(bool result);
public sealed record ChatLogRequestData(string teamId);
/// <summary>
/// Serves both a single new message and an entry in a log. Those who sent a life are in `senders`
/// for the first and in `extra` for the second.
/// </summary>
public sealed record ChatLogData(
    string? _id, string? teamId, string? type, string? subType, string? userId,
    string? userName, string? context, string? extra, List<string>? senders, DateTimeOffset createdAt);
/// <summary>
/// What `extra` holds in a log entry. That field is JSON inside a text, so it has to be read a
/// second time.
/// </summary>
public sealed record ChatExtraData(List<string>? sender);
public sealed record ChatRequestData(string teamId, string type, string subType, string? userId, string userName, string message);
public sealed record DeleteChatRequestData(string teamId, string? chatId);
public sealed record DeleteChatResponseData(string? chatId);
public sealed record KickRequestData(string teamId, string userId);
public sealed record KickData(string? userId);
public sealed record JoinPrivateTeamResultRequest(string teamId, bool result, string requestUserId);
public sealed record RequestHeartData(string teamId, string type, string? requestUserId, string requestUserName, string message);
public sealed record HeartSendData(string teamId, string requestUserId, string? senderUserId, string senderUserName, string? chatId = null);
public sealed record HeartReceivedData(string? userName);
public sealed record RaiseHeartCountReceivedData(string? teamId, string? requestUserId, string? senderUserId, string? type);
public sealed record HeartListRequestData(string? userId);
public sealed record HeartData(string? _id, string? userId, string? senderName);
public sealed record HeartMessageReceivedData(string? userId);

public enum SocketStatusEvent { Connected, Disconnected, Reconnected }

public static class QarnChatDataConverter
{
    /// <summary>
    /// A code's position is the number of its ChatType, so both must keep the same order. "h"
    /// stands at index 3 and becomes (ChatType)3; moving or inserting an entry here would change
    /// the meaning of those after it.
    /// </summary>
    static readonly string[] types =
    [
        UnknownMessageType, NormalMessageType, SystemMessageType, HeartMessageType,
        JoinMessageType, KickMessageType, EventMessageType, GiftMessageType,
    ];

    /// <summary>
    /// Follows the same rule for ChatSubType: "leave" stands at index 2 and becomes (ChatSubType)2.
    /// </summary>
    static readonly string[] subTypes =
    [
        DefaultSubType, JoinSubType, LeaveSubType, KickedSubType, AcceptJoinSubType, PromoteSubType, DemoteSubType,
    ];

    /// <summary>
    /// IndexOf gives -1 for null or a code that isn't in the table, and Max raises that to 0. So
    /// "h" gives 3, and an unknown "x" gives the same value as UnknownMessageType.
    /// </summary>
    public static ChatType ConvertChatTypeStringToChatType(string? type) => (ChatType)Math.Max(0, Array.IndexOf(types, type));
    public static ChatSubType ConvertChatSubTypeStringToChatSubType(string? subType) =>
        (ChatSubType)Math.Max(0, Array.IndexOf(subTypes, subType));
    /// <summary>
    /// A number outside the table gives the code at index 0 instead of an exception.
    /// </summary>
    public static string ConvertChatTypeToChatTypeString(ChatType type) => types.ElementAtOrDefault((int)type) ?? types[0];
    public static string ConvertChatSubTypeToChatSubTypeString(ChatSubType subType) =>
        subTypes.ElementAtOrDefault((int)subType) ?? subTypes[0];

    /// <summary>Turns an entry of the service into a message. `readsExtra` is for logs, which keep those who have sent lives in `extra`.</summary>
    public static ChatMessage ConvertChatLogDataToChatMessage(ChatLogData data, bool readsExtra = false)
    {
        var type = ConvertChatTypeStringToChatType(data.type);
        // An unexpected type is reported here, but if the assertion lets the code go on, the
        // message is still built.
        Debugger.Assert(type != ChatType.None, "QarnChatDataConverter :: ConvertChatLogDataToChatMessage : ChatType is not expected type");
        // Text in `extra` that isn't valid JSON throws a JsonException to the caller. OnChatLog
        // catches it for each entry, so one bad entry doesn't cost the whole log. When `extra` is
        // empty, `senders` is used even for a log.
        var senders = readsExtra && !string.IsNullOrEmpty(data.extra) ? Json.Read<ChatExtraData>(data.extra)?.sender : data.senders;
        // Missing texts become empty ones, so that ids can be compared without checks for null;
        // UId alone may stay null. The time is turned to UTC: 12:00 at +09:00 becomes 03:00.
        return new()
        {
            SendTime = data.createdAt.UtcDateTime,
            UId = data._id,
            SenderId = data.userId ?? "",
            TeamId = data.teamId ?? "",
            Sender = data.userName ?? "",
            Message = data.context ?? "",
            Type = type,
            SubType = ConvertChatSubTypeStringToChatSubType(data.subType),
            HeartSenderIdList = senders ?? [],
        };
    }
}
