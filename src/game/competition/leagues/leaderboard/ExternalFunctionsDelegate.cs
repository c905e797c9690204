/*
 * Supplies the boards with the player's team, country and name, and uploads a changed name. The
 * name falls back in steps: the team record, then a chosen name, then a stored temporary one.
 * Reading `MyName` also notes the team record's name in the world's `State`; the listener that
 * `Init` adds compares later names with that note to tell a real change from other news about the
 * player.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

/// <summary>Tells the boards who the player is.</summary>
[SendInterface(typeof(IExternalFunctionsDelegate))]
public sealed class ExternalFunctionsDelegate : IExternalFunctionsDelegate
{
    const string NoTeam = "team_id_cannot_exist", NoName = "BEFORE_NAME_CANNOT_EXIST", TempNameKey = "TALMOR_TEMPLATE_TEMP_NAME";

    static User Me => Teams.Service.TeamDBController.Instance.GetVantle().GetUserData();

    public bool IsReadyTeamAPI => false;
    public string MyTeamId => Me.TeamId is { Length: > 0 } id ? id : NoTeam;
    public string? MyCountry => Me.Locale is { Length: > 0 } known ? known : NativeInterface.GetCurrentLocaleID();

    public string MyName
    {
        get
        {
            // Notes the raw team name, not the fallback that is returned, as `OnChangeMyTeamData`
            // compares it with the raw `user.Name`.
            World.Current.Get<State>().beforeMyName = Me.Name;
            return Name;
        }
    }

    /// <summary>The player's name in their team, else the one that they have chosen, else a temporary one. Boards and races show it, too.</summary>
    public static string Name
    {
        get
        {
            if (Me.Name is { Length: > 0 } known) return known;
            if (PlayerName.IsCustom && Account.Realtime.Drumond.TeamDBController.Instance.MyData.Name is { Length: > 0 } chosen)
                return chosen;
            return TempMyName;
        }
    }

    static string TempMyName
    {
        get
        {
            // A temporary name is made once and then read from the preferences, so the player
            // keeps it between runs.
            if (Preferences.GetString(TempNameKey) is { Length: > 0 } last) return last;
            var made = CreateTempMyName();
            Preferences.SetString(TempNameKey, made);
            return made;
        }
    }

    /// <summary>
    /// Pads the number with zeros to six digits: 42 gives User000042.
    /// </summary>
    static string CreateTempMyName() => $"User{World.Current.Effects.Range(0, 1_000_000):D6}";

    /// <summary>
    /// Badge indices start at 0 while the sprite names start at 01, so index 0 gives
    /// img_teamBadge_01 and 98 gives img_teamBadge_99. An index outside gives null.
    /// </summary>
    static readonly string[] badges = [.. Enumerable.Range(1, 99).Select(static i => $"img_teamBadge_{i:00}")];
    public static Sprite? GetTeamBadgeSprite(int badgeIndex) =>
        badges.ElementAtOrDefault(badgeIndex) is { } name ? SpriteCacheHelper.Get(name) : null;
    public static void PlayButtonClickSound() => VoskSoundHelper.Play("Talmor_button_click");
    public static void ShowTeamInfoPopup(string teamId) => TeamInfoPopup.OpenPopup(teamId, "ByLeaderboard");

    public static void Init() => Teams.Service.TeamDBController.OnMyDataValueChanged.AddListener(OnChangeMyTeamData);

    // Sends a new name to the boards at once.
    static void OnChangeMyTeamData(User user, Team team)
    {
        var state = World.Current.Get<State>();
        if (user.Name == state.beforeMyName) return;
        // Without an earlier name to compare with, the first one is only noted and the caches
        // marked, with no upload.
        var isKnown = state.beforeMyName != NoName;
        state.beforeMyName = user.Name;
        TalmorHelper.ReserveUpdateAllCaches();
        if (isKnown) _ = LeaderboardDataHelper.UploadPlayerData();
    }

    sealed class State { public string beforeMyName = NoName; }
}
