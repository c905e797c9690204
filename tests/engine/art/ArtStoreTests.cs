using System.Collections.Concurrent;
using Glintmoor.Engine.Art;

namespace Glintmoor.Engine.Tests.Art;

public class ArtStoreTests
{
    [Fact]
    public async Task Every_picture_of_the_game_can_be_drawn()
    {
        var reports = new ConcurrentBag<string>();
        await new ArtStore(.25f, reports.Add).Prepare();
        Assert.Empty(reports);
    }

    [Fact]
    public void Damaged_art_is_reported_once_and_shown_as_such()
    {
        var reports = new List<string>();
        var folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "torn.svg"), "<svg viewBox=\"0 0 64 64\"><path d=");
        try
        {
            var index = ArtIndex.Read(folder);
            var art = new ArtStore(1, reports.Add) { AtOnce = true, Index = index };
            Assert.True(index.TryGet("torn", out var sprite));
            var region = art.Get(sprite!, 1);
            art.Get(sprite!, 1);
            Assert.Single(reports);
            Assert.Equal(255, region.Page.TakeNews()[^1].Pixels[3]);
        }
        finally { Directory.Delete(folder, true); }
    }
}
