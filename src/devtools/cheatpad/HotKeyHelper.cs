/*
 * Collects developers' keys into one list, `HotKeyView.keyRegistries`, from which the view runs
 * them. `Initialize` makes the view and adds a listener, so that a screen's marked methods are
 * bound when it is entered and dropped when it is left. Methods marked for the whole game come
 * from a scan of the assembly and have no caller. Until `Initialize` has run there is no view, and
 * adding, removing or disabling keys does nothing.
 */
using System.Reflection;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>A key and what it does. Without a caller it works everywhere.</summary>
public sealed record HotKeyBinding(object? caller, Key keyCode, Key[] subKeyCodes, string comment, MethodInfo method)
{
    /// <summary>
    /// Looks at the sub keys only, so a binding without any is waiting all the time; the view tests
    /// `keyCode` itself.
    /// </summary>
    internal bool IsWaiting => Array.TrueForAll(subKeyCodes, Input.Current.IsKeyHeld);
    /// <summary>
    /// The delegate is an `Action`, so a marked method must return void and take no parameters, or
    /// creating the delegate throws.
    /// </summary>
    internal void Run() => method.CreateDelegate<Action>(method.IsStatic ? null : caller)();

    /// <summary>The key and its comment for the list of keys.</summary>
    internal string Line => $"<color=#FAD656>{string.Join(" + ", subKeyCodes.Append(keyCode).Select(NameOf))}</color>: {comment}";

    /// <summary>
    /// A digit is named by its distance from `Key.D0`, so `Key.D7` reads "7" in the list.
    /// </summary>
    static string NameOf(Key key) => key switch
    {
        Key.LeftBracket => "[",
        Key.RightBracket => "]",
        Key.Control => "Ctrl",
        >= Key.D0 and <= Key.D9 => ((int)(key - Key.D0)).ToString(),
        _ => key.ToString(),
    };
}

/// <summary>Developers' keys: those of the whole game, and those of the screens in use.</summary>
public static class HotKeyHelper
{
    const float Fast = 10, Slow = .1f;

    static State state => World.Current.Get<State>();
    static float TimeScale { get => World.Current.Clock.Scale; set => World.Current.Clock.Scale = value; }

    public static HotKeyView? HotKeyView => state.View;

    /// <summary>Called once, and only for developers. The keys of the whole game are collected in the background.</summary>
    public static void Initialize()
    {
        if (state.View != null) return;
        state.View = Templates.Make(nameof(HotKeyView), null)!.Require<HotKeyView>();
        ScreenListeners.Add(new Listener());
        // The result goes to the front of the list, so global keys come before those that screens
        // have added while the scan was running.
        Flow.Run(static async () => state.View!.keyRegistries.InsertRange(0, await Wait.Worker(FindGlobal)));
    }

    /// <summary>
    /// `NonPublic` is needed to find private methods such as `ShowList` below.
    /// </summary>
    static HotKeyBinding[] FindGlobal() =>
    [
        .. from type in Assembly.GetExecutingAssembly().GetTypes()
           from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
           let mark = method.GetCustomAttribute<GlobalHotKeyAttribute>()
           where mark != null
           select new HotKeyBinding(null, mark.KeyCode, mark.SubKeyCodes, mark.Comment, method),
    ];

    /// <summary>
    /// `GetMethods` without flags yields only public methods, inherited ones included, so a
    /// screen's private method isn't bound even when it has the mark.
    /// </summary>
    public static void AddKeyBindings(object caller) => state.View?.keyRegistries.AddRange(
        from method in caller.GetType().GetMethods()
        let mark = method.GetCustomAttribute<HotKeyAttribute>()
        where mark != null
        select new HotKeyBinding(caller, mark.KeyCode, mark.SubKeyCodes, mark.Comment, method));

    /// <summary>
    /// Compares by reference, so another screen that merely equals this one keeps its keys, and so
    /// do global bindings, whose caller is null.
    /// </summary>
    public static void RemoveKeyBindings(object caller) => state.View?.keyRegistries.RemoveAll(b => ReferenceEquals(b.caller, caller));
    public static void RemoveAllKeyRegistries() => state.View?.keyRegistries.Clear();
    public static void DisableHotKey() => SetDisabled(true);
    public static void EnableHotKey() => SetDisabled(false);

    static void SetDisabled(bool value)
    {
        if (state.View is { } view) view.Disabled = value;
    }

    // ---- The game's own ----

    [GlobalHotKey("Game speed up", Key.RightBracket)]
    static void FastenTimeScale() => TimeScale = TimeScale < 1 ? 1 : Fast;

    /// <summary>
    /// Passes through normal speed: from 10 the first press gives 1, and the second gives .1.
    /// </summary>
    [GlobalHotKey("Game speed down", Key.LeftBracket)]
    static void SlowDownTimeScale() => TimeScale = TimeScale > 1 ? 1 : Slow;

    [GlobalHotKey("This list", Key.F1)]
    static void ShowList() => _ = HotKeyView!.IsShown ? HotKeyView.HideAsync() : HotKeyView.ShowAsync();

    sealed class Listener : IScreenListener
    {
        public void OnScreenEnter(object screen) => AddKeyBindings(screen);
        public void OnScreenLeave(object screen) => RemoveKeyBindings(screen);
    }

    sealed class State { public HotKeyView? View; }
}
