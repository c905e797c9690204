using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Competition.Leagues;

namespace Glintmoor.Game.Competition.Races.Star;

/// Somebody at the table.
public sealed class StarRaceUserItem : LeaderBoardUserItem
{
    [Template(nameof(StarRaceUserItem))]
    internal static SceneObject Make() => Layout(new StarRaceUserItem(), "star-on");

    /// <param name="rank">from 0 on</param>
    public void SetData(int rank, StarRushUser starRushUser) =>
        SetData(new UserInfo(rank + 1, starRushUser.UserName, starRushUser.StarCount, starRushUser.UserId == TeamDBController.Instance.MyData.UId, StarRace.GetRewardByDayOfWeek(rank + 1)));
}

/// The player's place, and what it would bring him now.
public sealed class StarRaceBoardRewardDisplay : LeaderBoardRewardDisplay
{
    readonly Label words = new("", TextStyle.BodyOnDark.At(21)) { Left = 150, Width = 250, Height = 60, Align = Align.Start, Wraps = true };
    readonly Image medal = new() { Left = 32, Width = 84, Height = 84, KeepsAspect = true, TakesTouch = false };

    internal static Element Make(out StarRaceBoardRewardDisplay display)
    {
        display = new StarRaceBoardRewardDisplay();
        (display.rankText.Style, display.rankText.Left, display.rankText.Width) = (TextStyle.Number.At(56), 24, 100);
        var prize = display.Prize(1.25f);
        prize.Right = 44;
        return new Card("well") { Width = 544, Height = 108, Children = [display.medal, display.rankText, display.words, prize] }.With(display);
    }

    public void Display(int rank)
    {
        var reward = StarRace.GetRewardByDayOfWeek(rank);
        SetRewardData(rank, reward);
        medal.Active = rank is > 0 and < 4;
        rankText.Active = rank > 3;
        if (medal.Active) medal.Sprite = SpriteCacheHelper.Get($"rank{rank}_medal");
        words.Text = reward != null ? StarRace.Left > TimeSpan.Zero ? "Your place now,\nand what it brings" : "Your place,\nand what it brings" : rank > 0 ? "The first ten\nwin something." : "";
    }
}
