using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Toolkit;

/// <summary>Settings of the pools, which can ship with the game as a file.</summary>
public sealed class PoolSetting : SingletonAssetBase<PoolSetting>
{
    /// <summary>Names of templates that are known from the start.</summary>
    public List<string> templates = [];

    /// <summary>Where templates lie that aren't found by their name alone.</summary>
    public string templatePath = "";
    public List<WarmUpInfo> warmUpInfos = [];

    public sealed record WarmUpInfo(string itemName, int count);

    protected override string GetPathUnderResourcesFolder() => "VoskPoolSetting";
}

public enum InstantiateReason { GetItem, WarmUp }

/// <summary>Told of every copy that the pools make, hand out and take back, and when all are cleared.</summary>
public interface IPoolEvent : ISubjectEvent
{
    void OnInstantiate(string itemName, InstantiateReason reason);
    void OnGetItem(string itemName);
    void OnAbandon(string itemName);
    void OnClearPool();
}
