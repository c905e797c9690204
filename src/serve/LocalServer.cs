using System.Net;
using Glintmoor.Services;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Hosting;

namespace Glintmoor.Serve;

/// <summary>Passes requests of games on this machine on to the services, and refuses all others.</summary>
public sealed class LocalServer : IAsyncDisposable
{
    const int MostBytes = 4 << 20;
    readonly WebApplication app;
    readonly HttpMessageInvoker services;

    /// <summary>Port 0 takes any that is free.</summary>
    public LocalServer(HttpMessageHandler net, int port)
    {
        services = new HttpMessageInvoker(net, disposeHandler: false);
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(IPAddress.Loopback, port);
            kestrel.Limits.MaxRequestBodySize = MostBytes;
            // No minimum data rate: it's a defence against attackers, but here a slow client only means a busy machine.
            kestrel.Limits.MinRequestBodyDataRate = kestrel.Limits.MinResponseDataRate = null;
        });
        app = builder.Build();
        app.Run(Pass);
    }

    public string Address => app.Urls.First();
    public Task Ended => app.WaitForShutdownAsync();
    public Task Start() => app.StartAsync();

    async Task Pass(HttpContext context)
    {
        var request = context.Request;
        try
        {
            // Reads the whole request first, even if it's refused: a client that is still sending might miss the answer.
            var body = new MemoryStream();
            await request.Body.CopyToAsync(body, context.RequestAborted);
            if (IsFromWebPage(request))
            {
                context.Response.StatusCode = StatusCodes.Status403Forbidden;
                return;
            }
            var address = GlintmoorServices.Address + request.Path + request.QueryString;
            using var message = new HttpRequestMessage(new(request.Method), address) { Content = new ByteArrayContent(body.ToArray()) };
            foreach (var (name, values) in request.Headers)
                if (name != "Host" && !message.Headers.TryAddWithoutValidation(name, values.AsEnumerable()))
                    message.Content.Headers.TryAddWithoutValidation(name, values.AsEnumerable());
            using var reply = await services.SendAsync(message, context.RequestAborted);
            context.Response.StatusCode = (int)reply.StatusCode;
            context.Response.ContentType = reply.Content.Headers.ContentType?.ToString();
            await reply.Content.CopyToAsync(context.Response.Body, context.RequestAborted);
        }
        catch (BadHttpRequestException e) { context.Response.StatusCode = e.StatusCode; }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException) { context.Abort(); }
    }

    // Web pages in a browser on this machine must not reach the player's account. Requests for a
    // page's pictures and links have no `Origin`, so other headers are checked, too.
    static bool IsFromWebPage(HttpRequest request) =>
        request.Headers.Origin.Count > 0 || request.Headers.ContainsKey("Sec-Fetch-Site")
        || request.Host.Host is not ("127.0.0.1" or "localhost");

    public async ValueTask DisposeAsync()
    {
        await app.DisposeAsync();
        services.Dispose();
    }
}
