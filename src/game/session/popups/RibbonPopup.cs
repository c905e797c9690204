using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Session.Popups;

public enum RIBBON_TYPE { MISSION, COMPLETE }

public sealed record RibbonInfo(RIBBON_TYPE type, Level level);

/// Runs across the stage before a level and tells its goals; closes by itself.
public sealed class RibbonPopup : GamePopup
{
    const float Seconds = .5f;

    public required Ribbon titleText { get; init; }
    public required Element missionRoot { get; init; }
    public required MissionInfoItem[] missions { get; init; }

    public override void OnEscape() { }

    [Template("RibbonPopup")]
    static SceneObject Layout()
    {
        MissionInfoItem[] slots = [.. Enumerable.Range(0, 6).Select(static _ => new MissionInfoItem(72))];
        var band = new Element
        {
            Width = 640, Height = 186,
            Children =
            [
                new Image("ribbon-goal-side") { Left = -1600, Width = 1604, Height = 186, TakesTouch = false },
                new Image("ribbon-goal-side") { Right = -1600, Width = 1604, Height = 186, TakesTouch = false },
                new Image("ribbon-goal") { TakesTouch = false },
                new Row { Spacing = 22, Y = 4, Children = slots }.Into(out var row),
                new Ribbon("") { Top = -72, Scale = new(.8f) }.Into(out var title),
            ],
        };
        var handler = new RibbonPopup { titleText = title, missionRoot = row, missions = slots };
        band.Name = "Root";
        var curtain = new Plane { Width = 4000, Height = 2000 };
        return new Canvas { Layer = SortingLayer.Popup, Children = [curtain, band] }
            .With(handler, new ScaleAnimation { _curtain = curtain, _root = band, _inStartScale = new(1, .1f), _outEndScale = new(1, .1f), _inCurtainAlpha = .4f });
    }

    public override void OnWillEnter(object? param)
    {
        base.OnWillEnter(param);
        if (param is not RibbonInfo info)
        {
            Debugger.Assert(false, "RibbonPopupHandler.OnWillEnter : Param is wrong.");
            return;
        }
        titleText.Text = PlayPage.Mode == GameMode.Master ? "Master" : info.level.isSuperHardLevel ? "SuperHard" : info.level.isHardLevel ? "Hard" : "";
        titleText.Sprite = info.level.isSuperHardLevel ? "ribbon-superhard" : "ribbon-hard";
        titleText.Active = titleText.Text.Length > 0;
        missionRoot.Active = info.type == RIBBON_TYPE.MISSION;
        ArrangeMission(info.level);
    }

    void ArrangeMission(Level level)
    {
        foreach (var slot in missions) slot.Active = false;
        foreach (var (goal, slot) in LevelGoals.Of(level).Zip(missions)) slot.UpdateUI(goal.Sprite, $"x{goal.Target}");
    }

    public override void OnDidEnter(object? param) => Flow.Run(this, CloseRibbonPopup);

    async Task CloseRibbonPopup()
    {
        await Wait.Seconds(Seconds);
        await Wait.Until(() => PopupManager.CurrentPopup == (IPopupHandler)this && !PopupManager.IsChanging);
        Close();
    }
}
