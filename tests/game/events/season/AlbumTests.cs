using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season.Puzzle;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Tour.Puzzle;

namespace Glintmoor.Game.Tests.Events.Season;

/// Pictures that are won piece by piece, with a small event of that kind.
public sealed class AlbumTests : SeasonGame
{
    static JigsawPuzzleSystem Puzzle => JigsawPuzzleHelper.Module;
    static JigsawCase Case => JigsawPuzzleHelper.GetCase("MoorAlbum")!;

    World Start(string folder, string end = "2100-01-01")
    {
        var world = Open(folder, false);
        Begin(world, end);
        return world;
    }

    static void Begin(World world, string end)
    {
        var begun = world.Run(() => MoorAlbum.Begin(end));
        Until(world, () => begun.IsCompleted);
        _ = begun.Result;
    }

    static void Win(int pieces)
    {
        for (var i = 0; i < pieces; i++)
        {
            Puzzle.CollectPiece("mooralbum", 0);
            Puzzle.ApplyPiece("mooralbum");
        }
    }

    static string Owned(World world) => world.Run(static () =>
        $"{Case.TotalProgress} {Case.CurrentPageIndex} {MoorAlbum.Current.IsCollectedPiece} {Wallet.GetItemCount(Goods.Coin)} {Wallet.GetItemCount("hammer")} {Wallet.GetItemCount("ready_rainbow")}");

    [Fact]
    public void The_last_piece_its_gifts_and_the_next_page_come_once_whenever_the_game_ends()
    {
        using var world = Start("player");
        world.Run(static () =>
        {
            Win(8);
            Puzzle.CollectPiece("mooralbum", 0);
        });
        world.Tick(2);
        static void Lay(World world)
        {
            world.Run(static () => { _ = MoorAlbumPopup.Ask(); });
            Until(world, static () => !MoorAlbum.Current.IsCollectedPiece);
        }
        Watch(world, Owned, (later =>
        {
            Begin(later, "2100-01-01");
            Lay(later);
            return Owned(later);
        }, static () => "9 1 False 50 1 1"), () =>
        {
            Lay(world);
            Until(world, static () => PopupManager.CurrentPopup is RewardGetExPopup);
        });
        Assert.Empty(errors);
    }

    [Fact]
    public void A_piece_is_laid_only_if_one_waits()
    {
        using var world = Start("player");
        world.Run(static () =>
        {
            Puzzle.ApplyPiece("mooralbum");
            Assert.Equal(0, Case.TotalProgress);
            Win(9);
            Assert.Equal(9, Case.Pages[0].UnlockedList.Distinct().Count());
            Assert.Equal(4, Case.Pages[0].UnlockedList[^1]);
        });
        Assert.Empty(errors);
    }

    /// Whoever changes the game's language keeps his pictures until the season's end.
    [Fact]
    public void Pictures_last_for_their_season_in_every_language()
    {
        var own = CultureInfo.CurrentCulture;
        try
        {
            foreach (var (language, end, progress) in new[]
            {
                ("de-DE", "2090-03-12", 3),
                ("en-US", "2090-03-12", 6),
                ("th-TH", "2090-03-12", 9),
                ("fr-FR", "2091-01-02", 3),
            })
            {
                CultureInfo.CurrentCulture = new(language);
                using var world = Start("player", end);
                world.Run(static () => Win(3));
                Assert.Equal(progress, world.Run(static () => Case.TotalProgress));
                world.Tick(2);
            }
        }
        finally { CultureInfo.CurrentCulture = own; }
    }

    [Fact]
    public void Tries_come_back_by_the_hour_for_coins_and_for_videos()
    {
        using var world = Start("player");
        void At(int day, int hour, int minute) =>
            world.Clock.Shift += new DateTimeOffset(2027, 5, day, hour, minute, 0, world.Clock.Now.Offset) - world.Clock.Now;
        void Spend(int tries) => world.Run(() => { for (var i = 0; i < tries; i++) MoorAlbum.Current.DecreaseTryCount(); });
        (int, int, bool) Now() => world.Run(static () =>
        {
            MoorAlbum.Current.UpdateTryTimer();
            MoorAlbum.Current.UpdateTryCount();
            return (MoorAlbum.Current.CurrentTryCount, MoorAlbum.Current.CurrentTryCost, MoorAlbum.Current.CanAdvertisementTryMore);
        });
        At(3, 10, 0);
        Spend(1);
        At(3, 10, 20);
        Spend(2);
        Assert.Equal((2, 30, true), Now());
        At(3, 11, 30);
        Assert.Equal((3, 30, true), Now());
        At(3, 12, 30);
        Assert.Equal((4, 30, true), Now());
        At(3, 18, 0);
        Assert.Equal((5, 30, true), Now());

        world.Run(static () => Wallet.Gain(Goods.Coin, 100, "test"));
        for (var i = 0; i < 2; i++)
        {
            Spend(5);
            var bought = world.Run(static () => MoorAlbum.Current.OnResetTryMoreAsync(TryMoreType.Coin));
            Until(world, () => bought.IsCompleted);
        }
        Assert.Equal((20, (5, 70, true)), (world.Run(static () => Wallet.GetItemCount(Goods.Coin)), Now()));
        // Too few for a third time: the store opens, and nothing else changes.
        Spend(5);
        world.Run(static () => { _ = MoorAlbum.Current.OnResetTryMoreAsync(TryMoreType.Coin); });
        Until(world, static () => PopupManager.CurrentPopup != null);
        Assert.Equal((20, (0, 70, true)), (world.Run(static () => Wallet.GetItemCount(Goods.Coin)), Now()));
        world.Run(static () => { for (var i = 0; i < 2; i++) MoorAlbum.Current.ResetTryCount(TryMoreType.VideoAds); });
        Assert.Equal((2, 70, false), Now());
        At(4, 0, 1);
        Assert.Equal((5, 30, true), Now());
    }
}
