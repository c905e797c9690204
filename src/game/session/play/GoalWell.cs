using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Play;

/// <summary>The sunken field in which popups show a level's goals.</summary>
public sealed class GoalWell : Element
{
    /// <summary>`ground` is drawn behind the goals. The default one suits the cream-coloured page of a popup.</summary>
    public GoalWell(float iconSize = 74, float spacing = 18, Element? ground = null)
    {
        (Width, Height) = (462, 128);
        Slots = [.. Enumerable.Range(0, Mission.MAX_COUNT).Select(_ => new MissionInfoItem(iconSize))];
        Add(ground ?? new Card("well") { Stretch = true });
        Add(new Row { Spacing = spacing, Children = Slots });
    }

    public MissionInfoItem[] Slots { get; }

    /// <summary>Shows the goals as they stand in the running play.</summary>
    public void ShowCurrent() => Show(PlayOverlay.Instance?.mission.multiTargets ?? [], static (slot, goal) => slot.UpdateUI(goal));

    public void Show<T>(IEnumerable<T> goals, Action<MissionInfoItem, T> fill)
    {
        var shown = 0;
        foreach (var goal in goals.Take(Slots.Length)) fill(Slots[shown++], goal);
        foreach (var slot in Slots.AsSpan(shown)) slot.Active = false;
    }
}
