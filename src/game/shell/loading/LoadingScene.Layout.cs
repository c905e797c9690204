using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell.Loading;

partial class LoadingScene
{
    [Template("LoadingScene")]
    static SceneObject Layout() => new Canvas
    {
        Children =
        [
            new Image("bg-loading") { TakesTouch = false },
            new Image("logo") { Top = 140 },
            new ProgressBar { Bottom = 106, Width = 440 }.Into(out var bar),
            new Label("Loading", TextStyle.Label) { Bottom = 66 }.Into(out var status),
        ],
    }.With(new LoadingScene { Bar = bar, Status = status });
}
