/*
 * Tests small helpers, from logging, consent and device calls to dates, records and collections,
 * inside one simulated world per test. The constructor prepares the game and then collects log
 * lines in a shared list, which some tests read back. Work that touches the game goes through
 * world.Run, and results that come a frame later are checked after world.Tick. The world's clock
 * stands at a fixed date, so expected times can be written as constants.
 */
using Glintmoor.Game.Attic;
using System.Text;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Shell;
using Agreement = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Platform;

/// <summary>Small helpers on which the rest of the game relies.</summary>
public sealed class CoreTests : IDisposable
{
    /// <summary>
    /// Germany is chosen so that consent starts out as not given, and the developer switch goes
    /// with the test of the time label.
    /// </summary>
    readonly World world = new(new WorldOptions { Arguments = ["Glintmoor", "--country=DE", "--developer"] });
    readonly List<string> lines = [];

    public CoreTests() => world.Run(() =>
    {
        Startup.Prepare();
        // Listening starts after Prepare, so lines written during preparation are not in the list.
        Log.Written += line => lines.Add(line.Text);
    });

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The category on this class is read by reflection in the logging test, and the record itself
    /// serves the document test, so both depend on it.
    /// </summary>
    [LogCategory("board")]
    sealed class Sample : RecordBase<Sample.Kept>
    {
        public Sample(IRecorder recorder) : base(recorder) { }
        public override string Key => "sample";
        public sealed class Kept { public int Count; }
    }

    [Fact]
    public void Only_wanted_parts_of_the_game_write_their_lines() => world.Run(() =>
    {
        var category = typeof(Sample).GetCustomAttributes(false).OfType<LogCategoryAttribute>().Single().category;
        Debugger.LogWithCategory(category, LogLevel.Warning, "unheard");
        // The same category is refused before this line and accepted after it. The first message
        // must therefore come before the category is added.
        Debugger.allowedCategories.Add(category);
        Debugger.LogWithCategory(category, LogLevel.Warning, "heard");
        DebuggerInitializer.Initialize();
        Assert.DoesNotContain(lines, static l => l.EndsWith("unheard"));
        // The bar matters, because "unheard" also ends with "heard".
        Assert.Contains(lines, static l => l.EndsWith("|heard"));
        Assert.Contains("\"store_type\":\"GoogleStore\"", lines[^1]);
    });

    [Fact]
    public void Whoever_waits_for_consent_or_the_start_is_told_at_once() => world.Run(() =>
    {
        var told = new List<string>();
        Agreement.OnChangeConsentAgree += (type, agreed) => told.Add($"{type} {agreed}");
        // This handler waits for a tick before it reports, so "ready" is still missing when the
        // two consent messages are compared and appears only after world.Tick.
        Agreement.OnCompleteInitialize += async _ => { await Wait.Tick(); told.Add("ready"); };
        Agreement.InitConsent();
        Agreement.InvokeOnCompleteInitialize();
        Assert.Equal(["TOS_Agreed False", "Targeting_Ads_Agreed False"], told);
        world.Tick();
        Assert.Equal("ready", told[^1]);
    });

    [Fact]
    public void Developers_see_that_time_runs_faster()
    {
        world.Run(() =>
        {
            new PlatformContext().Initialize();
            Profile.SetUserLv(Profile.DEFAULT_USER_LV);
            ApplicationEventHelper.Initialize();
            world.Clock.Scale = 2;
        });
        // The label is brought up to date by a tick, so each change of the clock's scale needs one
        // before the label is read.
        world.Tick();
        var menu = (Label)world.Root.FindAnywhere("PlatformContextMenu")!;
        Assert.Equal((true, "Time x2.0"), (menu.IsShown, menu.Text));
        world.Clock.Scale = 1;
        world.Tick();
        Assert.False(menu.IsShown);
    }

    [Fact]
    public void A_watchdog_serves_where_nothing_can_hang() => world.Run(() =>
    {
        Watchdog.Start();
        Watchdog.Timeout = 9.5f;
        Assert.Equal((9.5f, false), (Watchdog.Timeout, Watchdog.TryGetStacktrace(out _)));
        Assert.Contains("[Watchdog] Timeout set to 9.50s", lines);
    });

    [Fact]
    public void The_device_answers_what_it_is_asked() => world.Run(() =>
    {
        const string camera = "android.permission.CAMERA";
        var answers = new List<int>();
        Assert.Equal(1, NativeInterface.HasPermission(camera));
        // The dialog is refused with one click. The second request finds its answer without
        // another click, which is why a single click yields two zeros.
        NativeInterface.GrantPermission(camera, answers.Add);
        ((Button)world.Root.FindAnywhere("Refuse")!).Click();
        NativeInterface.GrantPermission(camera, answers.Add);
        Assert.Equal([0, 0], answers);
        AndroidExt.SetMediaVolume(6);
        // Volume 6 corresponds to .4 of the full range, that is 6 of 15 steps.
        Assert.Equal((6, .4f), (AndroidExt.GetMediaVolume(), SoundOutput.Current.DeviceVolume));
        // While the phone plays its own music, the game's background music must not start, even
        // though PlayBGM is called.
        Phone.Current.IsMusicPlaying = true;
        VoskSoundHelper.PlayBGM(SoundClip.AllNames.First());
        Assert.False(VoskSoundHelper.IsPlayingBGM());
        // The answers of a device without native code.
        Assert.Equal(("KR", "empty", 0, "Unknown"), (
            new DummyExt().GetCurrentLocaleID(),
            new DummyExt().VendorIdentifier(),
            new DummyExt().HasPermission(camera),
            new DummyExt().GetWebViewVersion()));
    });

    [Fact]
    public void Records_are_kept_in_any_document() => world.Run(() =>
    {
        var document = new MemoryDocument();
        var sample = new Sample(document);
        sample.Record.Count = 3;
        // Save puts the record into the document under its key, so a second Sample built on the
        // same document reads the count of 3 back.
        sample.Save();
        document.Set("name", "Ž");
        document.SaveAll();
        Assert.Equal((1, 3), (document.Version, new Sample(document).Record.Count));
        // The sample is removed before copying, so the copy is compared by its version and the
        // plain value only. The version must survive serialization as well.
        document.DeleteKey("sample");
        var copy = DocumentJsonSerializer.Deserialize<MemoryDocument>(DocumentJsonSerializer.Serialize(document))!;
        Assert.Equal((1, "Ž"), (copy.Version, copy.Get("name", "")));

        Assert.True(Profile.IsServerReportDate);
        // With nothing stored a report is due. A stored time in 2030 lies ahead of the world's
        // clock, so none is due any more.
        Preferences.SetString("UserStaticsReportTime", "2030-01-01 00:00:00");
        Assert.False(Profile.IsServerReportDate);

        using var bytes = new MemoryStream();
        ProtoBuf.Serializer.Serialize(bytes, new CollectBlock { blockNumber = 5, color = 2 });
        // Protocol Buffers writes a tag before each value: 08 is field 1 as a varint, followed by
        // 05, and 10 is field 2, followed by 02. A changed field number would change these bytes.
        Assert.Equal("08051002", Convert.ToHexString(bytes.ToArray()));
    });

    /// <summary>
    /// The two helpers round differently. 5400 seconds are one and a half hours, which the friendly
    /// text cuts to 1 and the brief one rounds to 2. Likewise 100 seconds ahead are "A Minute" in
    /// one and "2 Min" in the other. Negative seconds lie in the past.
    /// </summary>
    [Theory]
    [InlineData(-20, "20 Seconds Ago", "Seconds")]
    [InlineData(-5400, "1 Hours Ago", "2 Hrs")]
    [InlineData(100, "In A Minute", "2 Min from Now")]
    [InlineData(200000, "In 2 Days", "2 Days from Now")]
    [InlineData(-2700, "An Hour Ago", "1 Hr")]
    [InlineData(-108000, "Yesterday", "1 Day")]
    [InlineData(5616000, "In 2 Months", "2 Months from Now")]
    [InlineData(-34560000, "One Year Ago", "a Year")]
    public void Moments_are_near_or_far(int seconds, string friendly, string brief) => world.Run(() =>
        Assert.Equal((friendly, brief), (
            DateTimeHelper.GetFriendlyRelativeTime(world.Clock.Now.UtcDateTime.AddSeconds(seconds)),
            DateTimeHelper.ToRelativeDate(TimeSpan.FromSeconds(-seconds)))));

    [Fact]
    public void Small_helpers_keep_their_word() => world.Run(() =>
    {
        Assert.Equal(
            (PlatformContext.StoreType.GoogleStore, PlatformContext.StoreType.WindowsStore, "ios"),
            (StoreTypeExtensions.FromLabel("Android"), StoreTypeExtensions.FromAbbr("MS"), PlatformContext.StoreType.AppleStore.ToLabel()));
        var steps = new StringBuilder();
        // The first action runs when the guard is made and the second when it is disposed, so the
        // letters come out as a, b, c.
        using (new DisposeGuard(() => steps.Append('a'), () => steps.Append('c'))) steps.Append('b');
        // With room for two, adding 3 pushes out 1. Pop then takes the newest, 3, and leaves one
        // item.
        var newest = new CircularQuene<int>(2) { 1, 2, 3 };
        var listeners = new BaseInterfaceList<Action<int>>();
        listeners.Add(n => steps.Append(n));
        listeners.Traverse(static (listener, n) => listener(n), newest.Pop());
        Assert.Equal(("abc3", 1), (steps.ToString(), newest.Count));
        // The pattern ignores case and must cover the whole text, so "?ello" fails on the ".txt"
        // that follows. A backslash is an ordinary character.
        Assert.Equal((true, false, true), ("Hello.txt".Like("h*.TXT"), "Hello.txt".Like("?ello"), "a\\xb".Like("a\\*b")));
        // Surrounding spaces are ignored, but the length must be a multiple of four and an equals
        // sign may stand only at the end.
        Assert.Equal((true, false, false), (" QUJD ".IsBase64String(), "QUJ".IsBase64String(), "QU=D".IsBase64String()));
        // Equality and order rest on the number alone. The names "hearts" and "other" do not make
        // two timers differ.
        var kind = new TimerType(3, "hearts");
        Assert.Equal((true, true, -1), (kind.Equals((object)new TimerType(3, "other")), kind == 3, kind.CompareTo(4)));
        var place = new SceneObject { Position = new(1, 1) };
        place.AddLocalPositionY(2);
        Assert.Equal(new(1, 3), place.Position);
        // Fifty hours are two days and two hours, which count as 3 because days are rounded up.
        // Below a day the time is shown as a clock, and zero gives the second text.
        Assert.Equal(("in 3 days", "over", "02:00:05"), (
            TimeSpan.FromHours(50).ToRemainTimeText("in {0} days", ""),
            TimeSpan.Zero.ToRemainTimeText("", "over"),
            new TimeSpan(2, 0, 5).ToRemainTimeText("", "over")));
    });
}
