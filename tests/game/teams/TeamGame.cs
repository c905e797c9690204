/*
 * Lets tests run several players against shared services whose time moves only when a test waits.
 * `Join` starts a player, `Do` and `Until` let time pass until a task or a condition is done, and
 * `End` stops a player. Services and players store their data under one temporary folder, so both
 * can be restarted with what they had. Errors that players log are collected and fail the test in
 * `Dispose`.
 */
using Vantle = Glintmoor.Game.Teams.Service;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Teams;

/// <summary>Players without screens: their accounts and their teams, on the same services and by the same clock.</summary>
public abstract class TeamGame : IDisposable
{
    readonly List<World> players = [];
    protected readonly List<string> errors = [];
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-teams").FullName;
    /// <summary>
    /// Players keep this handler for their whole life. After a restart of the services only its
    /// target changes, so running games reach the new ones.
    /// </summary>
    readonly Way way = new();
    protected GlintmoorServices services = null!;
    /// <summary>
    /// Seconds since the start of the test. The services read it at each call, so their clock goes
    /// on after a restart.
    /// </summary>
    double time;

    protected TeamGame() => StartServices();

    /// <summary>Starts the services, or restarts them with what they have stored.</summary>
    protected void StartServices()
    {
        // There's nothing to dispose at the first call, which comes from the constructor.
        services?.Dispose();
        services = new(new ServicesOptions
        {
            Folder = home,
            Key = "0123456789abcdef",
            Now = () => new DateTimeOffset(2026, 1, 5, 9, 0, 0, TimeSpan.Zero).AddSeconds(time),
        });
        way.Services = new HttpMessageInvoker(services.Net, false);
    }

    sealed class Way : HttpMessageHandler
    {
        public HttpMessageInvoker Services = null!;
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation) =>
            Services.SendAsync(request, cancellation);
    }

    public void Dispose()
    {
        // Players go before the services they use, and errors are checked last, so a failed check
        // leaves no folder behind.
        foreach (var player in players) player.Dispose();
        services.Dispose();
        Directory.Delete(home, true);
        Assert.Empty(errors);
    }

    /// <summary>
    /// Counts how often the game reports a founded team and a received heart.
    /// </summary>
    protected sealed class Hooks(bool lives = false) : Vantle.Vantle
    {
        public int Paid, Lives;
        public override bool IsOpen => true;
        public override bool EnableHeartSystem => lives;
        public override void AfterCreateMyTeam(Team team) => Paid++;
        public override void AfterReceiveHeart(string senderName) => Lives++;
    }

    protected World Join(string name, int level = 60, Hooks? hooks = null)
    {
        var world = new World(new WorldOptions { DataFolder = Path.Combine(home, name), Net = way, Services = services.Settings });
        players.Add(world);
        world.Run(() =>
        {
            // Listens before the start is prepared, so that errors from the preparation are caught
            // too.
            Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add($"{line.Kind} {line.Text} {line.Stack}"); };
            Startup.Prepare();
            hooks ??= new Hooks();
            (hooks.Level, hooks.MyUserName) = (level, name);
            TorvaneHelper.Init();
            TeamDBController.Instance.Initialize(hooks);
            _ = TeamDBController.Instance.ManuallyConnectSocketAsync();
        });
        Until(world, static () => teams.IsKnown && teams.IsSocketConnected);
        return world;
    }

    /// <summary>Ends a player's game. `Join` with the same name starts it again where it ended.</summary>
    protected void End(World world)
    {
        // Off the list first, or `Wait` would tick a world that is disposed.
        players.Remove(world);
        world.Dispose();
    }

    protected static TeamDBController teams => TeamDBController.Instance;

    /// <summary>Lets time pass for all players but the one whose window is minimised.</summary>
    protected void Wait(double seconds, World? minimised = null)
    {
        for (var ticks = (int)(seconds * Clock.TicksPerSecond); ticks > 0; ticks--)
        {
            // The services' clock moves before the players tick, and it moves for a minimised
            // player as well.
            time += 1.0 / Clock.TicksPerSecond;
            foreach (var player in players)
                if (player != minimised) player.Tick();
        }
    }

    protected void Until(World world, Func<bool> condition, double atMost = 30)
    {
        // Checks before it waits, so a condition that already holds costs no time.
        for (var left = atMost; left > 0 && !world.Run(condition); left -= .05) Wait(.05);
        Assert.True(world.Run(condition));
    }

    protected T Do<T>(World world, Func<Task<T>> action, double atMost = 60)
    {
        var asked = world.Run(action);
        for (var left = atMost; left > 0 && !asked.IsCompleted; left -= .05) Wait(.05);
        // Fails with the task's own exception, or with the text if time ran out.
        Assert.True(asked.IsCompletedSuccessfully, asked.Exception?.ToString() ?? "It never ended.");
        return asked.Result;
    }

    protected string Find(World world, string name) => Do(world, () => teams.SearchTeamAsync(name, null, 10)).data.Teams[0].UId;
}
