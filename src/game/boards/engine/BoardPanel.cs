using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>The surface of one cell: its kind, how many hits it still takes, and its views behind and in front of the piece.</summary>
public sealed class BoardPanel
{
    public enum TYPE { DEFAULT, BACK, FRONT }

    readonly SceneObject?[] views = new SceneObject?[3];
    Board owner;
    PanelDefinition? pnd;
    int durability = -1, colorIndex = -1;

    public BoardPanel(Board cell, PanelDefinition kind, int durability, object? info, int colorIndex)
    {
        owner = cell;
        Reset(kind, durability, info, colorIndex);
    }

    static GameManager GM => GorvUtils.GM;

    /// <summary>Whether the lamp is lit. Only a `LampPanel` uses it.</summary>
    public bool lampOn { get; set; }
    public object? info { get; set; }

    public Board Owner
    {
        get => owner;
        set
        {
            if (owner == value) return;
            owner = value;
            UpdateTracker();
        }
    }

    public PanelDefinition? PND
    {
        get => pnd;
        set
        {
            if (pnd == value) return;
            pnd?.FireOnPanelDestroy(this);
            pnd = value;
            ChangePanel();
            pnd?.FireOnPanelCreate(this);
        }
    }

    /// <summary>Hits that the panel still takes after the next one; -1 when it's used up.</summary>
    public int Durability { get => durability; set => durability = Math.Max(value, -1); }
    public int ColorIndex { get => colorIndex; set => colorIndex = Math.Max(value, -1); }

    public SceneObject? this[TYPE layer] { get => views[(int)layer]; set => views[(int)layer] = value; }

    /// <summary>The view of the panel's kind, behind or in front of the piece; null for plain floor.</summary>
    public SceneObject? GO => this[TYPE.BACK] ?? this[TYPE.FRONT];

    public void Reset(PanelDefinition kind, int newDurability, object? newInfo, int newColorIndex)
    {
        if (!kind.hasNoSkin && kind is not LampPanel) newDurability = Math.Clamp(newDurability, 0, Math.Max(0, kind.skin.Length - 1));
        pnd = kind;
        durability = newDurability;
        info = newInfo;
        colorIndex = newColorIndex;
        ChangePanel();
    }

    public bool IsSolid() => pnd!.IsSolid(this);
    public bool IsFallable() => pnd!.IsFallable(this);
    public bool IsFillable() => pnd!.IsFillable(this);
    public bool IsMatchable() => pnd!.IsMatchable(this);
    public bool IsStealable() => pnd!.IsStealable(this);
    public bool IsSwitchable() => pnd!.IsSwitchable(this);
    public bool IsDestroyable() => pnd!.IsDestroyable(this);
    public bool IsSplashHitable() => pnd!.IsSplashHitable(this);
    public bool IsDestroyablePiece() => pnd!.IsDestroyablePiece(this);

    // ---- Hits ----

    /// <summary>Hits the panel once. `onComplete` gets true if the panel took the hit. Returns the kind's `destroyScore`, or 0 without a hit.</summary>
    public int Destroy(bool force, int matchColor, Action<bool>? onComplete = null)
    {
        if (pnd == null)
        {
            Debugger.Assert(false, "BoardPanel.Destroy : PanelDefinition is null.");
            onComplete?.Invoke(false);
            return 0;
        }
        if (!force && !IsDestroyable())
        {
            onComplete?.Invoke(false);
            return 0;
        }
        var hit = pnd;
        var wait = hit.ShowHitEffect(this, matchColor);
        hit.FireOnHit(this);
        if (hit.WearsOut) Durability--;
        if (hit is LampPanel && IsAllLampsOn()) wait = 1;
        void Finish()
        {
            if (hit is LampPanel) BreakLampsWhenAllAreOn();
            else
            {
                Invalidate();
                if (pnd.WearsOut && hit.destroyScore > 0) GM.IncreaseScore(hit.destroyScore, owner.PT, 6);
            }
            onComplete?.Invoke(true);
        }
        if (wait > 0) GM.Later(wait, Finish);
        else Finish();
        return hit.destroyScore;
    }

    static bool IsAllLampsOn() => GM.Boards.All(b => b.PND is not LampPanel || b.Panel.lampOn);

    void BreakLampsWhenAllAreOn()
    {
        if (!IsAllLampsOn()) return;
        foreach (var cell in GM.Boards)
        {
            if (cell.PND is not LampPanel) continue;
            EffectManager.ShowEffect(cell.Position, "BrokenLampEffect", .8f);
            cell.Panel.ConvertBasicPanel();
        }
    }

    /// <summary>Shows the damage of the last hit. A panel that's used up becomes plain floor.</summary>
    public void Invalidate()
    {
        if (durability < 0) ConvertBasicPanel();
        else ChangePanel();
    }

    /// <summary>Turns the panel into plain floor and lets the cell be refilled.</summary>
    public void ConvertBasicPanel()
    {
        PND = GM.Basic;
        owner.IsNeedDropCheck = true;
    }

    public void Remove()
    {
        foreach (ref var view in views.AsSpan())
        {
            if (view.Exists()) Pool.AbandonImmediate(view);
            view = null;
        }
    }

    // ---- Views ----

    public void ChangePanel()
    {
        Remove();
        owner.Piece?.Refit();
        if (pnd == null) return;
        if (pnd.hasDefaultPanel) Put(TYPE.DEFAULT, "DefaultPanel", 12);
        if (pnd.hasNoSkin) return;
        if (pnd is LavaCakePlatePanel)
        {
            if ((info as LavaCakePlatePanel.Info)?.Index == 0) PutTree();
            return;
        }
        if (pnd.skin.Length == 0)
        {
            Debugger.Assert(false, "BoardPanel.ChangePanel : PanelDefinition's skin is empty.");
            return;
        }
        var layer = pnd.isFront ? TYPE.FRONT : TYPE.BACK;
        var view = Put(layer, pnd.skin[Math.Clamp(pnd.SkinOf(this), 0, pnd.skin.Length - 1)], pnd.isFront ? -2 : 2, pnd is MagicScrollPanel ? 1.02f : 1);
        if (pnd is LampPanel) pnd.FireOnPanelCreate(this);
        if (view != null) UpdateTracker();
    }

    SceneObject? Put(TYPE layer, string template, float z, float ratio = 1)
    {
        var view = Pool.GetItem(template, GM.CellLayer);
        if (view == null) return null;
        view.Get<PanelTracker>()?.Follow(owner.PT);
        view.Position = owner.LocalPosition;
        view.Z = z;
        GorvUtils.autoScale(view, ratio);
        this[layer] = view;
        Refit();
        view.Get<Panel>()?.UpdatePanel(pnd is BurstCakePanel cake ? cake.Type : info, owner);
        return view;
    }

    /// <summary>Fits the view's size: on a stone it's smaller, so that the stone's rim stays visible.</summary>
    internal void Refit()
    {
        if (pnd is { isAround: true, isFront: false } && this[TYPE.BACK] is { } view) GorvUtils.autoScale(view, owner.HasStone ? .79f : 1);
    }

    // The tree stands over its four cells and belongs to the lower left one.
    void PutTree()
    {
        var view = Pool.GetItem(pnd!.skin[0], GM.CellLayer);
        if (view?.Get<LavaCake>() is not { } tree) return;
        view.Position = owner.LocalPosition + new System.Numerics.Vector2(.51f, .51f) * GameManager.Size;
        view.Z = -.1f;
        GorvUtils.autoScale(view, 2.02f);
        tree.Renew();
        this[TYPE.FRONT] = view;
    }

    void UpdateTracker()
    {
        foreach (var view in views) view?.Get<PanelTracker>()?.Follow(owner.PT);
    }
}
