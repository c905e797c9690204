/*
 * Runs the game against its own services in the same process, joined through the Net and Settings
 * that the services hand to the world. The tests check where addresses come from, how a change of
 * environment spreads, that an encrypted request is understood, and how failures reach the caller.
 * Faults are ordered on the services' side and show up in the result of the game's web request.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Platform.Backend;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Platform;

/// <summary>The game and its own services, in one process.</summary>
public sealed class ServicesTests : IDisposable
{
    /// <summary>
    /// The tier set here is what the cipher test expects to read back, so the two must change
    /// together.
    /// </summary>
    readonly GlintmoorServices services = new(new ServicesOptions { Tier = "VIP" });
    readonly World world;

    /// <summary>
    /// The services are made by their field initializer, which runs before this body, so their
    /// network and settings exist when the world needs them.
    /// </summary>
    public ServicesTests() => world = new World(new WorldOptions { Net = services.Net, Services = services.Settings });

    public void Dispose()
    {
        // The world goes first because it uses the network that belongs to the services.
        world.Dispose();
        services.Dispose();
    }

    /// <summary>
    /// Without settings there is no address and no need for a network. A far address needs one,
    /// while services in the same process have settings but still need none.
    /// </summary>
    [Fact]
    public void Their_addresses_stand_only_where_they_are()
    {
        using var alone = new World();
        Assert.Equal(
            (null, null, false),
            alone.Run(static () => (TorvaneConfig.LoginUrl, ServiceSettings.Get("cloud_functions_url"), ServiceSettings.NeedsNetwork)));
        using var far = new World(new WorldOptions { Services = GlintmoorServices.SettingsAt("https://glintmoor.test/") });
        Assert.Equal(
            ("https://glintmoor.test/torvane", true),
            far.Run(static () => (TorvaneConfig.LoginUrl, ServiceSettings.NeedsNetwork)));
        Assert.Equal((true, false), world.Run(static () => (FennickConfig.UseAnonymousSync, ServiceSettings.NeedsNetwork)));
    }

    [Fact]
    public void A_change_of_environment_holds_for_every_service()
    {
        using var other = new World();
        other.Run(static () =>
        {
            // The two environments are written differently on purpose of coverage: staging is an
            // object, production a string that itself holds JSON. Both forms must be read.
            Resources.Replace("qbvx.configuration", """
                { "TargetEnv": "staging", "configs": {
                    "staging": { "torvane": { "loginUrl": "old" }, "fennick": { "url": "old" } },
                    "production": "{ \"torvane\": { \"loginUrl\": \"new\" }, \"fennick\": { \"url\": \"new\" } }" } }
                """);
            // This first read matters. It gives the configuration a chance to be kept, so the
            // lines below show that a change of environment replaces what was already read.
            Assert.Equal("old", TorvaneConfig.LoginUrl);
            ConfigManager.TargetEnvironment = Game.Platform.Backend.Environment.Production;
            Assert.Equal(("new", "new"), (TorvaneConfig.LoginUrl, FennickConfig.Url));
        });
    }

    [Fact]
    public void They_speak_the_games_cipher()
    {
        var asking = world.Run(static () =>
        {
            var address = ServiceSettings.Get("cloud_functions_url") + "/userTierInfo";
            return UserTierInfo.Instance.RequestUserTier(address, "id", "");
        });
        // Waits outside world.Run and without ticking, so the request must be able to finish
        // without another frame.
        asking.Wait();
        Assert.Equal(USER_TIER.VIP, world.Run(static () => UserTierInfo.Instance.GetUserTier()));
    }

    /// <summary>
    /// A null reply means that none may come, and an empty one that any will do, since every text
    /// contains it. Otherwise the reply must contain the words given.
    /// </summary>
    [Theory]
    [InlineData(Fault.Late, 900, "timeout", null)]
    [InlineData(Fault.Lost, 900, "timeout", null)]
    [InlineData(Fault.Refused, 0, "The connection was refused", "")]
    [InlineData(Fault.Expired, 0, null, "Invalid authentication credentials")]
    [InlineData(Fault.Damaged, 0, null, "<")]
    [InlineData(Fault.Failed, 0, null, "Something went wrong")]
    public void They_fail_on_request_and_only_then(Fault fault, int ticks, string? error, string? reply)
    {
        Task<(WebRequestError Error, string? Reply)> Ask() =>
            world.Run(static () => WebRequestHelper.Post(TorvaneConfig.LoginUrl + "/CreateId", "", 15, null));
        // The fault applies to the next request under this path only, so it has to be ordered
        // before Ask.
        services.Faults.Next(fault, "/torvane");
        var asked = Ask();
        world.Tick(ticks);
        // The 15 passed to Post and 900 ticks match at 60 ticks a second. The call must still be
        // open then and end within the two ticks that follow. Faults with zero ticks skip this
        // check.
        Assert.False(asked.IsCompleted && ticks > 0);
        world.Tick(2);
        Assert.Equal(error, asked.Result.Error.text);
        Assert.True(reply == null ? asked.Result.Reply == null : asked.Result.Reply!.Contains(reply));
        // The same request again, without a new fault, must succeed, which shows that the first
        // one was used up.
        Assert.Contains("success", Ask().Result.Reply);
    }
}
