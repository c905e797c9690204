/*
 * Answers HTTP requests inside the process: those for `host` become a `Call` for the `answer`
 * function, others go to the handler from `beyond`, if there is one. `Serve` reads the request,
 * takes at most one wish from `faults`, gets the reply from that wish or from `Ask`, and may then
 * damage or delay it. Exceptions from `answer` become replies in `Ask`, except
 * `HttpRequestException`, which reaches the caller like a broken connection.
 */
using System.IO.Compression;
using System.Net;
using Glintmoor.Engine;
using WebRequest = Glintmoor.Engine.WebRequest;

namespace Glintmoor.Services;

/// <summary>Takes requests as a web server does, without a network.</summary>
sealed class Door(string host, Answer answer, Faults faults, Func<HttpMessageHandler>? beyond) : HttpMessageHandler
{
    /// <summary>
    /// Made at the first request for another host and then reused; `Lazy` locks, so simultaneous
    /// first requests share one invoker.
    /// </summary>
    readonly Lazy<HttpMessageInvoker>? others = beyond == null ? null : new(() => new HttpMessageInvoker(beyond(), disposeHandler: false));

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (request.RequestUri!.Host == host) return Task.Run(() => Serve(request, cancellation), cancellation);
        return others?.Value.SendAsync(request, cancellation)
            ?? throw new HttpRequestException($"'{request.RequestUri.Host}' can't be reached");
    }

    async Task<HttpResponseMessage> Serve(HttpRequestMessage request, CancellationToken cancellation)
    {
        var call = await Read(request, cancellation).ConfigureAwait(false);
        var fault = faults.Take(call.Path);
        if (fault?.Kind == Fault.Refused) throw new HttpRequestException("The connection was refused");
        // When the wish brings its own result, `??` skips `Ask`, and the service does nothing.
        var reply = Reply.Of(fault?.Instead ?? await Ask(call).ConfigureAwait(false));
        // 101 bytes become 50 and a stray `<`, while status and type stay as they were.
        if (fault?.Kind == Fault.Damaged) reply = reply with { Body = [.. reply.Body.Take(reply.Body.Length / 2), (byte)'<'] };
        // For `Lost` the delay is 20 days, so in practice the caller's cancellation ends the wait.
        // With `arrive` the response returns at once, and only the delay is handed over.
        if (fault?.Delay is { } delay)
        {
            // A game that counts its time in ticks waits by itself, as its clock may differ from the machine's.
            if (request.Options.TryGetValue(WebRequest.Delay, out var arrive)) arrive(delay);
            else await Task.Delay(delay, cancellation).ConfigureAwait(false);
        }
        var content = new ByteArrayContent(request.Method == HttpMethod.Head ? [] : reply.Body);
        content.Headers.TryAddWithoutValidation("Content-Type", reply.Type);
        return new HttpResponseMessage((HttpStatusCode)reply.Status) { Content = content, RequestMessage = request };
    }

    async Task<object?> Ask(Call call)
    {
        try
        {
            var made = answer(call);
            // Only a `Task<object?>` is awaited. Tasks aren't covariant, so a `Task<string>` would
            // be taken for the result itself.
            return made is Task<object?> later ? await later.ConfigureAwait(false) : made;
        }
        catch (Refusal refusal) { return Result.Failure(refusal.Message); }
        catch (Exception e) when (e is not HttpRequestException)
        {
            if (e is IOException or UnauthorizedAccessException) Log.Warning($"The services can't keep anything: {e.Message}");
            else Log.Exception(e);
            return new Reply(500, "text/plain", []);
        }
    }

    static async Task<Call> Read(HttpRequestMessage request, CancellationToken cancellation)
    {
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, values) in request.Headers) headers[name] = string.Join(", ", values);
        if (request.Content != null)
            foreach (var (name, values) in request.Content.Headers) headers[name] = string.Join(", ", values);
        var body = request.Content == null ? [] : await request.Content.ReadAsByteArrayAsync(cancellation).ConfigureAwait(false);
        // The header stays in `headers` after unpacking, so `answer` must not unpack the body
        // again.
        if (body.Length > 0 && headers.GetValueOrDefault("Content-Encoding") == "gzip") body = Unpack(body);
        return new Call(request.Method.Method, request.RequestUri!.AbsolutePath, request.RequestUri.Query, headers, body);
    }

    static byte[] Unpack(byte[] packed)
    {
        using var stream = new GZipStream(new MemoryStream(packed), CompressionMode.Decompress);
        var (all, piece) = (new MemoryStream(), new byte[16 * 1024]);
        while (stream.Read(piece) is > 0 and var count)
        {
            all.Write(piece, 0, count);
            // Checked after each piece, so a small body that swells enormously stops at most 16
            // KiB beyond the limit. This is thrown outside `Ask`, so the request fails without a
            // reply.
            if (all.Length > WebRequest.MostBytes) throw new HttpRequestException("The request is too long");
        }
        return all.ToArray();
    }
}
