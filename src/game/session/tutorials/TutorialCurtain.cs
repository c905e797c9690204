using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Tutorials;

/// <summary>A place of the stage that stays bright; touches may go through it.</summary>
public readonly record struct UIMask(Box Place, bool TakesTouches, float Round = 0);

/// <summary>Darkens the stage but for its holes, and keeps touches off everything else.</summary>
public sealed class TutorialCurtain : Element, IPointerClick
{
    static readonly Color dark = new(.082f, .043f, .22f, .72f);
    static readonly Box everything = new(-Screen.Beside, -Screen.Above, Screen.Widest, Screen.Highest);
    List<Box> shade = [everything];
    IReadOnlyList<UIMask> masks = [];

    public TutorialCurtain()
    {
        Pivot = default;
        Anchor = default;
        Width = Camera.Stage.X;
        Height = Camera.Stage.Y;
        TakesTouch = true;
    }

    /// <summary>A tap on a bright place that lets no touches through.</summary>
    public Action? ClickedTarget { get; set; }

    /// <summary>In stage units.</summary>
    public IReadOnlyList<UIMask> Masks
    {
        get => masks;
        set
        {
            masks = value;
            shade = Around([.. value.Select(static m => m.Place)]);
        }
    }

    public override Box LocalBounds => everything;

    // The dark area as boxes that never overlap, however the holes lie: no spot is darkened twice.
    static List<Box> Around(Box[] holes)
    {
        List<Box> left = [];
        float[] edges = [everything.Y, .. holes.SelectMany(static h => new[] { h.Y, h.Top }).Distinct().Order(), everything.Top];
        for (var i = 0; i + 1 < edges.Length; i++)
        {
            var (low, high) = (edges[i], edges[i + 1]);
            if (high - low < .01f) continue;
            var x = everything.X;
            foreach (var hole in holes.Where(h => h.Y < high - .01f && h.Top > low + .01f).OrderBy(static h => h.X))
            {
                if (hole.X > x) left.Add(new(x, low, hole.X - x, high - low));
                x = Math.Max(x, hole.Right);
            }
            left.Add(new(x, low, everything.Right - x, high - low));
        }
        return left;
    }

    protected override bool Covers(Vector2 local) => !masks.Any(m => m.TakesTouches && m.Place.Contains(local));

    public void OnPointerClick(PointerEvent e)
    {
        if (masks.Any(m => !m.TakesTouches && m.Place.Contains(ToLocal(e.Position)))) ClickedTarget?.Invoke();
    }

    protected override void Draw(Painter painter)
    {
        foreach (var box in shade) painter.Fill(box, dark);
        foreach (var mask in masks)
            if (mask.Round > 0) RoundCorners(painter, mask);
    }

    // Holes are cut square; this darkens what lies outside their round corners.
    static void RoundCorners(Painter painter, UIMask mask)
    {
        const int steps = 8;
        var (box, r) = (mask.Place, mask.Round);
        Span<Vertex> points = stackalloc Vertex[steps + 2];
        Span<ushort> fan = stackalloc ushort[steps * 3];
        for (var i = 0; i < steps; i++) (fan[i * 3], fan[i * 3 + 1], fan[i * 3 + 2]) = (0, (ushort)(i + 1), (ushort)(i + 2));
        for (var corner = 0; corner < 4; corner++)
        {
            Vector2 side = new(corner is 0 or 3 ? 1 : -1, corner < 2 ? 1 : -1);
            var tip = box.Center + side * new Vector2(box.Width, box.Height) / 2;
            points[0] = new(tip, default, Color.White);
            for (var i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.PI / 2 * i / steps);
                points[i + 1] = new(tip - side * r + side * r * new Vector2(cos, sin), default, Color.White);
            }
            painter.Mesh(null, points, fan, dark);
        }
    }
}
