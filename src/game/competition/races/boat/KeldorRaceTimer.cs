/*
 * Draws a plate with a clock and the time left until a given moment. The setters store the end and
 * rewrite the text at once; after that EachSecond calls UpdateTimerText when a new second begins.
 * cachedTimeSpan holds the remaining time last written, and decides both whether the text must
 * change and whether the end has just been reached.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>Counts down to the end of a race: days, and on the last day every second.</summary>
public class KeldorRaceTimer : Element
{
    readonly Label timerText;
    DateTime finishDateTime = World.Current.Clock.Now.UtcDateTime;
    TimeSpan cachedTimeSpan;
    string finishText = "Finished";

    public event Action? OnTimerFinished;

    public KeldorRaceTimer(TextStyle? style = null)
    {
        (Width, Height) = (164, 44);
        Add(new Image("name-plate") { Stretch = true, TakesTouch = false });
        Add(new Row
        {
            Stretch = true, Spacing = 8,
            Children =
            [
                new Image("icon-clock") { Width = 28, Height = 28, TakesTouch = false },
                timerText = new Label("", style ?? TextStyle.Number.At(24)),
            ],
        });
        Add<Component>(new EachSecond(this));
    }

    public string Text => timerText.Text;

    /// <summary>Takes a time in UTC. The text is updated at once, or "Finished" would flash first.</summary>
    public void SetFinishTime(DateTime dateTime)
    {
        (finishDateTime, cachedTimeSpan) = (dateTime, TimeSpan.Zero);
        // The cached time was set to zero first, so the early return for an unchanged day can't
        // keep the old text.
        UpdateTimerText();
    }

    public void SetRemainTime(TimeSpan timeSpan) => SetFinishTime(ClientTime.GetClientTime(false) + timeSpan);
    public void SetFinishText(string text) => finishText = text;

    public static string TimeFormatFunc(TimeSpan timeSpan) =>
        timeSpan.Days switch { >= 2 => "d' Days'", 1 => "d' Day'", _ => @"hh\:mm\:ss" };

    public void UpdateTimerText()
    {
        var (remaining, before) = (finishDateTime - ClientTime.GetClientTime(false), cachedTimeSpan);
        // With 2 days and 5 hours left, then 4 hours, the text stays "2 Days". Below one day this
        // doesn't apply, as the seconds must run.
        if (remaining.Days >= 1 && remaining.Days == before.Days) return;
        cachedTimeSpan = remaining;
        timerText.Text = remaining <= TimeSpan.Zero
            ? finishText
            : remaining.ToString(TimeFormatFunc(remaining), CultureInfo.InvariantCulture);
        // Fires on the step from time left to none. A finish time already past when set raises
        // nothing, as the cached time is zero then.
        if (remaining <= TimeSpan.Zero && before > TimeSpan.Zero) OnTimerFinished?.Invoke();
    }

    sealed class EachSecond(KeldorRaceTimer timer) : Component
    {
        long last;

        protected override void OnEnable()
        {
            timer.cachedTimeSpan = TimeSpan.Zero;
            timer.UpdateTimerText();
        }

        protected override void OnUpdate()
        {
            // Cut to whole seconds, so updates within the same second are skipped.
            var now = (long)World.Clock.RealTime;
            if (now == last) return;
            last = now;
            timer.UpdateTimerText();
        }
    }
}
