using Glintmoor.Game.Data;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

/// Somebody in the league comes back, and his services aren't well.
public sealed class GreetingTests : DailyGame
{
    [Fact]
    public void Bad_services_hold_up_no_greeting()
    {
        Prepare();
        var alone = Come("alone", null);
        foreach (var fault in new[] { Fault.Late, Fault.Lost, Fault.Damaged, Fault.Refused, Fault.Failed })
        {
            var ill = Come($"{fault}", fault);
            Assert.Equal((fault, alone.Who), (fault, ill.Who));
            // For the boat race, the only one that's asked on the way.
            Assert.InRange(ill.All, 1, alone.All + 20);
        }
    }

    void Prepare()
    {
        using var world = Open("known", isWhole: true);
        Until(world, static () => IsOn("PlayPage"));
        world.Run(static () =>
        {
            Clear(DataManager.MaxLevel);
            PageManager.Change("LevelPage");
        });
        Rest(world);
    }

    /// So many ticks after he has come into the lobby everybody has spoken to him.
    (int All, string Who) Come(string name, Fault? fault)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Home, name)).FullName;
        foreach (var file in Directory.GetFiles(Path.Combine(Home, "known")))
            if (!file.EndsWith("running")) File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        using var services = new GlintmoorServices();
        if (fault is { } kind) services.Faults.Next(kind, "/", 1_000_000);
        using var world = Open(name, isWhole: true, net: services.Net, services: fault == null ? null : services.Settings);
        var (ticks, lobby, quiet, who) = (0, 0, 0, new List<string>());
        for (; quiet < 300 && ticks < 20_000; ticks++)
        {
            world.Tick();
            if (lobby == 0 && world.Run(static () => IsOn("LevelPage"))) lobby = ticks;
            var speaker = world.Run(static () => PopupManager.CurrentPopup?.GetName());
            quiet = lobby > 0 && speaker == null ? quiet + 1 : 0;
            if (speaker == null) continue;
            who.Add(speaker);
            world.Run(static () => { if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose(); });
        }
        Assert.False(world.Run(static () => ScreenLock.IsLock || ScreenMultiLock.IsLock));
        return (ticks - quiet - lobby, string.Join(' ', who.Distinct()));
    }
}
