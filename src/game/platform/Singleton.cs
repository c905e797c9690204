using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>Base of managers that exist once in each world. The object is created at its first use.</summary>
public abstract class Singleton<T> where T : class, new()
{
    public static T Instance => World.Current.Get<T>();
}

/// <summary>Base of components that exist once in each world. The component is found or created at its first use, and survives changes of scene.</summary>
public abstract class SingletonComponent<T> : Component where T : SingletonComponent<T>, new()
{
    static State state => World.Current.Get<State>();

    public static T Instance
    {
        get
        {
            if (state.Registered.Exists()) return state.Registered;
            if (World.Current.Root.GetInChildren<T>() is { } found) return state.Registered = found;
            Debugger.Debug($"No instance of {typeof(T).Name}, a temporary one is created.");
            var holder = new SceneObject { Name = $"Temp Instance of {typeof(T).Name}" };
            holder.Add(new T());
            World.Current.Add(holder);
            if (!state.Registered.Exists()) Log.Error($"Problem during the creation of {typeof(T).Name}");
            return state.Registered!;
        }
    }

    public bool IsValid => Instance == this;

    public void Idle() { }

    protected override void OnWake()
    {
        Object.Survives = true;
        if (state.Registered.Exists() && state.Registered != this)
        {
            Log.Error("Destory for SingletonComponent");
            Remove();
            return;
        }
        state.Registered = (T)this;
        Init();
    }

    /// <summary>One-time set-up, right after registration.</summary>
    protected virtual void Init() { }

    sealed class State { public T? Registered; }
}
