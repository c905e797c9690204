using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>Hangs the league's pennants above the lobby's moor while the player takes part, whatever the season.</summary>
public sealed class LevelPagePresenter : Component
{
    const float Span = 450, High = 332;
    const int Masts = 6;

    // How far below `High` the masts' feet are. Masts on the left stand nearer, as trees take the far ground there.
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

    /// <summary>Looks once a second, since no event comes if the player joined before the lobby was made, or if the clock was corrected.</summary>
    protected override void OnUpdate()
    {
        if (World.Clock.Time < nextGlance) return;
        nextGlance = World.Clock.Time + Glance;
        DisplayMastserLeagueBG(MasterLeague.IsJoined ? MasterLeague.JoinStatus.Joined : MasterLeague.JoinStatus.Disjoined);
    }

    void DisplayMastserLeagueBG(MasterLeague.JoinStatus joinStatus)
    {
        var isShown = MasterLeague.IsAvailable && joinStatus == MasterLeague.JoinStatus.Joined;
        // The pennants are only made for players who take part.
        if (isShown && masterLeagueBGObject == null) Object.Add(masterLeagueBGObject = Pennants());
        if (masterLeagueBGObject != null) masterLeagueBGObject.Active = isShown;
    }

    // Makes the masts and the garlands between them, also beyond the stage's edges, where a wide window shows more of the moor.
    static Element Pennants()
    {
        var all = new Element { Name = "Pennants" };
        for (var i = 0; i < Masts; i++)
        {
            var x = (i - (Masts - 1) / 2f) * Span;
            // The two masts in the middle are left out, as badges hide the garlands' ends there.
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
