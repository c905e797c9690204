namespace Glintmoor.Device;

/// <summary>The support, which answers players' questions. It gets facts about the player with each of them.</summary>
public interface ISupport
{
    void Install(string appId, string domain);
    void RegisterToken(string token);
    void ShowHelp(IReadOnlyDictionary<string, string> facts);
    void ShowContact(IReadOnlyDictionary<string, string> facts);

    /// <summary>Takes a push message that was meant for the support.</summary>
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
