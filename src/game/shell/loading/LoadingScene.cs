using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell.Loading;

/// <summary>One step of loading. `Text` is shown while it runs, and `Weight` is its share of the progress bar.</summary>
public sealed record LoadingStep(string Text, Func<Task> Run, float Weight = 1)
{
    /// <summary>Whether the game can be played if the step fails.</summary>
    public bool IsOptional { get; init; }

    /// <summary>Whether the step may take any time, as it waits for the player.</summary>
    public bool IsPatient { get; init; }
}

/// <summary>The scene that the player sees first: the game's logo, Glint and a progress bar.</summary>
public sealed partial class LoadingScene : Component
{
    static readonly TimeSpan longest = TimeSpan.FromSeconds(20);

    int shownPercent = -1;

    public required ProgressBar Bar { get; init; }
    public required Label Percent { get; init; }
    public required Label Status { get; init; }
    public required Glint Host { get; init; }

    /// <summary>From 0 to 1. The bar glides there and never goes back.</summary>
    public float Progress { get; set; }

    /// <summary>The line below the progress bar, which says what is being done.</summary>
    public string Text { get => Status.Text; set => Status.Text = value; }

    /// <summary>Runs all steps in their order. Completes once the progress bar is full.</summary>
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

    // Runs a step. If a step that isn't optional fails or takes too long, the player can try again or quit.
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

    // Called by `Profile` if the game's version has changed, with the versions of the last start and of this one.
    void OnAppVersionChanged(object versions)
    {
        if (versions is string[] and [var before, var now] && Version.TryParse(before, out var old) && Version.TryParse(now, out var own))
            SorryPopup.CheckNeedShowPopup(old, own);
    }

    /// <summary>The music that starts here goes on in the lobby.</summary>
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
