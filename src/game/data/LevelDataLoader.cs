using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Data.Bundles;

namespace Glintmoor.Game.Data;

/// <summary>Finds a level's board in the bundle of levels.</summary>
public sealed class LevelDataLoader : Level.IGameDataLoader
{
    public const string Bundle = "leveldata", Folder = "Assets/Data/Binary/", ChallengeTheme = "summerchallenge";

    // Folders for the texts of themes. The first word that's part of a theme's id decides.
    static readonly (string Word, string Folder)[] textFolders =
    [
        ("grassland", "000_NORMAL/000_NORMAL"),
        ("christmas", "001_christmas/000_NORMAL"),
        ("birthday", "002_birthday/000_NORMAL"),
        ("holiday", "003_holiday/000_NORMAL"),
        ("oldsummerchallenge", "004_oldsummerchallenge/000_NORMAL"),
        (ChallengeTheme, "005_summerchallenge/000_NORMAL"),
    ];

    /// <summary>
    /// Path of a board in the bundle. `number` counts from 1 in each theme. `postfix`
    /// is the folder of a set of levels that has boards of its own.
    /// </summary>
    public static string FileOf(string? postfix, string themeId, int number) =>
        Folder + (string.IsNullOrEmpty(postfix) ? $"{themeId}/{number}.bin.bytes" : $"{postfix}/{themeId}/{number}.bin.bytes");

    public Level.GameData? LoadFromBinary(string themeId, int index)
    {
        if (Root.Data is not { } root) return null;
        var theme = Array.Find(themeId == ChallengeTheme ? root.challengeThemes : root.themes, t => t.id == themeId);
        if (theme == null)
        {
            Log.Error($"The catalogue has no theme '{themeId}'.");
            return null;
        }
        var path = FileOf(DataSetHandler.Instance.GetLevelPostfix(), themeId, index - theme.baseIndex);
        if (AssetBundleHelper.LoadAsset<byte[]>(Bundle, path, false) is not { } bytes) return null;
        try
        {
            var board = DataBuilder.Decode<Level.GameData>(bytes);
            if (board.IsWhole) return board;
            Log.Error($"'{path}' holds no board of {Level.GameData.Cells} cells.");
            return null;
        }
        catch (Exception e) when (DataBuilder.IsDamage(e))
        {
            Log.Exception(e);
            return null;
        }
    }

    public Level.GameData? LoadFromText(string themeId, int index)
    {
        var file = ResourceFileSystem.TextFile(Path.Combine(Root.GetPostfix() ?? "", GetThemeDirectoryPath(themeId), $"{index}.txt"));
        try { return Json.Read<Level.GameData>(File.ReadAllText(file)); }
        catch (Exception e) when (e is IOException or JsonException)
        {
            Log.Exception(e);
            return null;
        }
    }

    public static string GetThemeDirectoryPath(string themeId)
    {
        var known = Array.Find(textFolders, f => themeId.Contains(f.Word));
        Debugger.Assert(known.Folder != null, "Not matched themeId ::: " + themeId);
        return known.Folder ?? "";
    }
}
