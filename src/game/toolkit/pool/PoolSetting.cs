using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Toolkit;

/// Settings of the pools, which can ship with the game as a file.
public sealed class PoolSetting : SingletonAssetBase<PoolSetting>
{
    /// Names of templates that are known from the start.
    public List<string> templates = [];

    /// Where templates lie that aren't found by their name alone.
    public string templatePath = "";
    public List<WarmUpInfo> warmUpInfos = [];

    public sealed record WarmUpInfo(string itemName, int count);

    protected override string GetPathUnderResourcesFolder() => "VoskPoolSetting";
}

public enum InstantiateReason { GetItem, WarmUp }

/// Told of every copy that the pools make, hand out and take back, and when all are cleared.
public interface IPoolEvent : ISubjectEvent
{
    void OnInstantiate(string itemName, InstantiateReason reason);
    void OnGetItem(string itemName);
    void OnAbandon(string itemName);
    void OnClearPool();
}
