using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Session.Popups;

public enum RIBBON_TYPE { MISSION, COMPLETE }

public sealed record RibbonInfo(RIBBON_TYPE type, Level level);

/// <summary>Runs across the stage before a level and tells its goals; closes by itself.</summary>
public sealed class RibbonPopup : Popup<RibbonPopup, RibbonInfo, bool>
{
    const float Seconds = .5f;

    readonly Ribbon titleText = new("") { Top = -72, Scale = new(.8f) };
    readonly MissionInfoItem[] missions = [.. Enumerable.Range(0, 6).Select(static _ => new MissionInfoItem(72))];
    readonly Row missionRoot = new() { Spacing = 22, Y = 4 };

    public override float Darkness => .4f;

    /// <summary>Does nothing, since the ribbon closes by itself.</summary>
    public override void OnClickClose() { }

    public override SceneObject Tree()
    {
        foreach (var slot in missions) missionRoot.Add(slot);
        var band = new Element
        {
            Width = 640, Height = 186, Name = "Root",
            Children =
            [
                new Image("ribbon-goal-side") { Left = -Screen.Beside, Width = Screen.Beside + 4, Height = 186, TakesTouch = false },
                new Image("ribbon-goal-side") { Right = -Screen.Beside, Width = Screen.Beside + 4, Height = 186, TakesTouch = false },
                new Image("ribbon-goal") { TakesTouch = false },
                missionRoot, titleText,
            ],
        };
        var curtain = new Shade { Tint = Color.Clear, Clicked = OnClick };
        return new Canvas { Layer = SortingLayer.Popup, Children = [curtain, band] }
            .With(this, new ScaleAnimation
            {
                _curtain = curtain,
                _root = band,
                _inStartScale = new(1, .1f),
                _outEndScale = new(1, .1f),
                _inCurtainAlpha = Darkness,
            });
    }

    protected override void Enter()
    {
        var level = Question.level;
        titleText.Text = PlayPage.Mode == GameMode.Master ? "Master" : LevelRibbon.Kind(level);
        titleText.Sprite = LevelRibbon.Sprite(level, "ribbon-hard");
        titleText.Active = titleText.Text.Length > 0;
        missionRoot.Active = Question.type == RIBBON_TYPE.MISSION;
        foreach (var slot in missions) slot.Active = false;
        foreach (var (i, (goal, slot)) in LevelGoals.Of(level).Zip(missions).Index())
        {
            slot.UpdateUI(goal.Sprite, $"x{goal.Target}");
            slot.Scale = default;
            slot.ScaleTo(1, .25).SetEase(Ease.OutBack).SetDelay(.1 + i * .07);
        }
    }

    // Shows all goals at once, instead of one after the other.
    void OnClick()
    {
        foreach (var slot in missions) Tweens.Current.CompleteTarget(slot);
    }

    public override void OnDidEnter(object? param) => Flow.Run(this, CloseRibbonPopup);

    async Task CloseRibbonPopup()
    {
        await Wait.Seconds(Seconds);
        await Wait.Until(() => IsInFront);
        if (Question.type == RIBBON_TYPE.MISSION && PlayOverlay.Instance is { } overlay)
            foreach (var (i, (shown, slot)) in missions.Zip(overlay.mission.multiTargets).Index())
                if (shown.Active && slot.Active) Parcel.Send(shown.IconTransform, slot.IconTransform, i * .06);
        Answer(true);
    }
}
