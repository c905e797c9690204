/*
 * Builds the rows of the team chat from pooled parts: an outer row, and inside it one element
 * whose template depends on the message's type and sender. TeamChatListItem.SetData picks the
 * template, keeps or swaps the element and passes the message to ChatMessageElement.SetData, which
 * stores it, lets the subclass fill its labels and returns the row's height. Clicks on Help,
 * Accept and Decline go the other way: the element searches the objects above it for an
 * IChatItemClickListener and hands over the stored message. The row owns its element, and Abandon
 * gives both back to the pool.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A row of the chat. Each type of message has its own `ChatMessageElement`.</summary>
public sealed class TeamChatListItem : Recycler
{
    const float Rise = 16;
    /// <summary>
    /// Null until SetData takes an element from the pool, and again after Release.
    /// </summary>
    ChatMessageElement? currElement;

    static Element Seen(ChatMessageElement element) => (Element)element.Object;

    public void SetData(ChatMessage message)
    {
        // The request templates are named after the enum's members: JoinRequest gives
        // "Vantle_ChatJoinRequest". Renaming a member means renaming its template too. Types
        // without a case of their own are shown as system messages.
        var name = message.Type switch
        {
            ChatType.JoinRequest or ChatType.HeartRequest => $"Vantle_Chat{message.Type}",
            ChatType.Normal =>
                message.SenderId == TeamDBController.Instance.MyData.UId ? "Vantle_ChatNormal_Me" : "Vantle_ChatNormal_Other",
            _ => "Vantle_ChatSystem",
        };
        // An element fits only the template it was made from. Release sets the field to null, so
        // the next step takes a new one.
        if (currElement != null && currElement.itemName != name) Release(ref currElement);
        // An element that shows another message now, or comes from the pool, may still be moved or faded by an old animation.
        if (currElement == null || currElement.Message.UId != message.UId)
        {
            currElement ??= Pool.GetItem<ChatMessageElement>(name, Object)!;
            (Seen(currElement).AnchoredPosition, currElement.Object.Opacity, currElement.Object.UniformScale) = (default, 1, 1);
        }
        ((Element)Object).Height = currElement.SetData(message);
    }

    /// <summary>Lets a new message come up from below.</summary>
    public void Arrive()
    {
        // Needs SetData first, which takes the element. Only the element starts 16 units off and
        // moves to zero; the row stays put, so this doesn't disturb the list's own moves of the
        // row.
        if (currElement is not { } shown) return;
        (Seen(shown).AnchoredPosition, shown.Object.Opacity) = (new(0, -Rise), 0);
        Seen(shown).MoveAnchoredTo(default, .2).SetEase(Ease.OutQuad);
        shown.Object.FadeTo(1, .2);
    }

    /// <summary>
    /// Animations are stopped before the object goes back, or they would go on moving it in the
    /// next row that takes it. The `ref` clears the caller's field, so the row can't use an element
    /// it no longer owns.
    /// </summary>
    static void Release(ref ChatMessageElement? element)
    {
        if (element == null) return;
        Tweens.Current.KillTarget(element.Object);
        Pool.AbandonImmediate(element.Object);
        element = null;
    }

    /// <summary>The id of the message that the row shows.</summary>
    public string Id => currElement?.Message.UId ?? "";

    /// <summary>Folds the row up, and then removes it.</summary>
    public void Leave()
    {
        if (currElement is not { } shown)
        {
            // An empty row has nothing to fade, so no animation would end and call Abandon.
            Abandon();
            return;
        }
        shown.Object.FadeTo(0, .15);
        // The width stays at 1 while the height shrinks to 0. The fade ends .05 seconds earlier,
        // so the message is invisible before the fold is done. The end of the fold gives the row
        // and its element back.
        shown.Object.ScaleTo(new Vector2(1, 0), .2).SetEase(Ease.OutQuad).OnComplete(Abandon);
    }

    public void Abandon()
    {
        // The list may still be moving the row itself, apart from the element's own animations,
        // which Release stops.
        Tweens.Current.KillTarget(Object);
        Release(ref currElement);
        Pool.AbandonImmediate(Object);
    }

    [Template("Vantle_TeamChatListItem")]
    static SceneObject Layout() => new Element { Width = 592, Height = 110 }.With(new TeamChatListItem());
}

/// <summary>Shows one message in a row of the chat.</summary>
public abstract class ChatMessageElement : Recycler
{
    /// <summary>
    /// The row's own layout and the cell size in TeamChatUI repeat this number, so change them
    /// together.
    /// </summary>
    public const float RowWidth = 592;

    protected static TeamDBController teams => TeamDBController.Instance;
    public ChatMessage Message { get; private set; } = new();

    public float SetData(ChatMessage message)
    {
        // Stored before SetDataImpl runs, because SendTime and the click handlers read the message
        // from here.
        Message = message;
        return SetDataImpl(message);
    }

    /// <summary>Shows the message, and returns the row's height.</summary>
    protected abstract float SetDataImpl(ChatMessage message);

    /// <summary>The sender's present name, or the name in the message if they have left the team.</summary>
    public static string GetSenderName(ChatMessage message) =>
        teams.TeamData.Members?.GetValueOrDefault(message.SenderId)?.UserName is { } name && !string.IsNullOrWhiteSpace(name)
            ? name
            : message.Sender;

    protected string SendTime
    {
        get
        {
            // The time counts as UTC whatever its Kind says; ConvertTimeFromUtc throws for a Local
            // one.
            var sent = TimeZoneInfo.ConvertTimeFromUtc(DateTime.SpecifyKind(Message.SendTime, DateTimeKind.Utc), World.Clock.Zone);
            var today = Midnight.Today;
            // Counts calendar days, not spans of 24 hours: a message sent at 23:50 shows "1d ago"
            // twenty minutes later. A date after today, as from a clock that runs behind, gives
            // "0d ago" rather than a negative number.
            return sent.Date == today ? $"{sent.Hour:D2}:{sent.Minute:D2}" : $"{Math.Max(0, (today - sent.Date).Days)}d ago";
        }
    }
}

/// <summary>A message of a teammate or of the player. The bubble's width follows the text; its height is fixed, so long texts get smaller.</summary>
public sealed class TeamChatNormal : ChatMessageElement
{
    /// <summary>
    /// The widest bubble is 466 + 2 * 20 + 14 = 520. A teammate's starts at 74 - 6 = 68 and so ends
    /// at 588, just inside the row's 592.
    /// </summary>
    const float Narrow = 390, Wide = 466, Side = 20, Sign = 74, Tail = 14, Height = 104;
    /// <summary>
    /// Ordered from the largest size to the smallest, as Fit takes the first entry whose number of
    /// lines is enough.
    /// </summary>
    static readonly (float Size, float Leading, float Width, int Lines)[] fits =
    [
        (22, 1.25f, Narrow, 1),
        (21, 1.12f, Wide, 2),
        (20, 1.15f, Wide, 2),
        (18, 1.12f, Wide, 3),
        (16, 1.03f, Wide, 4),
    ];

    /// <summary>
    /// Keyed by the text alone, so a kept style mustn't depend on the sender. SetDataImpl sets the
    /// colour of the player's own messages afterwards.
    /// </summary>
    sealed class Fits { public readonly Dictionary<string, (TextStyle Style, float Width)> Known = []; }

    public required Element bubble { get; init; }
    public required Label senderName { get; init; }
    public required Label message { get; init; }
    public required Label sendTime { get; init; }
    /// <summary>
    /// Null in the player's own messages, which is how SetDataImpl tells the two layouts apart.
    /// </summary>
    public PlayerSign? sign { get; init; }

    protected override float SetDataImpl(ChatMessage message)
    {
        // A sender who has left the team isn't found among the members, and so doesn't count as
        // leader.
        var isLeader = teams.TeamData.Members?.GetValueOrDefault(message.SenderId)?.Rank == MemberRank.Leader;
        senderName.Text = GetSenderName(message);
        sendTime.Text = SendTime;
        var timeWidth = Label.Measure(sendTime.Text, sendTime.Style).X;
        var (style, width) = Fit(message.Message);
        (this.message.Text, this.message.Style) = (message.Message, sign == null ? style.In("#1d4a24") : style);
        // The bubble must also hold its heading. With a name 120 wide and a time 40 wide, `head`
        // is 186, so a shorter text still gets a width of 186, and the bubble 240. Names count for
        // at most 310.
        var head = Math.Min(Narrow - 80, Label.Measure(senderName.Text, senderName.Style, readsTags: false).X) + 26 + timeWidth;
        width = Math.Max(width, head);
        bubble.Width = width + 2 * Side + Tail;
        // The gap of 16 is less than the 26 in `head`, so a name of up to 310 gets at least 10
        // units more than it measures.
        senderName.Width = width - timeWidth - 16;
        sign?.Show(message.SenderId, isLeader);
        // The element is reused for other senders, so the colour is set for leaders and for others
        // alike.
        if (sign != null) senderName.Style = senderName.Style.In(isLeader ? "#a01c68" : "#4a37a4");
        // Must agree with TeamChatUI.HeightOf, which tells the list how much room to leave.
        return 110;
    }

    // Finds the largest size at which a text fits. Results are kept, so each text is only measured once.
    static (TextStyle, float) Fit(string text)
    {
        var known = World.Current.Get<Fits>().Known;
        if (known.TryGetValue(text, out var fit)) return fit;
        // Keeps the cache from growing without end: with 601 texts in it, the next new one empties
        // it first.
        if (known.Count > 600) known.Clear();
        foreach (var (size, leading, most, lines) in fits)
        {
            var style = TextStyle.Body.At(size).In("#4a1f5e") with { Leading = leading };
            var needed = Label.Measure(text, style, most, readsTags: false);
            // Set before the check below, so a text that fits nowhere ends up with the last,
            // smallest entry. A measured width of 100.3 becomes 102, but never more than the
            // entry's own width.
            fit = (style, Math.Min(most, MathF.Ceiling(needed.X) + 1));
            // The .1 allows for rounding. For the second entry the limit is 2 * 21 * 1.12 + .1 =
            // 47.14, so two lines pass and three don't.
            if (needed.Y <= lines * size * leading + .1f) break;
        }
        return known[text] = fit;
    }

    [Template("Vantle_ChatNormal_Other")]
    static SceneObject Other() => Make("chat-other", false);

    [Template("Vantle_ChatNormal_Me")]
    static SceneObject Mine() => Make("chat-me", true);

    static Element Make(string sprite, bool isMine)
    {
        // The side with the tail gets 14 more: the right one for the player, the left one for
        // others. Both margins add up to the 54 that SetDataImpl adds to the text's width.
        var (near, far) = (isMine ? Side : Side + Tail, isMine ? Side + Tail : Side);
        var name = new Label("", TextStyle.Heading.At(21).In(isMine ? "#0f5a1c" : "#4a37a4"))
        {
            Left = near, Top = 12, Height = 26, Align = Align.Start, ReadsTags = false,
        };
        var time = new Label("", TextStyle.Body.At(17).In(isMine ? "#2d6b36" : "#6a4468")) { Right = far, Top = 13, Height = 24 };
        var text = new Label("", TextStyle.Body.At(22))
        {
            Left = near, Right = far, Top = 36, Bottom = 10,
            Align = Align.Start, Wraps = true, ReadsTags = false,
        };
        var bubble = new Element
        {
            Top = 0, Height = Height,
            Children = [new Image(sprite) { Stretch = true, TakesTouch = false }, name, time, text],
        };
        // The bubble is fixed at one edge only, so a change of width moves the other: the player's
        // grows to the left, a teammate's to the right, beside the jewel.
        if (isMine) bubble.Right = 2;
        else bubble.Left = Sign - 6;
        var sign = isMine ? null : new PlayerSign(58) { Left = 5, Top = 24 };
        return new Element { Width = RowWidth, Height = 110, Children = sign == null ? [bubble] : [sign, bubble] }
            .With(new TeamChatNormal { bubble = bubble, senderName = name, message = text, sendTime = time, sign = sign });
    }
}

/// <summary>News of the team, such as a new member.</summary>
public sealed class TeamChatSystem : ChatMessageElement
{
    const float Longest = 470, High = 56, More = 20;
    /// <summary>
    /// A text of 33 characters is the first to be measured. A line is 19 * 1.05 = 19.95 high, so
    /// the limit of 29.9 in HeightOf lies between one line and two.
    /// </summary>
    const int Short = 32;
    /// <summary>
    /// Shared by the label and HeightOf, so that what is measured is what is shown.
    /// </summary>
    static readonly TextStyle style = TextStyle.Body.At(19).In("#6b4a3a") with { Leading = 1.05f, IsEnglish = true };

    public required Element plate { get; init; }
    public required Label title { get; init; }
    public required Label msg { get; init; }

    /// <summary>The height for a text: long names need a second line. Short texts always fit on one, and aren't measured.</summary>
    public static float HeightOf(string text) =>
        text.Length > Short && Label.Measure(text, style, Longest, readsTags: false).Y > 1.5f * style.Size * style.Leading ? High + More : High;

    protected override float SetDataImpl(ChatMessage message)
    {
        (title.Text, msg.Text) = (message.Message, SendTime);
        // Widened first, since the label may still have the narrow width of an earlier message and
        // would wrap by it.
        title.Width = Longest;
        // The label is only as wide as its text, as the time stands right beside it.
        title.Width = MathF.Ceiling(title.TextWidth) + 1;
        // The list asks the same method for the cell's size, so row and cell agree. One line gives
        // 56, with a plate of 44; two lines give 76 and 64.
        var high = HeightOf(title.Text);
        (((Element)Object).Height, plate.Height, title.Height) = (high, high - 12, high - 18);
        return high;
    }

    [Template("Vantle_ChatSystem")]
    static SceneObject Layout() => new Element
    {
        Width = RowWidth, Height = 56,
        Children =
        [
            new Row
            {
                Spacing = 12, Padding = new(26, 0, 26, 3),
                Children =
                [
                    new Image("chat-system") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                    new Label("", style)
                    {
                        Wraps = true, ReadsTags = false,
                    }.Into(out var title),
                    new Label("", TextStyle.Body.At(16).In("#94714f")).Into(out var time),
                ],
            }.Into(out var plate),
        ],
    }.With(new TeamChatSystem { plate = plate, title = title, msg = time });
}

/// <summary>A player asks to join the team.</summary>
public sealed class TeamChatRequestJoin : ChatMessageElement
{
    public required Label senderName { get; init; }
    public required Button declineButton { get; init; }
    public required Button acceptButton { get; init; }
    public required PlayerSign sign { get; init; }

    protected override void OnWake()
    {
        // The handlers read Message at the time of the click, so they stay right when the element
        // shows another request.
        declineButton.Clicked = () => Answer(0);
        acceptButton.Clicked = () => Answer(1);
    }

    /// <summary>
    /// 0 declines and 1 accepts, as the listener expects. It is looked up at each click, because a
    /// pooled element can move to another row; without a listener, nothing happens.
    /// </summary>
    void Answer(int btnIdx) => Object.GetComponentInParentRecursive<IChatItemClickListener>()?.OnClickAnswerRequestJoin(Message, btnIdx);

    protected override float SetDataImpl(ChatMessage message)
    {
        // Taken from the message, as someone who still asks to join isn't looked up among the
        // members.
        senderName.Text = message.Sender;
        sign.Show(message.SenderId, false);
        return 110;
    }

    [Template("Vantle_ChatJoinRequest")]
    static SceneObject Layout() => new Element
    {
        Width = RowWidth, Height = 110,
        Children =
        [
            new Element
            {
                Left = 8, Right = 8, Top = 0, Height = 102,
                Children =
                [
                    new Image("chat-request") { Stretch = true, TakesTouch = false },
                    new PlayerSign(58) { Left = 16, Top = 21 }.Into(out var sign),
                    new Label("", TextStyle.Label.At(26))
                    {
                        Left = 86, Width = 200, Top = 20, Height = 36, Align = Align.Start, ReadsTags = false,
                    }.Into(out var name),
                    new Label("would like to join", TextStyle.Label.At(17))
                    {
                        Left = 87, Width = 200, Top = 54, Height = 26, Align = Align.Start,
                    },
                    new Button("Decline", ButtonStyle.Danger)
                    {
                        Right = 156, Top = 19, Width = 128, Height = 62,
                        TextSize = 24, Name = "Decline", Sound = "vantle_button_click",
                    }.Into(out var decline),
                    new Button("Accept")
                    {
                        Right = 16, Top = 19, Width = 128, Height = 62,
                        TextSize = 24, Name = "Accept", Sound = "vantle_button_click",
                    }.Into(out var accept),
                ],
            },
        ],
    }.With(new TeamChatRequestJoin { senderName = name, declineButton = decline, acceptButton = accept, sign = sign });
}

/// <summary>A teammate asks for lives.</summary>
public sealed class TeamChatRequestHeart : ChatMessageElement
{
    const int Wanted = 5;

    public required Label senderName { get; init; }
    public required Element helpButtonsRoot { get; init; }
    public required Button sendButton { get; init; }
    public required Button disabledSendButton { get; init; }
    public required GaugeWithText gauge { get; init; }
    public required PlayerSign sign { get; init; }
    bool helped;

    protected override void OnWake()
    {
        sendButton.Clicked = () =>
        {
            // Checked again at the click, though the button is hidden once the player has helped.
            if (!helped)
                Object.GetComponentInParentRecursive<IChatItemClickListener>()?.OnClickSendHeart(Message, sendButton.WorldPosition);
        };
        disabledSendButton.Clicked = static () => MessageBoxAnim.Show("You already helped this clan member.");
    }

    protected override float SetDataImpl(ChatMessage message)
    {
        // An empty id stands in for a missing one, so the comparisons below need no null check.
        var me = teams.MyData.UId ?? "";
        senderName.Text = GetSenderName(message);
        sign.Show(message.SenderId, teams.TeamData.Members?.GetValueOrDefault(message.SenderId)?.Rank == MemberRank.Leader);
        helped = message.HeartSenderIdList.Contains(me);
        // Players can't help themselves, so their own request shows neither button.
        helpButtonsRoot.Active = message.SenderId != me;
        (sendButton.Active, disabledSendButton.Active) = (!helped, helped);
        // The number of helpers is the progress: three ids in the list show as 3 of 5.
        gauge.UpdateGauge(message.HeartSenderIdList.Count, Wanted, true, .5f);
        return 110;
    }

    [Template("Vantle_ChatHeartRequest")]
    static SceneObject Layout()
    {
        var bar = new ProgressBar("gauge-track", "gauge-fill") { Left = 86, Width = 210, Top = 60 };
        var count = new Label("", TextStyle.Label.At(18)) { Left = 86, Width = 210, Top = 58, Height = 26 };
        // Made before the tree, because the gauge is added as a component and also handed to
        // TeamChatRequestHeart, and its bar and text are children as well.
        var gauge = new GaugeWithText { fillImage = bar, gaugeText = count };
        return new Element
        {
            Width = RowWidth, Height = 110,
            Children =
            [
                new Element
                {
                    Left = 8, Right = 8, Top = 0, Height = 102,
                    Children =
                    [
                        new Image("chat-request") { Stretch = true, TakesTouch = false },
                        new PlayerSign(58) { Left = 16, Top = 21 }.Into(out var sign),
                        new Label("", TextStyle.Label.At(24))
                        {
                            Left = 86, Width = 230, Top = 14, Height = 34, Align = Align.Start, ReadsTags = false,
                        }.Into(out var name),
                        bar, count,
                        new Image("icon-heart") { Left = 76, Top = 52, Width = 40, Height = 40, TakesTouch = false },
                        new Element
                        {
                            Right = 16, Top = 19, Width = 190, Height = 62,
                            Children =
                            [
                                new Button("Help", ButtonStyle.Primary, "icon-heart")
                                {
                                    // Help and Helped fill the same holder, so SetDataImpl can
                                    // swap them in place by activating just one.
                                    Stretch = true, TextSize = 24, Name = "Help", Sound = "vantle_button_click",
                                }.Into(out var send),
                                new Button("Helped", ButtonStyle.Grey, "icon-check")
                                {
                                    Stretch = true, TextSize = 24, Name = "Helped", Sound = "vantle_button_click",
                                }.Into(out var sent),
                            ],
                        }.Into(out var buttons),
                    ],
                },
            ],
        }.With(gauge, new TeamChatRequestHeart
        {
            senderName = name,
            helpButtonsRoot = buttons,
            sendButton = send,
            disabledSendButton = sent,
            gauge = gauge,
            sign = sign,
        });
    }
}
