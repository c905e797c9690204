namespace Glintmoor.Game.Platform;

/// <summary>
/// Marks a class whose object `RuntimeGeneratedInitializer` gives, at the start, to members
/// of the type `desiredType` that have a `ReceiveInterface` attribute.
/// </summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class SendInterfaceAttribute(Type desiredType, int order = 0) : Attribute
{
    public Type desiredType { get; } = desiredType;
    public int order { get; } = order;
}

/// <summary>The moment of the start at which the object is given to the member.</summary>
public enum ReceiveInterfaceLoadType
{
    InitializeOnLoad = -1,
    AfterSceneLoad,
    BeforeSceneLoad,
    AfterAssembliesLoaded,
    BeforeSplashScreen,
    SubsystemRegistration,
}

public enum ReceiveInterfaceAssignType { DefaultOrOne, MustExist, UseHighestOrder }

public abstract class AbstractReceiveInterfaceAttribute(ReceiveInterfaceLoadType[] loadTypes) : Attribute
{
    public IReadOnlyList<ReceiveInterfaceLoadType> loadTypes { get; } = loadTypes;
}

/// <summary>Marks a static property that is set at the start of the game to the object of its type.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ReceiveInterfaceAttribute(ReceiveInterfaceAssignType assignType, params ReceiveInterfaceLoadType[] loadTypes)
    : AbstractReceiveInterfaceAttribute(loadTypes)
{
    public ReceiveInterfaceAttribute(params ReceiveInterfaceLoadType[] loadTypes)
        : this(ReceiveInterfaceAssignType.DefaultOrOne, loadTypes) { }

    public ReceiveInterfaceAssignType AssignType { get; set; } = assignType;
}

/// <summary>Marks a static method that is called at the start of the game with each object of its parameter's type.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ReceiveInterfaceMethodAttribute(params ReceiveInterfaceLoadType[] loadTypes)
    : AbstractReceiveInterfaceAttribute(loadTypes);
