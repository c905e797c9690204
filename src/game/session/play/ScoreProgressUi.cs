using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Session.Play;

/// <summary>The score as a bar, with a star at each of the level's three marks. Both stand on one scale: a star lights as the bar reaches it.</summary>
public sealed class ScoreProgressUi : Component
{
    public const float StarSize = 42;
    static GameManager GM => GorvUtils.GM;

    // How far the bar is filled at each mark.
    readonly float[] stops = new float[3];
    int earned, lit;

    public required ProgressBar slider { get; init; }
    public required Image[] stars { get; init; }
    public required Image glint { get; init; }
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
        Tweens.Current.KillTarget(slider);
        (earned, lit) = (0, 0);
        var marks = Marks;
        var room = StarSize * 1.05f / (slider.TipAt(1) - slider.TipAt(0));
        for (var i = stars.Length - 1; i >= 0; i--)
        {
            // Stars whose marks lie close together stand side by side.
            stops[i] = i == 2 ? 1 : Math.Min(marks[i] / (float)Math.Max(1, marks[2]), stops[i + 1] - room);
            stars[i].AnchoredPosition = new(slider.TipAt(stops[i]), 0);
            stars[i].Sprite = Sprites.Find("star-off");
        }
        Fill(0);
        devScoreText.Active = Platform.Profile.IsEnableCheat;
        devScoreText.Text = "0";
    }

    // Between two stars the bar grows evenly.
    float PartOf(long score)
    {
        var (mark, stop) = (0, 0f);
        for (var i = 0; i < stops.Length; i++)
        {
            var next = Marks[i];
            if (score < next) return stop + (stops[i] - stop) * (score - mark) / (next - mark);
            (mark, stop) = (next, stops[i]);
        }
        return 1;
    }

    void OnChangeScore(long score)
    {
        if (GM.State == GORV_GAMESTATE.OVER) return;
        devScoreText.Text = score.ToString();
        Tweens.Current.KillTarget(slider);
        TweenVerbs.Value(() => slider.Value, Fill, PartOf(Math.Max(0, score)), .25, slider).SetEase(Ease.OutQuad);
        Gleam();
    }

    void Fill(float part)
    {
        const float rounding = 1e-4f;
        slider.Value = part;
        glint.AnchoredPosition = new(slider.TipAt(part) - 8, 0);
        for (; lit < earned && part >= stops[lit] - rounding; lit++)
        {
            var star = stars[lit];
            star.Sprite = Sprites.Find("star-on");
            star.Scale = new(2);
            star.ScaleTo(1, .3).SetEase(Ease.OutBack);
        }
    }

    // A light on the tip of the bar for every gain.
    void Gleam()
    {
        Tweens.Current.KillTarget(glint);
        (glint.Opacity, glint.Scale, glint.Rotation) = (1, new(.5f), 0);
        glint.ScaleTo(1.2f, .18).SetEase(Ease.OutQuad);
        glint.RotateTo(45, .5);
        glint.FadeTo(0, .5).SetEase(Ease.InQuad);
    }

    void OnAchieveStar(int n)
    {
        if (GM.State == GORV_GAMESTATE.OVER) return;
        earned = Math.Max(earned, Math.Min(n, stars.Length));
        Fill(slider.Value);
    }
}

/// <summary>Shows how many moves are left, and warns when there are few.</summary>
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
            Mission.Pulse(textMesh, 1.2f);
            StopWarningEffect();
        }
    }

    void OnChangeRemainTime(float remainTime)
    {
        textMesh.Text = Math.Max(0, (int)remainTime).ToString();
        if (remainTime is > 0 and <= WARNING_TIME_AMOUNT) StartWarningEffect();
        else StopWarningEffect();
    }

    void StartWarningEffect()
    {
        Mission.Pulse(textMesh, 1.2f);
        if (warningSeq != null) return;
        var part = 0f;
        void Warm(float now) => textMesh.Tint = Color.Lerp(normalColor, warningColor, Math.Clamp(part = now, 0, 1));
        warningSeq = TweenVerbs.Sequence(this)
            .Append(TweenVerbs.Value(() => part, Warm, 1, .35).SetEase(Ease.OutBack))
            .AppendInterval(.1);
        warningSeq.SetLoops(-1, LoopKind.BackAndForth);
        warningEffect.Play();
    }

    void StopWarningEffect()
    {
        warningSeq?.Kill();
        warningSeq = null;
        textMesh.Tint = normalColor;
        warningEffect.Stop();
    }
}
