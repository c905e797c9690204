using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Monetization;

namespace Glintmoor.Game.Attic;

/// <summary>Lets a coin fly into the player's purse, along a curve from the first of four points to the last.</summary>
public static class PiggyGetCoinEffect
{
    /// <summary>Shows the coin after `readyTime` seconds. When it arrives, the player gets `coins`.</summary>
    public static async Task FlyAsync(SceneObject coin, SceneObject[] points, double readyTime, int coins)
    {
        (coin.Active, coin.Z) = (false, -30);
        await Wait.Seconds(readyTime);
        coin.Active = true;
        var way = 0f;
        await TweenVerbs.Value(() => way, t => coin.WorldPosition = PlaceAt(way = t), 1, 1, coin).SetEase(Ease.Linear);
        coin.Active = false;
        VoskSoundHelper.Play("coin_collect");
        if (coins > 0) Trade.Make("", get: (Goods.Coin, coins));

        Vector2 PlaceAt(float t) =>
            (1 - t) * (1 - t) * (1 - t) * points[0].WorldPosition + 3 * (1 - t) * (1 - t) * t * points[1].WorldPosition
                + 3 * (1 - t) * t * t * points[2].WorldPosition + t * t * t * points[3].WorldPosition;
    }
}

/// <summary>Sounds that an animation of coins can call.</summary>
public sealed class AnimCueSound : Component
{
    public void CoinSound() => VoskSoundHelper.Play("coin_get");
    public void CoinDropSound() => VoskSoundHelper.Play("coin_drop");
}
