using System.Numerics;
using System.Runtime.Intrinsics;

namespace Glintmoor.Engine.Art;

/// <summary>
/// In a list, pictures and letters take turns, and each turn would be a call of its own. But its rows don't lie on each other:
/// all pictures can be drawn first and all letters after them, and the same is seen.
/// </summary>
public sealed partial class DrawList
{
    // For each call, `edges` is what its triangles cover (left, bottom, -right, -top), and `homes` its group.
    // For each group, `heads` is its first call, and `ends` tells where its indices go.
    Vector128<float>[] edges = new Vector128<float>[64];
    int[] homes = new int[64], heads = new int[64], ends = new int[64];
    int[] joined = [];

    // Moves each call to the earliest group with the same page and settings, but never below anything that it covers.
    void JoinCalls()
    {
        if (homes.Length < callCount)
        {
            edges = new Vector128<float>[calls.Length];
            homes = new int[calls.Length];
            heads = new int[calls.Length];
            ends = new int[calls.Length];
        }
        var groups = 0;
        for (var i = 0; i < callCount; i++)
        {
            ref readonly var call = ref calls[i];
            var home = LastBelow(i);
            while (home < groups && !calls[heads[home]].IsFor(call.Page, call.Grey, call.Clip, call.Mask)) home++;
            if (home == groups) heads[groups++] = i;
            homes[i] = home;
        }
        if (groups < callCount) Regroup(groups);
    }

    // The last group of which a call covers anything, or else the first.
    int LastBelow(int call)
    {
        var end = call + 1 < callCount ? calls[call + 1].FirstVertex : vertexCount;
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (ref readonly var vertex in vertices.AsSpan(calls[call].FirstVertex..end))
            (min, max) = (Vector2.Min(min, vertex.Position), Vector2.Max(max, vertex.Position));
        edges[call] = Vector128.Create(min.X, min.Y, -max.X, -max.Y);
        var (last, opposite) = (0, Vector128.Create(max.X, max.Y, -min.X, -min.Y));
        for (var i = 0; i < call; i++)
            if (homes[i] > last && Vector128.LessThanAll(edges[i], opposite)) last = homes[i];
        return last;
    }

    void Regroup(int groups)
    {
        if (joined.Length < indices.Length) joined = new int[indices.Length];
        Array.Clear(ends, 0, groups);
        for (var i = 0; i < callCount; i++) ends[homes[i]] += calls[i].IndexCount;
        for (int group = 0, first = 0; group < groups; group++) (ends[group], first) = (first, first + ends[group]);
        for (var i = 0; i < callCount; i++)
        {
            indices.AsSpan(calls[i].FirstIndex, calls[i].IndexCount).CopyTo(joined.AsSpan(ends[homes[i]]));
            ends[homes[i]] += calls[i].IndexCount;
        }
        for (int group = 0, first = 0; group < groups; first = ends[group++])
            calls[group] = calls[heads[group]] with { FirstIndex = first, IndexCount = ends[group] - first };
        (indices, joined, callCount) = (joined, indices, groups);
    }
}
