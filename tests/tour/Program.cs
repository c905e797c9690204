using System.Reflection;
using Glintmoor.Tour;
using Glintmoor.Window;

var folder = args.FirstOrDefault(a => !a.StartsWith('-'));
if (folder == null)
{
    Console.Error.WriteLine(
        "Usage: tour FOLDER [--only NAME]... [--template NAME]... [--wait SECONDS] [--size WIDTHxHEIGHT] [--level=NUMBER]");
    return 2;
}
var only = Options("--only");
var templates = Options("--template");
var size = Options("--size").Select(s => s.Split('x')).Select(s => (int.Parse(s[0]), int.Parse(s[1]))).FirstOrDefault((640, 1136));
string[] forGame = [.. args.Where(static a => a.StartsWith("--") && a.Contains('='))];
var wait = Options("--wait").Select(double.Parse).FirstOrDefault(1);

List<(string Name, string[] Arguments, Action<Visitor> Walk)> stops = templates.Count > 0
    ? [.. templates.Select(name => (name, Array.Empty<string>(), (Action<Visitor>)(visitor => ShowTemplate(visitor, name))))]
    : [.. from type in Assembly.GetExecutingAssembly().GetTypes()
          from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
          let stop = method.GetCustomAttribute<StopAttribute>()
          where stop != null && (only.Count == 0 ? !stop.OnDemand : only.Contains(stop.Name))
          orderby stop.Number, stop.Name
          select (stop.Name, stop.Arguments, method.CreateDelegate<Action<Visitor>>())];
if (stops.Count == 0)
{
    Console.Error.WriteLine($"There is no stop called {string.Join(" or ", only)}.");
    return 2;
}

var failed = 0;
var isCalled = args.Contains(Crew.Call);
if (!isCalled && only.Count == 0 && stops.Count > Crew.Size)
{
    failed = Crew.Walk(stops.Select(static s => s.Name), args);
    return Tell();
}

var album = new Album(folder);
Studio.Run(studio =>
{
    foreach (var (name, arguments, walk) in isCalled ? Crew.Told().Select(told => stops.First(s => s.Name == told)) : stops)
    {
        using var visitor = new Visitor(studio, album, name, size, [.. forGame, .. arguments]);
        string? failure = null;
        try { walk(visitor); }
        catch (Exception e) { failure = e.ToString(); }
        var isWell = failure == null && visitor.Problems.Count == 0;
        if (!isWell)
        {
            failed++;
            Console.WriteLine($"{name} FAILED");
            foreach (var problem in visitor.Problems.Append(failure).OfType<string>().Distinct().Take(8))
                Console.WriteLine($"    {problem.ReplaceLineEndings("\n    ")}");
        }
        if (isCalled) Crew.Answer(isWell);
    }
});
album.Finish();
return isCalled ? 0 : Tell();

int Tell()
{
    Console.WriteLine(failed == 0 ? $"{stops.Count} stops, all well" : $"{stops.Count} stops, {failed} with errors");
    return failed == 0 ? 0 : 1;
}

List<string> Options(string name) => [.. args.Index().Where(a => a.Index > 0 && args[a.Index - 1] == name).Select(a => a.Item)];

void ShowTemplate(Visitor visitor, string name)
{
    visitor.Show(name);
    visitor.Wait(wait);
    visitor.Photograph();
}
