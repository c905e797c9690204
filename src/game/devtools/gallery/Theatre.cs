/*
 * Builds the gallery's scene and walks through its rooms one at a time. Open loads the scene,
 * Layout puts the rooms, the sign and two arrow buttons into it, and OnStart hides the rooms and
 * enters the first one to show. From then on Go makes each change, so that only the current room
 * is active and filled.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Devtools.Gallery.Rooms;

namespace Glintmoor.Game.Devtools.Gallery;

/// The gallery of everything that the toolkit can do, built as a small theatre.
public sealed class Theatre : Component
{
    public const string Scene = "Gallery";

    /// In the order in which one walks through them.
    static Room[] Rooms =>
    [
        new("Buttons", static () => ButtonsRoom.Exhibits) { Name = "Buttons", Stretch = true },
        new("Lists", static () => ListsRoom.Exhibits) { Name = "Lists", Stretch = true },
        new("Letters", static () => LettersRoom.Exhibits) { Name = "Letters", Stretch = true },
        new("Looks", static () => LooksRoom.Exhibits) { Name = "Looks", Stretch = true },
        new("Shapes", static () => ShapesRoom.Exhibits) { Name = "Shapes", Stretch = true },
        new("Motion", static () => MotionRoom.Exhibits) { Name = "Motion", Stretch = true },
        new("Device", static () => DeviceRoom.Exhibits) { Name = "Device", Stretch = true },
        new("Gestures", static () => GesturesRoom.Exhibits) { Name = "Gestures", Stretch = true },
    ];

    /// <summary>
    /// Builds a fresh set of rooms just for their titles. Their exhibits aren't created, as only
    /// Room.Open asks for them.
    /// </summary>
    public static IReadOnlyList<string> RoomNames => [.. Rooms.Select(static r => r.Title)];

    /// <summary>
    /// Rooms makes new objects at each call, so this one set must serve both the tree and Go.
    /// </summary>
    readonly Room[] rooms = Rooms;
    readonly Ribbon sign = new("") { Top = 6 };
    /// <summary>
    /// Is -1 until the first Go, which then has no room to close.
    /// </summary>
    int current = -1;

    /// From wherever the game is.
    public static void Open() => Scenes.Load(Scene);

    [Template(Scene)]
    static SceneObject Layout()
    {
        var theatre = new Theatre();
        return new Canvas
        {
            Children =
            [
                new Image("bg-lobby") { TakesTouch = false },
                new Element { Stretch = true, Children = theatre.rooms },
                theatre.sign,
                new Row
                {
                    Bottom = 30, Spacing = 24,
                    Children =
                    [
                        new IconButton("icon-back", 84) { Name = "Previous", Clicked = () => theatre.Go(theatre.current - 1) },
                        new IconButton("icon-next", 84) { Name = "Next", Clicked = () => theatre.Go(theatre.current + 1) },
                    ],
                },
            ],
        }.With(theatre);
    }

    protected override void OnStart()
    {
        foreach (var room in rooms) room.Active = false;
        // FindIndex gives -1 if the launch argument names no room, and Max turns that into the
        // first one.
        Go(Math.Max(0, Array.FindIndex(rooms, static r => r.Title == LaunchArguments.Value("gallery"))));
    }

    void Go(int to)
    {
        if (current >= 0)
        {
            rooms[current].Close();
            rooms[current].Active = false;
        }
        // Wraps at both ends. With eight rooms, -1 becomes 7 and 8 becomes 0; without the added
        // length, -1 would stay negative.
        current = (to + rooms.Length) % rooms.Length;
        rooms[current].Active = true;
        rooms[current].Open();
        sign.Text = rooms[current].Title;
    }
}
