/*
 * Runs the game's services in this process behind a local HTTP server, once options, folder and
 * keys have been dealt with in that order; a handled failure prints its reason and returns 1. Keys
 * kept by an earlier run are passed in, and the keys that the opened services report are written
 * back, where the printed commands read them. The main flow then waits for the server to end,
 * while a background task turns typed lines into failures for the next calls.
 */
using System.Net.Sockets;
using Glintmoor.Engine;
using Glintmoor.Serve;
using Glintmoor.Services;
using Glintmoor.Services.Foundation;

// The game's services for several games on this machine: --port=NUMBER, --data=FOLDER for what they keep.
// Other options are refused: if a mistyped --data were ignored, the services would use another folder than the one that was meant.
if (Array.Find(args, static a => a.Split('=', 2) is not ["--port" or "--data", not ""]) is { } unknown)
{
    Console.Error.WriteLine($"The services don't know '{unknown}'. Write --port=NUMBER or --data=FOLDER, without a space.");
    return 1;
}
// The 3 stands for two dashes and the equals sign: `--port=80` is cut at 7 and gives `80`. A
// missing option gives null, so the defaults apply.
string? Value(string name) => args.FirstOrDefault(a => a.StartsWith($"--{name}="))?[(name.Length + 3)..];
// 0 passes as well and takes any free port, so the printed commands need `server.Address`, not
// `port`.
if (!ushort.TryParse(Value("port") ?? "7411", out var port))
{
    Console.Error.WriteLine($"There is no port '{Value("port")}'. Write --port=NUMBER, up to {ushort.MaxValue}.");
    return 1;
}
static string Home() => System.Environment.GetFolderPath(
    System.Environment.SpecialFolder.LocalApplicationData,
    System.Environment.SpecialFolderOption.Create);
var folder = Path.GetFullPath(Value("data") ?? Path.Combine(Home(), "Glintmoor-services"));
var (keyFile, noticeKeyFile) = (Path.Combine(folder, "private", "payload.key"), Path.Combine(folder, "private", "notices.key"));
var secrets = Path.GetDirectoryName(keyFile)!;
try
{
    // An existing `private` folder marks one that an earlier run has set up. This check must come
    // before `Make` creates that mark.
    if (!Directory.Exists(secrets) && !PlayerFolder.IsFree(folder)) throw new IOException($"Other things lie in '{folder}'.");
    PlayerFolder.Make(folder);
    PlayerFolder.Make(secrets);
}
catch (Exception e) when (e is IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine($"{e.Message} Name another folder with --data=FOLDER.");
    return 1;
}
// A key of another length, even if only by a trailing line break, counts as none.
static string? Kept(string file) => File.Exists(file) && File.ReadAllText(file) is { Length: Cipher.KeyLength } key ? key : null;
using var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Key = Kept(keyFile), NoticeKey = Kept(noticeKeyFile) });
try
{
    services.Open();
    // The keys are never printed. They go into files that only this user can read.
    await File.WriteAllTextAsync(keyFile, services.Settings["payload_key"]);
    await File.WriteAllTextAsync(noticeKeyFile, services.Settings["control_messages_key"]);
}
catch (Exception e) when (e is HttpRequestException or IOException)
{
    Console.Error.WriteLine($"{e.Message}.");
    return 1;
}

await using var server = new LocalServer(services.Net, port);
try { await server.Start(); }
catch (Exception e) when (e is IOException or SocketException)
{
    Console.Error.WriteLine($"{e.Message.TrimEnd('.')}. Another --port=NUMBER may be free.");
    return 1;
}
Console.WriteLine("The services answer until you press Ctrl+C. Each line starts a game that meets the others:\n");
var variables = $"GLINTMOOR_PAYLOAD_KEY=$(cat '{keyFile}') GLINTMOOR_CONTROL_MESSAGES_KEY=$(cat '{noticeKeyFile}')";
foreach (var player in new[] { "first", "second" })
    Console.WriteLine($"    {variables} ./play --services={server.Address} --data='{Path.Combine(folder, player)}'");
var faults = string.Join(", ", Enum.GetNames<Fault>()).ToLowerInvariant();
Console.WriteLine($"\nTo spoil the next answers, type one of {faults}, and if you like a path and how often: lost /fennick 3");
// `ReadLine` blocks, so it gets a task of its own. The end of input ends this loop, not the
// server.
_ = Task.Run(() =>
{
    while (Console.ReadLine() is { } line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0) continue;
        if (!Enum.TryParse<Fault>(words[0], true, out var fault))
        {
            Console.Error.WriteLine($"There is no failure '{words[0]}'.");
            continue;
        }
        // `lost` alone spoils one call on any path, as a third word that is missing or no number
        // counts as 1.
        var times = int.TryParse(words.ElementAtOrDefault(2), out var said) ? said : 1;
        services.Faults.Next(fault, words.ElementAtOrDefault(1) ?? "/", times);
    }
});
await server.Ended;
return 0;
