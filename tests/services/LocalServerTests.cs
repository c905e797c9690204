/*
 * Starts a LocalServer on this machine for each case and posts a login to it over real HTTP. A
 * plain request must reach the services, while web page headers, a foreign host name or a huge
 * body must be turned away with the right status.
 */
using System.Net;
using Glintmoor.Serve;

namespace Glintmoor.Services.Tests;

public class LocalServerTests
{
    [Theory]
    [InlineData("", "", 2, HttpStatusCode.OK)]
    [InlineData("Origin", "http://127.0.0.1", 2, HttpStatusCode.Forbidden)]
    [InlineData("Sec-Fetch-Site", "cross-site", 2, HttpStatusCode.Forbidden)]
    [InlineData("Host", "glintmoor.test", 2, HttpStatusCode.Forbidden)]
    [InlineData("", "", 5_000_000, HttpStatusCode.RequestEntityTooLarge)]
    public async Task Games_on_this_machine_are_answered_and_web_pages_are_not(
        string header, string value, int length, HttpStatusCode expected)
    {
        using var services = new GlintmoorServices();
        // Port 0 lets the system pick a free one, so Address is read only after Start.
        await using var server = new LocalServer(services.Net, port: 0);
        await server.Start();
        // The client waits until the server accepts the body, however busy
        // the machine is. If it sent the body at once, it would be cut off.
        using var http = new HttpClient(new SocketsHttpHandler { Expect100ContinueTimeout = TimeSpan.FromMinutes(1) });
        using var request = new HttpRequestMessage(HttpMethod.Post, server.Address + "/torvane/Login");
        // JSON allows leading spaces, so the body stays valid at any length: 2 gives just "{}".
        request.Content = new StringContent(new string(' ', length - 2) + "{}");
        request.Headers.ExpectContinue = true;
        if (header != "") request.Headers.Add(header, value);
        using var reply = await http.SendAsync(request);
        Assert.Equal(expected, reply.StatusCode);
        // This text comes from the login itself, so its absence shows that a refused request never
        // got there.
        Assert.Equal(expected == HttpStatusCode.OK, (await reply.Content.ReadAsStringAsync()).Contains("Wrong user id"));
    }
}
