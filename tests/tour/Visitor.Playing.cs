using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Services.Chests;
using Glintmoor.Services.Rankings;

namespace Glintmoor.Tour;

/// <summary>What players do all day, with the same names as in `WholeGame`.</summary>
partial class Visitor
{
    /// <summary>
    /// Brings a player with this many levels cleared to the lobby, where they may be greeted. Season pass, event and races have greeted
    /// them before, unless the arguments say otherwise. They have just left the first level, which counts as a loss.
    /// </summary>
    public void InLobby(int levels, bool isNewDay = false, bool knowsEvent = true, bool knowsRaces = true)
    {
        Robot.InLevel(this);
        WaitFor(static () => ServerTime.Instance.State == ServerTimeState.Valid);
        Run(() =>
        {
            // The player has been here today, so the day itself brings no popup.
            if (!isNewDay)
            {
                GlintmoorDailyRewardV2.MarkTodayReward(1, false);
                CollectionSystem.Instance.SaveCollectionPopupOpenDate();
            }
            Clear(levels);
            var season = Season.At(World.Current.Clock.Now);
            if (knowsRaces) KeldorRaceEnterPopup.KeldorRaceEnterPopupSeasonId = $"{season.Ranking}-{season.Number}";
            if (knowsRaces) VantleChestTutorialPopup.VantleChestPopupSeasonId = Week.At(World.Current.Clock.Now).Id;
            if (levels < PremiumPassManager.UnlockLevel) return;
            PremiumPassManager.Instance.Init();
            PremiumPassManager.Instance.Open();
            PremiumPassManager.IsNotified = true;
            if (!knowsEvent) return;
            new SaveToPrefsPolicy().Save(new() { EventOpenedToUser = true });
            _ = NewSeasonEventManager.Instance.InitAsync();
        });
        GiveUp();
        Wait(1.5);
    }

    /// <summary>Clears this many levels, as if the player had won them.</summary>
    public void Clear(int levels) => Run(() =>
    {
        foreach (var level in DataManager.BaseTheme.levels.Take(levels))
        {
            (level.record.Cleared, level.record.Played, level.record.Grade) = (true, true, 1 + level.Index % 3);
            level.SaveContext();
        }
    });

    /// <summary>Goes back to the lobby, and closes popups until no more come.</summary>
    public void Rest()
    {
        GiveUp();
        // After one popup has closed, the next may come a moment later.
        for (var (i, quiet) = (0, 0); i < 20 && quiet < 2; i++)
        {
            var isGreeted = Run(static () => PopupManager.CurrentPopup != null);
            quiet = isGreeted ? 0 : quiet + 1;
            if (isGreeted) Press(Key.Escape);
            Wait(1);
        }
    }

    /// <summary>Answers the question for a name, which comes when the player joins a race against others.</summary>
    public void TellName(string name)
    {
        UntilAt(nameof(ChangeNamePopup));
        Wait(.3);
        Type(name);
        Press("OK");
        Press("Confirm", 1);
    }

    /// <summary>Goes straight into a level, and skips its lesson.</summary>
    public void Enter(int level)
    {
        Run(() => PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1])));
        UntilAt(nameof(PlayPage));
        new Robot(this).WaitForBoard();
        Run(TutorialOverlay.Deactivate);
    }

    public void Win(int stars = 3) => Run(() => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, stars));

    /// <summary>Ends the level as if no move were left.</summary>
    public void Lose() => Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0));

    /// <summary>
    /// Leaves a level in its middle, or takes no help after a lost one, and
    /// goes back to the lobby. Popups that greet the player there stay open.
    /// </summary>
    public void GiveUp()
    {
        if (Run(static () => PopupManager.CurrentPopup == null && Robot.IsOn(nameof(PlayPage)) && GorvUtils.GM.State == GORV_GAMESTATE.PLAY))
            foreach (var button in new[] { "Pause", "Quit", "Exit" }) Press(button);
        for (var offers = 0; offers < 20; offers++)
        {
            WaitFor(static () => Robot.IsOn(nameof(LevelPage)) || PopupManager.CurrentPopup != null && !PopupManager.IsChanging);
            if (Run(static () => Robot.IsOn(nameof(LevelPage)))) return;
            Press(Key.Escape);
        }
    }

    /// <summary>Moves the clock forward.</summary>
    public void Later(TimeSpan time) => World.Clock.Shift += time;

    /// <summary>Waits until this page is there, or this popup in front.</summary>
    public void UntilAt(string screen, double atMost = 20) => WaitFor(() => Robot.IsOn(screen) || Robot.IsOpen(screen), atMost, screen);

    /// <summary>Runs code in this visitor's game. Everything that reads or changes the game needs it.</summary>
    public T Run<T>(Func<T> ask) => World.Run(ask);
    public void Run(Action act) => World.Run(act);
}
