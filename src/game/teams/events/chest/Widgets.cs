/*
 * Small pieces for the chest's screens: a bubble that explains something and goes away by itself,
 * a row of prizes and a label for a place. HoverBubble.Make builds the bubble hidden and hands
 * back both its canvas and its controller. Show resets it through Init, fades it in, waits and
 * calls Hide, which fades it out and switches the object off. The row needs its Tree before
 * SetData.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Teams.Events.Chest;

/// Explains something for a moment.
public sealed class HoverBubble : Component
{
    /// <summary>
    /// In seconds. A bubble that isn't hidden early is there for .2 + 2 before Hide starts, and .2
    /// more while it fades.
    /// </summary>
    const double Comes = .2, Stays = 2;
    const int Above = 100;

    public required Element scaleRoot { get; init; }
    public required Canvas canvas { get; init; }
    /// <summary>
    /// What the bubble is showing now, as given to Show. Hide clears it as the fading starts, not
    /// when it ends.
    /// </summary>
    public object? Data { get; private set; }

    /// <summary>
    /// The default position is zero, which Init takes as "stay where you are".
    /// </summary>
    public void Show(object? data = null) => Show(default, data);

    public void Show(Vector2 pos, object? data)
    {
        // Init sets the opacity to 0 before the object is switched on, so the bubble doesn't flash
        // up at its old opacity.
        Init(pos);
        Object.Active = true;
        _ = TweenVerbs.Sequence(this)
            .Append(scaleRoot.PunchScale(new(.05f), Comes, 1, 1))
            .Join(canvas.FadeTo(1, Comes))
            .AppendInterval(Stays)
            .OnComplete(Hide);
        Data = data;
    }

    public void Init(Vector2 pos)
    {
        // Places the bubble in the same layer as the canvas around it but 100 higher in order.
        // Without such a canvas it keeps its own layer.
        if (Object.TraverseParents().OfType<Canvas>().FirstOrDefault() is { } parent)
            (canvas.Layer, canvas.Order) = (parent.Layer, parent.Order + Above);
        // Ends an earlier Show that is still running; its pending Hide would otherwise cut the new
        // one short.
        Tweens.Current.KillTarget(this);
        canvas.Opacity = 0;
        // A position of almost zero isn't applied, so the bubble can't be moved to the exact
        // origin this way.
        if (pos.LengthSquared() >= 1e-10f) scaleRoot.WorldPosition = pos;
        // A punch that was cut off may have left another scale.
        scaleRoot.UniformScale = 1;
    }

    public void Hide()
    {
        // Needed when Hide is called early: it stops the running Show, which would call Hide a
        // second time at its end.
        Tweens.Current.KillTarget(this);
        Data = null;
        _ = TweenVerbs.Sequence(canvas).Append(scaleRoot.PunchScale(new(.1f), Comes, 1, 1)).Join(canvas.FadeTo(0, Comes)).OnComplete(
            () => Object.Active = false);
    }

    /// A bubble whose tail points at what it explains, from above or from below.
    /// <param name="aside">so far the bubble stands beside its tail</param>
    public static Canvas Make(Element content, out HoverBubble bubble, float aside = 0, bool isBelow = false)
    {
        var plate = new Row
        {
            Padding = new(22, 16, 22, 20),
            Position = new(aside, 0),
            Children = [new Image("bubble") { Stretch = true, IgnoresLayout = true, TakesTouch = false }, content],
        };
        var root = new Element { Children = [plate] };
        // Half the plate's height plus a small gap. It's read once, so the content must have its
        // full height by now. A plate 100 high puts the tail at -56, or at 52 and upside down with
        // isBelow.
        var away = plate.Size.Y / 2 + (isBelow ? 2 : 6);
        root.Add(new Image("bubble-tail")
        {
            Position = new(0, isBelow ? away : -away),
            Scale = new(1, isBelow ? -1 : 1),
            TakesTouch = false,
        });
        var canvas = new Canvas { Layer = SortingLayer.Popup, Active = false, Children = [root] };
        canvas.Add<Component>(bubble = new HoverBubble { scaleRoot = root, canvas = canvas });
        return canvas;
    }
}

/// What lies in a box, side by side.
public sealed class VantleChestRewardItemInfo : Component
{
    const int Slots = 4;

    readonly Image[] itemsIcon = [.. Enumerable.Range(0, Slots)
        .Select(static _ => new Image { Top = 0, Width = 56, Height = 56, KeepsAspect = true, TakesTouch = false })];
    readonly Image[] infinityFrontBG = [.. Enumerable.Range(0, Slots)
        .Select(static _ => new Image("reward_timer") { Right = -6, Top = 24, Width = 32, Height = 32, TakesTouch = false })];
    readonly Label[] itemsCount =
        [.. Enumerable.Range(0, Slots).Select(static _ => new Label("", TextStyle.Heading.At(20)) { Bottom = 0 })];
    readonly Label[] infinityItemsCounts =
        [.. Enumerable.Range(0, Slots).Select(static _ => new Label("", TextStyle.Heading.At(20)) { Bottom = 0 })];

    public Row Tree()
    {
        var row = new Row { Spacing = 8 };
        for (var i = 0; i < Slots; i++)
            row.Add(new Element
            {
                Width = 64,
                Height = 82,
                Children = [itemsIcon[i], infinityFrontBG[i], itemsCount[i], infinityItemsCounts[i]],
            });
        return row.With(this);
    }

    public void SetData(IReadOnlyList<VantleChestReward> rewards)
    {
        // Relies on the parents that Tree has made. Switching all of them off first means that
        // fewer items than last time leave no old ones behind.
        foreach (var icon in itemsIcon) icon.Parent!.Active = false;
        foreach (var reward in rewards)
            foreach (var (slot, (id, count)) in reward.Prizes.Take(Slots).Index())
            {
                itemsIcon[slot].Parent!.Active = true;
                // Without a sprite name the slot is still shown, with the sprite it had before.
                if (VantleChestManager.GetSpriteName(new(RewardType.COUNT, id, count)) is { } name)
                    itemsIcon[slot].Sprite = SpriteCacheHelper.Get(name);
                (itemsCount[slot].Text, infinityItemsCounts[slot].Text) = ($"x{count}", $"{count}m");
                var isTime = id.Contains("timer");
                (infinityFrontBG[slot].Active, infinityItemsCounts[slot].Active, itemsCount[slot].Active) = (isTime, isTime, !isTime);
            }
    }
}

/// A place among many.
public sealed class RankHolder : Component
{
    /// <summary>
    /// Redraw counts from this number, so places 1, 2 and 3 become sprites 7, 8 and 9.
    /// </summary>
    const int FirstMedal = 7;
    /// <summary>
    /// Redraw still tells a place equal to max exactly: with a max of 100, place 100 reads "100"
    /// and place 101 reads "100+".
    /// </summary>
    public required Label rankText { get; init; }

    /// <param name="max">from here on places aren't told exactly; -1 tells them all</param>
    public void Redraw(int rank, int max, bool showMedal) =>
        rankText.Text = rank < 1 ? "-"
            : showMedal && rank <= 3 ? $"<sprite={rank + FirstMedal - 1}>"
            : max == -1 || max >= rank ? $"{rank}"
            : $"{max}+";
}
