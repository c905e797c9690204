// No player gets here: the game's own teams live in services/teams.
using System.Text.Json.Nodes;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.TeamChestProtocol;

namespace Glintmoor.Services.Realtime;

/// <summary>Each week the stars of a team's members fill a chest. A team that fills it in time gets a better one the week after.</summary>
partial class EntryService
{
    /// <summary>
    /// The target is 15 stars × (level + 1) × members, so a team of ten needs 300 stars at level 1
    /// and 900 at level 5.
    /// </summary>
    const int BestChest = 5, StarsPerMember = 15;

    string ChestAt(Question question, TeamWeek week, string team) => question.At($"team_chest_tables/{week.Id}/{team}");
    static bool IsFull(JsonObject chest) => Number(chest, "total_star_count") >= Number(chest, "target_star_count");

    // The team's chest of a week, made when it's first asked for.
    JsonObject Chest(Question question, TeamWeek week, string team)
    {
        // Hands out a copy, so a caller that changes it must store it again, as FillChest does.
        if (tree.Get(ChestAt(question, week, team))?.DeepClone() is JsonObject found) return found;
        // A full chest of level 2 is followed by level 3, and a full one of level 5 by another of
        // level 5. If last week's chest wasn't filled, or nobody asked for one, the team starts
        // again at 1.
        var level = tree.Get(ChestAt(question, week.Before, team)) is JsonObject last && IsFull(last)
            ? Math.Min(BestChest, Number(last, "curr_chest_level") + 1)
            : 1;
        // The target uses the member count of this moment. Members who come or go later don't move
        // it.
        var chest = new JsonObject
        {
            ["uid"] = $"{week.Id}-{team}", ["curr_chest_level"] = level, ["total_star_count"] = 0, ["members"] = new JsonObject(),
            ["target_star_count"] = StarsPerMember * (level + 1) * MembersOf(Team(question, team)).Count,
        };
        // Old weeks go only when a new chest is made. The week before has to stay, because the
        // level is worked out from it.
        Begin(question, "team_chest_tables", week);
        tree.Set(ChestAt(question, week, team), chest);
        return chest;
    }

    // Makes room for a new week: deletes entries of `list` that are older than the week before.
    void Begin(Question question, string list, TeamWeek week)
    {
        // The keys are copied to an array first, so the loop doesn't walk through an object that
        // its own deletions change.
        var weeks = (tree.Get(question.At(list)) as JsonObject ?? []).Select(static w => w.Key).ToArray();
        foreach (var old in weeks.Where(k => k != week.Id && k != week.Before.Id)) tree.Set(question.At($"{list}/{old}"), null);
    }

    void FillChest(Question question, string team, int stars)
    {
        var (at, self) = (now(), Self(question));
        // Stars won while the week isn't running are dropped here, before a chest is made for
        // them.
        if (TeamWeek.Chest(at) is var week && !week.Runs(at)) return;
        var chest = Chest(question, week, team);
        var members = MembersOf(chest);
        // A first contribution starts from 0, since Number reads a missing entry as 0. Having an
        // entry here is also what entitles the player to the prize.
        members[self] = new JsonObject { ["user_id"] = self, ["star_count"] = Number(members[self], "star_count") + stars };
        chest["total_star_count"] = Number(chest, "total_star_count") + stars;
        tree.Set(ChestAt(question, week, team), chest);
    }

    byte[]? GetChestState(Question question)
    {
        // Makes TeamStates return both states even if the player is in no team. The call has no
        // reply of its own, hence the null below.
        question.WantsTeamState = true;
        // Called only so that the chest exists, which fixes its level and target before the first
        // stars come in.
        if (TeamWeek.Chest(now()) is var week && week.IsOpen(now()) && TeamIdOf(question, Self(question)) is { Length: > 0 } team)
            Chest(question, week, team);
        return null;
    }

    // Each member who has put stars in may open the full chest once.
    byte[]? GetChestReward(Question question)
    {
        question.WantsTeamState = true;
        var (at, self) = (now(), Self(question));
        if (TeamWeek.Chest(at) is var week && !week.IsOpen(at)) throw new Failure(ErrorCode.EventTimeExpired);
        var team = TeamIdOf(question, self);
        // Looks for the player in the chest, not in the team: a member who gave no stars has no
        // entry and took no part.
        if (team.Length == 0 || Chest(question, week, team) is not { } chest || MembersOf(chest)[self] == null)
            throw new Failure(ErrorCode.NotParticipatedEvent);
        if (!IsFull(chest)) throw new Failure(ErrorCode.NotEnoughGoal);
        // Compares the week alone, not the team, so a player who changes teams can't open a second
        // chest in the same week.
        if (LastChest(question).Chest == week.Id) throw new Failure(ErrorCode.AlreadyReceiveReward);
        // Replaces the player's last prize. ChestState sends this entry on, too.
        tree.Set(question.At($"team_chest_prizes/{self}"), new JsonObject { ["team"] = team, ["chest"] = week.Id });
        var reply = new FlatBufferBuilder(32);
        // The reply counts levels from 0, so a chest of level 1 is sent as 0 and one of level 5 as
        // 4.
        return Finish(reply, Proto.GetRewardResp.CreateGetRewardResp(reply, Number(chest, "curr_chest_level") - 1));
    }

    (string Team, string Chest) LastChest(Question question) =>
        tree.Get(question.At($"team_chest_prizes/{Self(question)}")) is JsonObject last
            ? (Text(last, "team"), Text(last, "chest"))
            : ("", "");

    byte[] ChestState(Question question)
    {
        var (at, last, reply) = (now(), LastChest(question), new FlatBufferBuilder(256));
        var week = TeamWeek.Chest(at);
        // An empty week id says that no chest is open now, while the times are sent either way.
        // The strings are arguments and so are written before the table starts, as FlatBuffers
        // requires.
        return Finish(reply, Proto.TeamChestState.CreateTeamChestState(
            reply,
            reply.CreateString(last.Team),
            reply.CreateString(last.Chest),
            reply.CreateString(week.IsOpen(at) ? week.Id : ""),
            Ms(week.Start),
            Ms(week.End),
            Ms(week.Next)));
    }
}
