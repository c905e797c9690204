/*
 * Runs one booster button: its picture, count, lock, free label, balloon and glow. `Make` builds
 * the elements and hands them to the component, and `Reset` readies it for a level and sets
 * whether it's locked. A click turns the button on or off and then passes it to `PlayOverlay`. The
 * count, the "∞" and the plus are all set in `UpdateItem`, which has to run after any change to
 * what it reads. The glow follows the remaining moves, which the button hears of through
 * `GorvRelay` while it's enabled.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Session.Tutorials;

namespace Glintmoor.Game.Session.Play;

/// <summary>One of the booster buttons below the board.</summary>
public sealed class ItemButton : Component
{
    const int FewMoves = 3, defaultItemCountFontSize = 22, infiniteItemCountFontSize = 36;
    const float Side = 108;
    Tween? balloon;

    public required Button button { get; init; }
    public required Element contents { get; init; }
    public required Image plate { get; init; }
    public required Image icon { get; init; }
    public required CountBadge itemCount { get; init; }
    public required Image plusIcon { get; init; }
    public required Image lockIcon { get; init; }
    public required Element textBalloon { get; init; }
    public required Image onSprite { get; init; }
    public required Image boosterReady { get; init; }
    public required Element freeLabel { get; init; }

    /// <summary>
    /// `Make` doesn't set this. While it's `NONE`, `UpdateItem` takes the count as 0.
    /// </summary>
    public GAME_ITEM itemType { get; set; }
    public bool isLocked { get; private set; }
    public bool isInfinite { get; private set; }
    public bool isOn { get; private set; }

    internal static Element Make(Booster booster, out ItemButton made)
    {
        // The padlock lies beside `contents`, not in it, so `Reset` can hide the icon and count of
        // a locked booster and still show the lock.
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                PlayOverlay.Plate().Into(out var plate),
                new Image("select") { Left = -10, Right = -10, Top = -10, Bottom = -10, TakesTouch = false, Active = false }
                    .Into(out var on),
                new Element
                {
                    Stretch = true,
                    Children =
                    [
                        new Image(booster.Sprite) { Width = 98, Height = 98, Y = 5, TakesTouch = false }.Into(out var icon),
                        new CountBadge(defaultItemCountFontSize) { Right = -8, Bottom = -8 }.Into(out var badge),
                        new Image("icon-plus") { Right = -8, Bottom = -8, Width = 42, Height = 42, TakesTouch = false }.Into(out var plus),
                    ],
                }.Into(out var contents),
                new Image("lock") { Width = 48, Height = 48, Opacity = .85f, TakesTouch = false }.Into(out var padlock),
            ],
        };
        var balloon = new Element
        {
            Top = -76, Width = 190, Height = 76, Active = false,
            Children =
            [
                new Image("bubble") { Stretch = true, TakesTouch = false },
                new Label($"Unlock at level {TutorialScripts.LevelOf(booster.Kind)}", TextStyle.Body.At(18))
                {
                    Width = 160, Wraps = true, Y = 3,
                },
            ],
        };
        var free = new Element
        {
            Top = -8, Width = 70, Height = 34, Active = false,
            Children = [new Image("badge-new") { Stretch = true, TakesTouch = false }, new Label("Free", TextStyle.Label.At(20))],
        };
        var root = new Element
        {
            Width = Side, Height = Side, Name = "item_" + booster.Id,
            Children =
            [
                new Image("glint-halo") { Width = 170, Height = 170, TakesTouch = false, Active = false }.Into(out var ready),
                new Button(face) { Stretch = true, Name = "Button", Sound = null }.Into(out var button),
                free,
                balloon,
            ],
        };
        return root.With(made = new ItemButton
        {
            button = button,
            plate = plate,
            contents = contents,
            icon = icon,
            itemCount = badge,
            plusIcon = plus,
            lockIcon = padlock,
            textBalloon = balloon,
            onSprite = on,
            boosterReady = ready,
            freeLabel = free,
        });
    }

    protected override void OnWake() => button.Clicked = OnClickTarget;
    protected override void OnEnable() => GorvRelay.OnChangeRemainMove += OnChangeRemainMove;

    protected override void OnDisable()
    {
        GorvRelay.OnChangeRemainMove -= OnChangeRemainMove;
        // Limitless use ends here, as `Reset` leaves this field alone.
        isInfinite = false;
        boosterReady.Active = false;
        StopTextBalloon();
    }

    /// <summary>The button's own click, and a click that the tutorial passes on.</summary>
    public void OnClickTarget()
    {
        // Comes before the call to the overlay, which so finds `isOn` as the click has left it.
        IsOn = !isOn;
        PlayOverlay.Instance?.OnClickItem(this);
    }

    public bool IsOn
    {
        get => isOn;
        set
        {
            isOn = value;
            // A locked button keeps the value but shows nothing of it.
            if (isLocked) return;
            onSprite.Active = value;
            icon.Rotation = 0;
            // The swing below repeats without end, so it has to be killed here, both to turn off
            // and to start afresh.
            Tweens.Current.KillTarget(icon);
            if (!value) return;
            icon.Rotation = -6;
            icon.RotateTo(6, .3).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        }
    }

    /// <summary>Refuses a click while the board can't take a booster: the button turns off again, and its icon shakes.</summary>
    public void Decline()
    {
        // Comes first, since turning off kills the tweens of the icon and would end the shake,
        // too.
        IsOn = false;
        icon.PunchRotation(12, .3);
    }

    /// <summary>A frame of light springs off the chosen booster.</summary>
    public void Greet()
    {
        if (EffectManager.ShowItemChooseEffect(default) is not { } effect) return;
        // An effect that's `GameManager.Size` wide comes out 108 wide, like the button.
        effect.SetParent(Object);
        (effect.Position, effect.Scale) = (default, new(Side / GameManager.Size));
    }

    /// <summary>
    /// Readies the button for a new level. The last one may have been left while bought boosters were flying here,
    /// so `AwaitsParcel` ends, too.
    /// </summary>
    public void Reset(bool isLocked)
    {
        this.isLocked = isLocked;
        // The setter calls `UpdateItem`, so this also brings the count up to date.
        AwaitsParcel = false;
        contents.Active = !isLocked;
        lockIcon.Active = isLocked;
        plate.Tint = isLocked ? "#a39bd6" : Color.White;
        StopTextBalloon();
    }

    /// <summary>True while the player buys boosters with this button, and until they have flown here. The shown count stays as it is meanwhile.</summary>
    public bool AwaitsParcel
    {
        get;
        set
        {
            // Stored first, as `UpdateItem` reads it: true leaves the display as it is, and false
            // refreshes it.
            field = value;
            UpdateItem();
        }
    }

    public void UpdateItem()
    {
        if (AwaitsParcel) return;
        // `NONE` has no entry in `Booster.All`, so it mustn't reach `Booster.Of`.
        var count = itemType == GAME_ITEM.NONE ? 0 : Wallet.GetItemCount(Booster.Of(itemType).Id);
        itemCount.Text = isInfinite ? "∞" : count.ToString();
        itemCount.TextSize = isInfinite ? infiniteItemCountFontSize : defaultItemCountFontSize;
        var isFree = freeLabel.Active;
        // Without the free label, three owned boosters show "3" and none show the plus. Limitless
        // use shows "∞" whatever the wallet holds, because `&&` binds before `||` and the label
        // hides just a plain count.
        itemCount.Active = isInfinite || !isFree && count > 0;
        plusIcon.Active = !isFree && !isInfinite && count < 1;
    }

    /// <summary>Shows that the player can use the booster without limit in this level.</summary>
    public void SetInfinite()
    {
        // Both are set before `UpdateItem`, which reads them to show "∞" and hide the plus.
        isInfinite = freeLabel.Active = true;
        UpdateItem();
    }

    public void ShowTextBalloon()
    {
        // Kills the timer of an earlier balloon, which would otherwise close this one before its
        // second is over.
        StopTextBalloon();
        textBalloon.Active = true;
        balloon = TweenVerbs.Later(1, StopTextBalloon, this);
    }

    public void StopTextBalloon()
    {
        balloon?.Kill();
        balloon = null;
        textBalloon.Active = false;
    }

    // Lets the button glow when few moves are left, as a booster may save the level then.
    void OnChangeRemainMove(int moves)
    {
        // With 3 moves left the button glows, with 4 it doesn't. Once the player has continued, it
        // stays dark for any number.
        boosterReady.Active = !isLocked && moves <= FewMoves && GorvUtils.GM.ContinueCount < 1 && GorvUtils.GM.State == GORV_GAMESTATE.PLAY;
        // The last change of moves may have started an endless fade, which must go before a new
        // one starts or the glow is hidden.
        Tweens.Current.KillTarget(boosterReady);
        if (!boosterReady.Active) return;
        boosterReady.Opacity = .3f;
        boosterReady.FadeTo(.9f, .6).SetLoops(-1, LoopKind.BackAndForth).SetEase(Ease.InOutSine);
    }
}
