using System.Reflection;
using Glintmoor.Engine;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests;

/// <summary>Attributes on the classes declare what is handed to whom. The start must hand out exactly that.</summary>
public partial class ArchitectureTests
{
    [Fact]
    public void The_start_hands_out_what_the_classes_declare()
    {
        using var world = new World();
        world.Run(static () => Startup.Prepare(with: Toolbox.Bring));
        var entries = (List<Action>[])typeof(Phases).GetField("entries", Everything)!.GetValue(world.Get<Phases>())!;
        var done =
            from phase in Enum.GetValues<Phase>()
            from entry in entries[(int)phase]
            let called = Within(entry.Method).ToArray()
            from receiver in called.OfType<MethodBase>().Distinct()
            where Wanted(receiver) != null
            from sender in called.Select(static m => m.DeclaringType).OfType<Type>().SelectMany(Parts).Distinct()
            where Sends(sender, Wanted(receiver)!)
            select $"{phase}: {receiver.DeclaringType!.Name}.{receiver.Name} {sender.Name}";
        var declared =
            from type in whole.SelectMany(static h => h.GetTypes())
            from receiver in type.GetMethods(BindingFlags.Static | BindingFlags.Public)
            let wanted = Wanted(receiver)
            where wanted != null
            from phase in Attribute(receiver)!.loadTypes
            where phase != ReceiveInterfaceLoadType.InitializeOnLoad
            from sender in whole.SelectMany(static h => h.GetTypes())
            where Sends(sender, wanted)
            select $"{phase}: {type.Name}.{receiver.Name} {sender.Name}";
        Assert.Equal(string.Join('\n', declared.Order()), string.Join('\n', done.Distinct().Order()));
    }

    static AbstractReceiveInterfaceAttribute? Attribute(MethodBase method) => method.GetCustomAttribute<ReceiveInterfaceMethodAttribute>()
        ?? (AbstractReceiveInterfaceAttribute?)(method.Name.StartsWith("set_")
            ? method.DeclaringType!.GetProperty(method.Name[4..])?.GetCustomAttribute<ReceiveInterfaceAttribute>()
            : null);

    static Type? Wanted(MethodBase method) => Attribute(method) == null ? null : method.GetParameters()[0].ParameterType;
    static bool Sends(Type type, Type wanted) => type.GetCustomAttributes<SendInterfaceAttribute>().Any(s => s.desiredType == wanted);

    // The members that a start entry uses, directly or through other methods of `RuntimeGeneratedInitializer`.
    static IEnumerable<MemberInfo> Within(MethodBase method)
    {
        foreach (var step in Steps(method))
            if (Resolve(method, step.Token) is { } member)
            {
                yield return member;
                if (member is MethodBase { DeclaringType.Name: "RuntimeGeneratedInitializer" } own)
                    foreach (var further in Within(own)) yield return further;
            }
    }
}
