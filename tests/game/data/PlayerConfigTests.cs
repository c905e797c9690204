using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Tests.Data;

public class PlayerConfigTests
{
    const string Key = "PLAYER_CONFIG", LegacyKey = "PlayerConfigData";

    // A string-to-object dictionary as the first versions stored it: Stars = 12, Seen = true, Name = "Wren".
    const string Legacy =
        "AAEAAAD/////AQAAAAAAAAAEAQAAAOIBU3lzdGVtLkNvbGxlY3Rpb25zLkdlbmVyaWMuRGljdGlvbmFyeWAyW1tTeXN0ZW0uU3RyaW5nLCBtc2NvcmxpYiwgVmV"
            + "yc2lvbj00LjAuMC4wLCBDdWx0dXJlPW5ldXRyYWwsIFB1YmxpY0tleVRva2VuPWI3N2E1YzU2MTkzNGUwODldLFtTeXN0ZW0uT2JqZWN0LCBtc2Nvcmxp"
            + "YiwgVmVyc2lvbj00LjAuMC4wLCBDdWx0dXJlPW5ldXRyYWwsIFB1YmxpY0tleVRva2VuPWI3N2E1YzU2MTkzNGUwODldXQQAAAAHVmVyc2lvbghDb21wY"
            + "XJlcghIYXNoU2l6ZQ1LZXlWYWx1ZVBhaXJzAAMAAwiSAVN5c3RlbS5Db2xsZWN0aW9ucy5HZW5lcmljLkdlbmVyaWNFcXVhbGl0eUNvbXBhcmVyYDFbW1"
            + "N5c3RlbS5TdHJpbmcsIG1zY29ybGliLCBWZXJzaW9uPTQuMC4wLjAsIEN1bHR1cmU9bmV1dHJhbCwgUHVibGljS2V5VG9rZW49Yjc3YTVjNTYxOTM0ZTA"
            + "4OV1dCOYBU3lzdGVtLkNvbGxlY3Rpb25zLkdlbmVyaWMuS2V5VmFsdWVQYWlyYDJbW1N5c3RlbS5TdHJpbmcsIG1zY29ybGliLCBWZXJzaW9uPTQuMC4w"
            + "LjAsIEN1bHR1cmU9bmV1dHJhbCwgUHVibGljS2V5VG9rZW49Yjc3YTVjNTYxOTM0ZTA4OV0sW1N5c3RlbS5PYmplY3QsIG1zY29ybGliLCBWZXJzaW9uP"
            + "TQuMC4wLjAsIEN1bHR1cmU9bmV1dHJhbCwgUHVibGljS2V5VG9rZW49Yjc3YTVjNTYxOTM0ZTA4OV1dW10DAAAACQIAAAADAAAACQMAAAAEAgAAAJIBU3"
            + "lzdGVtLkNvbGxlY3Rpb25zLkdlbmVyaWMuR2VuZXJpY0VxdWFsaXR5Q29tcGFyZXJgMVtbU3lzdGVtLlN0cmluZywgbXNjb3JsaWIsIFZlcnNpb249NC4"
            + "wLjAuMCwgQ3VsdHVyZT1uZXV0cmFsLCBQdWJsaWNLZXlUb2tlbj1iNzdhNWM1NjE5MzRlMDg5XV0AAAAABwMAAAAAAQAAAAMAAAAD5AFTeXN0ZW0uQ29s"
            + "bGVjdGlvbnMuR2VuZXJpYy5LZXlWYWx1ZVBhaXJgMltbU3lzdGVtLlN0cmluZywgbXNjb3JsaWIsIFZlcnNpb249NC4wLjAuMCwgQ3VsdHVyZT1uZXV0c"
            + "mFsLCBQdWJsaWNLZXlUb2tlbj1iNzdhNWM1NjE5MzRlMDg5XSxbU3lzdGVtLk9iamVjdCwgbXNjb3JsaWIsIFZlcnNpb249NC4wLjAuMCwgQ3VsdHVyZT"
            + "1uZXV0cmFsLCBQdWJsaWNLZXlUb2tlbj1iNzdhNWM1NjE5MzRlMDg5XV0E/P///+QBU3lzdGVtLkNvbGxlY3Rpb25zLkdlbmVyaWMuS2V5VmFsdWVQYWl"
            + "yYDJbW1N5c3RlbS5TdHJpbmcsIG1zY29ybGliLCBWZXJzaW9uPTQuMC4wLjAsIEN1bHR1cmU9bmV1dHJhbCwgUHVibGljS2V5VG9rZW49Yjc3YTVjNTYx"
            + "OTM0ZTA4OV0sW1N5c3RlbS5PYmplY3QsIG1zY29ybGliLCBWZXJzaW9uPTQuMC4wLjAsIEN1bHR1cmU9bmV1dHJhbCwgUHVibGljS2V5VG9rZW49Yjc3Y"
            + "TVjNTYxOTM0ZTA4OV1dAgAAAANrZXkFdmFsdWUBAgYFAAAABVN0YXJzCAgMAAAAAfr////8////BgcAAAAEU2VlbggBAQH4/////P///wYJAAAABE5hbWU"
            + "GCgAAAARXcmVuCw==";

    [Fact]
    public void Changes_are_saved_with_the_next_tick()
    {
        using var world = new World();
        using var inside = world.Enter();
        var config = new PlayerConfig();
        Assert.False(config.IsDirty);
        Preferences.SetInt("Old", 3);
        Assert.Equal((5, 3, true), (config.Get("A", 5), config.Get("Old", 0), config.Get("Flag", true)));
        config.Set("", 1);
        config.Set("List", new List<int> { 4, 2 });
        Assert.Equal("", config.GetDataString());
        world.Tick(2);
        Assert.Equal("""{"A":5,"Old":3,"Flag":true,"List":[4,2]}""", config.GetDataString());
        Assert.False(config.HasKey(""));
        var next = new PlayerConfig();
        Assert.Equal([4, 2], next.Get<List<int>>("List", []));
        Assert.Equal(7, next.Get("Flag", 7));
    }

    [Fact]
    public void A_change_in_the_very_last_tick_is_saved_too()
    {
        using var world = new World();
        using var inside = world.Enter();
        new PlayerConfig().Set("A", 1);
        ApplicationEvents.Current.Quit();
        Assert.Equal("""{"A":1}""", Preferences.GetString(Key));
    }

    [Theory]
    [InlineData(Legacy, true)]
    [InlineData("bm90aGluZw==", false)]
    [InlineData("%", false)]
    public void What_the_first_versions_kept_is_taken_over_when_it_can_be_read(string stored, bool isReadable)
    {
        using var world = new World();
        using var inside = world.Enter();
        Preferences.SetString(Key, """{"Stars":1,"Other":2}""");
        Preferences.SetString(LegacyKey, stored);
        var config = new PlayerConfig();
        Assert.Equal((isReadable ? 12 : 1, 2), (config.Get("Stars", 0), config.Get("Other", 0)));
        Assert.Equal(isReadable, config.Get("Seen", false));
        Assert.Equal(isReadable ? "Wren" : "", config.Get("Name", ""));
        Assert.Equal(!isReadable, Preferences.HasKey(LegacyKey));
    }
}
