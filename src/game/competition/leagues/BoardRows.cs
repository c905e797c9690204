/*
 * Builds and fills the parts of a competition's table that show places and prizes.
 * LeaderBoardRewardDisplay holds the coin and item pictures and decides which of them show; the
 * player's own place display and the table rows inherit this and add medals, names and words. Both
 * first need their tree, from Tree or Layout, which takes in the prize, and are then filled with
 * data as often as needed. FirstPrizes stands apart and builds new cards each time it's shown.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues;

/// <summary>A place in a table with its prize: coins, an item, or both.</summary>
public class LeaderBoardRewardDisplay : Recycler
{
    /// <summary>
    /// From the largest heap to the smallest, in the order of the places.
    /// </summary>
    static readonly string[] coinRewards = ["img_coin_l", "img_coin_m", "img_coin_s"];

    protected readonly Label rankText = new("", TextStyle.Heading.At(32));
    readonly Image coin = new("img_coin_s") { Top = 0, Width = 54, Height = 54, KeepsAspect = true, TakesTouch = false };
    readonly Label coinCount = new("", TextStyle.Number.At(22)) { Bottom = 0, Width = 62, Height = 28 };
    readonly Image itemImage = new() { Top = 0, Width = 54, Height = 54, KeepsAspect = true, TakesTouch = false };
    readonly Label itemCount = new("", TextStyle.Number.At(22)) { Right = -2, Bottom = 0, Width = 40, Height = 28 };
    readonly Element coinRoot, itemRoot;

    /// <summary>
    /// The roots are put together here because a field initializer can't refer to other fields of
    /// the instance.
    /// </summary>
    public LeaderBoardRewardDisplay()
    {
        coinRoot = new Element { Width = 62, Height = 68, Children = [coin, coinCount] };
        itemRoot = new Element { Width = 62, Height = 68, Children = [itemImage, itemCount] };
    }

    /// <summary>
    /// The teens are tested first, on the last two digits: 11 and 112 get "th", while 21 gets "st"
    /// and 102 gets "nd".
    /// </summary>
    public static string Ordinal(int place) =>
        place + (place % 100 is > 10 and < 20 ? "th" : (place % 10) switch { 1 => "st", 2 => "nd", 3 => "rd", _ => "th" });

    /// <summary>Where the coins and items start that fly to the player.</summary>
    public SceneObject CoinTransform => coin;
    public SceneObject ItemTransform => itemImage;

    /// <summary>Hides the prize once the player has it.</summary>
    public void Empty() => coinRoot.Active = itemRoot.Active = false;

    /// <summary>
    /// Wraps the two roots that this display owns, so a display should call it once; a second row
    /// would claim the same elements.
    /// </summary>
    protected Element Prize(float size = 1) =>
        new Row { Width = 62, Height = 68, Spacing = 6, UniformScale = size, Children = [coinRoot, itemRoot] };

    /// <summary>
    /// Null hides both halves, and so does a count of zero for its own half. A hidden half keeps
    /// its old picture and text, which doesn't matter until it's filled and shown again.
    /// </summary>
    public void SetRewardData(int rank, RewardData.Item? rewardInfo)
    {
        SetRankText(rank);
        (coinRoot.Active, itemRoot.Active) = (rewardInfo is { coinCount: > 0 }, rewardInfo is { itemCount: > 0 });
        if (coinRoot.Active) SetCoinReward(rank, rewardInfo!);
        if (itemRoot.Active) SetItemReward(rewardInfo!);
    }

    protected virtual void SetRankText(int rank) => rankText.Text = rank.ToString(CultureInfo.CurrentCulture);

    void SetCoinReward(int rank, RewardData.Item rewardInfo)
    {
        // The clamp keeps the index in range: places 1, 2 and 3 take the three pictures in turn,
        // and 4 or 10 takes the last. A rank of 0 takes the first.
        coin.Sprite = SpriteCacheHelper.Get(coinRewards[Math.Clamp(rank, 1, coinRewards.Length) - 1]);
        coinCount.Text = rewardInfo.coinCount.ToString(CultureInfo.CurrentCulture);
    }

    /// <summary>
    /// The item's name must be set whenever its count is above zero, as the picture is looked up by
    /// it.
    /// </summary>
    void SetItemReward(RewardData.Item rewardInfo) =>
        (itemImage.Sprite, itemCount.Text) = (SpriteCacheHelper.Get(rewardInfo.itemName!), $"x{rewardInfo.itemCount}");
}

/// <summary>The player's own place and prize, shown above a table.</summary>
public abstract class LeaderBoardPlaceDisplay : LeaderBoardRewardDisplay
{
    readonly Label words = new("", TextStyle.BodyOnDark.At(21)) { Left = 150, Width = 250, Height = 60, Align = Align.Start, Wraps = true };
    readonly Image medal = new() { Left = 32, Width = 84, Height = 84, KeepsAspect = true, TakesTouch = false };
    /// <summary>
    /// Set by Tree. The protected Display moves it, so Tree has to come first.
    /// </summary>
    Element prize = null!;

    /// <summary>
    /// Builds the card and ties this display to it. The rank label is restyled here because it's
    /// made in the base class with the look of a table row.
    /// </summary>
    public Element Tree()
    {
        (rankText.Style, rankText.Left, rankText.Width) = (TextStyle.Number.At(56), 24, 100);
        prize = Prize(1.25f);
        prize.Right = 44;
        return new Card("well") { Width = 544, Height = 108, Children = [medal, rankText, words, prize] }.With(this);
    }

    public abstract void Display(int rank);

    /// <summary>
    /// Derived classes look up the reward and call this from their public Display. With coins, the
    /// prize moves by 0, 6 or 12 units for the places 1, 2 and 3 or later; without coins it stays
    /// at 0.
    /// </summary>
    protected void Display(int rank, RewardData.Item? reward, bool isRunning)
    {
        SetRewardData(rank, reward);
        // Pictures of smaller heaps of coins have more empty space above them.
        prize.Y = reward is { coinCount: > 0 } ? 6 * Math.Clamp(rank - 1, 0, 2) : 0;
        // Places 1 to 3 show a medal and later ones the number. A rank of 0 or less means no
        // place, and neither shows.
        medal.Active = rank is > 0 and < 4;
        rankText.Active = rank > 3;
        if (medal.Active) medal.Sprite = SpriteCacheHelper.Get($"rank{rank}_medal");
        // The order of the tests matters: a reward during play, a reward after it, a place without
        // a reward, and at last no place, which leaves the text empty.
        words.Text = reward != null && isRunning ? "Your place now,\nand what it brings"
            : reward != null ? "Your place,\nand what it brings"
            : rank > 0 ? "The first ten win\ncoins and boosters."
            : "";
    }
}

/// <summary>The prizes of the first ten places, on the popup that introduces a competition.</summary>
public sealed class FirstPrizes : Element
{
    readonly Row cards = new() { Height = 96, Spacing = 14 };

    public FirstPrizes() => (Height, Children) = (96, [cards]);

    /// <param name="others">picture and text for prizes without coins; null shows the item and its count</param>
    public void Show(Func<int, RewardData.Item?> prizeOf, (string Picture, string Text)? others = null)
    {
        // Goes through a copy, since destroying a card can change the list of children during the
        // loop. Without this step a second Show would add to the old cards.
        foreach (var old in cards.Children.ToArray()) old.Destroy();
        // The fourth card stands for places 4 to 10 and shows what prizeOf gives for 4. A place
        // without a prize gets no card. Where a prize has both coins and an item, only the coins
        // are shown.
        for (var place = 1; place <= 4; place++)
            if (prizeOf(place) is { } prize)
                cards.Add(Prize(
                    place < 4 ? LeaderBoardRewardDisplay.Ordinal(place) : "4 to 10",
                    prize.coinCount > 0 ? ("coin01", $"{prize.coinCount}") : others ?? (prize.itemName!, $"x{prize.itemCount}")));
    }

    static Card Prize(string heading, (string Picture, string Text) prize) => new("well")
    {
        Width = 106, Height = 96,
        Children =
        [
            new Label(heading, TextStyle.Label.At(18)) { Top = 5, Width = 98, Height = 22 },
            new Image(prize.Picture) { Top = 27, Width = 38, Height = 38, KeepsAspect = true, TakesTouch = false },
            new Label(prize.Text, TextStyle.Number.At(20)) { Bottom = 8, Width = 84, Height = 26 },
        ],
    };
}

/// <summary>A player's line in a competition's table: place or medal, name, points and prize.</summary>
public class LeaderBoardUserItem : LeaderBoardRewardDisplay
{
    public const float Height = 84;
    /// <summary>
    /// Backgrounds for the places 1 to 3, read at rank - 1 and only when the row has a medal.
    /// </summary>
    static readonly string[] panels = ["row-first", "row-second", "row-third"];
    static readonly TextStyle own = TextStyle.Heading.In("#0b4630");

    public readonly record struct UserInfo(int rank, string name, int point, bool needToHighlight, RewardData.Item? rewardInfo);

    /// <summary>
    /// Names are shown as plain text, without reading tags in them, and one that is too long for
    /// the width is cut with an ellipsis.
    /// </summary>
    readonly Label userNameText = new("", TextStyle.Heading.At(25))
    {
        Left = 92, Top = 21, Width = 206, Height = 36,
        Align = Align.Start, ReadsTags = false, Ellipsis = true,
    };
    readonly Label pointText = new("", TextStyle.Heading.At(28)) { Right = 104, Top = 21, Width = 62, Height = 36, Align = Align.Start };
    readonly Image medal = new() { Left = 14, Top = 6, Width = 66, Height = 66, KeepsAspect = true, TakesTouch = false };
    readonly Image panel = new("row-card") { Stretch = true, TakesTouch = false };

    /// <summary>
    /// Derived rows pass themselves in along with the picture for their kind of points. The panel
    /// comes first among the children, so that the others lie on top of it. Since the row's own
    /// labels and prize go into the new element, this is done once per row.
    /// </summary>
    protected static SceneObject Layout<T>(T row, string pointIcon) where T : LeaderBoardUserItem
    {
        (row.rankText.Left, row.rankText.Top, row.rankText.Width, row.rankText.Height) = (14, 18, 66, 42);
        var prize = row.Prize();
        (prize.Right, prize.Top) = (22, 6);
        return new Element
        {
            Width = 544, Height = Height,
            Children =
            [
                row.panel,
                row.medal,
                row.rankText,
                row.userNameText,
                new Image(pointIcon) { Right = 170, Top = 18, Width = 40, Height = 40, TakesTouch = false },
                row.pointText,
                prize,
            ],
        }.With(row);
    }

    /// <summary>
    /// Fills a row completely, so it can be used again for another player. SetRankData only chooses
    /// between medal and number; the number's text is written by SetRewardData, even when a medal
    /// hides it.
    /// </summary>
    public void SetData(UserInfo userInfo)
    {
        SetRankData(userInfo.rank, userInfo.needToHighlight);
        SetUserData(userInfo.name, userInfo.point, userInfo.needToHighlight);
        SetRewardData(userInfo.rank, userInfo.rewardInfo);
    }

    void SetRankData(int userRank, bool isOwn)
    {
        // A rank of 0 or less gets no medal and shows as a number, unlike in the display above the
        // table.
        var hasMedal = userRank is > 0 and < 4;
        (medal.Active, rankText.Active) = (hasMedal, !hasMedal);
        if (hasMedal) medal.Sprite = SpriteCacheHelper.Get($"rank{userRank}_medal");
        // The player's own row keeps its own background even with a medal: in second place it
        // shows the medal on "list_bg_02", not on "row-second".
        panel.Sprite = SpriteCacheHelper.Get(isOwn ? "list_bg_02" : hasMedal ? panels[userRank - 1] : "row-card");
        rankText.Style = isOwn ? own.At(32) : TextStyle.Heading.At(32);
    }

    void SetUserData(string userName, int point, bool needToHighlight)
    {
        (userNameText.Text, pointText.Text) = (userName, point.ToString(CultureInfo.CurrentCulture));
        // Both styles are set on every call, so a reused row loses the highlight of the player it
        // showed before.
        var style = needToHighlight ? own : TextStyle.Heading;
        (userNameText.Style, pointText.Style) = (style.At(25), style.At(28));
    }
}
