using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell.Loading;

partial class LoadingScene
{
    [Template("LoadingScene")]
    static SceneObject Layout()
    {
        var scene = new Canvas
        {
            Children =
            [
                new Image("bg-loading") { TakesTouch = false }.Into(out var background),
                new Image("cloud02") { Position = new(-980, 250), Opacity = .55f, TakesTouch = false }.Into(out var farCloud),
                new Image("cloud01") { Position = new(-300, 130), Opacity = .75f, TakesTouch = false }.Into(out var nearCloud),
                new Image("logo") { Top = 128, Scale = new(1.12f), TakesTouch = false }.Into(out var logo),
                new Element().Into(out var behind),
                new Glint(210) { Position = new(0, -205) }.Into(out var host),
                new Particles(fireflies) { Position = new(320, 380) }.Into(out var swarm),
                new Element().Into(out var before),
                new ProgressBar { Bottom = 106, Width = 440 }.Into(out var bar),
                new Label("0%", TextStyle.Number.At(24)) { Bottom = 112 }.Into(out var percent),
                new Label("", TextStyle.Label) { Bottom = 66 }.Into(out var status),
            ],
        };
        return scene.With(
            new MoorDress
            {
                Background = background,
                Host = host,
                Logo = logo,
                Own = [farCloud, nearCloud, swarm],
                Behind = behind,
                Before = before,
            },
            new LoadingScene { Bar = bar, Percent = percent, Status = status, Host = host },
            new Scenery { FarCloud = farCloud, NearCloud = nearCloud, Logo = logo, Fireflies = swarm });
    }

    static ParticleStyle fireflies => new()
    {
        Sprites = [Sprites.Find("firefly")], Rate = 7, Life = (3, 6), Speed = (8, 26), Angle = (20, 160), Size = (14, 34), Spin = (0, 0),
        Area = new(1500, 420), FadesIn = .3f, FadesFrom = .6f, EndSize = .8f,
    };

    // Keeps clouds, logo and fireflies moving while the player waits.
    sealed class Scenery : Component
    {
        public required Image FarCloud, NearCloud, Logo;
        public required Particles Fireflies;

        protected override void OnEnable()
        {
            Fireflies.Play();
            FarCloud.MoveBy(new(2000, 0), 160).SetEase(Ease.Linear).SetLoops(-1, LoopKind.BackAndForth);
            NearCloud.MoveBy(new(900, 0), 110).SetEase(Ease.Linear).SetLoops(-1, LoopKind.BackAndForth);
            var full = Logo.Scale;
            Logo.Scale = full * .9f;
            Logo.ScaleTo(full, .5).SetEase(Ease.OutBack)
                .OnComplete(() => Logo.ScaleTo(full * 1.02f, 2).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth));
        }
    }
}
