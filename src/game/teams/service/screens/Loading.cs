using Glintmoor.Engine;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Blocks clicks while a service is asked. Most answers come quickly, so the screen gets dark only after a moment.</summary>
static class Loading
{
    const double Moment = .3;

    public static async Task<T> While<T>(Func<Task<T>> ask)
    {
        var (isOver, isDark) = (false, false);
        ScreenMultiLock.Lock();
        _ = Flow.Run(async () =>
        {
            await Wait.RealSeconds(Moment);
            if (isOver) return;
            ScreenMultiLock.Lock("Loading...");
            isDark = true;
        });
        try { return await ask(); }
        finally
        {
            isOver = true;
            ScreenMultiLock.Unlock();
            if (isDark) ScreenMultiLock.Unlock();
        }
    }
}
