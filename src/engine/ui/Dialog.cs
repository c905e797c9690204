namespace Glintmoor.Engine.Ui;

/// <summary>
/// A window in front of everything that isn't one of the game's popups, such as a question or a page to read. All keys go to it.
/// Clicks while it opens or closes, and those that follow at once, are ignored: they were meant for what was there before,
/// and a dialog may ask for money.
/// </summary>
public abstract class Dialog : Component
{
    const double Changes = .3, LongestRow = 4, Darkens = .1, Grows = .25;
    const int InFront = 40000;

    sealed class State { public readonly List<Dialog> Open = []; }

    /// <summary>Whether a dialog in front of `screen` darkens everything behind it, so that `screen` needn't do so, too.</summary>
    public static bool Shades(Canvas screen)
    {
        foreach (var open in World.Current.Get<State>().Open)
            if (open.Dusk != null && ((Canvas)open.Object).Order >= screen.Order) return true;
        return false;
    }

    protected override void OnEnable()
    {
        World.Get<State>().Open.Add(this);
        TextField.BlurAny();
        Input.Current.Claim(this);
        LeaveOutClicks();
        Darken();
        var page = Object is Canvas ? Object.Children[^1] : Object;
        page.Scale = new(.85f);
        page.ScaleTo(1, Grows).SetEase(Ease.OutBack);
    }

    // The shade behind the dialog; null if several dialogs share one.
    Plane? Dusk => Object is Canvas { Children: [Plane dusk, ..] } ? dusk : null;

    void Darken()
    {
        if (Dusk is not { } dusk) return;
        var full = dusk.Opacity;
        dusk.Opacity = 0;
        dusk.FadeTo(full, Darkens);
    }

    protected override void OnDisable()
    {
        World.Get<State>().Open.Remove(this);
        Input.Current.Release(this);
        if (!World.Root.IsActive) return;
        LeaveOutClicks();
        if (Dusk is { } dusk) Shade.Lift((Canvas)Object, new Shade { Tint = dusk.Tint, Opacity = dusk.Opacity });
    }

    protected override void OnUpdate()
    {
        if (Input.Current.HasKeys(this) && Input.Current.IsKeyUp(Key.Escape)) Leave();
    }

    /// <summary>What Escape does: the player's way out.</summary>
    protected abstract void Leave();

    /// <summary>Closes all dialogs as Escape does. For a question to the player that they would hide.</summary>
    public static void LeaveAll() => World.Current.Root.GetAllInChildren<Dialog>().ForEach(static dialog => dialog.Leave());

    static void LeaveOutClicks() => World.Current.Add(new Canvas
    {
        Name = "Shield", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
        Children = [new Shade { Tint = Color.Clear }],
    }.With(new Shield()));

    // Catches clicks while a dialog opens or closes, and those that follow at once. Ends after `LongestRow` seconds in any case.
    sealed class Shield : Component, IPointerDown
    {
        readonly double latest = World.Current.Clock.Time + LongestRow;
        double end = World.Current.Clock.Time + Changes;

        public void OnPointerDown(PointerEvent e) => end = Math.Min(World.Clock.Time + Haste.Row, latest);

        protected override void OnUpdate()
        {
            if (World.Clock.Time >= end) Object.Destroy();
        }
    }
}
