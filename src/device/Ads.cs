using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Device;

public enum AdUnit { Interstitial, Video }

public enum AdStep { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, Rewarded, Hidden }

/// <summary>Shows advertisements, one unit of each kind. `Stepped` tells what happens to them, on any thread.</summary>
public interface IAdService
{
    event Action<AdUnit, AdStep> Stepped;

    /// <summary>Raised when a shown advertisement has earned money. Passes its unit, the dollars, and the network that pays.</summary>
    event Action<AdUnit, double, string> RevenuePaid;

    /// <summary>Whether such advertisements are ever shown on this machine.</summary>
    bool Has(AdUnit unit);

    Task Start(string? key);
    void SetConsent(bool isGiven);
    bool IsReady(AdUnit unit);
    void Load(AdUnit unit);
    void Show(AdUnit unit);
}

/// <summary>A desktop has no advertisements. In place of a video the game shows a card, and a player who stays until its end gets the reward.</summary>
sealed class DesktopAds : IAdService
{
    readonly HashSet<AdUnit> ready = [];

    public event Action<AdUnit, AdStep>? Stepped;
    public event Action<AdUnit, double, string>? RevenuePaid { add { } remove { } }

    public bool Has(AdUnit unit) => unit == AdUnit.Video;
    public Task Start(string? key) => Task.CompletedTask;
    public void SetConsent(bool isGiven) { }
    public bool IsReady(AdUnit unit) => ready.Contains(unit);

    public void Load(AdUnit unit)
    {
        if (Has(unit)) ready.Add(unit);
        Stepped?.Invoke(unit, Has(unit) ? AdStep.Loaded : AdStep.LoadFailed);
    }

    public void Show(AdUnit unit)
    {
        if (!ready.Remove(unit))
        {
            Stepped?.Invoke(unit, AdStep.DisplayFailed);
            return;
        }
        World.Current.Add(new VideoCard(isWhole =>
        {
            if (isWhole) Stepped?.Invoke(unit, AdStep.Rewarded);
            Stepped?.Invoke(unit, AdStep.Hidden);
        }).Screen);
        Stepped?.Invoke(unit, AdStep.Displayed);
    }
}

/// <summary>The card in place of a video: Glint, a countdown that rests while the game is minimised, and a button to leave at any time.</summary>
sealed class VideoCard : Dialog
{
    const int InFront = 30000, Seconds = 10;
    readonly Label left = new("", TextStyle.Number.At(72)) { Top = 348 };
    readonly ProgressBar bar = new() { Top = 448, Width = 360 };
    readonly Action<bool> closed;
    double began;
    bool isClosed;

    public VideoCard(Action<bool> closed)
    {
        this.closed = closed;
        const string explanation = "Elsewhere an advertisement would play here. Stay with Glint for a moment instead.";
        Screen = new Canvas
        {
            Name = "Video", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
            Children =
            [
                new Shade { Opacity = .94f },
                new PopupPanel(540, 560)
                {
                    Children =
                    [
                        new Ribbon("A short rest") { Top = -46 },
                        new Glint(150) { Top = 60, Mood = GlintMood.Happy },
                        new Label(explanation, TextStyle.Body.At(22)) { Top = 248, Width = 440, Wraps = true },
                        left, bar,
                        new CloseButton { Top = -26, Right = -20, Name = "CloseVideo", Clicked = Leave },
                    ],
                },
            ],
        }.With(this);
    }

    public SceneObject Screen { get; }

    protected override void OnEnable()
    {
        base.OnEnable();
        began = World.Clock.Time;
    }

    protected override void OnUpdate()
    {
        var passed = World.Clock.Time - began;
        var seconds = (int)Math.Ceiling(Seconds - passed);
        left.Text = Math.Max(0, seconds).ToString();
        bar.Value = (float)(passed / Seconds);
        if (passed >= Seconds) Close(true);
        else base.OnUpdate();
    }

    protected override void Leave() => Close(false);

    /// <summary>Also answers if the card is destroyed from outside, since the caller waits for it.</summary>
    protected override void OnDestroy()
    {
        if (World.Root.IsActive) Leave();
    }

    void Close(bool isWhole)
    {
        if (isClosed) return;
        isClosed = true;
        SceneObject.Destroy(Screen);
        closed(isWhole);
    }
}
