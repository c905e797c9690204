/*
 * Builds a table of scores, keyed by names such as "BOMB_PIECE". The constructor of
 * `MechanicScores` fills it once: its helpers look up a kind by number in `Kinds` and copy the
 * scores found there, so a change to a kind's score shows up here without an edit. Afterwards the
 * table is only read, through `All` or by key.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>What one kind of thing on the board is worth.</summary>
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

    /// <summary>The numbers of this kind in level files.</summary>
    public List<int> Indexes { get; init; } = [];
}

public static class MechanicScoreDataEx
{
    /// <summary>
    /// A kind that can't be created has a `CreateScore` of 0, so its total is the `DestroyScore`
    /// alone.
    /// </summary>
    public static int GetTotalScore(this MechanicScoreData data) => data.CreateScore + data.DestroyScore;
}

/// <summary>The scores of all kinds, the same that a game gives.</summary>
sealed class MechanicScores
{
    readonly Dictionary<string, MechanicScoreData> records = [];

    public MechanicScores()
    {
        Piece("NORMAL_PIECE", "Jewel", PieceIds.Jewel);
        // Stone bypasses `Made`: its score comes from `GameManager`, and its `Indexes` stay empty.
        Add(new("NORMAL_SHADE") { DisplayName = "Stone", DestroyScore = GameManager.BackLayerScore });
        Special("LINE_HORIZONTAL_PIECE", "Line across", PieceIds.Row);
        Special("LINE_VERTICAL_PIECE", "Line upright", PieceIds.Column);
        Special("BOMB_PIECE", "Bomb", PieceIds.Bomb);
        Special("RAINBOW_PIECE", "Rainbow", PieceIds.Rainbow);
        Special("CROSS_PIECE", "Cross", PieceIds.Cross);
        Piece("TREASURE_PIECE", "Key", PieceIds.Key);
        Piece("TIME_BOMB_PIECE", "Time bomb", PieceIds.TimeBomb);
        Piece("CLIMBER_PIECE", "Butterfly", PieceIds.Butterfly);
        Piece("MYSTERY_PIECE", "Flask", PieceIds.Potion);
        // Each piece kind with a goal is added under its number: number 40 would become
        // "BLOCKER_40". A kind already added above by name can thus occur a second time.
        foreach (var kind in Kinds.Pieces)
            if (kind.Goal != null) Add(Made($"BLOCKER_{kind.Id}", kind.Title, kind.Id, false) with { IsBlocker = true });
        // All four numbers share one record, whose scores are those of `PieceIds.Ice`; the other
        // three aren't looked up.
        Add(Made("MOVABLE_MATCH_LOCK", "Ice", PieceIds.Ice, false) with
        {
            IsMovableMatchLock = true, Indexes = [PieceIds.Ice, PieceIds.ThickIce, PieceIds.IcedRow, PieceIds.IcedColumn],
        });
        Panel("FIXED_BLOCKER_PIECE", "Books", PanelIds.Books);
        Panel("GROW_PIECE", "Smoke", PanelIds.Smoke);
        Panel("FIXED_LOCK", "Chain", PanelIds.Chain);
        Panel("FIXED_CHANGEABLE_LOCK", "Cage", PanelIds.Cage);
        Panel("FIXED_COLOR_BLOCKER_PIECE", "Coloured book", PanelIds.ColorBook);
        Panel("ROLL_UP_PIECE", "Scroll", PanelIds.Scroll);
        Panel("PASS_THROUGH_BLOCKER_PIECE", "Curtain", PanelIds.Curtain);
        Panel("FIXED_SPECIAL_BLOCKER_PIECE", "Metal", PanelIds.Metal);
    }

    public IEnumerable<MechanicScoreData> All => records.Values;
    /// <summary>
    /// Throws for a key that isn't in the table.
    /// </summary>
    public MechanicScoreData this[string key] => records[key];

    void Piece(string key, string name, int id) => Add(Made(key, name, id, false));
    void Panel(string key, string name, int id) => Add(Made(key, name, id, true));
    void Special(string key, string name, int id) => Add(Made(key, name, id, false) with { IsSpecialPiece = true });
    /// <summary>
    /// Throws if the key is taken, so a new entry needs a name of its own.
    /// </summary>
    void Add(MechanicScoreData data) => records.Add(data.Key, data);

    static MechanicScoreData Made(string key, string name, int id, bool isPanel)
    {
        // The number must be known to `Kinds`, as a null would fail below at `kind.Score`. Only a
        // `PieceKind` has a score for being made; others get 0.
        Kind kind = isPanel ? Kinds.Panel(id)! : Kinds.Piece(id)!;
        return new(key)
        {
            DisplayName = name, IsPanel = isPanel, CreateScore = (kind as PieceKind)?.Made ?? 0, DestroyScore = kind.Score, Indexes = [id],
        };
    }
}
