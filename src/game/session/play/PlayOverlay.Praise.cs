using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Session.Play;

/// <summary>Glint follows the game: he worries when the moves run out, and is glad about what the player does well.</summary>
public sealed partial class PlayOverlay
{
    const int FewMoves = 5;

    static readonly string[] praise = ["Sweet!", "Brilliant!", "Dazzling!"];

    void Follow()
    {
        GorvRelay.OnCombo += OnCombo;
        GorvRelay.OnChangeRemainMove += OnChangeRemainMove;
    }

    void Unfollow()
    {
        GorvRelay.OnCombo -= OnCombo;
        GorvRelay.OnChangeRemainMove -= OnChangeRemainMove;
    }

    void OnChangeRemainMove(int moves)
    {
        if (GM.State == GORV_GAMESTATE.PLAY) host.Mood = moves <= FewMoves ? GlintMood.Worried : GlintMood.Calm;
    }

    // The count is one ahead of the matches of this turn. Each cascade sounds a step higher.
    void OnCombo(int count)
    {
        var cascade = count - 2;
        if (cascade < 1) return;
        VoskSoundHelper.Play("combo1", pitch: Notes.Up(cascade - 1));
        if (cascade is 3 or 5 or 7) Praise(cascade / 2 - 1);
    }

    /// <summary>A rainbow is praised when it bursts, not while it charges its jewels.</summary>
    public void OnCombination(SJ_COMBINE_TYPE pair)
    {
        var burst = pair switch
        {
            SJ_COMBINE_TYPE.LR or SJ_COMBINE_TYPE.BR or SJ_COMBINE_TYPE.RX => SpecialFive.conversionWait + .1f,
            SJ_COMBINE_TYPE.RR => 0,
            _ => -1,
        };
        if (burst <= 0) Praise(burst < 0 ? 1 : 2);
        else TweenVerbs.Later(burst, () => Praise(2), this);
    }

    // One word at a time.
    void Praise(int greatness)
    {
        if (GM.State != GORV_GAMESTATE.PLAY) return;
        host.Cheer();
        if (Pool.GetUsingItems("WordText").Count == 0) Pool.GetItem<WordText>("WordText", effects)?.Say(praise[greatness]);
    }
}
