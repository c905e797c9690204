/*
 * Puts a jigsaw event of two pictures into the running game and ties it to the levels. Begin
 * replaces the resources first, then resets and initialises the managers, and only then makes the
 * album, which Current finds again through the current world. Play sets isPlaying from the
 * player's answer; while it's set, a level's begin costs a try, and End clears it after a win or a
 * loss.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season.Puzzle;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Tour.Puzzle;

/// <summary>A small event of pictures: two pages of the moor's year. The game itself has none of this kind.</summary>
public sealed class MoorAlbum : JigsawPuzzleEventHandler
{
    /// <summary>
    /// The pages have 9 and 16 entries, to match the 3 by 3 and 4 by 4 cuts in MoorAlbumPopup. Both
    /// lists of a page hold the same number of every grade: on the first page five 3s, three 2s and
    /// one 1.
    /// </summary>
    const string Case = """
        {
          "boardTemplates": ["MoorAlbum/Blossom", "MoorAlbum/Lantern"],
          "pages": [
            { "pieceGradeList": [3, 3, 3, 3, 1, 3, 2, 2, 2], "gradeSolveList": [2, 3, 2, 3, 3, 2, 3, 3, 1] },
            { "pieceGradeList": [3, 3, 3, 3, 3, 2, 2, 3, 3, 1, 2, 3, 2, 2, 2, 2], "gradeSolveList": [2, 3, 3, 2, 3, 2, 3, 3, 1, 2, 3, 2, 3, 2, 3, 2] }
          ]
        }
        """;

    bool isPlaying;

    /// <summary>Starts the event in this game. It runs until the date `end`.</summary>
    public static async Task<MoorAlbum> Begin(string end)
    {
        Templates.Register(typeof(MoorAlbum).Assembly);
        Resources.Replace("mooralbum", Case);
        Resources.Replace(
            "Sorvik/SeasonEvent",
            $$"""[{ "name": "Album", "startDate": "2020-01-01", "endDate": "{{end}}", "eventType": "JigsawPuzzle" }]""");
        SorvikManager.Instance.Reset();
        await Game.Monetization.Store.SeasonManager.Instance.Init();
        var album = World.Current.Get<Running>().Album = new MoorAlbum();
        album.Init();
        LevelEvents.Begun += (_, _) =>
        {
            // Levels entered in another way than through Play leave the tries alone.
            if (album.isPlaying) album.DecreaseTryCount();
        };
        LevelEvents.Won += _ => album.End(true);
        LevelEvents.Lost += (_, _, _) => album.End(false);
        return album;
    }

    /// <summary>
    /// Needs Begin to have run in this world; before that it gives null, despite its type.
    /// </summary>
    public static MoorAlbum Current => World.Current.Get<Running>().Album!;

    void End(bool isWin)
    {
        // The flag must still be set here, because IsEventGameMode reports it and the log depends
        // on it.
        OnEndGame(isWin);
        if (isPlaying) SendCustomLog();
        isPlaying = false;
    }

    /// <summary>Offers the next level, if the player has a try left.</summary>
    public async Task Play() =>
        isPlaying = await ReadyPopup.Ask(new LimitedChoice(PlayTheme, PlayLevel, GameMode.Default, this)) is { nextPlay: true };

    protected override Theme PlayTheme => DataManager.BaseTheme;
    protected override int UnlockLevel => 5;
    public override string ThemeName => "MoorAlbum";
    protected override string SyncKey => "MoorAlbumSave";
    public override int MaxTryCount => 5;
    protected override int RefreshHourPerTry => 1;
    protected override int BaseTryCost => 30;
    protected override int IncreaseTryCost => 20;
    protected override int MaxAdvertisementTryCount => 2;
    public override string TitleAsTotalProgress => $"{jigsawCase.TotalProgress}/{jigsawCase.Pages.Sum(static p => p.pieceGradeList.Count)}";
    protected override bool IsEventGameMode => isPlaying;

    /// <summary>
    /// A page with index 0 pays 50, one with index 1 pays 100, and both add a hammer. A hidden gift
    /// is the same for all pages.
    /// </summary>
    protected override ChestContent GenerateRewardExParameter(bool isHidden, int pageIndex, int pageProgress) => isHidden
        ? new([new RewardData.Item(0, "ready_rainbow") { itemCount = 1, Where = "album_hidden" }], "Look, a gift!", "SkyChest")
        : new([
            new RewardData.Item(50 * (pageIndex + 1)) { Where = "album_page" },
            new RewardData.Item(0, "hammer") { itemCount = 1, Where = "album_page" },
        ], "Picture complete!", "GoldChest");

    protected override void SendCustomLog() => Game.Analytics.AnalyticsHelper.LogEvent("Album", TitleAsTotalProgress);

    sealed class Running { public MoorAlbum? Album; }
}
