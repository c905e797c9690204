using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// <summary>A feature that uses a ranking, like the boat race. It tells which one, and makes its own rows from the service's.</summary>
public interface IKeldorUser
{
    string Key { get; }

    /// <summary>Points that each submission adds.</summary>
    int SubmitScoreDelta { get; }

    /// <summary>How many points may be counted here before the service knows of them.</summary>
    int AllowedLocalServerScoreDiffWithBackup { get; }
    string Name { get; }
    int GetTier(RankingDocument? targetRanking);
    RankingDocument? SelectRanking(RankingDocument[] rankings);
    bool IsTarget(RankingDocument ranking);
    KeldorItemData CreateKeldorItemData(string name, LeaderboardValue leaderboardValue, int rank);
}

/// <summary>Gives access to the rankings, and keeps the features that use them.</summary>
public static class KeldorHelper
{
    static State state => World.Current.Get<State>();

    /// <summary>The features by their keys, in the order in which they were added.</summary>
    public static IReadOnlyDictionary<string, IKeldorUser> KeldorUsers => state.Users;

    /// <summary>Made when it's first needed, for the deployment chosen at that time. A later choice doesn't change it.</summary>
    public static KeldorHelperImpl Instance
    {
        get
        {
            if (state.Instance != null) return state.Instance;
            FennickHelper.PrepareDeviceId();
            return state.Instance = PrepareInstances(ConfigManager.TargetEnvironment);
        }
    }

    static KeldorHelperImpl PrepareInstances(Environment environment)
    {
        if (!state.Instances.TryGetValue(environment, out var made))
            state.Instances[environment] = made = new KeldorHelperImpl(environment);
        return made;
    }

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetKeldorUser(IKeldorUser user)
    {
        Debugger.Assert(user != null, "Keldor :: KeldorHelper :: SetKeldorUser : user is null !");
        state.Users.Add(user!.Key, user);
    }

    public static IKeldorUser? GetKeldorUser(string key)
    {
        if (state.Users.TryGetValue(key, out var user)) return user;
        Debugger.Error("KeldorHelper.GetKeldorUser fail !! not contains key : " + key);
        return null;
    }

    public static void SetTorvaneCallback()
    {
        TorvaneHelper.OnCompleteInit += OnCompleteInitTorvane;
        TorvaneHelper.OnCompleteSocialLogin += OnCompleteTorvaneSocialLogin;
    }

    static void OnCompleteInitTorvane(LoginResult result, LoginBridge.TYPE type)
    {
        if (KeldorConfig.UsePreInit) _ = Instance;
    }

    // The player may have come to another account, whose races aren't the ones known here.
    static void OnCompleteTorvaneSocialLogin(LoginResult result, LoginBridge.TYPE type)
    {
        if (result is not (LoginResult.Success or LoginResult.SuccessWithResolveDuplicateLogin)) return;
        foreach (var instance in state.Instances.Values)
        {
            instance.RemoveAllCaches();
            instance.InitForSocial();
        }
    }

    sealed class State
    {
        public readonly OrderedDictionary<string, IKeldorUser> Users = [];
        public readonly OrderedDictionary<Environment, KeldorHelperImpl> Instances = [];
        public KeldorHelperImpl? Instance;
    }
}
