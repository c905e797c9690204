/*
 * Switches overlays, curtains and the screen lock, handles the back key, and finds and measures
 * objects. A screen needs two children for this: a camera named "cam", and a "curtain" with a
 * collider that is sized from that camera. `Lock` and `Unlock` go through `DrawCurtains`, which
 * picks the current popup, or else the scene with its active overlays, and ends in `SetCurtain`.
 * The overlay cache, the popup stack and the lock flag are shared through `own`, and the cache
 * must be filled before an overlay can be shown.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>The part for overlays, cameras, curtains and the back key, with methods that find objects and measure them.</summary>
public static partial class Scene
{
    /// <summary>
    /// Evaluated anew at each enumeration, so it follows overlays that are switched on or off in
    /// between. `Exists` is asked first, because the cache can still hold objects that are gone.
    /// </summary>
    static IEnumerable<SceneObject> ActiveOverlays => own._overlayCache.Values.Where(static o => o.Exists() && o.Active);

    public static void ShowOverlay(string overlayName, object? param = null)
    {
        if (Find(own._overlayCache, overlayName, "overlay") is not { } overlay) return;
        // The overlay becomes active before it gets its messages. Its curtain opens last, so one
        // left closed by `CloseOverlay` keeps touches out until the overlay has been set up.
        overlay.Active = true;
        Tell(overlay, "DoDataExchange");
        Tell(overlay, "OnEnterUIOveray", param ?? overlay);
        SetCurtain(overlay, false);
    }

    public static void CloseOverlay(string overlayName)
    {
        if (Find(own._overlayCache, overlayName, "overlay") is not { } overlay) return;
        Tell(overlay, "OnLeaveUIOveray");
        overlay.Active = false;
        SetCurtain(overlay, true);
    }

    /// <summary>
    /// An unknown name trips the assertion and comes back as null, on which the callers return
    /// without doing anything.
    /// </summary>
    static SceneObject? Find(Dictionary<string, SceneObject> cache, string name, string kind)
    {
        var found = cache.GetValueOrDefault(name);
        Debugger.Assert(found != null, $"'{name}' {kind} not found.");
        return found;
    }

    // ---- Cameras ----

    public static Camera? SceneCamera => GetCamera(CurrentScene());
    public static Camera? PopupCamera => GetCamera(CurrentPopup());
    /// <summary>
    /// Depths of 2, 5 and 0 give the camera with 5. The result is null if no active overlay has a
    /// camera with a depth above 0.
    /// </summary>
    public static Camera? TopOverlayCamera =>
        ActiveOverlays.Select(GetCamera).Where(static c => c is { Depth: > 0 }).MaxBy(static c => c!.Depth);

    /// <summary>
    /// Null comes back for a null argument, and also if the child "cam" is missing or isn't a
    /// `Camera`; the assertions report these cases.
    /// </summary>
    public static Camera? GetCamera(SceneObject? sceneMember)
    {
        Debugger.Assert(sceneMember != null, "Scene.GetCamera sceneMember is null");
        if (sceneMember == null) return null;
        Debugger.Assert(sceneMember.GetHandler() != null);
        var cam = sceneMember.Find("cam") as Camera;
        Debugger.Assert(cam != null);
        return cam;
    }

    /// <summary>
    /// With a `HalfHeight` of 5 and an `Aspect` of .5, the view is 5 wide and 10 high.
    /// </summary>
    public static Vector2 GetCameraSizeInWorldSpace(Camera cam) => new(2 * cam.HalfHeight * cam.Aspect, 2 * cam.HalfHeight);

    /// <summary>Shows or hides the picture of the screen that `scene` belongs to, and opens the curtain of `scene`.</summary>
    public static void TurnOnCamera(SceneObject scene, bool isOn)
    {
        if (scene.FindCameraForObject()?.Parent is Visual screen) screen.IsShown = isOn;
        SetCurtain(scene, false);
    }

    /// <summary>Keeps touches from a strip at the lower edge, where an advertisement stands.</summary>
    public static void BlockBanner(Camera? cam)
    {
        const float part = .078125f;
        Debugger.Assert(cam != null);
        if (cam == null) return;
        var size = GetCameraSizeInWorldSpace(cam);
        var strip = cam.Get<Collider>() ?? cam.AddComponent<Collider>();
        // The centre lies half a strip above the lower edge. With a `HalfHeight` of 5, the strip
        // is .78125 high and centred at -4.609375, so it reaches from -5 up to -4.21875.
        strip.Box = Box.Around(new(0, -(cam.HalfHeight - cam.HalfHeight * part)), size with { Y = size.Y * part });
        strip.Enabled = true;
    }

    // ---- Curtains ----

    /// <summary>Closes or opens the curtain of a screen. A closed one catches every touch.</summary>
    public static void SetCurtain(SceneObject? sceneMember, bool isOn)
    {
        Debugger.Assert(sceneMember != null, "sceneMember is null");
        if (sceneMember == null || GetCurtain(sceneMember) is not { } curtain) return;
        if (isOn && GetCamera(sceneMember) is { } cam)
        {
            // A margin of a fifth lets the curtain reach past the edges: a view of 5 by 10 gets a
            // curtain of 6 by 12. The size is set at each closing, so it follows a camera that has
            // changed since.
            var size = GetCameraSizeInWorldSpace(cam) * 1.2f;
            curtain.Require<Collider>().Box = Box.Around(default, size);
            if (curtain is Element cover) cover.Size = size;
        }
        // `Send` is used here instead of `Tell`, so a screen may do without this method and no
        // error is logged.
        sceneMember.Send("OnCurtainActive", isOn);
        curtain.Active = isOn;
    }

    public static SceneObject? GetCurtain(SceneObject sceneMember)
    {
        var curtain = sceneMember.Find("curtain");
        Debugger.Assert(sceneMember.GetHandler() != null && curtain?.Get<Collider>() != null);
        return curtain;
    }

    public static void Lock() => Lock(false, "");
    public static void Lock(bool enableCurtain) => Lock(enableCurtain, "Loading...");
    public static void Lock(string message) => Lock(true, message);

    public static void Lock(bool enableCurtain, string message)
    {
        DrawCurtains(true);
        ScreenLock.Lock(enableCurtain, message);
        IsLocked = true;
    }

    public static void Unlock()
    {
        DrawCurtains(false);
        ScreenLock.Unlock();
        IsLocked = false;
    }

    /// <summary>
    /// The curtain of the popup is enough while one is open, since `CoShow` has closed those below
    /// it. The choice depends on the popup that is current at the time of this call.
    /// </summary>
    static void DrawCurtains(bool isOn)
    {
        if (CurrentPopup() is { } popup) SetCurtain(popup, isOn);
        else DrawCurtainsOfScene(isOn);
    }

    static void DrawCurtainsOfScene(bool isOn)
    {
        if (CurrentScene() is { } scene) SetCurtain(scene, isOn);
        foreach (var overlay in ActiveOverlays) SetCurtain(overlay, isOn);
    }

    // ---- The back key ----

    /// <summary>Whether the back key calls "OnEscape" of the top screen, once a second at most.</summary>
    public static bool EnableAndroidEscapeEvent
    {
        get => own.enableAndroidEscapeEvent;
        set
        {
            // Removing the handler first keeps it from being attached twice when the property is
            // set to true again; removing one that isn't attached does nothing.
            Input.Current.Settled -= OnAndroidEscape;
            if (value) Input.Current.Settled += OnAndroidEscape;
            own.enableAndroidEscapeEvent = value;
        }
    }

    static void OnAndroidEscape()
    {
        // The time adds up with each `Settled` event, also while the screen is locked, and only an
        // accepted key resets it. So the first press after a long rest works at once, and a second
        // one within `ESCAPE_TIME_INTERVAL` is ignored.
        own.passTime += 1f / Clock.TicksPerSecond;
        if (IsLocked || Input.Current.IsTyping || own.passTime < ESCAPE_TIME_INTERVAL || !Input.Current.IsKeyUp(Key.Escape)) return;
        own.passTime = 0;
        Escape();
    }

    public static void Escape()
    {
        // An open popup takes the key, and the scene below doesn't hear of it.
        if ((CurrentPopup() ?? CurrentScene()) is { } top) top.Send("OnEscape");
        else Debugger.Warning("Escape : Does not response any scene or popup.");
    }

    /// <summary>Calls a method of every shown screen that has a component `T`. Returns false if there is no such screen.</summary>
    public static bool SendMessage<T>(string messageName, object? param = null, bool needsReceiver = false) where T : class
    {
        // `ToArray` fixes the list before the first call, because a receiver may open or close
        // popups and overlays. `OfType` drops the null that stands for a missing scene.
        var receivers = new[] { CurrentScene() }
            .Concat(own._popupStack.Select(static i => i.popup).Where(static p => p.Active))
            .Concat(ActiveOverlays)
            .OfType<SceneObject>()
            .Where(static o => o.Get<T>() != null)
            .ToArray();
        foreach (var receiver in receivers)
            if (needsReceiver) Tell(receiver, messageName, param ?? receiver);
            else receiver.Send(messageName, param ?? receiver);
        return receivers.Length > 0;
    }

    // ---- About objects ----

    /// <summary>Finds an object by name. Those that are switched off are left out.</summary>
    public static SceneObject? FindInChildren(SceneObject go, string name) => go.GetAllInChildren<SceneObject>().Find(o => o.Name == name);

    /// <summary>What an object and everything below it cover in the world.</summary>
    public static Box GetRenderBound(SceneObject go) =>
        go.GetAllInChildren<Visual>().Where(static v => v.LocalBounds.Size != default)
            .Aggregate(new Box(go.WorldPosition.X, go.WorldPosition.Y, 0, 0), static (all, v) => all.Union(v.Bounds));

    /// <summary>Like `GetRenderBound`, but with all areas that can be touched, and relative to the object's position.</summary>
    public static Box GetBound(SceneObject go)
    {
        // Collider boxes are local to their objects, so each goes through its matrix before it is
        // joined. The box of `GetRenderBound` starts empty at the object's position, which
        // therefore counts as covered: an object at x = 10 with one picture from 12 to 14 gets 10
        // to 14, that is, a centre of 2 and a width of 4.
        var all = go.GetAllInChildren<Collider>()
            .Aggregate(GetRenderBound(go), static (all, c) => all.Union(c.Box.Transform(c.Object.Matrix)));
        return Box.Around(all.Center - go.WorldPosition, all.Size);
    }

    public static bool HasHandlerTyped(SceneObject go, Type type) => GetHandlerTyped(go, type) != null;
    /// <summary>
    /// `IsInstanceOfType` also accepts interfaces and base classes, which `IsSceneRoot` relies on.
    /// Of several matches the first component wins.
    /// </summary>
    public static Component? GetHandlerTyped(SceneObject go, Type type) => go.Components.FirstOrDefault(type.IsInstanceOfType);

    /// <summary>
    /// The search starts with `go` itself and climbs through the parents; null means that none of
    /// them has such a component.
    /// </summary>
    public static SceneObject? FindHandler(SceneObject? go, Type type)
    {
        while (go != null && !HasHandlerTyped(go, type)) go = go.Parent;
        return go;
    }

    public static bool IsSceneRoot(SceneObject go) => HasHandlerTyped(go, typeof(IGameScene));
    public static SceneObject? FindSceneRoot(SceneObject go) => FindHandler(go, typeof(IGameScene));
}
