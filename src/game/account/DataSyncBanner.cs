using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Account;

/// <summary>Invites to sign in, as long as the player hasn't.</summary>
public sealed class DataSyncBanner : BottomBanner
{
    Image? icon;

    public override bool CanShowBanner() => DataSyncManager.CanShowBanner;

    public override Element Tree() => new Element
    {
        Stretch = true, Active = false,
        Children = [Plate("icon_save", "Sign in to play on any device", "DataSyncBanner", Open, out icon)],
    }.With(this);

    protected override void OnEnable() => icon!.Sprite = Sprites.Find(DataSyncManager.GetPlatformSpriteName(true));

    internal static void Open()
    {
        if (PageManager.IsInFront) PopupManager.Show(nameof(DataSyncLoginPopup));
    }
}

public sealed class DataSyncBadge() : BadgeHandler("icon_save", "Sign in")
{
    public override void UpdateActivation() => IsShown = DataSyncManager.CanShowBanner;
    protected override void OnClickBadge() => DataSyncBanner.Open();

    /// <summary>The player signs out in a popup over the lobby, so the badge must appear at once.</summary>
    protected override void OnEnable() => TorvaneHelper.OnCompleteSocialLogout += UpdateActivation;
    protected override void OnDisable() => TorvaneHelper.OnCompleteSocialLogout -= UpdateActivation;
}
