/*
 * Gives network tests a clock, an in-process handler and a small HTTP server that they control.
 * Loopback accepts connections in the background, reads each request in full, records it in Heard
 * and passes it to the test's answer function, which writes to the stream, usually by way of
 * Reply. Run drives the world tick by tick until the call under test has ended. Heard is filled on
 * background threads under a lock on the list itself.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests.Platform;

/// <summary>A clock that stands still until a test moves it, so that no timeout ends while the machine is busy.</summary>
sealed class HeldTime : MachineTime
{
    double seconds;
    /// <summary>
    /// Read and written with Volatile because other threads may ask for the time while the test
    /// moves it.
    /// </summary>
    public override double RealSeconds => Volatile.Read(ref seconds);
    public void Pass(double time) => Volatile.Write(ref seconds, seconds + time);
}

/// <summary>Answers inside the process, as the game's own services do: in gzip.</summary>
sealed class Near(Func<HttpRequestMessage, byte[]> answer) : HttpMessageHandler
{
    /// <summary>
    /// The header only declares gzip, and nothing is compressed here, so the answer function must
    /// return bytes that are already compressed.
    /// </summary>
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation) =>
        Task.FromResult(
            new HttpResponseMessage { Content = new ByteArrayContent(answer(request)) { Headers = { ContentEncoding = { "gzip" } } } });
}

/// <summary>A web server on this machine, whose answers a test writes by hand, and a world that ticks in real time unless it gets another one.</summary>
sealed class Loopback : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free port, so servers do not collide. The real number is
    /// known only once the listener has started.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly Func<string, NetworkStream, Task> answer;

    public Loopback(Func<string, NetworkStream, Task> answer, MachineTime? time = null)
    {
        this.answer = answer;
        World = new(new WorldOptions { Time = time ?? new MachineTime() });
        listener.Start();
        _ = Serve();
    }

    public string Url => $"http://127.0.0.1:{((IPEndPoint)listener.LocalEndpoint).Port}/";
    public World World { get; }
    public List<string> Heard { get; } = [];

    async Task Serve()
    {
        try
        {
            while (true) _ = Handle(await listener.AcceptTcpClientAsync());
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException) { }
    }

    async Task Handle(TcpClient client)
    {
        using (client)
        {
            try
            {
                var stream = client.GetStream();
                var request = await Read(stream);
                lock (Heard) Heard.Add(request);
                await answer(request, stream);
            }
            catch (IOException) { }
        }
    }

    static async Task<string> Read(NetworkStream stream)
    {
        var (bytes, buffer) = (new MemoryStream(), new byte[4096]);
        while (true)
        {
            var count = await stream.ReadAsync(buffer);
            if (count == 0) throw new EndOfStreamException("The caller went away before it had asked.");
            bytes.Write(buffer, 0, count);
            // Latin1 turns each byte into exactly one character, so positions in the text are also
            // positions in the bytes.
            var text = Encoding.Latin1.GetString(bytes.ToArray());
            var end = text.IndexOf("\r\n\r\n", StringComparison.Ordinal);
            if (end < 0) continue;
            // A request may arrive in pieces. If the blank line starts at 100 and the body has 20
            // bytes, reading goes on until 124 have come.
            if (bytes.Length >= end + 4 + LengthOfBody(text)) break;
        }
        return Encoding.Latin1.GetString(bytes.ToArray());
    }

    static int LengthOfBody(string request)
    {
        const string header = "Content-Length:";
        var line = Array.Find(request.Split("\r\n"), static l => l.StartsWith(header, StringComparison.OrdinalIgnoreCase));
        return line == null ? 0 : int.Parse(line[header.Length..]);
    }

    /// <summary>
    /// Extra headers must each end with their own line break, because the blank line that closes
    /// the head follows them directly.
    /// </summary>
    public static async Task Reply(NetworkStream stream, int status, byte[] body, string headers = "")
    {
        await stream.WriteAsync(Encoding.ASCII.GetBytes(
            $"HTTP/1.1 {status} Some reason\r\nContent-Length: {body.Length}\r\nConnection: close\r\n{headers}\r\n"));
        await stream.WriteAsync(body);
    }

    public T Run<T>(Func<Task<T>> call)
    {
        var task = World.Run(call);
        // With 4 milliseconds of sleep per round, 1500 rounds give the call at least six seconds
        // before the test fails.
        for (var i = 0; i < 1500 && !task.IsCompleted; i++)
        {
            World.Tick();
            Thread.Sleep(4);
        }
        Assert.True(task.IsCompleted, "The call never ended.");
        // Rethrows the call's own exception, where Result would wrap it in an AggregateException.
        return task.GetAwaiter().GetResult();
    }

    public void Dispose()
    {
        listener.Dispose();
        World.Dispose();
    }
}
