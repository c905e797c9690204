using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// A line that counts down to a time of the player's day, once a second while it's seen.
public sealed class Countdown : Label
{
    Func<DateTime>? end;

    public Countdown(TextStyle style) : base("", style) => Add<Component>(new Second(this));

    /// Nothing to count to leaves the text.
    public void Show(Func<DateTime>? end, string text = "")
    {
        (this.end, Text) = (end, text);
        Count();
    }

    void Count()
    {
        if (end == null) return;
        var left = end() - DatePrefsUtils.GetStandardTime();
        Text = left <= TimeSpan.Zero ? "00:00:00" : (left.Days > 0 ? $"{left.Days}D " : "") + left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
    }

    sealed class Second(Countdown line) : Component
    {
        long last;

        protected override void OnUpdate()
        {
            var now = (long)World.Clock.RealTime;
            if (now == last) return;
            last = now;
            line.Count();
        }
    }
}
