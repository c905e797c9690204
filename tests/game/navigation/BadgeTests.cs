/*
 * Checks how news are counted along slash-separated paths, which of them outlast a reload, and how
 * a badge on a button shows their number. BadgeManager holds the paths for each badge type, and a
 * Badge adds up those it was given.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Navigation.Badges;

namespace Glintmoor.Game.Tests.Navigation;

public class BadgeTests
{
    static readonly BadgeType shop = new(3, "Shop");

    [Fact]
    public void News_are_counted_kept_and_taken_away_with_their_way()
    {
        using var world = new World();
        using var inside = world.Enter();
        BadgeManager.AddBadge(shop, "offers/1", save: true, saveNow: false);
        BadgeManager.AddBadge(shop, "offers/2", save: true, saveNow: false);
        BadgeManager.AddBadge(shop, "offers//4", save: true, saveNow: false);
        BadgeManager.AddBadge(shop, "gifts/now", save: false, saveNow: true);
        // The path with an empty step, offers//4, is not counted, so offers has 2.
        Assert.Equal((2, 1, 0), (
            BadgeManager.GetLastNodesCount(shop, "offers"),
            BadgeManager.GetLastNodesCount(shop, "gifts"),
            BadgeManager.GetLastNodesCount(shop, "offers/3")));

        // Clear empties the memory and Initialize reads what was saved. The gift is gone because
        // it was added with save: false, although saveNow was true.
        BadgeManager.Clear();
        BadgeManager.Initialize();
        Assert.Equal((2, false), (BadgeManager.GetLastNodesCount(shop, "offers"), BadgeManager.HasBadge(shop, "gifts")));

        BadgeManager.RemoveBadge(shop, "offers/1", saveNow: false);
        BadgeManager.RemoveBadge(shop, "offers/2", saveNow: true);
        Assert.False(BadgeManager.HasBadge(shop, "offers"));
        // Reading again shows that the removal was saved as well.
        BadgeManager.Initialize();
        Assert.False(BadgeManager.HasBadge(shop, "offers"));

        BadgeManager.AddBadge(shop, "offers/1", save: true, saveNow: true);
        BadgeManager.ClearAllBadge(shop, "offers/1", saveNow: true);
        // The stored text is emptied, but the badge in memory still counts. The key ends in the
        // type's number, 3.
        Assert.Equal((1, ""), (BadgeManager.GetLastNodesCount(shop, "offers"), Preferences.GetString("badgePath_3")));
    }

    [Fact]
    public void A_badge_shows_only_while_there_is_news()
    {
        using var world = new World();
        using var inside = world.Enter();
        // The name is made of the type's name and the size's name, so it has to match both.
        Templates.Register("Badges/Shop_Small", static () => new Element { Children = [new Label()] });
        var button = new Element().With(new Badge());
        world.Add(new Canvas { Children = [button] });
        var badge = button.Get<Badge>()!;
        badge.SetBadgePath(shop, new BadgeSize(1, "Small"), true, "offers", "gifts");
        // The template is not used before there is news.
        Assert.Empty(button.Children);

        BadgeManager.AddBadge(shop, "offers/1", false, false);
        BadgeManager.AddBadge(shop, "gifts/1", false, false);
        BadgeManager.UpdateAllBadges();
        // One from each of the two paths.
        Assert.Equal((true, "2"), (button.Children[0].IsActive, button.GetInChildren<Label>()!.Text));

        // The element stays among the children and is only switched off.
        badge.Clear();
        Assert.False(button.Children[0].IsActive);
    }
}
