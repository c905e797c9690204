/*
 * Plays the MoorAlbum puzzle without screens and checks how pieces are won and laid, how long its
 * pictures last and how tries are spent and refilled. A test opens a WholeGame, begins the event
 * with an end date and then works through JigsawPuzzleHelper and MoorAlbum.Current. A game that is
 * opened again gets its own Begin before its state is read.
 */
using System.Globalization;
using Glintmoor.Game.Events.Season.Puzzle;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Tour.Puzzle;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Events.Season;

/// <summary>The older puzzle, whose pictures are won piece by piece, with a small event of its kind.</summary>
public sealed class AlbumTests
{
    static JigsawPuzzleSystem Puzzle => JigsawPuzzleHelper.Module;
    static JigsawCase Case => JigsawPuzzleHelper.GetCase("MoorAlbum")!;

    static WholeGame Start()
    {
        var game = new WholeGame { HasScreens = false }.Open();
        Begin(game);
        return game;
    }

    static void Begin(WholeGame game, string end = "2100-01-01") => game.Await(() => MoorAlbum.Begin(end));

    static void Win(int pieces)
    {
        // A piece takes two calls: CollectPiece makes one wait, and ApplyPiece lays it. Win(3)
        // therefore moves TotalProgress up by three.
        for (var i = 0; i < pieces; i++)
        {
            Puzzle.CollectPiece("mooralbum", 0);
            Puzzle.ApplyPiece("mooralbum");
        }
    }

    static string Owned => string.Join(' ',
        Case.TotalProgress,
        Case.CurrentPageIndex,
        MoorAlbum.Current.IsCollectedPiece,
        Coins,
        Wallet.GetItemCount("hammer"),
        Wallet.GetItemCount("ready_rainbow"));

    [Fact]
    public void The_last_piece_its_gifts_and_the_next_page_come_once_whenever_the_game_ends()
    {
        using var game = Start();
        Win(8);
        // The ninth piece is collected but not laid, so Finish starts with exactly one piece
        // waiting.
        Puzzle.CollectPiece("mooralbum", 0);
        game.Tick(2);
        // The restarted game lays the piece if it still waits. All endings must then agree on nine
        // pieces, page 1, nothing waiting, 50 coins, one hammer and one ready_rainbow; a lost or
        // doubled gift would add a second string to the result.
        var found = game.KillDuring(Finish, static next =>
        {
            Begin(next);
            Lay(next);
            return Owned;
        });
        Assert.Equal(["9 1 False 50 1 1"], found);
        Assert.Empty(game.Errors);

        void Finish()
        {
            Lay(game);
            game.UntilAt(nameof(RewardGetExPopup));
        }

        static void Lay(WholeGame game)
        {
            _ = MoorAlbumPopup.Ask();
            game.Until(static () => !MoorAlbum.Current.IsCollectedPiece);
        }
    }

    [Fact]
    public void A_piece_is_laid_only_if_one_waits()
    {
        using var game = Start();
        Puzzle.ApplyPiece("mooralbum");
        Assert.Equal(0, Case.TotalProgress);
        Win(9);
        Assert.Equal(9, Case.Pages[0].UnlockedList.Distinct().Count());
        Assert.Equal(4, Case.Pages[0].UnlockedList[^1]);
        Assert.Empty(game.Errors);
    }

    /// <summary>A player who changes the game's language keeps the pictures until the season ends.</summary>
    [Fact]
    public void Pictures_last_for_their_season_in_every_language()
    {
        var own = CultureInfo.CurrentCulture;
        try
        {
            using var game = new WholeGame { HasScreens = false };
            // The same end date carries the progress on through closings, 3, 6, 9, and a new end
            // date starts again at 3. Thai culture counts years by the Buddhist calendar, so an
            // end date kept as text in the current culture wouldn't match.
            foreach (var (language, end, progress) in new[]
            {
                ("de-DE", "2090-03-12", 3),
                ("en-US", "2090-03-12", 6),
                ("th-TH", "2090-03-12", 9),
                ("fr-FR", "2091-01-02", 3),
            })
            {
                CultureInfo.CurrentCulture = new(language);
                game.Open();
                Begin(game, end);
                Win(3);
                Assert.Equal(progress, Case.TotalProgress);
                game.Tick(2);
                game.Close();
            }
        }
        finally { CultureInfo.CurrentCulture = own; }
    }

    [Fact]
    public void Tries_come_back_by_the_hour_for_coins_and_for_videos()
    {
        using var game = Start();
        void At(int day, int hour, int minute) => game.SetClock(new(2027, 5, day, hour, minute, 0));
        static void Spend(int tries) { for (var i = 0; i < tries; i++) MoorAlbum.Current.DecreaseTryCount(); }
        static (int, int, bool) Now()
        {
            MoorAlbum.Current.UpdateTryTimer();
            MoorAlbum.Current.UpdateTryCount();
            return (MoorAlbum.Current.CurrentTryCount, MoorAlbum.Current.CurrentTryCost, MoorAlbum.Current.CanAdvertisementTryMore);
        }
        // Five tries are full: one spent at 10:00 and two at 10:20 leave two. An hour brings one
        // back, so there are three at 11:30 and four at 12:30, and the long gap until 18:00 stops
        // at five.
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

        Wallet.Gain(Goods.Coin, 100, "test");
        // The refills cost 30 and then 50, so 100 coins leave 20 and the next price is 70.
        for (var i = 0; i < 2; i++)
        {
            Spend(5);
            game.Await(static () => MoorAlbum.Current.OnResetTryMoreAsync(TryMoreType.Coin));
        }
        Assert.Equal((20, (5, 70, true)), (Coins, Now()));
        // The coins don't suffice for a third time: the store opens, and nothing else changes.
        Spend(5);
        _ = MoorAlbum.Current.OnResetTryMoreAsync(TryMoreType.Coin);
        game.Until(static () => PopupManager.CurrentPopup != null);
        Assert.Equal((20, (0, 70, true)), (Coins, Now()));
        // Each video brings one try, and after the second no more are offered.
        for (var i = 0; i < 2; i++) MoorAlbum.Current.ResetTryCount(TryMoreType.VideoAds);
        Assert.Equal((2, 70, false), Now());
        // Six hours would fill the tries anyway. The price of 30 and the videos on offer are what
        // prove the new day.
        At(4, 0, 1);
        Assert.Equal((5, 30, true), Now());
    }
}
