using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// <summary>One tab of the lobby; its page carries an <see cref="ICoreFlowPage"/>.</summary>
public sealed record LobbyTab(string Icon, string Title, Func<Element> Make)
{
    /// <summary>Whether the tab has a plain background that hides the moor.</summary>
    public bool IsIndoors { get; init; }
}

/// <summary>What features add to the lobby. Each list is in the order in which players meet its entries.</summary>
public sealed record LobbyContent(LobbyTab[] Tabs, IPopupFlow[] Greetings)
{
    /// <summary>Drawn in front of the moor and behind Glint, whatever the season.</summary>
    public Element[] Scenery { get; init; } = [];
}
