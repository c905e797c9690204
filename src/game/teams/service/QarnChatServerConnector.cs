/*
 * Keeps one socket to the chat service and turns its events into C# events for the game. Init must
 * come first, then ConnectAsync, which opens the line and attaches the handlers. The service then
 * asks who the player is, and Register answers; until that has happened, Emit holds back whatever
 * the player does, up to the timeout. All methods share one State, which holds the line, the teams
 * entered and whether the log has come. A disconnect clears these flags and the list, so teams
 * have to be entered again.
 */
using System.Runtime.CompilerServices;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Platform.Backend;
using static Glintmoor.Game.Teams.Service.QarnChatConstants;

namespace Glintmoor.Game.Teams.Service;

/// <summary>
/// The connection to the teams' chats. Remembers which of them it has entered, and raises an event for each message.
/// Operations return whether their event was sent; none waits for the service's answer.
/// </summary>
public static class QarnChatServerConnector
{
    /// <summary>
    /// Belongs to the current World, not to this class. Methods that await, and the handlers on the
    /// line, take it into `own` first, so that they go on with the same object.
    /// </summary>
    static State state => World.Current.Get<State>();

    public static event Action<ChatMessage> ChatMessageAdded { add => state.Added += value; remove => state.Added -= value; }
    public static event Action<List<ChatMessage>> ChatMessageListUpdated { add => state.Listed += value; remove => state.Listed -= value; }
    public static event Action<string> ChatMessageDeleted { add => state.Deleted += value; remove => state.Deleted -= value; }

    /// <summary>Raised with a team's id when that team has answered the player's request to join.</summary>
    public static event Action<string> TeamInvited { add => state.Invited += value; remove => state.Invited -= value; }
    /// <summary>
    /// Raised only when the player is the one who was kicked, with the player's own id.
    /// </summary>
    public static event Action<string> KickedRequested { add => state.Kicked += value; remove => state.Kicked -= value; }
    /// <summary>
    /// The HeartData here has a sender's name only; its two ids are empty.
    /// </summary>
    public static event Action<HeartData> OnlineHeartReceived { add => state.Heart += value; remove => state.Heart -= value; }
    public static event Action<List<HeartData>> OfflineHeartReceived { add => state.Hearts += value; remove => state.Hearts -= value; }
    /// <summary>
    /// The first text is the id of the member who asked for the life, the second that of the
    /// sender.
    /// </summary>
    public static event Action<string, string> HeartCountRaised { add => state.HeartCount += value; remove => state.HeartCount -= value; }
    public static event Action<SocketStatusEvent> SocketStatusChanged { add => state.Status += value; remove => state.Status -= value; }

    /// <summary>
    /// Tells only that Init has run, not that there's a connection.
    /// </summary>
    public static bool Initialized => state.vantle != null;
    public static bool Connected => state.line is { IsOpen: true };
    public static IReadOnlyList<string> EnteredTeamList => state.EnteredTeamList;

    public static void Init(Vantle vantle)
    {
        Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: Init ChatServerURL : {vantle.ChatServerURL}");
        // OpenLine reads the address and the player's id from this object when it connects, so
        // both must be set by then, not yet here.
        state.vantle = vantle;
    }

    // ---- The line ----

    public static async Task<bool> ConnectAsync()
    {
        // Returns true once the line is open. A missing Init, user id or address, or a timeout, is
        // logged and gives false; other exceptions go to the caller, and `finally` still allows a
        // new attempt.
        var own = state;
        if (Connected) return true;
        // A second caller gets false at once, even if the first attempt goes on to succeed.
        if (own._connecting)
        {
            Debugger.Warning($"{nameof(QarnChatServerConnector)} :: ConnectAsync : cancelled, already connecting");
            return false;
        }
        own._connecting = true;
        try
        {
            OpenLine(own);
            // After a timeout the line is kept. The next ConnectAsync finds it in OpenLine and
            // just waits for it again.
            await Until(own, static () => Connected);
            return true;
        }
        catch (Exception e) when (e is InvalidOperationException or TimeoutException)
        {
            Debugger.Warning($"{nameof(QarnChatServerConnector)} :: ConnectAsync, error : {e.Message}");
            return false;
        }
        finally { own._connecting = false; }
    }

    static void OpenLine(State own)
    {
        // One line at a time: a second one would attach all the handlers again and raise each
        // event twice. DisconnectAsync sets this to null to allow a new one.
        if (own.line != null) return;
        if (own.vantle is not { } vantle) throw new InvalidOperationException("InitSocketIO must be called after Init");
        if (string.IsNullOrWhiteSpace(vantle.MyUserId)) throw new InvalidOperationException("InitSocketIO UserId is null or empty");
        if (string.IsNullOrEmpty(vantle.ChatServerURL)) throw new InvalidOperationException("There's no chat service");
        var line = own.line = new SocketLine(vantle.ChatServerURL + "/socket/", own.TimeoutSec);
        // The service asks this after connecting. Emit sends nothing before the answer has gone
        // out.
        Hear<RequestInfoResponseData>(line, RequestInfoEvent, _ => Register(own, line));
        Hear<EnterTeamResultResponseData>(line, EnterTeamResultEvent,
            static d => Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnEnterTeamResultEvent isSuccess:{d.result}"));
        Hear<ChatLogData>(line, ChatEvent, d => OnChat(own, d));
        Hear<List<ChatLogData>>(line, ChatLogEvent, d => OnChatLog(own, d));
        // InTeam drops events about a team when the player has none, for instance those that
        // arrive just after leaving.
        Hear<HeartReceivedData>(line, HeartReceiveEvent, d => InTeam(own, () => own.Heart?.Invoke(new("", "", d.userName))));
        Hear<RaiseHeartCountReceivedData>(line, RaiseHeartCountEvent,
            d => InTeam(own, () => own.HeartCount?.Invoke(d.requestUserId ?? "", d.senderUserId ?? "")));
        // Not tied to a team, so it's passed on even to a player without one. A null list becomes
        // an empty one.
        Hear<List<HeartData>?>(line, HeartMessageEvent, d => own.Hearts?.Invoke(d ?? []));
        Hear<DeleteChatResponseData>(line, DeleteChatEvent, d => InTeam(own, () => own.Deleted?.Invoke(d.chatId ?? "")));
        Hear<KickData>(line, KickEvent, d => InTeam(own, () =>
        {
            // The service also reports when others are kicked; those reports are ignored here.
            if (d.userId == own.vantle!.MyUserId) own.Kicked?.Invoke(d.userId!);
        }));
        Hear<LeaveTeamResultResponseData>(line, LeaveTeamResultEvent,
            static d => Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnLeaveTeamResultEvent isSuccess: {d.result}"));
        line.Connected += sid =>
        {
            Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnConnected sid : {sid}");
            own.Status?.Invoke(SocketStatusEvent.Connected);
        };
        line.Disconnected += () =>
        {
            Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnDisconnected");
            // Comes before the event, so listeners already find the list of entered teams empty
            // and can enter again.
            ClearAllCache();
            own.Status?.Invoke(SocketStatusEvent.Disconnected);
        };
        line.Failed += static reason => Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnError, Not Critical error : {reason}");
        // Opened last, when all the handlers are in place, so that no early event is missed.
        line.Open();
    }

    // Calls `handler` at each event with this name. An event that can't be read is left out, and the connection stays open.
    static void Hear<T>(SocketLine line, string name, Action<T> handler) => line.On(name, text =>
    {
        // Content that reads as null reaches the handler, and the NullReferenceException this may
        // cause is caught below. The handler runs inside the `try`, so these two kinds of
        // exception from the game's own listeners end up in the log too.
        try { handler(Json.Read<T>(text)!); }
        catch (Exception e) when (e is System.Text.Json.JsonException or NullReferenceException)
        {
            Debugger.Warning($"{nameof(QarnChatServerConnector)} :: {name} error : {e.Message}");
        }
    });

    static void InTeam(State own, Action tell)
    {
        if (!string.IsNullOrWhiteSpace(own.vantle!.MyTeamId)) tell();
    }

    static void Register(State own, SocketLine line)
    {
        // Uses the line directly. Emit would wait for `registered`, which is set only after this,
        // and so would run into its timeout.
        _ = line.Emit(ResponseInfoEvent, new SendInfo(own.vantle!.MyUserId));
        own.registered = true;
    }

    static void OnChat(State own, ChatLogData data)
    {
        var message = QarnChatDataConverter.ConvertChatLogDataToChatMessage(data);
        // The player's team decides what a message means. With a team, messages from other teams
        // are dropped. Without one, only a system message in the player's own name counts, and
        // it's taken as a team's answer to the request to join.
        var teamId = own.vantle!.MyTeamId;
        if (!string.IsNullOrWhiteSpace(teamId))
        {
            if (message.TeamId == teamId) own.Added?.Invoke(message);
        }
        else if (message.Type == ChatType.System && message.SenderId == own.vantle.MyUserId) own.Invited?.Invoke(message.TeamId);
    }

    static void OnChatLog(State own, List<ChatLogData> log)
    {
        List<ChatMessage> messages = new(log.Count);
        foreach (var entry in log)
            try { messages.Add(QarnChatDataConverter.ConvertChatLogDataToChatMessage(entry, readsExtra: true)); }
            catch (System.Text.Json.JsonException e)
            {
                Debugger.Assert(false, $"QarnChatServerConnector::OnChatLogEvent Exception Occured:{e.Message}");
            }
        // Set before the listeners run, so one that asks for the log again without force doesn't
        // send another request.
        own._chatLogUpdated = true;
        own.Listed?.Invoke(messages);
    }

    /// <summary>Closes the connection. `ConnectAsync` then opens a new one.</summary>
    public static Task<bool> DisconnectAsync()
    {
        var own = state;
        if (own.line is { } line)
        {
            // Cleared before closing, so an Emit that is still waiting sees that its line is gone
            // and returns false.
            own.line = null;
            line.Close();
            ClearAllCache();
        }
        // Also true when there was no line to close.
        return Task.FromResult(true);
    }

    public static void ClearAllCache()
    {
        // The service has to ask who the player is again before Emit lets anything through.
        state.registered = false;
        ClearTeamChatCache();
    }

    public static void ClearTeamChatCache()
    {
        state.EnteredTeamList.Clear();
        state._chatLogUpdated = false;
    }

    // ---- What the player does ----

    public static async Task<bool> EnterTeamChatAsync(string teamId, bool isForceEnter)
    {
        var own = state;
        if (string.IsNullOrWhiteSpace(teamId) || own.vantle is not { } vantle) return false;
        // Without force, a team already entered counts as a success and nothing is sent.
        if (!isForceEnter && own.EnteredTeamList.Contains(teamId)) return true;
        if (!await Emit(EnterTeamChatEvent, new EnterTeamChatRequestData(teamId, vantle.MyUserId, vantle.MyUserName))) return false;
        // Noted only after the event has gone out, so a failed attempt can simply be repeated.
        own.EnteredTeamList.Add(teamId);
        return true;
    }

    public static async Task<bool> LeaveTeamChatAsync(string teamId)
    {
        var own = state;
        // A team that wasn't entered counts as left. The id is removed before sending, so it's
        // forgotten even if the event can't be sent.
        if (!own.EnteredTeamList.Remove(teamId)) return true;
        if (own.vantle is not { } vantle) return false;
        // A player who comes back to this team needs its log again.
        own._chatLogUpdated = false;
        return await Emit(LeaveTeamChatEvent, new LeaveTeamChatRequestData(teamId, vantle.MyUserId, vantle.MyUserName));
    }

    public static Task<bool> ResponsePrivateTeamEnterAsync(string teamId, string requestUserId, bool result) =>
        Emit(JoinPrivateTeamResultEvent, new JoinPrivateTeamResultRequest(Given(teamId), result, Given(requestUserId)));

    public static Task<bool> RequestHeartAsync(string teamId, string? userId, string userName, ChatType chatType, string message)
    {
        Debugger.Assert(
            chatType == ChatType.HeartRequest,
            $"{nameof(QarnChatServerConnector)} :: RequestHeartAsync : chatType is not HeartRequest");
        var type = QarnChatDataConverter.ConvertChatTypeToChatTypeString(chatType);
        return Emit(RequestHeartEvent, new RequestHeartData(Given(teamId), type, Given(userId), Given(userName), Given(message)));
    }

    public static Task<bool> SendChatAsync(
        string teamId, string? userId, string userName, ChatType chatType, string message, ChatSubType chatSubType)
    {
        Debugger.Assert(chatType != ChatType.None, $"{nameof(QarnChatServerConnector)} :: SendChatAsync : chatType is None");
        var type = QarnChatDataConverter.ConvertChatTypeToChatTypeString(chatType);
        var subType = QarnChatDataConverter.ConvertChatSubTypeToChatSubTypeString(chatSubType);
        return Emit(ChatEvent, new ChatRequestData(Given(teamId), type, subType, Given(userId), Given(userName), Given(message)));
    }

    public static Task<bool> DeleteChatAsync(string teamId, string? chatId) =>
        Emit(DeleteChatEvent, new DeleteChatRequestData(Given(teamId), Given(chatId)));

    public static Task<bool> RequestAllChatLogAsync(string teamId, bool forceRequest) =>
        string.IsNullOrWhiteSpace(teamId) || !forceRequest && state._chatLogUpdated
            ? Task.FromResult(false)
            : Emit(ChatLogEvent, new ChatLogRequestData(teamId));

    public static Task<bool> KickAsync(string teamId, string kickedUserId) =>
        Emit(KickEvent, new KickRequestData(Given(teamId), Given(kickedUserId)));
    public static Task<bool> CheckHeartMessageAsync(string? userId) =>
        Emit(CheckHeartMessageEvent, new HeartListRequestData(Given(userId)));
    public static Task<bool> HeartMessageReceiveOk(string? userId) =>
        Emit(HeartMessageReceiveEvent, new HeartMessageReceivedData(Given(userId)));

    public static Task<bool> SendHeartAsync(string teamId, string requestUserId)
    {
        // The sender's id and name come from the object given to Init, so without it there's
        // nothing to send.
        if (state.vantle is not { } vantle) return Task.FromResult(false);
        return Emit(SendHeartEvent, new HeartSendData(Given(teamId), Given(requestUserId), vantle.MyUserId, vantle.MyUserName));
    }

    /// <summary>
    /// Reports a blank argument but still passes it on, with null as empty text. The compiler fills
    /// in the last two parameters: DeleteChatAsync with a null chatId reports "DeleteChatAsync :
    /// chatId is null or empty".
    /// </summary>
    static string Given(string? text, [CallerArgumentExpression(nameof(text))] string name = "", [CallerMemberName] string operation = "")
    {
        Debugger.Assert(!string.IsNullOrWhiteSpace(text), $"{nameof(QarnChatServerConnector)} :: {operation} : {name} is null or empty");
        return text ?? "";
    }

    // Sends an event once the service knows who the player is. Returns false if that takes too long.
    static async Task<bool> Emit(string name, object content)
    {
        var own = state;
        // Without a line there's nothing to wait for, so this fails at once. It doesn't connect by
        // itself.
        if (own.line is not { } line) return false;
        Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: EmitStringAsJSONAsync eventType:{name}");
        try { await Until(own, static () => Connected && state.registered); }
        catch (TimeoutException e)
        {
            Debugger.Warning($"{nameof(QarnChatServerConnector)} :: EmitStringAsJSONAsync eventType:{name}, error:{e.Message}");
            return false;
        }
        // The wait may have outlasted a disconnect and a new connection. An event meant for the
        // old line isn't sent on the new one.
        return own.line == line && await line.Emit(name, content);
    }

    static async Task Until(State own, Func<bool> condition)
    {
        // Turns a wait that ran out into an exception; ConnectAsync and Emit both catch it and
        // return false.
        if (!await Wait.Within(own.TimeoutSec, condition)) throw new TimeoutException("The chat doesn't answer");
    }

    sealed class State
    {
        /// <summary>
        /// Read once when the State is made. It limits the waits here and is also given to the
        /// socket.
        /// </summary>
        public readonly float TimeoutSec = VantleConfig.TimeOutSecond;
        public readonly List<string> EnteredTeamList = [];
        public SocketLine? line;
        public Vantle? vantle;
        /// <summary>
        /// `registered` means that the service has been told the player's id, `_connecting` that a
        /// ConnectAsync is running, and `_chatLogUpdated` that the log has arrived since the last
        /// leave or disconnect.
        /// </summary>
        public bool registered, _connecting, _chatLogUpdated;

        public Action<ChatMessage>? Added;
        public Action<List<ChatMessage>>? Listed;
        public Action<string>? Deleted, Invited, Kicked;
        public Action<HeartData>? Heart;
        public Action<List<HeartData>>? Hearts;
        public Action<string, string>? HeartCount;
        public Action<SocketStatusEvent>? Status;
    }
}
