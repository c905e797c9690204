using System.Net;
using Glintmoor.Services;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Hosting;

namespace Glintmoor.Serve;

/// The way in for games in other processes of this machine, and for nobody else.
public sealed class LocalServer : IAsyncDisposable
{
    const int MostBytes = 4 << 20;
    readonly WebApplication app;
    readonly HttpMessageInvoker services;

    /// Port 0 takes any that is free.
    public LocalServer(HttpMessageHandler net, int port)
    {
        services = new HttpMessageInvoker(net, disposeHandler: false);
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(IPAddress.Loopback, port);
            kestrel.Limits.MaxRequestBodySize = MostBytes;
            // Nobody on this machine is slow on purpose: it's busy.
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
            // First of all, also for those who are turned away: an answer to somebody who still speaks may never reach him.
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

    /// What a browser on this machine shows must not reach the player's account. A page's pictures and links come without an origin.
    static bool IsFromWebPage(HttpRequest request) =>
        request.Headers.Origin.Count > 0 || request.Headers.ContainsKey("Sec-Fetch-Site")
        || request.Host.Host is not ("127.0.0.1" or "localhost");

    public async ValueTask DisposeAsync()
    {
        await app.DisposeAsync();
        services.Dispose();
    }
}
