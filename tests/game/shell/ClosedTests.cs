/*
 * Plays a whole game through a win, twenty rounds in the lobby and the popup before a level, and
 * fails on any trace of the closed features. Traces come in two ways: Ear hears what the game
 * reports by itself, and Look searches the world for objects and popups when called. Both write to
 * the one list, which must still be empty at the end.
 */
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season.Puzzle;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;

namespace Glintmoor.Game.Tests.Shell;

/// <summary>Realtime teams with chest and rush, the older puzzle and the log of offers are whole, but no player meets them.</summary>
public sealed class ClosedTests
{
    readonly List<string> heard = [];

    sealed class Ear(List<string> heard) : ITeamChestDelegate, ITeamRushDelegate, IAnalyticsTemplate
    {
        readonly AnalyticsHelper usual = new();

        public void OnManagerCreated() => heard.Add("a manager");
        public void OnManagerDestroyed() { }
        public void OnTeamChestInfoChanged(TeamChestState state, TeamChest chest) => heard.Add("a chest");
        public void OnTeamRushInfoChanged(TeamRushState state, TeamRushInfo info) => heard.Add("a rush");

        public void LogEvent(string logName, params string[] parameters)
        {
            // Only this event counts as a trace; it and the others still go on to the usual
            // helper, so listening doesn't silence the log.
            if (logName == Constants.ChanceInfoEventName) heard.Add("an offer");
            usual.LogEvent(logName, parameters);
        }
    }

    [Fact]
    public void Nobody_meets_what_is_closed()
    {
        var ear = new Ear(heard);
        // The ear is set in BeforeStart, because a manager created during the start would
        // otherwise report before anyone listens.
        using var game = new WholeGame
        {
            IsOnline = true,
            BeforeStart = () => (TeamChestManager.Delegate, TeamRushManager.Delegate, LogHelper.analyticsTemplate) = (ear, ear, ear),
        }.Open();
        game.UntilPlayersTurn();
        game.Until(static () => TeamDBController.Instance.IsMyUserExist());
        TutorialOverlay.Deactivate();
        // Clears indexes 0 to 39, so that levels[40], opened below, is the first one after the
        // cleared run.
        foreach (var level in DataManager.BaseTheme.levels.Take(40)) level.record.Cleared = true;
        game.Win();
        game.UntilAt(nameof(ClearPopup));
        game.Press("Close");
        game.UntilAt(nameof(LevelPage));
        for (var seconds = 0; seconds < 20; seconds++)
        {
            game.Tick(60);
            // Looks before SendAway, so that whatever the ticks brought up is noted before that
            // call can change it.
            Look();
            game.SendAway();
        }
        LevelChoice.Open(new(DataManager.BaseTheme, DataManager.BaseTheme.levels[40], GameMode.Default));
        game.UntilAt(nameof(ReadyPopup));
        Look();
        // Distinct keeps a failure short: a trace seen in all twenty rounds is listed once.
        Assert.Empty(heard.Distinct());
        Assert.False(TeamDBController.Instance.HasTeam());

        void Look()
        {
            if (JigsawPuzzleHelper.IsInitialized) heard.Add("a puzzle");
            if (game.World.Root.GetInChildren<BaseJigsawPuzzleBehaviour>(true) != null) heard.Add("a puzzle's object");
            if (game.World.Root.GetInChildren<TryTimer>(true) != null) heard.Add("a timer of tries");
            if (game.World.Root.GetInChildren<TryMore>(true) != null) heard.Add("more tries");
            if (PopupHelper.IsPopupOpen(nameof(JigsawPuzzleInfoPopup))) heard.Add("a popup");
        }
    }
}
