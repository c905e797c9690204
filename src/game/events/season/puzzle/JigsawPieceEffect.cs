// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// <summary>The sparks around a piece that was just laid. They start when the object becomes active.</summary>
public sealed class JigsawPieceEffect : Component
{
    public required Particles piecePS { get; init; }

    Particles[] clouds => [.. Object.GetAllInChildren<Particles>()];

    protected override void OnEnable()
    {
        foreach (var cloud in clouds) cloud.Play();
    }

    /// <summary>Hides the effect once its last spark has gone out.</summary>
    public void End() => Flow.Run(this, async () =>
    {
        await Wait.Until(() => !Array.Exists(clouds, static c => c.IsPlaying));
        Object.Active = false;
    });

    /// <summary>Attaches the effect to a piece, whose picture is then among the sparks.</summary>
    public void ApplyPieceSprite(Image piece)
    {
        Object.SetParent(piece);
        (Object.Position, Object.Scale) = (default, System.Numerics.Vector2.One);
        piecePS.Style = piecePS.Style with { Sprites = [piece.Sprite, .. piecePS.Style.Sprites.Skip(1)] };
    }
}
