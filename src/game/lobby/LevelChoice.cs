using Glintmoor.Game.Data;

namespace Glintmoor.Game.Lobby;

/// The level that the player is about to begin. `Open` only knows the popup's name, since its folder stands above this one
/// (see `docs/architecture.md`).
public record LevelChoice(Theme Theme, Level Level, GameMode Mode)
{
    public static void Open(LevelChoice choice) => PopupManager.Show("ReadyPopup", choice);
}
