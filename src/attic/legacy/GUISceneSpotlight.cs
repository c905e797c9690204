using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>Covers the screen with a dark plane that has a hole: a circle, a star, a hexagon or a custom shape. The hole grows and shrinks.</summary>
public static class GUISceneSpotlight
{
    public const string kSpotlightTag = "spotlightTransition";
    const string CustomTemplate = "transition/spotImg";

    static State own => World.Current.Get<State>();

    sealed class State
    {
        public SceneObject? _spotlight, _spotImg;
        public SpotPlane? _plane;
        public MeshFilter? _spot;
        public Camera? _cam;
        public float amount;
    }

    public static void SInit()
    {
        if (own._spotlight.Exists()) return;
        var root = Templates.Make("Spotlight")!;
        root.Name = kSpotlightTag;
        own._spotlight = root;
        own._plane = (SpotPlane)root.Find("plane")!;
        own._spot = (MeshFilter)root.Find("spot")!;
        own._cam = (Camera)root.Find("cam")!;
        own._plane.Spot = own._spot;
        World.Current.Add(root);
        root.Z = -150;
        UpdateScale();
    }

    public static void UpdateScale()
    {
        var size = GetScreenSize();
        own.amount = 2 * size.Length();
        own._plane!.Size = size;
    }

    public static Vector2 GetScreenSize()
    {
        Debugger.Assert(own._cam.Exists());
        return own._cam is { } cam ? cam.FromViewport(Vector2.One) - cam.FromViewport(default) : default;
    }

    /// <summary>Covers the screen: the hole closes.</summary>
    public static void Show(float sec, string? mode)
    {
        SInit();
        own._spotlight!.Active = true;
        SetMode(mode);
        var spot = own._spot!;
        Tweens.Current.KillTarget(spot);
        var closed = spot.Scale;
        spot.Scale = new(own.amount);
        spot.ScaleTo(closed, sec);
    }

    /// <summary>Uncovers the screen: the hole opens.</summary>
    public static void Hide(float sec, string? mode)
    {
        SInit();
        SetMode(mode);
        Tweens.Current.KillTarget(own._spot!);
        own._spot!.ScaleTo(own.amount, sec).SetEase(Ease.InQuad).OnComplete(Completed);
    }

    public static void Completed()
    {
        own._spotlight!.Active = false;
        own._spot!.Scale = Vector2.Zero;
    }

    /// <summary>Destroys the plane and its camera.</summary>
    public static void End()
    {
        SceneObject.Destroy(own._spotlight);
        World.Current.Set(new State());
    }

    static void SetMode(string? mode)
    {
        if (mode == "Custom" && GetCustomSceneObject() is MeshFilter custom) own._plane!.Spot = own._spot = custom;
        if (mode is not ("StarSpotlight" or "Spotlight" or "HexagonSpotlight")) return;
        own._spot!.Mesh = mode switch { "StarSpotlight" => GetStarMesh(), "Spotlight" => GetCircleMesh(), _ => GetHexagonMesh() };
        if (mode == "HexagonSpotlight") own._spot.Rotation = 30;
    }

    /// <summary>The hole's shape for the mode "Custom", from a template. Each point of its rim must be visible from its middle.</summary>
    public static SceneObject? GetCustomSceneObject()
    {
        if (own._spotImg.Exists()) return own._spotImg;
        own._spotImg = Templates.Has(CustomTemplate) ? Templates.Make(CustomTemplate, own._spotlight) : null;
        Debugger.Assert(own._spotImg != null, $"Not Find Resource \"{CustomTemplate}\"");
        if (own._spotImg is { } made) (made.Scale, made.Z) = (Vector2.Zero, 5);
        return own._spotImg;
    }

    public static Mesh GetStarMesh() => Fan("Star Mesh", 10, static i => i % 2 == 0 ? 1 : .5f);
    public static Mesh GetCircleMesh() => Fan("Circle Mesh", 30, static _ => 1);
    public static Mesh GetHexagonMesh() => Fan("Hexagon Mesh", 6, static _ => 1);

    /// <summary>A shape with `count` points around its middle, clockwise from the top.</summary>
    public static Mesh Fan(string name, int count, Func<int, float> radius)
    {
        Vector2 Corner(int i) => radius(i) * new Vector2(MathF.Sin(i * MathF.Tau / count), MathF.Cos(i * MathF.Tau / count));
        return new()
        {
            Name = name,
            Vertices = [default, .. Enumerable.Range(0, count).Select(Corner)],
            Triangles = [.. Enumerable.Range(1, count).SelectMany(i => new[] { (ushort)0, (ushort)i, (ushort)(i % count + 1) })],
        };
    }

    [Template("Spotlight")]
    static SceneObject Layout()
    {
        var cam = new Camera { Name = "cam", Depth = 900 };
        return new Visual
        {
            Camera = cam, Survives = true, Active = false,
            Children = [cam, new SpotPlane { Name = "plane" }, new MeshFilter { Name = "spot", Tint = Color.Clear, Scale = Vector2.Zero }],
        };
    }
}

/// <summary>A dark plane with a hole in the shape of `Spot`. The hole has a rim in the colour of brass.</summary>
public sealed class SpotPlane : Visual
{
    const float Beyond = 100, Rim = .06f;
    static readonly Color night = "#1d1145", brass = "#ffc23a", shade = "#5a2a0c";

    public MeshFilter? Spot { get; set; }

    /// <summary>How much its camera sees. The plane is larger than that.</summary>
    public Vector2 Size { get; set; }

    protected override void Draw(Painter painter)
    {
        var rim = Spot?.Mesh is { } mesh ? mesh.Vertices.AsSpan(1) : default;
        if (rim.Length == 0 || Spot!.Scale.X < .01f)
        {
            painter.Fill(Box.Around(default, new(Beyond)), night);
            return;
        }
        var width = Math.Min(Rim, Spot.Scale.X * .2f);
        Ring(painter, rim, 0, width, brass);
        Ring(painter, rim, width, width * 1.5f, shade);
        Ring(painter, rim, width * 1.5f, Beyond, night);
    }

    // Draws a ring around the hole. `from` and `to` are distances from the hole's edge.
    void Ring(Painter painter, ReadOnlySpan<Vector2> rim, float from, float to, Color color)
    {
        Span<Vertex> vertices = stackalloc Vertex[rim.Length * 2];
        Span<ushort> triangles = stackalloc ushort[rim.Length * 6];
        var place = Spot!.Matrix;
        for (var i = 0; i < rim.Length; i++)
        {
            var at = Vector2.Transform(rim[i], place);
            var way = Vector2.Normalize(at - place.Translation);
            (vertices[2 * i], vertices[2 * i + 1]) = (new(at + way * from, default, color), new(at + way * to, default, color));
            var (a, b, k) = ((ushort)(2 * i), (ushort)(2 * ((i + 1) % rim.Length)), 6 * i);
            triangles[k] = a;
            triangles[k + 1] = (ushort)(a + 1);
            triangles[k + 2] = (ushort)(b + 1);
            triangles[k + 3] = a;
            triangles[k + 4] = (ushort)(b + 1);
            triangles[k + 5] = b;
        }
        painter.Mesh(null, vertices, triangles, Color.White);
    }
}
