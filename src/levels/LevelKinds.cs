/*
 * Finds the introduced kinds that a level contains, and the one that belongs to a level's number.
 * In collects names in one set: first from the 81 cells, then from what the level's settings can
 * bring in, and last from what potions can turn into. OutOfPotion translates those outcomes into
 * kinds.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using Outcome = Glintmoor.Game.Boards.Elements.MysteryHelper.OutTypeName;

namespace Glintmoor.Levels;

/// <summary>Finds which kinds a level holds, of those that are introduced to players one by one.</summary>
public static class LevelKinds
{
    /// <summary>
    /// NewIn takes the first match, so the order matters if two kinds share a block of 20 levels.
    /// Up to level 100 a kind with From 25 is found from level 25 to 40, but not at 21; after level
    /// 100 it is found in its whole block.
    /// </summary>
    public static IReadOnlyList<Novelty> All => Kinds.Novelties;

    /// <summary>The kind that is introduced in a level's episode, or null.</summary>
    public static Novelty? NewIn(int number) =>
        All.FirstOrDefault(k => (k.From - 1) / 20 == (number - 1) / 20 && (number > 100 || k.From <= number));

    /// <summary>All that a level holds at its start or can bring during play.</summary>
    public static IReadOnlySet<string> In(Level.GameData level)
    {
        var found = Enumerable.Range(0, 81).SelectMany(cell => Kinds.At(level, cell)).Select(static n => n.Name).ToHashSet();
        if (level.sinkerEnable) Add(PieceIds.Key);
        if (level.moveBombEnable) Add(PieceIds.TimeBomb);
        if (level.randomchangerEnable) Add(PieceIds.Potion);
        if (level.climberSpawn is { Length: > 0 }) Add(PieceIds.Butterfly);
        foreach (var info in level.blockerInfos!)
            if (info.enable) Add(info.spawnType);
        // The mix counts only if a funnel on the board can use it. Every second entry is a weight
        // and is skipped; without a list, the comparison with null is false and the loop doesn't
        // run.
        if (level.panels!.Contains(PanelIds.MixedFunnel))
            for (var i = 0; i + 1 < level.specificBlockGenerate?.Length; i += 2) Add(level.specificBlockGenerate[i]);
        if (level.panels!.Contains(PanelIds.Tree)) Add(level.blockSpreaderGeneratePiece);
        // Has to follow the steps above, since the mix or a tree can bring potions, too. Without a
        // table of weights each outcome counts as possible; with one, only those above 0.
        if (found.Contains(Kinds.Piece(PieceIds.Potion)!.New!.Name))
            for (var i = 0; i < MysteryHelper.OutTypeCount; i++)
                if ((level.randomchangerConvertProbability?[i] ?? 1) > 0 && OutOfPotion((Outcome)i) is { } kind) found.Add(kind.New!.Name);
        return found;

        // Pieces that aren't introduced to players have no New and are left out.
        void Add(int piece)
        {
            if (Kinds.Piece(piece)?.New is { } novelty) found.Add(novelty.Name);
        }
    }

    /// <summary>
    /// Several outcomes share a kind, and null means nothing to introduce. In reads New of each
    /// kind returned here without a check, so it must have one.
    /// </summary>
    static Kind? OutOfPotion(Outcome outcome) => outcome switch
    {
        Outcome.Compass1 => Kinds.Piece(PieceIds.Compass),
        Outcome.Compass2 => Kinds.Piece(PieceIds.CoveredCompass),
        Outcome.Cage => Kinds.Panel(PanelIds.Cage),
        >= Outcome.Book1 and <= Outcome.Book5 => Kinds.Panel(PanelIds.Books),
        Outcome.ColorIcing => Kinds.Panel(PanelIds.ColorBook),
        Outcome.Butterfly => Kinds.Piece(PieceIds.Butterfly),
        >= Outcome.Web1 and <= Outcome.Web3 => Kinds.Panel(PanelIds.Curtain),
        _ => null,
    };
}
