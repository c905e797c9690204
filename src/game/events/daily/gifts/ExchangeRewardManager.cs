/*
 * Exchanges FlatBuffers messages with the service that keeps rewards, and turns its answers into
 * Reward objects. Each request writes its table through Send, which encrypts it, posts it with
 * WebRequest and decrypts the reply. The app's name and the service's address must be set first,
 * as they go into each request from the World's State. Taking a reward needs two calls:
 * ExchangeRewardExtension starts the consumption, gives the items, and then ends it.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Messages.ExchangeProtocol;
using Google.FlatBuffers;
using Reward = Glintmoor.Game.Events.Daily.Gifts.ExchangeReward.Reward;

namespace Glintmoor.Game.Events.Daily.Gifts
{
    /// <summary>Asks the service that keeps rewards for players. It remembers nothing between two calls.</summary>
    public sealed class ExchangeRewardManager : Singleton<ExchangeRewardManager>
    {
        const float TimeOut = 15;

        public readonly record struct WebReqRes(WebRequestError error, string? resp);

        static State state => World.Current.Get<State>();

        /// <summary>
        /// A null testDBName is stored as empty text, so the requests can always write that field.
        /// </summary>
        public static void SetDefaultInfo(string appName, string? testDBName) =>
            (state.appName, state.testDBName) = (appName, testDBName ?? "");
        public static void SetCloudFunctionUrl(string url) => state.cloudFunctionsUrl = url;

        /// <summary>Returns null if the service didn't answer.</summary>
        public async Task<Reward[]?> RequestCheckRewards(string userId)
        {
            // The strings are arguments, so they're written before the table is begun. FlatBuffers
            // doesn't allow a string to be created inside an open table.
            var reply = await Send("checkRewards", b => CheckRewardsReq.CreateCheckRewardsReq(
                b, b.CreateString(state.appName), b.CreateString(state.testDBName), b.CreateString(userId)).Value);
            if (reply == null) return null;
            var answer = CheckRewardsResp.GetRootAsCheckRewardsResp(reply);
            // An answer without rewards gives an empty array, not null. The caller relies on the
            // difference: after an empty list it forgets its noted ids, after null it keeps them.
            return [.. Enumerable.Range(0, answer.RewardsLength).Select(i => new Reward(answer.Rewards(i)!.Value))];
        }

        /// <summary>
        /// True means that a readable reply came back; its content isn't looked at. On false the
        /// caller stops before it gives anything.
        /// </summary>
        public async Task<bool> RequestStartConsumeReward(string userId, string rewardUId) =>
            await Send("startConsumeReward", b => StartConsumeRewardReq.CreateStartConsumeRewardReq(
                b,
                b.CreateString(state.appName),
                b.CreateString(state.testDBName),
                b.CreateString(userId),
                b.CreateString(rewardUId)).Value) != null;

        /// <summary>
        /// Succeeds by the same rule as the start. Until this returns true, the caller keeps the
        /// reward's id in its own notes, and tries again when the service lists the reward once
        /// more.
        /// </summary>
        public async Task<bool> RequestEndConsumeReward(string userId, string rewardUId) =>
            await Send("endConsumeReward", b => EndConsumeRewardReq.CreateEndConsumeRewardReq(
                b,
                b.CreateString(state.appName),
                b.CreateString(state.testDBName),
                b.CreateString(userId),
                b.CreateString(rewardUId)).Value) != null;

        public static async Task<WebReqRes> WebRequest(string api, string sendData)
        {
            var (error, reply) = await WebRequestHelper.Post($"{state.cloudFunctionsUrl}/{api}", sendData, TimeOut, null);
            return new(error, reply);
        }

        /// <summary>
        /// Folds all expected failures into null: no app name, a network error, an empty reply or
        /// an unreadable one. `write` fills the builder and returns the offset of the root table.
        /// </summary>
        static async Task<ByteBuffer?> Send(string api, Func<FlatBufferBuilder, int> write)
        {
            if (string.IsNullOrWhiteSpace(state.appName))
            {
                Debugger.Error("Set Exchange reward appName before use");
                return null;
            }
            var question = new FlatBufferBuilder(256);
            question.Finish(write(question));
            // SizedByteArray takes only the finished message, not the builder's whole buffer,
            // which is usually larger.
            var (error, reply) = await WebRequest(api, Crypto.EncryptWithAES(question.SizedByteArray()));
            if (!string.IsNullOrWhiteSpace(error.text) || string.IsNullOrWhiteSpace(reply)) return null;
            // An answer that can't be read is none.
            try { return new ByteBuffer(Convert.FromBase64String(Crypto.DecryptWithAES(reply))); }
            catch (Exception e) when (e is FormatException or System.Security.Cryptography.CryptographicException)
            {
                Debugger.Warning($"ExchangeReward: {e.Message}");
                return null;
            }
        }

        sealed class State { public string appName = "", testDBName = "", cloudFunctionsUrl = ""; }
    }
}

namespace Glintmoor.Game.Events.Daily.Gifts.ExchangeReward
{
    /// <summary>A reward that waits for the player at the service.</summary>
    public sealed class Reward
    {
        public sealed record Item(string? itemId, int count);

        public string uid { get; }
        public bool withoutPopup { get; }
        public string? title { get; }
        public string? message { get; }
        public string? reason { get; }
        public Item[] items { get; }

        /// <summary>
        /// Copies the values out of the message, so the reward doesn't depend on the reply's buffer
        /// afterwards. A missing id becomes empty text.
        /// </summary>
        internal Reward(Messages.ExchangeProtocol.Reward told)
        {
            uid = told.Uid ?? "";
            withoutPopup = told.WithoutPopup;
            title = told.Title;
            message = told.Message;
            reason = told.Reason;
            items = [.. Enumerable.Range(0, told.ItemsLength)
                .Select(i => told.Items(i)!.Value)
                .Select(static i => new Item(i.ItemId, i.Count))];
        }

        /// <summary>Reads a reward from its node in the realtime database.</summary>
        public Reward(DataSnapshot node)
        {
            uid = node.Key;
            // A missing flag, or one that isn't a boolean, counts as true.
            withoutPopup = node.Child("without_popup").Value as bool? ?? true;
            title = node.Child("title").Value as string;
            reason = node.Child("reason").Value as string;
            // The database holds line breaks as a backslash followed by "n"; here they become real
            // ones.
            message = (node.Child("msg").Value as string ?? "").Replace("\\n", "\n");
            // Each child's key is the item's id and its value the count, so "hammer": 3 becomes
            // Item("hammer", 3). A value that isn't a whole number counts as 0.
            items = [.. node.Child("items").Children.Select(static c => new Item(c.Key, (int)(c.Value as long? ?? 0)))];
        }
    }
}
