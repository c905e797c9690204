using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues;

/// <summary>A competition's table. The player's own line climbs past those whom the player has overtaken.</summary>
public sealed class Standings<TRow> : Element where TRow : LeaderBoardUserItem, new()
{
    /// <summary>A whole number of lines, so that none is cut off at the top when the list is scrolled to its end.</summary>
    public const float Tall = 7 * Step;
    const float Wide = 544, Step = 88;

    readonly Action<TRow, int, int> fill;
    readonly ScrollView scrollRect;
    readonly Element list = new() { Width = Wide + 40 };
    readonly Element bottomMyPlace = new() { Left = 20, Right = 20, Top = Tall - 85, Height = 87, Active = false };
    readonly TRow myRankingItem;
    readonly List<TRow> items = [];
    int myIdx = -1;
    bool isClimbing;

    /// <param name="fill">fills a line: the line, the place that it shows, and the player's index in the table, both from 0 on</param>
    public Standings(Action<TRow, int, int> fill)
    {
        this.fill = fill;
        (Width, Height) = (Wide + 40, Tall);
        scrollRect = new ScrollView(list) { Stretch = true, Scrolled = OnScrollUserTable };
        var mine = (Element)Templates.Make(typeof(TRow).Name)!;
        mine.Stretch = true;
        myRankingItem = mine.Require<TRow>();
        bottomMyPlace.Add(mine);
        Add(scrollRect);
        Add(bottomMyPlace);
    }

    /// <summary>Shows `count` players. `own` is the player's index among them, or -1.</summary>
    public void Show(int count, int own)
    {
        isClimbing = false;
        myIdx = own;
        if (own >= 0 && own < count) fill(myRankingItem, own, own);
        Clear();
        list.Height = count * Step;
        for (var i = 0; i < count; i++)
        {
            if (Pool.GetItem<TRow>(typeof(TRow).Name, list) is not { } item) continue;
            // If the service has only sent the player's own line, it still shows their true place.
            fill(item, count == 1 && own > 0 ? own : i, i);
            Put(item, i);
            items.Add(item);
        }
        OnScrollUserTable();
    }

    public void ToTop() => scrollRect.Offset = default;

    public void Clear()
    {
        foreach (var item in items) Pool.AbandonImmediate(item.Object);
        items.Clear();
    }

    static Vector2 At(float index) => new(0, -4 - index * Step);

    static void Put(TRow item, int index)
    {
        var row = (Element)item.Object;
        Tweens.Current.KillTarget(row);
        row.Anchor = new(.5f, 1);
        row.Pivot = new(.5f, 1);
        row.AnchoredPosition = At(index);
        row.Scale = Vector2.One;
    }

    // While the player's line is below the visible part of the list, `bottomMyPlace` shows it at the lower edge.
    void OnScrollUserTable()
    {
        var isBelow = myIdx < items.Count && myIdx * Step - scrollRect.Offset.Y > Tall - Step + 4;
        bottomMyPlace.Active = isBelow && !isClimbing && items.Count > 1;
        // The pinned line has round corners. Lines behind it end at its middle, or they would show there.
        scrollRect.CoveredBelow = bottomMyPlace.Active ? bottomMyPlace.Height / 2 : 0;
    }

    /// <summary>Moves the player's line back to `from`, the place where they last saw it. Returns false if they haven't climbed since.</summary>
    /// <param name="passed">gets the place shown, from 1 on</param>
    public bool StandBack(int from, Action<int> passed)
    {
        from = Math.Min(from, items.Count - 1);
        if (from <= myIdx || myIdx < 0) return false;
        isClimbing = true;
        bottomMyPlace.Active = false;
        for (var i = myIdx + 1; i <= from; i++)
        {
            fill(items[i], i - 1, i);
            Put(items[i], i - 1);
        }
        fill(items[myIdx], from, myIdx);
        passed(from + 1);
        var row = (Element)items[myIdx].Object;
        row.AnchoredPosition = At(from);
        row.BringToFront();
        scrollRect.Offset = new(0, Visible(from));
        return true;
    }

    /// <summary>Moves the player's line up from `from`, past everybody whom they have overtaken since.</summary>
    /// <param name="passed">gets each place on the way, from 1 on</param>
    public async Task Climb(int from, Action<int> passed)
    {
        if (!StandBack(from, passed)) return;
        var (own, to, at) = (items[myIdx], myIdx, Math.Min(from, items.Count - 1));
        var row = (Element)own.Object;
        await Wait.Seconds(.35);
        var seconds = Math.Min(1.6, .45 + .14 * (at - to));
        _ = row.ScaleTo(1.05f, .15);
        VoskSoundHelper.Play("pop_up");
        var place = (float)at;
        await TweenVerbs.Value(() => place, value =>
        {
            place = value;
            row.AnchoredPosition = At(value);
            scrollRect.Offset = new(0, Visible(value));
            for (; at > to && value < at - .5f; at--)
            {
                fill(items[at], at, at);
                ((Element)items[at].Object).MoveAnchoredTo(At(at), .16).SetEase(Ease.OutQuad);
                fill(own, at - 1, to);
                passed(at);
            }
        }, (float)to, seconds, row).SetEase(Ease.InOutSine);
        await row.ScaleTo(1, .15).SetEase(Ease.OutBack);
        isClimbing = false;
        OnScrollUserTable();
    }

    // How far the list is scrolled to show a line in its middle.
    float Visible(float index) =>
        Math.Clamp((index - 3) * Step, 0, Math.Max(0, list.Height - Tall));
}
