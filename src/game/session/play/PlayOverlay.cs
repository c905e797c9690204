using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Plane = Glintmoor.Engine.Ui.Plane;

namespace Glintmoor.Game.Session.Play;

/// <summary>What stands around the board: moves, goals, score, boosters and the pause button.</summary>
public sealed partial class PlayOverlay : OverlayHandler, IBoardDisplay
{
    const int FlightOrder = 500;
    static GameManager GM => GorvUtils.GM;

    public required Element root { get; init; }
    public required Element top { get; init; }
    public required Mission mission { get; init; }
    public required Label levelNumber { get; init; }
    public required ScoreProgressUi score { get; init; }
    public required TimeOrMove moves { get; init; }
    public required Element tapToSkip { get; init; }
    public required Element effects { get; init; }
    public required Button pauseButton { get; init; }
    public required Button coinButton { get; init; }
    public required ItemButton[] itemToggleButtons { get; init; }
    public required Plane curtain { get; init; }
    public required Element itemTextRoot { get; init; }
    public required Label itemText { get; init; }
    public required Glint host { get; init; }

    public static PlayOverlay? Instance =>
        World.Current.Get<State>().Instance.OrNone() is { } overlay && overlay.Object.Active ? overlay : null;

    protected override void OnWake()
    {
        World.Get<State>().Instance ??= this;
        pauseButton.Clicked = OnClickPause;
        coinButton.Clicked = OnClickCoin;
        PopupEvent.OnWillEnter += PopupsChanged;
        PopupEvent.OnDidLeave += PopupsChanged;
    }

    protected override void OnDestroy()
    {
        if (World.Get<State>().Instance == this) World.Get<State>().Instance = null;
        PopupEvent.OnWillEnter -= PopupsChanged;
        PopupEvent.OnDidLeave -= PopupsChanged;
    }

    void PopupsChanged()
    {
        root.IsInteractable = PopupManager.CurrentPopup == null;
        OnUpdate();
    }

    bool givesWay;

    /// <summary>Hides the overlay's top while a popup shows the player's coins in the same place.</summary>
    protected override void OnUpdate()
    {
        // The goals are met, though the last jewels may still be falling.
        if (host.Mood == GlintMood.Worried && GM.IsClearedLevel()) host.Mood = GlintMood.Happy;
        var hasCoins = MasterOverlay.Instance is { content.IsActive: true };
        if (hasCoins == givesWay) return;
        givesWay = hasCoins;
        Tweens.Current.KillTarget(top);
        top.FadeTo(hasCoins ? 0 : 1, .12);
    }

    public override void OnWillEnter(object? param)
    {
        GM.Display = this;
        GorvRelay.OnClickPanel += OnClickPanel;
        GorvRelay.OnPlayerMove += Disarm;
        GorvRelay.OnGameOver += OnGameOver;
        GorvRelay.OnStartBonus += OnStartBonus;
        Follow();
        Wallet.itemChangedCallback += OnItemChanged;
        foreach (var button in itemToggleButtons) button.freeLabel.Active = false;
        PopupsChanged();
        UpdateItems();
    }

    public override void OnWillLeave()
    {
        GM.Display = null;
        GorvRelay.OnClickPanel -= OnClickPanel;
        GorvRelay.OnPlayerMove -= Disarm;
        GorvRelay.OnGameOver -= OnGameOver;
        GorvRelay.OnStartBonus -= OnStartBonus;
        Unfollow();
        Wallet.itemChangedCallback -= OnItemChanged;
        ResetToggleItem();
        mission.DeleteEvent();
        freeItemType = infiniteItemType = GAME_ITEM.NONE;
    }

    // Once the goals are met, the counts stay: boosters that the win has brought are only shown when its chest opens.
    void OnItemChanged(InventoryItem item, int change)
    {
        if (!GM.IsClearedLevel()) UpdateItems();
    }

    void OnGameOver(bool isWin, int grade, int points)
    {
        Disarm();
        host.Mood = isWin ? GlintMood.Happy : GlintMood.Sad;
        if (!isWin) moves.textMesh.PunchRotation(14, .8, 10);
    }

    public void OnGameReady(int number)
    {
        levelNumber.Text = PlayPage.Mode switch
        {
            _ when PhasedRun.Played is { } run => run.Place.ToString(),
            GameMode.Master => $"Master {MasterData.LevelIndex + 1}",
            _ => $"Stage {number}",
        };
        underway.Clear();
        SilenceWords();
        mission.UpdateMission(false, PlayPage.Mode);
        score.OnGameReady();
        moves.OnGameReady();
        ArrangeItemButtons();
        ShowCheats();
        SetTapToSkip(IsBonusSkipped = false);
        host.Mood = GlintMood.Calm;
    }

    // ---- Bonus time ----

    // Lets the player skip the bonus, except in the first level.
    void OnStartBonus()
    {
        if (GM.CurrentLevel is { GlobalIndex: > 1 }) SetTapToSkip(true);
    }

    /// <summary>True once the player has skipped the bonus.</summary>
    public bool IsBonusSkipped { get; private set; }

    public void SetTapToSkip(bool isOn)
    {
        tapToSkip.Active = isOn;
        if (isOn && cheatBtns != null) cheatBtns.Active = false;
    }

    internal void OnClickTapToSkip()
    {
        if (!tapToSkip.Active) return;
        VoskSoundHelper.Play("button_click");
        SetTapToSkip(false);
        IsBonusSkipped = true;
        GM.StopBonusTime();
    }

    public void OnStartClearRibbon()
    {
        if (VoskSoundHelper.IsPlaying(PlayPage.bgmName)) VoskSoundHelper.StopBGM(0, useFade: true);
        Disarm();
        host.Mood = GlintMood.Happy;
        SilenceWords();
        Pool.GetItem<ClearRibbon>("ClearRibbonEffect", effects)?.ShowClearRibbon();
    }

    public void ShowBonusMove(Vector2 position) =>
        EffectManager.ShowComet(Cameras.Main.ToWorldPoint(moves.textMesh.WorldPosition), position);

    public void PlayShuffleText()
    {
        SilenceWords();
        Pool.GetItem<WordText>("WordText", effects)?.ShowWord(WordText.WORD_TYPE.SHUFFLE);
    }

    // Removes a word of praise that would stand where another word has to be shown.
    static void SilenceWords()
    {
        foreach (var word in Pool.GetUsingItems("WordText")) Pool.AbandonImmediate(word);
    }

    // ---- Goals on their way ----

    readonly Dictionary<string, Queue<Action>> underway = [];

    /// <summary>
    /// Lets an icon fly in an arc from its cell to its goal's slot. Icons may overtake one another, but `arrived` is always called
    /// in the order in which they started.
    /// </summary>
    public void AnimateGainMissionItem(SceneObject icon, string goalKey, Action arrived)
    {
        if (mission.GetTargetInfo(goalKey) is not { } slot)
        {
            Pool.Abandon(icon);
            arrived();
            return;
        }
        if (!underway.TryGetValue(goalKey, out var counts)) underway[goalKey] = counts = [];
        counts.Enqueue(arrived);
        var chance = World.Effects;
        var (from, full) = (icon.WorldPosition, icon.Scale);
        var to = Cameras.Main.ToWorldPoint(slot.IconTransform.WorldPosition);
        var side = new Vector2(chance.Range(.4f, 1.2f) * (chance.Range(0, 2) == 0 ? 1 : -1), -chance.Range(.2f, .8f));
        var (delay, seconds) = (chance.Range(0, .1f), chance.Range(.5f, .65f));
        if (icon is Visual visual) visual.Order = FlightOrder;
        icon.Opacity = 1;
        var way = 0f;
        TweenVerbs.Sequence(icon)
            .Insert(delay, TweenVerbs.Value(() => way, t =>
            {
                way = t;
                icon.WorldPosition = (1 - t) * (1 - t) * from + 2 * t * (1 - t) * (from + side * 2) + t * t * to;
            }, 1, seconds).SetEase(Ease.InOutSine))
            .Insert(delay, icon.ScaleTo(full * .65f, .25).SetEase(Ease.OutQuad))
            .OnComplete(() =>
            {
                Pool.Abandon(icon);
                if (counts.TryDequeue(out var oldest)) oldest();
            });
    }

    // ---- Buttons ----

    void OnClickPause()
    {
        if (GM.State == GORV_GAMESTATE.PLAY && PageManager.CurrentPage is PlayPage page && !PopupManager.IsChanging) page.ShowPausePopup();
    }

    sealed class State { public PlayOverlay? Instance; }
}
