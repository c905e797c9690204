/*
 * Plays a staggered pop over the touch items below an object. Waking collects and sorts them by
 * height; each enabling then builds one tween sequence from that list, in which items of equal
 * height start together. The sorting must come first, since rows are found by comparing
 * neighbours.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>Lets all buttons and toggles below its object pop up, row after row, whenever the object appears.</summary>
public sealed class ChainPopBuilder : Component
{
    public enum Y_DIRECTION { UP, DOWN }

    const double Pop = .2;
    readonly List<SceneObject> items = [];

    public Y_DIRECTION direction { get; init; } = Y_DIRECTION.DOWN;
    public float delaySecOnStart { get; set; }
    public float popIntervalSec { get; set; } = .03f;

    /// <summary>Buttons and toggles with the name of one of these don't pop up.</summary>
    public IReadOnlyList<SceneObject> ignoreList { get; init; } = [];

    protected override void OnWake() => Init();
    protected override void OnEnable() => StartRoutine(PopAll());

    void Init()
    {
        items.Clear();
        CollectTouchItems(Object, items);
        items.RemoveAll(i => ignoreList.Any(o => o.Name == i.Name));
        var sorted = direction == Y_DIRECTION.UP ? items.OrderBy(HeightOf) : items.OrderByDescending(HeightOf);
        // The query reads `items` only when it's enumerated, so it must become an array before the
        // list is cleared.
        var inOrder = sorted.ToArray();
        items.Clear();
        items.AddRange(inOrder);
    }

    static float HeightOf(SceneObject item) => item.WorldPosition.Y;

    public static void CollectTouchItems(SceneObject from, List<SceneObject> found)
    {
        if (from is Button or Toggle && !found.Contains(from)) found.Add(from);
        foreach (var child in from.Children) CollectTouchItems(child, found);
    }

    IEnumerator<object?> PopAll()
    {
        Tweens.Current.Complete(Object.Name);
        if (items.Count == 0)
        {
            // Nothing was found on waking, so it looks once more after a short wait, for items
            // added since.
            yield return WaitFor.Seconds(.01);
            Init();
        }
        var chain = TweenVerbs.Sequence(Object);
        var row = -1;
        for (var i = 0; i < items.Count; i++)
        {
            // Heights 5, 5 and 3 give rows 0, 0 and 1, which by default start after 0, 0 and .03
            // seconds.
            if (i == 0 || HeightOf(items[i]) != HeightOf(items[i - 1])) row++;
            Add(chain, items[i], delaySecOnStart + popIntervalSec * row);
        }
        chain.SetId(Object.Name);
    }

    static void Add(Sequence chain, SceneObject item, float at)
    {
        // Read before the tween sets it to 0, so that both tweens end at the item's present size.
        var scale = item.Scale;
        chain.Insert(at, item.ScaleTo(scale, Pop).From(0).SetEase(Ease.InQuad).OnStart(() => item.Active = true)
            .OnComplete(() => item.ScaleTo(scale, Pop).From(.95f).SetEase(Ease.InOutBack)));
    }
}
