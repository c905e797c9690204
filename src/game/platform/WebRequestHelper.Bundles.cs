/*
 * Fetches asset bundles from a URL and hands them to a callback or receiver. All overloads end in
 * Download, which first tries a file named after the hash, if there is one, and otherwise sends a
 * request through Start. Open checks the bytes from either source, and Keep saves a good download
 * for the next time.
 */
using Glintmoor.Engine;
using WebRequest = Glintmoor.Engine.WebRequest;

namespace Glintmoor.Game.Platform;

/// <summary>Downloads bundles. If the caller gives a hash, the bundle is kept on the disk and not downloaded again.</summary>
public static partial class WebRequestHelper
{
    public static int DownloadAssetBundle(
        string url, float timeout, AssetBundleCallback? callback, ProgressCallback? progressCallback = null) =>
            Download(url, null, timeout, callback, progressCallback);

    public static int DownloadAssetBundle(
        string url, UInt128 hash, float timeout, AssetBundleCallback? callback, ProgressCallback? progressCallback = null) =>
            Download(url, PathOf(hash), timeout, callback, progressCallback);

    public static int DownloadAssetBundle(string url, float timeout, IAssetBundleDownloadReceiver receiver) =>
        Download(url, null, timeout, receiver.ReceiveDownload, receiver.ProgressDownload);

    public static int DownloadAssetBundle(string url, UInt128 hash, float timeout, IAssetBundleDownloadReceiver receiver) =>
        Download(url, PathOf(hash), timeout, receiver.ReceiveDownload, receiver.ProgressDownload);

    /// <summary>
    /// The name is the hash in 32 hex digits: 255 gives thirty zeros and then "ff". Without a data
    /// folder the path is null, and Download neither reads nor writes a file.
    /// </summary>
    static string? PathOf(UInt128 hash) =>
        World.Current.Options.DataFolder is { } folder ? Path.Combine(folder, "AssetBundleCaches", hash.ToString("x32")) : null;

    static int Download(string url, string? cache, float timeout, AssetBundleCallback? callback, ProgressCallback? progress)
    {
        // A damaged file makes Open return null, so the bundle is downloaded again and the file
        // replaced.
        if (cache != null && File.Exists(cache) && Open(File.ReadAllBytes(cache)) is { } kept)
        {
            // Runs before the method returns, so the caller doesn't have the number yet. That
            // number belongs to no running request, and StopRequest ignores it.
            callback?.Invoke(default, kept);
            return NextId();
        }
        return Start(new WebRequest("GET", url), timeout, static r => r.Reply, (error, bytes) =>
        {
            var bundle = error.text == null ? Open(bytes!) : null;
            // Neither flag is set for this error, so a caller must test `text` to notice it.
            if (bundle == null && error.text == null) error = new(false, false, "The answer is no bundle.");
            if (bundle != null && cache != null) Keep(cache, bytes!);
            callback?.Invoke(error, bundle);
        }, progress);
    }

    // Returns null if the bundle is damaged.
    static AssetBundle? Open(byte[] bytes)
    {
        try
        {
            var bundle = new AssetBundle(bytes);
            // Reads each entry once, so that damage shows here and not later in the game, nor gets
            // into the cache.
            foreach (var name in bundle.Names) bundle.Read(name);
            return bundle;
        }
        catch (InvalidDataException) { return null; }
    }

    // Saves the bundle under its final name only when it's complete.
    static void Keep(string cache, byte[] bytes)
    {
        // A failure to save is only logged, as the caller gets the downloaded bundle anyway.
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(cache)!);
            File.WriteAllBytes(cache + ".new", bytes);
            File.Move(cache + ".new", cache, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Warning($"A bundle can't be kept: {e.Message}"); }
    }
}
