using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Changes the area of the `ExtensibleSafeArea` on the same object.</summary>
public abstract class AbstractSafeAreaExtension : Component
{
    /// <summary>True when the area must be worked out again.</summary>
    public abstract bool NeedUpdate();
    public abstract void ChangeSafeAreaInPixel(ref Box area);

    /// <summary>In parts of the screen, from 0 to 1.</summary>
    public abstract void ChangeSafeAreaInRatio(ref Box area);
}

/// <summary>Keeps its element inside the screen's safe area. A desktop's window is safe everywhere, so only the extensions decide.</summary>
public sealed class ExtensibleSafeArea : Component
{
    AbstractSafeAreaExtension[] extensions = [];

    protected override void OnStart()
    {
        extensions = [.. Object.Components.OfType<AbstractSafeAreaExtension>()];
        Anchor();
    }

    protected override void OnUpdate()
    {
        if (Array.Exists(extensions, static e => e.NeedUpdate())) Anchor();
    }

    void Anchor()
    {
        var screen = World.Get<Screen>().Size;
        var area = new Box(0, 0, screen.X, screen.Y);
        foreach (var extension in extensions) extension.ChangeSafeAreaInPixel(ref area);
        area = new(area.X / screen.X, area.Y / screen.Y, area.Width / screen.X, area.Height / screen.Y);
        foreach (var extension in extensions) extension.ChangeSafeAreaInRatio(ref area);
        ((Element)Object).Anchors = (area.Min, area.Max);
    }
}

/// <summary>Makes room above and below on a device with a notch.</summary>
public sealed class IosNotchOffsetSafeAreaExtension : AbstractSafeAreaExtension
{
    public float topRatioOffset { get; init; }
    public float bottomRatioOffset { get; init; }

    /// <summary>Treats this machine as a device with a notch.</summary>
    public bool fakeDevice { get; init; }

    public override bool NeedUpdate() => false;
    public override void ChangeSafeAreaInPixel(ref Box area) { }

    public override void ChangeSafeAreaInRatio(ref Box area)
    {
        if (fakeDevice) area = new(area.X, area.Y + bottomRatioOffset, area.Width, area.Height - bottomRatioOffset + topRatioOffset);
    }
}

/// <summary>Keeps the area upright in a wide window: its width is at most `maxScreenWidth` / `maxScreenHeight` of the screen's height.</summary>
public sealed class PortraitSafeArea : AbstractSafeAreaExtension
{
    public float maxScreenWidth { get; init; } = 3;
    public float maxScreenHeight { get; init; } = 4;
    int previousWidth, previousHeight;

    public override bool NeedUpdate()
    {
        var (width, height) = ((int)World.Get<Screen>().Size.X, (int)World.Get<Screen>().Size.Y);
        if (width == previousWidth && height == previousHeight) return false;
        (previousWidth, previousHeight) = (width, height);
        return true;
    }

    public override void ChangeSafeAreaInPixel(ref Box area) { }

    public override void ChangeSafeAreaInRatio(ref Box area)
    {
        var screen = World.Get<Screen>().Size;
        float ratio = screen.X / screen.Y, most = maxScreenWidth / maxScreenHeight;
        if (ratio <= most) return;
        var cut = (ratio - most) / ratio;
        area = new(area.X + cut / 2, area.Y, area.Width - cut, area.Height);
    }
}
