using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Session.Tutorials;

/// <summary>Explains something new in the middle of a level: what matters stays bright, the rest waits.</summary>
public sealed partial class TutorialOverlay : OverlayHandler
{
    const float FADESEC = .5f, TUTORIAL_IN_OUT_DURATION = .5f, Grip = 8, GateHeight = 11;

    static State state => World.Current.Get<State>();
    static GameManager GM => GorvUtils.GM;
    Phase? current;
    bool isStable = true, isDone;
    int tutorialPhaseIndex;
    Tween? seq;

    public required Element form { get; init; }
    public required TutorialCurtain curtain { get; init; }
    public required DashBound bound { get; init; }
    public required Image hand { get; init; }
    public required Element board { get; init; }
    public required Label msg { get; init; }
    public required Button skipBtn { get; init; }
    public required Button nextBtn { get; init; }
    public required Button doneBtn { get; init; }

    /// <summary>One step: cells of the board or a control that stay bright, what is said about them, and how the step ends.</summary>
    public sealed class Phase
    {
        public Point[]? blks { get; init; }

        /// <summary>The new thing that the step explains. Without `blks`, the step shows all cells on which it lay when the level began.</summary>
        public Novelty? shows { get; init; }

        /// <summary>True if `shows` lies on only some of the cells in `blks`.</summary>
        public bool showsAround { get; init; }

        /// <summary>
        /// The jewels that the board must have in `blks`, one letter for each cell. The same letter means the same colour,
        /// a capital one a colour that the level asks for.
        /// </summary>
        public string jewels { get; init; } = "";
        public int[]? movableBlks { get; init; }

        /// <summary>True if `blks` are the cells of a rainbow and its neighbour. If a cascade has moved the rainbow, the step shows its new place.</summary>
        public bool followsRainbow { get; init; }
        public string[]? focus { get; init; }
        public Vector2 focusScaleModifier { get; init; }

        /// <summary>The player ends the step by doing what it asks for.</summary>
        public bool isTouchOnTarget { get; init; } = true;

        /// <summary>Which way the hand moves from the cell `blks[pivot]`, from 0 to 5: none, up, right, down, left, tap.</summary>
        public int dir { get; init; }
        public int pivot { get; init; }
        public string text { get; init; } = "";

        /// <summary>Where the middle of the words stands: so far above that of the screen, in world units. A cell measures 1.24.</summary>
        public float textY { get; init; }
        public bool hasSkip { get; init; }
        public bool hasNext { get; init; }
        public bool hasDone { get; init; }
    }

    static TutorialOverlay? instance => state.Instance.OrNone();
    public static bool IsActive() => instance != null;

    /// <summary>What the player is asked to do now.</summary>
    public static Phase? Task => instance?.current;

    public static void SetCurrentCurtain(bool isActive)
    {
        if (instance is { current: not null } overlay) overlay.curtain.Active = isActive;
    }

    public static void TryActivate(int stageIndex)
    {
        if (TutorialScripts.Find(stageIndex) is not { } script) return;
        state.Script = script;
        OverlayManager.Show("TutorialOverlay");
        Preferences.SetInt($"tutorial_{script.Level}", 1);
    }

    public static void Deactivate()
    {
        if (IsActive()) OverlayManager.Close("TutorialOverlay");
    }

    protected override void OnWake()
    {
        curtain.ClickedTarget = OnClickTarget;
        skipBtn.Clicked = Deactivate;
        nextBtn.Clicked = doneBtn.Clicked = OnClickAny;
    }

    public override void OnWillEnter(object? param)
    {
        state.Instance = this;
        GorvRelay.OnPlayerMove += OnPlayerMove;
        GorvRelay.OnBoardStable += OnBoardStable;
        GorvRelay.OnClickPiece += OnClickPiece;
        Input.Current.Happened += Watch;
        isStable = GM.IsStable;
        curtain.Active = form.Active = false;
        StartRoutine(Run(state.Script!));
    }

    public override void OnWillLeave()
    {
        state.Instance = null;
        GorvRelay.OnPlayerMove -= OnPlayerMove;
        GorvRelay.OnBoardStable -= OnBoardStable;
        GorvRelay.OnClickPiece -= OnClickPiece;
        Input.Current.Happened -= Watch;
        StopAllRoutines();
        if (current != null) PhaseExit();
        curtain.Active = false;
    }

    // ---- Step by step ----

    IEnumerator<object?> Run(TutorialScript script)
    {
        tutorialPhaseIndex = 0;
        // The goals still fly to their places, and chosen boosters land on the board. Until then the invisible curtain keeps clicks off.
        (curtain.Active, curtain.Opacity) = (true, 0);
        yield return null;
        while (!isStable || Parcel.IsOnItsWay || PlayPage.AreBoostersLanding) yield return null;
        if (script.Unlocks is { } booster)
        {
            Unlock(booster);
            yield return WaitFor.Seconds(.1f);
        }
        // A level that a developer is trying out may lack what a step explains. Such steps are left out.
        foreach (var phase in script.Phases.Where(static p => CellsOf(p) is not []))
        {
            ConnectionStepLogHelper.SendPlaySceneTutorial(script.Level, ++tutorialPhaseIndex);
            isDone = false;
            PhaseEnter(phase);
            while (!isDone) yield return null;
            PhaseExit();
            // The invisible curtain keeps clicks off until the next step: they'd end it before the player can read it.
            if (phase != script.Phases[^1]) (curtain.Active, curtain.Opacity) = (true, 0);
            yield return WaitFor.Seconds(FADESEC);
            while (!isStable) yield return null;
        }
        Deactivate();
    }

    // A booster that was explained once stays the player's; in this level it costs nothing.
    static void Unlock(GAME_ITEM booster)
    {
        var game = Data.Root.Data!.gameData;
        game.record.HammerUnlocked |= booster == GAME_ITEM.HAMMER;
        game.record.CrossHammerUnlocked |= booster == GAME_ITEM.CROSS_HAMMER;
        game.record.RainbowUnlocked |= booster == GAME_ITEM.RAINBOW;
        game.SaveContext();
        if (PlayOverlay.Instance is not { } overlay) return;
        overlay.ArrangeItemButtons();
        if (booster == GAME_ITEM.HAMMER) overlay.SetInfiniteHammer();
        else if (booster == GAME_ITEM.CROSS_HAMMER) overlay.SetInfiniteCrossHammer();
        else overlay.SetInfiniteRainbow();
    }

    void PhaseEnter(Phase phase)
    {
        current = phase;
        curtain.Active = form.Active = true;
        curtain.Opacity = 0;
        curtain.FadeTo(1, .25);
        msg.Text = phase.text;
        (skipBtn.Active, nextBtn.Active, doneBtn.Active) = (phase.hasSkip, phase.hasNext, phase.hasDone);
        var cells = CellsOf(phase);
        curtain.Masks = cells != null
            ? [.. cells.Select((pt, i) => CellMask(pt, phase.movableBlks?.Contains(i) ?? true))]
            : [FocusMask(phase)];
        ShowOutline(cells);
        ShowHand(phase);
        PlaceText(phase);
    }

    static Vector2 PlaceOf(Point pt) => Cameras.Main.ToScreen(GM[pt]!.Position);
    static float CellSide => GameManager.Size * (1 + GameManager.BOARD_PADDING) * Cameras.Main.PixelsPerUnit;

    // The gate through which keys leave hangs below its cell, and is shown with it.
    static float Below(Point pt) => GM.IsWayOut(pt) ? GateHeight : 0;

    static UIMask CellMask(Point pt, bool takesTouches)
    {
        var cell = Box.Around(PlaceOf(pt), new(CellSide));
        return new(cell with { Y = cell.Y - Below(pt), Height = cell.Height + Below(pt) }, takesTouches);
    }

    UIMask FocusMask(Phase phase)
    {
        var things = phase.focus!.Select(static name => PlayOverlay.Instance?.Object.FindAnywhere(name)).OfType<Element>();
        var place = things.Select(static e => e.Bounds).Aggregate(static (a, b) => a.Union(b)).Grown(Grip);
        return new(place, false, place.Width * bound.round / 100);
    }

    static Point[]? CellsOf(Phase phase)
    {
        if (phase.shows is { } novelty && phase.blks == null)
            return [.. from i in Enumerable.Range(0, 81) where Kinds.At(GM.Definition, i).Contains(novelty) select new Point(i % 9, 8 - i / 9)];
        if (!phase.followsRainbow) return phase.blks;
        var rainbow = GM.Boards.FirstOrDefault(static b => b.PD is SpecialFive)?.PT;
        return rainbow is { } place && !phase.blks!.Contains(place) ? [place, new(place.X, place.Y + 1)] : phase.blks;
    }

    void ShowOutline(Point[]? cells)
    {
        if (cells != null)
        {
            bound.blockScale = CellSide;
            bound.Position = PlaceOf(new(0, 0));
            bound.SetBlockPositions(cells, cells.Length > 0 ? Below(cells.MinBy(static c => c.Y)) : 0);
        }
        else
        {
            bound.blockScale = CellSide;
            bound.Position = default;
            bound.SetRect(curtain.Masks[0].Place);
        }
        bound.AnimateTex();
    }

    // The hand shows what to do, again and again.
    void ShowHand(Phase phase)
    {
        seq?.Kill();
        hand.Active = phase.isTouchOnTarget && (phase.dir > 0 || phase.focus != null && !phase.hasDone);
        if (!hand.Active) return;
        var start = (phase.blks != null ? PlaceOf(phase.blks[phase.pivot]) : curtain.Masks[0].Place.Center) + new Vector2(26, -44);
        hand.Position = start;
        hand.Opacity = 1;
        var way = phase.dir switch { 1 => new Vector2(0, 1), 2 => new(1, 0), 3 => new(0, -1), 4 => new(-1, 0), _ => default };
        var motion = TweenVerbs.Sequence(hand);
        if (way != default)
            motion.Append(hand.MoveTo(start + way * CellSide, 1).SetEase(Ease.OutQuad))
                .AppendInterval(.3)
                .Append(hand.FadeTo(0, .2))
                .AppendCallback(() => hand.Position = start)
                .Append(hand.FadeTo(1, .2));
        else
            motion.Append(hand.MoveTo(start + new Vector2(10, -10), .4).SetEase(Ease.OutQuad))
                .Append(hand.MoveTo(start, .3).SetEase(Ease.OutQuad));
        seq = motion.SetLoops(-1);
    }

    // Puts the text where the step wants it, unless it would cover what the step shows.
    void PlaceText(Phase phase)
    {
        var lit = curtain.Masks.Select(static m => m.Place).Aggregate(static (a, b) => a.Union(b));
        var half = board.Size.Y / 2 + 46;
        var y = Camera.Stage.Y / 2 + phase.textY * Cameras.Main.PixelsPerUnit;
        if (y + half > lit.Y && y - half < lit.Top) y = lit.Y - half > half ? lit.Y - half - 8 : lit.Top + half + 8;
        board.Position = new(Camera.Stage.X / 2, Math.Clamp(y, half, Camera.Stage.Y - half + 30));
        board.Scale = new(.7f);
        board.Opacity = 0;
        board.FadeTo(1, .04);
        board.ScaleTo(1, TUTORIAL_IN_OUT_DURATION * .6).SetEase(Ease.OutBack);
    }

    void PhaseExit()
    {
        VoskSoundHelper.Play("pop_up");
        seq?.Kill();
        current = null;
        Shade.Lift((Canvas)Object, new TutorialCurtain { Masks = curtain.Masks, Opacity = curtain.Opacity });
        curtain.Masks = [];
        curtain.Active = form.Active = false;
    }

    // ---- How a step ends ----

    void OnPlayerMove()
    {
        isStable = false;
        if (current is { isTouchOnTarget: true }) isDone = true;
    }

    void OnBoardStable() => isStable = true;
    void OnClickPiece(Point pt) => OnClickTarget();

    void OnClickTarget()
    {
        if (current is not { } phase) return;
        if (!phase.isTouchOnTarget) isDone = true;
        else if (phase.focus != null)
        {
            foreach (var name in phase.focus) PlayOverlay.Instance?.Object.FindAnywhere(name)?.Get<ItemButton>()?.OnClickTarget();
            isDone = true;
        }
        else if (phase.blks is { Length: 1 }) isDone = true;
    }

    // Ends a step that only explains as soon as the player touches a bright part of the board. So the curtain is gone
    // when they see what their move does.
    void Watch(InputEvent happened)
    {
        if (happened.Kind == InputKind.PointerDown && current is { isTouchOnTarget: false }
                && Pointer.Current.HitTest(happened.Position) is not (null or Element))
            OnClickTarget();
    }

    void OnClickAny()
    {
        if (current != null) isDone = true;
    }

    sealed class State
    {
        public TutorialOverlay? Instance;
        public TutorialScript? Script;
    }

    [Template("TutorialOverlay")]
    static SceneObject Layout()
    {
        var buttons = new Row { Bottom = -52, Spacing = 14 };
        buttons.Add(new Button("Skip", ButtonStyle.Secondary) { Width = 130, Height = 62, Name = "Skip" }.Into(out var skip));
        buttons.Add(new Button("Next") { Width = 150, Height = 62, Name = "Next" }.Into(out var next));
        buttons.Add(new Button("Got it") { Width = 170, Height = 62, Name = "Done" }.Into(out var done));
        var canvas = new Canvas { Order = 600 };
        canvas.Add(new TutorialCurtain().Into(out var curtain));
        canvas.Add(new Element
        {
            Stretch = true, Pivot = default,
            Children =
            [
                new DashBound { lineWidth = 9, round = 18, Name = "Outline" }.Into(out var outline),
                new Element
                {
                    Anchor = default, Width = 520, Height = 136, Name = "Message",
                    Children =
                    [
                        new Image("bubble") { Stretch = true, TakesTouch = false },
                        new Label("", TextStyle.Body.At(23)) { Left = 118, Right = 26, Top = 10, Bottom = 18, Wraps = true, Name = "Text" }
                            .Into(out var text),
                        new Glint(128) { Left = -14, Bottom = 2 }, buttons,
                    ],
                }.Into(out var board),
                new Image("tutorial-hand") { Anchor = default, TakesTouch = false }.Into(out var hand),
            ],
        }.Into(out var form));
        return canvas.With(new TutorialOverlay
        {
            form = form,
            curtain = curtain,
            bound = outline,
            hand = hand,
            board = board,
            msg = text,
            skipBtn = skip,
            nextBtn = next,
            doneBtn = done,
        });
    }
}
