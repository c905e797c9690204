using Glintmoor.Messages.ExchangeProtocol;
using Google.FlatBuffers;

namespace Glintmoor.Services.Exchange;

/// <summary>Rewards that other services have set aside for a player, until the player's game confirms that it has them.</summary>
public sealed class ExchangeService(Store store, Cipher cipher) : IService
{
    const string Home = "/functions/exchangeReward_v2";

    /// <summary>An item and how many of it.</summary>
    public sealed class Thing
    {
        public string Item { get; set; } = "";
        public int Count { get; set; }
    }

    public sealed class Prize
    {
        public int Id { get; set; }
        public string User { get; set; } = "";
        public string Title { get; set; } = "";
        public string Reason { get; set; } = "";
        public int Started { get; set; }
        public List<Thing> Things { get; set; } = [];
    }

    Engine.Table<Prize> All => store.All<Prize>("prizes");

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/checkRewards", Check), (Home + "/startConsumeReward", Start), (Home + "/endConsumeReward", End),
    ];

    public void Put(string user, string title, string reason, params (string Item, int Count)[] things) => store.Do(() =>
        All.Insert(new Prize
        {
            User = user,
            Title = title,
            Reason = reason,
            Things = [.. things.Select(static t => new Thing { Item = t.Item, Count = t.Count })],
        }));

    // Each tree has players of its own, so the tree's name becomes a part of the id.
    static string UserOf(string? tree, string? user) =>
        string.IsNullOrEmpty(user) ? throw new Refusal(Refusal.BadInput) : string.IsNullOrEmpty(tree) ? user : $"{tree}/{user}";

    object Check(Call call)
    {
        var question = CheckRewardsReq.GetRootAsCheckRewardsReq(new ByteBuffer(cipher.Open(call)));
        var user = UserOf(question.TestDBName, question.UserId);
        var reply = new FlatBufferBuilder(512);
        var rewards = All.Find(p => p.User == user).OrderBy(static p => p.Id).Select(p =>
        {
            var items = p.Things.Select(t => Item.CreateItem(reply, reply.CreateString(t.Item), t.Count)).ToArray();
            return Reward.CreateReward(
                reply,
                reply.CreateString(p.Id.ToString()),
                false,
                reply.CreateString(p.Title),
                reply.CreateString(""),
                reply.CreateString(p.Reason),
                Reward.CreateItemsVector(reply, items));
        }).ToArray();
        return Seal(reply, CheckRewardsResp.CreateCheckRewardsResp(reply, CheckRewardsResp.CreateRewardsVector(reply, rewards)));
    }

    Prize? Find(string user, string? id) =>
        int.TryParse(id, out var number) && All.FindById(number) is { } prize && prize.User == user ? prize : null;

    // Counts how often the game has begun to take a reward. Once it has confirmed the reward, the answer is "not found".
    object Start(Call call)
    {
        var question = StartConsumeRewardReq.GetRootAsStartConsumeRewardReq(new ByteBuffer(cipher.Open(call)));
        if (Find(UserOf(question.TestDBName, question.UserId), question.RewardUId) is not { } prize) return Reply.NotFound;
        prize.Started++;
        All.Update(prize);
        var reply = new FlatBufferBuilder(32);
        return Seal(reply, StartConsumeRewardResp.CreateStartConsumeRewardResp(reply, prize.Started));
    }

    // Deletes a reward that the game has received. Calling it again does no harm.
    object End(Call call)
    {
        var question = EndConsumeRewardReq.GetRootAsEndConsumeRewardReq(new ByteBuffer(cipher.Open(call)));
        if (Find(UserOf(question.TestDBName, question.UserId), question.RewardUId) is { } prize) All.Delete(prize.Id);
        var reply = new FlatBufferBuilder(32);
        EndConsumeRewardResp.StartEndConsumeRewardResp(reply);
        return Seal(reply, EndConsumeRewardResp.EndEndConsumeRewardResp(reply));
    }

    string Seal<T>(FlatBufferBuilder reply, Offset<T> table) where T : struct
    {
        reply.Finish(table.Value);
        return cipher.Seal(reply.SizedByteArray());
    }
}
