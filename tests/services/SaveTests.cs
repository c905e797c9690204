/*
 * Checks how a player's save and shared values are stored and given back, through the same calls
 * that a game makes. For each test xUnit makes a new instance, so the constructor signs up a fresh
 * player on fresh services, and `Dispose` ends both. `Replace` writes a whole save and returns its
 * stamp, which `Compare` and `IsEqual` then present to ask whether a device is up to date. The
 * order of calls matters within a test, since an answer depends on which device has registered and
 * written before.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.IO.Compression;
using System.Text;

namespace Glintmoor.Services.Tests;

public sealed class SaveTests : IDisposable
{
    readonly GlintmoorServices services = new();
    readonly Client client;

    public SaveTests()
    {
        client = new Client(services);
        client.SignUp();
    }

    public void Dispose()
    {
        client.Dispose();
        services.Dispose();
    }

    // Sends a packed form, as the game does with a whole save.
    JsonNode Send(string path, string form)
    {
        var packed = new MemoryStream();
        // The packer writes its last bytes when it is disposed, so it has to be closed before
        // `packed` is read. `ToArray` still works on the closed memory stream.
        using (var stream = new GZipStream(packed, CompressionMode.Compress)) stream.Write(Encoding.UTF8.GetBytes(form));
        return JsonNode.Parse(client.Post("/fennick" + path, packed.ToArray(), "application/x-www-form-urlencoded", isPacked: true))!;
    }

    /// <summary>
    /// `records` goes into the form as it is, so callers have to escape it themselves.
    /// </summary>
    string Replace(string device, string stamp, string records) =>
        (string)Send("/ReplaceDataIfNotEqual", $"deviceId={device}&lastUpdatedAt={stamp}&{records}")["lastUpdatedAt"]!;
    JsonNode Compare(string device, string stamp) =>
        client.Ask("/fennick/LoadDataIfNotEqual", new { deviceId = device, lastUpdatedAt = stamp, keyCounts = 3 });
    bool IsEqual(string device, string stamp) => (bool)Compare(device, stamp)["isEqual"]!;

    [Fact]
    public void A_save_comes_back_as_it_was_sent()
    {
        // Covers what a form can garble: `%5b%22coin%22%2c40%5d` is `["coin",40]`, a bare `+` is a
        // space while `%2b` is a plus, `%c3%b6` is one letter in two bytes, and the last value is
        // empty but must not vanish.
        const string records =
            "clientData[walletdata]=%5b%22coin%22%2c40%5d&clientData[usergamedata]=+%c3%b6%2b%26+&clientData[userleveldata@0]=";
        Assert.Equal("firstSync", (string?)Compare("a", "NONE")["result"]);
        var stamp = Replace("a", "NONE", records);
        Assert.Equal(
            """{"walletdata":"[\"coin\",40]","usergamedata":" ö+& ","userleveldata@0":""}""",
            Text(Compare("a", stamp)["serverData"]!));
        var again = Send("/ReplaceDataIfNotEqual", $"deviceId=a&lastUpdatedAt={stamp}&{records}");
        Assert.Equal("No Need for Data Sync", (string?)again["result"]);
        Assert.Equal("success", (string?)Send("/UpdateData", "deviceId=a&maps[userleveldata@0]=2&maps[userleveldata@1]=3")["result"]);
        Assert.Equal(
            """{"walletdata":"[\"coin\",40]","usergamedata":" ö+& ","userleveldata@0":"2","userleveldata@1":"3"}""",
            Text(Compare("a", stamp)["serverData"]!));
    }

    static string Text(JsonNode node) =>
        node.ToJsonString(new JsonSerializerOptions { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    [Fact]
    public void Only_what_another_device_wrote_is_news()
    {
        // A device that has missed the last answers, as a closing game may, is still up to date.
        var first = Replace("a", "NONE", "clientData[x]=1");
        Assert.True(IsEqual("a", first) && IsEqual("a", "NONE"));
        Send("/UpdateData", "deviceId=a&maps[x]=2");
        Assert.True(IsEqual("a", first));

        // A device that has forgotten many of its own writes must have an older copy of the save.
        for (var i = 0; i < 8; i++) Send("/UpdateData", $"deviceId=a&maps[x]={i}");
        // One missed answer was forgiven above. By now nine updates have followed `first`, which
        // is too many.
        Assert.False(IsEqual("a", first));

        // Another device asks, may not write yet, and then registers.
        Assert.False(IsEqual("b", first) || IsEqual("b", "NONE"));
        Assert.Equal("Unauthorized device", (string?)Send("/UpdateData", "deviceId=b&maps[x]=3")["reason"]);
        Assert.Equal("success", (string?)client.Ask("/fennick/UpdateDeviceId", new { deviceId = "b" })["result"]);
        // Registering alone brings nobody up to date: "b" still has to load what "a" wrote.
        Assert.False(IsEqual("b", "NONE") || IsEqual("a", first));
        var second = (string)Send("/UpdateData", "deviceId=b&maps[x]=3")["lastUpdatedAt"]!;
        Assert.True(IsEqual("b", second));

        // The first device returns, and doesn't know what the other one has written.
        client.Ask("/fennick/UpdateDeviceId", new { deviceId = "a" });
        Assert.False(IsEqual("a", first));
        Replace("a", first, "clientData[x]=4");
        Assert.False(IsEqual("a", first));
        // What counts for "a" is the stamp of the other device's last write. Sending a save with
        // the stale `first` didn't change that.
        Assert.True(IsEqual("a", second));
    }

    [Fact]
    public void Nobody_reads_or_ends_what_isnt_his()
    {
        Replace("a", "NONE", "clientData[x]=1");
        // The fraction is a `float`, because `.1f` widened to a `double` would no longer be
        // written as 0.1.
        var values = new { intDataMap = new { stars = 3 }, floatDataMap = new { part = .1f }, stringDataMap = new { name = "" } };
        client.Ask("/vuzoduru/Update", values);
        Assert.Equal("""{"stars":3}|{"part":0.1}|{"name":""}""", Values());
        // A call with one map leaves the other two alone, and adds to the one it names.
        client.Ask("/vuzoduru/Update", new { intDataMap = new { moons = 1 } });
        Assert.Equal("""{"stars":3,"moons":1}|{"part":0.1}|{"name":""}""", Values());

        using var other = new Client(services);
        other.SignUp();
        var device = new { deviceId = "a", lastUpdatedAt = "NONE" };
        Assert.Equal("firstSync", (string?)other.Ask("/fennick/LoadDataIfNotEqual", device)["result"]);
        // The first player's key with only its last character exchanged, so a check of its
        // beginning alone would let it pass.
        other.Key = client.Key![..^1] + "g";
        Assert.Equal("Invalid authentication credentials", (string?)other.Ask("/vuzoduru/Read")["reason"]);

        // A game that still plays on a deleted account gets another reason, so that it isn't thrown out.
        client.Ask("/torvane/DeleteId");
        Assert.Equal("The account is deleted", (string?)client.Ask("/vuzoduru/Read")["reason"]);
    }

    string Values()
    {
        var common = client.Ask("/vuzoduru/Read")["common"]!;
        return $"{common["intDataMap"]!.ToJsonString()}|{common["floatDataMap"]!.ToJsonString()}|{common["stringDataMap"]!.ToJsonString()}";
    }
}
