/*
 * Hands out copies made by one template function and takes them back by switching them on and off,
 * which saves making new ones. Init fills the list with inactive copies, nextFree activates one,
 * and freeObject or freeAll gives them back. Active is the only mark of a free copy, so one that
 * other code switches off may be handed out again.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Reuses copies of one object, which always keep their parent. For copies that the whole game shares, see <c>Pool</c>.</summary>
public sealed class ObjectRecycler
{
    readonly List<SceneObject> objectList = [];

    /// <summary>Raised with the number of free copies and the number of all copies.</summary>
    public event Action<int, int>? onObjectRecyclerChanged;

    public Func<SceneObject>? objectToRecycle { get; set; }
    public int totalObjectsAtStart { get; set; }
    public SceneObject? parent { get; set; }
    public IReadOnlyList<SceneObject> Objects => objectList;

    public ObjectRecycler() { }
    public ObjectRecycler(Func<SceneObject> template, int count) => Init(template, count, null);

    public void Init() => Init(parent);
    public void Init(SceneObject? under) => Init(objectToRecycle, totalObjectsAtStart, under);

    public void Init(Func<SceneObject>? template, int count, SceneObject? under)
    {
        // Only forgets the earlier copies; it neither destroys them nor takes them off their
        // parent.
        objectList.Clear();
        (objectToRecycle, totalObjectsAtStart, parent) = (template, count, under);
        for (var i = 0; i < count && template != null; i++) Make().Active = false;
    }

    SceneObject Make()
    {
        var made = objectToRecycle!();
        (parent ?? World.Current.Root).Add(made);
        objectList.Add(made);
        return made;
    }

    /// <summary>
    /// Each read hands out a copy, so keep the result. With none free it makes one, which lets the
    /// list grow past the starting count and needs objectToRecycle to be set.
    /// </summary>
    public SceneObject nextFree
    {
        get
        {
            var free = objectList.Find(static o => !o.Active) ?? Make();
            free.Active = true;
            Tell();
            return free;
        }
    }

    public void freeObject(SceneObject obj)
    {
        obj.Active = false;
        Tell();
    }

    public void freeAll()
    {
        foreach (var obj in objectList) obj.Active = false;
    }

    void Tell() => onObjectRecyclerChanged?.Invoke(objectList.Count(static o => !o.Active), objectList.Count);
}
