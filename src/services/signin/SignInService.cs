namespace Glintmoor.Services.SignIn;

/// <summary>Stands in for a sign-in provider while the game is worked on. The same name is the same person in every game on this host.</summary>
public sealed class SignInService(Store store, Keys keys) : IService
{
    const string Home = "/signin";

    sealed record Asked(string? name, string? id);

    sealed class Person
    {
        public string Id { get; set; } = "";
        public string Name { get; set; } = "";
    }

    Engine.Table<Person> People => store.All<Person>("people");

    public IEnumerable<(string, Answer)> Paths => [(Home + "/SignIn", SignIn), (Home + "/Friends", Friends)];

    object SignIn(Call call)
    {
        var name = call.Read<Asked>().name?.Trim();
        if (string.IsNullOrEmpty(name)) return Result.Failure("A name is needed");
        var person = new Person { Id = keys.For("identity", name.ToUpperInvariant()), Name = name };
        People.Upsert(person);
        return new { result = "success", reason = "", id = person.Id, displayName = name, picture = "" };
    }

    // Everybody else who has signed in here.
    object Friends(Call call)
    {
        var id = call.Read<Asked>().id;
        return new
        {
            result = "success",
            reason = "",
            data = People.FindAll().Where(p => p.Id != id).Select(static p => new { id = p.Id, name = p.Name }).ToArray(),
        };
    }
}
