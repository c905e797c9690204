using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// The rules of one kind of surface.
public abstract class PanelDefinition : Component
{
    /// What the table of kinds tells of it.
    public PanelKind Kind { get; private set; } = null!;

    /// Its view stands in front of the piece.
    public bool isFront;

    /// It is seen around the piece, which is therefore smaller.
    public bool isAround;
    public bool hasNoSkin;

    /// The plain floor shows behind it.
    public bool hasDefaultPanel;
    public int destroyScore;

    /// It has a colour of its own.
    public bool hasColor;

    /// Pieces fall past it.
    public bool isPassed;

    /// It holds its piece fast.
    public bool isHolding;

    /// Template names: one per layer, the last layer first; by colour or group for some kinds.
    public string[] skin = [];

    internal void Take(PanelKind kind)
    {
        Kind = kind;
        (isFront, isAround, hasDefaultPanel, hasNoSkin) = (kind.IsInFront, kind.IsAround, kind.HasFloor, kind.Pictures.Length == 0);
        (hasColor, isPassed, isHolding) = (kind.HasColor, kind.IsPassed, kind.IsHolding);
        (skin, destroyScore) = ([.. kind.Views], kind.Score);
    }

    /// Which of its views it shows.
    public virtual int SkinOf(BoardPanel bp) => hasColor ? bp.ColorIndex : bp.Durability;

    protected static GameManager GM => GorvUtils.GM;
    public string ClassName => GetType().Name;

    /// An obstacle fills the cell.
    public virtual bool IsSolid(BoardPanel bp) => false;
    /// Falling pieces go on through the cell.
    public virtual bool IsFallable(BoardPanel bp) => !IsSolid(bp);
    /// It can take a piece.
    public virtual bool IsFillable(BoardPanel bp) => !IsSolid(bp);
    public virtual bool IsMatchable(BoardPanel bp) => !IsSolid(bp);
    /// The cell below may take its piece.
    public virtual bool IsStealable(BoardPanel bp) => !IsSolid(bp);
    public virtual bool IsSwitchable(BoardPanel bp) => !IsSolid(bp);
    /// Hits reach the surface itself.
    public virtual bool IsDestroyable(BoardPanel bp) => false;
    /// So do those of a match beside it.
    public virtual bool IsSplashHitable(BoardPanel bp) => false;
    /// A match of this colour beside it is one of those.
    public virtual bool IsSplashHitableBy(BoardPanel bp, int color) => true;
    /// Each hit takes a layer.
    public virtual bool WearsOut => true;
    /// A hit destroys the piece on it.
    public virtual bool IsDestroyablePiece(BoardPanel bp) => !IsSolid(bp);

    protected virtual void OnPanelCreate(BoardPanel bp) { }
    protected virtual void OnPanelDestroy(BoardPanel bp) { }
    public virtual void OnPanelClicked(BoardPanel bp) { }
    protected virtual void OnHit(BoardPanel bp) { }

    /// Seconds until the panel shows the hit.
    public virtual float ShowHitEffect(BoardPanel bp, int matchColor) => 0;
    public virtual object? ConvertToPanelInfo(string data) => null;

    public void FireOnPanelCreate(BoardPanel bp) => OnPanelCreate(bp);
    public void FireOnPanelDestroy(BoardPanel bp) => OnPanelDestroy(bp);
    public void FireOnHit(BoardPanel bp) => OnHit(bp);

    protected static int Count<T>(BoardPanel? except = null) where T : PanelDefinition =>
        GM.Boards.Count(b => b.PND is T && b.Panel != except);
}

/// An ordinary cell.
public class BasicPanel : PanelDefinition;

/// Plain floor at the ids that no kind has.
public sealed class DummyPanel : BasicPanel;
