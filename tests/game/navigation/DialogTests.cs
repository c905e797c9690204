/*
 * Checks that the click or key that closes a dialog or page doesn't act on what lies behind it
 * too, and that a locked screen isn't darkened twice. For the clicks, a Shade that counts them is
 * laid where they would land. A click right after the closing must leave the count at 0, and the
 * same click some ticks later must bring it to 1. That second half proves that the Shade can be
 * reached at all, so the 0 means something.
 */
using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Consent;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Tests.Navigation;

/// <summary>Dialogs, which stand in front of everything and aren't popups.</summary>
public sealed class DialogTests
{
    [Theory]
    [InlineData("CloseReading")]
    [InlineData("CloseVideo")]
    [InlineData("CloseSignIn")]
    [InlineData("CloseDialog")]
    [InlineData("Buy")]
    public void A_double_click_that_closes_it_presses_nothing_behind_it(string button)
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        var clicks = 0;
        game.Run(() =>
        {
            World.Current.Add(new Canvas { Children = [new Shade { Clicked = () => clicks++ }] });
            // The button's name chooses the dialog, and "CloseDialog" falls to the default, the
            // deletion of the account. The tasks are dropped, not awaited, because the test itself
            // has to press the button that closes the dialog.
            switch (button)
            {
                case "CloseReading": ConsentPages.Open("help"); break;
                case "CloseVideo":
                    AdManager.Instance.Initialize();
                    _ = AdManager.Instance.ShowVideo("test");
                    break;
                case "CloseSignIn": new SignInForDevelopment("").SignIn(static (_, _) => { }); break;
                case "Buy": _ = InAppPurchaseEx.PurchaseAsync("70coins", "shop"); break;
                default: _ = AccountDeletionHelper.Show(); break;
            }
        });
        game.Press(button);
        game.Until(() => game.Find(button) == null);
        // This is the second half of the double click, at the middle of a screen of 640 by 1136,
        // in the first moment after the button is gone.
        Click(game, new(320, 568));
        Assert.Equal(0, clicks);
        game.Tick(30);
        Click(game, new(320, 568));
        Assert.Equal(1, clicks);
    }

    /// <summary>A purchase locks the screen behind its question. What loads for an account lies in front of the account's page.</summary>
    [Theory, InlineData("Buy", 0), InlineData("CloseDialog", 1)]
    public void A_locked_screen_is_dark_unless_a_dialog_in_front_darkens_it(string button, float expected)
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        game.Run(() =>
        {
            if (button == "Buy") _ = InAppPurchaseEx.PurchaseAsync("70coins", "shop");
            else _ = AccountDeletionHelper.Show();
        });
        game.Until(() => game.Find(button) != null);
        // The lock comes after the dialog is there, since the curtain's opacity depends on what is
        // already in front.
        game.Run(static () => ScreenLock.Lock("Loading"));
        game.Tick(30);
        var curtains = game.World.Root.GetAllInChildren<IndicatorWithMessage>().FindAll(static i => i.message.Text.Length > 0);
        // Assert.All passes on an empty list, so without this line a missing curtain would go
        // unnoticed.
        Assert.NotEmpty(curtains);
        Assert.All(curtains, c => Assert.Equal(expected, c.curtain.Opacity));
    }

    /// <summary>
    /// Press and release are both reported before the single tick, so the whole click falls into
    /// one frame.
    /// </summary>
    static void Click(WholeGame game, Vector2 at)
    {
        foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp }) Input.Current.Report(new(kind, at, 1));
        game.Tick();
    }

    [Theory, InlineData(nameof(SettingPopup)), InlineData(nameof(SelectBadgePopup))]
    public void A_click_on_the_cross_of_a_page_that_the_back_key_has_just_closed_presses_nothing_behind_it(string popup)
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        game.Rest();
        PopupManager.Show(popup);
        game.UntilAt(popup);
        game.Tick(60);
        // The cross can't be found any more once the page has closed, so its place is remembered
        // while it is open.
        var cross = ((Element)game.Find("Close")!).Bounds.Center;
        game.Press(Key.Escape);
        game.Until(WholeGame.NoPopup);
        var clicks = 0;
        // The Shade is added after the popup has gone and lies at Order 1000, so nothing of the
        // page itself can be what keeps the first click from it.
        World.Current.Add(new Canvas { Order = 1000, Children = [new Shade { Clicked = () => clicks++ }] });
        Click(game, cross);
        Assert.Equal(0, clicks);
        game.Tick(60);
        Click(game, cross);
        Assert.Equal(1, clicks);
    }
}
