using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Lobby;

namespace Glintmoor.Game.Attic;

/// <summary>Puts all active badges in a row, from right to left, at the height of `root`.</summary>
public sealed class BadgeOrderCtrl : Component
{
    const float First = -1.64f, Step = 2.5f, Up = 1.85f;

    public required SceneObject root { get; init; }

    /// <summary>The view's width divided by its height.</summary>
    public required Func<float> Aspect { get; init; }

    protected override void OnEnable() => UpdateBadge();

    public void UpdateBadge()
    {
        BadgeHandler[] badges = [.. Object.GetAllInChildren<BadgeHandler>(inactiveToo: true)];
        foreach (var badge in badges) badge.UpdateActivation();
        Object.WorldPosition = Object.WorldPosition with { Y = root.WorldPosition.Y };
        Object.Scale = new(Aspect() is > .5f and < .7f ? .75f : .85f);
        foreach (var (place, badge) in badges.Where(static b => b.Object.Active).Index())
            badge.Object.Position = new Vector2(First - Step * place, Up);
    }
}
