// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Season.Puzzle;

public interface IJigsawPuzzleInitializer
{
    /// <summary>All cases, by the name of their theme in lower case.</summary>
    Dictionary<string, JigsawCase> Cases { get; }
}

public interface IJigsawPuzzleListener
{
    /// <summary>A piece was won; it isn't in its place yet.</summary>
    void OnCollectPiece(int pieceIndex, int grade);
    void OnApplyPiece(int pieceIndex, int grade);
    void OnClearPage();
}

public class BaseJigsawPuzzleInitializer : IJigsawPuzzleInitializer
{
    public Dictionary<string, JigsawCase> Cases { get; } = [];

    public BaseJigsawPuzzleInitializer(string[] themes)
    {
        foreach (var theme in themes.Select(static t => t.ToLowerInvariant()).Distinct())
        {
            if (CreateJigsawCase(theme) is not { } found) continue;
            found.LoadProgress();
            Cases[theme] = found;
        }
    }

    public static JigsawCase? CreateJigsawCase(string theme) => JigsawCase.Load(theme);
}

/// <summary>Pieces are won one at a time, wait until the player sees them laid, and a full page leads to the next one.</summary>
public sealed class JigsawPuzzleSystem(IJigsawPuzzleInitializer initializer, IJigsawPuzzleListener[] listeners)
    : ISimpleModule<IJigsawPuzzleInitializer, IJigsawPuzzleListener>
{
    const string IndexKey = "TargetPieceInfo_Index", GradeKey = "TargetPieceInfo_Grade";

    public IJigsawPuzzleInitializer Initializer { get; } = initializer;
    public List<IJigsawPuzzleListener> Listeners { get; } = [.. listeners];

    /// <summary>The piece that waits to be laid; -1 is none.</summary>
    public (int Index, int Grade) TargetPieceInfo
    {
        get => (Preferences.GetInt(IndexKey, -1), Preferences.GetInt(GradeKey, -1));
        private set
        {
            Preferences.SetInt(IndexKey, value.Index);
            Preferences.SetInt(GradeKey, value.Grade);
        }
    }

    public void CollectPiece(string theme, int pageIndex) => Preferences.Together(() =>
    {
        var found = Initializer.Cases[theme];
        var (index, grade) = found.Pages[pageIndex].GetUnlockAblePiece();
        if (index == -1)
        {
            Log.Error($"There is no unlockable piece, Grade is {grade}");
            return;
        }
        TargetPieceInfo = (index, grade);
        found.CurrentPageIndex = pageIndex;
        foreach (var listener in Listeners) listener.OnCollectPiece(index, grade);
    });

    /// <summary>Lays the piece that waits in `TargetPieceInfo`, if there's one.</summary>
    public void ApplyPiece(string theme) => Preferences.Together(() =>
    {
        var (found, (index, grade)) = (Initializer.Cases[theme], TargetPieceInfo);
        if (index < 0) return;
        found.CurrentPage.UnlockedList.Add(index);
        found.SaveProgress();
        foreach (var listener in Listeners) listener.OnApplyPiece(index, grade);
        TargetPieceInfo = (-1, -1);
    });

    public void ClearPage(string theme) => Preferences.Together(() =>
    {
        var found = Initializer.Cases[theme];
        if (found.CurrentPage.CanClear) found.CurrentPageIndex = Math.Min(found.CurrentPageIndex + 1, found.Pages.Count - 1);
        foreach (var listener in Listeners) listener.OnClearPage();
    });
}

public static class JigsawPuzzleHelper
{
    static State state => World.Current.Get<State>();

    public static JigsawPuzzleSystem Module => state.Module!;
    public static bool IsInitialized => state.Module != null;
    public static void Initialize(JigsawPuzzleSystem module) => state.Module = module;
    public static JigsawCase? GetCase(string theme) => Module.Initializer.Cases.GetValueOrDefault(theme.ToLowerInvariant());

    public static void AddListener(IJigsawPuzzleListener listener)
    {
        if (IsInitialized && !Module.Listeners.Contains(listener)) Module.Listeners.Add(listener);
    }

    sealed class State { public JigsawPuzzleSystem? Module; }
}
