using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell.Loading;

/// One thing to be done before the game can be played, and how it's called in the meantime.
public sealed record LoadingStep(string Text, Func<Task> Run, float Weight = 1);

/// The first picture of the game: its name, its host, and how far everything is.
public sealed partial class LoadingScene : Component
{
    const string Music = "intro_bgm";

    readonly SoundPlayer music = new() { Loop = true, Volume = .8f };
    int shownPercent = -1;

    public required ProgressBar Bar { get; init; }
    public required Label Percent { get; init; }
    public required Label Status { get; init; }
    public required Glint Host { get; init; }

    /// From 0 to 1. The bar glides there and never goes back.
    public float Progress { get; set; }

    /// What is being done.
    public string Text { get => Status.Text; set => Status.Text = value; }

    /// Does all steps in their order; goes on when the bar has arrived at its end.
    public async Task Load(IReadOnlyList<LoadingStep> steps)
    {
        var whole = steps.Sum(s => s.Weight);
        var done = 0f;
        foreach (var step in steps)
        {
            Text = step.Text;
            await step.Run();
            done += step.Weight;
            Progress = done / whole;
        }
        await Wait.Until(() => Bar.Value >= 1);
        Host.Mood = GlintMood.Happy;
    }

    protected override void OnEnable()
    {
        music.Clip = SoundClip.Find(Music);
        music.Play();
    }

    protected override void OnDisable() => music.Stop();

    protected override void OnUpdate()
    {
        if (Bar.Value >= Progress) return;
        Bar.Value = Math.Min(Progress, Bar.Value + Math.Clamp((Progress - Bar.Value) * .08f, .002f, .02f));
        var percent = (int)(Bar.Value * 100);
        if (percent == shownPercent) return;
        shownPercent = percent;
        Percent.Text = $"{percent}%";
    }
}
