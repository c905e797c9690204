using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Session.Play;

/// The score as a bar, with a star at each of the level's three marks.
public sealed class ScoreProgressUi : Component
{
    public const float StarSize = 42;
    const float Least = .2f;
    static GameManager GM => GorvUtils.GM;
    readonly bool[] isAchievedScores = new bool[3];

    public required ProgressBar slider { get; init; }
    public required Image[] stars { get; init; }
    public required Label devScoreText { get; init; }

    static int[] Marks => GM.Definition.scoreToReach is { Length: >= 3 } marks ? marks : [1, 2, 3];

    protected override void OnEnable()
    {
        GorvRelay.OnGameReady += OnGameReady;
        GorvRelay.OnChangeScore += OnChangeScore;
        GorvRelay.OnAchieveStar += OnAchieveStar;
    }

    protected override void OnDisable()
    {
        GorvRelay.OnGameReady -= OnGameReady;
        GorvRelay.OnChangeScore -= OnChangeScore;
        GorvRelay.OnAchieveStar -= OnAchieveStar;
    }

    public void OnGameReady()
    {
        Array.Clear(isAchievedScores);
        var marks = Marks;
        var length = slider.Size.X;
        var right = float.MaxValue;
        for (var i = stars.Length - 1; i >= 0; i--)
        {
            // Stars whose marks lie close together stand side by side.
            right = Math.Min(length * marks[i] / Math.Max(1, marks[2]) - 6, right - StarSize * 1.05f);
            stars[i].AnchoredPosition = new(right, 0);
            stars[i].Sprite = Sprites.Find("star-off");
        }
        slider.Value = 0;
        devScoreText.Active = Platform.Profile.IsEnableCheat;
        devScoreText.Text = "0";
    }

    void OnChangeScore(long score)
    {
        if (GM.State == GORV_GAMESTATE.OVER) return;
        var ratio = Math.Clamp(score / (float)Math.Max(1, Marks[2]), 0, 1);
        devScoreText.Text = score.ToString();
        var shown = ratio > 0 ? Math.Max(ratio, Least) : 0;
        Tweens.Current.KillTarget(slider);
        TweenVerbs.Value(() => slider.Value, v => slider.Value = v, shown, .25, slider).SetEase(Ease.OutQuad);
    }

    void OnAchieveStar(int n)
    {
        if (GM.State == GORV_GAMESTATE.OVER) return;
        for (var i = 0; i < stars.Length; i++)
        {
            if (i >= n || isAchievedScores[i]) continue;
            isAchievedScores[i] = true;
            stars[i].Sprite = Sprites.Find("star-on");
            stars[i].Scale = new(2);
            stars[i].ScaleTo(1, .3).SetEase(Ease.OutBack);
        }
    }
}

/// The moves left. With few left it warns.
public sealed class TimeOrMove : Component
{
    const int WARNING_MOVE_AMOUNT = 5;
    const float WARNING_TIME_AMOUNT = 10;
    static readonly Color normalColor = Color.White, warningColor = new(1, .42f, .42f);
    Sequence? warningSeq;

    public required Label textMesh { get; init; }
    public required Particles warningEffect { get; init; }

    protected override void OnEnable()
    {
        GorvRelay.OnGameReady += OnGameReady;
        GorvRelay.OnChangeRemainMove += OnChangeRemainMove;
        GorvRelay.OnChangeRemainTime += OnChangeRemainTime;
    }

    protected override void OnDisable()
    {
        GorvRelay.OnGameReady -= OnGameReady;
        GorvRelay.OnChangeRemainMove -= OnChangeRemainMove;
        GorvRelay.OnChangeRemainTime -= OnChangeRemainTime;
        StopWarningEffect();
    }

    public void OnGameReady()
    {
        if (GorvUtils.GM.Definition.isMaxMovesGame) textMesh.Text = GorvUtils.GM.AllowedMoves.ToString();
        else Platform.Debugger.Debug("Error : Unknown Type Game.");
        StopWarningEffect();
    }

    void OnChangeRemainMove(int remainMove)
    {
        textMesh.Text = Math.Max(0, remainMove).ToString();
        if (remainMove is >= 1 and <= WARNING_MOVE_AMOUNT && GorvUtils.GM.State != GORV_GAMESTATE.BONUS) StartWarningEffect();
        else
        {
            AnimateGain(textMesh);
            StopWarningEffect();
        }
    }

    void OnChangeRemainTime(float remainTime)
    {
        textMesh.Text = Math.Max(0, (int)remainTime).ToString();
        if (remainTime is > 0 and <= WARNING_TIME_AMOUNT) StartWarningEffect();
        else StopWarningEffect();
    }

    static void AnimateGain(SceneObject go)
    {
        Tweens.Current.CompleteTarget(go);
        go.ScaleTo(1.2f, .14).SetLoops(2, LoopKind.BackAndForth).SetEase(Ease.InOutQuad);
    }

    void StartWarningEffect()
    {
        StopWarningEffect();
        AnimateGain(textMesh);
        var part = 0f;
        warningSeq = TweenVerbs.Sequence(this)
            .Append(TweenVerbs.Value(() => part, v => textMesh.Tint = Color.Lerp(normalColor, warningColor, Math.Clamp(part = v, 0, 1)), 1, .35).SetEase(Ease.OutBack))
            .AppendInterval(.1);
        warningSeq.SetLoops(-1, LoopKind.BackAndForth);
        if (!warningEffect.IsPlaying) warningEffect.Play();
    }

    void StopWarningEffect()
    {
        warningSeq?.Kill();
        warningSeq = null;
        textMesh.Tint = normalColor;
        warningEffect.Stop();
    }
}
