// No player gets here: no event holds such a puzzle. The one in tests/tour/puzzle shows how it's played.
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// A page's picture: its pieces where they were laid, or all of it.
public sealed class JigsawBoard : Component
{
    /// By the piece's number.
    public required Image[] pieceList { get; init; }
    public required Image CompletedImage { get; init; }

    /// Its motion "on" celebrates the last piece.
    public required Animator animator { get; init; }

    public Image GetPiece(int index) => pieceList[index];

    public void UpdateUI(JigsawPage page)
    {
        CompletedImage.Active = page.CanClear;
        if (page.CanClear) return;
        for (var i = 0; i < pieceList.Length; i++) pieceList[i].Active = page.UnlockedList.Contains(i);
    }
}

/// Leafs through the pages of a case, with a bar for how full they are. Finished ones can be looked at again.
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

    /// The page that's seen.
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
