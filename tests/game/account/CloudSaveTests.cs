using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Fennick;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Shell;
using static Glintmoor.Game.Tests.Account.Households;

namespace Glintmoor.Game.Tests.Account;

public sealed class CloudSaveTests : IDisposable
{
    readonly Households games = new();

    public void Dispose() => games.Dispose();

    /// So many levels, with three stars each, and so many coins.
    static void Progress(World world, int levels, int coins)
    {
        Until(world, static () => FennickHelper.IsSyncInitialized);
        world.Run(() =>
        {
            DataManager.FixMissingClearedLevels(levels);
            Trade.Give([new(coins - Wallet.GetItemCount(Goods.Coin)) { Where = "test" }]);
        });
        world.Tick(10);
    }

    static (int Levels, int Stars, int Coins) Owned(World world) =>
        world.Run(static () => (Root.Data!.TotalClearedLevelCount, Root.Data.TotalStarCount, Wallet.GetItemCount(Goods.Coin)));

    void LosePreferences(string player, bool isNoise)
    {
        foreach (var file in Directory.GetFiles(Path.Combine(games.Home, player), "preferences.json*"))
            if (isNoise) File.WriteAllBytes(file, [.. Enumerable.Range(0, 5000).Select(static i => (byte)(i * 37))]);
            else File.Delete(file);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_has_lost_his_progress_gets_it_back_from_his_account(bool isNoise)
    {
        using (var world = games.Open("ada")) Progress(world, 12, 345);
        LosePreferences("ada", isNoise);

        using (var world = games.Open("ada"))
        {
            // He closes the question: nothing changes, and it comes again.
            Until(world, static () => PopupHelper.IsPopupOpen(nameof(DataSyncChoicePopup)));
            Assert.Equal("LevelPage", world.Run(static () => PageManager.CurrentPage?.GetName()));
            Press(world, "Close");
            Until(world, static () => IsIn("PlayPage"));
            Assert.Equal(0, Owned(world).Levels);
        }
        using (var world = games.Open("ada"))
        {
            Press(world, "SyncServer");
            Until(world, static () => FennickHelper.IsSyncInitialized);
            Assert.Equal((12, 36, 345), Owned(world));
            Assert.Equal("Level 13", world.Run(static () => World.Current.Root.GetInChildren<MainSceneCurrentLevButton>()!.button.Text));
            Assert.Equal("345", world.Run(static () => MasterOverlay.Coin!.coinText.Text));
        }
        using (var world = games.Open("ada"))
        {
            // From now on it's his own save: nobody asks about that.
            Until(world, static () => FennickHelper.IsSyncInitialized);
            Assert.Equal((12, 36, 345), Owned(world));
            Assert.False(world.Run(static () => PopupHelper.IsPopupOpen(nameof(DataSyncChoicePopup))));
        }
    }

    /// Since his last win he has taken a gift of the pass and bought its ticket.
    [Fact]
    public void Goods_come_back_with_the_marks_that_say_what_was_taken()
    {
        static (int, bool, bool) Pass(World world) => world.Run(static () =>
            (Wallet.GetItemCount("ready_rainbow"), PremiumPassManager.CanReceiveFreeStepReward(0), PremiumPassManager.Instance.IsPremium));
        using (var world = games.Open("ada"))
        {
            Progress(world, 12, 345);
            world.Run(static () =>
            {
                PremiumPassManager.Instance.Open();
                PremiumPassManager.Instance.ClaimFree(0);
                PremiumPassManager.Instance.BuyPremium();
            });
            world.Tick(30);
            Assert.Equal((1, false, true), Pass(world));
        }
        LosePreferences("ada", false);
        using var again = games.Open("ada");
        Press(again, "SyncServer");
        Until(again, static () => FennickHelper.IsSyncInitialized);
        Assert.Equal((1, false, true), Pass(again));
    }

    /// Signs in as a player does who is asked for his name.
    internal static void SignIn(World world, string name)
    {
        Until(world, static () => FennickHelper.IsSyncInitialized && IsIn("LevelPage"));
        world.Run(static () => Flow.Run(static () => DataSyncManager.ProcessSocialLogin(LoginBridge.TYPE.FACEBOOK)));
        Until(world, static () => World.Current.Root.GetAllInChildren<TextField>().Any(static f => f.IsActive));
        world.Run(() => World.Current.Root.GetInChildren<TextField>()!.Text = name);
        Press(world, "SignInOK");
    }

    /// What each answer to the question between two saves leads to, on both sides and after the next start.
    [Theory]
    [InlineData("SyncServer", 12, 100, 12, 100)]
    [InlineData("SyncLocal", 5, 70, 5, 70)]
    [InlineData("Close", 5, 70, 12, 100)]
    public void Who_signs_in_as_somebody_known_chooses_between_two_saves(
        string answer, int levels, int coins, int levelsThere, int coinsThere)
    {
        using (var first = games.Open("ada", "--sign-in"))
        {
            Progress(first, 12, 100);
            Until(first, static () => PageManager.CurrentPage != null && !PageManager.IsChanging);
            first.Run(static () => PageManager.Change("LevelPage"));
            SignIn(first, "Wren");
            Press(first, "OK");
        }
        using (var second = games.Open("bo", "--sign-in"))
        {
            Progress(second, 5, 70);
            second.Run(static () => PageManager.Change("LevelPage"));
            SignIn(second, " wren");
            Press(second, answer);
            Press(second, "OK");
            Assert.Equal((levels, coins), (Owned(second).Levels, Owned(second).Coins));
            Assert.Equal(answer != "Close", second.Run(static () => TorvaneHelper.IsSocialLoggedIn));
            second.Tick(60);
        }
        using (var second = games.Open("bo", "--sign-in"))
        {
            Until(second, static () => FennickHelper.IsSyncInitialized);
            Assert.Equal((levels, coins), (Owned(second).Levels, Owned(second).Coins));
        }
        // A third machine finds under this name whatever was decided.
        using var third = games.Open("cy", "--sign-in");
        Progress(third, 1, 50);
        third.Run(static () => PageManager.Change("LevelPage"));
        SignIn(third, "WREN");
        Press(third, "SyncServer");
        Press(third, "OK");
        Assert.Equal((levelsThere, coinsThere), (Owned(third).Levels, Owned(third).Coins));
    }

    [Fact]
    public void Records_travel_as_a_web_form()
    {
        var records =
            new Dictionary<string, string> { ["usergamedata"] = "{\"Name\":\"Ä +@\"}", ["userleveldata@3"] = "", ["gone"] = null! };
        const string form =
            "deviceId=X&lastUpdatedAt=NONE&clientData[usergamedata]=%7b%22Name%22%3a%22%c3%84+%2b%40%22%7d&clientData[userleveldata@3]=";
        var param = new ReplaceDataIfNotEqualParam("X", "NONE", records);
        Assert.Equal(form, Glintmoor.Game.Account.Fennick.ObjectExt.ToUriString(param));
    }
}
