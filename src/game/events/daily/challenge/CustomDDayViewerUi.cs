using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>Counts down on a label to a date by the device's clock. The label shows days first, and then hours, minutes and seconds.</summary>
public sealed class CustomDDayViewerUi : Component
{
    public sealed record ViewerSetting
    {
        /// <summary>With fewer hours left than this, `LeftTimeFormat` replaces `DaysFormat`.</summary>
        public int DisplayStdHour { get; init; } = 72;
        public Func<TimeSpan, string> DaysFormat { get; init; } = static left => $"{left.Days} Days";
        public Func<TimeSpan, string> LeftTimeFormat { get; init; } = static left =>
            string.Create(CultureInfo.InvariantCulture, $"{(int)left.TotalHours:D2}:{left.Minutes:D2}:{left.Seconds:D2}");
    }

    long last;
    bool canCallback = true;

    public required Label text { get; init; }
    public ViewerSetting Setting { get; set; } = new();

    /// <summary>Called once each time that `DueDate` is reached.</summary>
    public Action? TimerEndCallback { get; set; }
    public DateTime DueDate { get; set; } = DateTime.UnixEpoch;
    public double LeftSeconds { get; private set; }

    public void Init(DateTime endDateTime) => DueDate = endDateTime;

    public void Refresh()
    {
        var left = World.Clock.Until(DueDate);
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
