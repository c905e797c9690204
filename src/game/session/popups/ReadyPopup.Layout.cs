using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Session.Popups;

partial class ReadyPopup
{
    [Template("ReadyPopup")]
    static SceneObject Layout()
    {
        Image[] stars = [.. Enumerable.Range(0, 3).Select(static i => new Image("star-off") { Width = 70, Height = 70, Position = new((i - 1) * 74, i == 1 ? 8 : 0), TakesTouch = false })];
        MissionInfoItem[] slots = [.. Enumerable.Range(0, Mission.MAX_COUNT).Select(static _ => new MissionInfoItem(74))];
        var buttons = new ReadyBoosterButtonHandler[readyIds.Length];
        var boosters = new Row { Top = 350, Spacing = 18 };
        for (var i = 0; i < buttons.Length; i++) boosters.Add(ReadyBoosterButtonHandler.Make(i, out buttons[i]));
        var ribbon = new Ribbon("");
        var mission = new Mission { multiTargets = slots };
        var message = LockedMessage.Make(out var locked);
        message.Top = 282;
        var play = new Button("Play") { Bottom = 34, Width = 326, Height = 108, Name = "Play" };
        var unlock = new Element
        {
            Top = 304, Height = 40, Width = 480,
            Children = [new Label("New: boosters! Try them for free.", TextStyle.Heading.At(24).In("#b3226f"))],
        };
        var handler = new ReadyPopup { title = ribbon, stars = stars, mission = mission, buttons = buttons, lockedMessage = locked, unlockInfo = unlock, play = play };
        play.Clicked = handler.OnClickPlay;
        var popup = Framed(handler, 510, 680, ribbon, true,
            new Element { Top = 58, Width = 260, Height = 76, Children = stars },
            new Label("Goals", TextStyle.Heading) { Top = 134 },
            new Card("well") { Top = 172, Width = 462, Height = 128, Children = [new Row { Spacing = 18, Children = slots }] },
            new Label("Pick your boosters", TextStyle.Heading) { Top = 308, Name = "BoosterHeading" }.Into(out var heading),
            boosters, unlock, message, play);
        play.Parent!.Add(new BoosterHeading { Heading = heading, Unlock = unlock });
        return popup.With(mission);
    }

    /// One of the two lines above the boosters.
    sealed class BoosterHeading : Component
    {
        public required Element Heading, Unlock;
        protected override void OnUpdate() => Heading.Active = !Unlock.Active;
    }
}
