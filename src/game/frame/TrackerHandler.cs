using System.Formats.Nrbf;
using System.Numerics;
using System.Runtime.Serialization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// <summary>A recorded path: offsets along the line from its start to its end (`up`) and across it (`right`), and sizes.</summary>
public sealed record TrackerInfo(float Length, float[] up, float[] right, float[] scale)
{
    /// <summary>Returns null if the file is missing, damaged or holds anything else.</summary>
    public static TrackerInfo? Load(string name) =>
        Resources.Bytes($"ObjectTracker/TrackerBinary/{name}") is { } bytes ? Read(name, bytes) : null;

    /// <summary>`name` is only for the log.</summary>
    public static TrackerInfo? Read(string name, byte[] bytes)
    {
        try
        {
            using var stream = new MemoryStream(bytes);
            var root = NrbfDecoder.DecodeClassRecord(stream);
            if (root.TypeName.Name != nameof(TrackerInfo)) return null;
            float[] Numbers(string member) => ((SZArrayRecord<float>)root.GetArrayRecord(member)!).GetArray();
            var path = new TrackerInfo(root.GetSingle(nameof(Length)), Numbers(nameof(up)), Numbers(nameof(right)), Numbers(nameof(scale)));
            return path.up.Length > 1 && path.right.Length == path.up.Length && path.scale.Length == path.up.Length ? path : null;
        }
        catch (Exception e) when (e is SerializationException or FormatException or IOException or InvalidCastException
            or KeyNotFoundException or NullReferenceException or NotSupportedException or ArgumentException or InvalidOperationException)
        {
            Log.Error($"The path '{name}' can't be read: {e.Message}");
            return null;
        }
    }

    /// <summary>Where a sample lies if the path leads from one place of the stage to another. `rightRatio` is that of `TrackerHandler`.</summary>
    public Vector2 GetPos(int sample, Vector2 from, Vector2 to, float rightRatio = 1)
    {
        var way = to - from;
        var ratio = Length < .0001f ? 1 : way.Length() / Length;
        var axis = way.Length() <= .00001f ? default : Vector2.Normalize(way);
        return from + axis * up[sample] * ratio + new Vector2(axis.Y, -axis.X) * right[sample] * ratio * rightRatio;
    }
}

/// <summary>Lets copies of an object fly along a recorded path, one after the other.</summary>
public sealed class TrackerHandler : Component
{
    public required string trackerName { get; init; }
    public required Func<SceneObject> createObject { get; init; }
    public float duration { get; init; } = 1;
    public int objCount { get; init; } = 7;
    public float createDelay { get; init; } = .2f;

    /// <summary>How long each copy rests at its goal before it's gone, as a part of `duration`.</summary>
    public float endDelay { get; init; } = .2f;

    /// <summary>Whether the copies turn to where they fly.</summary>
    public bool isRotate { get; init; }

    /// <summary>How much the copies grow and shrink: from 0, not at all, to 1, as recorded.</summary>
    public float scaleRatio { get; init; } = 1;

    /// <summary>How far the path strays from the straight line: from 0, not at all, to 1, as recorded. Negative values mirror it.</summary>
    public float rightRatio { get; init; } = 1;

    /// <summary>Called for each copy that arrives, with its number from 1.</summary>
    public Action<int>? FinishEachCallback { get; set; }

    TrackerInfo? path;

    public float GetTotalDuration => duration + createDelay * (objCount - 1);

    /// <summary>Completes when the last copy has arrived, or at once if the path can't be read. The copies are drawn in front of `to`.</summary>
    public async Task StartTracking(Vector2 from, SceneObject to)
    {
        path ??= TrackerInfo.Load(trackerName);
        if (path == null) return;
        List<Task> flights = [];
        for (var i = 0; i < objCount; i++)
        {
            flights.Add(Fly(path, createObject(), from, to));
            if (i + 1 < objCount) await Wait.Seconds(createDelay);
        }
        var arrived = 0;
        foreach (var flight in flights)
        {
            await flight;
            FinishEachCallback?.Invoke(++arrived);
        }
    }

    async Task Fly(TrackerInfo path, SceneObject copy, Vector2 from, SceneObject to)
    {
        to.Add(copy);
        var (goal, size, part, last) = (to.WorldPosition, copy.Scale, 0f, from);
        Turn(copy, path.GetPos(1, from, goal, rightRatio) - from);
        try
        {
            await TweenVerbs.Value(() => part, t =>
            {
                part = t;
                var sample = Math.Min((int)(t * path.up.Length), path.up.Length - 1);
                copy.WorldPosition = path.GetPos(sample, from, goal, rightRatio);
                copy.Scale = size * (1 + (path.scale[sample] - 1) * scaleRatio);
                if (sample > 1) Turn(copy, copy.WorldPosition - last);
                last = copy.WorldPosition;
            }, 1, duration, copy).SetEase(Ease.Linear);
            copy.WorldPosition = goal;
            await Wait.Seconds(endDelay * duration);
        }
        finally { SceneObject.Destroy(copy); }
    }

    // Points the copy's upper side in the given direction.
    void Turn(SceneObject copy, Vector2 way)
    {
        if (isRotate && way != default) copy.Rotation = float.RadiansToDegrees(MathF.Atan2(-way.X, way.Y));
    }
}
