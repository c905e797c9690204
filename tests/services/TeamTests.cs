using System.Text.Json.Nodes;

namespace Glintmoor.Services.Tests;

public sealed class TeamTests : IDisposable
{
    DateTimeOffset now = new(2027, 3, 3, 18, 0, 0, TimeSpan.Zero);
    readonly GlintmoorServices services;

    public TeamTests() => services = new(new ServicesOptions { Now = () => now });
    public void Dispose() => services.Dispose();

    /// A player with his line to the chat.
    sealed class Player : IDisposable
    {
        readonly Client client;
        readonly string sid;
        public string Id { get; }
        public List<JsonNode> Heard { get; } = [];

        public Player(GlintmoorServices services)
        {
            client = new Client(services);
            Id = client.SignUp();
            sid = (string)JsonNode.Parse(client.Get("/vantle/socket/?EIO=4&transport=polling")[1..])!["sid"]!;
            client.Post($"/vantle/socket/?EIO=4&transport=polling&sid={sid}", "40"u8.ToArray(), "text/plain");
            Tell("responseInfo", new { userId = Id });
        }

        public JsonNode Ask(string path, object body) => client.Ask("/vantle" + path, body);
        public string Try(string path, object body) => Ask(path, body) is var reply && (string?)reply["result"] == "success" ? "success" : (string)reply["reason"]!;
        public void Tell(string name, object data) => client.Post($"/vantle/socket/?EIO=4&transport=polling&sid={sid}", System.Text.Encoding.UTF8.GetBytes("42" + System.Text.Json.JsonSerializer.Serialize(new[] { name, data })), "text/plain");

        public JsonNode[] Listen()
        {
            var news = client.Get($"/vantle/socket/?EIO=4&transport=polling&wait=0&sid={sid}").Split('\x1e').Where(static p => p.StartsWith("42")).Select(static p => JsonNode.Parse(p[2..])!).ToArray();
            Heard.AddRange(news);
            return news;
        }

        public void Dispose() => client.Dispose();
    }

    void Wait(double seconds) => now = now.AddSeconds(seconds);

    static object Founding(string name, string type = "Open", int level = 0) =>
        new { userName = "Ada", country = "DE", name, description = "", type, requiredLevel = level, score1 = 40, score2 = 0, metaData = new { badgeIndex = "7" } };

    static object Entry(string? team, string name = "Ada", int level = 40) => new { teamId = team, name, score1 = level, score2 = 0 };
    static string IdOf(Player player, string name) => (string)player.Ask("/teams/list", new { country = "DE", search = name })["teams"]![0]!["_id"]!;
    static string State(Player player) => player.Ask("/teams/members/read", new { })["member"] is { } member ? (string)member["rank"]! : "nobody";

    [Fact]
    public void Teams_take_in_whom_they_like()
    {
        using var ada = new Player(services);
        var list = ada.Ask("/teams/list", new { country = "DE", search = "" })["teams"]!.AsArray();
        Assert.Equal(100, list.Count);
        Assert.All(list.Take(10), static t => Assert.True((string?)t!["country"] == "DE" && (int)t["requiredLevel"]! == 0 && (int)t["memberCount"]! < 30));
        Assert.Equal("nobody", State(ada));
        Assert.Equal("There is a limit on the number of team members.", ada.Try("/teams/members/create", Entry(IdOf(ada, "Lantern Walkers"))));
        Assert.Equal("user level smaller than the required level", ada.Try("/teams/members/create", Entry(IdOf(ada, "Rainbow Savers"))));

        // He asks at two doors. One stays closed; behind the other somebody opens while his game is away.
        foreach (var door in new[] { "Grandma's Table", "The Heather Gate" }) Assert.Equal("success", ada.Try("/teams/members/create", Entry(IdOf(ada, door))));
        Assert.Equal(("Awaiting", 2), (State(ada), ada.Ask("/teams/members/read", new { })["member"]!["waitingTeams"]!.AsArray().Count));
        Wait(41);
        Assert.Equal("Member", State(ada));
        Assert.Equal("already a registered member.", ada.Try("/teams/members/create", Entry(IdOf(ada, "Moss and Marbles"))));
    }
}
