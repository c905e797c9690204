namespace Glintmoor.Services.Chests;

/// <summary>A team's chest lasts from Monday to Sunday, at noon in UTC, when nearly everywhere has the same weekday.</summary>
public readonly record struct Week(int Number)
{
    const string Key = "glintmoor-chest";
    static readonly DateTimeOffset monday = new(2025, 9, 1, 12, 0, 0, TimeSpan.Zero);
    static readonly TimeSpan every = TimeSpan.FromDays(7), length = TimeSpan.FromDays(6);

    /// <summary>The week that holds the moment. From Sunday noon to Monday noon its chest has already ended.</summary>
    public static Week At(DateTimeOffset moment) => new((int)Math.Floor((moment - monday) / every));

    public static Week? Find(string? id) =>
        id?.Split('-') is [.., var number] && int.TryParse(number, out var found) && new Week(found).Id == id ? new(found) : null;

    public DateTimeOffset Start => monday + Number * every;
    public DateTimeOffset End => Start + length;
    public string Id => $"{Key}-{Number}";
}
