namespace Glintmoor.Game.Platform;

/// Marks a class as what somebody below gets at the start under one of its interfaces or base classes.
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class SendInterfaceAttribute(Type desiredType, int order = 0) : Attribute
{
    public Type desiredType { get; } = desiredType;
    public int order { get; } = order;
}

/// The moment of the start in which it's handed over.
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

/// A static property that is set to the one of its type.
[AttributeUsage(AttributeTargets.Property)]
public sealed class ReceiveInterfaceAttribute(ReceiveInterfaceAssignType assignType, params ReceiveInterfaceLoadType[] loadTypes)
    : AbstractReceiveInterfaceAttribute(loadTypes)
{
    public ReceiveInterfaceAttribute(params ReceiveInterfaceLoadType[] loadTypes)
        : this(ReceiveInterfaceAssignType.DefaultOrOne, loadTypes) { }

    public ReceiveInterfaceAssignType AssignType { get; set; } = assignType;
}

/// A static method that is called with each of its parameter's type.
[AttributeUsage(AttributeTargets.Method)]
public sealed class ReceiveInterfaceMethodAttribute(params ReceiveInterfaceLoadType[] loadTypes)
    : AbstractReceiveInterfaceAttribute(loadTypes);
