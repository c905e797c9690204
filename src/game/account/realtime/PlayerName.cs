using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// Whether others know the player by a name that he has chosen.
public static class PlayerName
{
    const string UserNameSetKey = "UserNameSet";

    public static bool IsCustom
    {
        get => Preferences.GetInt(UserNameSetKey) == 1;
        set => Preferences.SetInt(UserNameSetKey, value ? 1 : 0);
    }
}
