/*
 * Lets several players' games run on one machine against the same services. `Open` starts a world
 * in the player's own folder under `Home`, so opening the same player again finds the earlier
 * files. `Press` waits through `Until`, which ticks the world on the calling thread.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Account;

/// Players' games on one machine, with the same services behind them.
sealed class Households : IDisposable
{
    public readonly string Home = Directory.CreateTempSubdirectory("glintmoor-players").FullName;
    public readonly GlintmoorServices Services;

    /// By how much the services' clock is ahead.
    public TimeSpan Later { get; set; }

    /// <summary>
    /// Reads `Later` at each call, so a change moves the clock of services that already run.
    /// </summary>
    public Households() => Services = new(new ServicesOptions { Now = () => DateTimeOffset.UtcNow + Later });

    public void Dispose()
    {
        Services.Dispose();
        Directory.Delete(Home, true);
    }

    /// A player's game, from its start on.
    public World Open(string player, string argument = "", Action? before = null)
    {
        var world = new World(new WorldOptions
        {
            DataFolder = Path.Combine(Home, player),
            Net = Services.Net,
            Services = Services.Settings,
            Arguments = [argument],
        });
        world.Run(() =>
        {
            before?.Invoke();
            Startup.Prepare();
            Startup.Begin();
        });
        return world;
    }

    public static void Until(World world, Func<bool> condition)
    {
        // Gives up after 6000 ticks. The short sleep at every eighth lets work on other threads
        // catch up; on failure the message names the page and the open popups.
        for (var i = 0; i < 6000 && !world.Run(condition); i++)
        {
            world.Tick();
            if (i % 8 == 0) Thread.Sleep(1);
        }
        Assert.True(world.Run(condition), string.Join(" ",
            world.Run(static () => PopupManager.GetOpenedPopups.Select(static p => p.GetName())
                .Prepend(PageManager.CurrentPage?.GetName() ?? "no page")
                .ToArray())));
    }

    public static bool IsIn(string page) => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == page;

    public static void Press(World world, string name)
    {
        // Looked up anew for the click, since the ticks in between may have replaced the button.
        Button? Find() => world.Root.GetAllInChildren<Button>().LastOrDefault(b => b.IsActive && b.Name == name);
        Until(world, () => Find() != null && !PopupManager.IsChanging);
        world.Run(() => Find()!.Click());
    }
}
