/*
 * Draws one member's line in the chest's ranking and passes clicks on it to the list around it.
 * Layout builds the elements once and attaches the row and its RankHolder to them; SetData then
 * fills them for a member and can do so again for another. The member is kept between calls
 * because the click handler needs its id. RankHolder writes the place into the same label that the
 * row styles.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>A member's line: their place, name, trophies and prize.</summary>
public sealed class VantleChestUserListItem : Recycler, IPressable
{
    public const float Width = 568, Height = 84;
    static readonly TextStyle own = TextStyle.Heading.In("#0b4630");

    readonly Image bg = new() { Stretch = true, TakesTouch = false };
    readonly Label rankText = new() { Left = 10, Width = 58, Top = 20, Height = 38 };
    readonly Label memberName =
        new() { Left = 138, Width = 216, Top = 21, Height = 36, Align = Align.Start, ReadsTags = false, Ellipsis = true };
    readonly Label starCount = new() { Left = 406, Width = 66, Top = 21, Height = 36, Align = Align.Start };
    readonly PlayerSign sign = new(42) { Left = 78, Top = 20 };
    readonly Image privateRewardIcon = new() { Top = 0, Width = 48, Height = 48, KeepsAspect = true, TakesTouch = false };
    readonly Label privateRewardCountLabel = new("", TextStyle.Number.At(20)) { Bottom = 0, Width = 66, Height = 26 };
    readonly RankHolder rankHolder;
    /// <summary>
    /// Null until the first SetData.
    /// </summary>
    TeamChestMember? member;

    /// <summary>
    /// Both objects share this label: the row sets its style, and the RankHolder sets its text.
    /// </summary>
    VantleChestUserListItem() => rankHolder = new RankHolder { rankText = rankText };

    [Template(nameof(VantleChestUserListItem))]
    static SceneObject Layout()
    {
        var row = new VantleChestUserListItem();
        return new Element
        {
            Width = Width, Height = Height, TakesTouch = true,
            Children =
            [
                row.bg, row.rankText, row.sign, row.memberName,
                new Image("tab-rank") { Left = 362, Top = 19, Width = 40, Height = 40, TakesTouch = false },
                row.starCount,
                new Element
                {
                    Right = 18, Top = 5, Width = 70, Height = 68,
                    Children = [row.privateRewardIcon, row.privateRewardCountLabel],
                },
            ],
        }.With(row, row.rankHolder);
    }

    /// <param name="index">the member's place, from 0 on</param>
    public void SetData(int index, TeamChestMember teamChestMember)
    {
        member = teamChestMember;
        var teams = Vantle.TeamDBController.Instance;
        // The player's own line gets another background and text style.
        var isOwn = member.UserId == teams.MyData.UId;
        bg.Sprite = SpriteCacheHelper.Get(isOwn ? "list_bg_02" : "list_bg_01");
        rankText.Style = memberName.Style = starCount.Style = (isOwn ? own : TextStyle.Heading).At(26);
        (memberName.Text, starCount.Text) = (member.DisplayName, $"{member.ContributedPointCount}");
        // The leader's mark needs the member in the team data; someone missing there is shown
        // without it.
        sign.Show(member.UserId, teams.TeamData.Members?.GetValueOrDefault(member.UserId)?.Rank == Vantle.MemberRank.Leader);
        // The index starts at 0 and places at 1, so index 0 reads "1". With -1 and false, each
        // place is a plain number, without a limit or a medal.
        rankHolder.Redraw(index + 1, -1, false);
        // Prizes go by place, so the index also picks the prize: index 2 gets the third entry. A
        // member without points gets none, nor does a place beyond the end of the list. Of a prize
        // with several items, the first is shown.
        var prize = member.ContributedPointCount > 0
            ? VantleChestManager.Instance.Progress.PrivateRewardsInfo?.ElementAtOrDefault(index)?.Prizes.First()
            : null;
        // Set either way, so a line that is filled again doesn't keep the last member's prize.
        privateRewardIcon.Parent!.Active = prize != null;
        if (prize is not { } won) return;
        if (GetSpriteName(won.Key) is { } name) privateRewardIcon.Sprite = SpriteCacheHelper.Get(name);
        privateRewardCountLabel.Text = $"x{won.Value}";
    }

    /// <summary>
    /// Asks with int.MaxValue in place of a real count, whereas the views of a box pass the item's
    /// own count.
    /// </summary>
    public static string? GetSpriteName(string name) => VantleChestManager.GetSpriteName(new(RewardType.COUNT, name, int.MaxValue));

    public void OnPointerClick(PointerEvent e)
    {
        // The click goes to the nearest listener found among the parents. Nothing happens if the
        // team data doesn't have this member.
        if (Vantle.TeamDBController.Instance.TeamData.Members?.GetValueOrDefault(member?.UserId ?? "") is { } known)
            Object.GetComponentInParentRecursive<ITeamMemberClickListener>()?.OnClickTeamMember(known, bg.WorldPosition);
    }
}

/// <summary>Shows a place as a text or a medal.</summary>
public sealed class RankHolder : Component
{
    // The number that the first place's medal has among the pictures for texts.
    const int FirstMedal = 7;
    /// <summary>
    /// Redraw tries its cases in order: place 0 gives "-"; place 2 with medals gives sprite 2 + 7 -
    /// 1 = 8; place 120 with a max of 100 gives "100+".
    /// </summary>
    public required Label rankText { get; init; }

    /// <param name="max">places after this one are shown as "max+"; -1 shows them all</param>
    public void Redraw(int rank, int max, bool showMedal) =>
        rankText.Text = rank < 1 ? "-"
            : showMedal && rank <= 3 ? $"<sprite={rank + FirstMedal - 1}>"
            : max == -1 || max >= rank ? $"{rank}"
            : $"{max}+";
}
