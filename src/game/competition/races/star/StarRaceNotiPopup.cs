/*
 * Announces a star race once to a player whose stars count in it. After a won level, `Step` checks
 * `IsDue`, then `ShowAsync` opens the popup and waits for it to end before the question about a
 * name. `Enter` stores the race's end time in the preferences, and `IsDue` compares that with the
 * current race, so a race with another end time makes the popup due again.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Leagues;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>Tells a player that their new stars have brought them into a race.</summary>
public sealed class StarRaceNotiPopup : Popup<StarRaceNotiPopup>
{
    internal const string StartLevelKey = "StarRace_StartLevel";
    const string LastOpenKey = "StarRace_Noti_LastOpenEndTime";

    readonly Countdown timer = new(TextStyle.Number.At(25));
    readonly FirstPrizes prizes = new() { Top = 404 };

    public static string PopupName => nameof(StarRaceNotiPopup);
    static StarRushManager manager => StarRushManager.Instance;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree() => Page(510, 690, new Ribbon("Star Race"), true,
        new PageRays(top: -120),
        new Image("star-on") { Left = 62, Top = 112, Width = 112, Height = 112, Rotation = 14, TakesTouch = false },
        new Image("star-on") { Right = 62, Top = 112, Width = 112, Height = 112, Rotation = -14, TakesTouch = false },
        new Image("tab-rank") { Top = 58, Width = 210, Height = 210, TakesTouch = false },
        new Label("You're in the race!\nEach new star lifts you past others,\nand the first ten win a prize.", TextStyle.Heading.At(25))
        {
            Top = 282, Width = 450, Height = 108,
        },
        prizes,
        timer.OnPlate(top: 510, width: 236),
        new Button("Let's go!") { Bottom = 32, Width = 310, Height = 104, TextSize = 46, Name = "GotIt", Clicked = OnClickClose });

    protected override void Enter()
    {
        timer.Show(static () => StarRace.Left);
        // Divided by 1000 as in `IsDue`, or the two values would never match. The division comes
        // before the cast, so 1,700,000,000,000 becomes 1,700,000,000, which fits an int. Without
        // a state, 0 is stored.
        Preferences.SetInt(LastOpenKey, (int)((manager.State?.CurrRushEndTime ?? 0) / 1000));
        // Overwritten at each showing, so it holds the highest played level from when the popup
        // last opened.
        Preferences.SetInt(StartLevelKey, DataManager.PlayedMaxLevel);
        prizes.Show(StarRace.GetRewardByDayOfWeek);
    }

    /// <summary>True if the player's stars count in a race that this popup hasn't announced yet.</summary>
    public static bool IsDue => Reachability.Current.IsReachable
        && StarRace.IsOkLevel
        && manager.CurrStarRush is { } table
        && table.EndTime / 1000 != Preferences.GetInt(LastOpenKey)
        && StarRace.IsStarGettable;

    /// <summary>Shows the popup, and then asks players without a name to choose one.</summary>
    public static async Task ShowAsync()
    {
        await Ask();
        await ChangeNamePopup.AskNameless();
    }

    /// <summary>Shows the popup after a won level, but not when the player enters the lobby.</summary>
    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => Task.FromResult(FlowResult.WorkNothing);

        public async Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter)
        {
            // `IsDue` is checked first, so `Take` isn't called for a popup that wouldn't be shown
            // anyway.
            if (!IsDue || !DailyGreeting.Take()) return FlowResult.WorkNothing;
            await ShowAsync();
            return FlowResult.GoToNext;
        }

        /// <summary>
        /// `&amp;&amp;` binds tighter than `||`: a reward is enough by itself, while a due
        /// announcement counts only as long as `HasAnyPlayed` is false.
        /// </summary>
        public bool ComesBeforeNext(LevelPage.Parameter won) => StarRace.IsRewardable || !StarRace.HasAnyPlayed && IsDue;
    }
}
