using System.Numerics;

namespace Glintmoor.Engine.Ui;

public enum Align { Start, Center, End, Stretch }

/// <summary>Gives its children their places. Without a size of its own it's as large as they need.</summary>
public abstract class Layout : Element
{
    bool arranged, arranging, measured;
    Vector2 content;

    public float Spacing { get; set { field = value; Remeasure(); } }

    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Padding { get; set { field = value; Remeasure(); } }

    public float PaddingAll { init => Padding = new(value); }

    protected override Vector2 PreferredSize
    {
        get
        {
            if (measured || arranging) return content;
            var members = Members();
            Keep(Measure(members));
            Return(members);
            return content;
        }
    }

    // Lists for reuse, since scrolling views measure their layouts again and again.
    [ThreadStatic] static Stack<List<Element>>? spare;

    static void Return(List<Element> members)
    {
        members.Clear();
        (spare ??= new()).Push(members);
    }

    void Keep(Vector2 size) => (content, measured) = (size, true);

    // Forgets the measured size, also in the layouts around this one, whose size depends on it.
    void Forget()
    {
        for (SceneObject? up = this; up is Layout { measured: true } layout; up = up.Parent) layout.measured = false;
    }

    /// <summary>Called when a child's place or size is out of date: all children have to be arranged anew.</summary>
    internal void Disturb()
    {
        Forget();
        if (!arranged || arranging) return;
        arranged = false;
        Restage();
        for (var i = 0; i < Children.Count; i++)
            if (Children[i] is Element { IgnoresLayout: false } child) child.Restage();
    }

    /// <summary>Called when this layout may need another size: it and the layouts around it have to measure again.</summary>
    internal void Remeasure()
    {
        for (SceneObject? up = this; up is Layout layout; up = up.Parent)
            if (layout.arranging) return;
        for (SceneObject? up = this; up is Layout layout; up = up.Parent)
        {
            layout.Disturb();
            layout.Restage();
        }
    }

    protected override void ChildrenChanged() => Remeasure();

    protected override void Resized() => arranged = false;

    /// <summary>False when the places are being worked out right now.</summary>
    internal bool Arrange()
    {
        if (arranging) return false;
        var (size, members) = (Size, Members());
        arranging = true;
        try
        {
            if (!measured) Keep(Measure(members));
            Place(members, size, content);
            arranged = true;
        }
        finally
        {
            arranging = false;
            Return(members);
        }
        return true;
    }

    List<Element> Members()
    {
        var members = spare is { Count: > 0 } ? spare.Pop() : new List<Element>(Children.Count);
        for (var i = 0; i < Children.Count; i++)
            if (Children[i] is Element { Active: true, IgnoresLayout: false } element) members.Add(element);
        return members;
    }

    protected abstract Vector2 Measure(List<Element> members);

    /// <summary>Puts every member, in coordinates from the lower left corner.</summary>
    protected abstract void Place(List<Element> members, Vector2 size, Vector2 content);

    protected void Put(Element member, Vector2 lowerLeft, Vector2 size) =>
        member.Put(lowerLeft + member.Pivot * size - Pivot * Size, size);
}

/// <summary>Children side by side (a row) or below one another (a column).</summary>
public abstract class Stack(bool isRow) : Layout
{
    /// <summary>Where children stand across the direction of the stack.</summary>
    public Align Align { get; set { field = value; Remeasure(); } } = Align.Center;

    /// <summary>Where children stand along the direction of the stack, when there's more room than needed.</summary>
    public Align Justify { get; set { field = value; Remeasure(); } } = Align.Center;

    protected override Vector2 Measure(List<Element> members)
    {
        float along = 0, over = 0;
        foreach (var member in members)
        {
            var size = member.Wanted;
            along += isRow ? size.X : size.Y;
            over = Math.Max(over, isRow ? size.Y : size.X);
        }
        along += Math.Max(0, members.Count - 1) * Spacing;
        return new Vector2(isRow ? along : over, isRow ? over : along) + new Vector2(Padding.X + Padding.Z, Padding.Y + Padding.W);
    }

    protected override void Place(List<Element> members, Vector2 size, Vector2 content)
    {
        var room = isRow ? size.X - content.X : size.Y - content.Y;
        var at = (isRow ? Padding.X : Padding.Y) + Justify switch { Align.Center => room / 2, Align.End => room, _ => 0 };
        foreach (var member in members)
        {
            var wanted = member.Wanted;
            if (isRow)
            {
                var (y, height) = Over(size.Y, Padding.W, Padding.Y, wanted.Y);
                Put(member, new(at, y), new(wanted.X, height));
                at += wanted.X + Spacing;
            }
            else
            {
                var (x, width) = Over(size.X, Padding.X, Padding.Z, wanted.X);
                Put(member, new(x, size.Y - at - wanted.Y), new(width, wanted.Y));
                at += wanted.Y + Spacing;
            }
        }
    }

    (float, float) Over(float room, float near, float far, float wanted) => Align switch
    {
        Align.Stretch => (near, room - near - far),
        Align.Start => isRow ? (room - far - wanted, wanted) : (near, wanted),
        Align.End => isRow ? (near, wanted) : (room - far - wanted, wanted),
        _ => (near + (room - near - far - wanted) / 2, wanted),
    };
}

public sealed class Row() : Stack(true);

public sealed class Column() : Stack(false);

/// <summary>Rows of equal cells, filled from the upper left.</summary>
public sealed class Grid : Layout
{
    public int Columns { get; init; } = 3;
    public Vector2 Cell { get; init; }

    int Rows(int count) => (count + Columns - 1) / Columns;

    protected override Vector2 Measure(List<Element> members)
    {
        var columns = Math.Min(Columns, members.Count);
        var rows = Rows(members.Count);
        return new(
            columns * Cell.X + Math.Max(0, columns - 1) * Spacing + Padding.X + Padding.Z,
            rows * Cell.Y + Math.Max(0, rows - 1) * Spacing + Padding.Y + Padding.W);
    }

    protected override void Place(List<Element> members, Vector2 size, Vector2 content)
    {
        for (var i = 0; i < members.Count; i++)
        {
            var (column, row) = (i % Columns, i / Columns);
            Put(members[i], new(Padding.X + column * (Cell.X + Spacing), size.Y - Padding.Y - row * (Cell.Y + Spacing) - Cell.Y), Cell);
        }
    }
}

/// <summary>Children around a middle point, clockwise.</summary>
public sealed class Circle : Layout
{
    public float Radius { get; set { field = value; Remeasure(); } } = 100;

    /// <summary>Where the first child stands, in degrees clockwise from the top.</summary>
    public float StartAngle { get; set { field = value; Remeasure(); } }

    protected override Vector2 Measure(List<Element> members) => new(Radius * 2);

    protected override void Place(List<Element> members, Vector2 size, Vector2 content)
    {
        for (var i = 0; i < members.Count; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * (i / (float)members.Count + StartAngle / 360));
            var wanted = members[i].Wanted;
            Put(members[i], size / 2 + new Vector2(sin, cos) * Radius - wanted / 2, wanted);
        }
    }
}
