/*
 * Runs the whole platform layer through starts, restarts, consent, pauses, alerts and stored
 * secrets. Most tests build worlds over one temporary folder, so disposing a world and starting
 * another plays the part of closing and reopening the game, with preferences and files carried
 * over. Start prepares such a world, and Initialize, called inside world.Run, ticks it until the
 * platform is ready. Dispose restores the culture and deletes the folder, so worlds must be closed
 * before it runs.
 */
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Shell;
using Agreement = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Platform;

public sealed class PlatformTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("glintmoor-platform").FullName;
    /// <summary>
    /// Some tests change the current culture. It is remembered here, before the test body runs, so
    /// that Dispose can put it back.
    /// </summary>
    readonly CultureInfo culture = CultureInfo.CurrentCulture;

    public void Dispose()
    {
        CultureInfo.CurrentCulture = culture;
        Directory.Delete(folder, true);
    }

    /// <summary>
    /// Prepares the game but does not initialize the platform, so a test can still set preferences,
    /// consent or listeners that the start should find.
    /// </summary>
    World Start(params string[] arguments)
    {
        var world = new World(new WorldOptions { DataFolder = folder, Arguments = ["Glintmoor", .. arguments] });
        world.Run(Startup.Prepare);
        return world;
    }

    // A slow machine needs several ticks until the game is initialised.
    static void Initialize(World world, IProgress<float>? progress = null)
    {
        // The task moves on as the world ticks, so waiting for it without ticking would block.
        // After 100 ticks the assertion fails instead of hanging, and it fails as well if the
        // start threw.
        var start = Agreement.InitAsync(progress);
        for (var i = 0; i < 100 && !start.IsCompleted; i++) world.Tick();
        Assert.True(start.IsCompletedSuccessfully);
    }

    /// <summary>
    /// Each of these settings can spoil text made with the current culture: Thai and Saudi
    /// calendars count other years, Turkish has its own rules for the letter i, and German writes
    /// dates in another order. The expected country is the region part of the name.
    /// </summary>
    [Theory]
    [InlineData("de-DE", "DE")]
    [InlineData("th-TH", "TH")]
    [InlineData("ar-SA", "SA")]
    [InlineData("tr-TR", "TR")]
    public void It_starts_under_any_regional_settings_as_in_English(string name, string country)
    {
        // The culture is set before the world is made, so that preparation runs under it too.
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo(name);
        using var world = Start();
        world.Run(() =>
        {
            var lines = new List<LogLine>();
            Log.Written += lines.Add;
            var steps = new List<float>();
            Initialize(world, new Heard(steps));
            Assert.True(Agreement.IsInitialized);
            Assert.Equal(country, NativeInterface.GetCurrentLocaleID());
            // Stored dates must be in the fixed Gregorian form. With the Thai calendar the year
            // would be 2569 instead of 2026.
            Assert.Equal("2026-01-05 09:00:00", Preferences.GetString("installed"));
            Assert.Matches("^[0-9a-f]{32}$", Profile.VID);
            Assert.Equal("2026-01-05+09%3a00%3a00+GMT", Profile.InstallTimeStr);
            Assert.True(ApplicationUtil.IsRuntimeGoogleStore);
            // The last reported step must be 1, compared to three decimals because the steps are
            // floats.
            Assert.Equal(1, steps[^1], 3);
            // Any warning or error during the start fails the test, not just an exception.
            Assert.DoesNotContain(lines, l => l.Kind != LogKind.Log);
            world.Tick(600);
            // The time of play must be in the folder by the time this world closes, since the
            // second world reads it from there as lastPlayed.
            ApplicationEvents.Current.Quit();
        });
        using var second = Start();
        second.Run(() =>
        {
            Initialize(second);
            // A second start must keep the first installation date and not write a new one.
            Assert.Equal("2026-01-05 09:00:00", Preferences.GetString("installed"));
            Assert.Equal((2026, 9), (PlatformContext.Instance!.lastPlayed.Year, PlatformContext.Instance.lastPlayed.Hour));
        });
    }

    sealed class Listening(List<string> heard) : Component
    {
        /// <summary>
        /// Nothing here calls this method directly. It is reached by its name, so renaming it would
        /// silence the listener, and its argument must be an array with the old and the new
        /// version.
        /// </summary>
        void OnAppVersionChanged(object versions) => heard.AddRange((string[])versions);
    }

    [Theory]
    [InlineData("0.9.0", "0.9.0 1.0.0")]
    [InlineData("1.0.0", "")]
    public void The_first_start_after_an_update_is_told_to_all_who_listen(string before, string expected)
    {
        // Pretends that an earlier version ran last. The world is disposed at once so that the
        // next one finds the value in the folder.
        using (var old = Start()) old.Run(() => Preferences.SetString("CurrentVersion", before));
        // The second round has the same folder but expects silence, because the first start has
        // already stored the current version.
        for (var start = 0; start < 2; start++)
        {
            using var world = Start();
            world.Run(() =>
            {
                List<string> heard = [];
                // The listener sits on a child object, so the message has to travel down the tree
                // and not only reach the top.
                world.Add(new SceneObject { Children = [new SceneObject().With(new Listening(heard))] });
                Initialize(world);
                Assert.Equal(start == 0 ? expected : "", string.Join(' ', heard));
            });
        }
    }

    /// <summary>
    /// The stored text is read with the player's culture and rewritten in the fixed form. The Thai
    /// year 2567 is 2567 - 543 = 2024. American English takes the month first, and as there is no
    /// month 31 the value becomes empty.
    /// </summary>
    [Theory]
    [InlineData("de-DE", "31.01.2024 09:05:00", "2024-01-31 09:05:00")]
    [InlineData("th-TH", "31/1/2567 9:05:00", "2024-01-31 09:05:00")]
    [InlineData("en-US", "31.01.2024", "")]
    public void Dates_of_older_builds_are_read_in_the_players_language_or_dropped(string name, string stored, string expected)
    {
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo(name);
        using var world = Start();
        world.Run(() =>
        {
            Preferences.SetString("lastPlayed", stored);
            PlatformContext.MigrationDateTime("lastPlayed");
            Assert.Equal(expected, Preferences.GetString("lastPlayed"));
        });
    }

    [Fact]
    public void Without_consent_no_service_learns_who_plays()
    {
        // Filled inside the loop and read by IsKnown when it is called. It must be set before the
        // check, since every text contains an empty string.
        var id = "";
        bool IsKnown() =>
            File.Exists(Path.Combine(folder, "services.log")) && File.ReadAllText(Path.Combine(folder, "services.log")).Contains(id);
        // Refusal has to come first. Both rounds share the folder, and an entry written with
        // consent would still be there in the round without it.
        foreach (var agrees in (bool[])[false, true])
        {
            using (var world = Start("--country=DE"))
                world.Run(() =>
                {
                    Agreement.IsTOSAgreed = agrees;
                    Initialize(world);
                    world.Tick(60);
                    // Gives the services something to report, so that silence without consent is
                    // not merely due to nothing having happened.
                    Debugger.Error("something is wrong");
                    id = Profile.VID;
                    ApplicationEvents.Current.Quit();
                });
            // The log is read after the world is disposed, when anything written on closing is
            // there as well.
            Assert.Equal(agrees, IsKnown());
        }
    }

    [Fact]
    public void A_hang_of_the_last_run_is_reported()
    {
        using var world = new World(new WorldOptions { Time = new MachineTime(), Arguments = ["Glintmoor", "--country=KR"] });
        world.Run(() =>
        {
            Startup.Prepare();
            var reported = new List<string>();
            Debugger.OnSendAllowedLog += (level, text) => { if (level == LogLevel.Assert) reported.Add(text); };
            // Plants the note that a hanging run would have left behind. It must be there before
            // the AfterSceneLoad phase runs.
            Preferences.SetString("Device.HangReport", "It stood still.");
            Phases.Current.Run(Phase.AfterSceneLoad);
            world.Tick();
            Assert.Contains(reported, static text => text.Contains("Watchdog_Exit"));
            // The note is removed once reported, so the same hang is not told again at the next
            // start.
            Assert.False(Preferences.HasKey("Device.HangReport"));
        });
    }

    /// <summary>
    /// Implements the interface directly, because Progress would post its values to a context or
    /// another thread, and they could arrive late or out of order.
    /// </summary>
    sealed class Heard(List<float> values) : IProgress<float>
    {
        public void Report(float value) => values.Add(value);
    }

    [Fact]
    public void Consent_is_asked_where_it_must_be_and_told_to_who_waits_for_it()
    {
        using var world = Start("--country=DE");
        world.Run(() =>
        {
            var heard = new List<(Agreement.CONSENT, bool)>();
            Agreement.OnChangeConsentAgree += (type, agreed) => heard.Add((type, agreed));
            Initialize(world);
            // The listener is added before Initialize, and the start itself announces both
            // consents, though neither has been given.
            Assert.Equal([(Agreement.CONSENT.TOS_Agreed, false), (Agreement.CONSENT.Targeting_Ads_Agreed, false)], heard);

            var reported = new List<string>();
            Debugger.OnSendAllowedLog += (_, text) => reported.Add(text);
            Debugger.Verbose("before");
            // Writes the preference directly, which shows that the property takes its value from
            // there. "before" was logged without consent and is dropped for good, not held back
            // and sent later.
            Preferences.SetInt("GDPR_Agreed", 1);
            Assert.True(Agreement.IsTOSAgreed);
            Debugger.Verbose("after");
            Assert.EndsWith("after", Assert.Single(reported));
        });
    }

    [Fact]
    public void A_configuration_that_cannot_be_read_withdraws_no_consent()
    {
        using (var world = Start()) world.Run(() => Agreement.IsTOSAgreed = true);
        using var next = new World(new WorldOptions { DataFolder = folder });
        next.Run(() =>
        {
            // An unreadable configuration says nothing about a change of publisher, so the stored
            // consent has to stand.
            Resources.Replace("zaradavazuzo.configuration", "{ damaged");
            PublisherTransfer.Init();
            Assert.True(Agreement.IsTOSAgreed);
        });
        using var sold = new World(new WorldOptions { DataFolder = folder });
        sold.Run(() =>
        {
            // A readable configuration with a different publisher does withdraw it, because the
            // consent was not given to that one.
            Resources.Replace("zaradavazuzo.configuration", """{ "pubid": "another" }""");
            PublisherTransfer.Init();
            Assert.False(Agreement.IsTOSAgreed);
        });
    }

    [Fact]
    public void A_running_platform_makes_no_garbage()
    {
        using var world = Start();
        world.Run(() =>
        {
            Initialize(world);
            GlobalNetworkChecker.SetCheckerWithEngineDefault(5, 2, 600);
            // Touching the instance creates it now. Together with the 600 ticks that follow, this
            // keeps one-time allocations out of the measurement.
            _ = ServerTime.Instance;
            world.Tick(600);
            // Answers from other threads may allocate during one of the measurements, but not during all.
            var bytes = Enumerable.Range(0, 4).Min(_ => BytesOf(() => world.Tick(600)));
            // Allows at most 600 bytes over 600 ticks. Even the smallest object takes more than a
            // byte, so one allocation per tick would exceed this many times over.
            Assert.InRange(bytes, 0, 600);
        });

        static long BytesOf(Action act)
        {
            // Counts this thread's allocations only, and the total never shrinks, so a collection
            // in between does not disturb the difference.
            var before = GC.GetAllocatedBytesForCurrentThread();
            act();
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }

    sealed class Listener(int order, List<string> calls, bool fails = false) : IApplicationEventListener
    {
        public int callbackOrder => order;
        public void OnFocus(bool focused) { }
        public void OnQuit() => calls.Add($"quit {order}");

        public void OnPause(bool paused)
        {
            // The call is recorded before the exception is thrown, so a failing listener still
            // shows up in the list.
            calls.Add($"pause {order}");
            if (fails) throw new InvalidOperationException("on purpose");
        }
    }

    [Fact]
    public void Closing_the_game_tells_everybody_in_order_even_behind_one_that_fails()
    {
        using var world = Start();
        world.Run(() =>
        {
            var calls = new List<string>();
            // Added in the reverse of the expected order, which proves that callbackOrder decides
            // and not the order of adding. Both pauses come before the first quit, and the
            // listener that failed on pause still gets its quit.
            ApplicationEventHelper.AddListener(new Listener(32, calls));
            ApplicationEventHelper.AddListener(new Listener(0, calls, fails: true));
            Phone.Current.Leave();
            Assert.Equal(["pause 0", "pause 32", "quit 0", "quit 32"], calls);
        });
    }

    [Fact]
    public void Only_a_return_that_the_game_did_not_cause_counts_as_one()
    {
        using var world = Start();
        world.Run(() =>
        {
            Initialize(world);
            var returns = 0;
            Agreement.OnEnterFromApplicationPause += () => returns++;
            // The first return follows a recover point and is not counted. The second has none and
            // is, so one point excuses one return only.
            foreach (var point in new[] { "harrowby", "" })
            {
                if (point != "") Agreement.SetRecoverPoint(point);
                ApplicationEvents.Current.Pause(true);
                ApplicationEvents.Current.Pause(false);
            }
            Assert.Equal(1, returns);
        });
    }

    [Fact]
    public void An_answered_alert_may_open_the_next()
    {
        using var world = Start();
        world.Run(() =>
        {
            var answers = new List<string>();
            NativeInterface.SystemAlert("First", "Do you like jewels?", "Yes", "No", yes =>
            {
                answers.Add($"first {yes}");
                // Opened from within the first alert's answer, while that alert is still being
                // dealt with. Closing the first must not take the second with it.
                NativeInterface.ShowAlert("Second", "Good.", "OK", again => answers.Add($"second {again}"));
            });
            Press("No");
            Press("OK");
            Assert.Equal(["first False", "second True"], answers);
            Assert.Null(world.Root.Find("Alert"));

            // Looks the alert up anew each time, because the one on screen changes. Single fails
            // when the button is missing or appears twice, and the tick lets the click take
            // effect.
            void Press(string button)
            {
                world.Root.Find("Alert")!.GetAllInChildren<Button>().Single(b => b.Text == button).Click();
                world.Tick();
            }
        });
    }

    sealed class Behind : Component, IEscapeListener
    {
        public int Escapes;
        public void OnEscape() => Escapes++;
    }

    /// <summary>
    /// Escape counts as the second button, so the answer is False. It must be given once only, and
    /// the press must not also reach the listener behind.
    /// </summary>
    [Fact]
    public void Escape_answers_an_alert_and_leaves_alone_what_lies_behind()
    {
        using var world = Start();
        var (behind, answers) = (new Behind(), new List<bool>());
        world.Run(() =>
        {
            NativeInterface.SystemAlert("Buy?", "It's free.", "Yes", "No", answers.Add);
            world.Add(new SceneObject().With(behind));
            // Pushed after the alert was opened, so going by the newest listener alone would hand
            // it the first press. The alert has to win all the same.
            EscapeButtonHandler.Instance.PushListener(behind);
        });
        Press();
        Assert.Equal(("False", 0), (string.Join(" ", answers), behind.Escapes));
        // The next press goes to what lies behind, however soon it follows.
        Press();
        Assert.Equal(("False", 1), (string.Join(" ", answers), behind.Escapes));

        void Press()
        {
            // Press and release get a tick each, so the game sees them in separate frames, as with
            // a real key.
            foreach (var kind in new[] { InputKind.KeyDown, InputKind.KeyUp })
            {
                world.Run(() => Input.Current.Report(new InputEvent(kind, default, Key: Key.Escape)));
                world.Tick();
            }
        }
    }

    [Fact]
    public void Only_the_player_reads_his_secrets()
    {
        // The first world is closed before the second starts, so the secret must come from the
        // folder and not from memory.
        using (var world = Start()) world.Run(() => Secrets.Set("token", "very secret"));
        using var next = Start();
        next.Run(() =>
        {
            Assert.Equal("very secret", Secrets.Get("token"));
            // Unix file modes do not exist on Windows. Elsewhere the folder must be open to its
            // owner alone, with no rights for group or others.
            if (!OperatingSystem.IsWindows())
                Assert.Equal(
                    UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute,
                    File.GetUnixFileMode(Path.Combine(folder, "private")));
            Secrets.Clear();
            // Searches every file in the folder, so a copy left in some other place or in a backup
            // would be found too.
            Assert.DoesNotContain(
                Directory.GetFiles(folder, "*", SearchOption.AllDirectories), f => File.ReadAllText(f).Contains("very secret"));
        });
    }
}
