using System.Globalization;

namespace Glintmoor.Services.Leagues;

/// <summary>Two weeks of the league, counted from its first.</summary>
public readonly record struct LeagueSeason(int Number)
{
    static readonly DateTimeOffset first = DateTimeOffset.FromUnixTimeMilliseconds(1636358400000);
    static readonly TimeSpan length = TimeSpan.FromDays(14);

    public static LeagueSeason At(DateTimeOffset time) => new((int)Math.Floor((time - first) / length));
    public static LeagueSeason? Find(string? id) =>
        int.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? new(number) : null;

    public string Id => Number.ToString(CultureInfo.InvariantCulture);
    public DateTimeOffset Start => first + Number * length;

    /// <summary>The last moment that still belongs to the season.</summary>
    public DateTimeOffset End => Start + length - TimeSpan.FromMilliseconds(1);
    public bool IsOver(DateTimeOffset at) => at > End;
}
