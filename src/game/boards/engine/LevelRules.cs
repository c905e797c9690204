/*
 * Rewrites one level's data in place. The blocker infos get one slot per blocker type, the
 * separate effectAbsorber fields move into slot 0, sinker1 and sinker2 move into the sinkers
 * array, and short count arrays are padded. The slots must be built first, because the absorber
 * step writes into slot 0.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Brings older forms of a level's rules into the one that the board reads. Doing it twice changes nothing.</summary>
public static class LevelRules
{
    const int blockerTypes = (int)BLOCKER_TYPE.MAX_COUNT;

    public static void Prepare(Level.GameData level)
    {
        var infos = new ImpressionInfo[blockerTypes];
        // A missing array, a short one or a null entry gives a fresh info, so no slot is null
        // afterwards. Entries past blockerTypes are dropped.
        for (var i = 0; i < blockerTypes; i++) infos[i] = level.blockerInfos?.ElementAtOrDefault(i) ?? new ImpressionInfo();
        level.blockerInfos = infos;
        if (level.effectAbsorberEnable)
        {
            var first = infos[0];
            first.enable = true;
            first.interval = level.effectAbsorberGenerateInterval;
            first.minCount = level.effectAbsorberMinNumber;
            first.maxCount = level.effectAbsorberMaxNumber;
            first.spawnCount = level.effectAbsorberGenerateCount;
            // With the flag cleared, a second call skips this block and can't overwrite slot 0
            // with the reset values below.
            level.effectAbsorberEnable = false;
            level.effectAbsorberGenerateInterval = 0;
            level.effectAbsorberMinNumber = 1;
            level.effectAbsorberMaxNumber = 1;
            level.effectAbsorberGenerateCount = 0;
        }
        if (level.sinkers is null or { Length: 2 })
        {
            // Works on a copy, so the array that came in stays as it was. Old values [3, 0] with
            // sinker2 = 5 become [3, 5].
            var sinkers = level.sinkers is { } old ? (int[])old.Clone() : new int[2];
            if (level.sinker1 != 0) sinkers[0] = level.sinker1;
            if (level.sinker2 != 0) sinkers[1] = level.sinker2;
            level.sinkers = sinkers;
        }
        level.numToGet = Padded(level.numToGet, 6);
        level.blockers = Padded(level.blockers, blockerTypes);
    }

    // Fills an array up with zeros, which a level file may leave out.
    static int[] Padded(int[]? values, int length)
    {
        // For null the comparison is false, so null goes on to the new array. An array that is
        // long enough is returned itself, untrimmed.
        if (values?.Length >= length) return values;
        var padded = new int[length];
        values?.CopyTo(padded, 0);
        return padded;
    }
}
