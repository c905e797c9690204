using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>The maker's backend on the net: a tree of values, a store of files, and a sign-in of its own.</summary>
public interface IMobileBackend
{
    /// <summary>Whether the check at the start has ended, successfully or not.</summary>
    bool IsChecked { get; }
    bool IsSignedIn { get; }
    string DatabaseUrl { get; set; }
    string StorageBucket { get; }

    /// <summary>Whether everything is there that the backend needs.</summary>
    Task<bool> Prepare(CancellationToken cancellation);
    Task<bool> SignInAnonymously();

    /// <summary>JSON, or nothing when there's no value.</summary>
    Task<string?> ReadValue(string path, CancellationToken cancellation);
    Task WriteValue(string path, string json);

    /// <summary>Tells the bytes received and those expected.</summary>
    Task Download(string path, string file, Action<long, long> progress, CancellationToken cancellation);
    Task Upload(string file, string path, string? contentType);
}

/// <summary>The store of files has refused, with its error code.</summary>
public sealed class BackendStorageException(int code) : Exception($"The file storage failed with {code}.")
{
    public int Code { get; } = code;
}

/// <summary>Holds the backend of the running world. Without one, signing in fails, and no value or file is found.</summary>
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
