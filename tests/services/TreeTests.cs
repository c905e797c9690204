namespace Glintmoor.Services.Tests;

public class TreeTests
{
    /// <summary>A player who writes shared values can't keep others from writing, now or after the next start.</summary>
    [Theory, InlineData(100), InlineData(400), InlineData(1500)]
    public void However_deep_somebody_writes_others_still_can(int depth)
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-tree");
        for (var start = 0; start < 2; start++)
        {
            using var services = new GlintmoorServices(new ServicesOptions { Folder = folder.FullName });
            using var client = new Client(services);
            client.Ask("/realtime/write", new { path = string.Join('/', Enumerable.Repeat("a", depth)), value = 1 });
            Assert.Equal("success", (string?)client.Ask("/realtime/write", new { path = "b", value = 1 })["result"]);
        }
        folder.Delete(true);
    }
}
