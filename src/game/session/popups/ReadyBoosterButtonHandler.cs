using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Session.Popups;

/// <summary>A card with one of the three boosters that a player can take into a level.</summary>
public sealed class ReadyBoosterButtonHandler : Component
{
    int boosterIndex;
    Action<float>? showLockedMessage;

    public required Button button { get; init; }
    public required Card card { get; init; }
    public required Image icon { get; init; }
    public required Image lockImage { get; init; }
    public required Image selectedMark { get; init; }
    public required CountBadge countIcon { get; init; }
    public required Image plusIcon { get; init; }
    public required Element tag { get; init; }
    public required Label tagText { get; init; }

    public bool IsSelected { get; private set; }
    public bool isLocked { get; private set; }
    bool canClick = true, isGiven, isShopping;
    public string BoosterID => ReadyPopup.readyIds[boosterIndex];

    public static string GetInfiniteKey(string boosterId) => TimeManager.InfiniteKey(boosterId);
    public static bool CheckToUseInfiniteBooster(string boosterId) => TimeManager.GetTimer(GetInfiniteKey(boosterId)) != null;

    internal static Element Make(int slot, out ReadyBoosterButtonHandler made)
    {
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Card { Stretch = true, TakesTouch = false }.Into(out var card),
                new Card("well")
                {
                    Top = 12, Left = 12, Right = 12, Height = 98, TakesTouch = false,
                    Children =
                    [
                        new Image(ReadyPopup.readyIds[slot]) { Width = 86, Height = 86, TakesTouch = false }.Into(out var icon),
                        new Image("lock") { Width = 44, Height = 44, Opacity = .8f, TakesTouch = false }.Into(out var padlock),
                    ],
                },
                new Label(Goods.Of(ReadyPopup.readyIds[slot]).Short, TextStyle.Heading.At(22)) { Bottom = 12 },
                new CountBadge { Right = -8, Top = -8 }.Into(out var badge),
                new Image("icon-plus") { Right = -8, Top = -8, Width = 42, Height = 42, TakesTouch = false }.Into(out var plus),
                new Image("icon-check") { Right = -10, Top = -12, Width = 50, Height = 50, TakesTouch = false }.Into(out var check),
            ],
        };
        var tag = new Element
        {
            Bottom = 46, Width = 112, Height = 30,
            Children =
            [
                new Image("badge-new") { Stretch = true, TakesTouch = false },
                new Label("", TextStyle.Label.At(17)).Into(out var tagText),
            ],
        };
        var button = new Button(face) { Stretch = true, Name = ReadyPopup.readyIds[slot] };
        made = new ReadyBoosterButtonHandler
        {
            button = button,
            card = card,
            icon = icon,
            lockImage = padlock,
            selectedMark = check,
            countIcon = badge,
            plusIcon = plus,
            tag = tag,
            tagText = tagText,
        };
        return new Element { Width = 142, Height = 156, Name = "Booster" + slot, Children = [button, tag] }.With(made);
    }

    protected override void OnWake() => button.Clicked = OnClick;

    protected override void OnEnable()
    {
        Wallet.itemChangedCallback += Follow;
        TimeManager.Instance.Started += FollowTime;
    }

    protected override void OnDisable()
    {
        Wallet.itemChangedCallback -= Follow;
        TimeManager.Instance.Started -= FollowTime;
    }

    // Updates the count when the player gets more of these boosters, as from a bundle. Those bought with this card count once they
    // have flown here.
    void Follow(InventoryItem item, int change)
    {
        if (item.id == BoosterID && !isLocked && !IsSelected && !isShopping) UnSelect();
    }

    // Selects the booster when it becomes unlimited while the popup is open, as from a chest below the page.
    void FollowTime(string timer)
    {
        if (timer == GetInfiniteKey(BoosterID)) SelectIfInfinite();
    }

    public void Initialize(bool isLocked, int boosterIndex, Action<float> showLockedMessage)
    {
        (this.boosterIndex, this.showLockedMessage) = (boosterIndex, showLockedMessage);
        (canClick, isGiven, isShopping) = (true, false, false);
        tag.Active = false;
        Lock(isLocked);
        UnSelect();
        if (isLocked) countIcon.Active = plusIcon.Active = false;
        else SelectIfInfinite();
    }

    void Lock(bool isLocked)
    {
        this.isLocked = lockImage.Active = isLocked;
        icon.Opacity = isLocked ? .25f : 1;
        card.Parent!.Opacity = isLocked ? .75f : 1;
    }

    void SelectIfInfinite()
    {
        // A card that can't be clicked is selected already, for free.
        if (!isLocked && canClick && CheckToUseInfiniteBooster(BoosterID) && TimeManager.IsClockBelievable)
            Flow.Run(this, SelectWithInfinite);
    }

    void OnClick()
    {
        // The booster comes along for free, so there's no reason to put it back.
        if (!canClick) button.ShakeHead();
        else if (isLocked) showLockedMessage?.Invoke(Object.WorldPosition.X);
        else if (IsSelected) UnSelect();
        else if (Wallet.GetItemCount(BoosterID) < 1) OpenStore();
        else Select();
    }

    public void UnSelect()
    {
        Show(false);
        var count = Wallet.GetItemCount(BoosterID);
        countIcon.Text = count.ToString();
        countIcon.Active = count > 0;
        plusIcon.Active = count < 1;
    }

    public void Select()
    {
        Show(true);
        countIcon.Active = plusIcon.Active = false;
    }

    void Show(bool selected)
    {
        IsSelected = selected;
        card.Sprite = selected ? "card-selected" : "card";
        selectedMark.Active = selected;
    }

    public bool IsHeld => !canClick;

    void Hold(string text)
    {
        Select();
        canClick = false;
        tag.Active = text.Length > 0;
        tagText.Text = text;
    }

    public void SelectForFree() => Give("Free");
    public void SelectForTutorial() => Give("");

    void Give(string text)
    {
        isGiven = true;
        Lock(false);
        Hold(text);
    }

    public void Recommend()
    {
        tag.Active = true;
        tagText.Text = "Try this";
    }

    // Keeps the card selected while its booster is unlimited, and shows the time left. After that it costs one as usual,
    // and the player chooses.
    async Task SelectWithInfinite()
    {
        Hold("∞");
        // Checked in each tick, so that the player can put the booster back as soon as it costs something.
        for (; !isGiven && TimeManager.GetTimer(GetInfiniteKey(BoosterID)) is { } timer; await Wait.Tick())
        {
            var left = timer.Left;
            tagText.Text = left.TotalHours >= 1 ? $"{(int)left.TotalHours}h {left.Minutes}m" : $"{left.Minutes:00}m {left.Seconds:00}s";
        }
        if (isGiven) return;
        (canClick, tag.Active) = (true, false);
        UnSelect();
    }

    public void OpenStore() => Flow.Run(this, async () =>
    {
        isShopping = true;
        if (await BoosterBuyPopup.Ask(boosterIndex)) await Parcel.Bring(icon);
        isShopping = false;
        if (!IsSelected) UnSelect();
    });
}

/// <summary>The three cards side by side, as they stand before a level and after a lost one.</summary>
public sealed class ReadyBoosterRow : Element
{
    readonly ReadyBoosterButtonHandler[] buttons = new ReadyBoosterButtonHandler[ReadyPopup.readyIds.Length];
    readonly LockedMessage lockedMessage;

    public ReadyBoosterRow()
    {
        Height = 156;
        Add(new Row
        {
            Spacing = 18,
            Children = [.. Enumerable.Range(0, buttons.Length).Select(i => ReadyBoosterButtonHandler.Make(i, out buttons[i]))],
        });
        var message = LockedMessage.Make(out lockedMessage);
        message.Top = -68;
        Add(message);
    }

    public bool[] Selected => [.. buttons.Select(static b => b.IsSelected)];

    /// <summary>After four failures in a row one is recommended.</summary>
    public void Show(Level level, GameMode mode)
    {
        var isLocked = level.Index < ReadyPopup.UnlockLevel - 1 && mode == GameMode.Default;
        foreach (var (i, button) in buttons.Index()) button.Initialize(isLocked, i, lockedMessage.Show);
        if (level.StraightFailCount < 4 || level.Index < ReadyPopup.UnlockLevel) return;
        if (ReadyPopup.GetRecommendedBoosterIndex(level) is >= 0 and var advised) buttons[(int)advised].Recommend();
    }

    /// <summary>The slots whose boosters don't come along for free.</summary>
    public int[] WithoutGift => [.. buttons.Index().Where(static b => !b.Item.IsHeld).Select(static b => b.Index)];

    /// <summary>Selects a booster that was given to the player. It's in the wallet already.</summary>
    public void SelectForFree(int slot) => buttons[slot].SelectForFree();

    public void SelectForTutorial()
    {
        foreach (var button in buttons) button.SelectForTutorial();
    }
}
