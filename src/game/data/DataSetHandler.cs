using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

/// <summary>A set of levels and its weight among the others.</summary>
public readonly record struct LevelSetInfo(string name, int portion);

/// <summary>Decides which set of levels this device plays.</summary>
public sealed class DataSetHandler : SingletonComponent<DataSetHandler>
{
    public const string DatasetKey = "DataSet", MasterName = "MASTER", ErrorName = "ERROR";

    /// <summary>Data: the set has a catalogue and boards of its own. Logic: it has the original set's levels, and only its name differs.</summary>
    public enum ApplyType { Data, Logic }

    public bool isABTesting;
    public ApplyType applyType;
    public LevelSetInfo[] levelSets = [];

    public event Action<string>? OnDatasetToggled;
    public static event Action OnDataSetApply { add => state.Applied += value; remove => state.Applied -= value; }

    public static bool IsABTesting => Instance.isABTesting;
    public LevelSetInfo[] LevelSets => levelSets;
    public int DataSetTotal => levelSets.Sum(s => s.portion);

    static State state => World.Current.Get<State>();

    public string? GetLevelPostfix() => applyType == ApplyType.Logic ? MasterName : Root.GetPostfix();

    public async Task<string> ApplyDataSet()
    {
        if (!isABTesting || DataManager.Services.HasLaunchHandler) return await DataManager.ApplyPostfix(MasterName, ApplyType.Data);
        var (index, sum) = (VoskTool.GetUniqueIndex(DataSetTotal), 0);
        var chosen = Array.FindIndex(levelSets, s => index < (sum += s.portion));
        return chosen < 0 ? ErrorName : await DataManager.ApplyPostfix(levelSets[chosen].name, applyType);
    }

    /// <summary>Switches to the next set of levels, for developers.</summary>
    public void Toggle(Action? onComplete = null)
    {
        Flow.Run(() => ToggleAsync());
        onComplete?.Invoke();
    }

    public async Task ToggleAsync(Action? onComplete = null)
    {
        var at = Array.FindIndex(levelSets, s => s.name == Root.GetPostfix());
        if (at >= 0)
        {
            var next = levelSets[(at + 1) % levelSets.Length].name;
            await DataManager.ApplyPostfix(next, applyType);
            Root.Data?.Initialize();
            OnDatasetToggled?.Invoke(next);
        }
        onComplete?.Invoke();
    }

    internal static void FireOnDataSetApply() => state.Applied?.Invoke();

    protected override void Init()
    {
        if (ApplicationUtil.IsWindowsStore) isABTesting = false;
    }

    sealed class State { public Action? Applied; }
}
