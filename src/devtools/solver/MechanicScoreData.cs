using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Devtools.Solver;

/// What one kind of thing on the board is worth.
public sealed record MechanicScoreData(string Key)
{
    public bool IsPanel { get; init; }
    public bool IsSpecialPiece { get; init; }
    public bool IsMovableMatchLock { get; init; }
    public bool IsBlocker { get; init; }
    public int CreateScore { get; init; }
    public int DestroyScore { get; init; }
    public string DisplayName { get; init; } = "";
    public string Note { get; init; } = "";

    /// The numbers that stand for it in level files.
    public List<int> Indexes { get; init; } = [];
}

public static class MechanicScoreDataEx
{
    public static int GetTotalScore(this MechanicScoreData data) => data.CreateScore + data.DestroyScore;
}

/// The table of scores, with the numbers that the board itself gives.
sealed class MechanicScores
{
    readonly Dictionary<string, MechanicScoreData> records = [];

    public MechanicScores()
    {
        Piece("NORMAL_PIECE", "Jewel", 0);
        Add(new("NORMAL_SHADE") { DisplayName = "Stone", DestroyScore = GameManager.BackLayerScore });
        Special("LINE_HORIZONTAL_PIECE", "Line across", 1);
        Special("LINE_VERTICAL_PIECE", "Line upright", 2);
        Special("BOMB_PIECE", "Bomb", 3);
        Special("RAINBOW_PIECE", "Rainbow", 4);
        Special("CROSS_PIECE", "Cross", 5);
        Piece("TREASURE_PIECE", "Key", 8);
        Piece("TIME_BOMB_PIECE", "Time bomb", 14);
        Piece("CLIMBER_PIECE", "Butterfly", 19);
        Piece("MYSTERY_PIECE", "Flask", 20);
        Blocker("MOVABLE_BLOCKER_PIECE", "Compass", 26);
        Blocker("MOVABLE_BLOCKER_2_PIECE", "Covered compass", 27);
        Blocker("INCREASER_HOLDER_PIECE", "Smoke pot", 28);
        Blocker("CHANGER_PIECE", "Crystal", 29);
        Blocker("HELM_PIECE", "Helm", 37);
        Add(Made("MOVABLE_MATCH_LOCK", "Ice", 41, false) with { IsMovableMatchLock = true, Indexes = [41, 42, 43, 44] });
        Panel("FIXED_BLOCKER_PIECE", "Books", 6);
        Panel("GROW_PIECE", "Smoke", 7);
        Panel("FIXED_LOCK", "Chain", 8);
        Panel("FIXED_CHANGEABLE_LOCK", "Cage", 9);
        Panel("FIXED_COLOR_BLOCKER_PIECE", "Coloured book", 26);
        Panel("ROLL_UP_PIECE", "Scroll", 65);
        Panel("PASS_THROUGH_BLOCKER_PIECE", "Curtain", 66);
        Panel("FIXED_SPECIAL_BLOCKER_PIECE", "Metal", 68);
    }

    public IEnumerable<MechanicScoreData> All => records.Values;
    public MechanicScoreData this[string key] => records[key];

    void Piece(string key, string name, int id) => Add(Made(key, name, id, false));
    void Panel(string key, string name, int id) => Add(Made(key, name, id, true));
    void Special(string key, string name, int id) => Add(Made(key, name, id, false) with { IsSpecialPiece = true });
    void Blocker(string key, string name, int id) => Add(Made(key, name, id, false) with { IsBlocker = true });
    void Add(MechanicScoreData data) => records.Add(data.Key, data);

    static MechanicScoreData Made(string key, string name, int id, bool isPanel)
    {
        Kind kind = isPanel ? Kinds.Panel(id)! : Kinds.Piece(id)!;
        return new(key)
        {
            DisplayName = name, IsPanel = isPanel, CreateScore = (kind as PieceKind)?.Made ?? 0, DestroyScore = kind.Score, Indexes = [id],
        };
    }
}
