/*
 * Plays child tweens and calls along one time line measured in ticks, while running as a Tween
 * itself. The adding methods place steps and stretch `Length`; Capture, called once when the
 * sequence begins, sorts them, so steps belong in before that. Show then turns its part of the
 * loop into a time and moves the steps from `place`, the time shown last, forward or back. Rewind
 * readies all steps for another round, and Ended kills the child tweens.
 */
namespace Glintmoor.Engine;

/// <summary>Tweens, pauses and calls on one time line.</summary>
public sealed class Sequence : Tween
{
    readonly List<Step> steps = [];
    double end, lastStart, place;

    public Sequence() => SetEase(Ease.Linear);

    /// <summary>Adds a tween after everything so far.</summary>
    public Sequence Append(Tween tween) => Put(tween, end);

    /// <summary>Adds a tween that starts together with the tween or interval added last.</summary>
    public Sequence Join(Tween tween) => Put(tween, lastStart);

    /// <summary>Adds a tween at a second of the time line.</summary>
    public Sequence Insert(double second, Tween tween) => Put(tween, second * Clock.TicksPerSecond);

    public Sequence AppendInterval(double seconds)
    {
        // An interval adds time but no step: after 60 ticks, one of 30 ticks sets `lastStart` to
        // 60 and `end` to 90, so a Join starts at 60.
        lastStart = end;
        end += Clock.TicksOf(seconds);
        Length = end;
        return this;
    }

    public Sequence AppendCallback(Action call) => Put(call, end);
    public Sequence InsertCallback(double second, Action call) => Put(call, second * Clock.TicksPerSecond);

    Sequence Put(Tween tween, double at)
    {
        World.Current.Scheduler.Tweens.Release(tween);
        // Makes the tween rest at its end instead of being killed, so that a loop can replay it.
        tween.InSequence = true;
        steps.Add(new Step(at, tween, null));
        lastStart = at;
        // Total is read now, so a delay or loops set on the tween afterwards don't move the end.
        end = Math.Max(end, at + tween.Total);
        Length = end;
        return this;
    }

    Sequence Put(Action call, double at)
    {
        steps.Add(new Step(at, null, call));
        // `lastStart` stays, so a Join after a call still goes with the tween or interval before
        // it.
        end = Math.Max(end, at);
        Length = end;
        return this;
    }

    protected override void Capture()
    {
        // List.Sort isn't stable; Number keeps steps of the same moment in the order in which they
        // were added.
        steps.Sort(static (a, b) => a.At != b.At ? a.At.CompareTo(b.At) : a.Number.CompareTo(b.Number));
        // Below 0, so that a call at 0 still counts as ahead.
        place = -1;
    }

    protected override void Show(double part, bool callbacks)
    {
        var time = part * Length;
        if (time >= place)
            foreach (var step in steps)
            {
                if (step.At > time + 1e-6) break;
                step.Forward(time, place, callbacks);
                // A callback may have killed the sequence, and its tweens with it.
                if (!IsActive) return;
            }
        else
            for (var i = steps.Count - 1; i >= 0; i--) steps[i].Back(time, place);
        place = time;
    }

    protected override void Ended()
    {
        foreach (var step in steps) step.Tween?.Kill();
    }

    protected override void Rewind()
    {
        place = -1;
        foreach (var step in steps) step.Tween?.Again();
    }

    sealed class Step(double at, Tween? tween, Action? call)
    {
        static long made;
        public readonly double At = at;
        public readonly long Number = Interlocked.Increment(ref made);
        public readonly Tween? Tween = tween;

        public void Forward(double time, double before, bool callbacks)
        {
            if (call != null)
            {
                // Going from 10 to 20 skips a call at 10, which was reached before, and runs those
                // at 15 and 20.
                if (At > before && callbacks) World.Guard(call);
            }
            else if (!Tween!.Resting) Tween.Seek(time - At, callbacks);
        }

        /// <summary>The way back shows the states in reverse; calls don't run again.</summary>
        public void Back(double time, double before)
        {
            if (Tween == null || At > before) return;
            // Without this the step would stay at rest, and Forward would pass over it on the next
            // way there.
            if (Tween.Resting) Tween.Again();
            // A step that starts after `time` goes back to its own start: at 30, one placed at 60
            // seeks 0, not -30.
            Tween.Seek(Math.Max(0, time - At), false);
        }
    }
}
