using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Devtools.Gallery.Rooms;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>
/// The developers' gallery of everything that the toolkit can do. Each of its rooms is a scene.
/// The game isn't told what happens here, and is as before when the gallery closes.
/// </summary>
public sealed class Theatre : Component
{
    public const string Template = "Gallery";

    static readonly (string Name, string Icon, Func<Exhibit[]> Exhibits)[] rooms =
    [
        ("Buttons", "icon-play", static () => ButtonsRoom.Exhibits),
        ("Lists", "icon-map", static () => ListsRoom.Exhibits),
        ("Letters", "icon-edit", static () => LettersRoom.Exhibits),
        ("Looks", "icon-heart", static () => LooksRoom.Exhibits),
        ("Shapes", "icon-star", static () => ShapesRoom.Exhibits),
        ("Motion", "icon-retry", static () => MotionRoom.Exhibits),
        ("Device", "icon-settings", static () => DeviceRoom.Exhibits),
        ("Gestures", "icon-flag", static () => GesturesRoom.Exhibits),
    ];

    public static IReadOnlyList<string> RoomNames { get; } = [.. rooms.Select(static r => r.Name)];
    public static string IconOf(string room) => rooms.First(r => r.Name == room).Icon;

    // The transitions from room to room, which take turns, and what `Foyer` calls them.
    static readonly (string Name, string Words)[] ways =
    [
        ("Spotlight", "an iris"),
        ("StarSpotlight", "a star"),
        ("Custom", "a flame"),
        ("HexagonSpotlight", "a hexagon"),
        ("Fade", "the dark"),
        (Intermission.Way, "an intermission"),
        ("Delay", "a short wait"),
    ];

    readonly Intermission intermission = new();
    EventsApart? apart;
    int passed;

    static Theatre? Instance => World.Current.Root.Find(Template)?.Get<Theatre>();

    // ---- In and out ----

    public static bool IsOpen => Instance.Exists();

    /// <summary>Opens the gallery in its first room, or in another one. The game sleeps meanwhile.</summary>
    public static void Open() => Open(RoomNames[0]);

    public static void Open(string room)
    {
        if (Instance.Exists()) Go(room);
        else if (PageManager.IsChanging || PopupManager.IsChanging || IsBoardMoving) Shortcut.Say("The gallery opens when nothing moves.");
        else
        {
            World.Current.Get<Wish>().Room = room;
            GreatCurtain.Change(Template, Backstage.Rest);
        }
    }

    // What moves on the board would go on without it while the game sleeps.
    static bool IsBoardMoving => PageManager.CurrentPage is PlayPage
        && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY or GORV_GAMESTATE.BONUS, IsPlayersTurn: false };

    sealed class Wish { public string Room = LaunchArguments.Value("gallery") ?? ""; }

    /// <summary>Goes back to where the game was left. If the program began in the gallery, it ends.</summary>
    public static void Leave()
    {
        if (!IsFree) return;
        if (Backstage.IsEmpty) ApplicationQuitHelper.QuitApplication();
        else GreatCurtain.Change(Backstage.Template, null);
    }

    [Template(Template)]
    static SceneObject Layout() => new SceneObject
    {
        Children =
        [
            new Canvas { Order = -100, Children = [new Image("theatre-wall") { TakesTouch = false }], Camera = Member.Seen(-20) },
            new SceneObject { Name = Scene.kGameSceneName, Children = [.. rooms.Select(static r => Room.Make(r.Name, r.Exhibits))] },
            new SceneObject
            {
                Name = Scene.kPopupWndName,
                Children = [Programme.Make(), Leaflet.Make(Leaflet.Name), .. Leaflet.Acts.Select(Leaflet.Make)],
            },
            new SceneObject { Name = Scene.kUIOverlayName, Children = [Foyer.Make()] },
        ],
    }.With(new Theatre());

    protected override void OnStart()
    {
        apart = new EventsApart();
        EscapeButtonHandler.Instance.Lock();
        Scene.Interstitials = intermission;
        Scene.EnableAndroidEscapeEvent = true;
        Scene.onPopupOpened += static () => VoskSoundHelper.Play("pop_up");
        Scene.onPopupClosed += static () => VoskSoundHelper.Play("pop_down");
        Scene.onSceneEntered += static () => Scene.SendMessage<IUIOverlay>("DoDataExchange");
        var first = World.Get<Wish>().Room;
        Scene.ChangeTo(RoomNames.Contains(first) ? first : RoomNames[0]);
        Scene.ShowOverlay(Foyer.Name);
        Scene.TransitionName = ways[0].Name;
    }

    protected override void OnDestroy()
    {
        Scene.End();
        GUISceneSpotlight.End();
        GUISceneFader.Instance.Object.Destroy();
        EscapeButtonHandler.Instance.Unlock();
        apart?.Dispose();
    }

    // ---- From room to room ----

    /// <summary>True if no room or popup comes or goes, and none lies above the room.</summary>
    public static bool IsFree =>
        !Scene.IsSceneChanging && !Scene.IsLocked && !Scene.IsPopupOpen() && !Scene.IsPopupClosing && !GreatCurtain.IsMoving;

    public static string NextWay => ways[(Instance?.passed ?? 0) % ways.Length].Words;

    /// <summary>Goes to a room, each time with the next transition.</summary>
    public static void Go(string room)
    {
        if (!IsFree || !RoomNames.Contains(room) || room == Scene.CurrentScene()?.Name || Instance is not { } own) return;
        own.Pass(() => Scene.ChangeTo(room));
    }

    public static void GoOn(int steps)
    {
        var at = Scene.CurrentScene()?.Name is { } name ? RoomNames.ToList().IndexOf(name) : 0;
        Go(RoomNames[(at + steps + RoomNames.Count) % RoomNames.Count]);
    }

    /// <summary>Goes back to the room before. From the first one, leaves the gallery.</summary>
    public static void GoBack()
    {
        if (!IsFree || Instance is not { } own) return;
        if (Scene.History.Count == 0) Leave();
        else own.Pass(static () => Scene.IsSceneChanging = Scene.Back());
    }

    void Pass(Action change)
    {
        var way = ways[passed++ % ways.Length].Name;
        if (way == Intermission.Way) intermission.IsDue = true;
        else Scene.TransitionName = way;
        change();
    }
}
