using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// A developers' shortcut: the pad shows a button for it while its page or popup is in use, and while a component in them lives.
/// It stands on a public method without arguments. What the method says with <see cref="Shortcut.Say"/> the developer reads.
[AttributeUsage(AttributeTargets.Method)]
public sealed class CheatAttribute(string buttonName) : Attribute
{
    public string ButtonName { get; } = buttonName;
}

/// The same by a key, with others held if they're named.
[AttributeUsage(AttributeTargets.Method)]
public sealed class HotKeyAttribute(string comment, Key keyCode, params Key[] subKeyCodes) : Attribute
{
    public HotKeyAttribute(Key keyCode, string comment, params Key[] subKeyCodes) : this(comment, keyCode, subKeyCodes) { }

    public Key KeyCode { get; } = keyCode;
    public Key[] SubKeyCodes { get; } = subKeyCodes;
    public string Comment { get; } = comment;
}

/// On every page; it stands on a static method.
[AttributeUsage(AttributeTargets.Method)]
public sealed class GlobalHotKeyAttribute(string comment, Key keyCode, params Key[] subKeyCodes) : Attribute
{
    public GlobalHotKeyAttribute(Key keyCode, string comment, params Key[] subKeyCodes) : this(comment, keyCode, subKeyCodes) { }

    public Key KeyCode { get; } = keyCode;
    public Key[] SubKeyCodes { get; } = subKeyCodes;
    public string Comment { get; } = comment;
}

public static class Shortcut
{
    /// What a shortcut has found or done, or why it can't: in the log, and before the developer's eyes.
    public static void Say(string text)
    {
        Debugger.Debug(text);
        World.Current.Get<State>().Said?.Invoke(text);
    }

    public static event Action<string> Said
    {
        add => World.Current.Get<State>().Said += value;
        remove => World.Current.Get<State>().Said -= value;
    }

    /// What was opened stands behind the pad: the pad gives way.
    public static void StepAside() => World.Current.Get<State>().SteppedAside?.Invoke();

    public static event Action SteppedAside
    {
        add => World.Current.Get<State>().SteppedAside += value;
        remove => World.Current.Get<State>().SteppedAside -= value;
    }

    sealed class State
    {
        public Action<string>? Said;
        public Action? SteppedAside;
    }
}
