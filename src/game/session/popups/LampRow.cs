using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Popups;

/// <summary>The lanterns of a phase, side by side in a shallow arch.</summary>
public sealed class LampRow : Element
{
    const int Lamps = 5;
    readonly Image[] lamps;
    readonly Ring[] waves;
    readonly Particles[] sparks;

    public LampRow(float size)
    {
        (Width, Height) = (size * Lamps, size * 1.4f);
        Vector2[] places = [.. Enumerable.Range(-Lamps / 2, Lamps).Select(i => new Vector2(i * size * .94f, size * (.2f - .06f * i * i)))];
        waves = [.. places.Select(p => new Ring
        {
            Position = p, Tint = "#ffc23a", Heat = .12f,
            Radius = Curve.From(size * .3f).To(size * 1.5f, .45f),
            Width = Curve.From(size * .6f).To(0, .45f, Ease.InSine),
        })];
        lamps = [.. places.Select(p => new Image("lamp-off") { Width = size, Height = size, Position = p, TakesTouch = false })];
        var flare = new ParticleStyle
        {
            Sprites = [Sprites.Find("stardust")],
            Count = 12, Speed = (100, 360), Size = (14, 30), Life = (.4f, .8f), Drag = .15f,
        };
        sparks = [.. places.Select(p => new Particles(flare) { Position = p })];
        this.Holding([.. waves, .. lamps, .. sparks]);
    }

    static Sprite? Look(bool isOn) => Sprites.Find(isOn ? "lamp-on" : "lamp-off");

    /// <summary>Shows the first `lit` lanterns burning and the others dark.</summary>
    public void Show(int lit)
    {
        foreach (var (i, lamp) in lamps.Index()) (lamp.Sprite, lamp.Scale, lamp.Rotation) = (Look(i < lit), Vector2.One, 0);
    }

    /// <summary>Lights one more lantern, counted from 1. It flares up and swings.</summary>
    public async Task Light(int number)
    {
        var i = Math.Clamp(number, 1, Lamps) - 1;
        lamps[i].Sprite = Look(true);
        waves[i].Play();
        sparks[i].Play();
        _ = lamps[i].PunchRotation(8, .9, 5);
        await lamps[i].PunchScale(new(.3f), .4, 5, .5f);
    }
}
