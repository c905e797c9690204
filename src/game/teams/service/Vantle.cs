/*
 * Links the team features with the game. It holds the player's level, crowns, rank and team, reads
 * the session and the server addresses from other classes, and keeps the player's name in the
 * preferences. GetUserData gathers the present values in one record. The virtual members are what
 * a game overrides: hooks around creating a team and around asking for, sending and receiving
 * lives, as well as texts, picture names and caching times.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Teams.Service;

/// <summary>What the teams need to know about the player and the game. The game overrides what differs from this.</summary>
public class Vantle
{
    /// <summary>
    /// The preferences key behind MyUserName. With another key, a name stored earlier is no longer
    /// found.
    /// </summary>
    public string UserNameKey = "QarnVantle_UserName_Key";

    public int Level { get; set; }
    public int Crown { get; set; }
    public int HelpCount { get; set; }
    public string MyTeamId { get; set; } = "";
    public string MyTeamName { get; set; } = "";
    public MemberRank Rank { get; set; }

    public string? TeamServerURL => VantleConfig.VantleUrl;
    public string? ChatServerURL => VantleConfig.ChatUrl;
    public bool IsReady => TorvaneHelper.IsReady;
    public string? SessionKey => TorvaneHelper.SessionKey;
    public string? MyUserId => TorvaneHelper.UserId;
    /// <summary>
    /// Reads and writes go straight to the preferences, so the name outlasts this object.
    /// </summary>
    public string MyUserName { get => Preferences.GetString(UserNameKey); set => Preferences.SetString(UserNameKey, value); }

    /// <summary>
    /// Gives a snapshot: later changes to Level or Rank don't reach a User that was already handed
    /// out, so get a new one after a change.
    /// </summary>
    public User GetUserData() => new()
    {
        Name = MyUserName,
        UId = MyUserId,
        TeamId = MyTeamId,
        Rank = Rank,
        Level = Level,
        Crown = Crown,
        HelpCount = HelpCount,
        Locale = CurrentLocale,
    };

    // ---- What the game decides ----

    public virtual string CurrentLocale => NativeInterface.GetCurrentLocaleID();
    /// <summary>
    /// False here, so a game has to override it to get any other answer.
    /// </summary>
    public virtual bool IsOpen => false;

    /// <summary>Whether members ask each other for lives.</summary>
    public virtual bool EnableHeartSystem => true;

    public virtual bool BeforeRequestHeart(out string failMessage) => Allow(out failMessage);
    public virtual void AfterRequestHeart() { }
    public virtual bool BeforeCreateMyTeam(out string failMessage) => Allow(out failMessage);
    public virtual void AfterCreateMyTeam(Team team) { }
    /// <summary>
    /// The two overloads don't call each other, so overriding one has no effect on calls of the
    /// other.
    /// </summary>
    public virtual void AfterReceiveHeart(string senderName) { }
    public virtual void AfterReceiveHeart(Heart heart) { }
    public virtual void AfterSendHeart() { }

    /// <summary>
    /// The default answer of the Before hooks: true, with an empty message. An override that
    /// returns false must still assign failMessage, as it's an out parameter.
    /// </summary>
    static bool Allow(out string failMessage)
    {
        failMessage = "";
        return true;
    }

    // ---- Texts and pictures ----

    public virtual string GetTeamCreatePriceText() => "Create <sprite=0>50";
    public virtual string GetUnlockText() => "Pass <color=yellow>Level 23</color> to unlock";
    /// <summary>
    /// Indexes start at 0 but picture names at 1, with at least two digits: index 0 gives
    /// "img_teamBadge_01" and index 11 "img_teamBadge_12".
    /// </summary>
    public virtual string GetTeamBadgeSpriteKey(int badgeIndex) => $"img_teamBadge_{badgeIndex + 1:00}";

    public virtual string GetMemberJoinedSystemMessage(string? userName) => $"{userName} joined the team!";
    public virtual string GetMemberLeftSystemMessage(string? userName) => $"{userName} has left the team!";
    public virtual string GetJoinRequestSystemMessage(string? userName) => $"{userName} wants to join the team!";
    public virtual string GetHeartRequestSystemMessage(string? userName) => $"{userName} asking for lives!";
    public virtual string GetMemberAcceptedSystemMessage(string? userName, string? allowUserName) =>
        $"{userName} was accepted to the team by {allowUserName}!";
    public virtual string GetMemberKickedOutSystemMessage(string? userName, string? kickerUserName) =>
        $"{userName} has been kicked out by {kickerUserName}!";

    /// <summary>
    /// Makes a new dictionary at each call, so an override can take the base's result and add
    /// entries to it.
    /// </summary>
    public virtual Dictionary<string, string> GetTeamMemberMetaData(string helpCount) => new() { ["helpCount"] = helpCount };
    public virtual Dictionary<string, string> GetTeamMetaData(string badgeIndex) => new() { ["badgeIndex"] = badgeIndex };

    public virtual TimeSpan TeamListCachingTimeSpan => TimeSpan.FromSeconds(5);
    public virtual TimeSpan TeamInfoCachingTimeSpan => TimeSpan.FromSeconds(1);
}
