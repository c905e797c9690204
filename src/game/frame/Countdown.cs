using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// A line that shows how much time is left, once a second while it's seen. Whose clock counts is up to the one who answers.
public sealed class Countdown : Label
{
    Func<TimeSpan>? left;
    bool isRunning;

    /// The time of the next second: the one that is counted, not this machine's.
    double next;

    /// What stands there when the time is over.
    public string Ended { get; init; } = "00:00:00";

    /// Down to the second: for what is decided at its very end. All else reads in days and hours, or hours and minutes.
    public bool HasSeconds { get; set; }

    /// Told once, as it ends before the player's eyes.
    public Action? Finished { get; set; }

    public Countdown(TextStyle style) : base("", style) => Add<Component>(new Second(this));

    /// Nothing to count leaves the text.
    public void Show(Func<TimeSpan>? left, string text = "")
    {
        (this.left, Text) = (left, text);
        isRunning = Count();
    }

    /// Behind the face of a clock.
    public Row WithClock(float top, float size = 32) => new()
    {
        Top = top, Height = 34, Spacing = 8,
        Children = [new Image("icon-clock") { Width = size, Height = size, TakesTouch = false }, this],
    };

    /// The same on a plate.
    public Row OnPlate(float top, float width) => new()
    {
        Top = top, Width = width, Height = 46, Spacing = 8,
        Children =
        [
            new Image("name-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
            new Image("icon-clock") { Width = 28, Height = 28, TakesTouch = false },
            this,
        ],
    };

    /// Whether there's time left.
    bool Count()
    {
        if (left == null) return false;
        var time = left();
        var rest = time.TotalSeconds % 1;
        next = World.Current.Clock.RealTime + (rest > .001 ? rest : 1);
        Text = time <= TimeSpan.Zero ? Ended
            : HasSeconds ? Exact(time)
            : Format(time);
        return time > TimeSpan.Zero;
    }

    public static string Format(TimeSpan time) =>
        time.ToString(time.Days > 0 ? @"d'd 'h'h'" : @"h'h 'm'm'", CultureInfo.InvariantCulture);

    static string Exact(TimeSpan time) =>
        (time.Days > 0 ? $"{time.Days}D " : "") + time.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);

    void Tick()
    {
        if (!isRunning || Count()) return;
        isRunning = false;
        Finished?.Invoke();
    }

    sealed class Second(Countdown line) : Component
    {
        protected override void OnUpdate()
        {
            if (World.Clock.RealTime >= line.next) line.Tick();
        }
    }
}
