using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// Whether the player has chosen the name that other players see.
public static class PlayerName
{
    const string UserNameSetKey = "UserNameSet";

    public static bool IsCustom
    {
        get => Preferences.GetInt(UserNameSetKey) == 1;
        set => Preferences.SetInt(UserNameSetKey, value ? 1 : 0);
    }
}
