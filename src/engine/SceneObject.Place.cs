using System.Numerics;
using System.Runtime.CompilerServices;

namespace Glintmoor.Engine;

/// <summary>
/// Where an object stands. Positions are local unless their name says otherwise; y points up; rotation is
/// in degrees, anticlockwise, and may be more than a whole turn; lower z is nearer to the camera.
/// </summary>
public partial class SceneObject
{
    Vector2 position;
    Vector2 scale = Vector2.One;
    float z, rotation;
    Matrix3x2 matrix = Matrix3x2.Identity;
    bool matrixStale;

    /// <summary>Set by widgets whose place depends on their parent's; cleared in <see cref="Settle"/>.</summary>
    protected bool PlaceStale;

    public Vector2 Position
    {
        get
        {
            if (PlaceStale) Settle();
            return position;
        }
        set
        {
            if (PlaceStale) Settle();
            if (position == value) return;
            position = value;
            Placed();
            Moved();
        }
    }

    /// <summary>Sets the position without calling `Placed`. For layout code.</summary>
    protected void SetPlace(Vector2 value)
    {
        if (position == value) return;
        position = value;
        Moved();
    }

    /// <summary>Works out a place that depends on others.</summary>
    protected virtual void Settle() => PlaceStale = false;

    /// <summary>Called after `Position` was set directly, not by layout code.</summary>
    protected virtual void Placed() { }

    public float X { get => Position.X; set => Position = new(value, Position.Y); }
    public float Y { get => Position.Y; set => Position = new(Position.X, value); }

    /// <summary>Local depth: lower is in front.</summary>
    public float Z { get => z; set => z = value; }

    public float Rotation
    {
        get => rotation;
        set
        {
            if (rotation == value) return;
            rotation = value;
            Moved();
        }
    }

    public Vector2 Scale
    {
        get => scale;
        set
        {
            if (scale == value) return;
            scale = value;
            Moved();
        }
    }

    public float UniformScale { get => scale.X; set => Scale = new(value); }

    /// <summary>Multiplied down the tree.</summary>
    public float Opacity { get; set; } = 1;

    public Vector2 WorldPosition
    {
        get => Matrix.Translation;
        set => Position = Parent is { } p && Matrix3x2.Invert(p.Matrix, out var inverse) ? Vector2.Transform(value, inverse) : value;
    }

    public float WorldZ
    {
        get => z + (Parent?.WorldZ ?? 0);
        set => z = value - (Parent?.WorldZ ?? 0);
    }

    public float WorldRotation => rotation + (Parent?.WorldRotation ?? 0);

    public Vector2 WorldScale => scale * (Parent?.WorldScale ?? Vector2.One);

    /// <summary>From local to world coordinates.</summary>
    public Matrix3x2 Matrix
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            if (PlaceStale) Settle();
            if (matrixStale) Compose();
            return matrix;
        }
    }

    void Compose()
    {
        Matrix3x2 local;
        if (rotation == 0) local = new(scale.X, 0, 0, scale.Y, position.X, position.Y);
        else
        {
            var (sin, cos) = MathF.SinCos(rotation * (MathF.PI / 180));
            local = new(scale.X * cos, scale.X * sin, -scale.Y * sin, scale.Y * cos, position.X, position.Y);
        }
        matrix = Parent is { } parent ? local * parent.Matrix : local;
        matrixStale = false;
    }

    /// <summary>Called when the place of this object or of an ancestor changed: the matrices of the whole subtree are out of date.</summary>
    protected void Moved()
    {
        if (matrixStale) return;
        matrixStale = true;
        foreach (var child in children) child.Moved();
    }

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, Matrix);
    public Vector2 ToLocal(Vector2 world) => TryToLocal(world, out var local) ? local : default;

    /// <summary>Returns false if the object is scaled down to nothing: then no point lies inside it.</summary>
    public bool TryToLocal(Vector2 world, out Vector2 local)
    {
        var hasSize = Matrix3x2.Invert(Matrix, out var inverse);
        local = hasSize ? Vector2.Transform(world, inverse) : default;
        return hasSize;
    }

    (Vector2 Position, float Z, float Rotation, Vector2 Scale) Pose
    {
        get => (WorldPosition, WorldZ, WorldRotation, WorldScale);
        set
        {
            var parentScale = Parent?.WorldScale ?? Vector2.One;
            Rotation = value.Rotation - (Parent?.WorldRotation ?? 0);
            Scale = new(parentScale.X == 0 ? 0 : value.Scale.X / parentScale.X, parentScale.Y == 0 ? 0 : value.Scale.Y / parentScale.Y);
            WorldPosition = value.Position;
            WorldZ = value.Z;
        }
    }
}
