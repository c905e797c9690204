using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

public enum START_ITEM { ROCKET, BOMB, CROSSBOMB, RAINBOW }

/// <summary>Boosters that the player has chosen before the level: special pieces that lie on the board when it begins.</summary>
public sealed partial class GameManager
{
    public bool[] startItems { get; } = new bool[4];

    /// <summary>Adds a random one to the boosters with which the next play begins.</summary>
    public void RandomEquipItem() => startItems[World.Rules.Range(0, startItems.Length)] = true;

    /// <summary>How often the player has continued and used cross hammers, hammers and rainbows in this play, as in "1_0_2_0".</summary>
    public string GetItemUseLogString() => $"{ContinueCount}_{CrossHammerCount}_{HammerCount}_{RainbowCount}";

    /// <summary>Theme and number of the last stage, as in "grassland:012"; "initial" if there's none.</summary>
    public static string LastStageNameForGA =>
        Profile.LastStageName.Split('/', '@') is [_, var theme, var number, ..] && int.TryParse(number, out var level)
            ? $"{theme}:{level:000}".Replace(" ", "")
            : "initial";

    // Name of the player's set of levels. Only the original set restricts where the first boosters appear.
    static string? LevelDataSet => DataSetHandler.Instance.GetLevelPostfix();

    static readonly Point[] guided = [.. from x in Enumerable.Range(3, 3) from y in Enumerable.Range(2, 4) select new Point(x, y)];

    /// <summary>Where boosters may appear; empty for no restriction.</summary>
    public IReadOnlyList<Point> GetReadyBoosterSpawnablePoints() =>
        CurrentLevel?.GlobalIndex == 5 && LevelDataSet == DataSetHandler.MasterName ? guided : [];

    /// <summary>Adds the indices of all cells that can take a booster, and returns how many.</summary>
    public int CountUseAbleReadyBoosters(List<int> iList)
    {
        var area = GetReadyBoosterSpawnablePoints();
        var before = iList.Count;
        for (var i = 0; i < boards.Length; i++)
        {
            var cell = boards[i];
            if (cell.PD is NormalPiece
                    && cell.Panel.IsSwitchable()
                    && colorIndices.Contains(cell.ColorIndex)
                    && (area.Count == 0 || area.Contains(cell.PT)))
                iList.Add(i);
        }
        return iList.Count - before;
    }

    /// <summary>Turns the jewel in one random cell of the list into a `pd` and removes the cell from the list.</summary>
    public GamePiece SetReadyBoosters(List<int> iList, PieceDefinition pd)
    {
        var at = World.Rules.Range(0, iList.Count);
        var cell = boards[iList[at]];
        cell.ResetPiece(pd, cell.ColorIndex);
        iList.RemoveAt(at);
        return cell.Piece!;
    }

    public void AllocateStartItemsStep1(Dictionary<Board, bool>? fixedDict)
    {
        if (!startItems.Contains(true)) return;
        PlaceStartItems(cell => cell.OriginalColor < 1 && fixedDict?.ContainsKey(cell) != true);
        PlaceStartItems(cell => cell.OriginalColor > 0);
        for (var i = 0; i < startItems.Length; i++)
        {
            if (!startItems[i]) continue;
            startItems[i] = false;
            Log.Error($"Item Allocation Fail. - {(START_ITEM)i} LV{CurrentLevel?.GlobalIndex}");
        }
    }

    void PlaceStartItems(Func<Board, bool> takes) => VoskTool.ExecuteForEachRandomIndex(0, boards.Length - 1, i =>
    {
        var cell = boards[i];
        if (cell.PD is not NormalPiece || !takes(cell)) return true;
        if (NextStartItem() is not { } kind) return false;
        cell.ResetPiece(kind, kind is SpecialFive ? 0 : cell.ColorIndex);
        AnimateStartItem(cell);
        return true;
    });

    PieceDefinition? NextStartItem()
    {
        foreach (var item in new[] { START_ITEM.ROCKET, START_ITEM.CROSSBOMB, START_ITEM.BOMB, START_ITEM.RAINBOW })
        {
            if (!startItems[(int)item]) continue;
            startItems[(int)item] = false;
            return item switch
            {
                START_ITEM.ROCKET => World.Rules.Range(0, 2) == 0 ? GetPieceType<HorizontalPiece>() : GetPieceType<VerticalPiece>(),
                START_ITEM.CROSSBOMB => GetPieceType<XPiece>(),
                START_ITEM.BOMB => GetPieceType<BombPiece>(),
                _ => GetPieceType<SpecialFive>(),
            };
        }
        return null;
    }

    void AnimateStartItem(Board cell)
    {
        StopSuggestPiece();
        if (cell.Piece?.GO is not { } view) return;
        var scale = view.Scale;
        view.Z = -10;
        view.Scale = scale * 5;
        view.ScaleTo(scale, .3).SetEase(Ease.Linear).OnComplete(() => view.Z = 0);
    }
}
