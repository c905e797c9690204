/*
 * Opens, queues and closes popups, with `_popupStack` as the record of what is open and
 * `currentPopup` as the one on top. `ShowPopup` pushes an item and `ClosePopup` pops it at once,
 * while the visible part runs later in the routines `CoShow` and `CoClose`, possibly after an
 * advertisement. Waiting popups hang in the queue of a stack item; on closing, that item turns
 * into the next one and returns to the stack, and `CoClose` then shows it.
 * `PopupShowAnimationCount` and `IsPopupClosing` make `ClosePopup` refuse while either routine is
 * at work.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>
/// The part for popups. They lie one above the other, by the depth of their cameras. Each can have a queue of popups
/// that are shown after it.
/// </summary>
public static partial class Scene
{
    /// <summary>
    /// An entry of the stack or of a queue. `hasShown` tells `CoClose` whether the entry on top
    /// still has to be shown.
    /// </summary>
    public sealed class PopupItem(SceneObject popup, object? param, Action<object?>? callback)
    {
        readonly Queue<PopupItem> queue = [];

        public SceneObject popup { get; private set; } = popup;
        public object? param { get; private set; } = param;
        public Action<object?>? callback { get; private set; } = callback;
        public bool hasShown { get; set; }

        /// <summary>A copy with an empty queue.</summary>
        public PopupItem(PopupItem item) : this(item.popup, item.param, item.callback) => hasShown = item.hasShown;

        public bool HasNext => queue.Count > 0;
        public IEnumerable<PopupItem> Waiting => queue;
        public void Append(PopupItem item) => queue.Enqueue(item);
        public void ClearQueue() => queue.Clear();

        /// <summary>Turns into the first popup of its queue, and keeps the rest of the queue.</summary>
        public void Next()
        {
            if (queue.TryDequeue(out var next)) next.CopyTo(this);
        }

        /// <summary>
        /// The queue is left out, which `Next` depends on: an item A with the queue B, C becomes B
        /// with the queue C. `hasShown` comes along too, so the item counts as not shown again.
        /// </summary>
        public void CopyTo(PopupItem item) => (item.popup, item.param, item.callback, item.hasShown) = (popup, param, callback, hasShown);
    }

    /// <summary>
    /// The object is switched off once it is registered. A second one of the same name is refused
    /// and left as it is.
    /// </summary>
    public static bool RegistPopup(SceneObject popupRoot)
    {
        if (!own._popupCache.TryAdd(popupRoot.Name, popupRoot))
        {
            Debugger.Error($"'{popupRoot.Name}' is already registered.");
            return false;
        }
        popupRoot.Active = false;
        return true;
    }

    /// <summary>
    /// Looks at the stack alone; a popup that waits in a queue doesn't count as open.
    /// </summary>
    public static bool IsPopupOpen(string popupName) => own._popupStack.Any(i => i.popup.Name == popupName);

    static SceneObject? FindNew(string popupName)
    {
        var popup = Find(own._popupCache, popupName, "popup");
        Debugger.Assert(own._popupStack.All(i => i.popup != popup), $"'{popupName}' popup aleady shown.");
        return popup;
    }

    // ---- Showing ----

    /// <summary>Shows a popup on top of all others. `onClose` is called with the value that `ClosePopup` gets.</summary>
    public static bool ShowPopup(string popupName, object? param = null, Action<object?>? onClose = null)
    {
        if (FindNew(popupName) is not { } popup) return false;
        // Taken before the push, since afterwards `Top` would be the new popup itself.
        var below = Top?.popup;
        own.currentPopup = popup;
        var item = new PopupItem(popup, param, onClose);
        own._popupStack.Push(item);
        Show(item, below);
        PopupEvent.PublishOnWillEnter();
        return true;
    }

    /// <summary>Shows a popup after the top one is closed, and after those that are already in its queue.</summary>
    public static void QueuePopup(string popupName, object? param = null, Action<object?>? onClose = null)
    {
        if (FindNew(popupName) is not { } popup) return;
        // With nothing open there is no queue to wait in, so the popup is shown right away.
        if (Top is { } top) top.Append(new PopupItem(popup, param, onClose));
        else ShowPopup(popupName, param, onClose);
    }

    static PopupItem? Top => own._popupStack.TryPeek(out var top) ? top : null;

    static void Show(PopupItem item, SceneObject? below)
    {
        // Set before the routine starts, so that `CoClose` doesn't show the same item a second
        // time.
        item.hasShown = true;
        Debugger.LogVerbose($">>>>>>>>>>>>>>> [ {item.popup.Name} ]");
        AfterInterstitial(item.popup, true, skip => CoShow(item.popup, item.param, below, skip));
    }

    // Starts `routine`, after an advertisement if one is due. Then it gets true, and the popup comes or goes without a motion.
    static void AfterInterstitial(SceneObject popup, bool isIn, Func<bool, IEnumerator<object?>> routine)
    {
        if (own.Interstitials is { IsRich: false } ads && ads.IsPossibleToShowInterstitial(popup.Name, isIn))
            ShowInterstitialWithSceneLock(popup, isIn, () => TaskManager.StartRoutine(routine(true)));
        else TaskManager.StartRoutine(routine(false));
    }

    /// <summary>
    /// `interstitialClose` is only handed on to the advertisement service, so a caller that depends
    /// on it checks first whether one is due, as `AfterInterstitial` does.
    /// </summary>
    public static void ShowInterstitialWithSceneLock(SceneObject popup, bool isIn, Action interstitialClose)
    {
        if (own.Interstitials is { } ads && ads.IsPossibleToShowInterstitial(popup.Name, isIn))
            ads.ShowInterstitial(popup.Name, isIn, interstitialClose);
    }

    static IEnumerator<object?> CoShow(SceneObject popup, object? param, SceneObject? below, bool skipsAnimation)
    {
        // A count and not a flag, because `ShowPopup` doesn't wait for an earlier popup, and
        // several may be on their way in together.
        PopupShowAnimationCount++;
        // Each popup lies one step above the one below. With a `popupBaseDepth` of 4, the first
        // gets 4 and the second 5.
        if (GetCamera(popup) is { } cam) cam.Depth = below != null ? (GetCamera(below)?.Depth ?? 0) + 1 : own.popupBaseDepth;
        if (below != null) SetCurtain(below, true);
        else DrawCurtainsOfScene(true);
        popup.Active = true;
        Tell(popup, "DoDataExchange");
        Tell(popup, "OnEnterPopup", param ?? popup);
        if (!skipsAnimation && popup.Get<IAnimationHandler>() is { } animation) yield return animation.CoShowAnimation();
        // Counted down before the check for existence; otherwise a popup destroyed during its
        // animation would leave `IsPopupShowing` true, and `ClosePopup` would refuse from then on.
        PopupShowAnimationCount--;
        if (!popup.Exists()) yield break;
        // If another popup has been opened on top meanwhile, this one's curtain has to stay
        // closed.
        if (popup == own.currentPopup) SetCurtain(popup, false);
        popup.Send("OnDidEnterPopup");
        PopupEvent.PublishOnDidEnter();
    }

    // ---- Closing ----

    /// <summary>Closes the popup on top, even if that has another name. Returns false while a popup comes or goes.</summary>
    public static bool ClosePopup(string popupName, object? param = null)
    {
        Debugger.Assert(own._popupCache.ContainsKey(popupName), $"'{popupName}' is not exist.");
        if (IsPopupClosing || IsPopupShowing)
        {
            Debugger.Warning($"Scene.ClosePopup : Another popup is {(IsPopupClosing ? "closing" : "showing")}.");
            return false;
        }
        if (!own._popupCache.ContainsKey(popupName) || CurrentPopup() is not { } current || Top is not { } item) return false;
        var isOther = current.Name != popupName;
        if (isOther) Debugger.LogVerbose($"'{popupName}' is not current popup. Current is {current.Name}");
        Debugger.Assert(!isOther, $"'{popupName}' is not current popup. Current is {current.Name}");
        Debugger.Assert(item.popup == current, "Popup stack piled wrong.");
        own._popupStack.Pop();
        // `closed` must be a copy, since `Next` overwrites `item`. Take A at the bottom and B on
        // top, with C in its queue: `below` is A, `closed` is B, and the stack becomes A, C.
        // `CoClose` then hides B and shows C above A.
        var (below, closed) = (Top?.popup, new PopupItem(item));
        if (item.HasNext)
        {
            item.Next();
            own._popupStack.Push(item);
        }
        own.currentPopup = Top?.popup;
        Debugger.LogVerbose($"<<<<<<<<<<<<<<< [ {closed.popup.Name} ]");
        AfterInterstitial(closed.popup, false, skip => CoClose(closed, below, param, skip));
        PopupEvent.PublishOnWillLeave();
        return true;
    }

    static IEnumerator<object?> CoClose(PopupItem closed, SceneObject? below, object? param, bool skipsAnimation)
    {
        var popup = closed.popup;
        IsPopupClosing = true;
        SetCurtain(popup, true);
        popup.Send("OnWillLeavePopup");
        if (!skipsAnimation && popup.Get<IAnimationHandler>() is { } animation) yield return animation.CoHideAnimation();
        // A popup destroyed during its animation ends the routine here, with the flag cleared so
        // that other popups can still be closed. In the normal case the flag stays true until the
        // popup is switched off.
        IsPopupClosing = popup.Exists();
        if (!IsPopupClosing) yield break;
        popup.Send("OnLeavePopup");
        PopupEvent.PublishOnDidLeave();
        popup.Active = false;
        if (Top is { } top) SetCurtain(top.popup, false);
        else DrawCurtainsOfScene(false);
        // Cleared before the callback, which may itself want to close a popup. `Top` is read again
        // after it, because the callback can change the stack.
        IsPopupClosing = false;
        closed.callback?.Invoke(param);
        if (Top is { hasShown: false } next) Show(next, below);
    }

    // ---- The end of all ----

    /// <summary>Empties all queues, so that no waiting popup is shown any more.</summary>
    public static void ClearQueuePopup()
    {
        // The waiting popups are dropped without a call of their callbacks. The assertion names
        // them, as queues are expected to be empty by now.
        foreach (var item in own._popupStack.Where(static i => i.HasNext))
        {
            Debugger.Assert(false, "Deleted Queue Popup!" + string.Concat(item.Waiting.Select(static i => " " + i.popup.Name)));
            item.ClearQueue();
        }
    }

    /// <summary>
    /// Empties only the stack. The popup objects aren't switched off, and `currentPopup` keeps its
    /// value until `LoadAdditiveScene` resets it.
    /// </summary>
    public static void ClearPopupStack()
    {
        if (own._popupStack.Count == 0) return;
        Debugger.Assert(false, "UnClosed Popup!" + string.Concat(own._popupStack.Select(static i => " " + i.popup.Name)));
        own._popupStack.Clear();
    }
}
