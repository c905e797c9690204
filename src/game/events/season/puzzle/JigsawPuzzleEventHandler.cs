// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.
using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// <summary>An event with a `JigsawCase`, in which each won level brings a piece. Subclasses say what the event is about, and what it gives.</summary>
public abstract partial class JigsawPuzzleEventHandler : IJigsawPuzzleListener, ILimitedTries
{
    public enum PuzzleState { None, WaitForClear, WaitForNextPage }

    const int HiddenReward = 1;
    const string RestartKey = "JIGSAW_2022";
    const double Glance = .5, Settle = .2;

    /// <summary>A won piece waits to be laid, or a finished page to be turned.</summary>
    public static PuzzleState EventState
    {
        get => World.Current.Get<Shared>().State;
        private set => World.Current.Get<Shared>().State = value;
    }

    // ---- What the event is about ----

    protected abstract Theme PlayTheme { get; }
    protected abstract int UnlockLevel { get; }

    /// <summary>The name of the event's `JigsawCase`. It's also part of most keys under which the event is stored.</summary>
    public abstract string ThemeName { get; }

    /// <summary>The key under which the progress is saved with the player's account.</summary>
    protected abstract string SyncKey { get; }
    public abstract int MaxTryCount { get; }
    protected abstract int RefreshHourPerTry { get; }

    /// <summary>What the first refill of a day costs, and how much more each further one.</summary>
    protected abstract int BaseTryCost { get; }
    protected abstract int IncreaseTryCost { get; }

    /// <summary>How many tries the player can get for videos in a day.</summary>
    protected abstract int MaxAdvertisementTryCount { get; }
    public abstract string TitleAsTotalProgress { get; }

    /// <summary>Whether the level that was just played belongs to the event.</summary>
    protected abstract bool IsEventGameMode { get; }

    /// <summary>The reward for a finished page or, with `isHidden`, what the player finds behind a piece.</summary>
    protected abstract ChestContent GenerateRewardExParameter(bool isHidden, int pageIndex, int pageProgress);
    protected abstract void SendCustomLog();

    public virtual bool CanActivePuzzle => DataManager.Instance.IsInitialized && DataManager.PlayedMaxLevel >= UnlockLevel
        && SeasonManager.Instance is { HasSpecialEvent: true, CurrentSpecialEvent: SeasonEventType.JigsawPuzzle };

    /// <summary>The piece that was won or laid last.</summary>
    public (int Index, int Grade) TargetPieceInfo { get; private set; } = (-1, -1);

    string theme => ThemeName.ToLowerInvariant();
    protected JigsawCase jigsawCase =>
        JigsawPuzzleHelper.GetCase(ThemeName) ?? throw new InvalidDataException($"There is no puzzle '{theme}'.");

    /// <summary>The level to play next. The theme has one for each piece.</summary>
    public Level PlayLevel => PlayTheme.levels[Math.Min(jigsawCase.TotalProgress, PlayTheme.LevelCount - 1)];

    // ---- From season to season ----

    public void Init()
    {
        FennickHelper.OnSuccessDataSync += Load;
        JigsawPuzzleHelper.Initialize(new JigsawPuzzleSystem(new BaseJigsawPuzzleInitializer([ThemeName]), [this]));
        Load();
        if (!SeasonManager.Instance.HasSpecialEvent) return;
        if (SeasonManager.Instance.SpecialSeasonEvent is not { eventType: SeasonEventType.JigsawPuzzle } season) return;
        var (start, end) = (Text(season.GetStartTime()), Text(season.GetEndTime()));
        if (string.IsNullOrWhiteSpace(jigsawCase.SeasonEndDate)) Preferences.Together(() =>
        {
            (jigsawCase.SeasonStartDate, jigsawCase.SeasonEndDate) = (start, end);
            Save();
        });
        // The progress belongs to an earlier season, so the pictures start anew.
        else if (DateTime.TryParse(jigsawCase.SeasonEndDate, CultureInfo.InvariantCulture, out var last) && last < season.GetEndTime())
            Preferences.Together(() =>
            {
                jigsawCase.LoadProgress(new() { SeasonStartDate = start, SeasonEndDate = end });
                Save();
            });
    }

    // The same in every language.
    static string Text(DateTime date) => date.ToString(CultureInfo.InvariantCulture);

    /// <summary>Replaces this device's progress with the account's, if the account has any.</summary>
    public void Load()
    {
        if (Read(DataManager.Config.Get(SyncKey, "")) is not { } saved) return;
        if (string.IsNullOrWhiteSpace(saved.SeasonEndDate) && jigsawCase.IsComplete && Preferences.GetInt(RestartKey) == 0)
        {
            Preferences.SetInt(RestartKey, 1);
            saved = new();
        }
        Preferences.Together(() =>
        {
            jigsawCase.LoadProgress(saved);
            Save();
        });
    }

    JigsawSaveData? Read(string text)
    {
        try { return text.Length == 0 ? null : Json.Read<JigsawSaveData>(text); }
        catch (JsonException e)
        {
            Log.Error($"'{SyncKey}' can't be read: {e.Message}");
            return null;
        }
    }

    public void Save() => DataManager.Config.Set(SyncKey, Json.Write(jigsawCase.SaveData));

    // ---- Winning pieces ----

    /// <summary>Called within the write that saves a win. Does nothing once all pictures are complete.</summary>
    public void OnEndGame(bool isWin)
    {
        if (!isWin || !IsEventGameMode || jigsawCase.IsComplete) return;
        EventState = PuzzleState.WaitForClear;
        JigsawPuzzleHelper.Module.CollectPiece(theme, jigsawCase.CurrentPageIndex);
    }

    public bool IsCollectedPiece { get => Number("_IsCollectedPiece", 0) == 1; private set => Keep("_IsCollectedPiece", value ? 1 : 0); }

    public void OnCollectPiece(int pieceIndex, int grade) => (TargetPieceInfo, IsCollectedPiece) = ((pieceIndex, grade), true);

    public void OnApplyPiece(int pieceIndex, int grade)
    {
        TargetPieceInfo = (pieceIndex, grade);
        Save();
        IsCollectedPiece = false;
    }

    public void OnClearPage() => Save();

    // ---- Laying them ----

    /// <summary>Lays a won piece, gives what it brings, and turns a finished page, all in one write. Then shows it on the screen.</summary>
    public async Task CollectProcessAsync(
        BaseJigsawPuzzleBehaviour behaviour, JigsawPieceEffect effectObject3By3, JigsawPieceEffect effectObject4By4)
    {
        if (!IsCollectedPiece) return;
        var (index, page) = (jigsawCase.CurrentPageIndex, jigsawCase.CurrentPage);
        ChestContent? hidden = null, main = null;
        await Preferences.Together(() =>
        {
            JigsawPuzzleHelper.Module.ApplyPiece(theme);
            if (TargetPieceInfo.Grade == HiddenReward)
                Trade.Give((hidden = GenerateRewardExParameter(true, index, page.CurrentProgress)).rewardItems);
            if (!page.CanClear) return;
            Trade.Give((main = GenerateRewardExParameter(false, index, page.CurrentProgress)).rewardItems);
            JigsawPuzzleHelper.Module.ClearPage(theme);
        });
        var (board, effect) = (behaviour.Boards[index], index == 0 ? effectObject3By3 : effectObject4By4);
        await AnimatePiece(board.GetPiece(TargetPieceInfo.Index), effect);
        await AnimateSlider(behaviour, page);
        if (hidden != null) await RewardGetExPopup.Ask(hidden with { CoinsToCome = main?.rewardItems.Sum(static i => i.coinCount) ?? 0 });
        if (main != null) await GainMainReward(behaviour, page, board, main);
        else behaviour.UpdateProgressSlider();
        EventState = main != null ? PuzzleState.WaitForNextPage : PuzzleState.None;
        effect.End();
    }

    // The piece comes towards the player, falls into place, and sparks fly from it.
    static async Task AnimatePiece(Image targetPiece, JigsawPieceEffect effect)
    {
        await Wait.Seconds(Glance);
        targetPiece.Active = true;
        targetPiece.BringToFront();
        await TweenVerbs.Sequence(targetPiece)
            .Append(targetPiece.ScaleTo(2, .1).SetEase(Ease.OutSine))
            .Append(targetPiece.ScaleTo(1, .6).SetEase(Ease.InCirc));
        effect.Object.Active = false;
        effect.ApplyPieceSprite(targetPiece);
        effect.Object.Active = true;
        VoskSoundHelper.Play("get_puzzle");
    }

    static async Task AnimateSlider(BaseJigsawPuzzleBehaviour behaviour, JigsawPage curPage)
    {
        behaviour.progressTextField.Text = curPage.CurrentProgressText;
        await behaviour.progressSlider.FillTo(curPage.CurrentProgressRatio, Settle);
        await Wait.Seconds(Settle);
    }

    static async Task GainMainReward(BaseJigsawPuzzleBehaviour behaviour, JigsawPage curPage, JigsawBoard curBoard, ChestContent reward)
    {
        behaviour.UpdateProgressSlider(curPage);
        VoskSoundHelper.Play("done_puzzles");
        curBoard.animator.Play("on");
        await curBoard.animator.Finished();
        curBoard.UpdateUI(curPage);
        await Wait.Seconds(Glance);
        await RewardGetExPopup.Ask(reward);
        await Wait.Seconds(1);
    }

    // ---- What is stored by the event's name ----

    int Number(string key, int otherwise) => Preferences.GetInt(ThemeName + key, otherwise);
    void Keep(string key, int value) => Preferences.SetInt(ThemeName + key, value);

    sealed class Shared { public PuzzleState State; }
}
