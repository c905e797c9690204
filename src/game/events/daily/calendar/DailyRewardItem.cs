/*
 * Draws one day's tile of the seven-day calendar and plays the animation that opens it. The
 * constructor builds the parts once; `InitDay` then switches, places and tints them for a
 * `DayState`, with the help of `ShowChest` and `ShowGoods`, and can be called again for each
 * change. `RewardCheckOnAsync` squeezes the tile flat, has `InitDay` redraw it as `Received`, and
 * widens it again. Nothing here gives a reward or saves progress. Contents and coins are read from
 * `GlintmoorDailyRewardV2`, so a claim must be stored before the tile turns over.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Calendar;

/// <summary>
/// `Next` is the chest that opens after midnight. `Missed` is the chest the row had reached when a
/// day was skipped, and `Coming` covers the unopened ones after it.
/// </summary>
public enum DayState { Coming, Next, Today, Missed, Received }

/// <summary>One day of the calendar: a closed chest until it's opened, then what was in it.</summary>
public sealed class DailyRewardItem : Element
{
    const float Side = 162, Wide = 506, High = 180, Swell = 8;
    /// <summary>
    /// The fullest chest is the last day's: three boosters and the coins. `ShowGoods` has no slot
    /// for anything beyond this number.
    /// </summary>
    const int MostGoods = 4;

    static readonly TextStyle coming = TextStyle.Label.At(23), received = TextStyle.Heading.At(22).In("#7a5a34");

    readonly int dayValue;
    readonly Image plate = new() { TakesTouch = false };
    readonly Image ring = new("day-ring") { Left = -Swell, Right = -Swell, Top = -Swell, Bottom = -Swell, TakesTouch = false };
    readonly Label title;
    readonly Image chestIcon, itemLeft = new() { Width = 54, Height = 54, KeepsAspect = true, TakesTouch = false };
    readonly Image checkIcon = new("icon-check") { Right = -4, Top = -8, Width = 54, Height = 54, TakesTouch = false };
    readonly Image failIcon = new("icon-missed") { Width = 92, Height = 92, TakesTouch = false };
    readonly Element itemRoot = new() { Stretch = true };
    readonly (Element Root, Image Icon, Label Count)[] goods = new (Element, Image, Label)[MostGoods];
    readonly Element face = new() { Stretch = true };

    // Light behind the last day's chest. It fades before it reaches the tile's round corners.
    readonly Image lastRays =
        new("fx-rays") { Left = -25, Width = 230, Height = 230, Opacity = .9f, Tint = "#ff9fd0", TakesTouch = false };
    DayState state;
    /// <summary>
    /// The tick of the last `InitDay`, from which `Shake` counts.
    /// </summary>
    long since;

    bool IsLast => dayValue == GlintmoorDailyRewardV2.Days;

    public DailyRewardItem(int day)
    {
        // The last tile fills a whole row of the calendar: two steps of 172 plus one tile of 162
        // make 506.
        dayValue = day;
        (Width, Height) = (IsLast ? Wide : Side, High);
        title = new Label($"Day {day}", coming) { Top = 9, Height = 34 };
        chestIcon = new Image($"img_{GlintmoorDailyRewardV2.ChestOf(day)}_small") { Width = 112, Height = 112, TakesTouch = false };
        for (var i = 0; i < MostGoods; i++)
        {
            var icon = new Image { Top = 0, Width = 58, Height = 58, KeepsAspect = true, TakesTouch = false };
            var count = new Label("", TextStyle.Heading.At(22)) { Bottom = 0, Height = 28 };
            var root = new Element { Width = 64, Height = 94, Children = [icon, count] };
            goods[i] = (root, icon, count);
            itemRoot.Add(root);
        }
        var light = new Clip { Left = 9, Right = 9, Top = 48, Bottom = 16, Children = [lastRays] };
        foreach (var part in new Element[] { plate, light, chestIcon, itemLeft, itemRoot, failIcon, title, checkIcon }) face.Add(part);
        Add(face);
        // Stays outside `face`, so it isn't squeezed when the tile turns over.
        Add(ring);
        Add<Component>(new Shake(this));
    }

    /// <summary>
    /// Turns a point measured from the tile's top left corner into an offset from its middle, with
    /// y pointing up. On a tile 162 wide, (81, 106) becomes (0, -16).
    /// </summary>
    Vector2 At(float x, float y) => new(x - Size.X / 2, High / 2 - y);

    public void InitDay(DayState state)
    {
        this.state = state;
        since = World!.Clock.Ticks;
        // Running tweens have to stop first, or they'd overwrite the values that are reset below.
        foreach (var moving in new Element[] { face, chestIcon, checkIcon }) Tweens.Current.KillTarget(moving);
        face.Scale = Vector2.One;
        chestIcon.Rotation = 0;
        chestIcon.Opacity = 1;
        checkIcon.Scale = Vector2.One;
        checkIcon.Opacity = 1;
        var isReceived = state == DayState.Received;
        var isHere = state is DayState.Today or DayState.Missed;
        plate.Sprite = Sprites.Find(isReceived ? "day-tile-done" : isHere ? "day-tile-today" : IsLast ? "day-tile-last" : "day-tile");
        // Negative margins let the plate reach 8 beyond the tile on each side. A tile of 162 by
        // 180 gets a plate of 178 by 196, and its neighbours don't move.
        plate.Left = plate.Right = plate.Top = plate.Bottom = isHere ? -Swell : 0;
        ring.Active = state == DayState.Next;
        lastRays.Active = IsLast && !isReceived;
        lastRays.Tint = isHere ? "#ffc95c" : "#ff9fd0";
        checkIcon.Active = isReceived;
        failIcon.Active = state == DayState.Missed;
        title.Style = isReceived ? received : coming;
        title.Top = isHere ? 3 : 9;
        ShowChest(isHere);
        ShowGoods();
    }

    // Draws the chest with its booster in front. The last day's three boosters are drawn by `ShowGoods`.
    void ShowChest(bool isHere)
    {
        chestIcon.Active = state != DayState.Received;
        chestIcon.Position = IsLast ? At(98, 108) : At(itemLeft.Active ? 72 : 81, 106);
        chestIcon.Scale = new(isHere ? 1.08f : .95f);
        itemLeft.Active = chestIcon.Active && !IsLast && state != DayState.Missed;
        if (state == DayState.Missed)
        {
            chestIcon.Opacity = .4f;
            failIcon.Position = chestIcon.Position = At(IsLast ? 98 : 81, 104);
        }
        if (!itemLeft.Active) return;
        // Days 1 to 6 hold a single booster, so the whole text is one id. The last day's list,
        // joined by commas, has left the method above.
        itemLeft.Sprite = SpriteCacheHelper.Get(Goods.Of(GlintmoorDailyRewardV2.GetRewardItem(dayValue)).Picture);
        itemLeft.Position = At(127, 141);
        itemLeft.Scale = new(isHere ? 1.15f : 1);
        chestIcon.Position = At(74, isHere ? 103 : 105);
    }

    void ShowGoods()
    {
        itemRoot.Active = IsLast || state == DayState.Received;
        if (!itemRoot.Active) return;
        // Only players with few coins get coins, and they may buy some until then. So days to come show none.
        var coins = state == DayState.Today ? GlintmoorDailyRewardV2.GetDailyRewardCoin(dayValue)
            : GlintmoorDailyRewardV2.IsReceivedOnDayCoinReward(dayValue) ? GlintmoorDailyRewardV2.GetCoinCount(dayValue)
            : 0;
        List<Amount> inside = [.. GlintmoorDailyRewardV2.GetRewardItem(dayValue).Split(',').Select(static id => new Amount(id, 1))];
        if (coins > 0) inside.Insert(0, new(Goods.Coin, coins));
        var (middle, step) = !IsLast ? (Side / 2, 68)
            : state == DayState.Received ? (Wide / 2, 96)
            : (328, 76);
        for (var i = 0; i < goods.Length; i++)
        {
            var (root, icon, count) = goods[i];
            root.Active = i < inside.Count;
            if (!root.Active) continue;
            icon.Sprite = SpriteCacheHelper.Get(inside[i].Id == Goods.Coin ? "coin01" : Goods.Of(inside[i].Id).Picture);
            count.Text = inside[i].Count.ToString();
            // Centres the row on `middle`, however many items there are. Four items beside the
            // closed last chest sit at 214, 290, 366 and 442.
            root.Position = At(middle + (i - (inside.Count - 1) / 2f) * step, 108);
        }
    }

    /// <summary>The tile turns over and shows what was in the chest; then it's ticked off.</summary>
    public async Task RewardCheckOnAsync()
    {
        await Wait.Seconds(.1);
        await face.ScaleTo(new Vector2(0, 1.04f), .15).SetEase(Ease.InQuad);
        // The contents change at zero width, where nobody sees it. `InitDay` also sets the scale
        // and the tick's opacity back to 1, so both must be set again right after it, or the
        // finished tile would flash up.
        InitDay(DayState.Received);
        checkIcon.Opacity = 0;
        face.Scale = new(0, 1.04f);
        await face.ScaleTo(1, .15).SetEase(Ease.OutQuad);
        await Wait.Seconds(.25);
        checkIcon.Scale = new(2);
        _ = checkIcon.FadeTo(1, .1);
        await checkIcon.ScaleTo(1, .2).SetEase(Ease.InQuad);
        VoskSoundHelper.Play("touch");
        // Isn't awaited, so the caller goes on while the tile still bounces.
        _ = face.PunchScale(new(.05f), .25, 4, .5f);
    }

    // Shakes today's chest every two seconds.
    sealed class Shake(DailyRewardItem item) : Component
    {
        const int Every = 2 * Clock.TicksPerSecond;

        protected override void OnUpdate()
        {
            // The first shake comes one second after `InitDay`, the next one at three seconds.
            if (item.state == DayState.Today && (World.Clock.Ticks - item.since) % Every == Every / 2)
                _ = item.chestIcon.PunchRotation(4, .5, 8, .8f);
        }
    }
}
