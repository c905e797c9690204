using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The view of a piece.</summary>
public class Block : Recycler
{
    internal void Follow(Point point) => Object.Get<PieceTracker>()?.Follow(point);

    /// <summary>Called when the piece is leaving the board and a copy comes in elsewhere. From now on only the copy is counted.</summary>
    internal virtual void HandOver() { }

    public override void Reset()
    {
        Object.Opacity = 1;
        Object.Rotation = 0;
        if (Object is Visual view) view.IsShown = true;
        base.Reset();
    }

    public override void Release()
    {
        if (Object.HasRunningTweens) Tweens.Current.KillTarget(Object);
        base.Release();
    }
}

/// <summary>A view that counts how many of its kind are on the board.</summary>
public abstract class CountingBlock<T> : Block where T : CountingBlock<T>
{
    sealed class Counter { public int Value, Told; }

    bool isCounted;

    public static int TotalCount => World.Current.Get<Counter>().Value;

    protected override void OnEnable() => Count(1);

    protected override void OnDisable()
    {
        if (isCounted) Count(-1);
    }

    internal override void HandOver()
    {
        if (isCounted) World.Get<Counter>().Value--;
        isCounted = false;
    }

    void Count(int by)
    {
        isCounted = by > 0;
        var counter = World.Get<Counter>();
        counter.Value += by;
        if (counter.Value == counter.Told) return;
        counter.Told = counter.Value;
        Changed();
    }

    protected virtual void Changed() { }
}

public sealed class Helm : CountingBlock<Helm>;

public sealed class IcePop : CountingBlock<IcePop>;

public sealed class Jollyfish : CountingBlock<Jollyfish>;

public sealed class Penguin : CountingBlock<Penguin>;

public sealed class Mystery : CountingBlock<Mystery>
{
    protected override void Changed() => GorvRelay.onChangeRemainMystery(TotalCount);
}

/// <summary>A time bomb's view, with the number of moves that are left. From 5 on, a warning blinks.</summary>
public sealed class TimeBomb : CountingBlock<TimeBomb>
{
    const int warnsFrom = 5;
    Label? timeText;
    Picture? warning;
    int fallBackTime = 9;

    protected override void OnWake()
    {
        timeText = Object.Find("Time") as Label;
        warning = Object.Find("WariningCircle") as Picture;
    }

    public int FallBackTime
    {
        get => fallBackTime;
        set
        {
            fallBackTime = value;
            if (timeText != null) timeText.Text = Math.Max(0, value).ToString(System.Globalization.CultureInfo.InvariantCulture);
            AnimateWarning(value <= warnsFrom);
            if (value <= warnsFrom) AnimationBombDanger();
        }
    }

    protected override void OnEnable()
    {
        GorvRelay.OnPlayerMove += OnPlayerMove;
        base.OnEnable();
    }

    protected override void OnDisable()
    {
        GorvRelay.OnPlayerMove -= OnPlayerMove;
        AnimateWarning(false);
        base.OnDisable();
    }

    protected override void Changed() => GorvRelay.onChangeRemainTimeBomb(TotalCount);

    void OnPlayerMove() => FallBackTime--;

    void AnimateWarning(bool isOn)
    {
        if (warning == null || warning.Active == isOn) return;
        warning.Active = isOn;
        Tweens.Current.KillTarget(warning);
        if (!isOn) return;
        warning.Opacity = .15f;
        warning.FadeTo(1, .5).SetLoops(-1, LoopKind.BackAndForth);
    }

    // Lets the bomb swell for a moment.
    void AnimationBombDanger()
    {
        if (!World.IsWatched || GorvUtils.GM[Object.Get<PieceTracker>()!.PT]?.Piece is not { Swell: 1 } piece || piece.GO != Object) return;
        TweenVerbs.Value(() => piece.Swell, Show, 1.2f, .5, Object).SetLoops(2, LoopKind.BackAndForth).OnKill(() => piece.Swell = 1);

        // While its cell isn't stable, a switch may be changing the bomb's size.
        void Show(float swell)
        {
            if (piece.Owner.IsStable) piece.Swell = swell;
        }
    }

    public void SmallExplosion() => Explode("BombExplosion_S");
    public void LargeExplosion() => Explode("BombExplosion_L");

    void Explode(string effect)
    {
        EffectManager.Sparkle(Object.WorldPosition, effect);
        VoskSoundHelper.Play("timebomb_explode");
    }
}
