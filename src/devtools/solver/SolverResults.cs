using System.Globalization;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>A row of a sheet.</summary>
public interface IBaseSheetData
{
    string[] GetValue();
    int LevelIndex { get; }
    string EndResult { get; }
    int InitialMoveCount { get; }
    int UsedMoveCount { get; }
}

/// <summary>The titles that stand above rows.</summary>
public class SheetTitles(params string[] titles) : IBaseSheetData
{
    /// <summary>The folder of a document's tables, below the data folder. Only true while the game uses its own local services.</summary>
    public static string PlaceOf(string document) => $"services/sheets/{document}";

    public string[] GetValue() => [.. titles];
    public int LevelIndex => 0;
    public string EndResult => "";
    public int InitialMoveCount => 0;
    public int UsedMoveCount => 0;
}

/// <summary>Formats values for the cells of a sheet.</summary>
static class Cells
{
    public static string Of(int number) => number.ToString("D", CultureInfo.InvariantCulture);
    public static string Of(IEnumerable<(string Name, int Count)> counts) =>
        string.Join(',', counts.Select(static c => $"{c.Name}:{Of(c.Count)}"));
    public static string Of(IEnumerable<(int X, int Y)> places) => string.Join(',', places.Select(static p => $"{Of(p.X)}:{Of(p.Y)}"));
}

/// <summary>The result of a play, with only the values that any game has.</summary>
public sealed record SolverResult : IBaseSheetData
{
    public int LevelIndex { get; init; }
    public string EndResult { get; init; } = "";
    public int InitialMoveCount { get; init; }
    public int UsedMoveCount { get; init; }
    public int RetryCount { get; init; }

    public string[] GetValue() =>
    [
        Cells.Of(LevelIndex),
        EndResult,
        Cells.Of(RetryCount),
        Cells.Of(InitialMoveCount),
        Cells.Of(UsedMoveCount),
    ];
}

public enum Match3GameEndReason { WIN, MOVE, TIME_BOMB, CANCEL, SHUFFLE_FAILED, INVALID_SOLVER }

/// <summary>The result of a play, with the values that any match-3 game has.</summary>
public abstract record Match3Play : IBaseSheetData
{
    public string? RepoId { get; init; }
    public int LevelIndex { get; init; }
    public abstract string EndResult { get; }
    public int InitialMoveCount { get; init; }
    public int UsedMoveCount { get; init; }
    public int ShuffleCount { get; set; }
    public IEnumerable<(string, int)> LeftMissions { get; init; } = [];
    public IEnumerable<(string, int)> LeftEntities { get; init; } = [];
    public List<(int, int)> MoveCoordinates { get; init; } = [];
    public int CascadeCount { get; set; }
    public int MaxCascadeCount { get; set; }

    public abstract string[] GetValue();

    /// <summary>The row's cells from the reason of the end on.</summary>
    protected string[] Course =>
    [
        EndResult,
        Cells.Of(InitialMoveCount),
        Cells.Of(UsedMoveCount),
        Cells.Of(ShuffleCount),
        Cells.Of(LeftMissions),
        Cells.Of(LeftEntities),
        Cells.Of(MoveCoordinates),
        Cells.Of(CascadeCount),
        Cells.Of(MaxCascadeCount),
    ];
}

public sealed class Match3SolverHeader() : SheetTitles(
    "RepoId", "AppVersion", "LevelIndex", "TryNumber", "EndResult", "InitialMoveCount", "UsedMoveCount", "ShuffleCount",
    "LeftMissions", "LeftEntities", "MoveCoordinates", "CascadeCount", "MaxCascadeCount", "StarCount", "DynamicDifficulty");

/// <summary>The values of `Match3Play`, with the game's version, the stars, and how much easier the level was made.</summary>
public sealed record Match3SolverResult : Match3Play
{
    public Match3GameEndReason CustomEndResult { get; init; }
    public override string EndResult => CustomEndResult.ToString();
    public int StarCount { get; init; }
    public int DynamicDifficulty { get; init; }

    public override string[] GetValue() =>
    [
        RepoId ?? "",
        NativeInterface.GetBundleVersion(),
        Cells.Of(LevelIndex),
        Cells.Of(SolverManager.Instance.CurrentPlayCount + 1),
        .. Course,
        Cells.Of(StarCount),
        Cells.Of(DynamicDifficulty),
    ];
}
