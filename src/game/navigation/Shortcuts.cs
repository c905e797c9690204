using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>
/// Marks a public method without arguments, in a page, a popup or a component inside, as a developers' shortcut.
/// The developers' pad shows a button for it while that screen is in use. <see cref="Shortcut.Say"/> shows the result.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CheatAttribute(string buttonName) : Attribute
{
    public string ButtonName { get; } = buttonName;
}

/// <summary>Marks a method of a page or popup that a developer can run with a key, while holding all of `SubKeyCodes`.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class HotKeyAttribute(string comment, Key keyCode, params Key[] subKeyCodes) : Attribute
{
    public HotKeyAttribute(Key keyCode, string comment, params Key[] subKeyCodes) : this(comment, keyCode, subKeyCodes) { }

    public Key KeyCode { get; } = keyCode;
    public Key[] SubKeyCodes { get; } = subKeyCodes;
    public string Comment { get; } = comment;
}

/// <summary>Marks a static method that a developer can run with a key on every page.</summary>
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
    /// <summary>Logs what a shortcut has found or done, or why it can't, and shows it to the developer.</summary>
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

    /// <summary>Closes the developers' pad, which would cover what the shortcut has opened.</summary>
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
