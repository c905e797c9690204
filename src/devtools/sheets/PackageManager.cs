using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using ProtoBuf;

namespace Glintmoor.Game.Devtools.Sheets;

/// <summary>Packs the catalogue of levels: from the text in which it's kept to the file that the game loads.</summary>
public sealed partial class PackageManager : Component
{
    const string CatalogueFile = "Data.Root.txt", Unreadable = "Loading the file Data.Root.txt failed. Please check.";

    /// <summary>The number of levels when `LoadMaxLevel` was last called.</summary>
    public int maxLevel { get; private set; }

    static string DataFolder => World.Current.Options.DataFolder ?? AppContext.BaseDirectory;

    // Only writes members that the packed file has, too. So progress and the reference from a level to its theme are left out.
    static readonly JsonSerializerOptions json = new(Json.Pretty)
    {
        TypeInfoResolver = new DefaultJsonTypeInfoResolver
        {
            Modifiers =
            {
                static type =>
                {
                    if (!type.Type.IsDefined(typeof(ProtoContractAttribute), false)) return;
                    for (var i = type.Properties.Count - 1; i >= 0; i--)
                        if (type.Properties[i].AttributeProvider?.IsDefined(typeof(ProtoMemberAttribute), false) != true)
                            type.Properties.RemoveAt(i);
                },
            },
        },
    };

    // ---- The text ----

    public static string GetDataPath()
    {
        var set = Preferences.GetString(DataSetHandler.DatasetKey);
        if (set.Length == 0) Log.Info("postfix : ");
        return Path.TrimEndingDirectorySeparator(ResourceFileSystem.TextFile(set)) + "/";
    }

    public static Root? LoadDataRoot()
    {
        var path = GetDataPath() + CatalogueFile;
        if (!File.Exists(path))
        {
            Debugger.Assert(false, "The file Data.Root.txt does not exist. Please check.");
            return null;
        }
        var root = JsonSerializer.Deserialize<Root>(File.ReadAllText(path), json);
        if (root != null) Log.Info($"<color=lime>PackageManager.LoadDataRoot : {path}</color>");
        return root;
    }

    public static void SaveDataRoot(Root? root)
    {
        if (root == null)
        {
            Debugger.Assert(false, "The Data.Root object is NULL. Please check.");
            return;
        }
        var path = GetDataPath() + CatalogueFile;
        DataBuilder.Replace(path, JsonSerializer.SerializeToUtf8Bytes(root, json));
        Log.Info($"<color=lime>PackageManager.SaveDataRoot : {path}</color>");
    }

    public int LoadMaxLevel()
    {
        if (LoadDataRoot() is { } root) return maxLevel = root.themes[0].levels.Length;
        Debugger.Assert(false, Unreadable);
        return 0;
    }

    /// <summary>Writes the number of levels to the catalogue. Only works if its first theme has a single episode.</summary>
    public static void SaveMaxLevel(int maxLevel)
    {
        if (LoadDataRoot() is not { } root)
        {
            Debugger.Assert(false, Unreadable);
            return;
        }
        root.themes[0].episodes[0].count = maxLevel.ToString(CultureInfo.InvariantCulture);
        SaveDataRoot(root);
    }

    // ---- The game's file ----

    /// <summary>Where the catalogue lies once it's packed.</summary>
    public static string BinaryFile => Path.Combine(DataFolder, "Data", "Binary", BinaryName);
    static string BinaryName => string.IsNullOrEmpty(Root.GetPostfix()) ? "Root.bin.bytes" : $"Root.{Root.GetPostfix()}.bin.bytes";

    /// <summary>Packs the catalogue into `BinaryFile`. Without levels to pack, the file stays as it is.</summary>
    public static void GenerateBinary()
    {
        var root = Root.Load();
        Debugger.Assert(root is { themes.Length: > 0 });
        if (root is not { themes.Length: > 0 }) return;
        Log.Info($"Root.{Root.GetPostfix()} Saving");
        DataBuilder.Replace(BinaryFile, DataBuilder.Encode(root, keepsZeros: true));
        Log.Info($"{Path.GetFileName(BinaryFile)} Saving Done");
    }
}
