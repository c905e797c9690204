using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Gets the clicks on buttons in the chat's rows.</summary>
public interface IChatItemClickListener
{
    void OnClickSendHeart(ChatMessage message, Vector2 position);
    void OnClickAnswerRequestJoin(ChatMessage message, int btnIdx);
}

/// <summary>The team's chat, with a field for the player's own messages below it.</summary>
public sealed class TeamChatUI : TeamUIBase, IChatItemClickListener
{
    public const int RequestHeartCoolTime = 240, MaxChatTextLength = 90;
    const double Scrolls = .5;

    readonly TableView list;
    readonly TextField inputField = new()
    {
        Left = 28, Width = 576, Bottom = 32, Height = 76,
        Limit = MaxChatTextLength, KeepsFocus = true, RightRoom = 70,
        Placeholder = "Write to your team", Name = "Chat",
    };
    readonly Button requestHeartButton = new("Ask for lives", ButtonStyle.Primary, "icon-heart")
    {
        Left = 28, Bottom = 116, Width = 576, Height = 62,
        TextSize = 25, Name = "AskLives", Sound = "vantle_button_click",
    };
    readonly Button disabledRequestButton = new("", ButtonStyle.Grey, "icon-heart")
    {
        Left = 28, Bottom = 116, Width = 576, Height = 62,
        TextSize = 25, Name = "AskLivesLater", Sound = null,
    };
    readonly TimerTextUpdater countdown;
    List<ChatMessage> chatMsgs = [];
    readonly Dictionary<string, (TeamChatListItem Row, Vector2 Place)> kept = [];
    readonly List<(TeamChatListItem Row, Vector2 Place)> moved = [];
    bool isRefreshing;
    string newest = "";
    (string Text, DateTime Time)? unsent;
    string addressee = "";

    public TeamChatUI()
    {
        list = new TableView
        {
            Left = 20, Right = 20, Top = 149, Bottom = Foot, Name = "Messages",
            OnGetTotalCellItemCount = () => chatMsgs.Count,
            OnGetCellItemSize = i => new(592, HeightOf(chatMsgs[i])),
            OnGetCellItem = Fill,
            OnReleaseCellItem = row => Release((row.Require<TeamChatListItem>(), row.AnchoredPosition)),
            contentBottomPadding = 6,
        };
        countdown = new TimerTextUpdater(TimerTypeImpl.TeamRequestHeartCooltime)
        {
            Show = text => disabledRequestButton.Text = text,
            onTimerEnd = UpdateRequestHeartButton,
        };
        inputField.FocusChanged = static isOn => { if (isOn) VoskSoundHelper.Play("vantle_button_click"); };
        inputField.Changed = OnChatTyping;
        inputField.Ended = (_, why) => { if (why == EditEnd.Entered) OnChatFinished(); };
        requestHeartButton.Clicked = () => Flow.Run(OnClickRequestHeart);
        disabledRequestButton.Clicked = static () => MessageBoxAnim.Show("You have to wait until\nyou can request lives.");
    }

    const float Foot = 112, HeartFoot = 70;

    public override Element Tree()
    {
        inputField.Add(new Button(new Image("key-enter") { Stretch = true, TakesTouch = false })
        {
            Right = 8, Width = 70, Height = 54, Name = "Send",
            Clicked = OnChatFinished,
        });
        return new Element { Stretch = true, Name = "ChatView", Children = [list, requestHeartButton, disabledRequestButton, inputField] }
            .With(this, countdown);
    }

    protected override void OnEnable()
    {
        newest = "";
        // A text that was begun for another team isn't kept.
        if (addressee != teams.MyData.TeamId) (addressee, inputField.Text, unsent) = (teams.MyData.TeamId, "", null);
        UpdateChat(teams.Chats);
        UpdateRequestHeartButton();
        TeamDBController.OnMyChatValueChanged.AddListener(UpdateChat);
        TeamDBController.OnMyDataValueChanged.AddListener(OnMyDataChanged);
        // After midnight, yesterday's messages show "1d ago" instead of a time.
        Midnight.Passed += Refresh;
    }

    protected override void OnDisable()
    {
        TeamDBController.OnMyChatValueChanged.RemoveListener(UpdateChat);
        TeamDBController.OnMyDataValueChanged.RemoveListener(OnMyDataChanged);
        Midnight.Passed -= Refresh;
        chatMsgs = [];
        Abandon();
    }

    public override void Abandon() => list.ClearAllCells();

    // The player may have another rank now, and ranks see different rows.
    void OnMyDataChanged(User user, Team team) => UpdateChat(teams.Chats);

    // ---- The list ----

    // The height of a message's row. Most types have a fixed one, so that few texts have to be measured.
    static float HeightOf(ChatMessage message) => message.Type switch
    {
        ChatType.Normal or ChatType.JoinRequest or ChatType.HeartRequest => 110,
        _ => TeamChatSystem.HeightOf(message.Message),
    };

    // Fills a row of the list. During `Refresh`, a row that already showed this message is used again.
    Element Fill(int index)
    {
        var message = chatMsgs[index];
        var isKept = kept.Remove(message.UId ?? "", out var old);
        var row = isKept ? old.Row : Pool.GetItem<TeamChatListItem>("Vantle_TeamChatListItem", list.Content)!;
        if (isKept) moved.Add(old);
        row.SetData(message);
        if (message.UId == newest) row.Arrive();
        return (Element)row.Object;
    }

    void Release((TeamChatListItem Row, Vector2 Place) cell)
    {
        if (!isRefreshing || !kept.TryAdd(cell.Row.Id, cell)) cell.Row.Abandon();
    }

    // Fills the list anew. Messages that are gone fold up, and the rows below move to their new places.
    void Refresh()
    {
        isRefreshing = true;
        list.RefreshAll();
        isRefreshing = false;
        foreach (var (id, (row, _)) in kept)
            if (chatMsgs.Exists(c => c.UId == id)) row.Abandon();
            else row.Leave();
        foreach (var (row, place) in moved)
        {
            var element = (Element)row.Object;
            var now = element.AnchoredPosition;
            if (now == place) continue;
            element.AnchoredPosition = place;
            element.MoveAnchoredTo(now, .2).SetEase(Ease.OutQuad);
        }
        kept.Clear();
        moved.Clear();
    }

    public void UpdateChat(List<ChatMessage>? chats)
    {
        if (chats == null || !teams.IsConnected) return;
        var (count, last) = (chatMsgs.Count, chatMsgs.Count > 0 ? chatMsgs[^1].UId : null);
        chatMsgs = CalculateDisplayableChats(chats);
        newest = count > 0 && chatMsgs.Count > 0 && chatMsgs[^1].UId is { } latest && latest != last ? latest : "";
        Refresh();
        if (chatMsgs.Count != count) ShowNews(World.Clock.RealTime < answeredAt + Answers, count == 0 ? 0 : (float)Scrolls);
        newest = "";
        ForgetIfHeard();
    }

    public void ShowNews() => ShowNews(isAnswering: false, 0);

    // Scrolls to the newest message or, if the player has just answered a request to join, to the next request.
    void ShowNews(bool isAnswering, float seconds)
    {
        if (isAnswering && chatMsgs.FindIndex(static c => c.Type == ChatType.JoinRequest) is >= 0 and var asking)
            list.FocusItem(asking, .5f, seconds);
        else if (chatMsgs.Count > 0) list.FocusItem(chatMsgs.Count - 1, 1, seconds);
    }

    /// <summary>The messages that the player may see, by their time. Those of the same time keep their order.</summary>
    public static List<ChatMessage> CalculateDisplayableChats(List<ChatMessage> chats)
    {
        var decides = teams.Me?.Rank >= MemberRank.CoLeader;
        return [.. chats
            .Where(c => c.Type != ChatType.None && (decides || c.Type != ChatType.JoinRequest))
            .OrderBy(static c => c.SendTime)];
    }

    // ---- Writing ----

    static void OnChatTyping(string text)
    {
        if (text.Length >= MaxChatTextLength) MessageBoxAnim.Show($"The maximum number of characters is {MaxChatTextLength}!");
    }

    void OnChatFinished()
    {
        var text = inputField.Text.Trim();
        if (text.Length == 0) return;
        if (BadWordFilter.IsContainBadWord(text)) MessageBoxAnim.Show("Your message is inappropriate!");
        else
        {
            inputField.Text = "";
            Flow.Run(() => Send(text));
        }
    }

    // Sends a message. If that fails, its text comes back into the field.
    async Task Send(string text)
    {
        var time = World.Clock.Now.UtcDateTime;
        var result = await teams.SendNormalChatMessageAsync(text);
        if (result.error == DBErrorCode.None) return;
        MessageBoxAnim.Tell(result.error);
        if (inputField.Text.Length > 0) return;
        inputField.Text = text;
        unsent = (text, time);
    }

    // If an unsent text has appeared in the chat, only the answer to it was lost: take it out of the field.
    void ForgetIfHeard()
    {
        if (unsent is not var (text, time)) return;
        if (inputField.Text != text) unsent = null;
        else if (chatMsgs.Exists(c => c.SenderId == teams.MyData.UId && c.Message == text && c.SendTime > time.AddSeconds(-5)))
        {
            unsent = null;
            inputField.Text = "";
        }
    }

    // ---- Lives ----

    public void UpdateRequestHeartButton()
    {
        var isOn = teams.GetVantle().EnableHeartSystem;
        var isWaiting = isOn && TimerManager.Instance.IsRunning(TimerTypeImpl.TeamRequestHeartCooltime);
        (requestHeartButton.Active, disabledRequestButton.Active) = (isOn && !isWaiting, isWaiting);
        list.Bottom = isOn ? Foot + HeartFoot : Foot;
    }

    async Task OnClickRequestHeart()
    {
        if (!teams.GetVantle().BeforeRequestHeart(out var failMessage))
        {
            if (failMessage.Length > 0) MessageBoxAnim.Show(failMessage);
            return;
        }
        var result = await Loading.While(teams.RequestHeartAsync);
        if (result.error == DBErrorCode.None) TimerManager.Instance.AddTimer(TimerTypeImpl.TeamRequestHeartCooltime, RequestHeartCoolTime);
        else MessageBoxAnim.Tell(result.error);
        UpdateRequestHeartButton();
        countdown.Follow();
    }

    public void OnClickSendHeart(ChatMessage message, Vector2 position) =>
        Flow.Run(async () => MessageBoxAnim.Tell((await Loading.While(() => teams.SendHeartAsync(message))).error));

    // ---- Who wants to come in ----

    // Ids of requests to join that the player has answered. Their rows stay until the service removes the messages.
    readonly HashSet<string?> answered = [];

    // Seconds after an answer in which changes of the chat count as caused by it.
    const double Answers = 5;
    double answeredAt = double.MinValue;

    public void OnClickAnswerRequestJoin(ChatMessage message, int btnIdx) => Flow.Run(async () =>
    {
        if (!answered.Add(message.UId)) return;
        answeredAt = World.Clock.RealTime;
        var isAccepted = btnIdx == 1;
        Task<DBResult> Decide() => isAccepted ? teams.AcceptJoinRequestAsync(message) : teams.DeclineJoinRequestAsync(message);
        var error = DBErrorCode.UnknownError;
        try { error = (await Loading.While(Decide)).error; }
        finally
        {
            if (error != DBErrorCode.None) answered.Remove(message.UId);
        }
        if (isAccepted && error == DBErrorCode.TeamIsFull) MessageBoxAnim.Show("This team is full");
        else if (isAccepted && error == DBErrorCode.AlreadyHasJoinedTeam) MessageBoxAnim.Show("This user already joined another team.");
        else MessageBoxAnim.Tell(error);
    });
}
