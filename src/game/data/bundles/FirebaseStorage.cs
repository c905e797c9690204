/*
 * Moves files between the device and the backend's storage. InitializeAsync must succeed first, as
 * downloads and uploads throw while isReady is false. A download runs under a stall timer that
 * Report restarts. Its storage errors and cancellations end as false, whereas an upload catches
 * only a cancellation and passes other errors on.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

/// <summary>Downloads and uploads files in the backend's storage.</summary>
[SendInterface(typeof(IStorage))]
public sealed class FirebaseStorage : IStorage
{
    /// <summary>
    /// The result of the latest InitializeAsync that ran to its end. One that is cancelled throws
    /// and leaves this as it was.
    /// </summary>
    bool isReady;

    /// <summary>
    /// Texts for the log, found by the exception's Code when a download fails.
    /// </summary>
    static readonly Dictionary<int, string> failures = new()
    {
        [-13040] = "The user cancelled the operation.",
        [-13031] = "The checksums of the client's file and of the file received by the server do not match. Try to upload again.",
        [-13030] = "The time limit of the operation (upload, download, delete and so on) was exceeded. Try to upload again.",
        [-13021] = "The user has no permission for this operation. Check that the rules are right.",
        [-13020] = "The user is not authenticated. Authenticate and try again.",
        [-13013] = "The storage quota of the bucket is exceeded.",
        [-13012] = "No project is configured for the storage.",
        [-13011] = "No bucket is configured for the storage.",
        [-13010] = "There is no object at this reference.",
        [-13000] = "An unknown error occurred.",
    };

    static IMobileBackend Backend => MobileBackend.Current;

    public bool Initialized => isReady;
    public string GetStorageBucketName() => Backend.StorageBucket;

    public async Task<bool> InitializeAsync(CancellationToken cancellationToken)
    {
        isReady = await Backend.Prepare(cancellationToken).WaitAsync(cancellationToken);
        if (!isReady) Log.Error("The file storage is not available.");
        return isReady;
    }

    /// <summary>Downloads into a file beside `savePath` and renames it at the end, so that no part of a file ever lies at `savePath`.</summary>
    public async Task<bool> DownloadFileAsync(string path, string savePath, float timeout, Action<DownloadInfo>? progressHandler)
    {
        RequireReady();
        Directory.CreateDirectory(Path.GetDirectoryName(savePath)!);
        Log.Info("Try download from: " + path);
        var (part, info) = (savePath + ".part", new DownloadInfo());
        var patience = TimeSpan.FromSeconds(timeout);
        // Limits the time without progress, not the whole download: with a timeout of 10, a file
        // may take minutes as long as more bytes arrive within every 10 seconds.
        using var stall = new CancellationTokenSource(patience);
        try
        {
            await Backend.Download(path, part, Report, stall.Token).WaitAsync(stall.Token);
            // Reached only after a complete download, and replaces an older file. Until then,
            // whatever lay at savePath stays untouched.
            File.Move(part, savePath, true);
            return true;
        }
        catch (BackendStorageException e) { if (failures.TryGetValue(e.Code, out var text)) Log.Error(text); }
        catch (OperationCanceledException) { Log.Error("The download was cancelled: " + path); }
        return false;

        void Report(long received, long total)
        {
            // Only a growing count restarts the timer. A transfer that hangs but keeps reporting
            // the same count still runs out of time.
            if (received > info.BytesTransferred) stall.CancelAfter(patience);
            (info.BytesTransferred, info.TotalByteCount) = (received, total);
            progressHandler?.Invoke(info);
        }
    }

    public async Task UploadFile(string remoteFilePath, string localFilePath, string? contentType)
    {
        RequireReady();
        Log.Info($"Upload file: {localFilePath} -> {GetStorageBucketName()}/{remoteFilePath}");
        try { await Backend.Upload(localFilePath, remoteFilePath, contentType); }
        catch (OperationCanceledException e)
        {
            Log.Error($"Upload failed!!!: local file path: {localFilePath}, storage path: {remoteFilePath}, {e.Message}");
        }
    }

    void RequireReady()
    {
        if (!isReady) throw new InvalidOperationException("The file storage is not initialised.");
    }
}
