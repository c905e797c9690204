/*
 * Checks the toolkit's helpers: versions, messages, members by name, chance, stored objects,
 * routines, countdowns, grids, scene objects, daily rewards and lists of sprites, materials and
 * texts. A test that needs the engine makes its own World, works inside Run and lets time pass
 * itself, with Tick for frames and Clock.Shift for hours and days. The steps of such a test build
 * on each other, since many helpers are static and keep what earlier lines told them. Where
 * Startup.Prepare is called, it comes before the other steps.
 */
using System.Globalization;
using System.Text;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Older;
using Glintmoor.Game.Attic.Utility;
using Glintmoor.Game.Devtools.Editor;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit.Utility;
using TimerManager = Glintmoor.Game.Attic.Utility.TimerManager;

namespace Glintmoor.Game.Tests.Toolkit;

public class LibraryTests
{
    [Fact]
    public void Versions_are_compared_by_what_both_of_them_have()
    {
        QarnVersion Of(string? name, int? code) => new(name, code);
        // The parts are compared as numbers, so 10 beats 9, although as text "1.10.0" would come
        // before "1.9.9". Words around the digits don't count.
        Assert.True(new SemanticVersion("1.10.0") > new SemanticVersion("version 1.9.9-beta"));
        Assert.Equal(new SemanticVersion("2.0.0").GetHashCode(), new SemanticVersion("release 2.0.0").GetHashCode());
        // The code decides before the name: 7 beats 5 even with the lower name. With equal codes
        // the name decides, and a missing name leaves the decision to the codes.
        Assert.True(Of("1.0.0", 7) > Of("2.0.0", 5) && Of("1.0.1", 5) > Of("1.0.0", 5) && Of("1.0.1", 5) > Of(null, 4));
        // One side has only a name and the other only a code, so there is nothing to order them
        // by. Ordering throws, while Equals just answers false.
        Assert.Throws<InvalidOperationException>(() => Of("1.0.0", null) > new QarnVersion(5));
        Assert.False(Of("1.0.0", null).Equals(new QarnVersion(5)));
        Assert.Throws<InvalidCastException>(() => new SemanticVersion("1.2"));
    }

    [Fact]
    public void A_message_reaches_all_who_listen_with_its_signature()
    {
        using var world = new World();
        world.Run(() =>
        {
            var heard = new List<string>();
            Callback<int> first = n => heard.Add($"a{n}"), second = n => heard.Add($"b{n}");
            Messenger<int>.AddListener("score", first);
            Messenger<int>.AddListener("score", second);
            Messenger<int>.Broadcast("score", 5);
            // The listeners that are already there fix the signature of "score" as a single int.
            // Another type or another count of arguments throws instead of being passed over.
            Assert.Throws<MessengerInternal.ListenerException>(() => Messenger<string>.AddListener("score", static _ => { }));
            Assert.Throws<MessengerInternal.BroadcastException>(() => Messenger<int, int>.Broadcast("score", 1, 2));
            Messenger<int>.RemoveListener("score", first);
            Messenger<int>.Broadcast("score", 6);
            Assert.Equal(["a5", "b5", "b6"], heard);
            Messenger<int>.RemoveListener("score", second);
            // The last listener is gone by now, so removing it again throws. A plain Broadcast
            // also throws when nobody listens, and only the mode in the last call lets it pass
            // silently.
            Assert.Throws<MessengerInternal.ListenerException>(() => Messenger<int>.RemoveListener("score", second));
            Assert.Throws<MessengerInternal.BroadcastException>(() => Messenger.Broadcast("score"));
            Messenger.Broadcast("score", MessengerMode.DONT_REQUIRE_LISTENER);
        });
    }

    [Fact]
    public void Members_are_found_by_exact_name_and_type()
    {
        // The value "a" is there twice, to show that Remove takes out just the first one and keeps
        // the order of the rest, which leaves "ba".
        var (sample, watchers) = (new Sample(), new Subject<string> { "a", "b", "a" });
        Assert.True(PmbxTool.SetMemberValue(sample, "Count", 4));
        Assert.True(PmbxTool.GetMemberValue<int>(sample, "Count", out var count) && count == 4);
        Assert.True(PmbxTool.SetMemberValue<string?>(sample, "Name", "x") && sample.Name == "x");
        // An int field isn't read as a long, although C# would convert the value, and a private
        // field isn't found. Both calls must answer false for the whole to be false.
        Assert.False(PmbxTool.GetMemberValue<long>(sample, "Count", out _) || PmbxTool.SetMemberValue(sample, "hidden", 1));
        // Unlike SetMemberValue, this reaches the private field. Hidden then reads 3 in place of
        // the initial 1.
        sample.SetFieldValue("hidden", 3);
        Assert.Equal((3, true), (sample.Hidden, sample.HasProperty("Name")));
        watchers.Remove("a");
        Assert.Equal("ba", string.Concat(watchers));
        var all = new StringBuilder();
        AotSafe.ForEach<string>(watchers, w => all.Append(w));
        Assert.Equal("ba", all.ToString());
    }

    /// <summary>
    /// Has one member of each kind that matters here: a public field, a property, a private field
    /// that can be read through Hidden, and a delegate, which can't be stored.
    /// </summary>
    sealed class Sample
    {
        public int Count;
        public string? Name { get; set; }
        int hidden = 1;
        public int Hidden => hidden;
        public Action? Told;
    }

    [Fact]
    public void A_copied_source_of_chance_goes_on_with_the_same_numbers()
    {
        using var world = new World();
        world.Run(() =>
        {
            // .NET uses different generators inside Random with and without a seed, so the clone
            // has to manage both.
            foreach (var source in (Random[])[new Random(7), new Random()])
            {
                // One number is drawn first, so the copy has to take over a state in the middle of
                // the sequence and not just the seed.
                source.Next();
                var copy = source.DeepClone();
                // ToArray draws the five numbers of the source before the copy draws any. If the
                // two shared their state, the copy would give the five numbers after those and the
                // test would fail.
                Assert.Equal(Enumerable.Range(0, 5).Select(_ => source.Next()).ToArray(), Enumerable.Range(0, 5).Select(_ => copy.Next()));
            }
            // The shuffle is done anew at each enumeration, so two calls of ToArray give two
            // orders. That they agree by chance is one case in 50!, and sorting shows that no
            // number is lost or doubled.
            var shuffled = Enumerable.Range(0, 50).Shuffle(null);
            Assert.NotEqual(shuffled.ToArray(), shuffled.ToArray());
            Assert.Equal(Enumerable.Range(0, 50), shuffled.Order());
        });
    }

    [Fact]
    public void An_object_is_kept_whole_without_what_has_no_stored_form()
    {
        using var world = new World();
        world.Run(() =>
        {
            // Must be set before Save, as the sample carries a delegate. Told then comes back as
            // null, while the other members keep their values, also the letter outside ASCII.
            PrefsSerializer.handleNonSerializable = true;
            PrefsSerializer.Save("sample", new Sample { Count = 3, Name = "Ž", Told = static () => { } });
            var read = PrefsSerializer.Load<Sample>("sample")!;
            Assert.Equal((3, "Ž", null), (read.Count, read.Name, read.Told));
            // A key that was never saved gives null and doesn't throw.
            Assert.Null(PrefsSerializer.Load<Sample>("other"));
        });
    }

    [Fact]
    public void Routines_run_one_after_another_in_turns_or_held_together()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            var steps = new StringBuilder();
            // Writes its name once per step and then yields, so the order of the letters shows
            // whose turn it was.
            IEnumerator<object?> Count(char name)
            {
                for (var i = 0; i < 2; i++)
                {
                    steps.Append(name);
                    yield return null;
                }
            }
            string After(Tasks tasks)
            {
                // Both kinds of tasks write into the same builder, so what the former run left has
                // to go first.
                steps.Clear();
                tasks.Add(Count('a'));
                tasks.Add(Count('b'));
                tasks.Add(new FuncTask(() => steps.Append('!')));
                tasks.onComplete += () => steps.Append('.');
                TaskRunner.Instance.Run(tasks);
                world.Tick(20);
                return steps.ToString();
            }
            // One after another, "a" ends both of its steps before "b" begins. In turns, the first
            // round gives "ab!" and the second "ab", because the function is done after one step.
            // The full stop comes once, after the last task.
            Assert.Equal("aabb!.", After(new SerialTasks()));
            Assert.Equal("ab!ab.", After(new ParallelTasks()));

            steps.Clear();
            TaskRunner.Instance.RunManaged(Count('m'));
            // Pausing comes before the first tick, and not even one letter is written. So
            // RunManaged itself doesn't take the first step, and the routine loses nothing by the
            // pause.
            TaskRunner.Instance.PauseManaged();
            world.Tick(5);
            Assert.Equal("", steps.ToString());
            TaskRunner.Instance.ResumeManaged();
            world.Tick(5);
            Assert.Equal("mm", steps.ToString());

            // The next use makes a new runner, which stays.
            TaskRunner.Instance.Destroy();
            for (var i = 0; i < 2; i++)
            {
                TaskManager.DoNextFrame(() => steps.Append('n'));
                world.Tick(2);
            }
            Assert.Equal("mmnn", steps.ToString());
        });
    }

    [Fact]
    public void A_stored_countdown_goes_on_in_another_language()
    {
        using var world = new World();
        // The culture isn't part of the world and would outlast it, so it's put back in the
        // finally block even when an assertion fails.
        var before = CultureInfo.CurrentCulture;
        try
        {
            world.Run(() =>
            {
                TimerManager.SetTimer("oven", world.Clock.Now.DateTime.AddHours(26));
                // This culture has another calendar and other ways to write dates. The text was
                // stored before the switch and is read after it, so its form must not depend on
                // the culture.
                CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("ar-SA");
                // Nothing was set under the name "stored", so the timer has to come from the
                // copied text alone.
                Preferences.SetString("stored", Preferences.GetString("oven"));
                var timer = TimerManager.GetTimer("stored")!;
                // Whole days are left out of the display: 26 hours show as 02:00:00.
                Assert.Equal(("02:00:00", false), (timer.Display, timer.IsDone));
                // The clock is now 27 hours on, one hour past the end at 26. The same timer object
                // shows it, so it reads the clock at each question.
                world.Clock.Shift += TimeSpan.FromHours(27);
                Assert.Equal(("-01:00:00", true), (timer.Display, timer.IsDone));
                Assert.Null(TimerManager.GetTimer("fridge"));
            });
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    enum Colour { Red, Green, Blue }

    [Fact]
    public void Numbers_lists_and_chance_follow_their_rules()
    {
        using var world = new World();
        world.Run(() =>
        {
            // Max and Min count the number they are called on as well: 3, 9 and 4 give 9, and 3, 9
            // and 2 give 2. A one-sided clamp leaves 5 alone below its limit of 8.
            Assert.Equal((10, 1, 5, 9, 2), (20.Clamp(1, 10), 0.ClampMin(1), 5.ClampMax(8), 3.Max(9, 4), 3.Min(9, 2)));
            // Both ends wrap around: after Blue comes Red, and before Red comes Blue.
            Assert.Equal((Colour.Red, Colour.Blue), (Colour.Blue.NextOrFirst(), Colour.Red.PrevOrLast()));
            // The second array is a copy, because Shuffle changes the array it gets. The same seed
            // must bring both into the same order.
            int[] order = [0, 1, 2, 3, 4], again = [.. order];
            ListEx.Shuffle(order, 7);
            ListEx.Shuffle(again, 7);
            Assert.Equal(order, again);
            // Repeat hands out one and the same generator three times, so these are three numbers
            // in a row and not three first numbers.
            Assert.Equal([38, 7719, 21238], Enumerable.Repeat(new MSRandom(0), 3).Select(static r => r.Next()));
            Assert.All(Enumerable.Range(0, 200), static _ => Assert.InRange(GaussianRandom.NextClamped(10, 3, 8, 12), 8, 12));
            Assert.Equal(UserUniqueIndex.GetUniqueIndex(5), UserUniqueIndex.GetUniqueIndex(5));
            // The form with days begins above 24 hours: exactly one day is still shown in hours.
            // From 26 hours the two left over are dropped.
            Assert.Equal(("1 days", "24:00:00"), (TimeSpan.FromHours(26).ToPrettyString(), TimeSpan.FromDays(1).ToPrettyString()));
            Assert.True(Define.IS_ANDROID == ApplicationUtil.IsAndroid && Define.IS_IOS == ApplicationUtil.IsIOS);
        });
    }

    [Fact]
    public void Grids_and_pictures_are_cut_and_laid_together()
    {
        using var world = new World();
        world.Run(() =>
        {
            // The first index is the column and the second the row, counted upwards, so Print
            // starts with 3, 6, 9. The cell in the middle holds 0, with 2 to its left and 6 above
            // it. The wider search adds 3 and 9 from the upper corners.
            byte[,] grid = { { 1, 2, 3 }, { 4, 0, 6 }, { 7, 8, 9 } };
            Assert.Equal((byte[])[2, 6], VoskTool.Get3Neighbors(grid, new(1, 1)).Order());
            Assert.Equal((byte[])[2, 3, 6, 9], VoskTool.Get5Neighbors(grid, new(1, 1)).Order());
            var written = "";
            // Each entry replaces the one before, so the whole grid must arrive as a single entry
            // of the log.
            Log.Written += line => written = line.Text;
            VoskTool.Print(grid);
            Assert.Equal("369\n208\n147\n", written);

            static Bitmap One(Color color) => VoskTool.CreateDummyTexture(2, 2, color);
            var sheet = VoskTool.CreateDummyTexture(4, 4, Color.Clear);
            // The pictures fill the sheet row by row: red and green side by side, blue in the next
            // row. Nothing is left for the last quarter, which stays clear.
            VoskTool.MergeTexture2D(sheet, [One("#ff0000"), One("#00ff00"), One("#0000ff")], 2, 2);
            // Four bytes per pixel are read as one number. On a little-endian machine the first
            // byte ends up lowest, so opaque red reads as 0xff0000ff.
            uint At(int x, int y) => BitConverter.ToUInt32(sheet.Pixels, (y * 4 + x) * 4);
            Assert.Equal((0xff0000ffu, 0xff00ff00u, 0xffff0000u, 0u), (At(0, 0), At(3, 1), At(1, 2), At(2, 2)));
            Assert.Equal(0x80102030u, VoskTool.ColorToUInt(VoskTool.UIntToColor(0x80102030)));
        });
    }

    sealed class Board : WhiteBoardComponent<Board>;

    [Fact]
    public void Objects_are_found_measured_and_switched()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            var child = new Element { Name = "Child", Width = 10, Height = 20, X = 50 }.With(new Board(), new Recycler(), new Recycler());
            var top = new Canvas
            {
                Name = "Top",
                Children = [new Element { Name = "Middle", Width = 40, Height = 40, Children = [child] }],
            };
            world.Add(top);
            Assert.Equal("Top/Middle/Child", child.GetFullName());
            Assert.Same(child, Board.Instance!.Object);
            // Places are measured from the centres: the middle element reaches from -20 to 20 and
            // the child, 10 wide at 50, from 45 to 55. Together that is -20 to 55, or 75.
            Assert.Equal(75, top.Children[0].GetBoundsRecursive().Width);
            // Counts Middle and Child, so GetChildren goes below the first level.
            Assert.Equal(2, top.GetChildren()!.Length);
            // The child carries two of these components but gives only one to the list. When none
            // is left, the answer is null and not an empty list.
            Assert.Single(top.GetComponentsInChildren<Recycler>()!);
            child.RemoveComponents<Recycler>();
            Assert.Null(top.GetComponentsInChildren<Recycler>());
            // Half a second is about 30 ticks, so the child is still active after 29 and switched
            // off after 31.
            _ = child.DelayedActiveAsync(.5f, false);
            world.Tick(29);
            Assert.True(child.IsActive);
            world.Tick(2);
            Assert.False(child.IsActive);

            // Only developers see this object.
            var hidden = new SceneObject().With(new ActiveWhen { activeWhenCheat = true });
            world.Add(hidden);
            Assert.False(hidden.Active);

            SpriteAtlas? atlas = null;
            SpriteAtlasLoader.OnAtlasRequested("frost", found => atlas = found);
            // No atlas has this name, so the callback must stay silent. If it ran, it would clear
            // the atlas that the lines below need.
            SpriteAtlasLoader.OnAtlasRequested("nowhere", found => atlas = null);
            SpriteAtlasLoader.OnAtlasRegistered(atlas!);
            var own = new Game.Attic.Utility.SpriteCacheManager { atlases = ["frost"] };
            world.Add(new SceneObject().With(own));
            Assert.Equal(atlas!.GetSprite("icon"), own.GetSprite("icon"));
        });
    }

    [Fact]
    public void Motions_are_waited_for_until_the_object_rests()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            var dancer = new SceneObject();
            Animator animator = new();
            // The hop takes half a second and starts the idle state when it ends. That one turns
            // without end, so waiting for it can't mean waiting until it stops.
            animator.State("hop", () => dancer.MoveBy(new(0, 10), .5).OnComplete(() => animator.Play("idle")))
                .State("idle", () => dancer.RotateBy(10, .5).SetLoops(-1));
            var sound = new AnimationSound();
            world.Add(dancer.With(animator, sound));
            var clip = SoundClip.AllNames.First();
            sound.Play(clip);
            animator.Play("hop");
            var (one, all) = (animator.WaitForCurrentClip(), animator.WaitUntilIdleClip());
            // After 40 ticks the hop, about 30 ticks long, is over, but the wait for idling is
            // not. It has ended by tick 100.
            world.Tick(40);
            Assert.True(one.IsCompleted && !all.IsCompleted);
            world.Tick(60);
            Assert.True(all.IsCompleted);
            // Switching the object off also silences the clip that its sound component started.
            dancer.Active = false;
            Assert.False(VoskSoundHelper.IsPlaying(clip));
            dancer.Active = true;
            dancer.SlideX(30, .2f);
            world.Tick(20);
            Assert.Equal(30, dancer.X);
        });
    }

    [Fact]
    public void New_things_come_later_to_some_devices_and_a_reward_once_a_day()
    {
        using var world = new World();
        world.Run(() =>
        {
            // No install date is stored yet, and the new thing is active at once. With a date in
            // the past, the device first has to wait its number of days.
            Assert.True(IncrementalUpdate.IsActive("new", 7));
            PrefsUtil.SetDateTime("installed", new(2020, 1, 1));
            var wait = IncrementalUpdate.GetSeedIdx(7);
            // The wait may be 0 days, so the expected answer is worked out from it and not written
            // down.
            Assert.Equal(wait < 1, IncrementalUpdate.IsActive("newer", 7));
            world.Clock.Shift += TimeSpan.FromDays(wait);
            Assert.True(IncrementalUpdate.IsActive("newer", 7));

            DailyReward.timeType = DailyReward.TIME_TYPE.DAY_1;
            DailyReward.limit = 3;
            var days = new List<int>();
            for (var i = 0; i < 4; i++)
            {
                Assert.True(DailyReward.IsRewardDay);
                days.Add(DailyReward.GetRewardDay());
                DailyReward.MarkTodayReward();
                // On days 1 to 3 the mark ends the reward day. On the fourth the limit of 3 is
                // used up: the day is -1, and marking it changes nothing.
                Assert.Equal(days[^1] < 0, DailyReward.IsRewardDay);
                world.Clock.Shift += TimeSpan.FromDays(1);
            }
            Assert.Equal([1, 2, 3, -1], days);

            // From 23:00 to 01:00, 26 hours later, only one day has passed.
            (DailyReward.timeType, DailyReward.limit) = (DailyReward.TIME_TYPE.HOUR_24, 20);
            // Sets the clock to 23:00 of the same date. Later than that, the difference is
            // negative and the clock goes back.
            world.Clock.Shift += TimeSpan.FromHours(23) - world.Clock.Now.TimeOfDay;
            var day = DailyReward.GetRewardDay();
            DailyReward.MarkTodayReward();
            world.Clock.Shift += TimeSpan.FromHours(26);
            Assert.Equal(day + 1, DailyReward.GetRewardDay());

            // After 17 missed days no day is left of the 20. The first one comes again, and is the one that's marked.
            DailyReward.isRepeatDailyReward = true;
            world.Clock.Shift += TimeSpan.FromDays(16);
            Assert.Equal(1, DailyReward.GetRewardDay());
            DailyReward.MarkTodayReward();
            // Only day 1 is marked, so the marks of the former round were dropped when the count
            // began again.
            Assert.Equal([1], Enumerable.Range(1, DailyReward.limit).Where(DailyReward.HasRecivedReward));
        });
    }

    [Fact]
    public void Tables_of_others_keep_their_texts_to_themselves()
    {
        using var world = new World();
        world.Run(() =>
        {
            var texts = new LoadOnlyLocalizationManager();
            texts.localizationString.LoadStringInfos([
                new() { key = "Language", values = ["English"] },
                new() { key = "ok", values = ["Fine, \"thanks\""] },
            ]);
            using var file = new MemoryStream();
            // The writer is closed before the bytes are taken, so that nothing stays behind in a
            // buffer. The comma, the quotes and the line break within the cells must survive the
            // way there and back.
            using (var writer = new CsvFileWriter(file)) writer.WriteRow(["ok", texts.GetString("ok"), "two\nlines"]);
            CsvRow row = [];
            using var reader = new CsvFileReader(new MemoryStream(file.ToArray()));
            Assert.True(reader.ReadRow(row));
            Assert.Equal(["ok", "Fine, \"thanks\"", "two\nlines"], row);
        });
    }

    [Fact]
    public void A_name_belongs_to_the_list_that_brings_it()
    {
        using var world = new World();
        world.Run(() =>
        {
            SpriteCacheScriptable frost = new() { atlases = ["frost"] }, lantern = new() { atlases = ["lantern"] };
            // Both lists have an "icon", and the one given first wins. The null among them is
            // passed over.
            SpriteCacheHelper.InitializeManually(frost, lantern, null);
            var icon = SpriteCacheHelper.Get("icon");
            Assert.Equal("frost/icon", icon!.Name);
            SpriteCacheHelper.RemoveSpriteCacheScriptable(frost);
            Assert.Equal(("lantern/icon", "icon-star"), (SpriteCacheHelper.Get("icon")!.Name, SpriteCacheHelper.Get("icon-star")!.Name));
            // The lantern list is still registered, and adding it a second time throws.
            Assert.Throws<ArgumentException>(() => SpriteCacheHelper.AddSpriteCacheScriptable(lantern));

            Assert.Equal(1, MaterialCacheHelper.Get("asleep")!.Grey);
            // Own materials take the place of the whole former set, so "asleep", found a line
            // before, is gone afterwards.
            MaterialCacheHelper.InitializeManually(new MaterialCacheScriptable { materials = { ["own"] = new() { Additive = true } } });
            Assert.True(MaterialCacheHelper.Get("own")!.Additive && MaterialCacheHelper.Get("asleep") == null);
            Assert.Equal((Color)"#ffc23a", StyleCacheHelper.Get("golden")!.Bottom);
            StyleCacheHelper.InitializeManually(new StyleCacheScriptable { styles = { ["golden"] = TextStyle.Body } });
            Assert.Same(TextStyle.Body, StyleCacheHelper.Get("golden"));

            // Atlases at the same place of two themes replace each other.
            VoskTheme themes = new()
            {
                themeInfos =
                [
                    new() { themeName = "day", collections = ["sun", "sky"] },
                    new() { themeName = "night", collections = ["moon"] },
                ],
            };
            // An atlas is swapped for the one at the same position in the wanted theme: "sun" and
            // "moon" both stand first. The night has no second atlas and "tree" is in no theme, so
            // these names come back unchanged.
            Assert.Equal(
                ("moon", "sun", "sky", "tree"),
                (themes.GetCollection("night", "sun"), themes.GetCollection("day", "moon"),
                    themes.GetCollection("night", "sky"), themes.GetCollection("night", "tree")));

            // Lists of fonts may lie among the tables of texts, also in their older form.
            Resources.Replace("Localization/faces", """{ "fonts": ["Own_Face"] }""");
            // Reads the tables, so the replaced resource has to be in place before this call.
            LocalizationHelper.Initialize();
            Assert.Equal("Own_Face", LocalizationHelper.GetFont("Own_Face")?.name);
        });
    }
}
