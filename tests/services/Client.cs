/*
 * Sends requests to the services' in-memory network handler and waits for each answer, so that
 * tests can be written without async. Ask wraps Post for JSON, and SignUp stores the session that
 * every later Post sends along.
 */
using System.Net.Http.Headers;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Glintmoor.Services.Tests;

/// <summary>The services, asked as the game asks them.</summary>
sealed class Client(GlintmoorServices services) : IDisposable
{
    /// <summary>
    /// The handler belongs to the services and is shared by all clients, so disposing one client
    /// must leave it open.
    /// </summary>
    readonly HttpClient http = new(services.Net, disposeHandler: false) { BaseAddress = new Uri(GlintmoorServices.Address) };

    public string? Key { get; set; }

    public JsonNode Ask(string path, object? body = null) =>
        JsonNode.Parse(Post(path, body == null ? [] : JsonSerializer.SerializeToUtf8Bytes(body), "application/json"))!;

    /// <summary>
    /// With isPacked only the header is set. The caller must pass bytes that are already
    /// compressed.
    /// </summary>
    public string Post(string path, byte[] body, string type, bool isPacked = false)
    {
        var content = new ByteArrayContent(body) { Headers = { ContentType = new MediaTypeHeaderValue(type) } };
        if (isPacked) content.Headers.ContentEncoding.Add("gzip");
        var request = new HttpRequestMessage(HttpMethod.Post, path) { Content = content };
        // Without a key the header is left out, as in the call that creates the account.
        if (Key != null) request.Headers.Add("apiKey", Key);
        using var response = http.SendAsync(request).GetAwaiter().GetResult();
        return new StreamReader(response.Content.ReadAsStream()).ReadToEnd();
    }

    public string Get(string path)
    {
        using var response = http.GetAsync(path).GetAwaiter().GetResult();
        return new StreamReader(response.Content.ReadAsStream()).ReadToEnd();
    }

    public string SignUp()
    {
        var made = Ask("/torvane/CreateId");
        Key = (string?)made["session"];
        return (string)made["userId"]!;
    }

    public void Dispose() => http.Dispose();
}
