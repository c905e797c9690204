/*
 * Fits scenery to the running season by comparing event names with those from `SeasonManager`.
 * Nothing here listens for changes: the choice holds until the method that made it is called
 * again. `SeasonEventItem` chooses by itself on start, while `SeasonEventDecoration` waits for a
 * call of `Initialize`. The line drawer only shifts its object.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Attic;

/// <summary>A picture that changes while the offers of one season run.</summary>
public sealed class SeasonEventDecoration : Component
{
    public string currentSeasonEventName { get; init; } = "";
    public string? defaultSprite { get; init; }
    public string? seasonEventSprite { get; init; }
    public bool needToSetNativeSize { get; init; }

    /// <summary>
    /// A match with one of the three events is enough. Each `Has` check must stay before its event,
    /// which can be null.
    /// </summary>
    public bool IsCurrentSeasonEvent => SeasonManager.Instance is var seasons
        && (seasons.HasNormalBundle && seasons.NormalBundleEvent!.name == currentSeasonEventName
            || seasons.HasSerialBundle && seasons.SerialBundleEvent!.name == currentSeasonEventName
            || seasons.HasSpecialEvent && seasons.SpecialSeasonEvent!.name == currentSeasonEventName);

    public void Initialize()
    {
        var image = (Image)Object;
        var sprite = IsCurrentSeasonEvent ? seasonEventSprite : defaultSprite;
        // Without a sprite name for the present state the picture is switched off; a later call
        // can switch it on again.
        image.Active = sprite != null;
        if (sprite == null) return;
        image.Sprite = Sprites.Find(sprite);
        if (needToSetNativeSize && image.Sprite is { } shown) (image.Width, image.Height) = (shown.Size.X, shown.Size.Y);
    }
}

/// <summary>Shows the object that belongs to the season whose chain of bundles is sold, outside the weekend challenge.</summary>
public sealed class SeasonEventItem : Component
{
    /// <summary>
    /// Runs parallel to `eventObj` and must be at least as long, or the lookup throws while a
    /// season is on.
    /// </summary>
    public string[] eventName { get; init; } = [];
    public SceneObject[] eventObj { get; init; } = [];
    public SceneObject? defaultObj { get; init; }

    protected override void OnStart() => CheckSeasonItem();

    public void CheckSeasonItem()
    {
        var season = PlayPage.Mode == GameMode.Challenge ? null : SeasonManager.Instance.SerialBundleEvent?.name;
        for (var i = 0; i < eventObj.Length; i++) eventObj[i].Active = season != null && eventName[i] == season;
        // Must follow the loop, as it reads the flags set there. If the season matches no name,
        // the default object shows; in a challenge nothing does.
        if (defaultObj != null) defaultObj.Active = PlayPage.Mode != GameMode.Challenge && !Array.Exists(eventObj, static o => o.Active);
    }
}

/// <summary>A line that moves down, out of sight, while it's toggled off.</summary>
public sealed class BottomScrollLineDrawer : Component
{
    const float Sinks = 2.6f;
    Vector2 bottomScrollLineOriginPosition;

    protected override void OnWake() => bottomScrollLineOriginPosition = Object.Position;

    /// <summary>
    /// Counts from the height recorded on waking, so switching off twice doesn't sink the line
    /// twice. From a height of 5 it goes to 2.4.
    /// </summary>
    public void Toggle(bool active) =>
        Object.Position = Object.Position with { Y = bottomScrollLineOriginPosition.Y - (active ? 0 : Sinks) };
}
