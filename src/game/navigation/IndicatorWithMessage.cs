using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// <summary>Lies in front of everything and catches all clicks. It can also darken the screen and show a spinner and a message.</summary>
public sealed class IndicatorWithMessage : Component
{
    const int aboveEverything = 30_000;
    const float curtainAlpha = .8f;
    const double Darkens = .1;
    bool isShaded;

    sealed class State { public IndicatorWithMessage? Instance; }
    static State state => World.Current.Get<State>();

    required public Plane curtain { get; init; }
    required public Label message { get; init; }
    required public Image indicator { get; init; }

    [Template("IndicatorWithMessage")]
    static SceneObject Layout() => new Canvas
    {
        Layer = SortingLayer.Popup, Order = aboveEverything, Survives = true,
        Children =
        [
            new Shade { Tint = Color.Clear }.Into(out var curtain),
            new Image("spinner") { Y = 30, TakesTouch = false }.Into(out var indicator),
            new Label("", TextStyle.Label.At(26)) { Y = -60, Width = 560, Wraps = true }.Into(out var message),
        ],
    }.With(new IndicatorWithMessage { curtain = curtain, indicator = indicator, message = message });

    internal static IndicatorWithMessage Make()
    {
        var made = Templates.Make("IndicatorWithMessage")!;
        made.Active = false;
        World.Current.Add(made);
        return made.Require<IndicatorWithMessage>();
    }

    public static void Initialize()
    {
        if (!state.Instance.Exists()) state.Instance = Make();
    }

    public static void Show(bool enableCurtain, string text, bool enableIndicator)
    {
        Initialize();
        state.Instance!.ShowInternal(enableCurtain, text, enableIndicator);
    }

    public static void Hide() => state.Instance.OrNone()?.HideInternal();

    public static string Text
    {
        get => state.Instance?.InternalText ?? "";
        set
        {
            Initialize();
            state.Instance!.InternalText = value;
        }
    }

    public string InternalText { get => message.Text; set => message.Text = value; }

    /// <summary>With the curtain the spinner always turns. Without the curtain no message is shown.</summary>
    public void ShowInternal(bool enableCurtain, string text, bool enableIndicator)
    {
        var wasDark = IsDark;
        if (wasDark && !enableCurtain) Lift();
        Object.Active = true;
        curtain.Tint = new Color(.05f, .02f, .16f, enableCurtain ? curtainAlpha : 0);
        if (enableCurtain && !wasDark)
        {
            (curtain.Opacity, isShaded) = (0, false);
            curtain.FadeTo(1, Darkens);
        }
        message.Text = enableCurtain ? text : "";
        indicator.Active = enableCurtain || enableIndicator;
    }

    public void HideInternal()
    {
        if (IsDark) Lift();
        Object.Active = false;
    }

    bool IsDark => Object.Active && curtain.Tint.A > 0;
    void Lift() => Shade.Lift((Canvas)Object, new Shade { Tint = curtain.Tint, Opacity = curtain.Opacity });

    /// <summary>
    /// Turns the spinner in steps of 45 degrees: its picture has eight stars, from bright to faint. While a dialog in front darkens
    /// the screen, the curtain is clear: both together would be almost black.
    /// </summary>
    protected override void OnUpdate()
    {
        if (indicator.Active) indicator.Rotation = -World.Clock.Ticks / 5 * 45 % 360;
        if (isShaded == Dialog.Shades((Canvas)Object)) return;
        isShaded = !isShaded;
        Tweens.Current.KillTarget(curtain);
        curtain.FadeTo(isShaded ? 0 : 1, Darkens);
    }
}
