using Glintmoor.Engine;

namespace Glintmoor.Device;

/// The maker's backend on the net: a tree of values, a store of files, and a sign-in of its own.
public interface IMobileBackend
{
    /// Whether the check at the start has ended, successfully or not.
    bool IsChecked { get; }
    bool IsSignedIn { get; }
    string DatabaseUrl { get; set; }
    string StorageBucket { get; }

    /// Whether everything is there that the backend needs.
    Task<bool> Prepare(CancellationToken cancellation);
    Task<bool> SignInAnonymously();

    /// JSON, or nothing when there's no value.
    Task<string?> ReadValue(string path, CancellationToken cancellation);
    Task WriteValue(string path, string json);

    /// Tells the bytes received and those expected.
    Task Download(string path, string file, Action<long, long> progress, CancellationToken cancellation);
    Task Upload(string file, string path, string? contentType);
}

/// The store of files has refused, with its error code.
public sealed class BackendStorageException(int code) : Exception($"The file storage failed with {code}.")
{
    public int Code { get; } = code;
}

/// Holds the backend of the running world. Without one, signing in fails, and no value or file is found.
public sealed class MobileBackend : IMobileBackend
{
    const int NotFound = -13010;
    IMobileBackend? own;

    public static IMobileBackend Current
    {
        get => World.Current.Get<MobileBackend>() is var none ? none.own ?? none : none;
        set => World.Current.Get<MobileBackend>().own = value;
    }

    public bool IsChecked => true;
    public bool IsSignedIn => false;
    public string DatabaseUrl { get; set; } = "";
    public string StorageBucket => "";
    public Task<bool> Prepare(CancellationToken cancellation) => Task.FromResult(false);
    public Task<bool> SignInAnonymously() => Task.FromResult(false);
    public Task<string?> ReadValue(string path, CancellationToken cancellation) => Task.FromResult<string?>(null);
    public Task WriteValue(string path, string json) => Task.CompletedTask;
    public Task Download(string path, string file, Action<long, long> progress, CancellationToken cancellation) =>
        Task.FromException(new BackendStorageException(NotFound));
    public Task Upload(string file, string path, string? contentType) => Task.CompletedTask;
}
