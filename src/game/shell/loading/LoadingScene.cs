using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell.Loading;

/// The first picture of the game: name, host and progress, until everything is ready.
public sealed partial class LoadingScene : Component
{
    public required ProgressBar Bar { get; init; }
    public required Label Status { get; init; }

    /// From 0 to 1; the bar glides there.
    public float Progress { get; set; }

    protected override void OnUpdate()
    {
        if (Bar.Value < Progress) Bar.Value = Math.Min(Progress, Bar.Value + Math.Max(.002f, (Progress - Bar.Value) * .12f));
    }
}
