/*
 * Shows a member's name with buttons to kick, promote or demote them. Show fills the bubble, puts
 * it above the popup around it, picks the buttons by rank and sets the time to hide. OnUpdate puts
 * that time off while the pointer is on the bubble and calls Hide when it's reached; the escape
 * button and a click on the blocker call Hide too. During the fade-out isLeaving is true while the
 * object is still active, so that neither OnUpdate nor a second Hide starts it again.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A bubble with all that a leader can do with a member. It hides by itself, unless the pointer rests on it.</summary>
public sealed class HoverBubble : Component, IEscapeListener
{
    const double Comes = .2, Stays = 2;

    public required Element scaleRoot { get; init; }
    public required Label memberName { get; init; }
    public required Button kick { get; init; }
    public required Button makeCoLeader { get; init; }
    public required Button demoteCoLeader { get; init; }
    public required Canvas canvas { get; init; }
    public TeamMember? Data { get; private set; }
    double end;
    bool isLeaving;

    public void Show(Vector2 pos, TeamMember data)
    {
        Data = data;
        memberName.Text = data.UserName;
        // Must happen before the blocker is set up, which takes its order from the canvas: a popup
        // at 200 puts the bubble at 300 and the blocker at 299.
        if (Object.GetComponentInParentRecursive<BasePopupHandler>()?.Canvas is { } parent)
            (canvas.Layer, canvas.Order) = (parent.Layer, parent.Order + 100);
        // A fade-out left over from Hide would switch the bubble off shortly after it's shown
        // again.
        Tweens.Current.KillTarget(canvas);
        Tweens.Current.KillTarget(scaleRoot);
        // The default position means: stay where you are.
        if (pos != default) scaleRoot.WorldPosition = pos;
        UIBlocker.Setup(Object.Id, Hide, canvas.Layer, canvas.Order - 1);
        (Object.Active, canvas.Opacity, scaleRoot.UniformScale, isLeaving) = (true, 0, 1, false);
        scaleRoot.PunchScale(new(.05f), Comes, 1, 1);
        canvas.FadeTo(1, Comes);
        end = World.Clock.Time + Comes + Stays;
        var me = TeamDBController.Instance.Me?.Rank ?? MemberRank.None;
        // Co-leaders and leaders can kick, but only those below them: a co-leader can't kick
        // another co-leader. If Me is null, the rank is None and the three buttons stay hidden.
        kick.Active = me > MemberRank.Member && data.Rank < me;
        makeCoLeader.Active = me == MemberRank.Leader && data.Rank == MemberRank.Member;
        demoteCoLeader.Active = me == MemberRank.Leader && data.Rank == MemberRank.CoLeader;
    }

    protected override void OnEnable() => EscapeButtonHandler.Instance.PushListener(this);
    protected override void OnDisable() => EscapeButtonHandler.Instance.Remove(this);
    public void OnEscape() => Hide();

    protected override void OnUpdate()
    {
        if (isLeaving) return;
        // Takes the later time, so resting on the bubble can't shorten its stay: .1 seconds after
        // opening, the end stays at 2.2 and doesn't fall to 2.1.
        if (scaleRoot.Bounds.Contains(Input.Current.Pointer)) end = Math.Max(end, World.Clock.Time + Stays);
        if (World.Clock.Time >= end) Hide();
    }

    public void Hide()
    {
        if (isLeaving) return;
        isLeaving = true;
        UIBlocker.Hide(Object.Id);
        Tweens.Current.KillTarget(canvas);
        Tweens.Current.KillTarget(scaleRoot);
        scaleRoot.PunchScale(new(.1f), Comes, 1, 1);
        // Switching the object off also runs OnDisable, which takes it off the escape listeners.
        canvas.FadeTo(0, Comes).OnComplete(() => Object.Active = false);
    }
}
