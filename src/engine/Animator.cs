namespace Glintmoor.Engine;

/// <summary>
/// Plays an object's motions by name. A motion builds its tweens when it starts; one that ends leaves the object
/// as it stands, and a playing one gives way to the next.
/// </summary>
public sealed class Animator : Component
{
    readonly Dictionary<string, Func<Tween?>> states = [];
    Tween? running;

    /// <summary>The state that's on when the object appears.</summary>
    public string? Default { get; init; }

    /// <summary>The last state played, until its motion has ended; then none.</summary>
    public string? Current { get; private set; }

    /// <summary>Seconds that the motion playing now takes, for one loop; 0 when there is none.</summary>
    public double Length => running is { IsActive: true } ? running.Seconds : 0;

    /// <summary>0 holds the motion where it is.</summary>
    public float Speed { get; set { field = value; if (running != null) running.TimeScale = value; } } = 1;

    public Animator State(string name, Func<Tween?> motion)
    {
        states[name] = motion;
        return this;
    }

    public bool Has(string name) => states.ContainsKey(name);

    public void Play(string name)
    {
        running?.Kill();
        running = null;
        if (!states.TryGetValue(name, out var motion))
        {
            Log.Error($"'{Object}' has no motion '{name}'.");
            return;
        }
        Current = name;
        running = motion();
        if (running == null) return;
        running.TimeScale = Speed;
        running.OnKill(() =>
        {
            if (Current == name) Current = null;
        });
    }

    /// <summary>Completes once no motion plays any more.</summary>
    public Task Finished() => Wait.Until(() => running is not { IsActive: true });

    protected override void OnEnable()
    {
        if (Default != null) Play(Default);
    }

    protected override void OnDisable() => running?.Kill();
}
