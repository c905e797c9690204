/*
 * Checks that the help text grows with what the player has met, by playing, restarting and marking
 * levels as played in one WholeGame. The picture names are worked out anew from KindsMet.Text on
 * each use.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Consent.Support;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Tests.Consent;

public sealed class HelpTests
{
    /// <summary>
    /// The first line of the text is dropped and the second word of each other line is taken; an
    /// empty text gives no pictures.
    /// </summary>
    static string[] Pictures => [.. KindsMet.Text.Split('\n').Skip(1).Select(static l => l.Split(' ')[1])];

    [Fact]
    public void The_help_explains_what_the_player_has_met_on_the_road_and_on_weekends()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        Assert.Empty(KindsMet.Text);
        game.Clear(20);
        game.HasScreens = true;
        game.Restart();
        game.Rest();
        Assert.Equal(["tile02", "compass01", "portal-in"], Pictures);
        var weekend = Root.Data!.challengeThemes[0].levels.First(static l => l.panels!.Contains(PanelIds.Shelf));
        weekend.record.Played = true;
        Assert.Contains("bookshelf", Pictures);
        // Taken back, so that the counts below start without the bookshelf.
        weekend.record.Played = false;
        foreach (var kind in Kinds.Novelties.Where(static k => k.From > 20))
        {
            var before = Pictures.Length;
            DataManager.BaseTheme.levels[kind.From - 1].record.Played = true;
            Assert.Equal((kind.Name, before + 1), (kind.Name, Pictures.Length));
        }
        Assert.All(Pictures, static p => Assert.NotNull(SpriteCacheHelper.Get(p)));
        Assert.Empty(game.Errors);
    }
}
