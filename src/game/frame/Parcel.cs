using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>
/// Pictures that fly from a popup to the place where they belong. For bought items, `Take` copies the picture before the popup
/// closes, and `Bring` lets the copies fly afterwards.
/// </summary>
public static class Parcel
{
    const int MostThings = 3, AboveAll = 16000;
    const float Large = 1.15f;
    const double Springs = .16, Flies = .45, Gap = .08;

    static State state => World.Current.Get<State>();

    /// <summary>Whether something flies, or still shines where it has landed.</summary>
    public static bool IsOnItsWay => state.Layer.OrNone() is { } layer && layer.Children.Count > state.Things.Count;

    /// <summary>Makes up to three copies that jump out of the picture and wait for `Bring`.</summary>
    public static void Take(Image picture, int count)
    {
        Drop();
        count = Math.Min(count, MostThings);
        for (var i = 0; i < count; i++)
        {
            var thing = Copy(picture);
            thing.ScaleTo(Large, Springs).SetEase(Ease.OutBack);
            thing.MoveBy(new Vector2((i - (count - 1) / 2f) * .45f, .12f) * thing.Size, Springs);
            state.Things.Add(thing);
        }
    }

    static Image Copy(Image picture)
    {
        if (state.Layer.OrNone() is not { } layer)
            World.Current.Add(state.Layer = layer = new Canvas { Layer = SortingLayer.Popup, Order = AboveAll, Name = "Parcels" });
        var size = picture.Bounds.Size;
        var thing = new Image { Sprite = picture.Sprite, Width = size.X, Height = size.Y, KeepsAspect = true, TakesTouch = false };
        layer.Add(thing);
        thing.WorldPosition = picture.WorldPosition;
        return thing;
    }

    /// <summary>Lets a copy of the picture fly to another element, after a delay in seconds.</summary>
    public static void Send(Image picture, Element to, double after) => Flow.Run(() => Fly(Copy(picture), to, after, "touch"));

    /// <summary>Lets the copies that `Take` has made fly to an element. Completes when the first one has arrived.</summary>
    public static async Task Bring(Element to)
    {
        var things = state.Things.ToArray();
        state.Things.Clear();
        Task? first = null;
        foreach (var (i, thing) in things.Index())
        {
            var flight = Fly(thing, to, i * Gap, "coin_get");
            first ??= flight;
        }
        if (first != null) await first;
    }

    // Follows `to` if it moves meanwhile: popups come back with a little swing.
    static async Task Fly(Image thing, Element to, double after, string sound)
    {
        Tweens.Current.KillTarget(thing);
        var (from, size, scale, part) = (thing.WorldPosition, thing.Size.X, thing.Scale.X, 0f);
        var side = new Vector2((from.Y - to.WorldPosition.Y) * .35f, 140);
        try
        {
            await TweenVerbs.Value(() => part, t =>
            {
                part = t;
                var goal = to.WorldPosition;
                thing.WorldPosition = (1 - t) * (1 - t) * from + 2 * t * (1 - t) * ((from + goal) / 2 + side) + t * t * goal;
                thing.Scale = new(scale + (to.Bounds.Width / size - scale) * t);
            }, 1, Flies, thing).SetEase(Ease.InOutSine).SetDelay(after);
        }
        finally { thing.Destroy(); }
        // The popup that `to` belongs to may have closed during the flight.
        if (!to.Exists()) return;
        VoskSoundHelper.Play(sound);
        Shine(to);
        Tweens.Current.CompleteTarget(to);
        _ = to.PunchScale(new(.28f), .35, 6, .5f);
    }

    static void Shine(Element at)
    {
        if (state.Layer.OrNone() is not { } layer) return;
        var size = at.Bounds.Width;
        var light = new Ring
        {
            Tint = "#ffc23a",
            Radius = Curve.From(size * .3f).To(size * .9f, .3f),
            Width = Curve.From(size * .35f).To(0, .3f, Ease.InSine),
        };
        layer.Add(light);
        light.WorldPosition = at.WorldPosition;
        light.Play();
        TweenVerbs.Later(light.Length, light.Destroy, light);
    }

    // Removes copies for which `Bring` was never called.
    static void Drop()
    {
        foreach (var thing in state.Things) thing.Destroy();
        state.Things.Clear();
    }

    sealed class State
    {
        public readonly List<Image> Things = [];
        public Canvas? Layer;
    }
}
