/*
 * Runs a loop that takes records from the store and sends each as a GET request. Start waits for
 * the platform, lets Prepare tidy the store and then calls RequestLogs once per interval; that
 * marks records as SENDING and hands them to SendAndDeleteLog, which deletes a record or marks it
 * FAILURE for a later round. The state in the store keeps a record from being picked twice, and
 * underWay limits how many uploads a round may add. The constructor starts the loop and Dispose
 * ends it.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Uploads stored events, some at a time, until each has arrived or failed too often.</summary>
public sealed class FastlogDispatcher : IDisposable
{
    /// <summary>
    /// Compared before TryCount is raised. A record that starts at 0 is kept after its first five
    /// failures, with TryCount going up to 5, and is deleted after the sixth.
    /// </summary>
    const int MaxTryCount = 5;
    const double TimeOutSeconds = 3;
    /// <summary>
    /// Applied in Prepare only, so a record that passes this age while the loop runs is still sent.
    /// </summary>
    static readonly TimeSpan expiry = TimeSpan.FromDays(3);

    readonly string url;
    readonly LogStore database;
    readonly FastlogDataBuilder dataBuilder;
    readonly CancellationTokenSource cancelTokenSrc = new();
    readonly HashSet<WebRequest> requestSet = [];
    /// <summary>
    /// Uploads started by SendLogImmediately count here as well and so leave less room for the next
    /// round, but they aren't held back by the limit themselves.
    /// </summary>
    int underWay;

    public FastlogDispatcher(string url, LogStore database, FastlogDataBuilder dataBuilder, int interval, int requestCount)
    {
        this.url = url;
        this.database = database;
        this.dataBuilder = dataBuilder;
        Interval = interval;
        RequestCountAtOnce = requestCount;
        ApplicationEvents.Current.QuitRequested += WantsToQuit;
        // Stands last, as the loop needs the fields set above.
        Flow.Run(Start);
    }

    public static string? PirwickLogUrl => ServiceSettings.Get("event_log_url");

    /// <summary>Milliseconds.</summary>
    public int Interval { get; set; }
    public int RequestCountAtOnce { get; set; }

    static DateTime now => World.Current.Clock.Now.UtcDateTime;

    async Task Start()
    {
        var token = cancelTokenSrc.Token;
        try
        {
            await Wait.Until(() => dataBuilder.HasFinishedInit, token);
            await Prepare();
            while (!token.IsCancellationRequested)
            {
                // Read anew in each round, so a change counts from the next wait on. An interval
                // of 1500 waits 1.5 seconds; zero or less waits a single tick, so the loop still
                // yields.
                if (Interval < 1) await Wait.Tick(token);
                else await Wait.Seconds(Interval / 1000.0, token);
                // The upload's date is corrected by the server's time, so nothing is sent before
                // that is valid. The store may have been closed during these waits, hence the
                // check that follows.
                await Wait.Until(() => dataBuilder.IsValidServerTime, token);
                if (database.IsDisposed) return;
                // Without a connection or consent the round is skipped and the records stay in the
                // store.
                if (Reachability.Current.IsReachable && AnalyticsManager.IsConsentGiven) await RequestLogs();
            }
        }
        catch (OperationCanceledException e)
        {
            Debugger.Warning($"AnalyticsPirwickSender.FastlogDispatcher:: Stopped due to cancellation :{e.Message}");
        }
    }

    // Drops what is too old, and takes up again what an end of the program interrupted.
    Task Prepare()
    {
        // Fixes both bounds before the job runs. A record in state SENDING that is older than this
        // start belongs to an earlier run; newer ones are left alone.
        var (oldest, started) = (now - expiry, now);
        return database.Do(logs =>
        {
            logs.DeleteMany(l => l.TimeStamp < oldest);
            foreach (var record in logs.Find(l => l.State == LogState.SENDING && l.TimeStamp < started))
            {
                (record.State, record.TryCount) = (LogState.PENDING, 0);
                logs.Update(record);
            }
        });
    }

    async Task RequestLogs()
    {
        // With a limit of 10 and 7 uploads under way, 3 more are taken. The result is negative if
        // the limit was lowered meanwhile.
        var count = RequestCountAtOnce - underWay;
        if (count <= 0) return;
        var waiting = await database.Do(logs =>
        {
            // Takes failed records as well as waiting ones. ToArray ends the query before the loop
            // changes the state it filters by, and marking them in the same job keeps the next
            // round from picking them again.
            var picked = logs.Find(static l => l.State != LogState.SENDING).Take(count).ToArray();
            foreach (var record in picked)
            {
                record.State = LogState.SENDING;
                logs.Update(record);
            }
            return picked;
        });
        // Not awaited, so a slow upload doesn't hold up the loop.
        foreach (var record in waiting) _ = Flow.Run(() => SendAndDeleteLog(record));
    }

    /// <summary>Uploads an event now, without waiting for the next round.</summary>
    public void SendLogImmediately(LogSchema logSchema) => Flow.Run(() => SendAndDeleteLog(logSchema));

    async Task SendAndDeleteLog(LogSchema record)
    {
        underWay++;
        try
        {
            var arrived = await SendLogInternal(dataBuilder.CreatePirwickLogLoadingData(record));
            // The store may have been closed while the request ran, and must not be touched then.
            if (database.IsDisposed) return;
            if (arrived || record.TryCount >= MaxTryCount)
            {
                await database.Do(logs => logs.Delete(record.LogSchemaId));
                return;
            }
            // With this state the next round can pick the record again, while SENDING would leave
            // it lying until the next start.
            record.State = LogState.FAILURE;
            record.TryCount++;
            await database.Do(logs => logs.Update(record));
        }
        finally { underWay--; }
    }

    async Task<bool> SendLogInternal(Dictionary<string, string> dictLog)
    {
        using var request = new WebRequest("GET", AnalyticsUtils.AddDict2Uri(url, dictLog));
        requestSet.Add(request.Send());
        // Returns when the request is done or the time is up. In the latter case IsDone is false
        // and the upload counts as failed.
        await Wait.Within(TimeOutSeconds, () => request.IsDone);
        requestSet.Remove(request);
        // A status of 200 or 302 counts as arrived; 0, 404 and 500 don't.
        var arrived = request is { IsDone: true, Status: >= 1 and < 400 };
        var trouble = arrived ? "" : " with error code response";
        Debugger.Verbose($"AnalyticsPirwickSender.SendLog:: Complete{trouble}: err:{request.Error}, code:{request.Status}");
        return arrived;
    }

    void WantsToQuit()
    {
        if (requestSet.Count == 0) return;
        Debugger.Verbose($"AnalyticsPirwickSender Abort count: {requestSet.Count}");
        // If the program ends now, the records of these requests stay marked SENDING, and Prepare
        // puts them back to PENDING at the next start.
        foreach (var request in requestSet) request.Dispose();
        requestSet.Clear();
    }

    public void Dispose()
    {
        ApplicationEvents.Current.QuitRequested -= WantsToQuit;
        // Stops the loop at its next wait. Uploads under way don't get the token; they run on and
        // check the store before they write to it.
        cancelTokenSrc.Cancel();
    }
}
