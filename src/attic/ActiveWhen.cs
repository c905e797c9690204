using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Switches its object off for players: it stays only for developers.</summary>
public sealed class ActiveWhen : Component
{
    public bool activeWhenCheat { get; init; }
    public bool activeWhenDevelop { get; init; }
    public bool IsActive() => activeWhenCheat && Profile.IsEnableCheat || activeWhenDevelop && Define.IS_DEVELOP;

    protected override void OnWake()
    {
        if (!IsActive()) Object.Active = false;
    }
}

/// <summary>What kind of build this is. The desktop game counts as a released one for Android.</summary>
public static class Define
{
    public const bool IS_DEPLOY = true, IS_DEVELOP = false, IS_STANDALONE = false, IS_STANDALONE_DEVICE = false, IS_EDITOR = false,
        IS_ANDROID = true, IS_ANDROID_DEVICE = true, IS_IOS = false, IS_IOS_DEVICE = false;
}
