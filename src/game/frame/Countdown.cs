using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>A label that shows how much time is left. While it's visible, it asks the method given to `Show` once a second.</summary>
public sealed class Countdown : Label
{
    Func<TimeSpan>? left;
    bool isRunning;

    // The `RealTime` at which the time left reaches its next full second.
    double next;

    /// <summary>The text when the time is over.</summary>
    public string Ended { get; init; } = "00:00:00";

    /// <summary>True shows seconds, too, for events whose last minutes matter. Otherwise it's days and hours, or hours and minutes.</summary>
    public bool HasSeconds { get; set; }

    /// <summary>Called once when the time has run out. A hidden label calls it when it's visible again.</summary>
    public Action? Finished { get; set; }

    public Countdown(TextStyle style) : base("", style) => Add<Component>(new Second(this));

    /// <summary>Shows the time that `left` returns, or `text` if `left` is null.</summary>
    public void Show(Func<TimeSpan>? left, string text = "")
    {
        (this.left, Text) = (left, text);
        isRunning = Count();
    }

    /// <summary>The label with the icon of a clock before it.</summary>
    public Row WithClock(float top, float size = 32) => new()
    {
        Top = top, Height = 34, Spacing = 8,
        Children = [new Image("icon-clock") { Width = size, Height = size, TakesTouch = false }, this],
    };

    /// <summary>The label with the icon of a clock before it, on a plate.</summary>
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

    // Updates the text. Returns whether there's time left.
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
