using Glintmoor.Game.Data;

namespace Glintmoor.Game.Lobby;

/// <summary>
/// The level that the player is about to begin. The popup for it is opened by its name, as the lobby may not use the folder that the
/// popup is in (see `docs/architecture.md`).
/// </summary>
public record LevelChoice(Theme Theme, Level Level, GameMode Mode)
{
    public static void Open(LevelChoice choice) => PopupManager.Show("ReadyPopup", choice);
}
