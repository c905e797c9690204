using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// While the player takes part in the league the moor puts up its pennants, whatever the season.
public sealed class LevelPagePresenter : Component
{
    const float Span = 450, High = 332;
    const int Masts = 6;

    /// On the left trees stand where the right masts have theirs.
    const float FarFoot = 440, NearFoot = 514;
    const double Glance = 1;
    Element? masterLeagueBGObject;
    double nextGlance;

    public static Element Make() => new Element().With(new LevelPagePresenter());

    protected override void OnWake()
    {
        MasterLeague.OnJoinStateChanged += DisplayMastserLeagueBG;
        MasterLeague.OnLoadLeagueInfo += DisplayMastserLeagueBG;
    }

    protected override void OnDestroy()
    {
        MasterLeague.OnJoinStateChanged -= DisplayMastserLeagueBG;
        MasterLeague.OnLoadLeagueInfo -= DisplayMastserLeagueBG;
    }

    /// The player may take part without news of it: the lobby is made late, or the time was set right.
    protected override void OnUpdate()
    {
        if (World.Clock.Time < nextGlance) return;
        nextGlance = World.Clock.Time + Glance;
        DisplayMastserLeagueBG(MasterLeague.IsJoined ? MasterLeague.JoinStatus.Joined : MasterLeague.JoinStatus.Disjoined);
    }

    void DisplayMastserLeagueBG(MasterLeague.JoinStatus joinStatus)
    {
        var isShown = MasterLeague.IsAvailable && joinStatus == MasterLeague.JoinStatus.Joined;
        // Nobody else needs it.
        if (isShown && masterLeagueBGObject == null) Object.Add(masterLeagueBGObject = Pennants());
        if (masterLeagueBGObject != null) masterLeagueBGObject.Active = isShown;
    }

    /// From mast to mast, also where a wide window shows more of the moor.
    static Element Pennants()
    {
        var all = new Element { Name = "Pennants" };
        for (var i = 0; i < Masts; i++)
        {
            var x = (i - (Masts - 1) / 2f) * Span;
            // In the middle the badges hide where it hangs.
            if (MathF.Abs(x) > Span)
            {
                all.Add(new Image("league-mast") { Position = new(x, High + 40), Pivot = new(.5f, 1), TakesTouch = false });
                all.Add(new Image("league-mast-foot") { Position = new(x, High - (x < 0 ? NearFoot : FarFoot)), Pivot = new(.5f, 1), TakesTouch = false });
            }
            if (i == Masts - 1) break;
            var garland = new Image("league-garland")
            {
                Position = new(x + Span / 2, High - 75), Pivot = new(.5f, .9f), TakesTouch = false,
            };
            all.Add(garland.With(new Wind { Late = i }));
        }
        return all;
    }

    sealed class Wind : Component
    {
        public required int Late { get; init; }

        protected override void OnEnable() =>
            Object.ScaleTo(new Vector2(1, .94f), 1.7 + .2 * Late).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        protected override void OnDisable() => Tweens.Current.KillTarget(Object);
    }
}
