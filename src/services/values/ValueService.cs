using Glintmoor.Services.Accounts;

namespace Glintmoor.Services.Values;

/// <summary>Numbers and texts by name, for each account. An account begins without any, and needs no call to create them.</summary>
public sealed class ValueService : IService
{
    const string Home = "/vuzoduru";
    readonly Store store;
    readonly AccountService accounts;

    sealed record Sent(
        Dictionary<string, int>? intDataMap, Dictionary<string, float>? floatDataMap, Dictionary<string, string>? stringDataMap);

    sealed class Values
    {
        public string Id { get; set; } = "";
        public Dictionary<string, int> Numbers { get; set; } = [];
        public Dictionary<string, float> Parts { get; set; } = [];
        public Dictionary<string, string> Texts { get; set; } = [];
    }

    public ValueService(Store store, AccountService accounts)
    {
        (this.store, this.accounts) = (store, accounts);
        accounts.Deleted += account => All.Delete(account);
    }

    Engine.Table<Values> All => store.All<Values>("values");

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/Create", call => Tell(Of(call))), (Home + "/Read", call => Tell(Of(call))),
        (Home + "/Update", call => Change(Of(call), call)),
        (Home + "/Replace", call => Change(new Values { Id = accounts.Asker(call) }, call)),
    ];

    Values Of(Call call)
    {
        var account = accounts.Asker(call);
        return All.FindById(account) ?? new Values { Id = account };
    }

    object Change(Values values, Call call)
    {
        var sent = call.Read<Sent>();
        Put(sent.intDataMap, values.Numbers);
        Put(sent.floatDataMap, values.Parts);
        Put(sent.stringDataMap, values.Texts);
        All.Upsert(values);
        return Tell(values);
    }

    static void Put<T>(Dictionary<string, T>? sent, Dictionary<string, T> kept)
    {
        foreach (var (key, value) in sent ?? [])
            if (value != null) kept[key] = value;
    }

    static object Tell(Values values) => new
    {
        result = "success",
        reason = "",
        common = new { userId = values.Id, intDataMap = values.Numbers, floatDataMap = values.Parts, stringDataMap = values.Texts },
    };
}
