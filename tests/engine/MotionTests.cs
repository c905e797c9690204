/*
 * Checks when animations and particles hold and when they end, counted in ticks of a sixtieth of a
 * second. Time passes only through `Tick`, so the tests can name the tick at which something ends
 * without drawing anything.
 */
using System.Numerics;

namespace Glintmoor.Engine.Tests;

public class MotionTests
{
    [Fact]
    public void A_motion_holds_at_speed_0_and_gives_way_when_it_ends()
    {
        using var world = new World();
        using var inside = world.Enter();
        var box = new SceneObject();
        var animator = box.Add(new Animator().State("open", () => box.MoveTo(new Vector2(1, 0), .5)));
        world.Add(box);
        animator.Play("open");
        Assert.Equal(.5, animator.Length, .001);
        world.Tick(10);
        animator.Speed = 0;
        var held = box.X;
        world.Tick(100);
        Assert.Equal(held, box.X);
        Assert.Equal("open", animator.Current);
        animator.Speed = 1;
        // The motion takes 30 ticks, of which 10 ran before the hold. These 21 take it just past
        // its end; the 100 ticks at speed 0 must not count.
        world.Tick(21);
        Assert.Null(animator.Current);
        Assert.Equal(1, box.X);
    }

    /// <summary>
    /// The length is the duration plus one particle's life of a second: 0 + 1 gives 60 ticks, .5 +
    /// 1 gives 90.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 60)]
    [InlineData(20, .5f, 90)]
    public void Particles_last_as_long_as_they_say_with_nobody_looking(float rate, float duration, int ticks)
    {
        using var world = new World();
        using var inside = world.Enter();
        var burst = new Particles(new ParticleStyle { Sprites = [null], Rate = rate, Duration = duration, Life = (1, 1) });
        world.Add(burst);
        Assert.False(burst.IsPlaying);
        burst.Play();
        Assert.Equal(ticks / 60f, burst.Length, .001f);
        world.Tick(ticks - 1);
        Assert.True(burst.IsPlaying);
        world.Tick();
        Assert.False(burst.IsPlaying);
    }

    [Fact]
    public void An_endless_stream_ends_after_it_is_stopped_and_at_once_when_cleared()
    {
        using var world = new World();
        using var inside = world.Enter();
        var stream = new Particles(new ParticleStyle { Sprites = [null], Rate = 10, Life = (1, 1) });
        world.Add(stream);
        stream.Play();
        world.Tick(1000);
        Assert.True(stream.IsPlaying);
        stream.Stop();
        // After `Stop` the stream still counts as playing for one life, so it's on after 59 ticks
        // and off at the 60th. `Clear` doesn't wait for that.
        world.Tick(59);
        Assert.True(stream.IsPlaying);
        world.Tick();
        Assert.False(stream.IsPlaying);
        stream.Play();
        stream.Clear();
        Assert.False(stream.IsPlaying);
    }
}
