namespace Glintmoor.Device;

/// Those who answer players' questions. They're told facts about the player with each of them.
public interface ISupport
{
    void Install(string appId, string domain);
    void RegisterToken(string token);
    void ShowHelp(IReadOnlyDictionary<string, string> facts);
    void ShowContact(IReadOnlyDictionary<string, string> facts);

    /// A message that was meant for them.
    void Take(IReadOnlyDictionary<string, string> message);
}

sealed class NoSupport : ISupport
{
    public void Install(string appId, string domain) { }
    public void RegisterToken(string token) { }
    public void ShowHelp(IReadOnlyDictionary<string, string> facts) { }
    public void ShowContact(IReadOnlyDictionary<string, string> facts) { }
    public void Take(IReadOnlyDictionary<string, string> message) { }
}
