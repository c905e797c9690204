using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Competition.Races.Star;

/// New stars are stored with the win that brought them, and leave the list once the backend has them.
public static partial class StarRace
{
    const string UnsentKey = "StarRace_Unsent";
    const int MostAtOnce = 3;

    /// <param name="End">of the race in which they count; 0 while nobody knows it</param>
    /// <param name="Since">the moment of the first of them</param>
    /// <param name="Asked">so many are on their way, and <paramref name="Before"/> had arrived earlier</param>
    sealed record Unsent(long End, long Since, int Count, int Asked = 0, int Before = 0);

    static Unsent? Waiting
    {
        get => PrefsUtil.GetObject<Unsent>(UnsentKey);
        set
        {
            if (value is { Count: > 0 }) PrefsUtil.SetObject(UnsentKey, value);
            else Engine.Preferences.DeleteKey(UnsentKey);
        }
    }

    /// Comes within the win's own write. Challenges have levels of their own.
    public static void OnWon(ClearInfo win)
    {
        var stars = win.currGrade - win.prevGrade;
        state.Gain = 0;
        if (win.place != null || stars < 1 || !IsOkLevel) return;
        if (IsStarGettable) state.Gain = stars;
        // A race that has begun since the last answer isn't known yet, but it counts.
        else if (!IsUnknown && !IsNextOpen) return;
        var end = IsUnknown ? 0 : RaceEnd;
        var kept = Waiting is { } waiting && waiting.End == end ? waiting : new(end, NowMs, 0);
        Waiting = kept with { Count = kept.Count + stars };
        _ = Deliver();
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

    static long RaceEnd => manager.State is { CurrRanking: >= 1 } && !IsRewardable
        ? manager.CurrStarRush?.EndTime ?? 0
        : manager.State?.CurrRushEndTime ?? 0;

    /// One after another, until all are there or nobody answers. The next win, or the next look at the race, goes on with it.
    static async Task Deliver()
    {
        if (state.IsDelivering || Waiting == null || UserIdManager.Instance.GetCurrentUserId() is not { } userId) return;
        state.IsDelivering = true;
        try
        {
            while (Waiting is { } stars && await Advance(stars, userId)) { }
        }
        finally { state.IsDelivering = false; }
    }

    static async Task<bool> Advance(Unsent stars, string userId)
    {
        // Where an answer got lost, how the race stands now tells whether they have arrived.
        if (stars.End == 0 || stars.Asked > 0)
        {
            if (!await ReadyAsync(true, false, false)) return false;
            stars = Waiting!;
        }
        if (stars.End == 0)
        {
            if (!IsStarGettable || manager.State!.CurrRushStartTime > stars.Since) Waiting = null;
            else Waiting = stars with { End = RaceEnd };
            return true;
        }
        if (stars.Asked > 0)
        {
            Waiting = stars with { Count = stars.Count - (Known(stars) >= stars.Before + stars.Asked ? stars.Asked : 0), Asked = 0 };
            return true;
        }
        if (stars.End < NowMs)
        {
            Waiting = null;
            return false;
        }
        // The backend takes them once the prize of the last race was fetched.
        if (IsRewardable) return false;
        var count = Math.Min(stars.Count, MostAtOnce);
        Waiting = stars with { Asked = count, Before = Known(stars) };
        if (!await Engine.Preferences.Saved()) return false;
        var level = DataManager.PlayedMaxLevel;
        if (await Answered(() => CommonAPI.RequestClearStage(userId, level, level + 1, count)) == ErrorCode.NetworkError) return false;
        if (Waiting is { } now) Waiting = now with { Count = now.Count - count, Asked = 0 };
        return true;
    }

    /// So many of the player's stars the backend has in that race.
    static int Known(Unsent stars) => manager.CurrStarRush is { MyData: { } own } table && table.EndTime == stars.End ? own.StarCount : 0;
}
