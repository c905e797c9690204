using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Toolkit;

public static partial class VoskTool
{
    /// Puts each device into one of so many groups, always the same.
    public static int GetUniqueIndex(int max)
    {
        var sum = Profile.VID.Sum(c => char.IsAscii(c) ? c : '?');
        return max == 0 ? sum : sum % max;
    }
}
