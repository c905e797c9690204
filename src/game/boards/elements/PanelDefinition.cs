using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// The rules of one kind of panel. All panels of that kind share this object.
public abstract class PanelDefinition : Component
{
    /// Its entry in `Kinds`.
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

    /// It holds its piece in place, as cages and chains do.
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

    /// Index in `skin` of the view that the panel shows now.
    public virtual int SkinOf(BoardPanel bp) => hasColor ? bp.ColorIndex : bp.Durability;

    protected static GameManager GM => GorvUtils.GM;
    public string ClassName => GetType().Name;

    /// Whether it blocks the cell. Most other rules follow from this, unless a kind has its own.
    public virtual bool IsSolid(BoardPanel bp) => false;
    /// Whether pieces can fall on through the cell.
    public virtual bool IsFallable(BoardPanel bp) => !IsSolid(bp);
    /// Whether the cell can take a piece.
    public virtual bool IsFillable(BoardPanel bp) => !IsSolid(bp);
    public virtual bool IsMatchable(BoardPanel bp) => !IsSolid(bp);
    /// Whether the cell below may take the piece.
    public virtual bool IsStealable(BoardPanel bp) => !IsSolid(bp);
    public virtual bool IsSwitchable(BoardPanel bp) => !IsSolid(bp);
    /// Whether hits damage the panel itself.
    public virtual bool IsDestroyable(BoardPanel bp) => false;
    /// Whether matches in a neighbouring cell hit the panel.
    public virtual bool IsSplashHitable(BoardPanel bp) => false;
    /// Whether a match of this colour in a neighbouring cell can hit the panel. `IsSplashHitable` must be true as well.
    public virtual bool IsSplashHitableBy(BoardPanel bp, int color) => true;
    /// Whether each hit takes a layer.
    public virtual bool WearsOut => true;
    /// Whether hits destroy the piece in the cell.
    public virtual bool IsDestroyablePiece(BoardPanel bp) => !IsSolid(bp);

    protected virtual void OnPanelCreate(BoardPanel bp) { }
    protected virtual void OnPanelDestroy(BoardPanel bp) { }
    public virtual void OnPanelClicked(BoardPanel bp) { }
    protected virtual void OnHit(BoardPanel bp) { }

    /// Shows the effect of a hit. Returns the seconds after which the panel itself changes.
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
