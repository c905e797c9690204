using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>Something that can be lit.</summary>
public interface IToggler
{
    bool IsOn { get; }
    void TurnOn();
    void TurnOff();
}

/// <summary>A lantern on a post beside the path, with its light on the ground.</summary>
public sealed class LampOnOffToggler : Element, IToggler
{
    const float Appears = .3f, Glow = .9f;

    readonly Image light = new("path-light") { Position = new(76, 0), Width = 400, Height = 130, TakesTouch = false };
    readonly Image postOn = Post("path-post-on"), postOff = Post("path-post-off"), on = Lamp("path-lantern-on");
    readonly Image off = Lamp("path-lantern-off");
    readonly Element hook;
    readonly Flash flash =
        new("dust") { Position = new(0, -64), Tint = "#ffe9b0", Size = 420, Growth = Curve.From(.2f).To(1, .1f).To(0, .3f, Ease.InQuad) };

    // Sparks when it's lit, and a puff when it goes out.
    readonly Particles[] boomEffs =
    [
        new(new ParticleStyle
        {
            Sprites = [Sprites.Find("stardust")],
            Count = 12, Speed = (90, 340), Size = (14, 32), Life = (.4f, .8f), Drag = .15f,
        }) { Position = new(0, -64) },
        new(new ParticleStyle
        {
            Sprites = [Sprites.Find("smoke-puff")],
            Count = 6, Life = (.5f, .9f), Speed = (20, 70), Angle = (60, 120),
            Size = (34, 62), EndSize = 1.5f, FadesFrom = .1f, Tint = "#b9a8ee",
        }) { Position = new(0, -50) },
    ];

    static Image Post(string sprite) => new(sprite) { Pivot = new(.32f, 12 / 244f), TakesTouch = false };
    static Image Lamp(string sprite) => new(sprite) { Pivot = new(.5f, 142 / 160f), TakesTouch = false };

    public LampOnOffToggler()
    {
        hook = new Element { Position = new(48, 202), Children = [off, on, flash, .. boomEffs] };
        this.Holding(light, postOff, postOn, hook);
        Set(false);
    }

    public bool IsOn { get; private set; }

    /// <summary>Shows the lantern lit or dark at once, without an animation.</summary>
    public void Set(bool isLit)
    {
        IsOn = isLit;
        foreach (var part in new[] { light, on, postOn }) Tweens.Current.KillTarget(part);
        on.Opacity = postOn.Opacity = isLit ? 1 : 0;
        light.Opacity = isLit ? Glow : 0;
        (light.Scale, on.Scale) = (new(1), new(1));
        if (isLit) Breathe();
    }

    void Breathe()
    {
        light.ScaleTo(1.06f, 2).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        on.ScaleTo(1.02f, 2).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
    }

    public void TurnOn()
    {
        Set(false);
        IsOn = true;
        VoskSoundHelper.Play("lamp");
        flash.Play();
        boomEffs[0].Play();
        postOn.FadeTo(1, Appears);
        on.FadeTo(1, .1);
        light.Scale = new(.3f);
        light.FadeTo(Glow, Appears);
        light.ScaleTo(1, Appears).SetEase(Ease.OutQuad).OnComplete(Breathe);
        Swing(8);
    }

    public void TurnOff()
    {
        Set(true);
        IsOn = false;
        foreach (var part in new[] { light, on }) Tweens.Current.KillTarget(part);
        boomEffs[1].Play();
        foreach (var part in new[] { light, on, postOn }) part.FadeTo(0, Appears / 2);
        Swing(4);
    }

    void Swing(float degrees)
    {
        Tweens.Current.KillTarget(hook);
        hook.Rotation = 0;
        hook.PunchRotation(degrees, 1.6, 4);
    }
}

/// <summary>The lanterns of a phase, from the player's feet to the treasure.</summary>
public sealed class OasisLampController : Element
{
    const double Step = .15;

    // Each lantern's foot on the stage, its size, and whether its hook points to the right.
    static readonly (float X, float Y, float Scale, bool IsRight)[] places =
    [
        (72, 888, .94f, true),
        (574, 812, .86f, false),
        (146, 722, .74f, true),
        (508, 604, .66f, false),
        (108, 566, .64f, true),
    ];

    readonly LampOnOffToggler[] lamps = [.. places.Select(static p => new LampOnOffToggler
    {
        Position = new(p.X - 320, 568 - p.Y),
        Scale = new(p.IsRight ? p.Scale : -p.Scale, p.Scale),
    })];

    /// <summary>Adds the lanterns in reverse, so that the farthest is drawn first and the others cover it.</summary>
    public OasisLampController() => this.Holding([.. lamps.Reverse()]);

    public int Lit => lamps.Count(static l => l.IsOn);

    public void Set(int lit)
    {
        foreach (var (i, lamp) in lamps.Index()) lamp.Set(i < lit);
    }

    public void TurnOn(int level) => lamps[level - 1].TurnOn();

    /// <summary>Lights the lanterns one after the other, up to number `level`.</summary>
    public async Task TurnOnAll(int level)
    {
        for (var i = 1; i <= level; i++)
        {
            if (lamps[i - 1].IsOn) continue;
            TurnOn(i);
            await Wait.Seconds(Step);
        }
    }

    /// <summary>Puts the lanterns out one after the other, from the last one back, until `left` of them are lit.</summary>
    public async Task TurnOff(int left = 0)
    {
        if (Lit > left) VoskSoundHelper.Play("smoke");
        foreach (var lamp in lamps.Skip(left).Where(static l => l.IsOn).Reverse().ToArray())
        {
            lamp.TurnOff();
            await Wait.Seconds(Step);
        }
    }
}
