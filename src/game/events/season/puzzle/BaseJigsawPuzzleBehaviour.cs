// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// <summary>The picture of a `JigsawPage`: the pieces found so far or, at the end, the whole picture.</summary>
public sealed class JigsawBoard : Component
{
    /// <summary>The pictures of the pieces, by their index.</summary>
    public required Image[] pieceList { get; init; }
    public required Image CompletedImage { get; init; }

    /// <summary>Plays the motion "on" to celebrate the last piece.</summary>
    public required Animator animator { get; init; }

    public Image GetPiece(int index) => pieceList[index];

    public void UpdateUI(JigsawPage page)
    {
        CompletedImage.Active = page.CanClear;
        if (page.CanClear) return;
        for (var i = 0; i < pieceList.Length; i++) pieceList[i].Active = page.UnlockedList.Contains(i);
    }
}

/// <summary>Shows a `JigsawCase` page by page, with a bar for the pieces found. The player can turn back to finished pages.</summary>
public class BaseJigsawPuzzleBehaviour : Component
{
    public required string caseName { get; init; }
    public required SceneObject pageParent { get; init; }
    public required ProgressBar progressSlider { get; init; }
    public required Label progressTextField { get; init; }
    public required Button playButton { get; init; }
    public required SceneObject clearedPrevButtonObject { get; init; }
    public required SceneObject clearedNextButtonObject { get; init; }

    public List<JigsawBoard> Boards { get; private set; } = [];
    public Action? OnUpdateUI { get; set; }
    public bool IsInitialized { get; private set; }

    /// <summary>The index of the page on the screen.</summary>
    public int ViewIndex { get; private set; }

    JigsawCase jigsawCase => JigsawPuzzleHelper.GetCase(caseName)!;

    public void Init()
    {
        if (IsInitialized) return;
        Boards = jigsawCase.CreateJigsawBoard(pageParent);
        (ViewIndex, IsInitialized) = (jigsawCase.CurrentPageIndex, true);
    }

    public void TurnToNext() => TurnTo(Math.Min(ViewIndex + 1, jigsawCase.Pages.Count - 1));
    public void TurnToPrev() => TurnTo(Math.Max(ViewIndex - 1, 0));

    void TurnTo(int index)
    {
        if (index == ViewIndex) return;
        ViewIndex = index;
        UpdateUI(ViewIndex, jigsawCase);
    }

    public void UpdateUI() => UpdateUI(ViewIndex = jigsawCase.CurrentPageIndex, jigsawCase);

    public void UpdateUI(int viewIndex, JigsawCase jigsawCase)
    {
        for (var i = 0; i < Boards.Count; i++) Boards[i].Object.Active = i == viewIndex;
        Boards[viewIndex].UpdateUI(jigsawCase.Pages[viewIndex]);
        UpdateProgressSlider(jigsawCase.Pages[viewIndex]);
        UpdateClearedButtons(jigsawCase, viewIndex);
        UpdatePlayButton();
        OnUpdateUI?.Invoke();
    }

    public void UpdateProgressSlider() => UpdateProgressSlider(jigsawCase.Pages[ViewIndex]);
    public void UpdateProgressSlider(JigsawPage page) =>
        (progressSlider.Value, progressTextField.Text) = (page.CurrentProgressRatio, page.CurrentProgressText);

    public void UpdateClearedButtons(JigsawCase jigsawCase, int viewIndex) =>
        (clearedPrevButtonObject.Active, clearedNextButtonObject.Active) = (viewIndex != 0, viewIndex < jigsawCase.CurrentPageIndex);

    public void UpdatePlayButton() =>
        playButton.Text = jigsawCase.IsComplete ? "Completed" : jigsawCase.Pages[ViewIndex].CanClear ? "Next" : "Play";
}
