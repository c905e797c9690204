using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The view of a cell's surface.</summary>
public class Panel : Recycler
{
    /// <summary>Called when the view has been taken from the pool. `info` is what the level says about the cell's panel.</summary>
    public virtual void UpdatePanel(object? info, Board owner) { }

    protected Picture Picture => (Picture)Object;
}

/// <summary>A funnel whose handle turns when it gives a piece.</summary>
public sealed class Creator : Panel
{
    public void Spin()
    {
        if (Object.Find("Handle") is not { } handle || Tweens.Current.IsRunningOn(handle)) return;
        handle.Rotation = 0;
        handle.RotateTo(360, .5).OnComplete(() => handle.Rotation = 0);
    }
}

/// <summary>A case with sockets for three jewels.</summary>
public sealed class JamJar : Panel
{
    const int sockets = 3;
    int durability = sockets;

    /// <summary>Jewels still missing.</summary>
    public int Durability { get => durability; set => durability = Math.Max(0, value); }

    public override void Reset()
    {
        durability = sockets;
        Picture.Opacity = 1;
        foreach (var jewel in Object.Children) jewel.Active = false;
        base.Reset();
    }

    /// <summary>Shows what has been collected.</summary>
    public void SetSprite()
    {
        for (var i = 0; i < sockets - durability && i < Object.Children.Count; i++)
        {
            var jewel = Object.Children[i];
            if (jewel.Active) continue;
            jewel.Active = true;
            jewel.Scale = default;
            jewel.ScaleTo(1, .3).SetEase(Ease.OutBounce);
            EffectManager.ShowEffect(jewel.WorldPosition, "JewelCaseEffect", .5f);
        }
    }

    public void ShowBlast() => Picture.Opacity = 0;
}

public sealed class MagicScroll : Panel
{
    static readonly string[] sprites = ["magicscroll03", "magicscroll02", "magicscroll01"];

    /// <summary>Whether the scroll was hit since the last move.</summary>
    public bool IsHit { get; set; }
    public bool IsScrolled { get; set; }

    protected override void OnEnable() => GorvRelay.OnPlayerMove += Forget;
    protected override void OnDisable() => GorvRelay.OnPlayerMove -= Forget;
    void Forget() => IsHit = IsScrolled = false;

    public override void Reset()
    {
        Forget();
        base.Reset();
    }

    /// <summary>Shows the scroll when it's rolled up to its first cell.</summary>
    public void ShowLast() => Picture.Sprite = SpriteCacheHelper.Get("magicscroll04");

    public override void UpdatePanel(object? info, Board owner)
    {
        if (info is not string text || InfoText.Read<MagicScrollPanel.Info>(text) is not { } known) return;
        Picture.Sprite = SpriteCacheHelper.Get(sprites[(int)known.Type]);
        Picture.Rotation = (int)known.Dir * 90;
    }
}

/// <summary>A view that takes one hit, and no further one until `CanDestroy` is set again.</summary>
public interface IArmed
{
    bool CanDestroy { get; set; }
}

/// <summary>A view that can be hit again after every move.</summary>
public class ArmedView : Panel, IArmed
{
    public bool CanDestroy { get; set; }

    protected override void OnEnable()
    {
        GorvRelay.OnGameReady += Arm;
        GorvRelay.OnPlayerMove += Arm;
    }

    protected override void OnDisable()
    {
        GorvRelay.OnGameReady -= Arm;
        GorvRelay.OnPlayerMove -= Arm;
    }

    void Arm() => CanDestroy = true;

    /// <summary>Shows the picture of an object over four cells only in the first of them.</summary>
    public override void UpdatePanel(object? info, Board owner)
    {
        if (Object.Find("Large") is not { } large) return;
        large.Active = info is BURST_CAKE_TYPE.A or PancakeFountainPlatePanel.Info { Index: 0 };
    }
}

/// <summary>The tap's stones, lit one by one.</summary>
public sealed class BurstCakePlate : ArmedView
{
    public int LitCount { get; private set; }
    public bool IsExploding { get; set; }

    IEnumerable<Picture> Stones => Object.Find("Large/Stones")?.Children.OfType<Picture>() ?? [];

    public override void Reset()
    {
        LitCount = 0;
        IsExploding = false;
        foreach (var stone in Stones) stone.Sprite = SpriteCacheHelper.Get("magicstone-unlit");
        base.Reset();
    }

    public void LightNext()
    {
        if (Stones.ElementAtOrDefault(LitCount++) is not { } stone) return;
        stone.Sprite = SpriteCacheHelper.Get("magicstone-lit");
        stone.PunchScale(new Vector2(.5f), .3);
        EffectManager.ShowMagicStoneGetEffect(stone.WorldPosition);
    }

    public void PlayAnimation()
    {
        VoskSoundHelper.Play("rainbow");
        Object.Find("Large")?.PunchScale(new Vector2(.12f), 1, 6);
    }
}

/// <summary>The tree's fruits show how often it was hit.</summary>
public sealed class LavaCake : Recycler, IArmed
{
    const int fruits = 4;
    int durability = fruits;

    public bool CanDestroy { get; set; }

    public int Durability
    {
        get => durability;
        set
        {
            if (durability == value) return;
            durability = Math.Max(0, value);
            SetSprite();
        }
    }

    /// <summary>Resets the tree to its state when a level begins.</summary>
    public void Renew()
    {
        Durability = fruits;
        CanDestroy = true;
    }

    void SetSprite()
    {
        var shown = fruits - durability;
        for (var i = 0; i < Object.Children.Count; i++)
        {
            var fruit = Object.Children[i];
            if (fruit.Active == i < shown) continue;
            fruit.Active = i < shown;
            if (!fruit.Active) continue;
            fruit.Scale = default;
            fruit.ScaleTo(1, .5).SetEase(Ease.OutBounce);
        }
        if (shown == 0) return;
        VoskSoundHelper.Play("candytree1");
        EffectManager.ShowEffect(Object.WorldPosition, "CandyTreeEffect", 1);
    }
}

/// <summary>A belt whose surface runs while it carries, or a quarter of a plate that turns.</summary>
public sealed class Conveyor : Panel
{
    Belt belt => (Belt)Object;
    bool isStraight, isPlate;

    public bool IsLightIsOn
    {
        get => Object.Find("Light")?.Active ?? false;
        set
        {
            if (Object.Find("Light") is { } light) light.Active = value;
        }
    }

    public void UpdatePanel(ConveyorControl.Info info)
    {
        IsLightIsOn = false;
        belt.Offset = belt.Turn = 0;
        var (from, to) = ((int)info.In, (int)info.Out);
        isPlate = info.ImageType != ConveyorControl.IMAGE_TYPE.DEFAULT;
        isStraight = !isPlate && Math.Abs(from - to) == 2;
        belt.Sprite = SpriteCacheHelper.Get(isPlate ? "turnplate-quarter" : isStraight ? "belt-straight" : "belt-corner");
        belt.Rotation = isPlate ? PlateTurn(info) : from * 90;
        belt.Flip = isPlate ? info.ImageType == ConveyorControl.IMAGE_TYPE.PLATE_COUNTERCLOCKWISE : !isStraight && (from + 1) % 4 != to;
        if (Object.Find("Gate") is not { } gate) return;
        gate.Active = !isPlate && info.Type != ConveyorControl.TYPE.MIDDLE;
        gate.Rotation = ((info.Type == ConveyorControl.TYPE.BEGIN ? from : to) - from) * 90;
    }

    // Degrees by which the picture is turned. It shows the upper left quarter of a plate that turns clockwise.
    static float PlateTurn(ConveyorControl.Info info) => info.ImageType == ConveyorControl.IMAGE_TYPE.PLATE_CLOCKWISE
        ? ((int)info.In - 1) * 90
        : ((int)info.Out - 2) * 90;

    public void Move(float duration)
    {
        if (isStraight) Run(static (o, v) => ((Belt)o).Offset = v.X % 1, 1);
        if (isPlate) Run(static (o, v) => ((Belt)o).Turn = v.X % 90, 90);

        void Run(ValueSetter set, float to) =>
            TweenVerbs.Run(belt, static o => default, set, new(to, 0, 0, 0), duration).SetEase(Ease.Linear);
    }
}

/// <summary>A picture that can scroll within its frame and be mirrored upside down.</summary>
public sealed class Belt : Picture
{
    public float Offset { get; set; }
    public bool Flip { get; set; }

    /// <summary>Degrees clockwise about the lower right corner. If the picture is mirrored, counterclockwise about the upper right one.</summary>
    public float Turn { get; set; }

    protected override void Draw(Painter painter)
    {
        if (Sprite == null) return;
        var box = LocalBounds;
        if (Offset > 0)
        {
            painter.SpritePart(Sprite, box with { X = box.X + box.Width * Offset }, new Box(0, 0, 1 - Offset, 1), Tint);
            painter.SpritePart(Sprite, box with { X = box.X - box.Width * (1 - Offset) }, new Box(1 - Offset, 0, Offset, 1), Tint);
        }
        else if (Flip || Turn > 0)
        {
            var (near, far) = Flip ? (box.Top, box.Y) : (box.Y, box.Top);
            var hub = new Vector2(box.Right, near);
            var turn = Matrix3x2.CreateRotation((Flip ? Turn : -Turn) * MathF.PI / 180, hub);
            Vector2 At(float x, float y) => Vector2.Transform(new(x, y), turn);
            painter.Sprite(Sprite, new Corners(At(box.X, near), At(box.X, far), At(box.Right, far), hub), Tint);
        }
        else painter.Sprite(Sprite, box, Tint, UnitsPerPixel);
    }
}

/// <summary>One end of a portal, with its turning whirl.</summary>
public sealed class PortalAnimation : Panel
{
    const int looks = 6;
    const float degreesPerTick = 3;

    public void Show(int pair)
    {
        var look = (pair - 1) % looks + 1;
        var suffix = look == 1 ? "" : $"0{look}";
        Picture.Sprite = SpriteCacheHelper.Get((Object.Name == "PortalA" ? "portal-in" : "portal-out") + suffix);
        if (Object.Find("Swirl") is Picture swirl) swirl.Sprite = SpriteCacheHelper.Get("portal-swirl" + suffix);
    }

    protected override void OnUpdate()
    {
        if (Object.Find("Swirl") is { } swirl) swirl.Rotation -= degreesPerTick;
    }
}
