/*
 * Turns an event's name into the settings of its weather. Each case starts from the shared values
 * of `Air` and overrides speeds, angles and sway. Without a drift picture there is no weather at
 * all, while an unlisted name still gets the slow, long-lived default.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Season;

/// <summary>The particles that drift over the moor during an event, such as snow.</summary>
static class SeasonWeather
{
    public static ParticleStyle? Of(string season, Sprite? drift) => drift == null ? null : season switch
    {
        "Frost" or "Yule" => Air(drift, 17) with
        {
            Speed = (40, 70), Angle = (265, 275), Spin = (-30, 30),
            Sway = new(12, 0), SwaySeconds = 5,
        },
        "Blossom" => Air(drift, 13) with
        {
            Speed = (30, 56), Angle = (225, 285), Spin = (-110, 110),
            Sway = new(34, 7), SwaySeconds = 4.5f,
        },
        "Harvest" => Air(drift, 13) with
        {
            Speed = (10, 26), Angle = (-15, 40), Turn = (-18, 18), Spin = (-3, 3),
            Sway = new(10, 30), SwaySeconds = 7,
        },
        _ => Air(drift, 2.2f) with
        {
            Speed = (12, 25), Angle = (84, 96), Turn = (-5, 5), Spin = (0, 0),
            Sway = new(6, 0), SwaySeconds = 8, Life = (12, 18),
        },
    };

    /// <summary>
    /// Sizes follow the sprite's longer side, so a picture of 40 by 30 gives particles from 14 to
    /// 44.
    /// </summary>
    static ParticleStyle Air(Sprite drift, float rate) => new()
    {
        Sprites = [drift],
        Rate = rate, Life = (7, 12), EndSize = 1, FadesIn = .12f, FadesFrom = .85f,
        Size = (.35f * MathF.Max(drift.Size.X, drift.Size.Y), 1.1f * MathF.Max(drift.Size.X, drift.Size.Y)),
    };
}
