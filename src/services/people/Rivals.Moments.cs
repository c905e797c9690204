/*
 * Turns a count of wins back into a moment, by narrowing it down from a block of `EvenWeeks` weeks
 * to a week, a day and a sitting, until `Wins` reaches the count there.
 */
namespace Glintmoor.Services.People;

public sealed partial class Rivals
{
    /// <summary>When the rival has so many wins, counted from their first day.</summary>
    public DateTimeOffset When(Rival rival, int wins)
    {
        var weeks = wins / rival.WinsPerDay / 7;
        var week = (int)(weeks / EvenWeeks) * EvenWeeks;
        var (end, sum) = (week + EvenWeeks - 1, 0.0);
        for (var w = week; w <= end; w++) sum += WeekWeight(rival, w);
        // Scales the block's weight to the part of it that has passed, then takes off whole weeks
        // until the rest falls within `week`. `end` keeps it inside the block.
        for (sum *= (weeks - week) / EvenWeeks; week < end && sum > WeekWeight(rival, week); week++) sum -= WeekWeight(rival, week);
        var part = Math.Min(1, sum / WeekWeight(rival, week));
        Span<double> weights = stackalloc double[7];
        var left = 0.0;
        for (var d = 0; d < 7; d++) left += weights[d] = DayWeight(rival, week * 7 + d);
        left *= part;
        var day = 0;
        while (day < 6 && left > weights[day]) left -= weights[day++];
        var sittings = Math.Clamp(left / weights[day], 0, 1) * SittingsPerDay;
        var sitting = Math.Min((int)sittings, SittingsPerDay - 1);
        var days = week * 7 + day;
        var at = Beginning.AddDays(days + Start(rival, days, sitting) + (sittings - sitting) * SittingLength - rival.Zone / 24.0);
        // Rounding may make `at` a moment too early.
        while (Wins(rival, at) < wins) at = at.AddSeconds(1);
        return at;
    }
}
