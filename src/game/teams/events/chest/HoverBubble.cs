using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>A bubble that explains something, and hides after a moment.</summary>
public sealed class HoverBubble : Component
{
    const double Comes = .2, Stays = 2;
    const int Above = 100;

    public required Element scaleRoot { get; init; }
    public required Canvas canvas { get; init; }
    public object? Data { get; private set; }

    public void Show(object? data = null) => Show(default, data);

    public void Show(Vector2 pos, object? data)
    {
        Init(pos);
        LatestBubble.Show(Object);
        _ = TweenVerbs.Sequence(this)
            .Append(scaleRoot.PunchScale(new(.05f), Comes, 1, 1))
            .Join(canvas.FadeTo(1, Comes))
            .AppendInterval(Stays)
            .OnComplete(Hide);
        Data = data;
    }

    public void Init(Vector2 pos)
    {
        if (Object.TraverseParents().OfType<Canvas>().FirstOrDefault() is { } parent)
            (canvas.Layer, canvas.Order) = (parent.Layer, parent.Order + Above);
        Tweens.Current.KillTarget(this);
        // The bubble may still be fading out, which would hide it again at the end.
        Tweens.Current.KillTarget(canvas);
        canvas.Opacity = 0;
        if (pos.LengthSquared() >= 1e-10f) scaleRoot.WorldPosition = pos;
        scaleRoot.UniformScale = 1;
    }

    public void Hide()
    {
        Tweens.Current.KillTarget(this);
        Data = null;
        _ = TweenVerbs.Sequence(canvas)
            .Append(scaleRoot.PunchScale(new(.1f), Comes, 1, 1))
            .Join(canvas.FadeTo(0, Comes))
            .OnComplete(() => Object.Active = false);
    }

    /// <summary>A bubble whose tail points at what it explains, from above or from below.</summary>
    /// <param name="aside">how far the bubble is moved to the side, away from its tail</param>
    public static Canvas Make(Element content, out HoverBubble bubble, float aside = 0, bool isBelow = false)
    {
        var plate = new Row
        {
            Padding = new(22, 16, 22, 20), Position = new(aside, 0),
            Children = [new Image("bubble") { Stretch = true, IgnoresLayout = true, TakesTouch = false }, content],
        };
        var root = new Element { Children = [plate] };
        var away = plate.Size.Y / 2 + (isBelow ? 2 : 6);
        root.Add(new Image("bubble-tail")
        {
            Position = new(0, isBelow ? away : -away),
            Scale = new(1, isBelow ? -1 : 1),
            TakesTouch = false,
        });
        var canvas = new Canvas { Layer = SortingLayer.Popup, Active = false, Children = [root] };
        canvas.Add<Component>(bubble = new HoverBubble { scaleRoot = root, canvas = canvas });
        return canvas;
    }
}
