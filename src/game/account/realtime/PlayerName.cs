using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>Whether the player has chosen the name that other players see.</summary>
public static class PlayerName
{
    const string UserNameSetKey = "UserNameSet";

    public static bool IsCustom
    {
        get => Preferences.GetInt(UserNameSetKey) == 1;
        set => Preferences.SetInt(UserNameSetKey, value ? 1 : 0);
    }
}
