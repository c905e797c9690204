// No player gets here: no event holds such a puzzle. The one in tests/tour/puzzle shows how it's played.
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// What sparkles where a piece has been laid. It plays as it appears.
public sealed class JigsawPieceEffect : Component
{
    public required Particles piecePS { get; init; }

    Particles[] clouds => [.. Object.GetAllInChildren<Particles>()];

    protected override void OnEnable()
    {
        foreach (var cloud in clouds) cloud.Play();
    }

    /// It goes once the last spark has.
    public void End() => Flow.Run(this, async () =>
    {
        await Wait.Until(() => !Array.Exists(clouds, static c => c.IsPlaying));
        Object.Active = false;
    });

    /// From now on it belongs to that piece, and shows its picture.
    public void ApplyPieceSprite(Image piece)
    {
        Object.SetParent(piece);
        (Object.Position, Object.Scale) = (default, System.Numerics.Vector2.One);
        piecePS.Style = piecePS.Style with { Sprites = [piece.Sprite, .. piecePS.Style.Sprites.Skip(1)] };
    }
}
