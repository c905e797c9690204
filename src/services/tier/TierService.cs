using Google.FlatBuffers;

namespace Glintmoor.Services.Tier;

/// <summary>Tells the game the player's tier, which decides what they are offered. Without one the game uses a rule of its own.</summary>
public sealed class TierService(Cipher cipher, string? tier) : IService
{
    public IEnumerable<(string, Answer)> Paths => [("/functions/userTierInfo/getUserTier", Tell)];

    object Tell(Call call)
    {
        cipher.Open(call);
        var builder = new FlatBufferBuilder(64);
        var text = builder.CreateString(tier ?? "");
        builder.StartTable(1);
        builder.AddOffset(0, text.Value, 0);
        builder.Finish(builder.EndTable());
        return cipher.Seal(builder.SizedByteArray());
    }
}
