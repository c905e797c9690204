using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Plain level records for trials and tests.</summary>
public static class BoardText
{
    /// <summary>A board of 81 plain cells with random jewels, and a goal that can't be met.</summary>
    public static Level.GameData Plain()
    {
        static T[] All<T>(T value) => [.. Enumerable.Repeat(value, 81)];
        return new Level.GameData
        {
            panels = All(0), strengths = All(1), backlayers = All(-1), pieces = All(0), colors = All(0),
            panelInfos = All(""), conveyorInfos = All(""),
            isMaxMovesGame = true, allowedMoves = 30, scoreToReach = [1000, 3000, 6000],
            isClearNormalBlockGame = true, numToGet = [999, 0, 0, 0, 0, 0],
            normalProbability = [20, 20, 20, 20, 0, 0],
        };
    }
}
