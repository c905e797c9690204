namespace Glintmoor.Whole;

/// What lies on a player's disk at one moment: his own save, and the store's small book.
sealed record Save(string? Preferences, string? Purchases)
{
    const string Own = "preferences.json", Store = "purchases.json";

    public static Save On(string folder) => new(Read(Path.Combine(folder, Own)), Read(Path.Combine(folder, Store)));

    public void Put(string folder)
    {
        Directory.CreateDirectory(folder);
        Write(Path.Combine(folder, Own), Preferences);
        Write(Path.Combine(folder, Store), Purchases);
    }

    static string? Read(string file) => File.Exists(file) ? File.ReadAllText(file) : null;

    static void Write(string file, string? text)
    {
        if (text != null) File.WriteAllText(file, text);
        else File.Delete(file);
    }
}
