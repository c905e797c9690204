using System.Runtime.CompilerServices;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Teams.Service;

/// The game's end of the open line to the teams' chats. It remembers which rooms it has entered, and tells what it hears.
/// Operations answer whether their event has left; none waits for what the service says to it.
public static class QarnChatServerConnector
{
    static State state => World.Current.Get<State>();

    public static event Action<ChatMessage> ChatMessageAdded
    {
        add => state.ChatMessageAdded += value;
        remove => state.ChatMessageAdded -= value;
    }
    public static event Action<List<ChatMessage>> ChatMessageListUpdated
    {
        add => state.ChatMessageListUpdated += value;
        remove => state.ChatMessageListUpdated -= value;
    }

    /// A message about the player himself while he has no team: one that he has asked has answered.
    public static event Action<string> TeamInvited { add => state.TeamInvited += value; remove => state.TeamInvited -= value; }
    public static event Action<HeartData> OnlineHeartReceived
    {
        add => state.OnlineHeartReceived += value;
        remove => state.OnlineHeartReceived -= value;
    }
    public static event Action<string, string> HeartCountRaised
    {
        add => state.HeartCountRaised += value;
        remove => state.HeartCountRaised -= value;
    }
    public static event Action<List<HeartData>> OfflineHeartReceived
    {
        add => state.OfflineHeartReceived += value;
        remove => state.OfflineHeartReceived -= value;
    }
    public static event Action<string> ChatMessageDeleted
    {
        add => state.ChatMessageDeleted += value;
        remove => state.ChatMessageDeleted -= value;
    }
    public static event Action<string> KickedRequested { add => state.KickedRequested += value; remove => state.KickedRequested -= value; }
    public static event Action<SocketStatusEvent> SocketStatusChanged
    {
        add => state.SocketStatusChanged += value;
        remove => state.SocketStatusChanged -= value;
    }

    public static bool Initialized => state.vantle != null;
    public static bool Connected => state.line is { IsOpen: true };
    public static IReadOnlyList<string> EnteredTeamList => state.EnteredTeamList;

    public static void Init(Vantle vantle)
    {
        Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: Init ChatServerURL : {vantle.ChatServerURL}");
        state.vantle = vantle;
    }

    // ---- The line ----

    public static async Task<bool> ConnectAsync()
    {
        var own = state;
        if (Connected) return true;
        if (own._connecting)
        {
            Debugger.Warning($"{nameof(QarnChatServerConnector)} :: ConnectAsync : cancelled, already connecting");
            return false;
        }
        own._connecting = true;
        try
        {
            OpenLine(own);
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
        if (own.line != null) return;
        if (own.vantle is not { } vantle) throw new InvalidOperationException("InitSocketIO must be called after Init");
        if (string.IsNullOrWhiteSpace(vantle.MyUserId)) throw new InvalidOperationException("InitSocketIO UserId is null or empty");
        if (string.IsNullOrEmpty(vantle.ChatServerURL)) throw new InvalidOperationException("There's no chat service");
        var line = own.line = new SocketLine(vantle.ChatServerURL + "/socket/", own.TimeoutSec);
        Hear<RequestInfoResponseData>(line, QarnChatConstants.RequestInfoEvent, _ => Register(own, line));
        Hear<EnterTeamResultResponseData>(line,
            QarnChatConstants.EnterTeamResultEvent,
            static d => Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnEnterTeamResultEvent isSuccess:{d.result}"));
        Hear<ChatLogData>(line, QarnChatConstants.ChatEvent, d => OnChat(own, d));
        Hear<List<ChatLogData>>(line, QarnChatConstants.ChatLogEvent, d => OnChatLog(own, d));
        Hear<HeartReceivedData>(line,
            QarnChatConstants.HeartReceiveEvent,
            d => InTeam(own, () => own.OnlineHeartReceived?.Invoke(new("", "", d.userName))));
        Hear<RaiseHeartCountReceivedData>(line,
            QarnChatConstants.RaiseHeartCountEvent,
            d => InTeam(own, () => own.HeartCountRaised?.Invoke(d.requestUserId ?? "", d.senderUserId ?? "")));
        Hear<List<HeartData>?>(line, QarnChatConstants.HeartMessageEvent, d => own.OfflineHeartReceived?.Invoke(d ?? []));
        Hear<DeleteChatResponseData>(line,
            QarnChatConstants.DeleteChatEvent,
            d => InTeam(own, () => own.ChatMessageDeleted?.Invoke(d.chatId ?? "")));
        Hear<KickData>(line, QarnChatConstants.KickEvent, d => InTeam(own, () =>
        {
            if (d.userId == own.vantle!.MyUserId) own.KickedRequested?.Invoke(d.userId!);
        }));
        Hear<LeaveTeamResultResponseData>(line,
            QarnChatConstants.LeaveTeamResultEvent,
            static d => Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnLeaveTeamResultEvent isSuccess: {d.result}"));
        line.Connected += sid =>
        {
            Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnConnected sid : {sid}");
            own.SocketStatusChanged?.Invoke(SocketStatusEvent.Connected);
        };
        line.Disconnected += () =>
        {
            Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnDisconnected");
            ClearAllCache();
            own.SocketStatusChanged?.Invoke(SocketStatusEvent.Disconnected);
        };
        line.Failed += static reason => Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: OnError, Not Critical error : {reason}");
        line.Open();
    }

    /// Whatever can't be read is left out, and the line stays.
    static void Hear<T>(SocketLine line, string name, Action<T> handler) => line.On(name, text =>
    {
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
        _ = line.Emit(QarnChatConstants.ResponseInfoEvent, new SendInfo(own.vantle!.MyUserId));
        own.registered = true;
    }

    static void OnChat(State own, ChatLogData data)
    {
        var message = QarnChatDataConverter.ConvertChatLogDataToChatMessage(data);
        var teamId = own.vantle!.MyTeamId;
        if (!string.IsNullOrWhiteSpace(teamId))
        {
            if (message.TeamId == teamId) own.ChatMessageAdded?.Invoke(message);
        }
        else if (message.Type == ChatType.System && message.SenderId == own.vantle.MyUserId) own.TeamInvited?.Invoke(message.TeamId);
    }

    static void OnChatLog(State own, List<ChatLogData> log)
    {
        List<ChatMessage> messages = new(log.Count);
        foreach (var entry in log)
            try { messages.Add(QarnChatDataConverter.ConvertChatLogDataToChatMessage(entry, readsExtra: true)); }
            catch (System.Text.Json.JsonException e) { Debugger.Assert(false,
                $"QarnChatServerConnector::OnChatLogEvent Exception Occured:{e.Message}"); }
        own._chatLogUpdated = true;
        own.ChatMessageListUpdated?.Invoke(messages);
    }

    /// Lets go of the line; the next one is a new one.
    public static Task<bool> DisconnectAsync()
    {
        var own = state;
        if (own.line is { } line)
        {
            own.line = null;
            line.Close();
            ClearAllCache();
        }
        return Task.FromResult(true);
    }

    public static void ClearAllCache()
    {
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
        if (!isForceEnter && own.EnteredTeamList.Contains(teamId)) return true;
        if (!await Emit(QarnChatConstants.EnterTeamChatEvent, new EnterTeamChatRequestData(teamId, vantle.MyUserId, vantle.MyUserName)))
            return false;
        own.EnteredTeamList.Add(teamId);
        return true;
    }

    public static async Task<bool> LeaveTeamChatAsync(string teamId)
    {
        var own = state;
        if (!own.EnteredTeamList.Remove(teamId)) return true;
        if (own.vantle is not { } vantle) return false;
        // Whoever comes back to this team asks for its log again.
        own._chatLogUpdated = false;
        return await Emit(QarnChatConstants.LeaveTeamChatEvent, new LeaveTeamChatRequestData(teamId, vantle.MyUserId, vantle.MyUserName));
    }

    public static Task<bool> ResponsePrivateTeamEnterAsync(string teamId, string requestUserId, bool result) =>
        Emit(QarnChatConstants.JoinPrivateTeamResultEvent, new JoinPrivateTeamResultRequest(Given(teamId), result, Given(requestUserId)));

    public static Task<bool> RequestHeartAsync(string teamId, string? userId, string userName, ChatType chatType, string message)
    {
        Debugger.Assert(
            chatType == ChatType.HeartRequest,
            $"{nameof(QarnChatServerConnector)} :: RequestHeartAsync : chatType is not HeartRequest");
        return Emit(QarnChatConstants.RequestHeartEvent, new RequestHeartData(
            Given(teamId), QarnChatDataConverter.ConvertChatTypeToChatTypeString(chatType), Given(userId), Given(userName),
            Given(message)));
    }

    public static Task<bool> SendChatAsync(
        string teamId, string? userId, string userName, ChatType chatType, string message, ChatSubType chatSubType)
    {
        Debugger.Assert(chatType != ChatType.None, $"{nameof(QarnChatServerConnector)} :: SendChatAsync : chatType is None");
        return Emit(QarnChatConstants.ChatEvent, new ChatRequestData(
            Given(teamId),
            QarnChatDataConverter.ConvertChatTypeToChatTypeString(chatType),
            QarnChatDataConverter.ConvertChatSubTypeToChatSubTypeString(chatSubType),
            Given(userId),
            Given(userName),
            Given(message)));
    }

    public static Task<bool> DeleteChatAsync(string teamId, string? chatId) =>
        Emit(QarnChatConstants.DeleteChatEvent, new DeleteChatRequestData(Given(teamId), Given(chatId)));

    public static Task<bool> RequestAllChatLogAsync(string teamId, bool forceRequest) =>
        string.IsNullOrWhiteSpace(teamId) || !forceRequest && state._chatLogUpdated
            ? Task.FromResult(false)
            : Emit(QarnChatConstants.ChatLogEvent, new ChatLogRequestData(teamId));

    public static Task<bool> KickAsync(string teamId, string kickedUserId) =>
        Emit(QarnChatConstants.KickEvent, new KickRequestData(Given(teamId), Given(kickedUserId)));
    public static Task<bool> CheckHeartMessageAsync(string? userId) =>
        Emit(QarnChatConstants.CheckHeartMessageEvent, new HeartListRequestData(Given(userId)));
    public static Task<bool> HeartMessageReceiveOk(string? userId) =>
        Emit(QarnChatConstants.HeartMessageReceiveEvent, new HeartMessageReceivedData(Given(userId)));

    public static Task<bool> SendHeartAsync(string teamId, string requestUserId) => state.vantle is { } vantle
        ? Emit(
            QarnChatConstants.SendHeartEvent,
            new HeartSendData(Given(teamId), Given(requestUserId), vantle.MyUserId, vantle.MyUserName)) : Task.FromResult(false);

    static string Given(string? text, [CallerArgumentExpression(nameof(text))] string name = "", [CallerMemberName] string operation = "")
    {
        Debugger.Assert(!string.IsNullOrWhiteSpace(text), $"{nameof(QarnChatServerConnector)} :: {operation} : {name} is null or empty");
        return text ?? "";
    }

    /// Waits until the service knows who speaks, but not for long.
    static async Task<bool> Emit(string name, object content)
    {
        var own = state;
        if (own.line is not { } line) return false;
        Debugger.Verbose($"{nameof(QarnChatServerConnector)} :: EmitStringAsJSONAsync eventType:{name}");
        try { await Until(own, static () => Connected && state.registered); }
        catch (TimeoutException e)
        {
            Debugger.Warning($"{nameof(QarnChatServerConnector)} :: EmitStringAsJSONAsync eventType:{name}, error:{e.Message}");
            return false;
        }
        return own.line == line && await line.Emit(name, content);
    }

    static async Task Until(State own, Func<bool> condition)
    {
        if (!await Wait.Within(own.TimeoutSec, condition)) throw new TimeoutException("The chat doesn't answer");
    }

    sealed class State
    {
        public readonly float TimeoutSec = VantleConfig.TimeOutSecond;
        public readonly List<string> EnteredTeamList = [];
        public SocketLine? line;
        public Vantle? vantle;
        public bool registered, _connecting, _chatLogUpdated;

        public Action<ChatMessage>? ChatMessageAdded;
        public Action<List<ChatMessage>>? ChatMessageListUpdated;
        public Action<string>? TeamInvited, ChatMessageDeleted, KickedRequested;
        public Action<HeartData>? OnlineHeartReceived;
        public Action<string, string>? HeartCountRaised;
        public Action<List<HeartData>>? OfflineHeartReceived;
        public Action<SocketStatusEvent>? SocketStatusChanged;
    }
}
