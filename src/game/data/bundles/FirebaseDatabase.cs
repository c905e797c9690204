/*
 * Keeps values as JSON text below one root key of the mobile backend, with SerializeHelper
 * converting both ways. Reading needs a backend that has already been checked and otherwise
 * returns null, whereas writing first goes through InitializeIfNotInitialized. A cancelled read
 * throws to the caller; a failed write is logged and gives false.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data.Bundles;

/// <summary>Reads and writes values in the backend's database, all below `dbRootKey`.</summary>
[SendInterface(typeof(IDatabase))]
public sealed class FirebaseDatabase : IDatabase
{
    const string dbRootKey = "storage_metadata";
    static IMobileBackend Backend => MobileBackend.Current;

    public async Task<T?> GetValueAsync<T>(string key, CancellationToken cancellationToken) where T : class
    {
        if (!Backend.IsChecked)
        {
            Log.Error("The mobile backend is not initialised.");
            return null;
        }
        // WaitAsync ends the wait on cancellation even if the backend's own task doesn't react to
        // the token.
        if (await Backend.ReadValue($"{dbRootKey}/{key}", cancellationToken).WaitAsync(cancellationToken) is { } json)
            return SerializeHelper.Deserialize<T>(json);
        Log.Warning("snapshot.Exists == false");
        return null;
    }

    public async Task<bool> SetValueAsyncEditorOnly(string key, object data)
    {
        // Data that can't be serialised gives null here, so nothing is written for it.
        if (!await InitializeIfNotInitialized() || SerializeHelper.Serialize(data) is not { } json) return false;
        try
        {
            await Backend.WriteValue($"{dbRootKey}/{key}", json);
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return false;
        }
    }

    public static async Task<bool> InitializeIfNotInitialized()
    {
        if (Backend.IsChecked) return true;
        await Backend.Prepare(CancellationToken.None);
        if (Backend.IsSignedIn) return true;
        Log.Info("Signing in anonymously.");
        if (await Backend.SignInAnonymously()) return true;
        Log.Error("The anonymous sign-in failed.");
        return false;
    }
}
