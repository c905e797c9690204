using System.Reflection;
using System.Text.RegularExpressions;
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests;

/// <summary>Every type of the game, its tools and its attic is used somewhere.</summary>
public partial class ArchitectureTests
{
    [Fact]
    public void Every_type_has_a_user() => NobodyIsLonely(whole.SelectMany(static h => h.GetTypes()), static _ => true);

    /// <summary>Types that only the gallery uses belong in the attic. General ones, from the folders before "data", may wait for their first user.</summary>
    [Fact]
    public void The_gallery_is_nobodys_only_user()
    {
        static bool IsAlive(string place) => !place.Contains("attic") && !place.Contains("gallery");
        var knowing = game.GetTypes().Where(static t => Layer(t) >= Array.IndexOf(order, "data"));
        NobodyIsLonely(knowing.Concat(devtools.GetTypes().Where(static t => IsAlive(FolderOf(t)))), IsAlive);
    }

    static string FolderOf(Type type) => (Outer(type).Namespace ?? "").ToLowerInvariant();

    // Fails if a type has no user. Only users in folders that `counts` accepts are considered.
    static void NobodyIsLonely(IEnumerable<Type> types, Func<string, bool> counts)
    {
        var used = new HashSet<Type>();
        Assembly[] users = [.. whole, typeof(ArchitectureTests).Assembly, Assembly.Load("Glintmoor.Levels")];
        foreach (var type in users.SelectMany(static u => u.GetTypes()).Where(t => counts(FolderOf(t))))
            used.UnionWith(Mentions(type).SelectMany(Parts).Where(m => whole.Contains(m.Assembly) && !IsWithin(type, m)));
        // In compiled code constants and enum members are only numbers or texts, and
        // some tools aren't loaded here. So their names are looked up in the sources.
        var sources = Sources().FindAll(s => counts(s.File.ToLowerInvariant()));
        var idle = types.Where(t => !IsGenerated(t) && !used.Contains(t) && !HasTemplate(t)).ToArray();
        var lonely = idle
            .Where(t => !IsNamedElsewhere(t.Name.Split('`')[0], sources, IsOnlyNames(t)))
            .Select(static t => t.FullName!)
            .ToArray();
        Assert.True(lonely.Length == 0, "Nobody uses " + string.Join(' ', lonely));
    }

    // Templates are made by their names, so no code has to mention their types.
    static bool HasTemplate(Type type) => type.IsAssignableTo(typeof(ITemplate))
        || type.GetMethods(Everything).Any(static m => m.IsDefined(typeof(TemplateAttribute), false));

    static bool IsWithin(Type? type, Type outer)
    {
        for (; type != null; type = type.DeclaringType)
            if (type == outer || type.IsGenericType && type.GetGenericTypeDefinition() == outer) return true;
        return false;
    }

    static IEnumerable<Type> Mentions(Type type)
    {
        if (type.BaseType is { } parent) yield return parent;
        foreach (var face in type.GetInterfaces()) yield return face;
        foreach (var field in type.GetFields(Own)) yield return field.FieldType;
        foreach (var member in type.GetMembers(Own).Prepend(type))
            foreach (var attribute in member.GetCustomAttributesData()) yield return attribute.AttributeType;
        foreach (var method in type.GetMethods(Own).Cast<MethodBase>().Concat(type.GetConstructors(Own)))
        {
            foreach (var mentioned in Signature(method)) yield return mentioned;
            var members = Steps(method).Select(step => Resolve(method, step.Token)).OfType<MemberInfo>();
            foreach (var mentioned in members.SelectMany(OfMember)) yield return mentioned;
        }
    }

    static IEnumerable<Type> OfMember(MemberInfo member) =>
        member switch
        {
            Type type => [type],
            MethodBase method => [method.DeclaringType!, .. Signature(method)],
            FieldInfo field => [field.DeclaringType!, field.FieldType],
            _ => [member.DeclaringType!],
        };

    static IEnumerable<Type> Signature(MethodBase method) =>
    [
        .. method.GetParameters().Select(static p => p.ParameterType),
        .. method is MethodInfo { ReturnType: var result } ? [result] : Type.EmptyTypes,
        .. method.IsGenericMethod ? method.GetGenericArguments() : [],
    ];

    static IEnumerable<Type> Parts(Type type)
    {
        if (type.HasElementType) return Parts(type.GetElementType()!);
        return type.IsGenericType ? [type.GetGenericTypeDefinition(), .. type.GetGenericArguments().SelectMany(Parts)] : [type];
    }

    static List<(string File, string Text)> Sources()
    {
        var root = Path.GetDirectoryName(Assets.Root)!;
        return [.. from folder in (string[])["src", "tests"]
                   from file in Directory.EnumerateFiles(Path.Combine(root, folder), "*.cs", SearchOption.AllDirectories)
                   where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}")
                   select (file, Comments().Replace(File.ReadAllText(file), ""))];
    }

    static bool IsOnlyNames(Type type) =>
        type.GetFields(Everything).All(static f => f.IsLiteral) && type.GetMethods(Own).Length == 0;

    static bool IsNamedElsewhere(string name, List<(string File, string Text)> sources, bool alsoBeside)
    {
        if (alsoBeside && sources.Exists(s => s.Text.Contains(name + ".", StringComparison.Ordinal))) return true;
        var word = new Regex($@"(?<!(class|struct|enum|interface|record|delegate \w+) ){name}\b");
        var declaration = new Regex($@"\b(class|struct|enum|interface|record|delegate \w+) {name}\b");
        return sources.Exists(s => s.Text.Contains(name, StringComparison.Ordinal) && !declaration.IsMatch(s.Text) && word.IsMatch(s.Text));
    }

    [GeneratedRegex(@"//[^\n]*")]
    private static partial Regex Comments();
}
