/*
 * Moves progress between the running game and records that travel as JSON. For each kind of
 * progress a converter reads the game with LoadFromClient or parses text with LoadFromJsonStr, and
 * SaveToClient writes a record back into the game and stores it. The variants that set additional
 * info also stamp the record with its key and index. Levels need that index on the way back,
 * because it tells which theme they belong to.
 */
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Account;

/// <summary>One record of a saved game, in the form in which it's sent to the account.</summary>
public abstract class DataObjectBase
{
    /// <summary>
    /// Key tells one record from another, ConverterKey tells which converter made it. The record of
    /// theme 2 has "userleveldata@2" and "userleveldata".
    /// </summary>
    public string Key = "", ConverterKey = "";
    public int Index = -1;

    public virtual string ToJsonStr() => SimpleJsonConverter.Serialize(this);
}

/// <summary>Reads one kind of progress from the game, and writes it back.</summary>
public abstract class DataConverterBase
{
    static readonly int[] single = [-1];

    public abstract string Key { get; }
    public abstract bool IsReadyToSync { get; }
    public abstract DataObjectBase LoadFromClient(int index);
    public virtual void ClearDataBeforeSaveToClient(IReadOnlyDictionary<string, DataObjectBase> dataObjects) { }
    public abstract void SaveToClient(DataObjectBase dataObject);
    public abstract DataObjectBase LoadFromJsonStr(string jsonStr);

    /// <summary>One number for each record that the device holds; -1 where there's only one.</summary>
    public virtual IReadOnlyList<int> GetAllClientDataIndices() => single;

    /// <summary>
    /// Only -1 gives the bare key. Index 0 is a numbered record like the others and gives
    /// "userleveldata@0".
    /// </summary>
    public string DataKey(int index) => index == -1 ? Key : $"{Key}@{index}";
    public DataObjectBase LoadFromClientWithSetAdditionalInfo(int index) => Named(LoadFromClient(index), index);
    public DataObjectBase LoadFromJsonStrWithSetAdditionalInfo(string jsonStr, int index) => Named(LoadFromJsonStr(jsonStr), index);

    /// <summary>
    /// Overwrites whatever the JSON held in these three fields, so the caller's index decides where
    /// the record belongs. It changes the given object and returns the same one.
    /// </summary>
    DataObjectBase Named(DataObjectBase made, int index)
    {
        (made.Key, made.ConverterKey, made.Index) = (DataKey(index), Key, index);
        return made;
    }
}

/// <summary>Progress of the game as a whole, apart from its levels and the wallet.</summary>
public sealed class UserGameData : DataObjectBase, IEquatable<UserGameData>
{
    public int TotalClearedLevelCount, StraightWinCount;
    public bool RainbowUnlocked, HammerUnlocked, CrossHammerUnlocked;
    public int RecentPlayedLevel;
    public string? EtcDatas;

    (int, int, bool, bool, bool, int) Progress =>
        (TotalClearedLevelCount, StraightWinCount, RainbowUnlocked, HammerUnlocked, CrossHammerUnlocked, RecentPlayedLevel);

    /// <summary>
    /// EtcDatas is left out, so two saves that differ only in it count as equal and the player
    /// isn't asked about them. The inherited key and index don't count either.
    /// </summary>
    public bool Equals(UserGameData? other) => other != null && Progress == other.Progress;
    public override bool Equals(object? other) => Equals(other as UserGameData);
    /// <summary>
    /// Built from the same values as Equals, so equal records have equal hashes. The fields can
    /// change, and with them the hash, so don't change a record while it's a key in a hash table.
    /// </summary>
    public override int GetHashCode() => Progress.GetHashCode();
}

[SendInterface(typeof(DataConverterBase))]
public sealed class UserGameDataConverter : DataConverterBase
{
    public const string Name = "usergamedata";
    public override string Key => Name;
    /// <summary>
    /// Reading and writing below use Root.Data without a null test, so this has to be true first.
    /// </summary>
    public override bool IsReadyToSync => Root.Data != null;

    public override DataObjectBase LoadFromClient(int index)
    {
        // The count of cleared levels is taken from Root.Data, the other progress from this
        // record.
        var record = Root.Data!.gameData.record;
        return new UserGameData
        {
            TotalClearedLevelCount = Root.Data.TotalClearedLevelCount,
            StraightWinCount = record.StraightWinCount,
            RainbowUnlocked = record.RainbowUnlocked,
            HammerUnlocked = record.HammerUnlocked,
            CrossHammerUnlocked = record.CrossHammerUnlocked,
            RecentPlayedLevel = record.RecentPlayedLevel,
            EtcDatas = DataManager.Config.GetDataString(),
        };
    }

    public override void SaveToClient(DataObjectBase dataObject)
    {
        // A record of another kind is ignored without an error.
        if (dataObject is not UserGameData data) return;
        var game = Root.Data!.gameData;
        var record = game.record;
        record.TotalClearedLevelCount = data.TotalClearedLevelCount;
        record.StraightWinCount = data.StraightWinCount;
        record.RainbowUnlocked = data.RainbowUnlocked;
        record.HammerUnlocked = data.HammerUnlocked;
        record.CrossHammerUnlocked = data.CrossHammerUnlocked;
        record.RecentPlayedLevel = data.RecentPlayedLevel;
        // Comes after all the assignments, so that what is stored has the new values.
        game.SaveContext();
        DataManager.Config.Load(data.EtcDatas ?? "");
    }

    public override DataObjectBase LoadFromJsonStr(string jsonStr) => SimpleJsonConverter.Deserialize<UserGameData>(jsonStr)!;
}

/// <summary>A theme's chests, and its levels up to the first that isn't cleared.</summary>
public sealed class UserLevelData : DataObjectBase
{
    public bool GainedThemeReward, IsOpened, GainedRewardHalfStarCount, GainedRewardFullStarCount;
    public int ClearedLevelCount;
    /// <summary>
    /// The lists run in parallel: entry i in each belongs to level i of the theme. LoadFromClient
    /// fills them together, so there they have equal lengths.
    /// </summary>
    public List<int> listGrade = [], listScore = [];
    public List<bool> listCleared = [], listPlayed = [];
    public List<int> listStraightFailCount = [];
    public List<bool> listGainedReward = [];
}

[SendInterface(typeof(DataConverterBase))]
public sealed class UserLevelDataConverter : DataConverterBase
{
    public const string Name = "userleveldata";
    public override string Key => Name;
    public override bool IsReadyToSync => true;
    /// <summary>
    /// Three themes give 0, 1 and 2, hence one record for each theme.
    /// </summary>
    public override IReadOnlyList<int> GetAllClientDataIndices() => [.. Enumerable.Range(0, Root.Data!.themes.Length)];

    public override DataObjectBase LoadFromClient(int index)
    {
        // An index of -1 reads the first theme. The index must be below the number of themes.
        var theme = Root.Data!.themes[Math.Max(0, index)];
        var data = new UserLevelData
        {
            GainedThemeReward = theme.record.GainedReward,
            IsOpened = theme.record.IsOpened,
            GainedRewardHalfStarCount = theme.record.GainedRewardHalfStarCount,
            GainedRewardFullStarCount = theme.record.GainedRewardFullStarCount,
        };
        foreach (var level in theme.levels)
        {
            var record = level.record;
            // Stops at the first gap, so position in the lists equals position in the theme. If
            // levels 0, 1 and 3 are cleared but 2 isn't, the lists have two entries and
            // ClearedLevelCount is 2.
            if (!record.Cleared) break;
            data.listGrade.Add(record.Grade);
            data.listScore.Add(record.Score);
            data.listCleared.Add(record.Cleared);
            data.listPlayed.Add(record.Played);
            data.listStraightFailCount.Add(record.StraightFailCount);
            data.listGainedReward.Add(record.GainedReward);
        }
        data.ClearedLevelCount = data.listCleared.Count;
        return data;
    }

    /// <summary>Only takes over levels that this version has. A longer record comes from a newer version.</summary>
    public override void SaveToClient(DataObjectBase dataObject)
    {
        // A theme that this version doesn't have is skipped without an error, and so is a record
        // of another kind.
        if (dataObject is not UserLevelData data || Root.Data!.themes.ElementAtOrDefault(Math.Max(0, data.Index)) is not { } theme) return;
        (theme.record.GainedReward, theme.record.IsOpened) = (data.GainedThemeReward, data.IsOpened);
        theme.record.GainedRewardHalfStarCount = data.GainedRewardHalfStarCount;
        theme.record.GainedRewardFullStarCount = data.GainedRewardFullStarCount;
        // The shorter side sets the limit. Five entries for a theme of three levels write three;
        // two entries for a theme of ten write two, and the other eight levels keep what they
        // have.
        foreach (var (i, level) in theme.levels.Take(data.listCleared.Count).Index())
        {
            var record = level.record;
            record.Cleared = data.listCleared[i];
            // The loop is bounded by listCleared alone, so the other lists may be shorter. Where
            // one has no entry for this level, At returns the level's present value, and the
            // assignment changes nothing.
            record.Grade = At(data.listGrade, i, record.Grade);
            record.Score = At(data.listScore, i, record.Score);
            record.Played = At(data.listPlayed, i, record.Played);
            record.StraightFailCount = At(data.listStraightFailCount, i, record.StraightFailCount);
            record.GainedReward = At(data.listGainedReward, i, record.GainedReward);
            level.SaveContext();
        }
        theme.SaveContext();
    }

    static T At<T>(List<T> list, int i, T otherwise) => i < list.Count ? list[i] : otherwise;

    public override DataObjectBase LoadFromJsonStr(string jsonStr) => SimpleJsonConverter.Deserialize<UserLevelData>(jsonStr)!;
}

/// <summary>
/// Keeps the list as it was read. Entries that ToDictionary can't use stay in it and are still
/// passed on by ToJsonStr.
/// </summary>
public sealed class UserWalletData : DataObjectBase
{
    /// <summary>Ids and counts in turns.</summary>
    public List<object?> items = [];

    /// <summary>
    /// Writes the bare array, such as ["a",5,"b",7], without the key and index of the record.
    /// LoadFromJson expects this same form.
    /// </summary>
    public override string ToJsonStr() => SimpleJsonConverter.Serialize(items);
    public void LoadFromJson(string json) => items = SimpleJsonConverter.Deserialize<List<object?>>(json) ?? [];

    public Dictionary<string, int> ToDictionary()
    {
        var counts = new Dictionary<string, int>();
        // The array above gives a = 5 and b = 7. An odd entry at the end makes a chunk of one,
        // which doesn't match and is dropped, as is a pair whose count wasn't read as a long. If
        // an id comes twice, the later count wins. A count of 3,000,000,000 becomes 2,147,483,647
        // instead of wrapping round to a negative number.
        foreach (var pair in items.Chunk(2))
            if (pair is [string id, long count]) counts[id] = (int)Math.Clamp(count, int.MinValue, int.MaxValue);
        return counts;
    }
}

[SendInterface(typeof(DataConverterBase))]
public sealed class UserWalletDataConverter : DataConverterBase
{
    public const string Name = "walletdata";
    public override string Key => Name;
    public override bool IsReadyToSync => Wallet.IsValid();
    /// <summary>
    /// Goes through the same parser as a downloaded wallet, so both have the same types inside and
    /// can be compared. No JSON from the wallet means an empty list.
    /// </summary>
    public override DataObjectBase LoadFromClient(int index) => LoadFromJsonStr(Wallet.ToJson() ?? "[]");

    public override void SaveToClient(DataObjectBase dataObject)
    {
        if (dataObject is not UserWalletData data) return;
        // Hands over the whole list, then saves, so that the stored wallet is the one just loaded.
        Wallet.LoadFromJson(data.ToJsonStr(), true);
        Wallet.Save();
    }

    public override DataObjectBase LoadFromJsonStr(string jsonStr)
    {
        // The JSON is an array, so it can't be deserialized straight into this class. The list is
        // filled in instead.
        var data = new UserWalletData();
        data.LoadFromJson(jsonStr);
        return data;
    }
}
