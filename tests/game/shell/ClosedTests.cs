using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season.Puzzle;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Tests.Account;
using static Glintmoor.Game.Tests.Account.Households;

namespace Glintmoor.Game.Tests.Shell;

/// Realtime teams with chest and rush, the older puzzle and the log of offers are whole, but no player meets them.
public sealed class ClosedTests : IDisposable
{
    readonly Households games = new();
    readonly List<string> heard = [];

    public void Dispose() => games.Dispose();

    sealed class Ear(List<string> heard) : ITeamChestDelegate, ITeamRushDelegate, IAnalyticsTemplate
    {
        readonly AnalyticsHelper usual = new();

        public void OnManagerCreated() => heard.Add("a manager");
        public void OnManagerDestroyed() { }
        public void OnTeamChestInfoChanged(TeamChestState state, TeamChest chest) => heard.Add("a chest");
        public void OnTeamRushInfoChanged(TeamRushState state, TeamRushInfo info) => heard.Add("a rush");

        public void LogEvent(string logName, params string[] parameters)
        {
            if (logName == Constants.ChanceInfoEventName) heard.Add("an offer");
            usual.LogEvent(logName, parameters);
        }
    }

    [Fact]
    public void Nobody_meets_what_is_closed()
    {
        var ear = new Ear(heard);
        using var world = games.Open("ada",
            before: () => (TeamChestManager.Delegate, TeamRushManager.Delegate, LogHelper.analyticsTemplate) = (ear, ear, ear));
        void Look() => world.Run(() =>
        {
            if (JigsawPuzzleHelper.IsInitialized) heard.Add("a puzzle");
            if (world.Root.GetInChildren<BaseJigsawPuzzleBehaviour>(true) != null
                    || world.Root.GetInChildren<TryTimer>(true) != null
                    || world.Root.GetInChildren<TryMore>(true) != null)
                heard.Add("an object");
            if (PopupHelper.IsPopupOpen(nameof(JigsawPuzzleInfoPopup))) heard.Add("a popup");
        });
        Until(world, static () => IsIn("PlayPage")
            && GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY }
            && TeamDBController.Instance.IsMyUserExist());
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            foreach (var level in DataManager.BaseTheme.levels.Take(40)) level.record.Cleared = true;
            GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3);
        });
        Until(world, static () => PopupManager.CurrentPopup is ClearPopup);
        Press(world, "Close");
        Until(world, static () => IsIn("LevelPage"));
        for (var seconds = 0; seconds < 20; seconds++)
        {
            world.Tick(60);
            Look();
            world.Run(static () => { if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose(); });
        }
        world.Run(static () => LevelChoice.Open(new(DataManager.BaseTheme, DataManager.BaseTheme.levels[40], GameMode.Default)));
        Until(world, static () => PopupHelper.IsPopupOpen(nameof(ReadyPopup)) && !PopupManager.IsChanging);
        Look();
        Assert.Empty(heard.Distinct());
        Assert.False(world.Run(static () => TeamDBController.Instance.HasTeam()));
    }
}
