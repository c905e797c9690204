using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Competition.Races.Star;

/// New stars are stored with the win that brought them, and go to the backend from there.
public static partial class StarRace
{
    const int MostAtOnce = 3;

    /// Comes within the win's own write, which at a start may be before anything else is known. Challenges have levels of their own.
    public static void OnWon(ClearInfo win)
    {
        var stars = win.currGrade - win.prevGrade;
        state.Gain = 0;
        if (win.place != null || stars < 1 || DataManager.PlayedMaxLevel < StarRushDataSource.OPEN_LEVEL) return;
        if (IsStarGettable) state.Gain = stars;
        // A race that has begun since the last answer isn't known yet, but it counts.
        else if (!IsUnknown && !IsNextOpen) return;
        state.Stars.Add(stars);
    }

    /// What the last win has brought to the race, once.
    public static int TakeGain()
    {
        var gain = state.Gain;
        state.Gain = 0;
        return gain;
    }

    static bool IsUnknown => manager.State is not { } rush || rush.CurrRanking < 1 && rush.CurrRushEndTime < NowMs;

    /// Another race runs already while he hasn't read how his last one ended.
    static bool IsNextOpen => IsRewardable && manager.State is { IsBreakTime: false } next && next.CurrRushJoinEndTime >= NowMs;

    /// The player's race, or the one that his next stars begin. The backend takes none before the prize of the last one was fetched.
    static Outbox.Season? FindSeason()
    {
        if (manager.State is not { } rush) return null;
        var table = rush.CurrRanking >= 1 ? manager.CurrStarRush : null;
        var (start, end) = (table?.StartTime ?? rush.CurrRushStartTime, table?.EndTime ?? rush.CurrRushEndTime);
        return new($"{end}", IsStarGettable, start, table?.MyData?.StarCount ?? 0, Send);
    }

    static async Task<bool?> Send(int stars)
    {
        var (userId, level) = (UserIdManager.Instance.GetCurrentUserId() ?? "", DataManager.PlayedMaxLevel);
        var code = await Answered(() => CommonAPI.RequestClearStage(userId, level, level + 1, stars));
        return code == ErrorCode.NetworkError ? null : code == ErrorCode.None;
    }

    /// So an earlier version kept the stars of a race that hadn't been counted yet.
    /// <param name="Asked">so many were on their way, and <paramref name="Before"/> had arrived earlier</param>
    sealed record Earlier(long End, int Count, int Asked, int Before);

    /// Comes as soon as it's known how the race stands.
    static void TakeOver()
    {
        const string key = "StarRace_Unsent";
        if (PrefsUtil.GetObject<Earlier>(key) is not { } stars) return;
        Engine.Preferences.Together(() =>
        {
            Engine.Preferences.DeleteKey(key);
            if (FindSeason() is not { IsOpen: true } race || race.Id != $"{stars.End}") return;
            var left = stars.Count - (race.Arrived >= stars.Before + stars.Asked ? stars.Asked : 0);
            for (; left > 0; left -= MostAtOnce) state.Stars.Add(Math.Min(left, MostAtOnce));
        });
    }
}
