namespace Glintmoor.Game.Monetization;

/// <summary>Something that players can own: how it's called, how it looks and what it is worth, in one row for the whole game.</summary>
public sealed record Goods(string Id, string Title, string Picture, float Worth)
{
    public const string Coin = "coin";

    public static readonly Goods[] All =
    [
        new(Coin, "Coin", "img_coin_m", .028f) { Flying = "coin01" },
        new("hammer", "Hammer", "hammer", .663f),
        new("cross_hammer", "Cross Hammer", "cross_hammer", 1.516f),
        new("rainbow", "Rainbow", "rainbow", 1.706f),
        new("ready_linebreaker", "Line Breaker", "ready_linebreaker", .379f) { Short = "Line", Flying = "line_r", PassWorth = .198f },
        new("ready_bombbreaker", "Bomb Breaker", "ready_bombbreaker", .474f) { Short = "Bomb", Flying = "bomb_g", PassWorth = .264f },
        new("ready_rainbow", "Rainbow", "ready_rainbow", .569f) { PassWorth = .33f },
        new("ready_linebreaker_timer", "Unlimited Line Breaker", "ready_linebreaker_timer", .0063f)
        {
            TimeOf = "ready_linebreaker", LongWorth = .00158f, Flying = "line_r",
        },
        new("ready_bombbreaker_timer", "Unlimited Bomb Breaker", "ready_bombbreaker_timer", .0078f)
        {
            TimeOf = "ready_bombbreaker", LongWorth = .00195f, Flying = "bomb_g",
        },
        new("ready_rainbow_timer", "Unlimited Rainbow", "ready_rainbow_timer", .0095f)
        {
            TimeOf = "ready_rainbow", LongWorth = .00237f, Flying = "ready_rainbow",
        },
        new("eventplay", "Event game", "", 0),
        new("adsfree", "No advertisements", "img_adsfree", 0),
    ];

    /// <summary>Boosters for the start of a level. `Boosters` also has those that are used during a level.</summary>
    public static readonly string[] Ready = ["ready_linebreaker", "ready_bombbreaker", "ready_rainbow"];
    public static readonly string[] Boosters = [.. Ready, "hammer", "cross_hammer", "rainbow"];

    /// <summary>The title where there's little room.</summary>
    public string Short { get => field ?? Title; init; }

    /// <summary>The picture that flies to the top bar.</summary>
    public string Flying { get => field ?? Picture; init; }

    /// <summary>
    /// Set for timed goods: the booster that can be used without limit for as many minutes as the count says. Such goods never stay
    /// in the wallet.
    /// </summary>
    public string? TimeOf { get; init; }

    /// <summary>For the statistics: what a minute is worth if the time is an hour or more. `PassWorth` is for five minutes from the season pass.</summary>
    public float LongWorth { get => field > 0 ? field : Worth; init; }
    public float PassWorth { get; init; }

    public static Goods? Find(string? id) => Array.Find(All, g => g.Id == id);
    public static Goods Of(string id) => Find(id) ?? new(id, id, id, 0);

    /// <summary>The picture for an amount. For coins it's a heap that grows with their number.</summary>
    public string PictureOf(int count) => Id != Coin ? Picture : count < 100 ? "img_coin_s" : count < 200 ? Picture : "img_coin_l";
}

/// <summary>A number of goods of one kind.</summary>
public readonly record struct Amount(string Id, int Count)
{
    public static implicit operator Amount((string Id, int Count) pair) => new(pair.Id, pair.Count);
}
