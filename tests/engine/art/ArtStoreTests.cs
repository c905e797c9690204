/*
 * Checks how drawings in a folder become named sprites and pixels. ArtIndex reads the folder and
 * gives out names; ArtStore turns a sprite into pixels at a scale, reports what it can't read and
 * keeps pictures on disk for later starts. Apart from the test of the game's own art, the tests
 * write small drawings into a temporary folder and delete it in a finally block. Where kept
 * pictures matter, the drawing is named after that folder, so that Kept finds only files of this
 * test.
 */
using System.Collections.Concurrent;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Engine.Tests.Art;

public class ArtStoreTests
{
    [Fact]
    public async Task Every_picture_of_the_game_can_be_drawn()
    {
        // Pictures are drawn on several threads at once, so reports may arrive from each of them.
        var reports = new ConcurrentBag<string>();
        var art = new ArtStore(.25f, reports.Add);
        await art.Prepare();
        // `Prepare` leaves out the pictures of events, which are only made while their event runs.
        Parallel.ForEach(art.Index.Entries.Where(static e => e.Atlas != null), e => art.PixelsOf(e.Sprite));
        Assert.Empty(reports);
    }

    [Fact]
    public void Events_share_names_and_nobody_else_does()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        // The size serves as a mark: the width read back tells which of the files a name led to.
        void Draw(string name, int size)
        {
            var file = Path.Combine(folder, name + ".svg");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, $"<svg width=\"{size}\" height=\"{size}\"/>");
        }
        try
        {
            // A name drops the leading folder `ui`, while a drawing of an event keeps the event's
            // name: `seasons/hay/icon` becomes `hay/icon`. So these three don't collide.
            foreach (var (name, size) in new[] { ("ui/icon", 10), ("seasons/hay/icon", 20), ("seasons/ice/icon", 30) }) Draw(name, size);
            var index = ArtIndex.Read(folder);
            Assert.Equal(
                [10, 20, 30],
                new[] { "icon", "hay/icon", "ice/icon" }.Select(n => index.TryGet(n, out var sprite) ? sprite!.Size.X : 0));
            // This would be a second plain `icon` beside the one from `ui`, and reading the folder
            // has to fail rather than choose one.
            Draw("items/icon", 40);
            Assert.Throws<InvalidDataException>(() => ArtIndex.Read(folder));
        }
        finally { Directory.Delete(folder, true); }
    }

    [Fact]
    public void Damaged_art_is_reported_once_and_shown_as_such()
    {
        var reports = new List<string>();
        var folder = Directory.CreateTempSubdirectory().FullName;
        // The text breaks off inside a tag, so the file can be listed by name but not parsed as a
        // drawing.
        File.WriteAllText(Path.Combine(folder, "torn.svg"), "<svg viewBox=\"0 0 64 64\"><path d=");
        try
        {
            var index = ArtIndex.Read(folder);
            // With AtOnce the pixels can be looked at right after Get, without preparing or
            // collecting first.
            var art = new ArtStore(1, reports.Add) { AtOnce = true, Index = index };
            Assert.True(index.TryGet("torn", out var sprite));
            var region = art.Get(sprite!, 1);
            // Asking again for the same damaged sprite mustn't add a second report.
            art.Get(sprite!, 1);
            Assert.Single(reports);
            Assert.Equal(255, region.Page.TakeNews()[^1].Pixels[3]);
        }
        finally { Directory.Delete(folder, true); }
    }

    /// <summary>Else the game stands still when its window has another size, for as long as it takes to make a background.</summary>
    [Fact]
    public async Task What_is_seen_in_one_size_is_made_in_the_next_before_it_is_drawn()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        var name = Path.GetFileName(folder).ToLowerInvariant();
        var file = Path.Combine(folder, name + ".svg");
        File.WriteAllText(file, "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"1000\" height=\"800\"/>");
        try
        {
            using var world = new World();
            var (index, frame, reports) = (ArtIndex.Read(folder), new DrawList(), new List<string>());
            Assert.True(index.TryGet(name, out var moor));
            var art = new ArtStore(.2f, reports.Add) { Index = index };
            // The frame has to be built before SeldomIn can tell from it what was seen at the old
            // scale.
            world.Run(() =>
            {
                world.Add(new Image { Sprite = moor });
                frame.Build(world, art, .2f);
            });
            var next = new ArtStore(.3f, reports.Add) { Index = index, Follows = art };
            await next.Prepare(art.SeldomIn(frame));
            // With its source gone, the picture can't be made any more. Get can deliver it without
            // a report only if Prepare has already made it at the new scale.
            File.Delete(file);
            Assert.True(next.Collect());
            // 1000 wide at a scale of .3.
            Assert.Equal(300, next.Get(moor!, .3f).Width);
            Assert.Empty(reports);
        }
        finally
        {
            // The kept copies lie outside the temporary folder, so deleting that folder wouldn't
            // remove them.
            foreach (var kept in Kept(name)) File.Delete(kept);
            Directory.Delete(folder, true);
        }
    }

    /// <summary>After a power cut a file may have its full length but contain only zeros.</summary>
    [Fact]
    public void Pictures_kept_from_earlier_starts_are_made_again_when_damaged()
    {
        var folder = Directory.CreateTempSubdirectory().FullName;
        var name = Path.GetFileName(folder).ToLowerInvariant();
        File.WriteAllText(
            Path.Combine(folder, name + ".svg"),
            "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"64\" height=\"64\"><rect width=\"64\" height=\"64\" fill=\"red\"/></svg>");
        try
        {
            // The first round makes the picture and then overwrites its kept copies with zeros of
            // the same length. The second round meets those copies and must still show the red
            // square, so a check of the length alone wouldn't do.
            for (var start = 0; start < 2; start++)
            {
                var art = new ArtStore(1) { AtOnce = true, Index = ArtIndex.Read(folder) };
                Assert.True(art.Index.TryGet(name, out var sprite));
                Assert.Equal(255, art.Get(sprite!, 1).Page.TakeNews()[^1].Pixels[3]);
                foreach (var file in Kept(name)) File.WriteAllBytes(file, new byte[new FileInfo(file).Length]);
            }
            // Without kept files the loop would have damaged nothing and passed without testing
            // anything.
            Assert.NotEmpty(Kept(name));
        }
        finally
        {
            foreach (var file in Kept(name)) File.Delete(file);
            Directory.Delete(folder, true);
        }
    }

    // The files that keep a picture for the next start.
    static string[] Kept(string name)
    {
        var home = System.Environment.GetFolderPath(System.Environment.SpecialFolder.LocalApplicationData);
        return Directory.GetFiles(Path.Combine(home, "Glintmoor", "art"), name + ".*", SearchOption.AllDirectories);
    }
}
