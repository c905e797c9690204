using Glintmoor.Game.Data;

namespace Glintmoor.Game.Lobby;

/// The level that a player is about to begin. What opens for it stands further up the house.
public record LevelChoice(Theme Theme, Level Level, GameMode Mode)
{
    public static void Open(LevelChoice choice) => PopupManager.Show("ReadyPopup", choice);
}
