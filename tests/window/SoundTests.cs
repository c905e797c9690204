/*
 * Plays clips through a `SoundDevice` in a headless world, where time passes only as `Step` ticks
 * the world and then updates the device.
 */
using Glintmoor.Engine;

namespace Glintmoor.Window.Tests;

public class SoundTests
{
    [Fact]
    public void A_clip_plays_for_its_length_whoever_listens()
    {
        Machine.Prepare(headless: true);
        using var world = new World();
        using var inside = world.Enter();
        using var device = new SoundDevice(SoundOutput.Current);
        SoundOutput.Current.Device = device;
        var player = new SoundPlayer { Clip = SoundClip.Find("pop_up") };
        player.Play();
        Assert.True(player.IsPlaying);
        // At 60 ticks a second this stops about two ticks before the end. A clip of 0.5 seconds
        // gets 28 of its 30 ticks here. The 60 paused ticks mustn't count, and the last 4 bring it
        // to 32, past its end.
        for (var i = 0; i < player.Clip!.Length * 60 - 2; i++) Step(world, device);
        Assert.True(player.IsPlaying);
        SoundOutput.Current.IsPaused = true;
        for (var i = 0; i < 60; i++) Step(world, device);
        Assert.True(player.IsPlaying);
        SoundOutput.Current.IsPaused = false;
        for (var i = 0; i < 4; i++) Step(world, device);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void Music_that_began_before_the_window_opened_is_heard()
    {
        Machine.Prepare(headless: true);
        using var world = new World();
        using var inside = world.Enter();
        new SoundPlayer { Clip = SoundClip.Find("intro_bgm"), Loop = true }.Play();
        using var device = new SoundDevice(SoundOutput.Current);
        SoundOutput.Current.Device = device;
        // The clip loops, so it can't run out during the wait, which fails after ten seconds.
        Assert.True(SpinWait.SpinUntil(() =>
        {
            device.Update();
            return device.Audible == 1;
        }, 10_000));
    }

    static void Step(World world, SoundDevice device)
    {
        world.Tick();
        device.Update();
    }
}
