// No player gets here: the game's own teams live in services/teams.
using System.Text.Json.Nodes;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.TeamRushProtocol;

namespace Glintmoor.Services.Realtime;

/// <summary>Each weekend teams race for stars, ten at a table. Most of them are invented, and have won what their members have won by then.</summary>
partial class EntryService
{
    /// <summary>
    /// A new table gets seven invented teams at most, which leaves at least three places for teams
    /// of players.
    /// </summary>
    const int TeamsAtTable = 10, InventedAtTable = 7;
    /// <summary>
    /// A tier is the number of limits passed. An average level of 99 gives tier 0, 100 gives 1 and
    /// 300 gives 2. Sizes must exceed the limit: 5 members give tier 0, 6 give 1 and 16 give 2.
    /// </summary>
    static readonly int[] rushLevels = [100, 300], rushSizes = [5, 15];

    /// <summary>The teams that others race against.</summary>
    public Func<IEnumerable<Team>> Opponents { get; set; } = static () => [];

    string RushAt(Question question, TeamWeek week, string team) => question.At($"team_rush_team_infos/{week.Id}/{team}");
    string TableAt(Question question, TeamWeek week, string table) => question.At($"team_rush_tables/{week.Id}/{table}/teams");

    // A team's entry in a rush. Before it sits at a table `rush_table_id` is
    // empty, not missing: games don't notice a value that's missing.
    JsonObject InfoOf(Question question, TeamWeek week, string team)
    {
        var members = MembersOf(Team(question, team));
        // This is the tree's own node, kept unchanged so that it can be compared with the edited
        // copy below.
        var known = tree.Get(RushAt(question, week, team)) as JsonObject;
        // Both tiers are set when the entry is made and stay for the whole rush, even if members
        // come and go. Average fails on an empty team, but Leave deletes a team with its last
        // member.
        var info = known?.DeepClone() as JsonObject ?? new JsonObject
        {
            ["rush_table_id"] = "",
            ["level_tier"] = rushLevels.Count(l => members.Average(static m => Number(m.Value, "level")) >= l),
            ["member_count_tier"] = rushSizes.Count(s => members.Count > s),
        };
        // Adds those who have joined since the last call. Those who left aren't removed here, as
        // that is up to Exile. A newcomer who is exiled in another team's entry gets the mark here
        // as well.
        foreach (var (id, _) in members)
            if (MembersOf(info)[id] == null)
                MembersOf(info)[id] =
                    new JsonObject { ["star_count"] = 0, ["rewarded"] = false, ["is_exiled"] = IsExiled(question, week, id) };
        // Saves a write when nobody new has joined. A new entry never equals null, so it does get
        // stored.
        if (JsonNode.DeepEquals(known, info)) return info;
        if (known == null) Begin(question, "team_rush_team_infos", week);
        tree.Set(RushAt(question, week, team), info);
        return info;
    }

    // The player's entries in all teams for which they have raced that week.
    IEnumerable<(string Team, JsonObject Own)> RushPlaces(Question question, TeamWeek week, string user) =>
        from team in tree.Get(question.At($"team_rush_team_infos/{week.Id}")) as JsonObject ?? []
        let own = (team.Value as JsonObject)?["members"]?[user] as JsonObject
        where own != null
        select (team.Key, own);

    /// <summary>
    /// One mark in any team's entry of that week is enough.
    /// </summary>
    bool IsExiled(Question question, TeamWeek week, string user) =>
        RushPlaces(question, week, user).Any(static p => (bool?)p.Own["is_exiled"] ?? false);

    // A player who leaves a team during a rush can't race for another one, unless they had won no stars yet.
    void Exile(Question question, string team, string user)
    {
        var week = TeamWeek.Rush(now());
        // Besides the time, this checks that the team has an entry and the player is in it. If
        // not, there is nothing to mark or remove.
        if (!week.Runs(now())
                || tree.Get($"{RushAt(question, week, team)}/members")?.DeepClone() is not JsonObject members
                || members[user] is not JsonObject own)
            return;
        // A player with 12 stars keeps the entry, now marked, and the team's row keeps the stars.
        // A player with 0 loses the entry, so nothing stops them from racing for the next team.
        if (Number(own, "star_count") > 0) own["is_exiled"] = true;
        else members.Remove(user);
        tree.Set($"{RushAt(question, week, team)}/members", members);
    }

    void RaceForTeam(Question question, string team, int stars)
    {
        var (at, self) = (now(), Self(question));
        if (TeamWeek.Rush(at) is var week && !week.Runs(at)) return;
        var info = InfoOf(question, week, team);
        // InfoOf adds an entry for each member, so the cast holds as long as `team` is a team the
        // player is in.
        var own = (JsonObject)MembersOf(info)[self]!;
        if ((bool?)own["is_exiled"] ?? false) return;
        // A team gets its table with the first stars one of its members wins, not when somebody
        // looks at the rush. After LastJoin a team without a table stays out, and the stars aren't
        // counted.
        if (Text(info, "rush_table_id").Length == 0)
        {
            if (at > week.LastJoin) return;
            // Seat stores the row at the table, but the table's id is only kept when `info` is
            // stored further down.
            info["rush_table_id"] = Seat(question, week, team, Number(info, "level_tier"), Number(info, "member_count_tier"));
        }
        own["star_count"] = Number(own, "star_count") + stars;
        var table = TableAt(question, week, Text(info, "rush_table_id"));
        // The row exists by now, because Seat adds it before it returns the id. It holds the
        // team's sum, while `own` holds the player's part of it.
        var row = (JsonObject)tree.Get($"{table}/{team}")!.DeepClone();
        (row["star_count"], row["utime"]) = (Number(row, "star_count") + stars, Ms(at));
        tree.Set($"{table}/{team}", row);
        tree.Set(RushAt(question, week, team), info);
        // Brings the invented teams up to the same moment, so that the table compares like with
        // like.
        PlayOn(question, week, Text(info, "rush_table_id"));
    }

    // Gives the team a place at a table of its kind, or at a new one if all are full. Returns the table's id.
    string Seat(Question question, TeamWeek week, string team, int level, int size)
    {
        // Level tier 1 and size tier 2 give the prefix "12-". Each tier is a single digit from 0
        // to 2, so two kinds never share a prefix.
        var (tables, kind) = (question.At($"team_rush_tables/{week.Id}"), $"{level}{size}-");
        // The count includes the invented teams. A table without `teams` gives null here, which
        // isn't less than ten, so it isn't chosen.
        bool HasRoom(KeyValuePair<string, JsonNode?> table) =>
            table.Key.StartsWith(kind, StringComparison.Ordinal) && (table.Value?["teams"] as JsonObject)?.Count < TeamsAtTable;
        // If no table fits, FirstOrDefault returns an empty pair, whose key is null.
        var id = (tree.Get(tables) as JsonObject ?? []).FirstOrDefault(HasRoom).Key;
        if (id == null)
        {
            Begin(question, "team_rush_tables", week);
            id = kind + NewId();
            // Invented teams are matched by size tier only, not by level. The table's id is part
            // of the hash, so another table can get other teams.
            var others = Opponents()
                .Where(t => rushSizes.Count(s => t.Members.Count > s) == size)
                .OrderBy(t => Dice.Hash(t.Id + id))
                .Take(InventedAtTable);
            var rows = new JsonObject();
            foreach (var other in others)
            {
                // A badge that is missing or isn't a number becomes 0.
                var badge = int.TryParse(other.Data.GetValueOrDefault("badgeIndex"), out var known) ? known : 0;
                // The count is read before the row is added, so seven invented teams get the
                // indexes 0 to 6 and the first team of players gets 7.
                rows[other.Id] = Row(other.Name, badge, rows.Count);
            }
            tree.Set(TableAt(question, week, id), rows);
        }
        var (own, place) = (Team(question, team), TableAt(question, week, id));
        var index = (tree.Get(place) as JsonObject)?.Count ?? 0;
        tree.Set($"{place}/{team}", Row(Text(own, "name"), Number(own, "badge"), index));
        return id;

        // Invented teams start with no stars, too. PlayOn gives them what they have won by now.
        JsonObject Row(string name, int badge, int index) =>
            new() { ["name"] = name, ["badge"] = badge, ["join_index"] = index, ["star_count"] = 0, ["utime"] = Ms(now()) };
    }

    // Updates the invented teams' stars. Nothing changes any more after the rush.
    void PlayOn(Question question, TeamWeek week, string table)
    {
        if (tree.Get(TableAt(question, week, table))?.DeepClone() is not JsonObject rows) return;
        // Stops the clock at the end of the rush, so later calls ask for the stars of the same
        // span.
        var at = now() < week.End ? now() : week.End;
        var isNew = false;
        foreach (var team in Opponents().Where(t => rows.ContainsKey(t.Id)))
        {
            var row = (JsonObject)rows[team.Id]!;
            // Counts the stars afresh from the start of the rush instead of adding to the row, so
            // calling this often doesn't count any twice. Members for whom no rival is found are
            // left out.
            var stars = team.Members.Select(m => rivals.Find(m.Id)).OfType<Rival>().Sum(r => rivals.Stars(r, week.Start, at));
            // Rows that haven't grown keep their `utime`, which decides ties in GetRushReward.
            if (stars <= Number(row, "star_count")) continue;
            (row["star_count"], row["utime"], isNew) = (stars, Ms(at), true);
        }
        if (isNew) tree.Set(TableAt(question, week, table), rows);
    }

    byte[]? GetRushState(Question question)
    {
        question.WantsTeamState = true;
        // Looking at the rush enters the team by way of InfoOf but doesn't give it a table. Only
        // RaceForTeam does that.
        if (TeamWeek.Rush(now()) is var week && week.IsOpen(now()) && TeamIdOf(question, Self(question)) is { Length: > 0 } team)
            PlayOn(question, week, Text(InfoOf(question, week, team), "rush_table_id"));
        return null;
    }

    // Returns the team's place, from 0 on: once to each member who stayed until the end.
    byte[]? GetRushReward(Question question)
    {
        question.WantsTeamState = true;
        var (at, self) = (now(), Self(question));
        if (TeamWeek.Rush(at) is var week && !week.IsOpen(at)) throw new Failure(ErrorCode.EventTimeExpired);
        // Searches the week's entries, not the player's team of today. Someone who leaves after
        // the end can still collect, because Exile does nothing once the rush is over.
        var (team, own) = RushPlaces(question, week, self).FirstOrDefault(static p => !((bool?)p.Own["is_exiled"] ?? false));
        // Without a match the tuple's parts are null. A team that never sat down at a table has no
        // place to report either.
        if (own == null || Text((JsonObject)tree.Get(RushAt(question, week, team))!, "rush_table_id") is not { Length: > 0 } table)
            throw new Failure(ErrorCode.NotParticipatedEvent);
        if (week.Runs(at)) throw new Failure(ErrorCode.EventStillRunning);
        if ((bool?)own["rewarded"] ?? false) throw new Failure(ErrorCode.AlreadyReceiveReward);
        // The invented teams must have their final stars before the places are counted, since the
        // table may last have been updated in the middle of the rush.
        PlayOn(question, week, table);
        tree.Set($"{RushAt(question, week, team)}/members/{self}/rewarded", true);
        // The place is the number of teams ahead. With 40, 40 and 25 stars, the 40 reached earlier
        // gets 0, the other 1, and the team with 25 gets 2.
        var place = ((JsonObject)tree.Get(TableAt(question, week, table))!)
            .OrderByDescending(static r => Number(r.Value, "star_count"))
            .ThenBy(static r => (long?)r.Value?["utime"])
            .TakeWhile(r => r.Key != team)
            .Count();
        var reply = new FlatBufferBuilder(32);
        return Finish(reply, Proto.GetRewardResp.CreateGetRewardResp(reply, place));
    }

    byte[] RushState(Question question)
    {
        var (at, reply) = (now(), new FlatBufferBuilder(256));
        var week = TeamWeek.Rush(at);
        // The id is empty while no rush is open, but the times are still sent. The last value
        // looks through all teams' entries, so it holds after a change of team.
        return Finish(reply, Proto.TeamRushState.CreateTeamRushState(
            reply,
            reply.CreateString(week.IsOpen(at) ? week.Id : ""),
            Ms(week.Start),
            Ms(week.End),
            Ms(week.LastJoin),
            Ms(week.Next),
            IsExiled(question, week, Self(question))));
    }
}
