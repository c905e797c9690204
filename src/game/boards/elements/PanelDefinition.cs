using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The rules of one kind of panel. All panels of that kind share this object.</summary>
public abstract class PanelDefinition : Component
{
    /// <summary>The panel's entry in `Kinds`.</summary>
    public PanelKind Kind { get; private set; } = null!;

    /// <summary>Whether the panel is seen in front of the piece.</summary>
    public bool isFront;

    /// <summary>Whether the panel is seen around the piece, which is therefore smaller.</summary>
    public bool isAround;
    public bool hasNoSkin;

    /// <summary>Whether the plain floor shows behind the panel.</summary>
    public bool hasDefaultPanel;
    public int destroyScore;

    /// <summary>Whether the panel has a colour of its own.</summary>
    public bool hasColor;

    /// <summary>Whether pieces fall past the panel.</summary>
    public bool isPassed;

    /// <summary>Whether the panel holds its piece in place, as cages and chains do.</summary>
    public bool isHolding;

    /// <summary>Template names: one per layer, the last layer first; by colour or group for some kinds.</summary>
    public string[] skin = [];

    internal void Take(PanelKind kind)
    {
        Kind = kind;
        (isFront, isAround, hasDefaultPanel, hasNoSkin) = (kind.IsInFront, kind.IsAround, kind.HasFloor, kind.Pictures.Length == 0);
        (hasColor, isPassed, isHolding) = (kind.HasColor, kind.IsPassed, kind.IsHolding);
        (skin, destroyScore) = ([.. kind.Views], kind.Score);
    }

    /// <summary>Index in `skin` of the view that the panel shows now.</summary>
    public virtual int SkinOf(BoardPanel bp) => hasColor ? bp.ColorIndex : bp.Durability;

    protected static GameManager GM => GorvUtils.GM;
    public string ClassName => GetType().Name;

    /// <summary>Whether the panel blocks the cell. Most other rules follow from this, unless a kind has its own.</summary>
    public virtual bool IsSolid(BoardPanel bp) => false;
    /// <summary>Whether pieces can fall on through the cell.</summary>
    public virtual bool IsFallable(BoardPanel bp) => !IsSolid(bp);
    /// <summary>Whether the cell can take a piece.</summary>
    public virtual bool IsFillable(BoardPanel bp) => !IsSolid(bp);
    public virtual bool IsMatchable(BoardPanel bp) => !IsSolid(bp);
    /// <summary>Whether the cell below may take the piece.</summary>
    public virtual bool IsStealable(BoardPanel bp) => !IsSolid(bp);
    public virtual bool IsSwitchable(BoardPanel bp) => !IsSolid(bp);
    /// <summary>Whether hits damage the panel itself.</summary>
    public virtual bool IsDestroyable(BoardPanel bp) => false;
    /// <summary>Whether matches in a neighbouring cell hit the panel.</summary>
    public virtual bool IsSplashHitable(BoardPanel bp) => false;
    /// <summary>Whether a match of this colour in a neighbouring cell can hit the panel. `IsSplashHitable` must be true as well.</summary>
    public virtual bool IsSplashHitableBy(BoardPanel bp, int color) => true;
    /// <summary>Whether each hit takes a layer.</summary>
    public virtual bool WearsOut => true;
    /// <summary>Whether hits destroy the piece in the cell.</summary>
    public virtual bool IsDestroyablePiece(BoardPanel bp) => !IsSolid(bp);

    protected virtual void OnPanelCreate(BoardPanel bp) { }
    protected virtual void OnPanelDestroy(BoardPanel bp) { }
    public virtual void OnPanelClicked(BoardPanel bp) { }
    protected virtual void OnHit(BoardPanel bp) { }

    /// <summary>Shows the effect of a hit. Returns the seconds after which the panel itself changes.</summary>
    public virtual float ShowHitEffect(BoardPanel bp, int matchColor) => 0;
    public virtual object? ConvertToPanelInfo(string data) => null;

    public void FireOnPanelCreate(BoardPanel bp) => OnPanelCreate(bp);
    public void FireOnPanelDestroy(BoardPanel bp) => OnPanelDestroy(bp);
    public void FireOnHit(BoardPanel bp) => OnHit(bp);

    protected static int Count<T>(BoardPanel? except = null) where T : PanelDefinition =>
        GM.Boards.Count(b => b.PND is T && b.Panel != except);
}

/// <summary>An ordinary cell.</summary>
public class BasicPanel : PanelDefinition;

/// <summary>Plain floor at the ids that no kind has.</summary>
public sealed class DummyPanel : BasicPanel;
