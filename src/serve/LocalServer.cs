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
        // Web pages that a browser on this machine shows must not reach the player's account. Their pictures and links come without an origin.
        if (request.Headers.Origin.Count > 0 || request.Headers.ContainsKey("Sec-Fetch-Site") || request.Host.Host is not ("127.0.0.1" or "localhost"))
        {
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        using var message = new HttpRequestMessage(new HttpMethod(request.Method), GlintmoorServices.Address + request.Path + request.QueryString);
        try
        {
            var body = new MemoryStream();
            await request.Body.CopyToAsync(body, context.RequestAborted);
            message.Content = new ByteArrayContent(body.ToArray());
            foreach (var (name, values) in request.Headers)
                if (name != "Host" && !message.Headers.TryAddWithoutValidation(name, values.AsEnumerable())) message.Content.Headers.TryAddWithoutValidation(name, values.AsEnumerable());
            using var reply = await services.SendAsync(message, context.RequestAborted);
            context.Response.StatusCode = (int)reply.StatusCode;
            context.Response.ContentType = reply.Content.Headers.ContentType?.ToString();
            await reply.Content.CopyToAsync(context.Response.Body, context.RequestAborted);
        }
        catch (BadHttpRequestException e) { context.Response.StatusCode = e.StatusCode; }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException) { context.Abort(); }
    }

    public async ValueTask DisposeAsync()
    {
        await app.DisposeAsync();
        services.Dispose();
    }
}
