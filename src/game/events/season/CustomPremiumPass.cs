/*
 * Defines the season pass's gifts and the track of steps on which they lie. `Initialize` hands the
 * track to `PremiumPassManager`, which reads the stars needed through `IStepHandler` but takes the
 * gifts straight from `CustomSteps` and `LastReward`. A gift turns itself into items for display
 * and for adding up what was left behind, and puts itself into the wallet through `GiveToWallet`.
 * Nothing here knows what the player has reached or taken: the manager checks and marks that.
 */
namespace Glintmoor.Game.Events.Season;

/// <summary>How a box of the pass looks.</summary>
public enum BoxType { NONE, BROWN, BLUE, RED, PURPLE, WHITE, BLACK, GREEN }

/// <summary>One gift. A count over 1000 stands for minutes of unlimited use.</summary>
public class CustomReward(int count, string id, bool sizeUp = false)
{
    const string Place = "SEASON_PREMIUMPASS";

    public string id { get; } = id;
    public int count { get; } = count;

    /// <summary>Shown as the larger coin bank that comes with the ticket.</summary>
    public bool sizeUp { get; } = sizeUp;

    public virtual IReadOnlyList<RewardData.Item> Items => [Item(id, count)];

    /// <summary>
    /// Coins fill the coin count, everything else the name and item count. The manager's sum of
    /// untaken gifts tells them apart by that.
    /// </summary>
    protected static RewardData.Item Item(string id, int count) =>
        id == Goods.Coin ? new(count) { Where = "PREMIUMPASS" } : new(0, id) { itemCount = count, Where = "PREMIUMPASS" };

    /// <summary>`reason` contains "free" for gifts of the free track. All others are logged as bought.</summary>
    public virtual void GiveToWallet(string reason)
    {
        // `Minutes + 30` leaves 30 here and is given as time. Going through `Item` keeps coins out
        // of this branch, as theirs is a coin count: a large sum of coins isn't mistaken for
        // minutes.
        if (Item(id, count).itemCount - RewardData.Item.TimerBase is > 0 and var minutes) Trade.GiveTime(id, minutes, Place);
        else Trade.Make(reason, get: (id, count), place: Place, earned: StatusOf(reason));
    }

    /// <summary>
    /// "premium_pass_free" gives EARN, "premium_pass_premium" gives EARN_IAP. Gifts left from
    /// earlier seasons are handed out with the former, whichever track they came from.
    /// </summary>
    protected static HarrowbyStatus StatusOf(string reason) => reason.Contains("free") ? HarrowbyStatus.EARN : HarrowbyStatus.EARN_IAP;
}

/// <summary>Several gifts in a box.</summary>
public sealed class CustomCompositeReward(BoxType boxType, params (string id, int count)[] ids) : CustomReward(0, "")
{
    /// <summary>
    /// Decides only the look, through `Chest`. PURPLE gives "StarChest", and NONE falls to
    /// "GreenChest" like GREEN.
    /// </summary>
    public BoxType boxType { get; } = boxType;
    public IReadOnlyList<(string id, int count)> boxIds { get; } = ids;
    public override IReadOnlyList<RewardData.Item> Items => [.. boxIds.Select(static i => Item(i.id, i.count))];
    /// <summary>
    /// The base class would give its own id and count, which are empty for a box, so the contents
    /// are given here in one call.
    /// </summary>
    public override void GiveToWallet(string reason) => Trade.Give(Items, StatusOf(reason));

    /// <summary>The chest's name within the names of its pictures, as in "img_BlueChest_small".</summary>
    public string Chest => boxType switch
    {
        BoxType.BROWN => "Brown",
        BoxType.BLUE => "Blue",
        BoxType.RED => "Red",
        BoxType.PURPLE => "Star",
        BoxType.WHITE => "White",
        BoxType.BLACK => "Black",
        _ => "Green",
    } + "Chest";
}

/// <summary>One step of the track.</summary>
public interface IStep
{
    /// <summary>In stars.</summary>
    int GetRequirement();
    CustomReward[]? GetFreeReward();
}

public interface IStepHandler
{
    IStep[] GetSteps();
}

/// <summary>
/// `requirement` counts the stars for this step alone, not from the start of the track. Several
/// gifts for one step belong in a box and not in a longer array, since claiming gives only the
/// first element.
/// </summary>
public sealed record CustomStepInfo(int requirement, CustomReward[] freeRewards, CustomReward[] premiumRewards) : IStep
{
    public int GetRequirement() => requirement;
    public CustomReward[]? GetFreeReward() => freeRewards;
}

/// <summary>The thirty steps, the same in each season.</summary>
public sealed class CustomPremiumPass : Singleton<CustomPremiumPass>, IStepHandler
{
    const string Line = "ready_linebreaker", Bomb = "ready_bombbreaker", Rainbow = "ready_rainbow", Hammer = "hammer";
    const string Cross = "cross_hammer", Orb = "rainbow", Coin = Goods.Coin;
    const int Minutes = RewardData.Item.TimerBase;

    /// <summary>
    /// The index is the step's number, under which the player's taken gifts are saved, so moving a
    /// step would move those marks to other gifts. A season starts with 1 star, which fills the
    /// first step at once. The next is full at 1 + 3 = 4 stars, the whole track at 293.
    /// </summary>
    public CustomStepInfo[] CustomSteps { get; } =
    [
        new(1, One(1, Rainbow), [new(60, Coin, sizeUp: true)]),
        new(3, One(1, Line), One(Minutes + 30, Rainbow)),
        new(3, One(1, Bomb), One(1, Hammer)),
        new(4, One(Minutes + 30, Line), One(1, Cross)),
        new(4, Box(BoxType.BROWN, (Bomb, 1), (Line, 1)), Box(BoxType.BLUE, (Bomb, Minutes + 30), (Line, Minutes + 30), (Hammer, 1))),
        new(5, One(1, Hammer), One(2, Bomb)),
        new(5, One(1, Bomb), One(Minutes + 30, Rainbow)),
        new(5, One(1, Rainbow), One(2, Hammer)),
        new(5, One(1, Line), One(2, Rainbow)),
        new(6, Box(BoxType.BROWN, (Rainbow, 1), (Cross, 1)), Box(BoxType.GREEN, (Coin, 60), (Bomb, 2), (Rainbow, 2))),
        new(4, One(1, Cross), One(Minutes + 60, Line)),
        new(4, One(1, Bomb), One(1, Cross)),
        new(4, One(1, Line), One(2, Line)),
        new(4, One(1, Bomb), One(2, Bomb)),
        new(5, Box(BoxType.BROWN, (Coin, 10), (Cross, 1)), Box(BoxType.RED, (Coin, 70), (Hammer, 1), (Cross, 1))),
        new(7, One(1, Rainbow), One(1, Orb)),
        new(10, One(1, Line), One(2, Hammer)),
        new(12, One(1, Bomb), One(3, Bomb)),
        new(16, One(1, Rainbow), One(2, Rainbow)),
        new(18, Box(BoxType.BROWN, (Coin, 10), (Line, 1), (Rainbow, 1)), Box(BoxType.PURPLE, (Coin, 80), (Hammer, 1), (Cross, 1), (Orb, 1))),
        new(18, One(1, Rainbow), One(3, Rainbow)),
        new(20, One(1, Bomb), One(3, Line)),
        new(20, One(1, Cross), One(Minutes + 90, Bomb)),
        new(22, One(Minutes + 30, Rainbow), One(1, Hammer)),
        new(25,
            Box(BoxType.BROWN, (Coin, 10), (Bomb, Minutes + 30), (Hammer, 1)),
            Box(BoxType.WHITE, (Coin, 90), (Hammer, 3), (Line, Minutes + 30), (Bomb, Minutes + 30))),
        new(15, One(1, Cross), One(2, Hammer)),
        new(14, One(1, Line), One(3, Bomb)),
        new(12, One(2, Bomb), One(2, Cross)),
        new(10, One(1, Rainbow), One(2, Orb)),
        new(12,
            Box(BoxType.BROWN, (Coin, 20), (Hammer, 1), (Cross, 1)),
            Box(BoxType.BLACK, (Coin, 120), (Hammer, 5), (Line, Minutes + 120), (Bomb, Minutes + 120), (Rainbow, Minutes + 120))),
    ];

    /// <summary>What waits behind the last step, for those with the ticket.</summary>
    public CustomCompositeReward LastReward { get; } = new(BoxType.PURPLE, (Coin, 200), (Rainbow, 1), (Hammer, 1));

    static CustomReward[] One(int count, string id) => [new(count, id)];
    static CustomReward[] Box(BoxType type, params (string, int)[] ids) => [new CustomCompositeReward(type, ids)];

    public IStep[] GetSteps() => CustomSteps;
    /// <summary>
    /// The manager throws when it needs a step before this has run, so its `Init` calls this first.
    /// Calling it again only sets the same instance.
    /// </summary>
    public static void Initialize() => PremiumPassManager.Instance.SetStepHandler(Instance);
}
