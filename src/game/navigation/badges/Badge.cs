/*
 * Shows or hides a mark on its object, depending on how many pieces of news BadgeManager counts
 * below the watched paths. While awake it's listed in `managedBadges`, through which
 * `UpdateAllBadges` refreshes it; changing the tree alone doesn't redraw it.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation.Badges;

/// <summary>Marks a button or a tab while there's news behind it. Its look is the template "Badges/{type}_{size}".</summary>
public sealed class Badge : Component
{
    readonly List<string> paths = [];
    SceneObject? badgeNode;
    Label? numText;
    BadgeType? type;
    BadgeSize? size;
    bool isShownCount, isAwake;

    protected override void OnWake()
    {
        isAwake = true;
        // Catches up with a `SetBadgePath` that came before waking, when `UpdateBadge` returns
        // early.
        UpdateBadge();
        BadgeManager.managedBadges.Add(this);
    }

    protected override void OnDestroy()
    {
        isAwake = false;
        BadgeManager.managedBadges.Remove(this);
    }

    public void SetBadgePath(BadgeType type, BadgeSize size, bool isShownCount, params IEnumerable<string> routes)
    {
        (this.type, this.size, this.isShownCount) = (type, size, isShownCount);
        paths.Clear();
        paths.AddRange(routes);
        UpdateBadge();
    }

    public void Clear()
    {
        paths.Clear();
        UpdateBadge();
    }

    /// <summary>
    /// Paths that overlap count twice: with one leaf "shop/offers/3", watching both "shop" and
    /// "shop/offers" gives 2.
    /// </summary>
    public int GetCount() => type is { } watched ? paths.Sum(path => BadgeManager.GetLastNodesCount(watched, path)) : 0;

    public void UpdateBadge()
    {
        if (!isAwake) return;
        var count = GetCount();
        if (count > 0 && badgeNode == null && Templates.Has($"Badges/{type}_{size}"))
        {
            badgeNode = Templates.Make($"Badges/{type}_{size}", Object)!;
            numText = badgeNode.GetInChildren<Label>(inactiveToo: true);
        }
        if (badgeNode == null) return;
        // At zero the node is only hidden, so later news can reuse it.
        badgeNode.Active = count > 0;
        if (numText == null) return;
        numText.Active = isShownCount;
        numText.Text = count.ToString(CultureInfo.InvariantCulture);
    }
}
