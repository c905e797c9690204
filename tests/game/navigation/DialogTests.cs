using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Consent;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Tests.Navigation;

/// What stands in front of everything and is no popup.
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
        void Click()
        {
            foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp }) Input.Current.Report(new(kind, new Vector2(320, 568), 1));
            game.Tick();
        }
        Click();
        Assert.Equal(0, clicks);
        game.Tick(30);
        Click();
        Assert.Equal(1, clicks);
    }
}
