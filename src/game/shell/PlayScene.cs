using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Shell;

/// <summary>The main scene: its pages, the overlays above them, and the `Director` that opens the first page.</summary>
static class PlayScene
{
    [Template("Play")]
    static SceneObject Layout()
    {
        return new SceneObject
        {
            Children =
            [
                new SceneObject
                {
                    Name = "Pages",
                    Children = [Templates.Make("LevelPage")!, Templates.Make("PlayPage")!, Templates.Make("ChallengePage")!],
                }.With(new PageParent()),
                new SceneObject
                {
                    Name = "Overlays",
                    Children = [Templates.Make("MasterOverlay")!, Templates.Make("PlayOverlay")!, Templates.Make("TutorialOverlay")!],
                }.With(new OverlayParent()),
            ],
        }.With(new Director());
    }

    [Template("PlayPage")]
    static SceneObject PlayPage()
    {
        var page = new SceneObject();
        page.Add(new Canvas
        {
            Order = -10000,
            Children = [new EveningMoor().Into(out var background)],
        }.With(new GameModeImageToggler
        {
            targetImage = background,
            normalSprite = "bg-play",
            hardSprite = "bg-hard",
            superHardSprite = "bg-hard",
        }));
        BoardScene.Make(page);
        return page.With(new PlayPage());
    }
}
