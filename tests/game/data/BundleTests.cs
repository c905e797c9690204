/*
 * Tests how asset bundles are chosen by version, packed, fetched, kept on disk and read back. Each
 * test gets its own World on a fresh data folder, and both are gone after it. Offer builds the
 * catalog of versions, and the nested Backend plays the remote side: it serves the catalog as a
 * database value, notes each download asked for and can be told to fail or stall.
 * AssetBundleHelper compares that catalog with the shipped one, fetches what is newer and then
 * loads assets from the cached file.
 */
using System.Text;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Data.Bundles;

namespace Glintmoor.Game.Tests.Data;

public sealed class BundleTests : IDisposable
{
    const string Name = "data/extra";
    /// <summary>
    /// Field initializers run before the constructor's body, so the folder exists when the world is
    /// given its path.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory().FullName;
    readonly World world;

    public BundleTests()
    {
        world = new World(new WorldOptions { DataFolder = folder });
    }

    public void Dispose()
    {
        // The world goes first, so that it no longer uses the folder when that is deleted.
        world.Dispose();
        Directory.Delete(folder, true);
    }

    static AssetBundleVersionCatalog Offer(params (int Version, string MinApp, bool IsTest)[] versions)
    {
        var offered = versions.Select(static v =>
            new AssetBundleVersion { version = v.Version, minAppVersion = v.MinApp, isTestVersion = v.IsTest });
        return new() { versionDict = { [Name] = [.. offered] } };
    }

    /// <summary>The game under test has the version 1.0.0.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(3, true)]
    public void The_highest_version_is_one_that_this_game_may_use(int expected, bool withTests)
    {
        using var inside = world.Enter();
        // Version 9 needs a newer game and version 5 has a minimum that can't be read as a
        // version, so neither may win, even with tests allowed. That leaves 3, a test version, or
        // else 1.
        var offer = Offer((9, "99.0", false), (1, "0.9", false), (3, "1.0", true), (5, "broken", true));
        Assert.Equal(expected, offer.GetHighestAvailableVersion(Name, withTests));
        // Zero means that no offered version may be used.
        Assert.Equal(0, Offer((9, "99.0", false)).GetHighestAvailableVersion(Name, withTests));
    }

    /// <summary>Whichever bit of the bundle is flipped, its file comes out as it went in, or not at all.</summary>
    [Fact]
    public void A_damaged_bundle_gives_no_wrong_file()
    {
        var text = Encoding.UTF8.GetBytes(string.Concat(Enumerable.Range(0, 60).Select(static i => $"{i * i} jewels ")));
        var file = Path.GetTempFileName();
        var packed = AssetBundle.Pack([("a", text)]);
        var refused = 0;
        for (var bit = 0; bit < packed.Length * 8; bit++)
        {
            var damaged = packed.ToArray();
            // The remainder is taken before the shift: bit 11 flips the mask 8 in byte 1.
            damaged[bit / 8] ^= (byte)(1 << bit % 8);
            File.WriteAllBytes(file, damaged);
            // A null from Read is accepted, as the damage may make the entry impossible to find.
            // Other bytes than the packed ones fail the test, and so does an exception of another
            // type than InvalidDataException.
            try { Assert.Equal(text, AssetBundle.Load(file).Read("a") ?? text); }
            catch (InvalidDataException) { refused++; }
        }
        File.Delete(file);
        // Of eight flips per byte more than half must be refused outright, so a loader that merely
        // answered null each time would not pass.
        Assert.True(refused > packed.Length * 4);
    }

    [Fact]
    public void A_newer_version_is_fetched_once_and_used()
    {
        using var inside = world.Enter();
        // The shipped catalog offers version 2, which the database's version 4 has to beat.
        Resources.Replace("AssetBundle/Android/version", SerializeHelper.Serialize(Offer((2, "1.0", false))));
        // The database allows no "/" in names.
        var newer = SerializeHelper.Serialize(Offer((4, "1.0", false)))!.Replace('/', '|');
        var backend = new Backend { Values = { ["storage_metadata/version_data/Android"] = newer } };
        MobileBackend.Current = backend;
        (AssetBundleHelper.Database, AssetBundleHelper.Storage) = (new FirebaseDatabase(), new FirebaseStorage());
        // The first round downloads the bundle; the second finds version 4 in the cache and
        // fetches nothing.
        for (var round = 0; round < 2; round++)
        {
            var fetched = world.Finish(AssetBundleHelper.InitializeAsync(AssetBundleHelper.Storage, false, null, 3));
            Assert.Equal(round == 0 ? [Name] : [], fetched);
        }
        // One request in two rounds. The slash in the bundle's name is replaced in the storage
        // path too.
        Assert.Equal(["Assets/AssetBundle/Android/data|extra/ver_4"], backend.Asked);
        Assert.Equal("hello", AssetBundleHelper.LoadAsset<string>(Name, "a/b.txt", false));
        Assert.Equal(4, AssetBundleHelper.GetAssetBundleVersion(Name));

        // A bundle that is damaged on the disk is fetched again.
        var file = AssetBundleHelper.GetCachePath(Name);
        var bytes = File.ReadAllBytes(file);
        bytes[40] ^= 4;
        File.WriteAllBytes(file, bytes);
        // Without unloading, the copy in memory would answer and the damaged file would not be
        // read.
        AssetBundleHelper.UnloadAssetBundleIfLoaded(Name);
        Assert.Null(AssetBundleHelper.LoadAsset<string>(Name, "a/b.txt", true));
        // With the cached file unusable, the version falls back to the shipped 2, and that is why
        // the next initialization sees 4 as newer and downloads it again.
        Assert.Equal(2, AssetBundleHelper.GetAssetBundleVersion(Name));
        Assert.Equal([Name], world.Finish(AssetBundleHelper.InitializeAsync(AssetBundleHelper.Storage, false, null, 3)));
        Assert.Equal("hello", AssetBundleHelper.LoadAsset<string>(Name, "a/b.txt", false));
    }

    [Fact]
    public void A_download_that_fails_or_stalls_leaves_everything_as_it_was()
    {
        using var inside = world.Enter();
        var storage = new FirebaseStorage();
        var file = Path.Combine(folder, "kept");
        File.WriteAllText(file, "old");
        MobileBackend.Current = new Backend { Fails = true };
        Assert.True(world.Finish(storage.InitializeAsync(default)));
        Assert.False(world.Finish(storage.DownloadFileAsync("x", file, 1, null)));
        MobileBackend.Current = new Backend { Stalls = true };
        // The stalled download ends only when its token is cancelled, so this returns because the
        // short time limit runs out. Like the failure before, it comes back as false and not as an
        // exception.
        Assert.False(world.Finish(storage.DownloadFileAsync("x", file, .05f, null)));
        Assert.Equal("old", File.ReadAllText(file));
    }

    [Fact]
    public void A_missing_bundle_is_reported_and_not_tried_again()
    {
        using var inside = world.Enter();
        var lines = new List<string>();
        Log.Written += line => lines.Add(line.Text);
        Assert.Null(AssetBundleHelper.LoadAsset<byte[]>("nothing", "a", false));
        Assert.Null(AssetBundleHelper.LoadAsset<byte[]>("nothing", "a", false));
        // Both loads give null, but only the first may write the error.
        Assert.Single(lines, l => l.StartsWith("Asset bundle load error"));
    }

    sealed class Backend : IMobileBackend
    {
        public readonly Dictionary<string, string> Values = [];
        public readonly List<string> Asked = [];
        public bool Fails, Stalls;

        public bool IsChecked => true;
        public bool IsSignedIn => true;
        public string DatabaseUrl { get; set; } = "";
        public string StorageBucket => "bucket";
        public Task<bool> Prepare(CancellationToken cancellation) => Task.FromResult(true);
        public Task<bool> SignInAnonymously() => Task.FromResult(true);
        /// <summary>
        /// A path that isn't in Values gives null, as if nothing were stored there.
        /// </summary>
        public Task<string?> ReadValue(string path, CancellationToken cancellation) => Task.FromResult(Values.GetValueOrDefault(path));
        public Task WriteValue(string path, string json) => Task.CompletedTask;
        public Task Upload(string file, string path, string? contentType) => Task.CompletedTask;

        public async Task Download(string path, string file, Action<long, long> progress, CancellationToken cancellation)
        {
            Asked.Add(path);
            if (Fails) throw new BackendStorageException(-13010);
            if (Stalls) await Task.Delay(Timeout.Infinite, cancellation);
            // The content is the same for whatever path is asked; the tests tell versions apart by
            // the path in Asked.
            File.WriteAllBytes(file, AssetBundle.Pack([("a/b.txt", "hello"u8.ToArray())]));
        }
    }
}
