using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Shows the jewel by which teammates know a player, always the same for an id. The leader's wears a crown.</summary>
public sealed class PlayerSign : Element
{
    static readonly string[] jewels = ["block_r", "block_o", "block_y", "block_g", "block_b", "block_p"];
    readonly Image jewel, crown;

    public PlayerSign(float size)
    {
        Width = Height = size;
        Add(jewel = new Image { Stretch = true, TakesTouch = false });
        Add(crown = new Image("icon-crown") { Width = size * .68f, Height = size * .68f, Y = size * .5f, TakesTouch = false });
    }

    public void Show(string userId, bool isLeader)
    {
        // A simple hash of the id, which is the same on all machines, chooses the jewel.
        uint mixed = 2166136261;
        foreach (var letter in userId) mixed = (mixed ^ letter) * 16777619;
        jewel.Sprite = Sprites.Find(jewels[(mixed >> 8) % jewels.Length]);
        jewel.Y = isLeader ? -Size.Y * .1f : 0;
        crown.IsShown = isLeader;
    }
}
