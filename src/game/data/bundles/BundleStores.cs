/*
 * Separates the bundle code from the backend by two interfaces, one for files and one for values,
 * with a dummy of each that needs no backend. The dummies complete at once and answer with false,
 * null or an empty name instead of throwing.
 */
namespace Glintmoor.Game.Data.Bundles;

/// <summary>How far a download has come.</summary>
public sealed class DownloadInfo
{
    /// <summary>
    /// FirebaseStorage refills one instance for all reports of a download, so a handler that wants
    /// to keep the numbers must copy them.
    /// </summary>
    public long BytesTransferred { get; set; }
    public long TotalByteCount { get; set; }
}

/// <summary>A store of files outside the game.</summary>
public interface IStorage
{
    bool Initialized { get; }
    Task<bool> InitializeAsync(CancellationToken cancellationToken);

    /// <summary>Downloads a file. Gives up after `timeout` seconds without progress.</summary>
    Task<bool> DownloadFileAsync(string path, string savePath, float timeout, Action<DownloadInfo>? progressHandler);
    Task UploadFile(string remoteFilePath, string localFilePath, string? contentType);
    string GetStorageBucketName();
}

/// <summary>A store of values outside the game.</summary>
public interface IDatabase
{
    Task<T?> GetValueAsync<T>(string key, CancellationToken cancellationToken) where T : class;
    Task<bool> SetValueAsyncEditorOnly(string key, object data);
}

public sealed class DummyStorage : IStorage
{
    public bool Initialized => false;
    public Task<bool> InitializeAsync(CancellationToken cancellationToken) => Task.FromResult(false);
    public Task<bool> DownloadFileAsync(string path, string savePath, float timeout, Action<DownloadInfo>? progressHandler) =>
        Task.FromResult(false);
    public Task UploadFile(string remoteFilePath, string localFilePath, string? contentType) => Task.CompletedTask;
    public string GetStorageBucketName() => "";
}

public sealed class DummyDatabase : IDatabase
{
    /// <summary>
    /// Looks the same as a value that isn't stored, so DownloadVersionAsync goes on with an empty
    /// catalogue.
    /// </summary>
    public Task<T?> GetValueAsync<T>(string key, CancellationToken cancellationToken) where T : class => Task.FromResult<T?>(null);
    public Task<bool> SetValueAsyncEditorOnly(string key, object data) => Task.FromResult(false);
}
