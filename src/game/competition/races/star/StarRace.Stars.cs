using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>New stars are saved together with the win that earned them, and then sent to the backend.</summary>
public static partial class StarRace
{
    const int MostAtOnce = 3;

    /// <summary>Called while a win is being saved, maybe at a start, when nothing else is known yet. Levels of challenges don't count.</summary>
    public static void OnWon(ClearInfo win)
    {
        var stars = win.currGrade - win.prevGrade;
        state.Gain = 0;
        if (win.place != null || stars < 1 || DataManager.PlayedMaxLevel < StarRushDataSource.OPEN_LEVEL) return;
        if (IsStarGettable) state.Gain = stars;
        // A race that has begun since the last answer isn't known yet, but the stars count in it.
        else if (!IsUnknown && !IsNextOpen) return;
        state.Stars.Add(stars);
    }

    /// <summary>Returns the stars that the last win added to the race, and forgets them: the next call returns 0.</summary>
    public static int TakeGain()
    {
        var gain = state.Gain;
        state.Gain = 0;
        return gain;
    }

    static bool IsUnknown => manager.State is not { } rush || rush.CurrRanking < 1 && rush.CurrRushEndTime < NowMs;

    // True if the next race already runs while the player hasn't claimed the last one's prize.
    static bool IsNextOpen => IsRewardable && manager.State is { IsBreakTime: false } next && next.CurrRushJoinEndTime >= NowMs;

    // The player's race, or the one that their next stars begin. The backend takes no stars until the last race's prize was claimed.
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

    // Unsent stars, as an earlier version saved them.
    // Asked: how many of them were being sent, after Before had arrived
    sealed record Earlier(long End, int Count, int Asked, int Before);

    // Takes over stars that an earlier version has saved. Called when the race is known.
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
