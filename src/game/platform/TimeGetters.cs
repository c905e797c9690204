/*
 * Gets the current time from several kinds of sources behind one method, GetTime, which gives a
 * success flag, the time and a jump in seconds. Each source awaits its answer, converts it to a
 * DateTime and turns the failures it expects into a result with `ok` false. Two of them go through
 * WebRequestHelper, one asks the device, and one exchanges a UDP packet and leaves the decoding to
 * ParseNetworkTime. The extension classes convert between DateTime and milliseconds and format a
 * remaining time for display.
 */
using System.Buffers.Binary;
using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Text.Json;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>A source of the right time. After `Dispose`, its answers are ignored.</summary>
public abstract class BaseTimeGetter : IDisposable
{
    /// <summary>
    /// In seconds. WebRequestHelper counts them from the last progress, so a whole request may take
    /// longer.
    /// </summary>
    protected const float Timeout = 5;
    protected static readonly (bool, DateTime, float) Failed = (false, default, 0);

    public bool IsDisposed { get; private set; }
    /// <summary>
    /// Only sets the flag. A GetTime under way isn't stopped and still gives its result.
    /// </summary>
    public void Dispose() => IsDisposed = true;

    public abstract Task<(bool ok, DateTime time, float jumpSec)> GetTime();
}

/// <summary>The device's own time service. A time before the game was built can't be right, and counts as a failure.</summary>
public sealed class DeviceTimeGetter : BaseTimeGetter
{
    public override async Task<(bool ok, DateTime time, float jumpSec)> GetTime() =>
        await Phone.Current.TrustedUtcNow() - World.Current.Clock.Jump is var now && now >= World.Current.Options.Built
            ? (true, now, 0)
            : Failed;
}

/// <summary>The maker's time service. It answers with fourteen digits, from the year to the second.</summary>
public sealed class PellorinTimeGetter(string url) : BaseTimeGetter
{
    /// <summary>
    /// Null if the setting is missing, so check it before passing it to the constructor.
    /// </summary>
    public static string? Url => ServiceSettings.Get("time_api_host") is { } host ? $"https://{host}/api/time.php" : null;

    public override async Task<(bool ok, DateTime time, float jumpSec)> GetTime()
    {
        // A timeout also comes back as a network error. An HTTP error isn't tested here: its body
        // goes on to the parse, which fails unless the text has exactly the expected form.
        var (error, body) = await WebRequestHelper.Get(url, Timeout);
        if (error.isNetworkError) return Failed;
        var isTime = DateTime.TryParseExact(body, "yyyyMMddHHmmss", CultureInfo.InvariantCulture, DateTimeStyles.None, out var time);
        return isTime ? (true, time, 0) : Failed;
    }
}

/// <summary>A service that answers with a JSON object in milliseconds: "now", and as "diff" how far a developer has moved the time.</summary>
public sealed class CustomTimeGetter(string url) : BaseTimeGetter
{
    public override async Task<(bool ok, DateTime time, float jumpSec)> GetTime()
    {
        var (error, body) = await WebRequestHelper.Get(url, Timeout);
        if (error.isNetworkError) return Failed;
        // The caught types cover text that isn't JSON, a root or value of the wrong kind, a number
        // that doesn't fit a long, and milliseconds outside the range of DateTime.
        try
        {
            using var json = JsonDocument.Parse(body ?? "");
            if (!json.RootElement.TryGetProperty("now", out var now)) return Failed;
            // Milliseconds become seconds: a "diff" of 1500 gives 1.5. Without "diff" the jump is
            // 0.
            var jump = json.RootElement.TryGetProperty("diff", out var diff) ? diff.GetInt64() * .001f : 0;
            return (true, DateTimeExtension.ToDateTime(now.GetInt64()), jump);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or FormatException or ArgumentOutOfRangeException)
        {
            return Failed;
        }
    }
}

/// <summary>Asks a public time server.</summary>
public sealed class GoogleNTPTimeGetter(string host) : BaseTimeGetter
{
    const int Port = 123, ReceiveMilliseconds = 500;
    static readonly DateTime epoch = new(1900, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public override async Task<(bool ok, DateTime time, float jumpSec)> GetTime()
    {
        if (!World.Current.HasMachine) return Failed;
        // Ask blocks during the name lookup and the receive, so it's handed to Wait.Worker and
        // awaited.
        try { return ParseNetworkTime(await Wait.Worker(Ask)); }
        catch (Exception e) when (e is SocketException or ArgumentException) { return Failed; }
    }

    byte[] Ask()
    {
        var data = new byte[48];
        // The first byte of an NTP packet holds the version and the mode: 0x1B is 00 011 011 in
        // bits, so version 3 and mode 3, a client.
        data[0] = 0x1B;
        using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Connect(Dns.GetHostAddresses(host, AddressFamily.InterNetwork), Port);
        // UDP may lose the packet, and without a limit Receive would block forever. When the limit
        // passes, it throws a SocketException, which GetTime turns into Failed.
        socket.ReceiveTimeout = ReceiveMilliseconds;
        socket.Send(data);
        socket.Receive(data);
        return data;
    }

    /// <summary>
    /// Needs at least 48 bytes. Bytes 40 to 43 hold the seconds since 1900, bytes 44 to 47 a
    /// fraction in units of 1/2^32 second: 0x80000000 * 1000 &gt;&gt; 32 is 500 ms. The ulong type
    /// keeps both products from overflowing. Zero in both fields counts as no answer.
    /// </summary>
    public static (bool, DateTime, float) ParseNetworkTime(byte[] data)
    {
        ulong seconds = BinaryPrimitives.ReadUInt32BigEndian(data.AsSpan(40));
        ulong fraction = BinaryPrimitives.ReadUInt32BigEndian(data.AsSpan(44));
        var milliseconds = seconds * 1000 + (fraction * 1000 >> 32);
        return milliseconds == 0 ? (false, World.Current.Clock.Now.UtcDateTime, 0) : (true, epoch.AddMilliseconds(milliseconds), 0);
    }
}

public static class DateTimeExtension
{
    /// <summary>Converts milliseconds since 1970 to a time in UTC.</summary>
    public static DateTime ToDateTime(this long timestamp) => DateTime.UnixEpoch.AddMilliseconds(timestamp);
    /// <summary>
    /// Compares ticks and ignores Kind, so pass a time in UTC. Parts of a millisecond are cut off.
    /// </summary>
    public static long ToTimestamp(this DateTime time) => (time.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond;
}

public static class TimeSpanExtension
{
    public static string ToRemainTimeText(this TimeSpan remainTime, string localizedDayFormat, string localizedEndTimeText)
    {
        // Counts a started day as a whole one: 1 day and 2 hours gives 2. Below one day the clock
        // form is used.
        if (remainTime.Days >= 1) return string.Format(localizedDayFormat, remainTime.Days + 1);
        if (!string.IsNullOrWhiteSpace(localizedEndTimeText) && remainTime.TotalSeconds <= 0) return localizedEndTimeText;
        return $"{remainTime.Hours:00}:{remainTime.Minutes:00}:{remainTime.Seconds:00}";
    }
}
