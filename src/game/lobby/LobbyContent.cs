using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// One tab of the lobby; its page carries an <see cref="ICoreFlowPage"/>.
public sealed record LobbyTab(string Icon, string Title, Func<Element> Make)
{
    /// Whether the tab has a plain background that hides the moor.
    public bool IsIndoors { get; init; }
}

/// What features add to the lobby. Each list is in the order in which players meet its entries.
public sealed record LobbyContent(LobbyTab[] Tabs, IPopupFlow[] Greetings)
{
    /// Drawn in front of the moor and behind Glint, whatever the season.
    public Element[] Scenery { get; init; } = [];
}
