namespace Glintmoor.Engine.Ui;

/// Something that stands in front of everything and isn't one of the game's popups: a question, a page to read. Until it goes the keys
/// are its own. No click counts while it comes or goes, nor any that follows on the heels of such a one: they are meant for what
/// has stood there before, and a dialog may ask for money.
public abstract class Dialog : Component
{
    const double Changes = .3, LongestRow = 4, Darkens = .1, Grows = .25;
    const int InFront = 40000;

    protected override void OnEnable()
    {
        TextField.BlurAny();
        Input.Current.Claim(this);
        LeaveOutClicks();
        Darken();
        var page = Object is Canvas ? Object.Children[^1] : Object;
        page.Scale = new(.85f);
        page.ScaleTo(1, Grows).SetEase(Ease.OutBack);
    }

    /// The shade behind it, unless several dialogs share one.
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
        Input.Current.Release(this);
        if (!World.Root.IsActive) return;
        LeaveOutClicks();
        if (Dusk is { } dusk) Shade.Lift((Canvas)Object, new Shade { Tint = dusk.Tint, Opacity = dusk.Opacity });
    }

    protected override void OnUpdate()
    {
        if (Input.Current.HasKeys(this) && Input.Current.IsKeyUp(Key.Escape)) Leave();
    }

    /// What Escape does: the player's way out.
    protected abstract void Leave();

    /// As if the player had left each of them: they'd hide what he's to be asked now.
    public static void LeaveAll() => World.Current.Root.GetAllInChildren<Dialog>().ForEach(static dialog => dialog.Leave());

    static void LeaveOutClicks() => World.Current.Add(new Canvas
    {
        Name = "Shield", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
        Children = [new Shade { Tint = Color.Clear }],
    }.With(new Shield()));

    /// Each click prolongs it, but not for ever.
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
