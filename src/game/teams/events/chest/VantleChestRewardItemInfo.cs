/*
 * Builds a row of four slots and fills them from rewards. Tree must run first, as it gives each
 * icon the parent element that SetData switches on and off; after that SetData can be called again
 * whenever the contents change. A slot holds a label for a count and one for a time, and shows one
 * of them.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Shows the prizes in a box, side by side.</summary>
public sealed class VantleChestRewardItemInfo : Component
{
    const int Slots = 4;

    readonly Image[] itemsIcon = [.. Enumerable.Range(0, Slots)
        .Select(static _ => new Image { Top = 0, Width = 56, Height = 56, KeepsAspect = true, TakesTouch = false })];
    readonly Image[] infinityFrontBG = [.. Enumerable.Range(0, Slots)
        .Select(static _ => new Image("reward_timer") { Top = 0, Width = 56, Height = 56, TakesTouch = false })];
    readonly Label[] itemsCount = Counts(), infinityItemsCounts = Counts();

    static Label[] Counts() =>
        [.. Enumerable.Range(0, Slots).Select(static _ => new Label("", TextStyle.Heading.At(20)) { Bottom = 0 })];

    public Row Tree()
    {
        var row = new Row { Spacing = 8 };
        for (var i = 0; i < Slots; i++)
            row.Add(new Element
            {
                Width = 64, Height = 82,
                Children = [itemsIcon[i], infinityFrontBG[i], itemsCount[i], infinityItemsCounts[i]],
            });
        return row.With(this);
    }

    public void SetData(IReadOnlyList<VantleChestReward> rewards)
    {
        // Hides all slots first, so that one without an item now doesn't keep showing its old
        // contents. Take leaves out a reward's fifth item and those after it.
        foreach (var icon in itemsIcon) icon.Parent!.Active = false;
        foreach (var reward in rewards)
            foreach (var (slot, (id, count)) in reward.Prizes.Take(Slots).Index())
            {
                itemsIcon[slot].Parent!.Active = true;
                if (VantleChestManager.GetSpriteName(new(RewardType.COUNT, id, count)) is { } name)
                    itemsIcon[slot].Sprite = SpriteCacheHelper.Get(name);
                (itemsCount[slot].Text, infinityItemsCounts[slot].Text) = ($"x{count}", $"{count}m");
                // With a count of 30, an id containing "timer" shows "30m" and the timer picture;
                // another id shows "x30".
                var isTime = id.Contains("timer");
                (infinityFrontBG[slot].Active, infinityItemsCounts[slot].Active, itemsCount[slot].Active) = (isTime, isTime, !isTime);
            }
    }
}
