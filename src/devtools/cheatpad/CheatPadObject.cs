/*
 * Builds the pad from its template, then opens and closes it by switching only the canvas inside
 * it. The first accepted gesture makes the tabs of `Initializer`, and later openings use them
 * again. Each tab is a toggle from the pool, paired with a view: when it's turned on or off, its
 * `ToggleActivator` shows or hides that view, and the shared group knows which tab is on. Tabs can
 * also be added and removed at other times, which moves the top of the views. Small components fit
 * the canvas to the window.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Utility;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>The pad over everything else: a strip of tabs, and the view of the one that is chosen. It outlives every scene.</summary>
public sealed class CheatPadObject : Component
{
    /// <summary>
    /// In a pad 720 wide, the page takes 720 - 2 * 22 = 676 and the views 676 - 2 * 22 = 632. A
    /// full row of tabs needs 3 * 203 + 2 * 8 = 625, so it fits.
    /// </summary>
    const float Edge = 22, Inner = 24, StripTop = 48, TabWidth = 203, TabHeight = 54, Gap = 8, Foot = 28;
    const int InFront = 33000, TabsInRow = 3;

    public sealed record CheatViewInfo(string? removeKey, SceneObject view, CheatPadTabView tab);

    readonly List<CheatViewInfo> cheatViewInfos = [];
    readonly ToggleGroup toggleGroup = new();
    readonly Grid strip = new() { Top = StripTop, Columns = TabsInRow, Cell = new(TabWidth, TabHeight), Spacing = Gap, Name = "Tabs" };
    // Holds the tabs' views. It's at least 632 by 660 units large, and higher in a tall window.
    readonly Element viewParent = new() { Left = Inner - 2, Right = Inner - 2, Bottom = Foot, Name = "View" };
    /// <summary>
    /// Kept in a field because `Initialize` sets its reference size later.
    /// </summary>
    readonly CanvasScaler canvasScaler = new();
    Canvas canvas = null!;
    /// <summary>
    /// True once the tabs of `Initializer` are made. Until then, removing a tab leaves the choice
    /// of another to `Initialize`.
    /// </summary>
    bool isInitialized;

    public ICheatPadInitializer? Initializer { get; set; }
    public bool IsOpen => canvas.Active;

    [Template(nameof(CheatPadObject))]
    static SceneObject Layout()
    {
        var pad = new CheatPadObject();
        Action open = CheatInputDetector.OnCheatPanelActive;
        pad.canvas = pad.Tree();
        // The detectors sit beside the canvas, not in it, so closing the pad doesn't switch them
        // off. All three share one action.
        return new SceneObject { Children = [pad.canvas] }.With(
            pad,
            new PreserveSceneObject(),
            new RightClickGestureDetector { onGestureAccepted = open },
            new CheatInputDetector { onGestureAccepted = open },
            new MultiTouchGestureDetector { onGestureAccepted = open });
    }

    Canvas Tree()
    {
        var page = new Element
        {
            Left = Edge, Right = Edge, Top = 58, Bottom = 26, TakesTouch = true,
            Children =
            [
                new Image("popup-panel") { Left = -14, Right = -14, Top = -10, Bottom = -18 },
                strip, viewParent, new Ribbon("Developers") { Top = -52, UniformScale = .9f },
                new CloseButton { Top = -30, Right = -14, Name = "ClosePad", Clicked = CheatPadManager.Instance.OnClickClose },
            ],
        };
        // The scaler has an element of its own inside the safe area, because it measures its
        // parent and resizes only the element it's on.
        var area = new Element { Children = [new Element { Children = [page] }.With(canvasScaler)] }
            .With(new PortraitSafeArea(), new ExtensibleSafeArea());
        return new Canvas
        {
            Layer = SortingLayer.Popup,
            Order = InFront,
            Name = "Canvas",
            Children = [new Shade { Opacity = .66f }, new Element { Name = "Window", Children = [area] }.With(new FillsWindow())],
        };
    }

    /// <summary>Switches the pad on and off once, so that its controls wake and load their stored values.</summary>
    protected override void OnWake()
    {
        canvas.Active = true;
        canvas.Active = false;
    }

    public void OnGestureAccepted()
    {
        // Asked at each opening, so a pad that was already made stays shut if the player no longer
        // counts as a developer.
        if (!Profile.IsEnableCheat || IsOpen) return;
        if (!isInitialized) Initialize();
        // The chosen view is enabled along with the canvas, which is how `CheatView` reads the
        // shortcuts anew at each opening. The tabs must therefore be there first.
        canvas.Active = true;
        // `OnUpdate` ignores Escape while someone types, so a field behind the pad must give up
        // the input.
        TextField.BlurAny();
    }

    public void OnClickClose() => canvas.Active = false;

    void Initialize()
    {
        Initializer ??= new DefaultCheatPadInitializer();
        // Tabs that were added before the first opening stay ahead of these. `ChooseFirst` then
        // takes the foremost, unless one is on already.
        foreach (var creator in Initializer.CheatPadViewCreators) AddCheatPadView(creator, null, false);
        canvasScaler.ReferenceResolution = Initializer.ReferenceScale;
        ChooseFirst();
        isInitialized = true;
    }

    void ChooseFirst()
    {
        if (toggleGroup.On == null && cheatViewInfos is [var first, ..]) first.tab.IsOn = true;
    }

    public void AddCheatPadView(ICheatPadViewCreator creator, string? removeKey, bool isOn)
    {
        if (Pool.GetItem<CheatPadTabView>(nameof(CheatPadTabView), strip) is not { } tab) return;
        if (Pool.GetItem(creator.GetPrefabName(), viewParent) is not Element view)
        {
            // Gives the tab back, so a creator whose template yields no element leaves no tab
            // without a view.
            Pool.Abandon(tab.Object);
            return;
        }
        (view.Stretch, view.Scale, view.Active) = (true, Vector2.One, false);
        tab.Init(creator.GetTabTitle(), view, toggleGroup, isOn);
        cheatViewInfos.Add(new(removeKey, view, tab));
        // With three tabs there is one row and the views begin at 48 + 62 + 8 = 118. A fourth
        // starts a second row and moves them to 180.
        Arrange();
    }

    public void RemoveCheatPadView(string? removeKey)
    {
        // Several tabs can share a key, and null matches those added without one, including those
        // of `Initialize`. The copy is needed because the loop shortens the list.
        foreach (var info in cheatViewInfos.Where(i => i.removeKey == removeKey).ToArray())
        {
            cheatViewInfos.Remove(info);
            info.tab.Leave();
            Pool.AbandonImmediate(info.tab.Object);
            Pool.AbandonImmediate(info.view);
        }
        // If the chosen tab was among those removed, another takes its place.
        if (isInitialized) ChooseFirst();
        Arrange();
    }

    // The views begin below the last row of tabs.
    void Arrange() => viewParent.Top = StripTop + (cheatViewInfos.Count + TabsInRow - 1) / TabsInRow * (TabHeight + Gap) + Gap;

    /// <summary>The key that closes popups closes the pad first.</summary>
    protected override void OnUpdate()
    {
        if (!IsOpen || Input.Current.IsTyping || !Input.Current.IsKeyDown(Key.Escape)) return;
        // Uses up the key, so that a popup behind the pad doesn't close as well.
        Input.Current.Use(Key.Escape);
        OnClickClose();
    }
}

/// <summary>Keeps its object through changes of scene.</summary>
public sealed class PreserveSceneObject : Component
{
    protected override void OnWake() => Object.Survives = true;
}

/// <summary>As large as the whole window, beyond the stage too.</summary>
sealed class FillsWindow : Component
{
    protected override void OnEnable() => OnUpdate();
    /// <summary>
    /// Repeated in each update, because the window can change its size while the pad is open.
    /// </summary>
    protected override void OnUpdate() => ((Element)Object).Size = World.Get<Screen>().Size;
}

/// <summary>Gives its element the same width in every window, and scales it to fit.</summary>
sealed class CanvasScaler : Component
{
    public Vector2 ReferenceResolution { get; set; } = new(720, 720);

    protected override void OnEnable() => OnUpdate();

    protected override void OnUpdate()
    {
        var (element, room) = ((Element)Object, ((Element)Object.Parent!).Size);
        // Without a width the scale would be 0, and the size is divided by it below.
        if (room.X <= 0) return;
        // A room of 1080 by 1920 with a reference width of 720 gives a scale of 1.5 and a size of
        // 720 by 1280.
        element.UniformScale = room.X / ReferenceResolution.X;
        element.Size = room / element.UniformScale;
    }
}

/// <summary>Shows `activationObject` while its toggle is on.</summary>
public sealed class ToggleActivator : Component
{
    SceneObject? target;
    Toggle toggle => (Toggle)Object;

    public SceneObject? activationObject
    {
        get => target;
        set
        {
            target = value;
            // A new target takes on the toggle's state at once, so `Init` works even before
            // `OnWake` has subscribed.
            Apply(toggle.IsOn);
        }
    }

    protected override void OnWake()
    {
        toggle.Changed += Apply;
        // Catches up with changes made before the subscription.
        Apply(toggle.IsOn);
    }

    void Apply(bool isOn)
    {
        if (target.Exists()) target!.Active = isOn;
    }
}

/// <summary>A tab in the pad's strip.</summary>
public sealed class CheatPadTabView : Recycler
{
    sealed class Tab : Toggle
    {
        readonly Image plate = new("button-small-secondary") { Stretch = true, TakesTouch = false };

        public Tab() => Add(plate);
        protected override void Show() => plate.Sprite = Sprites.Find(IsOn ? "button-small-primary" : "button-small-secondary");
    }

    required public Label titleText { get; init; }
    required public ToggleActivator toggleActivator { get; init; }
    Toggle toggle => (Toggle)Object;

    public bool IsOn { get => toggle.IsOn; set => toggle.IsOn = value; }

    [Template(nameof(CheatPadTabView))]
    static SceneObject Layout()
    {
        // Both components go on the same `Tab`, since each casts its `Object` to a toggle.
        var activator = new ToggleActivator();
        return new Tab
        {
            Children = [new Label("", TextStyle.Label.At(22)) { Left = 14, Right = 14, Top = 0, Bottom = 6 }.Into(out var title)],
        }.With(activator, new CheatPadTabView { titleText = title, toggleActivator = activator });
    }

    public void Init(string title, SceneObject activatorTarget, ToggleGroup toggleGroup, bool isOn = false)
    {
        (titleText.Text, toggle.Name, toggle.Scale) = (title, title + "Tab", Vector2.One);
        toggle.Group = toggleGroup;
        toggle.IsOn = isOn;
        toggleActivator.activationObject = activatorTarget;
    }

    /// <summary>Takes the tab out of the strip. Its view isn't shown any more.</summary>
    internal void Leave()
    {
        toggle.Group = null;
        // The activator still has its view here, so this hides it. If the target were cleared
        // first, the view would stay visible.
        toggle.IsOn = false;
        // The view goes back to the pool too, so a tab waiting there must not switch it any more.
        toggleActivator.activationObject = null;
    }
}
