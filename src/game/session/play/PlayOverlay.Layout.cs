using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Play;

partial class PlayOverlay
{
    [Template("PlayOverlay")]
    static SceneObject Layout()
    {
        PlayOverlay? overlay = null;
        MissionInfoItem[] slots = [.. Enumerable.Range(0, Mission.MAX_COUNT).Select(static _ => new MissionInfoItem(64, hasWell: true))];
        ItemButton[] buttons = new ItemButton[Booster.All.Length];
        var boosters = new Row { Bottom = 124, Spacing = 20, Name = "Boosters" };
        for (var i = 0; i < buttons.Length; i++) boosters.Add(ItemButton.Make(Booster.All[i], out buttons[i]));
        var canvas = new Canvas
        {
            Order = 100,
            Children =
            [
                new Canvas
                {
                    Order = -50,
                    Children = [new Shade { Opacity = 0, TakesTouch = false }.Into(out var curtain)],
                },
                new Element
                {
                    Stretch = true, Name = "Hud",
                    Children =
                    [
                        new Element
                        {
                            Stretch = true,
                            Children =
                            [
                                MovesPlate(out var moves, out var level), GoalPlate(slots, out var score),
                                new IconButton("icon-pause", 64) { Left = 564, Top = 18, Name = "Pause" }.Into(out var pause),
                                new Glint(98) { Left = 547, Top = 102, TakesTouch = true }.Into(out var host),
                            ],
                        }.Into(out var top),
                        boosters,
                        new IconButton("coin01", 64) { Right = 24, Bottom = 146, Name = "CoinShop" }.Into(out var coins),
                        ArmedText(out var armed, out var armedText),
                    ],
                }.Into(out var root),
                new Element { Stretch = true, Name = "Effects" }.Into(out var effects),
                new SkipPlane
                {
                    Width = Screen.Widest, Height = Screen.Highest, Tint = Color.Clear, Active = false, Name = "TapToSkip",
                    Children = [new Label("Click to skip", TextStyle.Number.At(34)) { Y = -500 }],
                    Pressed = () => overlay?.OnClickTapToSkip(),
                }.Into(out var skip),
            ],
        };
        var mission = new Mission { multiTargets = slots };
        return canvas.With(mission, score, moves, overlay = new PlayOverlay
        {
            root = root,
            top = top,
            mission = mission,
            levelNumber = level,
            score = score,
            moves = moves,
            tapToSkip = skip,
            effects = effects,
            pauseButton = pause,
            coinButton = coins,
            itemToggleButtons = buttons,
            curtain = curtain,
            itemTextRoot = armed,
            itemText = armedText,
            host = host,
        });
    }

    sealed class SkipPlane : Plane, IPointerClick
    {
        public Action? Pressed;
        public void OnPointerClick(PointerEvent e) => Pressed?.Invoke();
    }

    /// <summary>The picture has room for its shadow around it.</summary>
    public static Image Plate() => new("hud-plate") { Left = -6, Right = -6, Top = -7, Bottom = -10, TakesTouch = false };

    static Element MovesPlate(out TimeOrMove moves, out Label level)
    {
        var sparks = new Particles(new ParticleStyle
        {
            Sprites = [Sprites.Find("stardust")],
            Rate = 7, Life = (.4f, .8f), Speed = (20, 70), Size = (12, 22), Area = new(90, 60),
        }) { Position = new(0, 2) };
        var plate = new Element
        {
            Left = 14, Top = 20, Width = 120, Height = 186,
            Children =
            [
                Plate(),
                new Label("Moves", TextStyle.Label.At(22)) { Top = 14 },
                new Label("", TextStyle.Number.At(66)) { Top = 48, Width = 104, Height = 84, Name = "MoveCount" }.Into(out var count),
                new Label("", TextStyle.Label.At(18).In("#cbbdf6")) { Bottom = 16, Width = 104 }.Into(out level),
                sparks,
            ],
        };
        moves = new TimeOrMove { textMesh = count, warningEffect = sparks };
        return plate;
    }

    static Element GoalPlate(MissionInfoItem[] slots, out ScoreProgressUi score)
    {
        Image[] stars = [.. Enumerable.Range(0, 3).Select(static _ => new Image("star-off")
        {
            Anchor = new(0, .5f), Width = ScoreProgressUi.StarSize, Height = ScoreProgressUi.StarSize,
            TakesTouch = false,
        })];
        var bar = new ProgressBar { Left = 18, Right = 26, Top = 17 };
        var glint = new Image("fx-spark") { Anchor = new(0, .5f), Width = 52, Height = 52, Opacity = 0, TakesTouch = false };
        bar.Add(glint);
        foreach (var star in stars) bar.Add(star);
        var points = new Label("", TextStyle.Number.At(20)) { Left = 26, Top = 24, Width = 100, Align = Align.Start };
        score = new ScoreProgressUi { slider = bar, stars = stars, glint = glint, devScoreText = points };
        return new Element
        {
            Left = 148, Top = 20, Width = 398, Height = 186,
            Children = [Plate(), bar, points, new Row { Bottom = 12, Spacing = 3, Name = "Goals", Children = slots }],
        };
    }

    // The armed booster's name, shown while the booster waits for a click on a cell.
    static Element ArmedText(out Element root, out Label text)
    {
        root = new Row
        {
            Bottom = 40, Padding = new(34, 10, 34, 14), Active = false,
            Children =
            [
                new Image("toast") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                new Label("", TextStyle.Number.At(30)).Into(out text),
            ],
        };
        return root;
    }
}
