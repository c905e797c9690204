using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Session.Popups;

public enum ClearResult
{
    Close = 1,

    /// The next level's goals are shown already.
    NextLevel = 2,
    ClickNextButClose = 3,
    Replay = 4,
}

/// What a won level was worth, as it stood before it was saved.
public readonly record struct ClearInfo(Level level, int prevGrade, int currGrade, int score, int levelNumber, bool isMasterLevel, int masterLevelNumber);

/// The level is won: stars, score and the way to the next chest, one after the other.
public sealed partial class ClearPopup : Popup<ClearPopup, ClearInfo, ClearResult>
{
    const float TallPage = 500, ShortPage = 360;
    ClearInfo info => Question;
    (int Passed, int Goal) episode;
    bool isClick;

    protected override string EnterSound => "clear";

    protected override void Enter()
    {
        isClick = false;
        title.Show(info.level, info.isMasterLevel ? $"Master {info.masterLevelNumber + 1}" : $"Level {info.levelNumber}", "ribbon-clear");
        scoreText.Text = "0";
        nextButton.Text = info.level.Next != null ? "Next" : "Close";
        nextButton.Active = closeButton.Active = false;
        SetRewardGauge();
        for (var i = 0; i < stars.Length; i++) stars[i].Sprite = Sprites.Find(i < info.prevGrade ? "star-on" : "star-off");
        Flow.Run(this, ProcessMainDisplayProgress);
        ClearInfoLogHelper.OnEndGame(true, info.currGrade, info.score, GameEndReason.WIN);
        ConnectionStepLogHelper.SendClearLevel(info.levelNumber);
    }

    async Task ProcessMainDisplayProgress()
    {
        _ = TweenVerbs.Count(0, info.score, n => scoreText.Text = n.ToString("#,###0", CultureInfo.CurrentCulture), .9, scoreText).SetEase(Ease.OutQuad);
        await PlayStarEffect();
        await FillRewardGauge();
        Appear(nextButton);
        Appear(closeButton);
    }

    static void Appear(Element button)
    {
        button.Active = true;
        button.Scale = new(.6f);
        button.ScaleTo(1, .25).SetEase(Ease.OutBack);
    }

    /// The more new stars, the faster each of them lands.
    async Task PlayStarEffect()
    {
        var seconds = .6 - .1 * (info.currGrade - info.prevGrade);
        await Wait.Seconds(.5);
        for (var i = info.prevGrade; i < info.currGrade; i++)
        {
            var star = stars[i];
            star.Sprite = Sprites.Find("star-on");
            (star.Scale, star.Opacity) = (new(6), 0);
            _ = star.FadeTo(1, seconds).SetEase(Ease.InCubic);
            await star.ScaleTo(1, seconds).SetEase(Ease.InQuart);
            VoskSoundHelper.Play($"starAchieved{i + 1}");
            starEffects[i].Play();
            _ = star.PunchScale(new(.15f), .3, 6);
        }
        firework.Play();
    }

    // ---- The way to the next chest ----

    static RewardData rewards => RewardData.Instance;
    int number => info.level.GlobalIndex;

    void SetRewardGauge()
    {
        gaugeRoot.Active = !info.isMasterLevel && !info.level.record.GainedReward && rewards.GetEpisodeRewardLevelIndex(number) >= 0;
        page.Height = gaugeRoot.Active ? TallPage : ShortPage;
        if (!gaugeRoot.Active) return;
        // Taken before a chest is opened: afterwards the next stretch counts.
        episode = (rewards.GetEpisodeRestLevel(number), rewards.GetEpisodeGoalLevel(number));
        Show((episode.Passed < 1 ? episode.Goal : episode.Passed) - 1);
        gauge.Value = ((episode.Passed < 1 ? episode.Goal : episode.Passed) - 1f) / episode.Goal;
    }

    void Show(int levels) => gaugeText.Text = $"{levels}/{episode.Goal}";

    async Task FillRewardGauge()
    {
        if (!gaugeRoot.Active) return;
        await Wait.Seconds(.3);
        var isFull = episode.Passed == 0;
        await TweenVerbs.Value(() => gauge.Value, v => gauge.Value = v, isFull ? 1 : episode.Passed / (float)episode.Goal, isFull ? .2 : .5, gauge).SetEase(Ease.Linear);
        Show(isFull ? episode.Goal : episode.Passed);
        if (!isFull) return;
        await Wait.Seconds(.5);
        await RewardGetPopup.Ask(number);
        gaugeRoot.Active = false;
        page.Height = ShortPage;
    }

    // ---- Going on ----

    void OnClickNext()
    {
        if (isClick || PopupManager.IsChanging) return;
        isClick = true;
        if (info.level.Next == null && !MasterData.IsMaster)
        {
            LeaveFor(ClearResult.ClickNextButClose);
            return;
        }
        var (level, grade) = (info.level, info.currGrade);
        Flow.Run(async () =>
        {
            if (await ReadyPopup.AskLater(ReadyPopup.ParameterAfter(level)) is not { nextPlay: true }) PageManager.Change("LevelPage", new LevelPage.Parameter(grade, level, false));
        });
        Answer(ClearResult.NextLevel);
    }

    public override void OnEscape()
    {
        if (nextButton.Active && CanEscape()) OnClickClose();
    }

    /// The lobby follows.
    void LeaveFor(ClearResult result)
    {
        if (Object.Get<ScaleAnimation>() is { } animation) animation._outCurtainAlpha = 1;
        Answer(result);
    }

    public override void OnClickClose()
    {
        if (isClick) return;
        isClick = true;
        LeaveFor(ClearResult.Close);
    }

    public override void OnWillLeave()
    {
        base.OnWillLeave();
        firework.Stop();
    }
}
