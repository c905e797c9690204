// Players never see this race: their teams are those in teams/service, which have none.
using Glintmoor.Device;
using Proto = Glintmoor.Messages.TeamRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// The race of the teams. All times are milliseconds on the backend's clock.
public sealed class TeamRushState
{
    /// Empty while there's no race.
    public string RushSeasonUId { get; private set; } = "";
    public long RushStartTime { get; private set; }
    public long RushEndTime { get; private set; }

    /// Until then teams can still join.
    public long RushJoinEndTime { get; private set; }
    public long NextRushStartTime { get; private set; }

    /// Whether the player has left a team during the race.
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

/// The player's team in the race, and the table of teams that it races against.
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

        /// Empty until the team has won its first stars.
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

        /// Takes over one value or, if `node` is a group, all values in it.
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

        /// The leading team first. Of two with the same stars, the one that had them earlier comes first.
        public List<Team> Teams { get; private set; } = [];

        public bool HasData => Teams.Count > 0;
        public void Clear() => Teams = [];

        /// The team's place from 0 on, or -1 if it isn't at this table.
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
