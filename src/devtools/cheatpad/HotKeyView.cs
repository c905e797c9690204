/*
 * Holds the bindings that `HotKeyHelper` registers, runs them from `OnUpdate`, and lists them on a
 * curtain that fades in and out. `Layout` attaches the view to the canvas and switches off only
 * the curtain inside it, so keys are still handled while the list is hidden. The text is written
 * in `ShowAsync`, so keys that are bound while the list is open appear when it is next shown.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>Runs what developers' keys do, and shows a list of these keys.</summary>
public sealed class HotKeyView : Component
{
    const int InFront = 33500;
    const double FadeIn = .15, FadeOut = .075;

    readonly Element curtain = new() { Stretch = true, Active = false };
    readonly Label globalHotkeyText = TextBlock(), localHotkeyText = TextBlock();

    public int keyCount => keyRegistries.Count;
    internal List<HotKeyBinding> keyRegistries { get; } = [];
    public bool Disabled { get; set; }
    public bool IsShown => curtain.Active;

    static Label TextBlock() => new("", TextStyle.BodyOnDark.At(22)) { Width = 480, Wraps = true, Align = Align.Start };

    [Template(nameof(HotKeyView))]
    static SceneObject Layout()
    {
        var view = new HotKeyView();
        var card = new Column
        {
            Width = 560, Spacing = 26, Padding = new(40, 44, 40, 44), TakesTouch = true,
            Children =
            [
                new Image("hud-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                view.globalHotkeyText,
                view.localHotkeyText,
            ],
        };
        foreach (var part in new Element[] { new Shade { Opacity = .5f, Clicked = view.OnClickAnywhere }, card }) view.curtain.Add(part);
        return new Canvas { Layer = SortingLayer.Popup, Order = InFront, Children = [view.curtain] }.With(view, new PreserveSceneObject());
    }

    /// <summary>If several bindings fit the keys that are held, only those run that need the most keys.</summary>
    protected override void OnUpdate()
    {
        var input = Input.Current;
        if (IsShown && input.IsKeyDown(Key.Escape))
        {
            input.Use(Key.Escape);
            OnEscape();
        }
        // Only the bindings stop here; Escape has been handled above and closes the list even
        // while keys are disabled.
        if (Disabled || input.IsTyping || !input.IsAnyKeyDown) return;
        // `FindAll` makes a new list, so a binding that adds or removes keys while it runs doesn't
        // disturb the loop below.
        var waiting = keyRegistries.FindAll(static b => b.IsWaiting);
        if (waiting.Count == 0) return;
        // Counts every waiting binding, before its own key is tested. While Ctrl is held, a
        // binding for Ctrl + F2 makes this 1, and a binding for F3 alone doesn't run.
        var most = waiting.Max(static b => b.subKeyCodes.Length);
        foreach (var binding in waiting.Where(b => b.subKeyCodes.Length == most && input.IsKeyDown(b.keyCode)))
        {
            Log.Info($"<color=#FAD656>{binding.comment}</color>");
            World.Guard(binding.Run);
        }
    }

    public async Task ShowAsync()
    {
        globalHotkeyText.Text = List("### Global Hotkeys", keyRegistries.Where(static b => b.caller == null));
        localHotkeyText.Text = List("### Hotkeys used by this Page or Popups", keyRegistries.Where(static b => b.caller != null));
        (curtain.Active, curtain.Opacity) = (true, 0);
        await Fade(1, FadeIn);
    }

    /// <summary>
    /// `DefaultIfEmpty` has to come before `Prepend`: the title would otherwise count as an entry,
    /// and "none" would not appear.
    /// </summary>
    static string List(string title, IEnumerable<HotKeyBinding> bindings) =>
        string.Join('\n', bindings.Select(static b => b.Line).DefaultIfEmpty("none").Prepend($"<b>{title}</b>"));

    public async Task HideAsync()
    {
        // The curtain stays active until the fade has ended, so `IsShown` is still true in the
        // meantime.
        await Fade(0, FadeOut);
        curtain.Active = false;
    }

    async Task Fade(float to, double seconds) => await curtain.FadeTo(to, seconds);
    public void HideImmediately() => curtain.Active = false;
    public void OnClickAnywhere() => _ = HideAsync();
    public void OnEscape() => _ = HideAsync();
}
