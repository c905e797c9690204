using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Toolkit;

/// What the pools should know before anybody asks them.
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

/// Hears of every copy that the pools make, hand out, take back and clear.
public interface IPoolEvent : ISubjectEvent
{
    void OnInstantiate(string itemName, InstantiateReason reason);
    void OnGetItem(string itemName);
    void OnAbandon(string itemName);
    void OnClearPool();
}
