/*
 * Works out anew at each Look what is drawn and in which order, and leaves it in `seen`, bottom
 * first. Collect walks down the tree, hands each object a copy of its parent's Scope and lists the
 * shown visuals; Flatten sorts such a list by Key and Z and appends it to `seen`. A visual that
 * SortsAsOne is listed without its descendants, which Flatten collects into a list of their own
 * and puts right after it. The lists are lent by nesting depth and kept for the next Look.
 */
namespace Glintmoor.Engine;

/// <summary>How an object is seen: what it has from its ancestors.</summary>
struct Scope
{
    public Camera Camera;
    public bool OnStage;
    /// <summary>
    /// Opacity is multiplied down the tree and Z is added up: .5 inside .5 gives .25, and Z 2
    /// inside Z 3 gives 5.
    /// </summary>
    public float Opacity, Z;
    public SortingLayer Layer;
    public int Order;
    public Material? Material;
    public Box? Clip;
    public Visual? Masked;
}

/// <summary>All active visuals of a world in the order in which they're drawn; the last one is on top.</summary>
sealed class Sight
{
    readonly List<ItemList> lists = [];
    /// <summary>
    /// Number of lists lent out at the moment; those from this index on are free.
    /// </summary>
    int depth;
    Seen[] seen = new Seen[256];

    public int Count { get; private set; }
    /// <summary>
    /// Only indexes below Count hold results of the last Look; entries beyond it may be left from
    /// an earlier one.
    /// </summary>
    public ref readonly Seen this[int index] => ref seen[index];

    public struct Seen
    {
        public Visual Visual;
        public Scope Scope;
    }

    struct Entry
    {
        /// <summary>Camera, layer and order.</summary>
        public ulong Key;
        public float Z;
        public Visual Visual;
        public Scope Scope;
    }

    sealed class ItemList
    {
        public Entry[] Items = new Entry[64], Spare = new Entry[64];
        public int Count;

        public ref Entry Add()
        {
            if (Count == Items.Length) Array.Resize(ref Items, Count * 2);
            return ref Items[Count++];
        }
    }

    public void Look(World world)
    {
        Count = depth = 0;
        var top = Rent();
        // Opacity has to start at 1, since it's multiplied on the way down and a new Scope has 0.
        Collect(world.Root, top, new Scope { Camera = Cameras.Main, Opacity = 1 });
        Flatten(top);
    }

    ItemList Rent()
    {
        if (depth == lists.Count) lists.Add(new ItemList());
        var list = lists[depth++];
        list.Count = 0;
        return list;
    }

    static void Collect(SceneObject obj, ItemList into, in Scope outer)
    {
        var scope = outer;
        scope.Opacity *= obj.Opacity;
        scope.Z += obj.Z;
        if (obj is Visual visual)
        {
            // Leaves out the whole subtree, not just this visual.
            if (!visual.IsShown) return;
            Enter(visual, ref scope);
            // The slot may hold an old entry, so every field is set, and before the children are
            // collected: their Add may resize the array and leave this reference on the old one.
            ref var item = ref into.Add();
            item.Key = Key(scope);
            item.Z = scope.Z;
            item.Visual = visual;
            item.Scope = scope;
            if (visual.SortsAsOne) return;
        }
        CollectChildren(obj, into, scope);
    }

    static void CollectChildren(SceneObject obj, ItemList into, in Scope scope)
    {
        var children = obj.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].IsActive) Collect(children[i], into, scope);
    }

    static void Enter(Visual visual, ref Scope scope)
    {
        if (visual.Camera.Exists()) scope.Camera = visual.Camera!;
        if (visual.IsOnStage) scope.OnStage = true;
        if (visual.OwnLayer is { } layer) scope.Layer = layer;
        if (visual.OwnOrder is { } order) scope.Order = order;
        if (visual.Material is { } material) scope.Material = material;
        // The cutout comes last because its box depends on the camera and stage setting just
        // entered. It applies to the visual itself as well as to its descendants.
        if (visual.Cutout is not { } cutout) return;
        if (cutout.Shape != null)
        {
            // The nearest visual with a shape replaces one further up, while box clips below are
            // intersected and so can only get smaller.
            scope.Masked = visual;
            return;
        }
        var box = cutout.Box.Transform(scope.OnStage ? visual.Matrix : visual.Matrix * scope.Camera.View);
        scope.Clip = scope.Clip is { } clip ? clip.Intersect(box) : box;
    }

    static ulong Key(in Scope scope)
    {
        // Depth counts in steps of 1/16: 0 gives 32768 and 1 gives 32784. The clamp keeps it
        // within 16 bits.
        var camera = (ulong)Math.Clamp((int)(scope.Camera.Depth * 16) + 32768, 0, 65535);
        // Camera outweighs layer, and layer outweighs order. The layer has four bits, so values
        // above 15 would run into the camera's. The offset keeps negative orders below positive
        // ones: -1 becomes 0x3FFF_FFFF and 0 becomes 0x4000_0000.
        return camera << 40 | (ulong)scope.Layer << 36 | (uint)(scope.Order + 0x4000_0000);
    }

    void Flatten(ItemList list)
    {
        Sort(list);
        for (var i = 0; i < list.Count; i++)
        {
            ref var item = ref list.Items[i];
            if (Count == seen.Length) Array.Resize(ref seen, Count * 2);
            seen[Count++] = new Seen { Visual = item.Visual, Scope = item.Scope };
            if (!item.Visual.SortsAsOne) continue;
            // The inner list is a different one, so `item` stays valid while that is filled and
            // sorted. Giving it back afterwards lets the next sibling use it again.
            var inner = Rent();
            CollectChildren(item.Visual, inner, item.Scope);
            Flatten(inner);
            depth--;
        }
    }

    /// <summary>
    /// With equal keys the greater Z is drawn first and so lies underneath. Equal entries are not
    /// before each other, on which the stable sort relies.
    /// </summary>
    static bool Before(in Entry a, in Entry b) => a.Key != b.Key ? a.Key < b.Key : a.Z > b.Z;

    // Stable, so that equals keep the hierarchy's order; a resting scene is sorted already.
    static void Sort(ItemList list)
    {
        var sorted = true;
        for (var i = 1; i < list.Count && sorted; i++) sorted = !Before(list.Items[i], list.Items[i - 1]);
        if (sorted) return;
        // Add enlarges only Items, so Spare may have fallen behind.
        if (list.Spare.Length < list.Count) list.Spare = new Entry[list.Items.Length];
        // Merges runs of 1, 2, 4 and so on, swapping the arrays after each pass. Five items take
        // three passes; a run without a partner is just copied.
        for (var width = 1; width < list.Count; width *= 2)
        {
            for (var start = 0; start < list.Count; start += 2 * width)
                Merge(list, start, Math.Min(start + width, list.Count), Math.Min(start + 2 * width, list.Count));
            (list.Items, list.Spare) = (list.Spare, list.Items);
            if (list.Spare.Length < list.Count) list.Spare = new Entry[list.Items.Length];
        }
    }

    static void Merge(ItemList list, int start, int middle, int end)
    {
        for (int a = start, b = middle, to = start; to < end; to++)
            list.Spare[to] = a < middle && (b >= end || !Before(list.Items[b], list.Items[a])) ? list.Items[a++] : list.Items[b++];
    }
}
