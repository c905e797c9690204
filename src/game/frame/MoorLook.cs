using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>How the moor looks while an event runs: another light, another weather, and something for Glint to wear.</summary>
public sealed record MoorLook(Sprite Background, Sprite? Logo, Sprite? Dress, ParticleStyle? Weather)
{
    static State state => World.Current.Get<State>();

    /// <summary>The look of the running event. Null without one: the moor looks as usual.</summary>
    public static MoorLook? Now => state.Find();

    /// <summary>Set at the game's start: returns the look of the running event, or null.</summary>
    public static Func<MoorLook?> Find { set => state.Find = value; }

    /// <summary>Raised when an event has begun or ended.</summary>
    public static event Action Changed { add => state.Changed += value; remove => state.Changed -= value; }
    public static void TellChanged() => state.Changed?.Invoke();

    sealed class State
    {
        public Func<MoorLook?> Find = static () => null;
        public Action? Changed;
    }
}

/// <summary>Gives a screen that shows the moor the look of the running event.</summary>
public sealed class MoorDress : Component
{
    // The area for which the weather's `Rate` is given. Wider windows get the same weather again on either side.
    const float Wide = 2272, High = 1136;

    // Width in the middle that the weather in front of Glint leaves free, so that it doesn't cover his face.
    const float Free = 230;

    // Glint's width and position during events. He stands in a gate that all events have at the same place.
    const float GateSize = 170;
    static readonly Vector2 gate = new(0, -42);

    public required Image Background { get; init; }
    public required Glint Host { get; init; }
    public Image? Logo { get; init; }

    /// <summary>What belongs only to the moor's usual look, such as clouds and fireflies. Hidden during events.</summary>
    public required Visual[] Own { get; init; }

    /// <summary>The parents of the event's weather, behind Glint and in front of him.</summary>
    public required Element Behind { get; init; }
    public required Element Before { get; init; }

    Sprite? background, logo;
    Vector2 home;
    MoorLook? worn;
    bool isWide;
    long last;

    protected override void OnWake() => (background, logo, home) = (Background.Sprite, Logo?.Sprite, Host.AnchoredPosition);

    protected override void OnEnable()
    {
        MoorLook.Changed += Dress;
        Dress();
        foreach (var weather in Object.GetAllInChildren<Particles>())
            if (weather.Parent == Behind || weather.Parent == Before) weather.PlayOn();
    }

    protected override void OnDisable() => MoorLook.Changed -= Dress;

    /// <summary>Checks every second whether an event has begun or ended, as the player may rest on this screen for long.</summary>
    protected override void OnUpdate()
    {
        Widen();
        var now = (long)World.Clock.RealTime;
        if (now == last) return;
        last = now;
        if (PageManager.IsInFront && !PageManager.IsChanging) Dress();
    }

    public void Dress()
    {
        var look = MoorLook.Now;
        if (look == worn) return;
        worn = look;
        isWide = false;
        Background.Sprite = look?.Background ?? background;
        Host.Dress = look?.Dress;
        (Host.AnchoredPosition, Host.Scale) = look == null ? (home, Vector2.One) : (gate, new(GateSize / Host.Width));
        if (Logo != null) Logo.Sprite = look?.Logo ?? logo;
        foreach (var part in Own) part.IsShown = look == null;
        foreach (var old in Behind.Children.Concat(Before.Children).ToArray()) old.Destroy();
        if (look?.Weather is not { } weather) return;
        Add(Behind, weather with { Area = new(Wide, High), Rate = weather.Rate / 2 }, 0);
        const float side = (Wide - Free) / 2;
        foreach (var x in new[] { -1, 1 })
            Add(Before, weather with { Area = new(side, High), Rate = weather.Rate / 4 }, x * (Free + side) / 2);
        Widen();
    }

    // Adds weather on both sides once the window is wider than `Wide`. The particles in the middle go on.
    void Widen()
    {
        if (isWide || worn?.Weather is not { } weather || Screen.Current.Size.X <= Wide) return;
        isWide = true;
        foreach (var x in new[] { -1, 1 }) Add(Behind, weather with { Area = new(Wide, High) }, x * Wide);
    }

    static void Add(Element to, ParticleStyle style, float x)
    {
        var drift = new Particles(style) { Position = new Vector2(x, 0) };
        to.Add(drift);
        if (drift.IsActive) drift.PlayOn();
    }
}
