using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Keeps objects by name, so that one part of a screen can find another.</summary>
public sealed class WhiteBoard : Singleton<WhiteBoard>
{
    readonly Dictionary<string, SceneObject> boards = [];

    public void Write(string key, SceneObject obj) => boards[key] = obj;
    public void Erase(string key) => boards.Remove(key);
    public SceneObject? Read(string key) => boards.GetValueOrDefault(key);
    public T? Read<T>(string key) where T : class => Read(key) is { IsDestroyed: false } obj ? obj.Get<T>() : null;
}

/// <summary>A component that puts its object on the `WhiteBoard` until it's destroyed.</summary>
public abstract class WhiteBoardComponent<T> : Component where T : class
{
    public static T? Instance => WhiteBoard.Instance.Read<T>(typeof(T).Name);

    protected override void OnWake() => WhiteBoard.Instance.Write(typeof(T).Name, Object);
    protected override void OnDestroy() => WhiteBoard.Instance.Erase(typeof(T).Name);
}
