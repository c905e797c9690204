using System.IO.Compression;
using System.Reflection;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Glintmoor.Services.Tests;

public sealed class StoreTests : IDisposable
{
    // The session key of the player in "earlier.zip".
    const string Key = "7f7067dedfd140fda993b81c4ebdac1b.3b026c9dd1ce72aa2f4f2eb654e4cded";

    readonly string folder = Directory.CreateTempSubdirectory("glintmoor-services").FullName;
    int lost;

    public void Dispose() => Directory.Delete(folder, true);

    T With<T>(Func<Client, T> ask)
    {
        using var services = new GlintmoorServices(new ServicesOptions
        {
            Folder = folder,
            Now = static () => new(2026, 12, 24, 20, 2, 0, TimeSpan.Zero),
            Lost = () => lost++,
        });
        using var client = new Client(services) { Key = Key };
        return ask(client);
    }

    // Puts an earlier version's files into the folder, with another kind
    // of database. Their player has some values, a team and a boat race.
    void Unpack()
    {
        using var packed = Assembly.GetExecutingAssembly().GetManifestResourceStream("earlier.zip")!;
        ZipFile.ExtractToDirectory(packed, folder, overwriteFiles: true);
    }

    static readonly string[] expected = ["""{"name":" Zo\u00EB ","none":""}""", "Robin", "2026-12-24T20:01:00.000Z"];

    static string[] Known(Client client) =>
    [
        client.Ask("/vuzoduru/Read")["common"]!["stringDataMap"]!.ToJsonString(),
        (string)client.Ask("/vantle/teams/read", new { teamId = "TX2NVXXTV" })["members"]!.AsArray().Last()!["name"]!,
        (string)client.Ask("/keldor/GetRankingDocuments")["groups"]![0]!["createdAt"]!,
    ];

    [Fact]
    public void What_an_earlier_version_kept_is_taken_over()
    {
        Unpack();
        for (var start = 0; start < 2; start++) Assert.Equal(expected, With(Known));
        Assert.Equal(0, lost);
    }

    /// <summary>The last page of the database is there twice.</summary>
    [Fact]
    public void What_an_earlier_version_kept_begins_anew_where_it_is_damaged()
    {
        Unpack();
        var file = Path.Combine(folder, "services", "services.db");
        File.AppendAllBytes(file, File.ReadAllBytes(file)[^8192..]);
        Assert.Equal("success", With(static client => (string?)client.Ask("/vuzoduru/Read")["result"]));
        Assert.Equal(1, lost);
    }

    /// <summary>A folder stands where the key's file has to be written.</summary>
    [Fact]
    public void A_disk_without_room_at_the_first_call_keeps_nobody_out_for_long()
    {
        var full = Directory.CreateDirectory(Path.Combine(folder, "private", "services.json.next"));
        With(client =>
        {
            Assert.Empty(client.Post("/torvane/CreateId", [], "application/json"));
            full.Delete();
            Assert.NotEmpty(client.SignUp());
            return true;
        });
    }

    [Fact]
    public void A_key_that_is_damaged_in_both_its_files_is_made_anew()
    {
        With(static client => client.SignUp());
        foreach (var file in Directory.GetFiles(Path.Combine(folder, "private")))
            File.WriteAllText(file, Regex.Replace(File.ReadAllText(file), "(?<=\"key\":\").", "?"));
        Assert.NotEmpty(With(static client => client.SignUp()));
    }

    /// <summary>The player was killed in this version, which leaves a journal, and then played in an earlier one for a while.</summary>
    [Fact]
    public void A_journal_that_was_left_behind_is_no_part_of_what_is_taken_over()
    {
        var journal = Path.Combine(folder, "services", "services.db-wal");
        Unpack();
        With(client =>
        {
            client.Ask("/vuzoduru/Update", new { stringDataMap = new { name = "Later" } });
            using var written = new FileStream(journal, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
            using var left = File.Create(journal + ".left");
            written.CopyTo(left);
            return true;
        });
        Unpack();
        File.Move(journal + ".left", journal);
        Assert.Equal(expected, With(Known));
    }

    /// <summary>Whether or not there's something to take over, the services go on as soon as the disk does.</summary>
    [Theory]
    [InlineData("services.db.next")]
    [InlineData("services.db-wal")]
    public void A_disk_that_refuses_for_a_while_takes_nothing(string obstacle)
    {
        Unpack();
        if (obstacle.EndsWith("-wal")) With(Known);
        var place = Path.Combine(folder, "services", obstacle);
        Directory.CreateDirectory(place);
        With(client =>
        {
            Assert.Equal("", client.Post("/vuzoduru/Read", [], "application/json"));
            Directory.Delete(place);
            Assert.Equal("Robin", Known(client)[1]);
            return true;
        });
        Assert.Equal(0, lost);
    }
}
