/*
 * Lets a test act as one player, with JSON calls for teams and a Socket.IO polling connection for
 * the chat, both over one Client. The constructor must go in order: get a session, open the
 * connection for its sid, connect, then announce the user id. After that Tell and its callers post
 * events on this line, and Poll, Listen and Texts read what has come in.
 */
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Glintmoor.Services.Tests;

/// <summary>A player with an account and an open connection to the teams' chat.</summary>
sealed class Player : IDisposable
{
    const string Socket = "/vantle/socket/?EIO=4&transport=polling";
    readonly GlintmoorServices services;
    readonly Client client;
    readonly string line;

    public Player(GlintmoorServices services) : this(services, null) { }

    Player(GlintmoorServices services, Player? earlier)
    {
        this.services = services;
        // Taking over the earlier key keeps the same account. SignUp runs only if there is no
        // earlier player, and then sets the key itself.
        client = new Client(services) { Key = earlier?.client.Key };
        Id = earlier?.Id ?? client.SignUp();
        // The answer starts with a one-digit packet type, which is cut off to leave the JSON that
        // holds the sid.
        line = $"{Socket}&sid={JsonNode.Parse(client.Get(Socket)[1..])!["sid"]}";
        // In this protocol "40" connects, and "42" marks an event.
        Send("40");
        Tell("responseInfo", new { userId = Id });
    }

    public string Id { get; }

    /// <summary>The same player with a new connection.</summary>
    public Player Again() => new(services, this);

    public JsonNode Ask(string path, object body) => client.Ask("/vantle" + path, body);

    /// <summary>Returns "success", or the reason of a failure.</summary>
    public string Try(string path, object body) =>
        Ask(path, body) is var reply && (string?)reply["result"] == "success" ? "success" : (string)reply["reason"]!;

    public JsonNode Read(string team) => Ask("/teams/read", new { teamId = team })["team"]!;
    public string[] Ranks(string team) =>
        [.. Ask("/teams/read", new { teamId = team })["members"]!.AsArray().Select(static m => (string)m!["rank"]!)];

    void Send(string packet) => client.Post(line, Encoding.UTF8.GetBytes(packet), "text/plain");
    /// <summary>
    /// An event is an array of name and data. Its element type is object, so data is written with
    /// all the properties of its runtime type.
    /// </summary>
    public void Tell(string name, object data) => Send("42" + JsonSerializer.Serialize(new[] { name, data }));
    public void Enter(string team) => Tell("enterTeamChat", new { teamId = team, userId = Id, userName = "" });

    /// <summary>
    /// Another userId can be given, so a test can speak under an id that isn't the player's own.
    /// </summary>
    public void Say(string team, string text, string type = "n", string subType = "", string? userId = null) =>
        Tell("chat", new { teamId = team, type, subType, userId = userId ?? Id, userName = "", message = text });

    public string Poll(bool wait = false) => client.Get(line + (wait ? "" : "&wait=0"));
    /// <summary>
    /// One poll can bring several packets, parted by the character 1e. Only events are kept,
    /// without their "42".
    /// </summary>
    public JsonNode[] Listen(bool wait = false) =>
        [.. Poll(wait).Split('\x1e').Where(static p => p.StartsWith("42")).Select(static p => JsonNode.Parse(p[2..])!)];

    /// <summary>The new messages in the team's chat.</summary>
    public string[] Texts() => [.. Listen().Where(static n => (string?)n[0] == "chat").Select(static n => (string)n[1]!["context"]!)];

    public void DeleteAccount() => client.Ask("/torvane/DeleteId");
    public void Dispose() => client.Dispose();
}
