using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>Which level is being edited. `ILevelTexts.Serve` sets the callbacks that load and save it.</summary>
public sealed class EditLevelConditions : Component
{
    public delegate void RepaintAction();

    public string themeID = "grassland";
    public int themeIndex = 1, levelIndex, levelLength;
    public string? author;
    public bool isHardLevel, isSuperHardLevel;

    /// <summary>Loads a level by its number and theme. The last value is whether the developer is told if that fails.</summary>
    public Action<int, string, bool>? OnLevelLoad;
    public Action<int, string>? OnSaveLevel, OnSaveNewLevel;

    public event RepaintAction? WantRepaint;

    public void LoadLevel(int index, string themeID, bool showError) => OnLevelLoad?.Invoke(index, themeID, showError);
    public void SaveLevel(int index, string themeID) => OnSaveLevel?.Invoke(index, themeID);

    public void SaveNewLevel(int index, string themeID)
    {
        if (OnSaveNewLevel == null) return;
        OnSaveNewLevel(index, themeID);
        OnLevelLoad?.Invoke(index, themeID, true);
    }

    public void Repaint() => WantRepaint?.Invoke();
}
