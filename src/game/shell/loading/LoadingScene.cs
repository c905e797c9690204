using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell.Loading;

/// One thing to be done before the game can be played, and how it's called in the meantime.
public sealed record LoadingStep(string Text, Func<Task> Run, float Weight = 1)
{
    /// The game can be played without it.
    public bool IsOptional { get; init; }

    /// It waits for the player, who takes his time.
    public bool IsPatient { get; init; }
}

/// The first picture of the game: its name, its host, and how far everything is.
public sealed partial class LoadingScene : Component
{
    static readonly TimeSpan longest = TimeSpan.FromSeconds(20);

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
            await Do(step);
            done += step.Weight;
            Progress = done / whole;
        }
        await Wait.Until(() => Bar.Value >= 1);
        Host.Mood = GlintMood.Happy;
    }

    /// A step that fails never leaves the player before a bar that stands still.
    static async Task Do(LoadingStep step)
    {
        while (true)
        {
            try
            {
                await step.Run().WaitAsync(step.IsPatient ? Timeout.InfiniteTimeSpan : longest);
                return;
            }
            catch (Exception e) when (!World.Current.IsEnding)
            {
                Log.Exception(e);
                if (step.IsOptional) return;
                var answer = new TaskCompletionSource<bool>();
                const string question = "The game can't start.\nDo you want to try again?";
                Phone.Current.ShowAlert("Something went wrong", question, "Try again", "Quit", answer.SetResult);
                if (await answer.Task) continue;
                Phone.Current.Leave();
                return;
            }
        }
    }

    /// Told by the platform, with the version of the last start and this one's.
    void OnAppVersionChanged(object versions)
    {
        if (versions is string[] and [var before, var now] && Version.TryParse(before, out var old) && Version.TryParse(now, out var own))
            SorryPopup.CheckNeedShowPopup(old, own);
    }

    /// The lobby goes on with the same tune.
    protected override void OnEnable() => LevelPage.PlayBGM();

    protected override void OnUpdate()
    {
        if (Bar.Value >= Progress) return;
        Bar.Value = Math.Min(Progress, Bar.Value + Math.Max((Progress - Bar.Value) * .5f, .04f));
        var percent = (int)(Bar.Value * 100);
        if (percent == shownPercent) return;
        shownPercent = percent;
        Percent.Text = $"{percent}%";
    }
}
