/*
 * Runs the change from one scene to the next and holds the state that scenes, popups and overlays
 * share. `Init` collects the objects below the three roots into caches by name, and `ChangeTo`
 * calls it when there is no current scene. `Change` then drives a `Transition`, which calls back
 * into the `On...Scene` methods here to switch scenes on and off, send them their messages and
 * raise the events. `ChangeEngineScene` empties the popup stack, loads another engine scene and
 * ends in `ChangeTo`, which collects everything anew. The state belongs to the current `World`,
 * and `End` replaces it as a whole.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>
/// Shows and changes whole screens. Scenes, popups and overlays lie ready below three roots, each with its own camera.
/// One scene is shown at a time, with a transition to the next. Their methods, such as "OnEnterScene", are called by name.
/// </summary>
public static partial class Scene
{
    public const string kGameSceneName = "GameScene", kPopupWndName = "PopupWnd", kUIOverlayName = "UIOverlay";
    const float ESCAPE_TIME_INTERVAL = 1;
    const int LongestHistory = 10;

    /// <summary>
    /// Static members keep nothing themselves but reach their data through this, so a reference to
    /// the state shouldn't be kept across `End` or a change of `World.Current`.
    /// </summary>
    static State own => World.Current.Get<State>();

    sealed class State
    {
        public SceneObject? currentScene, currentPopup;
        public readonly Dictionary<string, SceneObject> _sceneCache = [], _popupCache = [], _overlayCache = [];
        public readonly Stack<PopupItem> _popupStack = [];
        public readonly CircularQuene<string> _sceneHistory = new(LongestHistory);
        public float popupBaseDepth, sceneChangeTime = 1, passTime, LoadingProgress;
        public bool enableAndroidEscapeEvent, moveBackward, allowOverLap = true, IsLocked, IsPopupClosing, IsSceneChanging;
        public int PopupShowAnimationCount;
        /// <summary>
        /// Not the same object as the "Fade" entry in `_transitionDic`, but of the same name, and
        /// names are what `TransitionName` compares.
        /// </summary>
        public Transition _transition = new FadeTransition();
        public IInterstitials? Interstitials;
        /// <summary>
        /// Keyed by `Name`, so a new transition needs a name of its own: `ToDictionary` throws on a
        /// duplicate.
        /// </summary>
        public readonly Dictionary<string, Transition> _transitionDic = new Transition[]
        {
            new FadeTransition(), new DelayTransition(), new SpotlightTransition(),
            new StarSpotlightTransition(), new HexagonSpotlightTransition(), new CustomTransition(), new InterstitialTransition(),
        }.ToDictionary(static t => t.Name);
    }

    // These are the events of the whole game, so they are also raised for the pages and popups of its own managers.
    public static event Action onPopupOpened { add => PopupEvent.OnWillEnter += value; remove => PopupEvent.OnWillEnter -= value; }
    public static event Action onPopupClosed { add => PopupEvent.OnWillLeave += value; remove => PopupEvent.OnWillLeave -= value; }
    public static event Action onSceneEntered { add => GameSceneEvent.OnWillEnter += value; remove => GameSceneEvent.OnWillEnter -= value; }
    public static event Action onSceneLeaved { add => GameSceneEvent.OnDidLeave += value; remove => GameSceneEvent.OnDidLeave -= value; }

    public static IInterstitials? Interstitials { get => own.Interstitials; set => own.Interstitials = value; }
    public static SceneObject? CurrentScene() => own.currentScene.OrNone();
    public static SceneObject? CurrentPopup() => own.currentPopup.OrNone();
    public static bool IsPopupOpen() => CurrentPopup() != null;
    public static float LoadingProgress { get => own.LoadingProgress; set => own.LoadingProgress = value; }
    public static bool IsLocked { get => own.IsLocked; set => own.IsLocked = value; }
    public static bool IsPopupClosing { get => own.IsPopupClosing; set => own.IsPopupClosing = value; }
    public static bool IsSceneChanging { get => own.IsSceneChanging; set => own.IsSceneChanging = value; }
    public static int PopupShowAnimationCount { get => own.PopupShowAnimationCount; set => own.PopupShowAnimationCount = value; }
    public static bool IsPopupShowing => PopupShowAnimationCount > 0;

    /// <summary>Whether a scene is added to the history even if it's followed by itself.</summary>
    public static bool AllowOverLap { get => own.allowOverLap; set => own.allowOverLap = value; }

    /// <summary>Seconds of a whole change; each scene gets half of them.</summary>
    public static float SceneChangeTime { get => own.sceneChangeTime; set => own.sceneChangeTime = Math.Max(0, value); }

    public static IEnumerable<string> TransitionNames => own._transitionDic.Keys;

    public static string TransitionName
    {
        get => own._transition.Name;
        set
        {
            if (value == own._transition.Name) return;
            // An unknown name trips the assertion and leaves the present transition in use.
            Debugger.Assert(own._transitionDic.ContainsKey(value));
            if (!own._transitionDic.TryGetValue(value, out var next)) return;
            own._transition = next;
            Debugger.LogVerbose("New transition name - " + value);
        }
    }

    // ---- What there is ----

    /// <summary>Finds all scenes, popups and overlays, and switches them off until they're shown.</summary>
    public static void Init()
    {
        own.popupBaseDepth = 0;
        Collect<IGameScene>(kGameSceneName, own._sceneCache);
        Collect<IPopupWnd>(kPopupWndName, own._popupCache);
        Collect<IUIOverlay>(kUIOverlayName, own._overlayCache);
        foreach (var member in own._sceneCache.Values.Concat(own._overlayCache.Values))
            if (GetCamera(member) is { } cam) own.popupBaseDepth = Math.Max(own.popupBaseDepth, cam.Depth);
        // Popups have to lie above all scenes and overlays. The sum is cut to a whole number and
        // still exceeds the greatest depth: 3 gives 4, and 3.5 gives 4.5 and then 4. As the search
        // starts from 0, the result is at least 1.
        own.popupBaseDepth = (int)(own.popupBaseDepth + 1);
    }

    static void Collect<T>(string rootName, Dictionary<string, SceneObject> cache) where T : class
    {
        // Any active object whose name contains `rootName` counts as a root, and only the first
        // one found is used. Without a root the cache keeps what it had.
        var roots = World.Current.Root.GetAllInChildren<SceneObject>().FindAll(o => o.IsActive && o.Name.Contains(rootName));
        Debugger.Assert(roots.Count == 1, "Root must be one : " + rootName);
        if (roots.Count == 0) return;
        // This also drops popups that were added by `RegistPopup`, so they have to be registered
        // after `Init`.
        cache.Clear();
        foreach (var child in roots[0].Children.ToArray())
        {
            Debugger.Assert(child.Get<T>() != null, "Cant found handler - " + child.Name);
            // The name is the key by which the child is shown later; of two children with the same
            // name, the later one replaces the earlier.
            cache[child.Name] = child;
            child.Active = false;
        }
    }

    /// <summary>Unlocks the screen and forgets everything. To be called when the scenes are gone.</summary>
    public static void End()
    {
        // The handler has to go and the curtains have to open while the old state is still there,
        // since both work through `own`. Only then is the state replaced.
        EnableAndroidEscapeEvent = false;
        if (IsLocked) Unlock();
        World.Current.Set(new State());
    }

    // ---- From scene to scene ----

    public static void ChangeTo(string sceneName, object? param = null)
    {
        if (CurrentScene() == null) Init();
        if (!own._sceneCache.ContainsKey(sceneName))
        {
            Debugger.Assert(false, $"'{sceneName}' scene not found.");
            return;
        }
        // Stays true until `OnDidEnterScene`, at the end of the transition.
        IsSceneChanging = true;
        // Tells `OnDidLeaveScene` to put the scene that is left into the history; `Back` sets the
        // opposite.
        own.moveBackward = false;
        TaskManager.StartRoutine(Change(sceneName, param));
    }

    static IEnumerator<object?> Change(string sceneName, object? param)
    {
        Debugger.LogVerbose($"=============== [ {sceneName} ] ===============");
        if (!own._sceneCache.TryGetValue(sceneName, out var target)) yield break;
        // One transition serves both halves. It is chosen before the switch, because
        // `CreateTransition` also looks at the scene that is about to leave. With a
        // `SceneChangeTime` of 1, each half gets .5 seconds.
        var (transition, half) = (CreateTransition(sceneName, true), SceneChangeTime * .5f);
        // The first scene of all has nothing to replace, so only the second half runs.
        if (CurrentScene() != null) yield return transition.TranslateOut(half, target);
        // The target may have been destroyed while the old scene was leaving.
        if (!target.Exists()) yield break;
        own.currentScene = target;
        yield return transition.TranslateIn(half, param);
    }

    /// <summary>
    /// The curtain closes before the scene hears that it will leave, so it gets no more touches
    /// from here on.
    /// </summary>
    internal static void OnWillLeaveScene()
    {
        if (CurrentScene() is not { } scene) return;
        SetCurtain(scene, true);
        scene.Send("OnWillLeaveScene");
        GameSceneEvent.PublishOnWillLeave();
    }

    internal static void OnDidLeaveScene(SceneObject? nextScene)
    {
        if (CurrentScene() is not { } scene) return;
        Tell(scene, "OnLeaveScene");
        scene.Active = false;
        // On the way back nothing is added, or `Back` would lead to and fro between two scenes.
        // With `allowOverLap` off, a change from A to A adds nothing, while A to B adds A. A null
        // `nextScene`, as in `LoadAdditiveScene`, counts as a different scene.
        if (!own.moveBackward && (own.allowOverLap || nextScene != scene)) own._sceneHistory.Add(scene.Name);
        GameSceneEvent.PublishOnDidLeave();
    }

    internal static void OnWillEnterScene(object? param)
    {
        if (CurrentScene() is not { } scene) return;
        // The scene is switched on first and then gets "DoDataExchange" before "OnEnterScene".
        // Without a `param` it receives itself.
        scene.Active = true;
        Tell(scene, "DoDataExchange");
        Tell(scene, "OnEnterScene", param ?? scene);
        Preferences.Flush();
        GameSceneEvent.PublishOnWillEnter();
    }

    internal static void OnDidEnterScene()
    {
        if (CurrentScene() is { } scene)
        {
            scene.Send("OnDidEnterScene");
            // A popup opened while the scene came in keeps the scene's curtain closed; `CoClose`
            // opens it once the last popup is gone.
            if (!IsPopupOpen()) SetCurtain(scene, false);
        }
        IsSceneChanging = false;
        GameSceneEvent.PublishOnDidEnter();
    }

    // Calls a method of a screen by name. Logs an error if it has none of that name.
    static void Tell(SceneObject member, string message, object? param = null)
    {
        if (!member.Send(message, param)) Log.Error($"{member} has nobody who receives {message}.");
    }

    // ---- History ----

    /// <summary>Goes back by one scene. Returns false if the history is empty.</summary>
    public static bool Back(object? param = null)
    {
        if (own._sceneHistory.Count == 0) return false;
        own.moveBackward = true;
        // `Pop` takes the entry out of the history at once. If no scene of that name is in the
        // cache, `Change` ends without doing anything.
        TaskManager.StartRoutine(Change(own._sceneHistory.Pop(), param));
        return true;
    }

    public static IReadOnlyList<string> History => own._sceneHistory;
    public static void ClearHistory() => own._sceneHistory.Clear();
    public static void AddHistory(string name) => own._sceneHistory.Add(name);

    // ---- Transitions ----

    /// <summary>The transition to use: the one set by `TransitionName`, unless an advertisement is due.</summary>
    public static Transition CreateTransition(string sceneName, bool isEnter)
    {
        if (own.Interstitials is not { IsRich: false } ads) return own._transition;
        // The advertisement for entering comes first, and the one for leaving is the second
        // choice. From A to B, the result is B with true if B's is possible, or else A with false
        // if A's is. `allowed` thus also tells `SetCond` which kind was chosen.
        var allowed = ads.IsPossibleToShowInterstitial(sceneName, true) && isEnter;
        var zone = allowed ? sceneName
            : CurrentScene() is { } scene && ads.IsPossibleToShowInterstitial(scene.Name, false) ? scene.Name
            : null;
        if (zone == null) return own._transition;
        // The key must equal the `Name` of `InterstitialTransition`, and the cast needs that type
        // under it.
        var transition = (InterstitialTransition)own._transitionDic["Interstitial"];
        transition.SetCond(zone, allowed);
        return transition;
    }

    // ---- Another set of scenes ----

    /// <summary>Replaces all scenes, popups and overlays by those of another engine scene. Meanwhile `loadingScene` is shown, unless it's "PASS".</summary>
    public static void ChangeEngineScene(string uSceneName, string sceneName, object? param = null, string loadingScene = "PASS")
    {
        // The queues hang on the items of the stack, so they have to be emptied and reported
        // before the stack is cleared.
        ClearQueuePopup();
        ClearPopupStack();
        TaskManager.StartRoutine(Replace(uSceneName, sceneName, param, loadingScene));
    }

    static IEnumerator<object?> Replace(string uSceneName, string sceneName, object? param, string loadingScene)
    {
        IsSceneChanging = true;
        // Calls `CoTransitionOut` directly, so the screen is covered without a lock and without
        // messages to the scene, which leaves later in `LoadAdditiveScene`. Since `isEnter` is
        // false, only an advertisement for the scene that leaves can be chosen.
        if (CurrentScene() != null) yield return CreateTransition("", false).CoTransitionOut(0);
        LoadingProgress = 0;
        // Zero seconds skip the progress loop, so the bar moves only for the scene that is really
        // wanted. The old scene leaves during this first load, if there is one.
        if (loadingScene != "PASS") yield return LoadAdditiveScene(loadingScene, 0);
        yield return LoadAdditiveScene(uSceneName, 2 * SceneChangeTime);
        Debugger.Assert(CurrentScene() == null);
        // With `currentScene` empty, `ChangeTo` calls `Init` and so finds the roots of the new
        // engine scene.
        ChangeTo(sceneName, param);
    }

    // Loads an engine scene, lets the current scene leave, and then puts the new one in its place.
    static IEnumerator<object?> LoadAdditiveScene(string sname, float minTranstionSec)
    {
        const float held = SceneLoad.Held;
        var load = Scenes.Load(sname);
        // Holds the new engine scene back until the old scene has left and the references to it
        // are gone.
        load.AllowsActivation = false;
        for (var elapsed = 0f; minTranstionSec > 0; elapsed += 1f / Clock.TicksPerSecond)
        {
            // The slower of time and loading sets the pace, so the bar doesn't jump on a quick
            // load. With 2 seconds, .5 elapsed and a progress of .8, `part` is .25. Dividing by
            // `held` below stretches the range so that the bar is full when `held` is reached. For
            // 0 seconds the loop doesn't run, which also avoids a division by zero.
            var part = Math.Min(elapsed / minTranstionSec, load.Progress);
            if (part >= held || load.IsDone) break;
            LoadingProgress = Math.Clamp(part / held, 0, 1);
            yield return null;
        }
        if (minTranstionSec > 0) LoadingProgress = 1;
        yield return WaitFor.Until(() => load.IsDone || load.Progress >= held);
        // With activation held back the load should stop at `held`; one that is already done
        // counts as failed, and the current scene stays.
        if (load.IsDone)
        {
            Log.Error("nextScene IsValid false");
            yield break;
        }
        if (CurrentScene() != null) yield return own._transition.TranslateOut(SceneChangeTime * .5f, null);
        // Cleared before the activation, so that nothing refers to objects of the old engine
        // scene.
        own.currentScene = own.currentPopup = null;
        Toolkit.Pool.Clear();
        load.AllowsActivation = true;
        yield return load.Done;
    }
}
