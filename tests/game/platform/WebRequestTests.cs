/*
 * Checks the game's web calls against a local server, Loopback, or against a Near that answers
 * without one. Most calls go through WebRequestHelper or Request, in their callback or awaitable
 * form, and the tests compare the error, the text and what the server heard. Where a timeout
 * matters, the server gets a HeldTime that moves only when a test passes time. Other tests cover
 * NetworkChecker, the limit on unpacked answers and bundles kept on disk.
 */
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Glintmoor.Engine;
using WebRequest = Glintmoor.Engine.WebRequest;

namespace Glintmoor.Game.Tests.Platform;

public class WebRequestTests
{
    /// <summary>
    /// 11 letters but 12 bytes, since ö takes two in UTF-8. A wrong encoding or a count of letters
    /// instead of bytes would show.
    /// </summary>
    static readonly byte[] hello = "Hallo, Möwe"u8.ToArray();

    /// <summary>
    /// Picks the answer by the second word of the request, which is its path, as in "GET /plain
    /// HTTP/1.1". Another path gets no answer.
    /// </summary>
    static async Task Answer(string request, NetworkStream stream)
    {
        switch (request.Split(' ')[1])
        {
            case "/plain": await Loopback.Reply(stream, 200, hello); break;
            case "/missing": await Loopback.Reply(stream, 404, hello); break;
            case "/gzip": await Loopback.Reply(stream, 200, GZipCompressor.Compress("Hallo, Möwe"), "Content-Encoding: gzip\r\n"); break;
            // Promises 99 bytes and sends 3, so the client can tell that the answer is incomplete.
            case "/cut": await stream.WriteAsync("HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\nHal"u8.ToArray()); break;
            case "/silent": await Task.Delay(60_000); break;
        }
    }

    /// <summary>
    /// A refusal by the server still delivers its body, while a broken connection gives an empty
    /// text. Only one of the two error flags is set, and a success has no error text.
    /// </summary>
    [Theory]
    [InlineData("plain", false, false, true, "Hallo, Möwe")]
    [InlineData("missing", false, true, false, "Hallo, Möwe")]
    [InlineData("gzip", false, false, true, "Hallo, Möwe")]
    [InlineData("cut", true, false, false, "")]
    public void A_call_ends_as_its_server_answers(string path, bool isNetworkError, bool isHttpError, bool succeeds, string? body)
    {
        // The timeout of .6 seconds can't strike here on a slow machine, because this test passes
        // no time on its HeldTime.
        using var server = new Loopback(Answer, new HeldTime());
        var (error, text) = server.Run(() => WebRequestHelper.Get(server.Url + path, .6f));
        Assert.Equal(
            (isNetworkError, isHttpError, succeeds, body),
            (error.isNetworkError, error.isHttpError, string.IsNullOrEmpty(error.text), text));
    }

    /// <summary>The whole answer takes far longer than the timeout for each piece. With `fallsSilent` no piece comes after the fifth.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Patience_ends_only_when_no_news_comes(bool fallsSilent)
    {
        var time = new HeldTime();
        using var heard = new SemaphoreSlim(0);
        using var server = new Loopback(async (_, stream) =>
        {
            await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {hello.Length}\r\n\r\n"));
            foreach (var (i, letter) in hello.Index())
            {
                // The server sends one letter, then waits until the client has reported it. So
                // each letter arrives as a piece of its own, and time is passed between pieces and
                // not in the middle of one.
                if (i > 0) await heard.WaitAsync();
                await stream.WriteAsync(new[] { letter });
            }
        }, time);
        var answer = server.Run(() =>
        {
            var told = new TaskCompletionSource<(string?, string?)>();
            var pieces = 0;
            bool IsSilent() => fallsSilent && pieces == 5;
            WebRequestHelper.Get(server.Url, .6f, (error, text) => told.SetResult((error.text, text)), _ =>
            {
                // .4 seconds a piece stay below the timeout of .6, yet the 12 pieces take 4.8
                // seconds together. A timeout for the whole call would end it at the second piece.
                time.Pass(.4);
                pieces++;
                if (!IsSilent()) heard.Release();
            });
            // Runs beside the call. Once the fifth piece is in and the server is left waiting,
            // this loop is what moves the time on, by .1 a tick, until the timeout is reported.
            _ = Flow.Run(async () =>
            {
                for (; !told.Task.IsCompleted; await Wait.Tick())
                    if (IsSilent()) time.Pass(.1);
            });
            return told.Task;
        });
        Assert.Equal(fallsSilent ? (WebRequestHelper.TIME_OUT, null) : (null, "Hallo, Möwe"), answer);
    }

    [Fact]
    public void Bodies_and_headers_go_out_as_given()
    {
        const int patience = 60;
        using var server = new Loopback(Answer);
        var headers = new Dictionary<string, string> { ["Content-Type"] = "application/json", ["X-Key"] = "k" };
        server.Run(() => WebRequestHelper.Post(server.Url + "plain", "{\"a\":1}", patience, headers));
        // An empty text without headers still goes out as text/plain, and the request ends with
        // the blank line behind its headers.
        server.Run(() => WebRequestHelper.Post(server.Url + "plain", "", patience, null));
        server.Run(() => WebRequestHelper.Post(server.Url + "plain", new byte[] { 1, 2 }, patience));
        Assert.Contains("Content-Type: application/json", server.Heard[0]);
        Assert.Contains("X-Key: k", server.Heard[0]);
        Assert.EndsWith("{\"a\":1}", server.Heard[0]);
        Assert.Contains("Content-Type: text/plain", server.Heard[1]);
        Assert.EndsWith("\r\n\r\n", server.Heard[1]);
        Assert.Contains("application/octet-stream", server.Heard[2]);
    }

    /// <summary>A callback also gets the answer of a server that refuses the request. Awaiting such an answer throws.</summary>
    [Fact]
    public void Headers_that_were_set_go_out_with_the_next_request_only()
    {
        using var server = new Loopback(Answer, new HeldTime());
        // Turns the callback form into a task, so that the test can wait for it. A callback that
        // came twice would fail in SetResult.
        Task<string> Get(string path)
        {
            var told = new TaskCompletionSource<string>();
            Request.GET(server.Url + path, told.SetResult);
            return told.Task;
        }
        server.World.Run(static () => Request.SetHeader("X-Key", "k"));
        Assert.Equal("Hallo, Möwe", server.Run(() => Get("plain")));
        Assert.Equal("Hallo, Möwe", server.Run(() => Get("missing")));
        // The exception comes only after the server has answered, so this request is in Heard too,
        // as the third.
        Assert.Throws<WebException>(() => server.Run(() => Request.PostAsync(server.Url + "missing", "{}")));
        Assert.Equal([true, false, false], server.Heard.Select(static request => request.Contains("X-Key: k")));
        Assert.Contains("Content-Type: application/json", server.Heard[2]);
        // A form is encoded as UTF-8 with a plus for the space: & becomes %26, = becomes %3D and ž
        // becomes %C5%BE. The empty value keeps its name and equals sign.
        var form = new Dictionary<string, string> { ["a b"] = "c&d=ž", ["e"] = "" };
        Assert.Equal("Hallo, Möwe", server.Run(() => Request.PostAsync(server.Url + "plain", form)));
        Assert.EndsWith("\r\n\r\na+b=c%26d%3D%C5%BE&e=", server.Heard[3]);
    }

    [Fact]
    public void A_cancelled_call_tells_its_callback_and_fails_its_awaiter()
    {
        using var server = new Loopback(Answer, new HeldTime());
        var heard = new List<string?>();
        var first = server.World.Run(() => WebRequestHelper.Get(server.Url + "silent", 5, (error, _) => heard.Add(error.text)));
        Assert.Equal(2, first);
        var awaited = server.World.Run(() => WebRequestHelper.Get(server.Url + "silent", 5));
        // Stopping by number must reach only the first call. The awaited one to the same address
        // stays open until all are cancelled.
        server.World.Run(() => WebRequestHelper.StopRequest(first));
        server.World.Tick(2);
        Assert.Equal(WebRequestHelper.CANCELED, Assert.Single(heard));
        Assert.False(awaited.IsCompleted);
        server.World.Run(WebRequestHelper.CancelAllRequest);
        server.World.Tick(2);
        // The awaiter's task fails with a WebException and isn't marked as cancelled, so code that
        // catches web errors sees a cancelled call as well.
        Assert.Equal("Canceled", Assert.IsType<WebException>(awaited.Exception!.InnerException).Message);
    }

    [Fact]
    public void A_watch_needs_several_failures_for_its_verdict_and_tells_only_changes()
    {
        var works = true;
        // A reply of 500 counts as a working network, since something answered. Later the server
        // gives no reply at all, which is the failure that the watch counts.
        using var server = new Loopback((_, stream) => works ? Loopback.Reply(stream, 500, []) : Task.CompletedTask);
        var verdicts = new List<bool>();
        server.World.Run(() => NetworkChecker.AddCheckerWithHttpHead(server.Url, 3, .01f, .01f, verdicts.Add));
        // The answers come over a real socket, so each tick is followed by a short sleep. After
        // 500 rounds, at least 2 seconds, it gives up and returns false.
        bool Until(int count)
        {
            for (var i = 0; i < 500 && verdicts.Count < count; i++)
            {
                server.World.Tick();
                Thread.Sleep(4);
            }
            return verdicts.Count >= count;
        }
        Assert.True(Until(1));
        works = false;
        var before = server.Heard.Count;
        Assert.True(Until(2));
        // The verdict turned only after at least 3 more requests. The list holds just two entries,
        // although many requests had the same result as the one before.
        Assert.True(server.Heard.Count - before >= 3);
        Assert.Equal([true, false], verdicts);
    }

    /// <summary>On some machines the game may send no ping. That counts as a failure.</summary>
    [Fact]
    public void A_watch_by_ping_comes_to_a_verdict_on_every_machine()
    {
        using var server = new Loopback(Answer);
        server.Run(static () =>
        {
            var told = new TaskCompletionSource<bool>();
            // Either verdict passes. The test only waits until one comes.
            NetworkChecker.AddCheckerWithPing("localhost", 1, 600, 600, told.SetResult);
            return told.Task;
        });
    }

    [Fact]
    public void A_game_without_a_window_is_answered_within_the_tick_by_its_own_door_and_by_the_network()
    {
        using var server = new Loopback(Answer);
        using var plain = new World();
        using var near = new World(new WorldOptions { Net = new Near(static r => GZipCompressor.Compress(r.RequestUri!.AbsolutePath)) });
        for (var i = 0; i < 8; i++)
        {
            var far = plain.Run(() => WebRequestHelper.Get(server.Url + "gzip", 5));
            var own = near.Run(() => WebRequestHelper.Get("http://teams/list", 5));
            // No tick follows the call, so both answers must be complete already. Otherwise Result
            // would wait for a world that nobody moves on.
            Assert.Equal(("Hallo, Möwe", "/list"), (far.Result.Item2, own.Result.Item2));
        }
    }

    [Fact]
    public void An_answer_that_unpacks_without_end_is_refused()
    {
        // One byte above the limit once unpacked, though the compressed answer is tiny. Looking at
        // the size of what arrives would not catch it.
        var bomb = GZipCompressor.Compress(new string(' ', WebRequest.MostBytes + 1));
        using var world = new World(new WorldOptions { Net = new Near(_ => bomb) });
        using var request = world.Run(() => new WebRequest("GET", "http://teams/list").Send());
        // On a busy machine unpacking takes longer than `Send` waits.
        Assert.True(SpinWait.SpinUntil(() => request.IsDone, TimeSpan.FromMinutes(5)));
        Assert.Equal((true, "The answer is too long"), (request.IsNetworkError, request.Error));
        Assert.Throws<InvalidDataException>(() => GZipCompressor.Decompress(bomb));
    }

    [Fact]
    public void A_bundle_comes_whole_and_then_from_the_disk()
    {
        var bundle = AssetBundle.Pack([("name", "moor"u8.ToArray())]);
        var folder = Directory.CreateTempSubdirectory("glintmoor-bundle").FullName;
        var asked = 0;
        var damaged = true;
        // Cuts 9 bytes off before packing, so the answer unpacks without error and only the bundle
        // inside is incomplete. `asked` counts each request.
        var net = new Near(_ => Zip(asked++ >= 0 && damaged ? bundle[..^9] : bundle));
        using (var world = new World(new WorldOptions { DataFolder = folder, Net = net }))
            world.Run(() =>
            {
                // Three ticks must be enough for the callback. If it doesn't come, null is
                // returned.
                string? Load()
                {
                    string? heard = null;
                    WebRequestHelper.DownloadAssetBundle("http://bundles/a", 7, 5, (error, found) =>
                        heard = error.text ?? Encoding.UTF8.GetString(found!.Read("name")!));
                    world.Tick(3);
                    return heard;
                }
                Assert.Equal("The answer is no bundle.", Load());
                damaged = false;
                // The damaged bundle was not kept, so the second load asks again, and the third
                // takes the good one from the disk. The tuple is built from left to right, so
                // `asked` is read after both loads and is 2, not 3.
                Assert.Equal(("moor", "moor", 2), (Load(), Load(), asked));
            });
        // Comes after the world is disposed, so that the folder is no longer in use.
        Directory.Delete(folder, true);
    }

    static byte[] Zip(byte[] bytes)
    {
        using var packed = new MemoryStream();
        // The inner using closes the stream before ToArray, because the end of the packed data is
        // written only on closing.
        using (var zip = new GZipStream(packed, CompressionLevel.Fastest)) zip.Write(bytes);
        return packed.ToArray();
    }
}
