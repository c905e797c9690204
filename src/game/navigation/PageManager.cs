using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

public interface IPageTransition
{
    Task TransitionIn(IPageHandler page);
    Task TransitionOut(IPageHandler outPage);
}

/// <summary>Keeps one current page and changes it by name.</summary>
public static class PageManager
{
    static State state => World.Current.Get<State>();

    public static IPageTransition? Transition { get => state.Transition; set => state.Transition = value; }
    public static bool IsChanging => state.IsChanging;
    public static IPageHandler? CurrentPage => state.CurrentPage;

    /// <summary>True while no popup is open, opening or closing.</summary>
    public static bool IsInFront => PopupManager.CurrentPopup == null && !PopupManager.IsChanging;

    /// <summary>True while a popup may open by itself: nothing stands before the page, and the player neither types nor clicks.</summary>
    public static bool IsIdle => IsInFront
        && !ScreenMultiLock.IsLock && !Input.Current.IsTyping && !Input.Current.IsPointerDown && !NativeInterface.IsAsking;

    /// <summary>Makes a page that isn't part of the scene yet. Returns null if there's no page of that name.</summary>
    internal static Func<string, IPageHandler?>? Maker { set => state.Maker = value; }

    public static void Add(string pageName, IPageHandler page) => state.Pages.Add(pageName, page);
    public static void Remove(string pageName) => state.Pages.Remove(pageName);
    public static int GetPageCount() => state.Pages.Count;

    /// <summary>Ignored while another change runs.</summary>
    public static void Change(string name, object? param = null)
    {
        if (!state.IsChanging) Flow.Run(() => ChangeAsync(name, param, true));
    }

    public static void ChangeImmediate(string name, object? param = null)
    {
        if (!state.IsChanging) Flow.Run(() => ChangeAsync(name, param, false));
    }

    /// <summary>Without a transition the whole change happens inside this call.</summary>
    public static async Task ChangeAsync(string name, object? param = null, bool enableTransition = true)
    {
        var pages = state;
        if ((pages.Pages.GetValueOrDefault(name) ?? pages.Maker?.Invoke(name)) is not { } next)
        {
            Debugger.LogError($"PageManager.ChangeAsync : there is no page {name}");
            return;
        }
        var transition = enableTransition ? pages.Transition : null;
        pages.IsChanging = true;
        EscapeButtonHandler.Instance.Lock();
        ScreenLock.Lock();
        try
        {
            if (pages.CurrentPage is { } old) await Leave(old, transition);
            pages.CurrentPage = next;
            next.Show();
            await Enter(next, param, transition);
        }
        finally
        {
            pages.IsChanging = false;
            EscapeButtonHandler.Instance.Unlock();
            ScreenLock.Unlock();
        }
    }

    static async Task Leave(IPageHandler page, IPageTransition? transition)
    {
        var handler = page as IHandler;
        ScreenListeners.Leave(page);
        Guard(() => handler?.OnWillLeave());
        GameSceneEvent.PublishOnWillLeave();
        if (transition != null) await transition.TransitionOut(page);
        Guard(() => handler?.OnDidLeave());
        GameSceneEvent.PublishOnDidLeave();
        if (page.Exists()) page.Hide();
        EscapeButtonHandler.Instance.Remove(0);
    }

    static async Task Enter(IPageHandler page, object? param, IPageTransition? transition)
    {
        var handler = page as IHandler;
        Guard(() => handler?.OnWillEnter(param));
        GameSceneEvent.PublishOnWillEnter();
        ScreenListeners.Enter(page);
        if (transition != null) await transition.TransitionIn(page);
        if (page is IEscapeListener listener) EscapeButtonHandler.Instance.Insert(0, listener);
        Guard(() => handler?.OnDidEnter(param));
        GameSceneEvent.PublishOnDidEnter();
    }

    // Only logs the exceptions of a page's hook. The change must go on, or the player would be left between two pages.
    static void Guard(Action hook)
    {
        try { hook(); }
        catch (Exception e) { Log.Exception(e); }
    }

    /// <summary>Leaves the current page without a transition. Afterwards there's no current page.</summary>
    public static void Clear()
    {
        var pages = state;
        if (pages.CurrentPage is { } page) Flow.Run(() => Leave(page, null));
        pages.CurrentPage = null;
        pages.IsChanging = false;
    }

    sealed class State
    {
        public readonly Dictionary<string, IPageHandler> Pages = [];
        public Func<string, IPageHandler?>? Maker;
        public IPageTransition? Transition;
        public bool IsChanging;
        public IPageHandler? CurrentPage;
    }
}
