/*
 * Shows teams in a pooled list, either as suggestions or as the results of a search by name.
 * TeamsUI holds the shared state: the Teams array behind the rows and at most one loading routine.
 * New answers go through Show, which swaps Teams and redraws, while a failed request leaves the
 * former teams in place. TeamListUI loads whenever it's enabled; TeamSearchUI loads on request and
 * covers an empty list with a suggestion. Clicks on rows arrive at OnClickTeamButton, which opens
 * the team's popup.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A list of teams that can be looked at, and joined.</summary>
public abstract class TeamsUI : TeamUIBase, ITeamButtonListener
{
    const int Most = 100;
    protected const string Pending = "Your request is pending for approval";

    /// <summary>
    /// Rows are filled by index from Teams at the time they're drawn, so the count given to the
    /// list must not exceed Teams.Count.
    /// </summary>
    readonly PooledList<TeamListItem> list;
    Routine? loading;

    protected TeamsUI() => list = new("Vantle_TeamListItem", new(576, TeamListItem.Height), (row, i) => row.SetData(Teams[i]))
    {
        Left = 0, Right = 0, Top = 0, Bottom = 0, spacing = new(0, 6), contentBottomPadding = 8,
        Name = "Teams",
    };

    protected TableView tableView => list;
    protected IReadOnlyList<Team> Teams { get; private set; } = [];
    protected abstract string Origin { get; }

    protected void Show(IReadOnlyList<Team> teams, bool fromTop)
    {
        // Teams has to change before the list is drawn, because the row callback reads it.
        Teams = teams;
        list.Show(teams.Count, fromTop);
    }

    /// <summary>Loads the list. Until the service has answered, the teams known from before are shown.</summary>
    protected void StartLoading(Action? loaded = null)
    {
        // Ends a load that is still running, so that two answers can't compete for the list.
        StopLoading();
        list.Show(Teams.Count);
        loading = StartRoutine(Load(loaded));
    }

    protected void StopLoading()
    {
        loading?.Stop();
        loading = null;
    }

    /// <summary>
    /// Waits frame by frame, first for the team data to be valid, then for the request. On failure
    /// the old teams stay, but `loaded` is still called, so callers must check Teams themselves.
    /// </summary>
    IEnumerator<object?> Load(Action? loaded)
    {
        while (!teams.IsTeamDBValid) yield return null;
        var asked = teams.GetTeamListAsync(null, Most, false);
        while (!asked.IsCompleted) yield return null;
        // Read before Show replaces Teams: a first fill starts at the top, while a reload passes
        // false for fromTop.
        var isNew = Teams.Count == 0;
        if (asked is { IsCompletedSuccessfully: true, Result: { error: DBErrorCode.None } answer }) Show(answer.data.Teams, isNew);
        loaded?.Invoke();
    }

    public override void Abandon()
    {
        // Teams itself is kept, so the rows can be filled again later without a new request.
        StopLoading();
        list.ClearAllCells();
    }

    public virtual void OnClickTeamButton(string teamId) => TeamInfoPopup.OpenPopup(teamId, Origin, result =>
    {
        // The popup may have changed which teams are pending, and filling the rows again updates
        // their buttons. The page can be gone by the time the popup answers, hence the check.
        if (Object.IsActive) list.Show(Teams.Count);
        if (result is TeamInfoPopup.JOIN_TYPE.PENDING) MessageBoxAnim.Show(Pending);
    });
}

/// <summary>Teams that the player could join.</summary>
public sealed class TeamListUI : TeamsUI
{
    protected override string Origin => "ByTeams";

    public override Element Tree() => new Element { Name = "JoinView", Children = [tableView] }.With(this);

    protected override void OnEnable() => StartLoading();

    public override void Redraw()
    {
        // An active page loads directly; an inactive one is switched on and leaves the loading to
        // OnEnable.
        if (Object.IsActive) StartLoading();
        else Object.Active = true;
    }

    public override void OnClickTeamButton(string teamId)
    {
        // The button of a pending row is off, but a click on the row itself still gets here, and
        // is answered with the message instead of the popup.
        if (teams.IsPendingTeamId(teamId)) MessageBoxAnim.Show(Pending);
        else base.OnClickTeamButton(teamId);
    }
}

/// <summary>Searches teams by name. What was found stays while the player looks at one after another.</summary>
public sealed class TeamSearchUI : TeamsUI
{
    /// <summary>
    /// Least counts the trimmed text: " ab " has two characters left and is refused, "abc" is
    /// searched.
    /// </summary>
    const int Least = 3, Most = 100;
    const string Question = "Who are you looking for?";

    readonly TextField searchText = new()
    {
        Left = 4, Top = 12, Width = 488, Height = 76,
        Limit = 20, SelectsAll = true, KeepsFocus = true, Placeholder = "Team name", Name = "SearchText",
    };
    readonly IconButton searchButton = new("icon-search", 76) { Right = 6, Top = 12, Name = "Search", Sound = "vantle_button_click" };
    readonly Button showButton = new("Show teams", ButtonStyle.Secondary)
    {
        Y = -168, Width = 250, Height = 76,
        TextSize = 29, Name = "ShowTeams", Sound = "vantle_button_click",
    };
    readonly Label question = new(Question, TextStyle.Heading.At(30)) { Y = -40, Width = 480 };
    /// <summary>
    /// Created in Tree, which must therefore run before OnEnable or Suggest.
    /// </summary>
    Element suggestion = null!;

    protected override string Origin => "BySearch";

    public override Element Tree()
    {
        // Editing can end for other reasons than the enter key, and those must not start a search.
        searchText.Ended = (_, why) => { if (why == EditEnd.Entered) OnClickSearch(); };
        searchButton.Clicked = OnClickSearch;
        // Fills this page with the general list instead of a search. If that brings no teams, the
        // question appears again.
        showButton.Clicked = () => StartLoading(() => Suggest(Question));
        // Leaves room for the search field, which ends at 12 + 76 = 88.
        tableView.Top = 100;
        suggestion = new Element
        {
            Left = 0, Right = 0, Top = 88, Bottom = 0, Name = "Suggestion",
            Children =
            [
                new Glint(170) { Y = 96 },
                question,
                new Label("See teams that have room for you", TextStyle.Body.At(23)) { Y = -84, Width = 480 }, showButton,
            ],
        };
        return new Element { Name = "SearchView", Children = [tableView, suggestion, searchText, searchButton] }.With(this);
    }

    protected override void OnEnable()
    {
        Show(Teams, false);
        // Passes the present words back, so a "no team" text from the last search survives leaving
        // the page.
        Suggest(question.Text);
        // With results on the page, the player may want to look at another one instead of typing.
        if (Teams.Count == 0) searchText.Focus();
    }

    /// <summary>
    /// Visibility depends on Teams, so call this after Show.
    /// </summary>
    void Suggest(string words) => (suggestion.Active, question.Text) = (Teams.Count == 0, words);

    void OnClickSearch()
    {
        var wanted = searchText.Text.Trim();
        if (wanted.Length < Least)
        {
            MessageBoxAnim.Show("At least three characters needed!");
            searchText.Focus();
        }
        else Flow.Run(this, () => Search(wanted));
    }

    async Task Search(string wanted)
    {
        // A general list that is still loading would otherwise replace the search results when it
        // arrives.
        StopLoading();
        var (error, found) = await Loading.While(() => teams.SearchTeamAsync(wanted, null, Most));
        // An error leaves earlier results and the suggestion as they were.
        if (error != DBErrorCode.None)
        {
            MessageBoxAnim.Tell(error);
            return;
        }
        Show(found.Teams, true);
        Suggest("No team has that name");
        if (Teams.Count == 0) MessageBoxAnim.Show("No Results!");
    }

    /// <summary>Called when the player's own data has changed. That doesn't change what was found.</summary>
    public override void Redraw() => Show(Teams, false);
}
