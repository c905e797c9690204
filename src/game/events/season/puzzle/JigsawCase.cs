// No event has a puzzle of this kind, so players never see it. The one in tests/tour/puzzle shows how it's played.
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Season.Puzzle;

/// <summary>The player's progress in a `JigsawCase`, as it's saved.</summary>
public sealed class JigsawSaveData
{
    /// <summary>For each page its pieces, in the order in which they were found.</summary>
    public List<List<int>> UnlockedLists = [];
    public int CurrentPageIndex;

    /// <summary>The season that the progress belongs to.</summary>
    public string SeasonStartDate = "", SeasonEndDate = "";
}

/// <summary>A picture that's cut into pieces. Each piece has a grade, and `gradeSolveList` says which grade comes next.</summary>
public sealed class JigsawPage
{
    public List<int> pieceGradeList = [], gradeSolveList = [];

    public List<int> UnlockedList { get; private set; } = [];
    public int CurrentProgress => UnlockedList.Count;
    public bool CanClear => CurrentProgress == pieceGradeList.Count;
    public float CurrentProgressRatio => CurrentProgress / (float)pieceGradeList.Count;
    public string CurrentProgressText => $"{CurrentProgress}/{pieceGradeList.Count}";

    public void Init(List<int> unlocked) => UnlockedList = unlocked;

    /// <summary>Any piece of the grade that's next; -1 when there's none.</summary>
    public (int Index, int Grade) GetUnlockAblePiece()
    {
        if (CurrentProgress >= gradeSolveList.Count) return (-1, -1);
        var grade = gradeSolveList[CurrentProgress];
        int[] candidates =
            [.. Enumerable.Range(0, pieceGradeList.Count).Where(i => pieceGradeList[i] == grade && !UnlockedList.Contains(i))];
        return candidates.Length == 0 ? (-1, grade) : (candidates[World.Current.Effects.Range(0, candidates.Length)], grade);
    }
}

/// <summary>The pages of a theme, which the player completes one after another. Described by the resource with the theme's name.</summary>
public sealed class JigsawCase
{
    /// <summary>For each page the template of its board.</summary>
    public List<string> boardTemplates = [];
    public List<JigsawPage> Pages = [];
    string name = "";

    public static JigsawCase? Load(string name)
    {
        if (Resources.Text(name) is not { } text || Json.Read<JigsawCase>(text) is not { } found) return null;
        found.name = name;
        return found;
    }

    public bool IsInitialized { get; set; }
    public string SaveKey => $"JigsawPuzzleCase_{name}_SaveData";

    /// <summary>Read from the save each time, as another save may have replaced it. Unreadable progress counts as none.</summary>
    public JigsawSaveData SaveData
    {
        get
        {
            try { return Preferences.GetString(SaveKey) is { Length: > 0 } text ? Json.Read<JigsawSaveData>(text) ?? new() : new(); }
            catch (JsonException e)
            {
                Log.Error($"'{SaveKey}' can't be read: {e.Message}");
                return new();
            }
        }
        set => Preferences.SetString(SaveKey, Json.Write(value));
    }

    void Change(Action<JigsawSaveData> change)
    {
        var data = SaveData;
        change(data);
        SaveData = data;
    }

    public int CurrentPageIndex
    {
        get => Math.Clamp(SaveData.CurrentPageIndex, 0, Pages.Count - 1);
        set => Change(d => d.CurrentPageIndex = value);
    }
    public JigsawPage CurrentPage => Pages[CurrentPageIndex];
    public string SeasonStartDate { get => SaveData.SeasonStartDate; set => Change(d => d.SeasonStartDate = value); }
    public string SeasonEndDate { get => SaveData.SeasonEndDate; set => Change(d => d.SeasonEndDate = value); }
    public int TotalProgress => Pages.Sum(static p => p.CurrentProgress);
    public bool IsComplete => Pages.TrueForAll(static p => p.CanClear);

    /// <param name="saveData">replaces the stored progress; null loads what is stored</param>
    public void LoadProgress(JigsawSaveData? saveData = null)
    {
        var data = saveData ?? SaveData;
        for (var i = 0; i < Pages.Count; i++) Pages[i].Init(i < data.UnlockedLists?.Count ? data.UnlockedLists[i] ?? [] : []);
        SaveData = data;
    }

    public void SaveProgress() => Change(d => d.UnlockedLists = [.. Pages.Select(static p => p.UnlockedList)]);

    public List<JigsawBoard> CreateJigsawBoard(SceneObject parent) =>
        [.. boardTemplates.Select(t => Templates.Make(t, parent)!.Require<JigsawBoard>())];
}
