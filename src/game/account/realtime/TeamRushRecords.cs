// Players never see this race: their teams are those in teams/service, which have none.
using Glintmoor.Device;
using Proto = Glintmoor.Messages.TeamRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>The race of the teams. All times are milliseconds on the backend's clock.</summary>
public sealed class TeamRushState
{
    /// <summary>Empty while there's no race.</summary>
    public string RushSeasonUId { get; private set; } = "";
    public long RushStartTime { get; private set; }
    public long RushEndTime { get; private set; }

    /// <summary>Until then teams can still join.</summary>
    public long RushJoinEndTime { get; private set; }
    public long NextRushStartTime { get; private set; }

    /// <summary>Whether the player has left a team during the race.</summary>
    public bool IsExiled { get; private set; }

    public bool HasData => !string.IsNullOrWhiteSpace(RushSeasonUId);

    public void Update(Proto.TeamRushState? table)
    {
        RushSeasonUId = table?.RushSeasonUId ?? "";
        (RushStartTime, RushEndTime) = (table?.RushStartTime ?? 0, table?.RushEndTime ?? 0);
        RushJoinEndTime = table?.RushJoinEndTime ?? 0;
        NextRushStartTime = table?.NextRushStartTime ?? 0;
        IsExiled = table?.IsExiled ?? false;
    }

    public TeamRushState Clone() => (TeamRushState)MemberwiseClone();
}

/// <summary>The player's team in the race, and the table of teams that it races against.</summary>
public sealed class TeamRushInfo
{
    public TeamRushTeamInfo TeamInfo { get; } = new();
    public TeamRushTableInfo TableInfo { get; } = new();

    public void Clear()
    {
        TeamInfo.Clear();
        TableInfo.Clear();
    }

    public sealed class TeamRushTeamInfo
    {
        public readonly record struct Member(string UserId, int StarCount, bool IsRewarded, bool IsExiled);

        /// <summary>Empty until the team has won its first stars.</summary>
        public string TableId { get; private set; } = "";
        public int LevelTier { get; private set; }
        public int MemberCountTier { get; private set; }
        public Dictionary<string, Member> Members { get; } = [];

        public bool HasData => Members.Count > 0;
        public void Clear() => Members.Clear();

        bool Is(string userId, Func<Member, bool> what) =>
            !string.IsNullOrWhiteSpace(TableId) && Members.TryGetValue(userId, out var member) && what(member);
        public bool IsMemberRewardable(string userId) => Is(userId, static m => !m.IsRewarded);
        public bool IsMemberExiled(string userId) => Is(userId, static m => m.IsExiled);

        /// <summary>Takes over one value or, if `node` is a group, all values in it.</summary>
        public void Update(DataSnapshot node)
        {
            switch (node.Key)
            {
                case "rush_table_id": TableId = node.ToStr() ?? ""; break;
                case "level_tier": LevelTier = node.ToInt32(); break;
                case "member_count_tier": MemberCountTier = node.ToInt32(); break;
                case "members":
                    Members.Clear();
                    foreach (var m in node.Children)
                        Members[m.Key] = new(
                            m.Key,
                            m.Child("star_count").ToInt32(),
                            m.Child("rewarded").ToBoolean(),
                            m.Child("is_exiled").ToBoolean());
                    break;
                default:
                    foreach (var child in node.Children) Update(child);
                    break;
            }
        }
    }

    public sealed class TeamRushTableInfo
    {
        public sealed record Team(string TeamId, string Name, int IconIndex, int JoinIndex, int StarCount, long UpdateTime);

        /// <summary>The leading team first. Of two with the same stars, the one that had them earlier comes first.</summary>
        public List<Team> Teams { get; private set; } = [];

        public bool HasData => Teams.Count > 0;
        public void Clear() => Teams = [];

        /// <summary>The team's place from 0 on, or -1 if it isn't at this table.</summary>
        public int GetRankIndex(string teamId) => Teams.FindIndex(t => t.TeamId == teamId);

        public void Update(DataSnapshot node)
        {
            if (node.Key != "teams")
            {
                foreach (var child in node.Children) Update(child);
                return;
            }
            Teams = [.. node.Children.Select(TeamOf).OrderByDescending(static t => t.StarCount).ThenBy(static t => t.UpdateTime)];
        }

        static Team TeamOf(DataSnapshot node) => new(
            node.Key,
            node.Child("name").ToStr() ?? "",
            node.Child("badge").ToInt32(),
            node.Child("join_index").ToInt32(),
            node.Child("star_count").ToInt32(),
            node.Child("utime").ToInt64());
    }
}
