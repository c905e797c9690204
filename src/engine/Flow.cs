namespace Glintmoor.Engine;

/// <summary>
/// Starts async methods that nobody awaits, called flows. Exceptions are logged and counted in <see cref="Failures"/>.
/// A flow with an owner ends with it: its pending wait is cancelled and its finally blocks run.
/// So code that closes its own popup and then goes on must not have that popup as its owner.
/// </summary>
public static class Flow
{
    const double FirstPause = 5, LongestPause = 60;
    static readonly AsyncLocal<CancellationTokenSource?> ambient = new();

    /// <summary>Cancelled when the running flow's owner ends.</summary>
    public static CancellationToken Token => ambient.Value?.Token ?? default;

    /// <summary>How many flows of this world failed; tests expect none.</summary>
    public static int Failures => World.Current.Get<State>().Failures;

    public static Task Run(Func<Task> body) => Start(body, null);

    public static Task Run(SceneObject owner, Func<Task> body)
    {
        _ = owner.EndToken;
        return Start(body, owner.Ending);
    }

    public static Task Run(Component owner, Func<Task> body)
    {
        _ = owner.EndToken;
        return Start(body, owner.Ending);
    }

    /// <summary>Starts work whose result several flows may await. It runs to its end, even if the flow that started it is cancelled.</summary>
    public static Task<T> Apart<T>(Func<Task<T>> work)
    {
        Task<T>? running = null;
        _ = Run(() => running = work());
        return running!;
    }

    /// <summary>
    /// Calls `ask` until it returns true, also after exceptions, with pauses that grow up to a minute. Another call with the same
    /// method meanwhile starts nothing and returns the same task.
    /// </summary>
    /// <param name="isLater">true begins with a pause, as `ask` has just failed</param>
    public static Task Until(Func<Task<bool>> ask, bool isLater = false)
    {
        var asked = World.Current.Get<State>().Asked;
        return asked.TryGetValue(ask, out var first) && !first.IsCompleted ? first : asked[ask] = Run(async () =>
        {
            for (var pause = isLater ? FirstPause : 0; ; pause = Math.Clamp(pause * 2, FirstPause, LongestPause))
            {
                await Wait.RealSeconds(pause);
                try { if (await ask()) return; }
                catch (Exception e) when (e is not OperationCanceledException) { Fail(e); }
            }
        });
    }

    static async Task Start(Func<Task> body, CancellationTokenSource? ending)
    {
        ambient.Value = ending;
        try { await body(); }
        catch (OperationCanceledException) when (ending is { IsCancellationRequested: true } || World.Current.IsEnding) { }
        catch (Exception e) { Fail(e); }
    }

    static void Fail(Exception reason)
    {
        World.Current.Get<State>().Failures++;
        Log.Exception(reason);
    }

    sealed class State
    {
        public int Failures;
        public readonly Dictionary<Func<Task<bool>>, Task> Asked = [];
    }
}
