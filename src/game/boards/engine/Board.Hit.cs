using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>What a hit does to a cell: to its piece, its panel or the stone under it.</summary>
public sealed partial class Board
{
    public int Hit(bool isByMatch = false, bool performPower = true, float delay = 0, bool isSplashHit = false, Action? onComplete = null,
        PieceDefinition? hitPD = null, bool isShowEffect = false, int matchColor = -1)
    {
        UnstableCount++;
        var play = GM.Play;
        void Complete()
        {
            onComplete?.Invoke();
            if (play == GM.Play) UnstableCount--;
        }
        if (delay <= 0) return Destroy(isByMatch, performPower, isSplashHit, hitPD, isShowEffect, matchColor, Complete);
        GM.Later(delay, () => Destroy(isByMatch, performPower, isSplashHit, hitPD, isShowEffect, matchColor, Complete));
        return 0;
    }

    /// <summary>Hits the cell because a match lies beside it. Jewels, as all pieces that aren't `isSplashHitable`, take no harm from that.</summary>
    public void SplashHit(int matchColor)
    {
        if (!IsPieceHit || PD!.isSplashHitable) Hit(isSplashHit: true, matchColor: matchColor);
    }

    /// <summary>Whether a direct hit, as by a special piece, would change anything in this cell.</summary>
    public bool FeelsBlow => IsPieceHit ? !PD!.isDestroyableOnlyBeside : PND switch
    {
        MagicScrollPanel or JamJarPanel => true,
        LampPanel => !panel.lampOn,
        LargePanel large => large.IsArmed(panel),
        _ => panel.IsDestroyable() || ShadedDurability >= 0,
    };

    // Whether the next hit goes to the piece, not to the panel or the stone.
    bool IsPieceHit => IsFilled && panel.IsDestroyablePiece() && piece!.IsDestroyable && piece.IsStable;

    int Destroy(
        bool isByMatch, bool performPower, bool isSplashHit, PieceDefinition? hitPD,
        bool isShowEffect, int matchColor, Action complete)
    {
        if (IsPieceHit)
            return DestroyPiece(isByMatch, performPower, isSplashHit, hitPD, isShowEffect, matchColor, complete);
        if (panel.IsDestroyable()) return DestroyPanel(isSplashHit, matchColor, complete);
        if (PND is LargePanel large)
        {
            large.DestroyPanel(panel, complete);
            return large is BurstCakePanel ? 2 : 0;
        }
        complete();
        if (isSplashHit || PND is MagicScrollPanel || ShadedDurability < 0) return 0;
        ShadedDurability--;
        GM.IncreaseScore(GM.backlayersScore, PT, 6);
        IsNeedDropCheck = true;
        return 0;
    }

    int DestroyPiece(
        bool isByMatch, bool performPower, bool isSplashHit, PieceDefinition? hitPD,
        bool isShowEffect, int matchColor, Action complete)
    {
        var pd = piece!.PD!;
        // A piece without a colour of its own passes on the colour of the match beside it.
        var color = pd.isMatchable ? piece.ColorIndex : matchColor;
        if (isSplashHit ? !pd.isSplashHitable : pd.isDestroyableOnlyBeside)
        {
            complete();
            return 0;
        }
        return piece.Destroy(isByMatch, performPower, hitPD, isShowEffect, color, () =>
        {
            IsNeedDropCheck = true;
            // Some pieces leave another one in the cell, as ice does, and that may complete a line.
            if (IsFilled) IsNeedMatchCheck = true;
            pd.FireOnPieceDestroyed(this, color);
            complete();
        });
    }

    int DestroyPanel(bool isSplashHit, int matchColor, Action complete)
    {
        if (isSplashHit && !panel.IsSplashHitable())
        {
            complete();
            return 0;
        }
        return panel.Destroy(false, matchColor, taken =>
        {
            if (taken) IsNeedDropCheck = IsNeedMatchCheck = true;
            complete();
        });
    }

    /// <summary>Removes the piece. Without `force`, its kind's `OnPieceDestroy` is called before.</summary>
    public void RemovePiece(bool force = true, float delay = 0, Action? onComplete = null)
    {
        if (!IsFilled)
        {
            Debugger.Assert(false, "Board.RemovePiece : Board is not filled.");
            onComplete?.Invoke();
            return;
        }
        if (!force) piece!.PD!.FireOnPieceDestroy(piece, false, null);
        UnstableCount++;
        var play = GM.Play;
        var removed = piece;
        piece!.Remove(delay, () =>
        {
            if (play != GM.Play) return;
            if (piece == removed) Piece = null;
            UnstableCount--;
            IsNeedDropCheck = true;
            onComplete?.Invoke();
        });
    }

    /// <summary>Gives the piece another colour or kind while it shrinks and grows again. The caller sets `State` to SWAP; it ends as STABLE.</summary>
    public void ChangeColorPiece(PieceDefinition pd, int colorIndex)
    {
        var view = piece?.GO;
        EffectManager.ShowColorChangeEffect(Position);
        if (view == null)
        {
            State = STATE.STABLE;
            return;
        }
        // A special piece that is new still animates its size.
        Tweens.Current.KillTarget(view);
        GM.Own(view.ScaleTo(.01f, .15)).SetEase(Ease.Linear).OnComplete(() =>
        {
            if (!IsFilled)
            {
                State = STATE.STABLE;
                return;
            }
            piece!.Reset(pd, colorIndex, isColorChanger: true);
            var next = piece.GO!;
            var scale = next.Scale;
            next.Scale = new(.01f);
            GM.Own(next.ScaleTo(scale, .15)).SetEase(Ease.Linear).OnKill(() => (IsNeedMatchCheck, State) = (true, STATE.STABLE));
        });
    }

    /// <summary>Puts smoke (`SnowmanPanel`) into the cell and removes its piece, which stays visible until the smoke has grown over it.</summary>
    public void CreateSnowMan(int durability)
    {
        const float seconds = .5f;
        if (piece?.GO is { } covered)
        {
            // The piece is drawn behind the smoke.
            covered.Z = 3;
            piece.Remove(seconds);
            covered.ScaleTo(covered.Scale / 2, seconds);
            Piece = null;
            IsNeedDropCheck = true;
        }
        VoskSoundHelper.Play("smoke");
        ResetPanel(GM.GetPanelType<SnowmanPanel>(), durability, null, -1);
        var view = panel.GO;
        void Done()
        {
            State = STATE.STABLE;
            PND!.FireOnPanelCreate(panel);
        }
        if (view == null)
        {
            Done();
            return;
        }
        var full = view.Scale;
        view.Scale = full / 4;
        State = STATE.SWAP;
        GM.Own(view.ScaleTo(full, seconds)).SetEase(Ease.OutBack).OnComplete(Done);
    }
}
