using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.CheatPad;

/// Makes the developers' pad as soon as the player turns out to be one, and opens and closes it. Nobody else ever has a pad.
public sealed class CheatPadManager : Singleton<CheatPadManager>
{
    ICheatPadInitializer? tempInitializer;
    Action<CheatPadObject>? onCreateCheatPadObject;

    public CheatPadObject? CheatPadObject { get; private set; }

    /// The tabs with which the pad begins. They are read once, when it's first opened.
    public ICheatPadInitializer? Initializer
    {
        get => CheatPadObject?.Initializer ?? tempInitializer;
        set
        {
            tempInitializer = value;
            if (CheatPadObject is { } pad) pad.Initializer = value;
        }
    }

    /// Before the first scene, and for everybody: who is a developer shows only later.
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

    /// At once if there is a pad, otherwise when it comes.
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

    /// A tab of somebody else's. Who takes it away again names it by a key.
    public void AddCheatPadView(ICheatPadViewCreator creator, string? removeKey = null, bool isOn = false)
    {
        if (HasCheatPad()) CheatPadObject!.AddCheatPadView(creator, removeKey, isOn);
    }

    public void RemoveCheatPadView(string? removeKey)
    {
        if (HasCheatPad()) CheatPadObject!.RemoveCheatPadView(removeKey);
    }

    public void OpenCheatPad() => OnGestureAccepted();

    /// In the gallery the hand belongs to its exhibits.
    public void OnGestureAccepted()
    {
        if (!Gallery.Theatre.IsOpen && HasCheatPad()) CheatPadObject!.OnGestureAccepted();
    }

    public void CloseCheatPad() => OnClickClose();

    public void OnClickClose()
    {
        if (HasCheatPad()) CheatPadObject!.OnClickClose();
    }

    /// Off where the right mouse button is needed for something else.
    public void ActivateGestureDetector(bool activate)
    {
        if (!HasCheatPad()) return;
        foreach (var detector in CheatPadObject!.Object.GetAllInChildren<BaseGestureDetector>(true)) detector.Enabled = activate;
    }
}

public interface ICheatPadInitializer
{
    List<ICheatPadViewCreator> CheatPadViewCreators { get; }

    /// The width that the pad has for its own layout, whatever the window; its height follows.
    Vector2 ReferenceScale { get; }
}

/// A tab of the pad: its title, and the template of its view.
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
