/*
 * Shows the album's open page and lets the player turn pages or go on to a level. Board builds the
 * two page templates from the pieces that PuzzleCut makes, while the view works on the controls
 * that the constructor hands it and Tree lays out. Enter prepares the view and, if a piece has
 * been collected, starts Lay. While Lay runs, isBusy blocks the play and page buttons.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events.Season.Puzzle;

namespace Glintmoor.Tour.Puzzle;

/// <summary>The album's open page, with the way into the next level.</summary>
public sealed class MoorAlbumPopup : Popup<MoorAlbumPopup>
{
    /// <summary>
    /// Pictures are laid out 552 wide and 680 high, then scaled by 590 / 552, about 1.07, which
    /// makes the page about 727 high.
    /// </summary>
    const float Width = 590, Scale = Width / 552, Height = 680 * Scale, Frame = 14;
    /// <summary>
    /// Cut once, at first use, and then shared by all boards built later, so the pieces mustn't be
    /// changed. Nine pieces, as many as the first page has grades.
    /// </summary>
    static readonly Lazy<PuzzleCut.Piece[]> blossom = new(static () => PuzzleCut.Cut(Sprites.Find("blossom/puzzle")!, 3, 3));
    static readonly Lazy<PuzzleCut.Piece[]> lantern = new(static () => PuzzleCut.Cut(Sprites.Find("lantern/puzzle")!, 4, 4));

    readonly Image background = new() { TakesTouch = false };
    readonly Element head = new() { Left = 0, Right = 0, Top = 0, Height = 140 };
    readonly Element pages = new() { Left = 25, Top = 146, Width = Width, Height = Height };
    readonly ProgressBar bar = new("name-plate", "bar-fill") { Left = 110, Right = 110, Bottom = 164, Height = 44 };
    readonly Label progress = new("", TextStyle.Label.At(24)) { Bottom = 172, Height = 28 };
    readonly Button play = new("Play") { Bottom = 36, Width = 320, Height = 104, TextSize = 50, Name = "PlayAlbum" };
    readonly IconButton before = new("icon-back", 72) { Left = 28, Bottom = 150, Name = "PageBefore" };
    readonly IconButton next = new("icon-next", 72) { Right = 28, Bottom = 150, Name = "PageAfter" };
    readonly JigsawPieceEffect large, small;
    readonly BaseJigsawPuzzleBehaviour view;
    /// <summary>
    /// True only while Lay runs. Clicks in that time are dropped, not kept for later.
    /// </summary>
    bool isBusy;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public MoorAlbumPopup()
    {
        (large, small) = (Sparkle(300), Sparkle(230));
        // These are the very objects that Tree puts on the page, so what the view changes on them
        // is what the player sees.
        view = new()
        {
            caseName = "MoorAlbum",
            pageParent = pages,
            progressSlider = bar,
            progressTextField = progress,
            playButton = play,
            clearedPrevButtonObject = before,
            clearedNextButtonObject = next,
        };
    }

    public override SceneObject Tree()
    {
        play.Clicked = OnClickPlay;
        before.Clicked = () => Turn(view.TurnToPrev);
        next.Clicked = () => Turn(view.TurnToNext);
        // Index 0 has the blossom and every other one the lantern, so a third page would need a
        // case of its own.
        view.OnUpdateUI = () => background.Sprite = Sprites.Find(view.ViewIndex == 0 ? "blossom/bg" : "lantern/bg");
        var page = new Element
        {
            Name = "Album", Width = 640, Height = 1136,
            Children =
            [
                background,
                new Shade { Opacity = .25f, TakesTouch = false },
                new Image("hud-plate") { Left = 14, Right = 14, Bottom = 10, Height = 226, TakesTouch = false },
                bar, progress, play, before, next, pages,
                head.Holding(new Ribbon("Moor Album") { Top = 24 }, new IconButton("icon-help")
                {
                    Left = 8, Top = 30, Name = "HowToPlay",
                    Clicked = static () => _ = JigsawPuzzleInfoPopup.Ask(),
                },
                    new CloseButton { Right = 8, Top = 30, Name = "Close", Clicked = OnClickClose }),
            ],
        };
        // The animation scales the page, not the canvas around it, starting at 1.08 times its
        // size.
        return new Canvas { Layer = SortingLayer.Popup, Children = [page.With(view)] }.With(this, new ScaleAnimation
        {
            _root = page,
            _inStartScale = new(1.08f),
            _inEaseType = Ease.OutCubic,
            _inDuration = .2f,
            _outEndScale = new(1.04f),
        });
    }

    // The dark picture, and over it the pieces, which appear when they are laid.
    static SceneObject Board(string season, PuzzleCut.Piece[] cut)
    {
        // The order is that of the cut, row by row from the upper left. The board gets this same
        // array as its list, so sorting it would mix up which piece is laid.
        Image[] pieces =
            [.. cut.Select(static p => new Image { Sprite = p.Sprite, Position = p.Middle, TakesTouch = false, Active = false })];
        var whole = new Image(season + "/puzzle") { Stretch = true, TakesTouch = false, Active = false };
        // Unlike the whole picture this one is active from the start and only transparent, so that
        // the animation merely has to fade it in.
        var light = new Image(season + "/puzzle") { Stretch = true, TakesTouch = false, Opacity = 0 };
        // Keeps the size in which the pieces were cut, so their middles serve as positions without
        // conversion. This only fits a picture sprite of 552 by 680.
        var picture = new Element
        {
            Width = 552, Height = 680, Scale = new(Scale),
            Children =
            [
                new Image(season + "/puzzle-dusk") { Stretch = true, TakesTouch = false },
                new Element { Stretch = true, Children = pieces },
                whole,
                light,
            ],
        };
        // Takes .7 + .18 + .3 = 1.18 seconds. The targets are multiples of Scale because that's
        // the picture's size at rest; a plain 1 would leave it smaller than its frame.
        var animator = new Animator().State("on", () => TweenVerbs.Sequence(light)
            .Append(light.FadeTo(1, .7).SetEase(Ease.InOutSine))
            .Append(picture.ScaleTo(Scale * 1.04f, .18).SetEase(Ease.OutQuad))
            .Append(picture.ScaleTo(Scale, .3).SetEase(Ease.OutBack)));
        // The frame lies beside the picture, not in it, so it stands still while the picture
        // swells.
        return new Element
        {
            Stretch = true, Active = false,
            Children =
            [
                new Image("board-frame") { Left = -Frame, Right = -Frame, Top = -Frame, Bottom = -Frame, TakesTouch = false },
                picture,
            ],
        }.With(new JigsawBoard { pieceList = pieces, CompletedImage = whole, animator = animator }, animator);
    }

    /// <summary>
    /// The name must be the one listed under boardTemplates in MoorAlbum.
    /// </summary>
    [Template("MoorAlbum/Blossom")]
    static SceneObject Blossom() => Board("blossom", blossom.Value);

    [Template("MoorAlbum/Lantern")]
    static SceneObject Lantern() => Board("lantern", lantern.Value);

    // The effect of a laid piece: its picture shines, and sparks fly.
    static JigsawPieceEffect Sparkle(float size)
    {
        var glow = new Particles(new ParticleStyle
        {
            Sprites = [null],
            Count = 2, Duration = .3f, Life = (.7f, .7f), Speed = (0, 0), Spin = (0, 0),
            Size = (size, size), EndSize = 1.3f, Turn = (0, 0), FadesFrom = 0,
            Tint = Color.White with { A = .24f },
            Additive = true,
        });
        // The sparks' area grows with the effect: 180 for the size 300, and 138 for 230.
        var sparks = new Particles(new ParticleStyle
        {
            Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
            Count = 26, Duration = .3f, Life = (.6f, 1.3f),
            Speed = (60, 320), Area = new(size * .6f), Drag = .2f,
            Size = (16, 40),
        });
        var effect = new JigsawPieceEffect { piecePS = glow };
        _ = new Element { Active = false, Children = [glow, sparks] }.With(effect);
        return effect;
    }

    protected override void Enter()
    {
        isBusy = false;
        // The view has to be ready before Lay, which places the piece on it.
        view.Init();
        view.UpdateUI();
        if (MoorAlbum.Current.IsCollectedPiece) Flow.Run(this, Lay);
    }

    /// <summary>Hides the head while another popup lies above, which shows its coins there.</summary>
    protected override void Cover(bool covered)
    {
        base.Cover(covered);
        head.Active = !covered;
    }

    async Task Lay()
    {
        // Set before the first wait, so no click slips in between. The finally block clears it
        // even if the laying fails; otherwise the buttons would stay dead until the popup is
        // entered again.
        isBusy = true;
        try
        {
            // Lets the popup finish opening before a piece moves.
            await Wait.Until(static () => !PopupManager.IsChanging);
            await MoorAlbum.Current.CollectProcessAsync(view, large, small);
            if (JigsawPuzzleEventHandler.EventState == JigsawPuzzleEventHandler.PuzzleState.WaitForNextPage) view.UpdateUI();
        }
        finally { isBusy = false; }
    }

    void Turn(Action turn)
    {
        if (!isBusy) turn();
    }

    // On a finished page the button leads to the page that's next.
    void OnClickPlay()
    {
        if (isBusy || PopupManager.IsChanging) return;
        // The button's caption tells the two cases apart, so another caption in the constructor
        // needs the same change here.
        if (play.Text == "Play") Flow.Run(MoorAlbum.Current.Play);
        else view.UpdateUI();
    }
}
