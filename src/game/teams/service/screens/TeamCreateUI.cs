/*
 * Builds the screen on which a player fills in and founds a team. `TeamEditHolder` owns the input
 * fields and the edited `Team`, while this class adds the button and the checks. A click runs
 * `OnClickCreate`, which looks at the trimmed name, at whether creation is allowed and at whether
 * the player has a user, and then `CreateTeam`, which filters bad words and sends the team.
 * `Trimmed` and `HasBadWord` also serve `TeamEditPopup`.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>The form with which the player founds a team.</summary>
public sealed class TeamCreateUI : TeamUIBase, ITeamEditListener
{
    const int Least = 3, FirstBadges = 45;
    const string Price = "Create      50";

    readonly TeamEditHolder teamEditHolder = new();
    readonly Button createButton =
        new(Price) { Bottom = 18, Width = 340, Height = 96, TextSize = 40, Name = "Create", Sound = "vantle_button_click" };

    public override Element Tree()
    {
        var editor = teamEditHolder.Tree();
        editor.Top = 34;
        // The coin's picture stands in the gap that `Price` leaves for it.
        var (whole, word, number) = (Measure(Price), Measure("Create"), Measure("50"));
        createButton.Add(new Image("coin01") { Width = 48, Height = 48, X = (word - number) / 2, Y = 5, TakesTouch = false });
        createButton.Clicked = () => Flow.Run(OnClickCreate);
        return new Element
        {
            Name = "CreateView",
            Children = [new Image("card") { Stretch = true, TakesTouch = false }, editor, createButton],
        }.With(this);
        float Measure(string text) => Label.Measure(text, TextStyle.Button.At(40)).X;
    }

    protected override void OnStart()
    {
        teamEditHolder.ChooseBadge(World.Effects.Range(0, FirstBadges));
        Redraw();
    }

    public override void Redraw()
    {
        Object.Active = true;
        // This overload keeps the holder's current `teamData`, so a redraw loses neither the badge
        // chosen in `OnStart` nor the edits made since.
        teamEditHolder.Setup(this);
    }

    /// <summary>Does nothing: what the player has typed stays.</summary>
    public override void Abandon() { }
    public void OnChangedTeamName(string str) { }
    public void OnChangedDescription(string str) { }

    async Task OnClickCreate()
    {
        // Works on a trimmed copy, so spaces can't help a name reach `Least`: " ab " counts as two
        // characters.
        var team = Trimmed(teamEditHolder.teamData);
        if (team.Name.Length < Least)
        {
            MessageBoxAnim.Show("Team name should be at least three characters!");
            return;
        }
        if (!teams.GetVantle().BeforeCreateMyTeam(out var failMessage))
        {
            // A refusal without a message still stops the creation, only silently.
            if (!string.IsNullOrWhiteSpace(failMessage)) MessageBoxAnim.Show(failMessage);
            return;
        }
        // The name popup opens only for a player without a user, and an empty answer there ends
        // the attempt.
        if (teams.IsMyUserExist || await InputNamePopup.Ask() != "") await CreateTeam(team);
    }

    internal static Team Trimmed(Team team) => team with { Name = team.Name.Trim(), Description = team.Description.Trim() };

    /// <summary>Whether the name or the description has a bad word. If so, the player is told which.</summary>
    internal static bool HasBadWord(Team team)
    {
        var fault = BadWordFilter.IsContainBadWord(team.Name) ? "name"
            : BadWordFilter.IsContainBadWord(team.Description) ? "description"
            : null;
        if (fault != null) MessageBoxAnim.Show($"Invalid {fault}. Please type another one.");
        return fault != null;
    }

    async Task CreateTeam(Team team)
    {
        if (HasBadWord(team)) return;
        Task<DBResult<Team>> Create() =>
            teams.CreateMyTeamAsync(team.Name, team.Description, team.BadgeIndex, team.MinLevel, team.IsClosed);
        var (error, _) = await Loading.While(Create);
        // The form is reset only after success, so that a player who gets an error can try again
        // with the same input.
        if (error == DBErrorCode.None) teamEditHolder.UpdateInfoToDefault();
        else MessageBoxAnim.Tell(error);
    }
}
