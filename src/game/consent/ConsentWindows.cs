using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Consent;

/// <summary>A question before the first game: lines to tick, and a button that waits for those that are needed.</summary>
public abstract class ConsentWindow : Component, IEscapeListener
{
    const float Width = 580, Edge = 28, LineHeight = 96;

    readonly List<CheckBox> needed = [];
    readonly Button startButton = new("") { Width = 330, Height = 96, Name = "StartPlaying" };

    /// <summary>Raised after the answers were stored.</summary>
    public event Action? OnDidClickStartPlaying;

    protected VoskConsentSetting Setting { get; private set; } = new();

    public void Initialize(VoskConsentSetting setting) => Setting = setting;

    protected abstract void Store();

    protected override void OnEnable() => EscapeButtonHandler.Instance.PushListener(this);
    protected override void OnDisable() => EscapeButtonHandler.Instance.Remove(this);

    /// <summary>Does nothing: Escape closes neither this window nor anything behind it.</summary>
    public void OnEscape() { }

    /// <summary>Builds the window. The names of its texts begin with `name`, and are the keys of their translations.</summary>
    protected SceneObject Window(string name, string title, string text, string start, params Element[] lines)
    {
        startButton.Text = start;
        startButton.Clicked = OnClickStartPlayingButton;
        startButton.Refused = PointAtMissing;
        var ribbon = new Ribbon(title) { Top = -50, IgnoresLayout = true };
        startButton.GetAllInChildren<Label>().First().Name = name + "Start";
        ribbon.GetAllInChildren<Label>().First().Name = name + "Title";
        CheckToggleStatus();
        return new Element
        {
            Stretch = true,
            Children =
            [
                new Shade { Opacity = .5f },
                new Column
                {
                    Width = Width, Spacing = 20, Padding = new(Edge, 66, Edge, 34),
                    Children =
                    [
                        new Image("popup-panel") { Left = -14, Right = -14, Top = -10, Bottom = -18, IgnoresLayout = true },
                        new Glint(130) { Mood = GlintMood.Happy },
                        new Label(text, TextStyle.Body.At(23)) { Name = name + "Text", Width = Width - 2 * Edge - 16, Wraps = true },
                        .. lines, startButton, ribbon,
                    ],
                },
            ],
        }.With(this, new RichTextLinker(), new FindAndLocalizeAllText());
    }

    /// <summary>Creates a line's check box. The button waits for all boxes with `isNeeded`.</summary>
    protected CheckBox Toggle(string name, bool isNeeded)
    {
        var box = new CheckBox { Left = 18, Name = name + "Toggle", Changed = _ => CheckToggleStatus() };
        if (isNeeded) needed.Add(box);
        return box;
    }

    /// <summary>A click anywhere on the line ticks its box, except on a link.</summary>
    protected static Element Line(CheckBox box, string name, string text)
    {
        var words = new LinkedText(text, TextStyle.Body.At(22))
        {
            Name = name, Left = 88, Right = 16, Top = 6, Bottom = 10,
            Wraps = true, Align = Align.Start,
            Missed = () => box.IsOn = !box.IsOn,
        };
        return new Card { Width = Width - 2 * Edge, Height = LineHeight, Name = name + "Line", Children = [box, words] }.With(new ToggleCard(box));
    }

    bool IsReady => needed.All(static b => b.IsOn);
    void CheckToggleStatus() => startButton.Enabled = IsReady;

    // Shakes the lines that the player still has to tick.
    void PointAtMissing()
    {
        foreach (var box in needed.Where(static b => !b.IsOn))
        {
            Tweens.Current.CompleteTarget(box.Parent!);
            _ = box.Parent!.PunchPosition(new(12, 0), .4, 8);
        }
    }

    void OnClickStartPlayingButton()
    {
        if (!IsReady) return;
        Store();
        OnDidClickStartPlaying?.Invoke();
    }
}

/// <summary>The window for all countries without one of their own: a single line to agree to.</summary>
public sealed class ConsentWorld : ConsentWindow
{
    [Template("ConsentWorld")]
    static SceneObject Layout()
    {
        var window = new ConsentWorld();
        return window.Window("World", "Welcome!", "", "Play", Line(window.Toggle("WorldTerms", true), "WorldTerms", "I agree."));
    }

    protected override void Store() => Pf.IsTOSAgreed = true;
}

/// <summary>The window for players in Korea. They must agree to the terms and to the privacy policy, but not to advertisements.</summary>
public sealed class ConsentKR : ConsentWindow
{
    CheckBox targetingAdsToggle = null!;

    [Template("ConsentKR_Portrait")]
    [Template("ConsentKR_Landscape")]
    static SceneObject Layout()
    {
        var window = new ConsentKR();
        var (terms, privacy) = (window.Toggle("KRTerms", true), window.Toggle("KRPrivacy", true));
        window.targetingAdsToggle = window.Toggle("KRAds", false);
        return window.Window("KR", "Welcome!", "", "Play",
            Line(terms, "KRTerms", "I agree."),
            Line(privacy, "KRPrivacy", "I agree."),
            Line(window.targetingAdsToggle, "KRAds", "I agree."));
    }

    protected override void Store()
    {
        Pf.IsTOSAgreed = true;
        Pf.IsTargetingAdsAgreed = targetingAdsToggle.IsOn;
    }
}

/// <summary>Terms and advertisements in one window. Players don't see it any more, as `BeginCmp` asks about advertisements.</summary>
public sealed class ConsentEU : ConsentWindow
{
    CheckBox targetingAdsToggle = null!;

    [Template("ConsentEU_Portrait")]
    [Template("ConsentEU_Landscape")]
    static SceneObject Layout()
    {
        var window = new ConsentEU();
        var terms = window.Toggle("EUTerms", true);
        window.targetingAdsToggle = window.Toggle("EUAds", false);
        return window.Window("World", "Welcome!", "", "Play",
            Line(terms, "WorldTerms", "I agree."),
            Line(window.targetingAdsToggle, "EUAds", "I agree."));
    }

    protected override void Store()
    {
        Pf.IsTOSAgreed = true;
        Pf.IsTargetingAdsAgreed = targetingAdsToggle.IsOn;
    }
}

/// <summary>Only asks about advertisements. Each change is stored at once.</summary>
public sealed class ConsentTargetingAds : ConsentWindow
{
    [Template("ConsentTargetingAds")]
    static SceneObject Layout()
    {
        var window = new ConsentTargetingAds();
        var box = window.Toggle("EUAds", false);
        box.IsOn = Pf.IsTargetingAdsAgreed;
        box.Changed = static on => Pf.IsTargetingAdsAgreed = on;
        return window.Window("Ads", "Advertisements", "", "Save", Line(box, "EUAds", "I agree."));
    }

    protected override void Store() { }
}
