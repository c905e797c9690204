using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// Counts down on a label to a date of the device's clock: far from it in days, then in hours.
public sealed class CustomDDayViewerUi : Component
{
    public sealed record ViewerSetting
    {
        /// Below so many hours they are counted themselves.
        public int DisplayStdHour { get; init; } = 72;
        public Func<TimeSpan, string> DaysFormat { get; init; } = static left => $"{left.Days} Days";
        public Func<TimeSpan, string> LeftTimeFormat { get; init; } = static left =>
            string.Create(CultureInfo.InvariantCulture, $"{(int)left.TotalHours:D2}:{left.Minutes:D2}:{left.Seconds:D2}");
    }

    long last;
    bool canCallback = true;

    public required Label text { get; init; }
    public ViewerSetting Setting { get; set; } = new();

    /// Told once each time the date comes.
    public Action? TimerEndCallback { get; set; }
    public DateTime DueDate { get; set; } = DateTime.UnixEpoch;
    public double LeftSeconds { get; private set; }

    public void Init(DateTime endDateTime) => DueDate = endDateTime;

    public void Refresh()
    {
        var left = DueDate - ChallengeManager.Now;
        LeftSeconds = left.TotalSeconds;
        var isOver = LeftSeconds < 1;
        text.Text = isOver ? "00:00:00"
            : left.TotalHours < Setting.DisplayStdHour ? Setting.LeftTimeFormat(left)
            : Setting.DaysFormat(left);
        var isNews = isOver && canCallback;
        canCallback = !isOver;
        if (isNews) TimerEndCallback?.Invoke();
    }

    protected override void OnEnable() => Refresh();

    protected override void OnUpdate()
    {
        var now = (long)World.Clock.RealTime;
        if (now == last) return;
        last = now;
        Refresh();
    }
}
