/*
 * Feeds the star race into PrizeBoard: rows, place, time left and prize are read from
 * StarRushManager and StarRace at each access, so a reload through Update shows without copying
 * anything here. Claim leaves the claiming to StarRace and only adds the prize's flight.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Leagues;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>The player's table: who has how many stars.</summary>
public sealed partial class StarRaceBoardPopup()
    : PrizeBoard<StarRaceBoardPopup, StarRaceUserItem, StarRushUser>(
        "Star Race", "Collect stars and get rewards!", new StarRaceBoardRewardDisplay())
{
    const string LastOpenKey = "StarRace_Board_LastOpenEndTime", LastPlaceKey = "StarRace_Board_LastPlace";

    static StarRushTable? Table => StarRushManager.Instance.CurrStarRush;
    static int EndSeconds => (int)((Table?.EndTime ?? 0) / 1000);

    /// <summary>
    /// Among equal star counts, the player with the earlier update stands higher.
    /// </summary>
    protected override IReadOnlyList<StarRushUser> Users =>
        [.. (Table?.Users ?? []).OrderByDescending(static u => u.StarCount).ThenBy(static u => u.UpdateTime)];
    /// <summary>
    /// The backend's ranking decides the player's own place, not the order of Users.
    /// </summary>
    protected override int Place => Table == null ? 0 : StarRushManager.Instance.State?.CurrRanking ?? 0;
    protected override TimeSpan Left => Table == null ? TimeSpan.Zero : StarRace.Left;
    protected override bool HasPrize => StarRace.GetRewardByDayOfWeek(Place) != null;
    protected override bool IsRewardable => StarRace.IsRewardable;

    /// <summary>
    /// Null if the stored place is from another race, which its end time in seconds tells.
    /// </summary>
    protected override int? SeenPlace
    {
        get => Preferences.GetInt(LastOpenKey) == EndSeconds ? Preferences.GetInt(LastPlaceKey) : null;
        set
        {
            Preferences.SetInt(LastOpenKey, EndSeconds);
            Preferences.SetInt(LastPlaceKey, value ?? 0);
        }
    }

    protected override void Fill(StarRaceUserItem row, int place, StarRushUser user) => row.SetData(place, user);

    protected override string? Missing(int shown) => shown switch
    {
        0 => "This race is over.\nYour next star enters you in a new one.",
        1 => "The others can't be shown right now.\nPlease try again later.",
        _ => null,
    };

    protected override Task<bool> Update() => StarRace.ReadyAsync(true, true, true);

    protected override void Celebrate()
    {
        Endings.Seen(StarRace.Ending);
        base.Celebrate();
    }

    protected override async Task<bool> Claim()
    {
        var prize = await StarRace.ClaimAsync();
        // Closing the board meanwhile skips only the flight, not the claim.
        if (prize != null && IsHere) await Fly(prize);
        // A place such as 15 has no prize, so null alone isn't a failure: the claim also counts as
        // done once the race is no longer rewardable.
        return prize != null || !IsRewardable;
    }

    async Task Fly(RewardData.Item prize)
    {
        waiting.Active = false;
        MasterOverlay.SetMode(MasterOverlay.OverlayMode.VisibleCoinWithoutPlus);
        // The flight starts before the display is emptied, since it begins at the display's coin
        // or item.
        var flight = prize.Fly(prize.coinCount < 1 ? rewardDisplay.ItemTransform : rewardDisplay.CoinTransform);
        rewardDisplay.Empty();
        await flight;
    }
}
