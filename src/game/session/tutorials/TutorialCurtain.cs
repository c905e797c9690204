using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Tutorials;

/// A place of the stage that stays bright; touches may go through it.
public readonly record struct UIMask(Box Place, bool TakesTouches);

/// Darkens the stage but for its holes, and keeps touches off everything else.
public sealed class TutorialCurtain : Element, IPointerClick
{
    static readonly Color dark = new(.082f, .043f, .22f, .72f);
    static readonly Box everything = new(-1700, -600, 4040, 2336);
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

    /// A tap on a bright place that lets no touches through.
    public Action? ClickedTarget { get; set; }

    /// In stage units.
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

    /// The plane in bands, each cut open where holes are: however they lie, no spot is darkened twice.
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

    protected override bool Covers(System.Numerics.Vector2 local) => !masks.Any(m => m.TakesTouches && m.Place.Contains(local));

    public void OnPointerClick(PointerEvent e)
    {
        if (masks.Any(m => !m.TakesTouches && m.Place.Contains(ToLocal(e.Position)))) ClickedTarget?.Invoke();
    }

    protected override void Draw(Painter painter)
    {
        foreach (var box in shade) painter.Fill(box, dark);
    }
}
