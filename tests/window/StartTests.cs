/*
 * Runs the built game and its server as child processes, and judges them by exit code, error
 * output and what they leave on the disk. `Start` and `StartIn` choose the game, while `Run` takes
 * any program and sets the folder for user data. `Program` takes the assemblies from the Release
 * output, so both projects have to be built that way before the tests run.
 */
using System.Diagnostics;

namespace Glintmoor.Window.Tests;

/// <summary>Starts the program itself, with its options.</summary>
public sealed class StartTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so each begins with an empty folder, and
    /// `Dispose` removes it.
    /// </summary>
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-start").FullName;

    public void Dispose() => Directory.Delete(home, true);

    static string Program(string project, string name)
    {
        // The tests run somewhere below the repository, so the search climbs until it finds the
        // folder with the solution file.
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Glintmoor.slnx"))) root = root.Parent!;
        return Path.Combine(root.FullName, "src", project, "bin", "Release", "net10.0", $"{name}.dll");
    }

    /// <summary>A player who tries something out keeps their own progress, however they write the name of its folder.</summary>
    [Fact]
    public void Levels_are_cleared_by_hand_only_in_another_folder()
    {
        // Elsewhere a program can't be told where a player's folders are.
        if (!OperatingSystem.IsLinux()) return;
        // `Start` passes `home` as XDG_DATA_HOME, which makes this the folder of the player's own
        // progress.
        var own = Directory.CreateDirectory(Path.Combine(home, "Glintmoor")).FullName;
        var link = Directory.CreateSymbolicLink(Path.Combine(home, "elsewhere"), own).FullName;
        // All five mean the same folder: no option at all, its plain name, a trailing slash, a
        // symbolic link, and a path that goes through the link and back.
        foreach (var data in new[] { null, own, own + "/", link, link + "/../Glintmoor" })
        {
            var (code, reason) = Start(["--cleared=719", .. data == null ? Array.Empty<string>() : [$"--data={data}"]]);
            // `data` stands on both sides so that a failure shows which case it was.
            Assert.Equal((data, 2), (data, code));
            Assert.Contains("your own progress", reason);
        }
        // The refusal has to come before anything is written.
        Assert.Empty(Directory.GetFileSystemEntries(own));
    }

    /// <summary>Other files in the folder would be deleted together with the player's account.</summary>
    [Fact]
    public void Nobody_plays_among_other_things()
    {
        var letter = Path.Combine(home, "letter.txt");
        File.WriteAllText(letter, "Dear Ada");
        // The first is a folder that already holds a foreign file, the second is that file itself.
        foreach (var data in new[] { home, letter })
        {
            var (code, reason) = Start($"--data={data}");
            Assert.Equal((data, 2), (data, code));
            Assert.Contains("Other things", reason);
        }
        Assert.Single(Directory.GetFileSystemEntries(home));
    }

    /// <summary>Otherwise players would play with their own progress where they meant another player's.</summary>
    [Theory]
    [InlineData("--data=FOLDER", "--data", "elsewhere")]
    [InlineData("--services=URL", "--services=")]
    [InlineData("--board LEVEL.txt", "--board")]
    [InlineData("no such level", "--level=99999")]
    [InlineData("no such level", "LevelEditor=x")]
    [InlineData("doesn't know '--dada=elsewhere'", "--dada=elsewhere")]
    [InlineData("Write --data=elsewhere", "data=elsewhere")]
    [InlineData("Write --date=2027", "--date=tomorrow")]
    [InlineData("can't use 'Levels=x'", "RunGroup=night", "Levels=x")]
    [InlineData("nowhere.txt", "--board", "nowhere.txt")]
    [InlineData("is no header", "--board", "Glintmoor.Window.Tests.runtimeconfig.json", "photo.png")]
    public void An_option_that_nobody_understands_is_refused(string expected, params string[] arguments)
    {
        var (code, reason) = Start(arguments);
        Assert.Equal(2, code);
        Assert.Contains(expected, reason);
        Assert.Empty(Directory.GetFileSystemEntries(home));
    }

    /// <summary>A file stands where the folder for all programs' data would have to be made.</summary>
    [Fact]
    public void The_game_starts_also_where_it_can_make_no_folder()
    {
        // A path below a plain file can't be created, so making the data folder has to fail. The
        // photo goes to `home`, which can be written to.
        var file = Path.Combine(home, "share");
        File.WriteAllText(file, "");
        var (code, reason) = StartIn(Path.Combine(file, "data"), "ReadyPopup", "--photo", Path.Combine(home, "photo.png"));
        Assert.True(code == 0, reason);
    }

    [Fact]
    public void The_services_say_in_one_line_why_they_cant_start()
    {
        var letter = Path.Combine(home, "letter.txt");
        File.WriteAllText(letter, "Dear Ada");
        // A port above 65535, a file in place of a folder, and a folder with something else in it.
        // The server refuses with code 1, where the game uses 2.
        foreach (var option in new[] { "--port=70000", $"--data={letter}", $"--data={home}" })
        {
            var (code, reason) = Run(Program("serve", "Glintmoor.Serve"), home, option);
            Assert.Equal((option, 1), (option, code));
            Assert.Single(reason.Trim().Split('\n'));
        }
        Assert.Single(Directory.GetFileSystemEntries(home));
    }

    (int Code, string Reason) Start(params string[] arguments) => StartIn(home, arguments);

    static (int Code, string Reason) StartIn(string userData, params string[] arguments) =>
        Run(Program("app", "Glintmoor"), userData, arguments);

    static (int Code, string Reason) Run(string program, string userData, params string[] arguments)
    {
        using var game = Process.Start(new ProcessStartInfo("dotnet", [program, .. arguments])
        {
            RedirectStandardError = true,
            Environment = { ["XDG_DATA_HOME"] = userData, ["SDL_VIDEODRIVER"] = "offscreen" },
        })!;
        // A program that hangs is killed after 30 seconds and then ends with a code that no test
        // expects. `Kill` doesn't wait for the end, and `ExitCode` throws before it, so the second
        // wait is needed.
        if (!game.WaitForExit(TimeSpan.FromSeconds(30))) game.Kill();
        game.WaitForExit();
        return (game.ExitCode, game.StandardError.ReadToEnd());
    }
}
