using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>Positions on the lake, in stage units from the left and from the top.</summary>
static class RaceLake
{
    public const float Own = 152, Other = 114, Start = 130, Goal = 480, Ashore = 526, GoalLine = 492;
    const float First = 300;

    public static Vector2 At(float x, float y) => new(x - 320, 568 - y);

    public static float Top(int lane) => lane == 0 ? First : First + Own + (lane - 1) * Other;
    public static float Height(int lane) => lane == 0 ? Own : Other;

    /// <summary>The waterline on which a lane's boat lies.</summary>
    public static float Water(int lane) => Top(lane) + (lane == 0 ? 108 : 80);

    /// <summary>Where a boat's bow is after `score` levels.</summary>
    public static float Bow(int score, int maxScore) =>
        score >= maxScore ? Ashore : Start + (Goal - Start) / Math.Max(1, maxScore - 1) * score;

    /// <summary>The water by night, never still: light comes and goes on it, most of it under the moon.</summary>
    public static Element Scenery() => new()
    {
        Width = 640, Height = 1136,
        Children =
        [
            new Image("bg-race"),
            Glimmer(26, new(230, 470), (34, 92), .5f).At(-106, 8), Glimmer(12, new(1220, 580), (26, 70), .2f).At(-523, -42),
            new Particles(new ParticleStyle
            {
                Sprites = [Sprites.Find("fx-spark")],
                Rate = 2.2f, Life = (1.2f, 2.4f),
                Speed = (0, 0), Area = new(1900, 120), Spin = (0, 0),
                Size = (10, 26), EndSize = 1, Turn = (0, 0), FadesIn = .5f, FadesFrom = .5f,
            }) { Position = At(320, 85) }.With(new Flowing()),
        ],
    };

    /// <summary>Light on the player's lane, left of the goal line: two equal pictures that fit together, as a wide window shows more than one.</summary>
    public static IEnumerable<Image> OwnLane()
    {
        const float length = 1308;
        for (var i = 0; i < 2; i++)
            yield return new("race-lane-own") { Position = At(GoalLine - (i + .5f) * length, 381), TakesTouch = false };
    }

    /// <summary>Light on the water that comes and goes.</summary>
    public static Particles Glimmer(float rate, Vector2 area, (float, float) size, float strength) => new Particles(new ParticleStyle
    {
        Sprites = [Sprites.Find("race-glimmer")],
        Rate = rate, Life = (1.1f, 2.6f),
        Speed = (3, 16), Angle = (0, 0), Area = area, Spin = (0, 0),
        Size = size, EndSize = 1.25f, Turn = (0, 0), FadesIn = .45f, FadesFrom = .5f, Tint = new Color(.93f, .97f, 1, strength),
    }).With(new Flowing());

    /// <summary>Sets the position, and returns the object.</summary>
    public static T At<T>(this T seen, float x, float y) where T : SceneObject
    {
        seen.Position = new(x, y);
        return seen;
    }

    // Lets the particles look as if they had been there for a while.
    sealed class Flowing : Component
    {
        protected override void OnEnable() => ((Particles)Object).PlayOn();
    }
}
