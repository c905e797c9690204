using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// One tab of the lobby; its page carries an <see cref="ICoreFlowPage"/>.
public sealed record LobbyTab(string Icon, string Title, Func<Element> Make)
{
    /// The moor isn't seen behind it.
    public bool IsIndoors { get; init; }
}

/// What features hang into the lobby: each list in the order in which players meet it.
public sealed record LobbyContent(LobbyTab[] Tabs, IPopupFlow[] Greetings)
{
    /// Stands before the moor, whatever it wears, and behind Glint.
    public Element[] Scenery { get; init; } = [];
}
