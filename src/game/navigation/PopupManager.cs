using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>An animation that replaces the popups' own ones, for those popups that it accepts.</summary>
public interface IGlobalPopupAnimation
{
    bool CanAnimateIn(string popupName);
    bool CanAnimateOut(string popupName);
}

/// <summary>
/// Opens dialogs by name above the current page, keeps the open ones on a stack, lets others wait behind
/// the top one, and hands each opener the value its popup was closed with.
/// </summary>
public static class PopupManager
{
    static State state => World.Current.Get<State>();

    public static IGlobalPopupAnimation? GlobalAnimation { get => state.GlobalAnimation; set => state.GlobalAnimation = value; }
    public static IPopupMemoryPolicy MemoryPolicy
    {
        get => state.Policy ??= new PopupInstantiatePolicy(false);
        set => state.Policy = value;
    }
    public static bool IsChanging => state.IsChanging;

    /// <summary>Completes once no popup is opening or closing.</summary>
    public static Task Settled() => Wait.Until(static () => !IsChanging);
    public static IPopupHandler? CurrentPopup => state.Open.Count > 0 ? state.Open[^1].Popup : null;
    public static IReadOnlyList<IPopupHandler> GetOpenedPopups => [.. state.Open.Select(i => i.Popup)];
    public static int GetPopupStackCount() => state.Open.Count;

    public static void Add(string popupName, IPopupHandler popup) => state.Popups.Add(popupName, popup);
    public static void Remove(string popupName) => state.Popups.Remove(popupName);
    public static bool Contains(string popupName) => state.Popups.ContainsKey(popupName);
    public static int GetPopupCount() => state.Popups.Count;
    public static void ClearPopups() => state.Popups.Clear();

    // ---- Opening ----

    public static void Show(string popupName, object? param = null) => Flow.Run(() => ShowAsync(popupName, param));
    public static void Show(string popupName, Action<object?> closeCallback) => Show(popupName, null, closeCallback);
    public static void Show(string popupName, object? param, Action<object?>? closeCallback) =>
        Flow.Run(() => Open(popupName, param, closeCallback, null));

    /// <summary>Completes with the value the popup is closed with; with null when it couldn't be shown.</summary>
    public static Task<object?> ShowAsync(string popupName, object? param = null)
    {
        var closed = new TaskCompletionSource<object?>();
        Flow.Run(() => Open(popupName, param, value => closed.TrySetResult(value), () => closed.TrySetResult(null)));
        return Wait.For(closed.Task);
    }

    /// <summary>Shows at once when no popup is open, else after those that already wait behind the top one.</summary>
    public static void Queue(string popupName, object? param = null, Action<object?>? closeCallback = null) =>
        Flow.Run(() => Enqueue(popupName, param, closeCallback, null));

    public static Task<object?> QueueAsync(string popupName, object? param = null)
    {
        var closed = new TaskCompletionSource<object?>();
        Flow.Run(() => Enqueue(popupName, param, value => closed.TrySetResult(value), () => closed.TrySetResult(null)));
        return Wait.For(closed.Task);
    }

    static async Task Open(string popupName, object? param, Action<object?>? closeCallback, Action? dropped)
    {
        if (await LoadOrCreatePopup(popupName) is { } popup)
            await ShowInternal(new PopupItem(popup, param, closeCallback) { Dropped = dropped });
        else dropped?.Invoke();
    }

    static async Task Enqueue(string popupName, object? param, Action<object?>? closeCallback, Action? dropped)
    {
        if (await LoadOrCreatePopup(popupName) is { } popup)
        {
            await Enqueue(new PopupItem(popup, param, closeCallback) { Dropped = dropped });
            return;
        }
        Debugger.LogError($"POPUP NOT EXIST: {popupName}");
        dropped?.Invoke();
    }

    static Task Enqueue(PopupItem item)
    {
        if (state.Open.Count == 0) return ShowInternal(item);
        state.Open[^1].QueuePopup(item);
        return Task.CompletedTask;
    }

    static async Task<IPopupHandler?> LoadOrCreatePopup(string popupName)
    {
        if (state.Popups.TryGetValue(popupName, out var known)) return known;
        IPopupHandler? loaded = null;
        try { loaded = await MemoryPolicy.LoadPopup(popupName); }
        catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        if (loaded == null) Debugger.LogError("LoadOrCreatePopup: PopupHandler == null");
        else state.Popups[popupName] = loaded;
        return loaded;
    }

    static async Task ShowInternal(PopupItem item)
    {
        if (state.IsChanging || item.Popup.IsActivePopup())
        {
            Debugger.LogWarning(state.IsChanging ? "Popup IsChanging" : "Target Popup is Active Already.");
            item.DropChain();
            item.Dropped?.Invoke();
            return;
        }
        await ShowInternalAsync(item);
    }

    static async Task ShowInternalAsync(PopupItem item)
    {
        Debugger.LogVerbose("PopupManager.ShowInternalAsync START");
        var popup = item.Popup;
        var handler = popup as IHandler;
        var change = BeginChange();
        try
        {
            popup.AddSortingOrder(CurrentPopup is { } below ? below.GetSortingOrder() + 1 : 1);
            state.Open.Add(item);
            popup.Show();
            Guard(() => handler?.OnWillEnter(item.Param));
            PopupEvent.PublishOnWillEnter();
            ScreenListeners.Enter(popup);
            if (AnimationOf(popup, static (g, name) => g.CanAnimateIn(name)) is { } animation) await Play(animation.AnimationIn);
            if (!change.IsCurrent) return;
            Guard(() => handler?.OnDidEnter(item.Param));
            PopupEvent.PublishOnDidEnter();
        }
        finally
        {
            if (change.IsCurrent && popup is IEscapeListener listener) EscapeButtonHandler.Instance.PushListener(listener);
            change.End();
        }
    }

    static IPopupAnimation? AnimationOf(IPopupHandler popup, Func<IGlobalPopupAnimation, string, bool> accepts) =>
        GlobalAnimation is { } global and IPopupAnimation shared && accepts(global, popup.GetName()) ? shared : popup.GetAnimation();

    // ---- Closing ----

    /// <summary>Closes the top popup; nothing happens while one opens or closes.</summary>
    public static void Close(object? param = null, bool destroy = false) => Flow.Run(() => CloseAsync(param, destroy));

    static async Task CloseAsync(object? param, bool destroy)
    {
        if (state.IsChanging || state.Open.Count == 0) return;
        await CloseItem(state.Open[^1], param, destroy);
    }

    /// <summary>Closes the lowest open popup of that name, wherever it stands.</summary>
    public static void CloseByName(string popupName, object? param = null, bool destroy = false)
    {
        if (state.IsChanging || state.Open.Find(i => i.Popup.GetName() == popupName) is not { } item) return;
        Flow.Run(() => CloseItem(item, param, destroy));
    }

    public static void CloseAll(object? param = null, bool destroy = false)
    {
        if (state.IsChanging) return;
        Flow.Run(async () =>
        {
            while (state.Open.Count > 0)
            {
                await CloseItem(state.Open[^1], param, destroy);
                // The close callback may have opened another popup.
                await Settled();
            }
        });
    }

    static async Task CloseItem(PopupItem item, object? param, bool destroy)
    {
        state.Open.Remove(item);
        await CloseInternalAsync(item, param);
        if (destroy) Release(item.Popup);
    }

    // Destroys a closed popup, unless it's open again or still waits to be: the same popup may be queued several times.
    static void Release(IPopupHandler popup)
    {
        var name = popup.GetName();
        if (state.Open.Exists(i => i.Leads(popup))) return;
        if (MemoryPolicy.DestroyPopup(name)) state.Popups.Remove(name);
    }

    static async Task CloseInternalAsync(PopupItem item, object? param)
    {
        Debugger.LogVerbose("PopupManager.CloseInternalAsync START");
        var popup = item.Popup;
        var change = BeginChange();
        try
        {
            Leaving(popup);
            if (AnimationOf(popup, static (g, name) => g.CanAnimateOut(name)) is { } animation) await Play(animation.AnimationOut);
            CloseAfter(popup);
        }
        finally { change.End(); }
        item.Close(param);
        if (item.NextPopupItem is not { } next) return;
        if (state.IsChanging) await Enqueue(next);
        else await ShowInternal(next);
    }

    static void Leaving(IPopupHandler popup)
    {
        ScreenListeners.Leave(popup);
        Guard(() => (popup as IHandler)?.OnWillLeave());
        PopupEvent.PublishOnWillLeave();
    }

    static void CloseAfter(IPopupHandler popup)
    {
        Debugger.LogVerbose("PopupManager.CloseAfter START");
        Guard(() => (popup as IHandler)?.OnDidLeave());
        PopupEvent.PublishOnDidLeave();
        Dusk.Follow();
        if (popup.Exists())
        {
            popup.ResetSortingOrder();
            popup.Hide();
        }
        if (popup is IEscapeListener listener) EscapeButtonHandler.Instance.Remove(listener);
    }

    /// <summary>Closes the top popup without animation, and drops the requests that wait behind it.</summary>
    public static void CloseImmediate(object? param = null)
    {
        if (state.IsChanging || state.Open.Count == 0) return;
        var item = state.Open[^1];
        state.Open.Remove(item);
        var change = BeginChange();
        try
        {
            Leaving(item.Popup);
            CloseAfter(item.Popup);
        }
        finally { change.End(); }
        item.Close(param);
        item.DropChain();
    }

    public static void CloseAllImmediate(object? param = null, bool destroy = false)
    {
        if (state.IsChanging) return;
        for (var left = state.Open.Count; left > 0 && state.Open.Count > 0; left--)
        {
            var popup = state.Open[^1].Popup;
            CloseImmediate(param);
            if (destroy) Release(popup);
        }
    }

    /// <summary>Closes all popups at once, because their scene has gone away. Their openers get null.</summary>
    public static void Clear()
    {
        var open = state.Open.ToArray();
        if (open.Length == 0)
        {
            state.Change?.End();
            return;
        }
        Leaving(open[^1].Popup);
        state.Open.Clear();
        state.Change?.End();
        foreach (var item in open)
        {
            ScreenListeners.Leave(item.Popup);
            CloseAfter(item.Popup);
            Release(item.Popup);
        }
        foreach (var item in open) item.CallCloseCallback(null);
    }

    // ---- One change at a time ----

    static Change BeginChange() => state.Change = new Change();

    // Locks the screen and the back key while a popup opens or closes. `End` may be called several times.
    sealed class Change
    {
        readonly State owner = state;
        bool over;

        public Change()
        {
            owner.IsChanging = true;
            EscapeButtonHandler.Instance.Lock();
            ScreenMultiLock.Lock();
        }

        public bool IsCurrent => !over;

        public void End()
        {
            if (over) return;
            over = true;
            if (owner.Change == this) owner.IsChanging = false;
            EscapeButtonHandler.Instance.Unlock();
            ScreenMultiLock.Unlock();
        }
    }

    static void Guard(Action hook)
    {
        try { hook(); }
        catch (Exception e) { Log.Exception(e); }
    }

    static async Task Play(Func<Task> animation)
    {
        try { await animation(); }
        catch (Exception e) when (!World.Current.IsEnding) { Log.Exception(e); }
    }

    sealed class State
    {
        public readonly Dictionary<string, IPopupHandler> Popups = [];
        public readonly List<PopupItem> Open = [];
        public IGlobalPopupAnimation? GlobalAnimation;
        public IPopupMemoryPolicy? Policy;
        public bool IsChanging;
        public Change? Change;
    }
}
