using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation.Badges;

/// <summary>A subject with badges of its own, such as requests to join a team.</summary>
public sealed class BadgeType(int val, string name) : EnumAlt<BadgeType>(val, name);

/// <summary>The size of a badge. Together with the type it names the badge's template.</summary>
public sealed class BadgeSize(int val, string name) : EnumAlt<BadgeSize>(val, name);

/// <summary>A part of a path such as "shop/offers/3". A node without children is one piece of news.</summary>
public sealed class BadgeNode(string route, BadgeNode? parent)
{
    public string route { get; } = route;
    public BadgeNode? parent { get; } = parent;
    public bool saveBadge { get; set; }
    public Dictionary<string, BadgeNode> children { get; } = [];
    public string Key => route[(route.LastIndexOf('/') + 1)..];

    public IEnumerable<BadgeNode> Leaves => children.Count == 0 ? [this] : children.Values.SelectMany(static c => c.Leaves);
}

/// <summary>Which things are new to the player, as a tree for each subject.</summary>
public static class BadgeManager
{
    const string SavedKeys = "badgeSavedKeys", PathKey = "badgePath_";

    sealed class State
    {
        public readonly Dictionary<int, BadgeNode> Roots = [];
        public readonly List<Badge> Badges = [];
    }

    static State state => World.Current.Get<State>();
    internal static List<Badge> managedBadges => state.Badges;

    static BadgeNode Root(int type) => state.Roots.TryGetValue(type, out var root) ? root : state.Roots[type] = new BadgeNode("", null);

    static BadgeNode? Find(BadgeType type, string path)
    {
        var node = Root(type.val);
        foreach (var part in path.Split('/'))
            if (string.IsNullOrWhiteSpace(part) || !node.children.TryGetValue(part, out node)) return null;
        return node;
    }

    // ---- Changes ----

    public static void AddBadge(BadgeType type, string path, bool save, bool saveNow)
    {
        Add(type.val, path, save);
        if (saveNow) Save();
    }

    static void Add(int type, string path, bool save)
    {
        var parts = path.Split('/');
        if (parts.Any(string.IsNullOrWhiteSpace)) return;
        var node = Root(type);
        foreach (var part in parts)
        {
            if (!node.children.TryGetValue(part, out var next))
                node.children[part] = next = new BadgeNode(node.route.Length == 0 ? part : $"{node.route}/{part}", node);
            node = next;
        }
        node.saveBadge = save;
    }

    /// <summary>Removes the node at `path` with all below it, and each parent that has no other children.</summary>
    public static void RemoveBadge(BadgeType type, string path, bool saveNow)
    {
        if (Find(type, path) is not { } node) return;
        node.children.Clear();
        for (; node is { parent: { } parent, children.Count: 0 }; node = parent) parent.children.Remove(node.Key);
        if (saveNow) Save();
    }

    /// <summary>Removes the node at `path` with all below it. Its parent stays, and without other children counts as news itself.</summary>
    public static void ClearAllBadge(BadgeType type, string path, bool saveNow)
    {
        if (Find(type, path) is not { } node) return;
        node.parent!.children.Remove(node.Key);
        if (saveNow) Save();
    }

    public static void Clear()
    {
        state.Roots.Clear();
        state.Badges.Clear();
    }

    // ---- Questions ----

    public static bool HasBadge(BadgeType type, string path) => Find(type, path) != null;
    public static int GetLastNodesCount(BadgeType type, string path) => Find(type, path)?.Leaves.Count() ?? 0;
    public static void UpdateAllBadges() => state.Badges.ToList().ForEach(static b => b.UpdateBadge());

    // ---- Storage ----

    public static void Initialize() => Load();

    public static void Load()
    {
        foreach (var root in state.Roots.Values) root.children.Clear();
        foreach (var type in SavedTypes())
            foreach (var path in Preferences.GetString(PathOf(type)).Split('|')) Add(type, path, true);
    }

    public static void Save()
    {
        var (old, saved) = (SavedTypes(), new List<int>());
        foreach (var (type, root) in state.Roots)
        {
            var routes = string.Join('|', root.Leaves.Where(static l => l.saveBadge).Select(static l => l.route));
            if (routes.Length == 0) continue;
            Preferences.SetString(PathOf(type), routes);
            saved.Add(type);
        }
        if (saved.Count > 0)
            Preferences.SetString(SavedKeys, string.Join('|', saved.Select(static t => t.ToString(CultureInfo.InvariantCulture))));
        foreach (var type in old.Except(saved)) Preferences.DeleteKey(PathOf(type));
        Preferences.Flush();
    }

    static string PathOf(int type) => PathKey + type.ToString(CultureInfo.InvariantCulture);

    static List<int> SavedTypes() =>
        [.. Preferences.GetString(SavedKeys)
            .Split('|')
            .Select(static t => int.TryParse(t, CultureInfo.InvariantCulture, out var type) ? type : (int?)null)
            .OfType<int>()];
}
