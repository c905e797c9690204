/*
 * Draws one line of a board for a player, a friend or a team, reusing pooled objects. Create picks
 * the class for the group and hands it the data. The SetData of that class stores the data and
 * then calls Show with a badge index, and Show fills the elements that all kinds of line share.
 * Rise animates a line as it appears, and Release undoes this before the line goes back to the
 * pool. A click is passed to the nearest listener among the parents.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

public interface ILeaderboardItemClickListener
{
    void OnClickLeaderboardItem(TalmorItemData data, Vector2 pos);
}

/// <summary>A player's or a team's line on a board. Clicking it offers a visit to the team.</summary>
public abstract class LeaderboardItem : Recycler, IPressable
{
    public const float Width = 576, Height = 84;
    const string Prefix = "Talmor_";
    const float Rises = 24;
    const double RiseTime = .2, After = .03;
    static readonly string[] medals = ["rank1_medal", "rank2_medal", "rank3_medal"], places = ["row-first", "row-second", "row-third"];
    static readonly Color mine = "#0b4630";

    readonly Image bg = new() { Stretch = true, TakesTouch = false };
    readonly Image rankMedal = new() { Left = 11, Top = 5, Width = 70, Height = 70, KeepsAspect = true, TakesTouch = false };
    readonly Image teamBadge = new() { Left = 87, Top = 10, Width = 58, Height = 58, KeepsAspect = true, TakesTouch = false };
    readonly Label rank = new("") { Left = 15, Top = 19, Width = 66, Height = 40 };
    readonly Label title = new("") { Left = 156, Width = 262, Height = 36, Align = Align.Start, ReadsTags = false, Ellipsis = true };
    readonly Label line =
        new("") { Left = 156, Top = 43, Width = 262, Height = 28, Align = Align.Start, ReadsTags = false, Ellipsis = true };
    readonly Label score = new(""), detail = new("") { Right = 20, Top = 44, Width = 150, Height = 26, Align = Align.End };
    readonly Row scores;
    /// <summary>
    /// Holds everything visible, inside the outer element that Layout makes. Rise moves and fades
    /// only this body, so the place that a list gives the line stays as it is.
    /// </summary>
    readonly Element body;

    protected LeaderboardItem()
    {
        // Unit is virtual and is read here in the base constructor, before the body of a derived
        // constructor runs. An override must not depend on anything set there.
        scores = new Row
        {
            Right = 20, Top = 8, Height = 36, Spacing = 5,
            Children = [new Image(Unit) { Width = 32, Height = 32, TakesTouch = false }, score],
        };
        body = new Element { Stretch = true, Children = [bg, rankMedal, rank, teamBadge, title, line, scores, detail] };
    }

    protected static SceneObject Layout(LeaderboardItem row) => new Element
    {
        Width = Width, Height = Height, TakesTouch = true,
        Children = [new Element { Stretch = true, Children = [row.body] }],
    }.With(row);

    public TalmorItemData? Data { get; private set; }

    /// <summary>Whether the line belongs to the player or their team. Such a line has its own colours, and can't be clicked.</summary>
    protected abstract bool IsMine { get; }

    /// <summary>
    /// Returns null for a group that has no line class. Without data the line comes back unfilled,
    /// and the caller has to call SetData before it shows anything of use.
    /// </summary>
    public static LeaderboardItem? Create(SceneObject parent, Group groupType, TalmorItemData? data)
    {
        var made = groupType switch
        {
            Group.Players => Take<LeaderboardPlayerItem>(parent),
            Group.Team => Take<LeaderboardTeamItem>(parent),
            Group.Friends => Take<LeaderboardFriendItem>(parent),
            _ => default(LeaderboardItem),
        };
        if (made == null) return null;
        // A scale left from an earlier use of the pooled object must not carry over.
        made.Object.UniformScale = 1;
        if (data != null) made.SetData(data);
        return made;
    }

    static LeaderboardItem? Take<T>(SceneObject parent) where T : LeaderboardItem => Pool.GetItem<T>(Template<T>.Name, parent);

    /// <summary>
    /// The name is built once for each line class and has to equal the text in that class's
    /// Template attribute, for example "Talmor_LeaderboardTeamItem". Renaming a class means
    /// changing its attribute too.
    /// </summary>
    static class Template<T> { public static readonly string Name = Prefix + typeof(T).Name; }

    public static void Destroy(SceneObject item) => Pool.AbandonImmediate(item);

    /// <summary>
    /// Only stores the data. Overrides call this first, because Show and IsMine read Data.
    /// </summary>
    public virtual void SetData(TalmorItemData data) => Data = data;

    /// <summary>
    /// Turns both kinds of data into the same four texts for Show and Expect. A null Team means
    /// that there is no second line of text, as with teams, and unknown data gives empty texts.
    /// </summary>
    static (string Name, string? Team, string Points, string More) Words(TalmorItemData data) => data switch
    {
        TalmorPlayerItemData player => (player.Name, player.TeamName, player.StarText, player.LevelText),
        TalmorTeamItemData team => (team.Name, null, team.ScoreText, team.MemberText),
        _ => ("", null, "", ""),
    };

    /// <summary>Measures the texts of all lines on another thread. That prepares their letters, so scrolling never waits for them.</summary>
    public static void Expect(IReadOnlyList<TalmorItemData> rows) => Task.Run(() =>
    {
        foreach (var data in rows)
        {
            var (name, team, points, more) = Words(data);
            // Rank, name and points are all shown in heading styles, and the team and the detail
            // in body styles, so one style stands for each set.
            foreach (var text in (ReadOnlySpan<string>)[data.RankText, name, points]) Label.Measure(text, others.Rank, readsTags: false);
            foreach (var text in (ReadOnlySpan<string?>)[team, more]) Label.Measure(text ?? "", others.Line, readsTags: false);
        }
    });

    /// <summary>
    /// Fills all elements from Data, which must be set. A negative badge hides the team's picture.
    /// </summary>
    protected void Show(int badge)
    {
        var data = Data!;
        var ((name, team, points, more), place, isMine) = (Words(data), data.Rank, IsMine);
        // Ranks 1 to 3 show a medal in place of the number, so rank 2 takes medals[1]. Any other
        // rank, 0 included, shows its text.
        var hasMedal = place is > 0 and < 4;
        (rankMedal.Active, rank.Active) = (hasMedal, !hasMedal);
        if (hasMedal) rankMedal.Sprite = SpriteCacheHelper.Get(medals[place - 1]);
        // The player's own plate wins over the plates of the first three places. An own line at
        // rank 1 keeps its medal but not the "row-first" plate.
        bg.Sprite = SpriteCacheHelper.Get(isMine ? OwnPlate : hasMedal ? places[place - 1] : Plate);
        var style = isMine ? own : others;
        (rank.Style, title.Style, line.Style, score.Style, detail.Style) = style;
        (rank.Text, title.Text, score.Text, detail.Text) = (data.RankText, name, points, more);
        line.Active = !string.IsNullOrWhiteSpace(team);
        if (line.Active) line.Text = team!;
        // Without a second line the title moves down to 21. With its height of 36 its middle is
        // then at 39, level with the middles of the badge and the rank.
        title.Top = line.Active ? 8 : 21;
        teamBadge.Active = badge >= 0;
        if (badge >= 0) teamBadge.Sprite = ExternalFunctionsDelegate.GetTeamBadgeSprite(badge);
    }

    /// <summary>The picture beside the score. It shows what the score counts.</summary>
    protected virtual string Unit => "star-on";

    protected virtual string Plate => "team_member_list_bg_scale_new";
    protected virtual string OwnPlate => "team_member_you_list_bg_scale_new";

    sealed record Letters(TextStyle Rank, TextStyle Title, TextStyle Line, TextStyle Score, TextStyle Detail)
    {
        public Letters In(Color color) => new(Rank.In(color), Title.In(color), Line.In(color), Score.In(color), Detail.In(color));
    }

    static readonly Letters others = new(
        Rank: TextStyle.Heading.At(29),
        Title: TextStyle.Heading.At(24),
        Line: TextStyle.Body.At(19),
        Score: TextStyle.Heading.At(26),
        Detail: TextStyle.Body.At(19));
    /// <summary>
    /// Static fields are set in the order they are written, so this must stay below both `mine` and
    /// `others`.
    /// </summary>
    static readonly Letters own = others.In(mine);

    /// <summary>Lets the line slide in from below. Lines with a higher `order` start later.</summary>
    public void Rise(int order)
    {
        (body.Position, body.Opacity) = (new(0, -Rises), 0);
        // Each line starts .03 seconds after the one before: order 3 waits .09 seconds and comes
        // to rest after .29.
        body.MoveTo(default, RiseTime).SetDelay(order * After).SetEase(Ease.OutQuad);
        body.FadeTo(1, RiseTime).SetDelay(order * After);
    }

    public override void Release()
    {
        // The animations are stopped before the reset, or they would go on changing the body.
        // Without the reset, a line released halfway through Rise could come back shifted and half
        // transparent.
        Tweens.Current.KillTarget(body);
        (body.Position, body.Opacity) = (default, 1);
        base.Release();
    }

    public void OnPointerClick(PointerEvent e)
    {
        // A line without data or without a team has nothing to visit, and the player's own line
        // doesn't react either.
        if (Data == null || IsMine || string.IsNullOrWhiteSpace(Data.TeamId)) return;
        ExternalFunctionsDelegate.PlayButtonClickSound();
        Object.GetComponentInParentRecursive<ILeaderboardItemClickListener>()?.OnClickLeaderboardItem(Data, bg.WorldPosition);
    }
}

public class LeaderboardPlayerItem : LeaderboardItem
{
    /// <summary>
    /// The pattern requires a user id, so a line without one never counts as the player's own, even
    /// if the helper has no id either.
    /// </summary>
    protected override bool IsMine => Data is TalmorPlayerItemData { UserId: { } id } && id == TorvaneHelper.UserId;

    public override void SetData(TalmorItemData data)
    {
        base.SetData(data);
        // A player without a team passes -1, which hides the badge. Data of another type is stored
        // but not drawn.
        if (data is TalmorPlayerItemData player) Show(player.HasTeam ? player.TeamBadgeIndex : -1);
    }

    [Template("Talmor_LeaderboardPlayerItem")]
    static SceneObject Layout() => Layout(new LeaderboardPlayerItem());
}

/// <summary>
/// Filled and compared just like a player's line; only the plates and the template differ.
/// </summary>
public sealed class LeaderboardFriendItem : LeaderboardPlayerItem
{
    protected override string Plate => "team_member_list_bg_scale";
    protected override string OwnPlate => "team_member_you_list_bg_scale";

    [Template("Talmor_LeaderboardFriendItem")]
    static SceneObject Layout() => Layout(new LeaderboardFriendItem());
}

public sealed class LeaderboardTeamItem : LeaderboardItem
{
    /// <summary>A team's score is the number of levels that its members have cleared together.</summary>
    protected override string Unit => "icon-map";
    /// <summary>
    /// A missing team id on the line gives false, and so does a player who has no team or whose
    /// functions aren't set yet.
    /// </summary>
    protected override bool IsMine => Data?.TeamId is { } id && id == TalmorHelper.ExFunctions?.MyTeamId;

    public override void SetData(TalmorItemData data)
    {
        base.SetData(data);
        if (data is TalmorTeamItemData team) Show(team.TeamBadgeIndex);
    }

    [Template("Talmor_LeaderboardTeamItem")]
    static SceneObject Layout() => Layout(new LeaderboardTeamItem());
}
