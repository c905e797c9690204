/*
 * Turns the records that a service sends into ranked lines that are ready to show, and finds the
 * player's own line among them. `Update` sorts the records, makes a row for each and calls its
 * `SetData`, which fixes the rank and builds the texts; subclasses supply the score, the name and
 * the test for the own row. `TalmorHelper` keeps the same board objects and updates them with new
 * answers, so readers should ask the board again and not hold on to an old list or row.
 */
using System.Collections;
using System.Globalization;
using Glintmoor.Game.Account;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;

/// <summary>A line of a board with its rank.</summary>
public abstract class TalmorItemData
{
    public virtual int Rank { get; set; }
    public abstract void SetData(IResponseItemData data, int rank);

    /// <summary>The team that a click on the line leads to.</summary>
    public abstract string? TeamId { get; }

    /// <summary>`Rank` as text. Made once, since lists fill the same lines again and again while they scroll.</summary>
    public string RankText { get; protected set; } = "";

    /// <summary>
    /// Sets the rank and its text before the subclass builds the rest, and returns the record as
    /// the type the row needs; a record of another type throws at the cast. With `most` at 1000,
    /// rank 1000 gives "1000" and 1001 gives "1000+", while a rank below 1 gives "-".
    /// </summary>
    protected T Take<T>(IResponseItemData data, int rank, int most) where T : class, IResponseItemData
    {
        Debugger.Assert(rank >= 1, $"Talmor :: {GetType().Name} :: SetData : rank is wrong (rank < 1)");
        Debugger.Assert(data is T, $"Talmor :: {GetType().Name} :: SetData : data is null");
        (Rank, RankText) = (rank, rank < 1 ? "-" : rank <= most ? rank.ToString(CultureInfo.InvariantCulture) : $"{most}+");
        return (T)data;
    }

    protected static string Number(int number) => number.ToString("N0", CultureInfo.InvariantCulture);

    /// <summary>
    /// The value may be a number or text, so it's made text first and then parsed: 7 and "7" both
    /// give 7. Missing metadata, a missing key or text that isn't a whole number gives `otherwise`.
    /// </summary>
    protected static int BadgeOf(Dictionary<string, object?>? metaData, int otherwise)
    {
        var badge = Convert.ToString(metaData?.GetValueOrDefault("badgeIndex"), CultureInfo.InvariantCulture);
        return int.TryParse(badge, CultureInfo.InvariantCulture, out var index) ? index : otherwise;
    }
}

/// <summary>The team of a player on a board.</summary>
public sealed class TeamInfo(Dictionary<string, object?> coreData)
{
    /// <summary>
    /// The field names are also the keys in the data, through `nameof`, so renaming a field changes
    /// what is looked up. A missing value becomes empty text.
    /// </summary>
    public readonly string teamId = Text(coreData, nameof(teamId)), teamName = Text(coreData, nameof(teamName));
    public readonly Dictionary<string, object?>? metaData = coreData.GetValueOrDefault(nameof(metaData)) as Dictionary<string, object?>;

    static string Text(Dictionary<string, object?> data, string key) =>
        Convert.ToString(data.GetValueOrDefault(key), CultureInfo.InvariantCulture) ?? "";
}

public class TalmorPlayerItemData : TalmorItemData
{
    public const int Most = 1000;

    public PlayerItemData data { get; private set; } = new();
    public TeamInfo? teamInfo { get; private set; }
    public string Name { get; private set; } = "";
    public int TeamBadgeIndex { get; private set; }
    public bool HasTeam { get; private set; }
    public string StarText { get; private set; } = "";
    public string LevelText { get; private set; } = "";

    public string? UserId => data.userId;
    public int Score1 => data.score1;
    public int Score2 => data.score2;
    public string? Country => data.country;
    public override string? TeamId => teamInfo?.teamId;
    public string? TeamName => teamInfo?.teamName;

    public override void SetData(IResponseItemData data, int rank)
    {
        this.data = Take<PlayerItemData>(data, rank, Most);
        teamInfo = this.data.metaData?.GetValueOrDefault("teamInfo") is Dictionary<string, object?> team ? new TeamInfo(team) : null;
        Name = string.IsNullOrEmpty(this.data.name) ? "AnonymousPlayer" : this.data.name;
        // 0 means no team, and -1 a team whose badge can't be read.
        TeamBadgeIndex = teamInfo == null ? 0 : BadgeOf(teamInfo.metaData, -1);
        // Team data with a blank id still makes a `teamInfo`, but doesn't count as a team.
        HasTeam = !string.IsNullOrWhiteSpace(TeamId);
        (StarText, LevelText) = (Number(Score1), $"Level {Score2}");
    }
}

public sealed class TalmorFriendItemData : TalmorPlayerItemData;

public sealed class TalmorTeamItemData : TalmorItemData
{
    public const int Most = 100;

    public TeamItemData data { get; private set; } = new();
    public int TeamBadgeIndex { get; private set; }
    public string ScoreText { get; private set; } = "";
    public string MemberText { get; private set; } = "";

    public override string? TeamId => data.teamId;
    public string Name => data.name ?? "";
    public int Score => data.score;
    public int MemberCount => data.memberCount;
    public string? Country => data.country;

    /// <summary>
    /// `TalmorHelper` sets `TeamCapacity` from the same answer before it updates the boards, so
    /// `MemberText` shows the new limit. A later change of the capacity doesn't reach rows already
    /// made.
    /// </summary>
    public override void SetData(IResponseItemData data, int rank)
    {
        this.data = Take<TeamItemData>(data, rank, Most);
        TeamBadgeIndex = BadgeOf(this.data.metaData, 0);
        (ScoreText, MemberText) = (Number(Score), $"{MemberCount}/{TalmorHelper.TeamCapacity}");
    }
}

/// <summary>A board: its lines by score, then by name, and the player's own among them.</summary>
public abstract class TalmorItemDataCollection<T> : IEnumerable<T> where T : TalmorItemData, new()
{
    /// <summary>
    /// If there are records, this runs the subclass's overrides before its constructor body, so
    /// they mustn't rely on anything set there.
    /// </summary>
    protected TalmorItemDataCollection(IResponseItemData[]? records) => Update(records);

    /// <summary>Null until the service has sent the lines.</summary>
    public List<TalmorItemData>? Datas { get; private set; }
    public T? MyItemData { get; private set; }
    public bool HasRank => MyItemData != null;
    public bool HasData => Datas != null;

    protected abstract int DataToOrder(IResponseItemData record);
    protected abstract string? DataToName(IResponseItemData record);
    protected abstract bool IsMine(T row);

    /// <summary>
    /// Null records leave `Datas` null, while an empty array gives an empty list, so `HasData`
    /// tells a board not loaded from one without lines.
    /// </summary>
    public void Update(IResponseItemData[]? records)
    {
        // Cleared first, as making the rows sets it again; otherwise a player who has dropped off
        // the board would keep the old row.
        MyItemData = null;
        // Equal scores still get different ranks: two players with 50 at the top take 1 and 2 by
        // name. The sort is stable, so equal names stay in the order sent.
        var ordered = records?.OrderByDescending(DataToOrder).ThenBy(DataToName, StringComparer.CurrentCulture);
        Datas = ordered == null ? null : [.. ordered.Select((r, i) => CreateItemDataAndCheckMine(r, i + 1))];
    }

    T CreateItemDataAndCheckMine(IResponseItemData record, int rank)
    {
        var row = new T();
        row.SetData(record, rank);
        if (IsMine(row)) MyItemData = row;
        return row;
    }

    public IEnumerator<T> GetEnumerator() => (Datas ?? []).Cast<T>().GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

public abstract class PlayerCollection<T>(PlayerItemData[]? records)
    : TalmorItemDataCollection<T>(records) where T : TalmorPlayerItemData, new()
{
    protected override int DataToOrder(IResponseItemData record) => ((PlayerItemData)record).score1;
    protected override string? DataToName(IResponseItemData record) => ((PlayerItemData)record).name;
    protected override bool IsMine(T row) => row.UserId != null && row.UserId == TorvaneHelper.UserId;
}

public sealed class TalmorPlayerItemDataCollection(PlayerItemData[]? records) : PlayerCollection<TalmorPlayerItemData>(records);
public sealed class TalmorFriendItemDataCollection(FriendItemData[]? records) : PlayerCollection<TalmorFriendItemData>(records);

public sealed class TalmorTeamItemDataCollection(TeamItemData[]? records) : TalmorItemDataCollection<TalmorTeamItemData>(records)
{
    protected override int DataToOrder(IResponseItemData record) => ((TeamItemData)record).score;
    protected override string? DataToName(IResponseItemData record) => ((TeamItemData)record).name;
    /// <summary>
    /// Decided only when the board is updated, so a change of team shows after the next load. Until
    /// the delegate is set, no team is the player's.
    /// </summary>
    protected override bool IsMine(TalmorTeamItemData row) => TalmorHelper.ExFunctions is { } game && row.TeamId == game.MyTeamId;
}
