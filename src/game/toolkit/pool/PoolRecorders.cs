/*
 * Turns pool events into usage statistics and stores them as files that can set later warm-up
 * counts. PoolRecorder keeps a history of active and inactive copies for each item, while
 * PoolSimpleRecorder keeps only the current number in use and its extremes. WriteProfile of either
 * one writes a table and a summary through PoolRecordManager. ApplyLatestWarmUpInfo reads the
 * newest summary of the day back and passes it to Pool. A recorder must be subscribed before the
 * copies are made, or its counts miss them.
 */
using System.Globalization;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Records how many copies of the pools are in use. A number that only grows shows copies that are never given back.</summary>
public interface IPoolRecorder
{
    void WriteProfile();
}

/// <summary>Records every change with its time.</summary>
public class PoolRecorder : IPoolRecorder, IPoolEvent
{
    public readonly record struct Record(int activeCount, int inactiveCount, DateTime date);

    readonly Dictionary<string, List<Record>> records = [];

    public IReadOnlyDictionary<string, List<Record>> recordsDictionary => records;

    /// <summary>
    /// The arguments are changes, not totals. Making a copy, handing it out and taking it back adds
    /// the records (0, 1), (1, 0) and (0, 1).
    /// </summary>
    void Add(string itemName, int active, int inactive)
    {
        if (!records.TryGetValue(itemName, out var list)) records[itemName] = list = [];
        // The last record holds the current totals, and a new item starts from zero.
        var (a, i) = list.Count > 0 ? (list[^1].activeCount, list[^1].inactiveCount) : default;
        list.Add(new(a + active, i + inactive, World.Current.Clock.Now.DateTime));
    }

    public virtual void OnInstantiate(string itemName, InstantiateReason reason) => Add(itemName, 0, 1);

    public virtual void OnGetItem(string itemName)
    {
        var list = records.GetValueOrDefault(itemName);
        Debugger.Assert(list != null, "There is no such item. " + itemName);
        if (list == null) return;
        // A list is created only in Add, which at once puts a record into it, so there is a last
        // one to read.
        Debugger.Assert(list[^1].inactiveCount > 0, "There is no item in the IsPrepared state! " + itemName);
        Add(itemName, 1, -1);
    }

    /// <summary>An item without a record was never counted as in use.</summary>
    public virtual void OnAbandon(string itemName) =>
        Add(itemName, records.ContainsKey(itemName) ? -1 : 0, records.ContainsKey(itemName) ? 1 : -1);

    public virtual void OnClearPool()
    {
        // Appends zeros and keeps the history, so that peaks from before the clearing still count
        // in WriteProfile.
        foreach (var list in records.Values) list.Add(new(0, 0, World.Current.Clock.Now.DateTime));
    }

    public virtual void WriteProfile()
    {
        var all = records
            .SelectMany(static r => r.Value.Select(record => (Name: r.Key, Record: record)))
            .OrderBy(static r => r.Record.date)
            .ToArray();
        var text = new StringBuilder("date,itemName,activeCount,inactiveCount\n");
        foreach (var (name, record) in all)
            text.Append(CultureInfo.InvariantCulture, $"{record.date:hh:mm:ss},{name},{record.activeCount:D},{record.inactiveCount:D}\n");
        PoolRecordManager.WriteRecord("pool_deep_profile", text.ToString());
        // Active plus inactive is the number of copies that existed at that moment. Handing out
        // and taking back leave it unchanged. The records (0, 1), (1, 0), (1, 1) and (2, 0) give
        // 1, 1, 2 and 2, so the item's warm-up count is 2.
        var most = all
            .GroupBy(static r => r.Name, static r => r.Record.activeCount + r.Record.inactiveCount)
            .Select(static counts => new PoolSetting.WarmUpInfo(counts.Key, counts.Max()));
        PoolRecordManager.WriteSummary([.. most]);
    }
}

/// <summary>Records only how many copies are in use now, and the highest and lowest number so far.</summary>
public class PoolSimpleRecorder : IPoolRecorder, IPoolEvent
{
    public sealed class Record
    {
        public int Max { get; private set; }
        public int Min { get; private set; }

        /// <summary>
        /// Each assignment also updates the extremes. Both start at 0, so Min is never above 0 and
        /// Max never below it. Two copies handed out and one taken back leave Count 1, Min 0 and
        /// Max 2.
        /// </summary>
        public int Count
        {
            get;
            set
            {
                field = value;
                (Min, Max) = (Math.Min(Min, value), Math.Max(Max, value));
            }
        }
    }

    readonly Dictionary<string, Record> records = [];

    public IReadOnlyDictionary<string, Record> recordsDictionary => records;

    Record Of(string itemName) => records.TryGetValue(itemName, out var known) ? known : records[itemName] = new();

    public virtual void OnInstantiate(string itemName, InstantiateReason reason) { }
    public virtual void OnGetItem(string itemName) => Of(itemName).Count++;
    /// <summary>
    /// Falls below zero for an object that is given back without having been handed out by a pool.
    /// </summary>
    public virtual void OnAbandon(string itemName) => Of(itemName).Count--;
    public virtual void OnClearPool() { }

    public virtual void WriteProfile()
    {
        var text = new StringBuilder("itemName,minTotal,maxTotal\n");
        foreach (var (name, record) in records) text.Append(CultureInfo.InvariantCulture, $"{name},{record.Min},{record.Max}\n");
        PoolRecordManager.WriteRecord("pool_simple_profile", text.ToString());
        // The count is the most copies in use at once, not the most that existed. Items that were
        // never above zero are left out, as they need no warm-up.
        PoolRecordManager.WriteSummary([.. from r in records where r.Value.Max > 0 select new PoolSetting.WarmUpInfo(r.Key, r.Value.Max)]);
    }
}

/// <summary>Writes the recorders' files into the data folder. Their names hold the date and, from the second one of a day on, a number.</summary>
public static class PoolRecordManager
{
    public const string SummaryPrefix = "pool_warmup_info";

    public static void WriteRecord(string prefix, string content)
    {
        // Takes the first unused number, so an earlier file isn't overwritten. The third file of a
        // day gets the index 2.
        var index = 0;
        while (File.Exists(GetPath(prefix, index))) index++;
        Directory.CreateDirectory(Path.GetDirectoryName(GetPath(prefix, index))!);
        File.WriteAllText(GetPath(prefix, index), content);
    }

    public static void WriteSummary(IReadOnlyList<PoolSetting.WarmUpInfo> warmUpInfos) =>
        WriteRecord(SummaryPrefix, Json.Write(warmUpInfos, pretty: true));

    /// <summary>
    /// Index 0 adds no number to the name. The ending is the same for each prefix, so a summary is
    /// also named .csv although it holds JSON.
    /// </summary>
    public static string GetPath(string prefix, int index)
    {
        var folder = World.Current.Options.DataFolder ?? Path.Combine(Path.GetTempPath(), "Glintmoor");
        var name = string.Create(CultureInfo.InvariantCulture, $"{prefix}_{World.Current.Clock.Now:yyyyMMdd}");
        return Path.Combine(folder, index > 0 ? $"{name}_{index}.csv" : $"{name}.csv");
    }

    /// <summary>The latest summary of today, or null.</summary>
    public static List<PoolSetting.WarmUpInfo>? ReadLatestSummary()
    {
        // Searches as WriteRecord does, so the latest file is the one before the first unused
        // number. This needs numbers without a gap: if 1 is missing between 0 and 2, file 0 is
        // read.
        var next = 0;
        while (File.Exists(GetPath(SummaryPrefix, next))) next++;
        Debugger.Assert(next > 0, "No profile exists yet. Run the recorder first.");
        return next > 0 ? Json.Read<List<PoolSetting.WarmUpInfo>>(File.ReadAllText(GetPath(SummaryPrefix, next - 1))) : null;
    }

    /// <summary>Makes <see cref="Pool.GetWarmUpInfosFromSetting"/> return the latest summary until the game ends.</summary>
    public static void ApplyLatestWarmUpInfo()
    {
        // Without a summary from today, the current warm-up infos stay as they are.
        if (ReadLatestSummary() is { } infos) Pool.SetWarmUpInfosEditorOnly(infos);
    }
}
