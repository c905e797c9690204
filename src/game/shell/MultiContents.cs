using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Gifts;
using Glintmoor.Game.Navigation.Badges;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Shell;

/// <summary>Connects the game to the realtime backend: gets the player's id there, and starts the features that need it.</summary>
public static class MultiContents
{
    public const string AppName = "Glintmoor";
    const double Patience = 20;

    /// <summary>The address of the backend's functions. Empty if the game has no backend.</summary>
    public static string CloudFunctionsURL => ServiceSettings.Get("cloud_functions_url") ?? "";

    public static string CurrentDBPath { get => PlayersTree.Path; set => PlayersTree.Path = value; }

    public static bool HasCustomUserName { get => PlayerName.IsCustom; set => PlayerName.IsCustom = value; }

    static TeamDBController players => TeamDBController.Instance;

    // These run one after another. If a step fails or takes longer than `Patience`, the next one begins all the same.
    static (string Name, Func<Task> Do)[] Steps =>
    [
        ("entry", BindEntry),
        ("league", StartLeague),
        ("player's id", LoadUserId),
        ("players", BindPlayers),
        ("player", CreateUser),
        ("star race", static () => Task.FromResult(StarRace.Init())),
        ("tier", static () => UserTierInfo.Instance.RequestUserTier(CloudFunctionsURL + "/userTierInfo", Profile.VID, players.RootRefPath)),
    ];

    public static async Task Init()
    {
        Debugger.Info("MultiContents::Init");
        if (CloudFunctionsURL.Length == 0) return;
        foreach (var (name, step) in Steps)
        {
            try { await step().WaitAsync(TimeSpan.FromSeconds(Patience)); }
            catch (Exception e) when (e is TimeoutException or IOException) { Debugger.Verbose($"MultiContents: {name} : {e.Message}"); }
            catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        }
    }

    static Task BindEntry()
    {
        CloudFunctions.SetStateHandler(new EntryRespStateHandler());
        CloudFunctions.SetTimeDiffHandler(new TimeDiffHandler());
        CloudFunctions.SetUrl(CloudFunctionsURL + "/app_v5/entry");
        ExchangeRewardManager.SetCloudFunctionUrl(CloudFunctionsURL + "/exchangeReward_v2");
        ExchangeRewardManager.SetDefaultInfo(AppName, CurrentDBPath);
        Device.RealtimeTree.Current.Url = DataManager.FirebaseDatabaseURL;
        // Once the lobby was entered, the teams have set a check of their own, which stays.
        if (LevelPage.Visits == 0) GlobalNetworkChecker.SetCheckerWithHttpHead(CloudFunctions.GetUrl(), 5, 2, 600);
        return Task.CompletedTask;
    }

    // Not awaited: the league requests its data once the player has an id, which the next step loads.
    static Task StartLeague()
    {
        if (MasterLeague.IsWanted) _ = MasterLeague.InitAsync();
        return Task.CompletedTask;
    }

    // Other players know the player only by this id, so it's requested until it has arrived.
    static Task LoadUserId() => Flow.Until(static async () =>
    {
        try { await UserIdManager.Instance.LoadUserId(); }
        catch (IOException e)
        {
            Debugger.Verbose($"MultiContents: {e.Message}");
            return false;
        }
        UserIdManager.Instance.ConfirmUserId();
        return true;
    });

    static async Task BindPlayers()
    {
        (players.Delegate, players.DataSource) = (new TeamDelegate(), new TeamDataSource());
        players.Initialize(DataManager.FirebaseDatabaseURL, CurrentDBPath);
        await Wait.Until(static () => players.InitState == TeamDBController.InitializeState.Initialized);
    }

    static async Task CreateUser()
    {
        if (players.IsMyUserExist() || UserIdManager.Instance.GetCurrentUserId() is not { } id) return;
        await players.CreateUser(id, "User");
        HasCustomUserName = false;
    }

}

/// <summary>Keeps the timer of the team's hearts with the teams, and all others in `TimerDatasource`.</summary>
public sealed class TimerSources : ITimerDataSource
{
    readonly ITimerDataSource named = new TimerDatasource(), teams = new Vantle.Screens.TimerDatasource();

    ITimerDataSource Of(int key) => key == Vantle.Screens.TimerTypeImpl.TeamRequestHeartCooltime.val ? teams : named;

    public bool GetTimer(int key, out DateTime startTime, out DateTime endTime) => Of(key).GetTimer(key, out startTime, out endTime);
    public void SaveTimer(int key, DateTime startTime, DateTime endTime) => Of(key).SaveTimer(key, startTime, endTime);
    public void ClearTimer(int key) => Of(key).ClearTimer(key);
}

/// <summary>
/// Keeps the timers of `TimerManager` in `TimeManager`, under names made from their keys. `GetTimer` also returns a timer that has
/// ended, or its end would never be reported.
/// </summary>
public sealed class TimerDatasource : ITimerDataSource
{
    static string NameOf(int key) => $"TIMER_KEY_{key}";

    public bool GetTimer(int key, out DateTime startTime, out DateTime endTime)
    {
        startTime = endTime = ServerTime.Instance.GetServerTime();
        if (TimeManager.FindTimer(NameOf(key)) is not { } timer) return false;
        (startTime, endTime) = (timer.startTime, timer.endTime);
        return true;
    }

    public void SaveTimer(int key, DateTime startTime, DateTime endTime)
    {
        TimeManager.StopTimer(NameOf(key));
        TimeManager.StartTimer(NameOf(key), DateTime.SpecifyKind(endTime, DateTimeKind.Utc));
    }

    public void ClearTimer(int key) => TimeManager.StopTimer(NameOf(key));
}

/// <summary>Ignores the states in the backend's answers: the game requests those that it needs elsewhere.</summary>
sealed class EntryRespStateHandler : CloudFunctions.IEntryRespStateHandler
{
    public void HandleState(EntryResp resp) { }
}

/// <summary>For developers, the game's clock follows the backend's.</summary>
sealed class TimeDiffHandler : CloudFunctions.ITimeDiffHandler
{
    public void DealWithTimeDiff(long timeDiff)
    {
        if (!Director.IsDeveloperCondition) return;
        ServerTime.Instance.JumpSec = timeDiff / 1000f;
        _ = Monetization.Store.SeasonManager.Instance.Init();
        Events.Season.PremiumPassManager.Instance.Init();
    }
}

sealed class TeamDelegate : ITeamDelegate
{
    const string TutorialKey = "IsTeamTutorialComplete";

    public bool NeedTutorial() => !DataManager.Config.Get(TutorialKey, false);
    public void FinishTutorial() => DataManager.Config.Set(TutorialKey, true);
    public bool IsAbleToRequestHeart() => false;
}

/// <summary>Hearts and requests have no badges in this game.</summary>
sealed class TeamDataSource : ITeamDataSource
{
    public string DefaultUserName => $"User{World.Current.Effects.Range(0, 10000)}";
    public TimerType GetTeamRequestHeartCooltimeTimerType() => TimerTypeImpl.TeamRequestHeartCooltime;
    public BadgeType? GetRequestHeartBadgeType() => null;
    public BadgeType? GetJoinRequestBadgeType() => null;
    public BadgeType? GetSendHeartBadgeType() => null;
}
