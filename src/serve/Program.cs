using Glintmoor.Engine;
using Glintmoor.Serve;
using Glintmoor.Services;

// The game's services for several games on this machine: --port=NUMBER, --data=FOLDER for what they keep.
string? Value(string name) => args.FirstOrDefault(a => a.StartsWith($"--{name}="))?[(name.Length + 3)..];
var folder = Path.GetFullPath(Value("data") ?? Path.Combine(
    System.Environment.GetFolderPath(System.Environment.SpecialFolder.LocalApplicationData, System.Environment.SpecialFolderOption.Create), "Glintmoor-services"));
var keyFile = Path.Combine(folder, "private", "payload.key");
PlayerFolder.Make(folder);
PlayerFolder.Make(Path.GetDirectoryName(keyFile)!);
var kept = File.Exists(keyFile) ? File.ReadAllText(keyFile) : "";
using var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Key = kept.Length == Cipher.KeyLength ? kept : null });
try { services.Open(); }
catch (HttpRequestException e)
{
    Console.Error.WriteLine($"{e.Message}.");
    return 1;
}
// Only who may read the player's secrets learns the key: it's never shown.
await File.WriteAllTextAsync(keyFile, services.Settings["payload_key"]);

await using var server = new LocalServer(services.Net, int.Parse(Value("port") ?? "7411"));
try { await server.Start(); }
catch (IOException e)
{
    Console.Error.WriteLine($"{e.Message} Another --port=NUMBER may be free.");
    return 1;
}
Console.WriteLine("The services answer until you press Ctrl+C. Each line starts a game that meets the others:\n");
foreach (var player in new[] { "first", "second" })
    Console.WriteLine($"    GLINTMOOR_PAYLOAD_KEY=$(cat '{keyFile}') ./play --services={server.Address} --data='{Path.Combine(folder, player)}'");
Console.WriteLine($"\nTo spoil the next answers, type one of {string.Join(", ", Enum.GetNames<Fault>()).ToLowerInvariant()}, and if you like a path and how often: lost /fennick 3");
_ = Task.Run(() =>
{
    while (Console.ReadLine() is { } line)
        if (line.Split(' ', StringSplitOptions.RemoveEmptyEntries) is [var kind, .. var rest] && Enum.TryParse<Fault>(kind, true, out var fault))
            services.Faults.Next(fault, rest.ElementAtOrDefault(0) ?? "/", int.TryParse(rest.ElementAtOrDefault(1), out var times) ? times : 1);
});
await server.Ended;
return 0;
