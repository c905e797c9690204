using System.Globalization;
using System.Net;
using Glintmoor.Services.Accounts;

namespace Glintmoor.Services.Saves;

/// <summary>The saved game of each account. One device at a time may write it.</summary>
public sealed class SaveService : IService
{
    const string Home = "/fennick", Stranger = "Unauthorized device";

    // How many answers in a row a device may miss, as when its game is killed, and still count as up to date.
    const int Unheard = 5;

    readonly Store store;
    readonly AccountService accounts;
    readonly Func<DateTimeOffset> now;

    sealed record Asked(string? deviceId, string? lastUpdatedAt);

    sealed class Save
    {
        public string Id { get; set; } = "";

        /// <summary>The device that may write.</summary>
        public string? Writer { get; set; }

        /// <summary>The device that wrote last, and the stamps that its last few writes have replaced.</summary>
        public string? Author { get; set; }
        public List<long> Replaced { get; set; } = [];

        /// <summary>Time of the newest write, in milliseconds. Each is later than the one before.</summary>
        public long Stamp { get; set; }
        public Dictionary<string, string> Records { get; set; } = [];
    }

    public SaveService(Store store, AccountService accounts, Func<DateTimeOffset> now)
    {
        (this.store, this.accounts, this.now) = (store, accounts, now);
        accounts.Deleted += account => All.Delete(account);
    }

    Engine.Table<Save> All => store.All<Save>("saves");

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/LoadDataIfNotEqual", Compare),
        (Home + "/ReplaceDataIfNotEqual", Replace),
        (Home + "/UpdateData", Update),
        (Home + "/UpdateDeviceId", Register),
    ];

    Save Of(Call call)
    {
        var account = accounts.Asker(call);
        return All.FindById(account) ?? new Save { Id = account };
    }

    // Reads a stamp. Before the first write the game sends "NONE", which gives 0.
    static long StampOf(string? text) => long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var stamp) ? stamp : 0;

    // Whether a device knows the newest save. It does, too, if it only missed the answers to its own last writes. If it
    // missed more, the player has put back an older copy of the game's folder, and has to get the save.
    static bool Knows(Save save, string device, long stamp) =>
        device == save.Writer && (stamp == save.Stamp || device == save.Author && save.Replaced.Contains(stamp));

    object Compare(Call call)
    {
        var save = Of(call);
        var asked = call.Read<Asked>();
        if (save.Records.Count == 0) return new Result("firstSync", "There is no save yet");
        return new
        {
            result = "success",
            reason = "",
            isEqual = Knows(save, DeviceOf(asked.deviceId), StampOf(asked.lastUpdatedAt)),
            lastUpdatedAt = save.Stamp.ToString(CultureInfo.InvariantCulture),
            serverData = save.Records,
        };
    }

    object Replace(Call call)
    {
        var save = Of(call);
        var (device, stamp, records) = ReadForm(call, "clientData");
        if (records.Count == 0) throw new Refusal(Refusal.BadInput);
        if (device == save.Writer
                && stamp == save.Stamp
                && records.Count == save.Records.Count
                && records.All(r => save.Records.GetValueOrDefault(r.Key) == r.Value))
            return new Result("No Need for Data Sync");
        save.Writer = device;
        save.Records = records;
        return Write(save, device);
    }

    object Update(Call call)
    {
        var save = Of(call);
        var (device, _, records) = ReadForm(call, "maps");
        if (save.Records.Count == 0 || device != save.Writer) throw new Refusal(Stranger);
        foreach (var (key, value) in records) save.Records[key] = value;
        return Write(save, device);
    }

    object Register(Call call)
    {
        var save = Of(call);
        save.Writer = DeviceOf(call.Read<Asked>().deviceId);
        All.Upsert(save);
        return Result.Success;
    }

    object Write(Save save, string device)
    {
        if (device != save.Author) (save.Author, save.Replaced) = (device, []);
        save.Replaced = [.. save.Replaced.TakeLast(Unheard - 1), save.Stamp];
        save.Stamp = Math.Max(save.Stamp + 1, now().ToUnixTimeMilliseconds());
        All.Upsert(save);
        return new { result = "success", reason = "", lastUpdatedAt = save.Stamp.ToString(CultureInfo.InvariantCulture) };
    }

    static string DeviceOf(string? text) => string.IsNullOrEmpty(text) ? throw new Refusal(Refusal.BadInput) : text;

    // Reads a form such as deviceId=…&lastUpdatedAt=…&map[key]=…
    static (string Device, long Stamp, Dictionary<string, string> Records) ReadForm(Call call, string map)
    {
        var (fields, records) = (new Dictionary<string, string>(), new Dictionary<string, string>());
        foreach (var pair in call.Text.Split('&', StringSplitOptions.RemoveEmptyEntries))
        {
            var at = pair.IndexOf('=');
            if (at < 0) throw new Refusal(Refusal.BadInput);
            var (name, value) = (WebUtility.UrlDecode(pair[..at]), WebUtility.UrlDecode(pair[(at + 1)..]));
            if (name.StartsWith(map + "[") && name.EndsWith(']')) records[name[(map.Length + 1)..^1]] = value;
            else fields[name] = value;
        }
        return (DeviceOf(fields.GetValueOrDefault("deviceId")), StampOf(fields.GetValueOrDefault("lastUpdatedAt")), records);
    }
}
