/*
 * Changes the saved game, the clock, the boosters and the team's chest so that developers can
 * reach a state without playing for it. The methods marked with Cheat take no arguments; those
 * that differ only by a number share a private helper, such as ClearUpTo, Jump or StartInfinite.
 * They usually change the data first, then refresh what's on screen, and at last tell the result
 * with Shortcut.Say, often read back from the data. Root.Data must be loaded before those that use
 * it are called.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Events.Chest.Server;

namespace Glintmoor.Game.Devtools;

/// <summary>Developers' shortcuts in the lobby. The pad shows a button for each while the lobby is open. Players' lobbies don't have them.</summary>
public sealed class LobbyOperations : Component
{
    /// <summary>
    /// Day is in seconds, as Jump expects. MostInBank caps what AddPiggy300 writes; the limit shown
    /// to the player comes from PiggyBankInfo.
    /// </summary>
    const int Day = 86400, MostInBank = 600, LastTrialLevel = 24;
    const string TrialTree = "Glintmoor";

    /// <summary>
    /// Looked up at each use, so it follows Root.Data if that is replaced. The "!" checks nothing:
    /// without data this throws.
    /// </summary>
    static GameData.Record game => Root.Data!.gameData.record;

    // ---- Where the player is ----

    [Cheat("ChallengePage")]
    public static void MoveToChallengePage()
    {
        if (Root.Data!.challengeThemes.Length == 0) Shortcut.Say("There are no challenge levels.");
        else
        {
            // Runs only if there is a challenge to open; otherwise the popups stay as they are.
            Shortcut.StepAside();
            PopupManager.CloseAllImmediate();
            ChallengeVisit.Open("test");
        }
    }

    /// <summary>
    /// Gives 10000, as the label says, whatever the method's name suggests.
    /// </summary>
    [Cheat("AddCoin 10000")]
    public static void Add100Coins() => OnClickCoinCheat(10000);

    /// <summary>
    /// Does nothing, without a message, where the profile doesn't allow cheats. The coin display
    /// may be absent, so it's updated only if it's there.
    /// </summary>
    static void OnClickCoinCheat(int amount)
    {
        if (!Profile.IsEnableCheat) return;
        Trade.Give([new(amount) { Where = "coinCheat" }]);
        MasterOverlay.Coin?.UpdateCoin();
        Shortcut.Say($"{Wallet.GetItemCount(Goods.Coin):N0} coins");
    }

    [Cheat("Clear 50 Levs")]
    public static void Clear50Levs() => CheatClearLevels(50);

    [Cheat("Clear 100 Levs")]
    public static void Clear100Levs() => CheatClearLevels(100);

    /// <summary>
    /// Counts from what is cleared now: with 130 levels cleared, 50 more means up to 180.
    /// </summary>
    static void CheatClearLevels(int more) => ClearUpTo(Root.Data!.TotalClearedLevelCount + more, more);

    // Clears all levels up to `count` and enters the lobby again, as if the last level played was `back` levels before that.
    static void ClearUpTo(int count, int back = 0)
    {
        // Beyond the last level there is nothing to clear. With all levels cleared, "Clear 50
        // Levs" therefore ends with the message that says "already".
        count = Math.Min(count, DataManager.MaxLevel);
        // Has to be read before the levels are filled in, as afterwards the count would be reached
        // in either case.
        var already = Root.Data!.TotalClearedLevelCount >= count;
        DataManager.FixMissingClearedLevels(count);
        // Without `back` this is `count` itself, even if more is cleared. With it, the steps go
        // back from the real total: 130 cleared and 5 back give 125. It never falls below level 1.
        game.RecentPlayedLevel = Math.Max(1, (back > 0 ? Root.Data!.TotalClearedLevelCount : count) - back);
        Root.Data!.gameData.SaveContext();
        Reenter();
        Shortcut.Say($"{Root.Data.TotalClearedLevelCount} levels are cleared{(already ? " already: none is taken back" : "")}");
    }

    /// <summary>
    /// Leaving and entering makes the level page take up the changed data without a real change of
    /// page. On any other page nothing happens.
    /// </summary>
    static void Reenter()
    {
        if (PageManager.CurrentPage is not LevelPage page) return;
        page.OnWillLeave();
        page.OnWillEnter(null);
    }

    [Cheat("Add Valentine Currency 30")]
    public static void IncreaseSeasonalCurrency()
    {
        if (!NewSeasonEventManager.Instance.ExistSeasonEvent())
        {
            Shortcut.Say("No event of the year is running.");
            return;
        }
        // The step is chosen by the manager, not here, so the message reads the new total instead
        // of adding 30 itself.
        JigsawContentManager.Instance.IncreaseCurrencyRuntime();
        LevelPage.coreFlowPage?.Refresh();
        Shortcut.Say($"{JigsawContentManager.Instance.Currency} for the event's puzzle");
    }

    [Cheat("All Level Fail Count 5")]
    public static void AllLevelFailCount5() => SetFailCounts(5);

    [Cheat("All Level Fail Count 10")]
    public static void AllLevelFailCount10() => SetFailCounts(10);

    /// <summary>
    /// Covers the levels of the base theme only, and saves each by itself, since the count belongs
    /// to the level and not to the shared record.
    /// </summary>
    static void SetFailCounts(int count)
    {
        foreach (var level in DataManager.BaseTheme.levels)
        {
            level.StraightFailCount = count;
            level.SaveContext();
        }
        Shortcut.Say($"Each level was lost {count} times in a row");
    }

    [Cheat("Set Max Levs")]
    public static void SetMaxLev() => ClearUpTo(DataManager.PlayableMaxLevel);

    [Cheat("Set Max - 1 Levs ")]
    public static void SetMaxLevMinusOne() => ClearUpTo(DataManager.PlayableMaxLevel - 1);

    /// <summary>
    /// Clears 24 levels, which makes 25 the next one. A player who is further on keeps what is
    /// cleared.
    /// </summary>
    [Cheat("Set Lev 24")]
    public static void SetLev25() => ClearUpTo(LastTrialLevel);

    [Cheat("Add Piggy 300")]
    public static void AddPiggy300()
    {
        // From an empty bank, the first press gives 300, the second 600, and a third changes
        // nothing.
        Preferences.SetInt(PiggyBankInfo.PiggyBankSumCoinKey, Math.Clamp(PiggyBankInfo.GetSumCoin + 300, 0, MostInBank));
        LevelPage.coreFlowPage?.Refresh();
        Shortcut.Say($"{PiggyBankInfo.GetSumCoin} of {PiggyBankInfo.GetMaxCoin} coins are in the bank");
    }

    [Cheat("Add Master Lev 600")]
    public static void AddMasterLevel600()
    {
        // The index starts at 0 and the message at 1: from index 0 the player reads "Master level
        // 601".
        MasterData.LevelIndex += 600;
        Shortcut.Say($"Master level {MasterData.LevelIndex + 1}{(MasterData.IsMaster ? "" : ", once all levels are cleared")}");
    }

    /// <summary>Moves this player to a tree for trials in the realtime services, or back to that of all players, from the next start on.</summary>
    [Cheat("Toggle TestDB (Need Restart)")]
    public static void ToggleCustomTestDB()
    {
        PlayersTree.Path = PlayersTree.Path.Length == 0 ? TrialTree : "";
        Shortcut.Say(
            PlayersTree.Path.Length == 0 ? "From the next start on with everybody else" : "From the next start on in a tree for trials");
    }

    // ---- Time ----

    [Cheat("Jump a day")]
    public static void JumpDay() => Jump(Day);

    [Cheat("Jump 30 days")]
    public static void Jump30Days() => Jump(30 * Day);

    /// <summary>
    /// Jumps add up, as each is added to the shift so far. The shift comes first, so that the
    /// seasons, the pass and the page are set up after the clock has moved. The season's Init isn't
    /// awaited, so it may still be running when the page is entered again.
    /// </summary>
    static void Jump(int seconds)
    {
        ClientTime.JumpSec += seconds;
        TimeManager.StopAllTimer();
        _ = SeasonManager.Instance.Init();
        PremiumPassManager.Instance.Init();
        Reenter();
        Shortcut.Say($"Today is {DatePrefsUtils.GetStandardTime():dddd, d MMMM yyyy}");
    }

    [Cheat("Check is ServerTime Valid?")]
    public static void IsValidServerTime() => Shortcut.Say($"Is Valid Server Time ? {ServerTime.Instance.IsValidServerTime}");

    [Cheat("Check is Music Playing?")]
    public static void IsNativeIsMusicPlaying() => Shortcut.Say($"IsMusicPlaying ? {NativeInterface.IsMusicPlaying()}");

    // ---- What the player has ----

    [Cheat("Get Infinite Line Breaker for 3 minute")]
    public static void GetInfiniteLineBreaker3Minute() => StartInfinite(0);

    [Cheat("Get Infinite Bomb Breaker for 3 minute")]
    public static void GetInfiniteBombBreaker3Minute() => StartInfinite(1);

    [Cheat("Get Infinite Rainbow for 3 minute")]
    public static void GetInfiniteRainbow3Minute() => StartInfinite(2);

    /// <summary>
    /// `booster` is a position in Goods.Ready: 0 for the line breaker, 1 for the bomb, 2 for the
    /// rainbow. The order of that list must fit these buttons.
    /// </summary>
    static void StartInfinite(int booster)
    {
        TimeManager.Prolong(TimeManager.InfiniteKey(Goods.Ready[booster]), 3);
        SayTime(booster);
    }

    static void SayTime(params ReadOnlySpan<int> boosters)
    {
        var text = "";
        foreach (var i in boosters)
        {
            var booster = Goods.Ready[i];
            // Null if no timer exists; then the title is followed by "min" without a number. The
            // format rounds, so 2.98 minutes are shown as 3.
            var minutes = TimeManager.GetTimer(TimeManager.InfiniteKey(booster))?.Left.TotalMinutes;
            text += $"{(text.Length > 0 ? ", " : "")}{Goods.Of(booster).Title} {minutes:0} min";
        }
        Shortcut.Say(text);
    }

    /// <summary>Adds a hundred trophies to the team's chest, as if the player had won them.</summary>
    [Cheat("Add VantleChestPoint 100")]
    public static void UpdateVantleChestPoint()
    {
        // Both are checked before anything is sent, since the request needs the ids of a team and
        // of a running event.
        var (teams, chest) = (Vantle.TeamDBController.Instance, VantleChestManager.Instance.State);
        if (!teams.HasTeam) Shortcut.Say("Only for players with a team");
        else if (!chest.HasData || VantleChestManager.Instance.IsOver) Shortcut.Say("No team chest is being filled.");
        else Flow.Run(async () =>
        {
            var hundred = new QarnVantleChestDataConverter.UpdatePointRequest(chest.EventId, teams.MyData.TeamId, 100);
            var error = (await QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, hundred)).error;
            Shortcut.Say(error == DBErrorCode.None ? "100 trophies are in the team's chest" : $"The service refuses them: {error}");
            // Also after a refusal, so that the chest is read again whatever the service made of
            // the request.
            await VantleChestManager.Instance.RefreshAsync();
        });
    }

    /// <summary>
    /// Goes through Trade as timed goods of 60 minutes, unlike the buttons for 3 minutes, which
    /// prolong the timer directly. It gives every booster in Goods.Ready, but the message lists the
    /// first three.
    /// </summary>
    [Cheat("Add InfiniteBooster 1hour")]
    public static void AddInfiniteBooster()
    {
        Trade.Give([.. Goods.Ready.Select(static id => new Amount(id + "_timer", 60))], "cheat");
        SayTime(0, 1, 2);
    }

    [Cheat("Rich Guy")]
    public static void SetIsRich()
    {
        DataManager.IsRich = true;
        Shortcut.Say("The player counts as somebody who has paid");
    }
}
