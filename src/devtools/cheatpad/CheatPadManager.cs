using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>Makes the developers' pad once the player turns out to be a developer, and opens and closes it. Other players never have one.</summary>
public sealed class CheatPadManager : Singleton<CheatPadManager>
{
    ICheatPadInitializer? tempInitializer;
    Action<CheatPadObject>? onCreateCheatPadObject;

    public CheatPadObject? CheatPadObject { get; private set; }

    /// <summary>The tabs with which the pad begins. They are read once, when it's first opened.</summary>
    public ICheatPadInitializer? Initializer
    {
        get => CheatPadObject?.Initializer ?? tempInitializer;
        set
        {
            tempInitializer = value;
            if (CheatPadObject is { } pad) pad.Initializer = value;
        }
    }

    /// <summary>Called before the first scene for all players, since it's only known later who is a developer.</summary>
    public static void CreateCheatPadManager() => Profile.OnCompleteSetUserLv += static () =>
    {
        if (Profile.IsEnableCheat) Instance.DoCreateCheatPadManager();
    };

    public void DoCreateCheatPadManager()
    {
        if (CheatPadObject != null) return;
        Log.Info("<color=cyan>CreateCheatPadManager</color>");
        if (Templates.Make(nameof(CheatPadObject), null)?.Get<CheatPadObject>() is not { } pad) return;
        CheatPadObject = pad;
        pad.Initializer = tempInitializer;
        onCreateCheatPadObject?.Invoke(pad);
    }

    /// <summary>Calls `callback` at once if there is a pad, otherwise when it's made.</summary>
    public void RegisterOnCreateCheatPadObject(Action<CheatPadObject> callback)
    {
        if (CheatPadObject is { } pad) callback(pad);
        else onCreateCheatPadObject += callback;
    }

    public bool IsActive() => CheatPadObject is { IsOpen: true };

    public bool HasCheatPad()
    {
        if (CheatPadObject != null) return true;
        Log.Warning("CheatPadObject is null");
        return false;
    }

    /// <summary>Adds a tab. `RemoveCheatPadView` removes it again by its `removeKey`.</summary>
    public void AddCheatPadView(ICheatPadViewCreator creator, string? removeKey = null, bool isOn = false)
    {
        if (HasCheatPad()) CheatPadObject!.AddCheatPadView(creator, removeKey, isOn);
    }

    public void RemoveCheatPadView(string? removeKey)
    {
        if (HasCheatPad()) CheatPadObject!.RemoveCheatPadView(removeKey);
    }

    public void OpenCheatPad() => OnGestureAccepted();

    /// <summary>Opens the pad, but not in the gallery, whose exhibits use the same gestures.</summary>
    public void OnGestureAccepted()
    {
        if (!Gallery.Theatre.IsOpen && HasCheatPad()) CheatPadObject!.OnGestureAccepted();
    }

    public void CloseCheatPad() => OnClickClose();

    public void OnClickClose()
    {
        if (HasCheatPad()) CheatPadObject!.OnClickClose();
    }

    /// <summary>Switches the gestures that open the pad on or off. The level editor needs the right mouse button for itself.</summary>
    public void ActivateGestureDetector(bool activate)
    {
        if (!HasCheatPad()) return;
        foreach (var detector in CheatPadObject!.Object.GetAllInChildren<BaseGestureDetector>(true)) detector.Enabled = activate;
    }
}

/// <summary>The tabs with which the pad begins, and the size for which it's laid out.</summary>
public interface ICheatPadInitializer
{
    List<ICheatPadViewCreator> CheatPadViewCreators { get; }

    /// <summary>The size for which the pad is laid out. Only the width counts: the pad is scaled to the window, and its height follows.</summary>
    Vector2 ReferenceScale { get; }
}

/// <summary>A tab of the pad: its title, and the template of its view.</summary>
public interface ICheatPadViewCreator
{
    string GetTabTitle();
    string GetPrefabName();
}

public sealed class DefaultCheatPadInitializer : ICheatPadInitializer
{
    public List<ICheatPadViewCreator> CheatPadViewCreators =>
    [
        new CheatViewCreator(),
        new SolverViewCreator(),
        new PlayRecordViewCreator(),
    ];
    public Vector2 ReferenceScale => new(720, 720);
}

public sealed class CheatViewCreator : ICheatPadViewCreator
{
    public string GetTabTitle() => "Cheat";
    public string GetPrefabName() => nameof(CheatView);
}

public sealed class SolverViewCreator : ICheatPadViewCreator
{
    public string GetTabTitle() => "Solver";
    public string GetPrefabName() => "SolverView";
}

public sealed class PlayRecordViewCreator : ICheatPadViewCreator
{
    public string GetTabTitle() => "PlayRecord";
    public string GetPrefabName() => "PlayRecordView";
}
