/*
 * Replays a boat race from where the player last saw it up to its present state, then keeps it
 * current while the popup is open. `SetData` places the boats by the scores saved under `SeenKey`
 * and starts `Watch`, which passes the data to `CatchUp`, reloads it and stops once there's a
 * reward or the race is over without one. `Order` runs beside that and works out places, prizes,
 * crown and lights from where the bows are on screen, not from the scores. The field `seen` links
 * the two halves of a replay: it holds the old scores until the glides have been started, and
 * `Tell` keeps the outcome back while it lags behind.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>The race on the lake: five boats, the shore that they are bound for, and what waits there for each place.</summary>
public sealed class KeldorRaceProgressPopup : Popup<KeldorRaceProgressPopup, KeldorRaceData, bool>
{
    const int Lanes = 5, Winners = 3;
    const float Slide = 500;
    /// <summary>
    /// All in seconds: the pause before the first glide, the time between two loads, the wait
    /// before the reward button appears and the length of its slide.
    /// </summary>
    const double Glance = .45, Refresh = 20, PrizeComes = 1.2, PrizeSlides = .7;
    const string SeenKey = "KeldorRaceSeen";

    // The scores in a group when the player last looked, by user id.
    sealed record Seen(string Group, Dictionary<string, int> Scores);

    /// <summary>
    /// The index is the lane. `SortItemList` puts the player's row first, so `lines[0]` is taken as
    /// the player's boat throughout.
    /// </summary>
    readonly KeldorRaceProgressPopupRaceLine[] lines =
        [.. Enumerable.Range(0, Lanes).Select(static lane => new KeldorRaceProgressPopupRaceLine(lane))];
    readonly Element prizeLayer = new() { Width = 640, Height = 1136 };
    readonly Image crown = new("icon-crown") { Width = 40, Height = 40, TakesTouch = false, Active = false };
    readonly KeldorRaceTimer timer = new() { Top = 117 };
    readonly Label description = new("", TextStyle.Label.At(22)) { Position = RaceLake.At(372, 986), Width = 420, Height = 60 };
    readonly ProgressBar bar = new() { Left = 158, Top = 1036, Width = 392 };
    readonly Label progress = new("", TextStyle.Number.At(28)) { Position = RaceLake.At(336, 1055) };
    readonly Image goalBox = new() { Stretch = true, TakesTouch = false };
    readonly Image goalMedal = new() { Position = new(-36, -14), UniformScale = .8f, TakesTouch = false };
    readonly Button goalChest;
    readonly Glint host = new(104) { Position = RaceLake.At(82, 1022) };
    readonly Image rankImage = new() { Position = new(-36, -8), TakesTouch = false };
    readonly Image treasureBox = new() { Position = new(16, 4), Width = 86, Height = 86, TakesTouch = false };
    readonly Label praise = new("", TextStyle.Praise.At(58)) { Position = RaceLake.At(320, 236), Width = 560, Opacity = 0 };
    readonly Particles shards =
        new(Sparkle.Burst with { Count = 44, Life = (.8f, 1.7f), Angle = (20, 160) }) { Position = RaceLake.At(320, 256) };
    readonly Image[] lights;
    readonly Element rewardButton;
    RacePrize[] prizes = [];
    Dictionary<string, int> seen = [];
    /// <summary>
    /// `lit` counts the lights that are on, `leader` is a lane or -1 before the crown has an owner,
    /// and `ownPlace` counts from 1, with 0 until the first `Arrange`.
    /// </summary>
    int lit, leader = -1, ownPlace, wonRank;
    Vector2 crownFrom;
    /// <summary>
    /// How far the crown has moved from `crownFrom` to the leader's mast, from 0 to 1. At 1 it just
    /// follows the mast.
    /// </summary>
    float crownWay = 1;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public KeldorRaceProgressPopup()
    {
        goalChest = new Button(new Element { Stretch = true, Children = [goalBox, goalMedal] })
        {
            // Place 5 is capped to 3 and gives index 2, the last winning prize. Before any place
            // is known the index is -1, which finds no prize, so the tap does nothing.
            Position = RaceLake.At(570, 1046), Width = 84, Height = 84, Name = "GoalPrize", Sound = null,
            Clicked = () => prizes.ElementAtOrDefault(Math.Min(ownPlace, Winners) - 1)?.Tell(goalChest),
        };
        // One light for each score from 1 to one below the goal, so the light for score n has
        // index n - 1. `Light` relies on this.
        lights = [.. Enumerable.Range(1, KeldorRaceHelper.MaxScore - 1).Select(static i => new Image("race-light-off")
        {
            Position = RaceLake.At(RaceLake.Bow(i, KeldorRaceHelper.MaxScore), RaceLake.Water(0) + 2),
            TakesTouch = false,
        })];
        rewardButton = new Element
        {
            Position = RaceLake.At(540, 1050), Active = false,
            Children =
            [
                new Image("fx-rays") { Width = 300, Height = 300, Opacity = .4f, Tint = "#ffe08a", TakesTouch = false }
                    .With(new KeldorRaceRotate { zSpeed = -12 }),
                new Button(new Element
                {
                    Stretch = true,
                    Children = [new Image("button-gold") { Stretch = true, TakesTouch = false }, treasureBox, rankImage],
                })
                {
                    Width = 144, Height = 106, Name = "OpenPrize",
                    Clicked = OnClickRewardButton,
                },
            ],
        };
    }

    public override SceneObject Tree()
    {
        // The parts of the lines are added in groups across all lanes, not lane by lane, with
        // prizes, lights and crown between the groups. `prizeLayer` has no children of its own
        // here, as `SetData` fills it.
        var page = new Element
        {
            Name = "Lake", Width = 640, Height = 1136, TakesTouch = true,
            Children =
            [
                RaceLake.Scenery(), .. RaceLake.OwnLane(),
                .. lines.SelectMany(static l => l.Behind),
                prizeLayer, .. lights,
                .. lines.Select(static l => l.Racer),
                .. lines.SelectMany(static l => l.Before),
                crown,
                .. lines.Select(static l => l.Player),
                new Ribbon("Boat Race") { Top = 18 }, timer,
                new IconButton("icon-info", 72) { Left = 12, Top = 14, Name = "Rules", Clicked = OnClickInfomation },
                new CloseButton { Right = 12, Top = 14, Name = "Close", Clicked = OnClickQuit },
                new Image("hud-plate") { Left = 12, Right = 12, Top = 934, Height = 182, TakesTouch = false },
                host, description, bar, progress, goalChest, rewardButton, shards, praise,
            ],
        };
        page.Add<Component>(new Order(this));
        // There's no curtain behind the lake: the page itself fades, before it gets smaller than the window.
        return new Canvas { Layer = SortingLayer.Popup, Children = [page] }.With(this, new KeldorRaceCustomScaleAnimation
        {
            root = page,
            inAmplitude = 3,
            outDuration = .2f,
            curtain = page,
            inCurtainAlpha = 1,
            inCurtainDuration = .03f,
            outCurtainDuration = .1f,
        });
    }

    protected override void Enter() => SetData(Question);

    public override void OnDidLeave() => ReleasePrizes();

    /// <summary>
    /// Emptying the array makes a second call do nothing, and lets clicks and `Arrange` find no
    /// prize instead of a destroyed one. `SetData` calls this too, so that prizes don't pile up in
    /// `prizeLayer`.
    /// </summary>
    void ReleasePrizes()
    {
        foreach (var prize in prizes)
        {
            prize.Release();
            prize.Destroy();
        }
        prizes = [];
    }

    /// <summary>The player's own boat first; the others keep their lanes.</summary>
    public static List<KeldorRaceItemData> SortItemList(IEnumerable<Ranking.KeldorItemData> rows) =>
        [.. rows.OfType<KeldorRaceItemData>()
            .OrderBy(static r => KeldorRaceDataHelper.IsMyItemData(r) ? 0 : 1)
            .ThenBy(static r => r.LaneNumber)];

    /// <summary>Shows all boats where the player last saw them. From there they glide to where they are now.</summary>
    public void SetData(KeldorRaceData? data)
    {
        // Must be off before `Tell` runs, since `Tell` hides the goal chest while this button is
        // active.
        rewardButton.Active = false;
        Debugger.Assert(KeldorRaceDataHelper.IsValidLeaderBoard(data), "KeldorRaceProgressPopup :: SetData : Invalid leaderboardData");
        // With null data or an empty board nothing is placed and `Watch` doesn't start. The code
        // below needs at least one row, as it reads `rows[0]`.
        if (data?.LeaderboardData is not { itemDatas.Count: > 0 } board) return;
        var rows = SortItemList(board.itemDatas);
        // Saved scores count only for the same group. In a new race each boat therefore begins at
        // 0.
        seen = PrefsUtil.GetObject<Seen>(SeenKey) is { } known && known.Group == board.groupId ? known.Scores : [];
        // Visits all five lanes even if there are fewer rows: a lane without a boat gets null and
        // score 0.
        for (var i = 0; i < lines.Length; i++)
            lines[i].SetData(rows.ElementAtOrDefault(i), rows.ElementAtOrDefault(i) is { } row ? SeenOf(row) : 0);
        ReleasePrizes();
        var places = Enumerable.Range(1, rows.Count);
        // One prize for each boat, the prize for place p at index p - 1.
        prizes = [.. places.Select(place => new RacePrize(place, KeldorRaceDataHelper.PrizeOf(data.RankingDocument, place)))];
        foreach (var prize in prizes) prizeLayer.Add(prize);
        // Needs the lines and prizes set up above, because it reads the bows and puts the prizes
        // next to them.
        Arrange(true);
        ShowProgress(SeenOf(rows[0]));
        lit = 0;
        Light(false);
        Tell(data, rows);
        // The popup owns this flow, unlike the one that opens the next race.
        Flow.Run(this, () => Watch(data));
    }

    static int Goal => KeldorRaceHelper.MaxScore;
    static string Progress(int score) => $"{Math.Min(score, Goal)}/{Goal}";
    /// <summary>
    /// The score to show for a boat before it glides: saved 4 and now 7 gives 4, an unknown user
    /// gives 0. The minimum keeps a saved score that is higher than the present one from putting
    /// the boat too far ahead.
    /// </summary>
    int SeenOf(KeldorRaceItemData row) => Math.Min(row.Score, seen.GetValueOrDefault(row.UserId ?? ""));

    void ShowProgress(int score) => (bar.Value, progress.Text) = (score / (float)Goal, Progress(score));

    // Updates the texts. They only tell how the race has ended once the boats have glided that far.
    void Tell(KeldorRaceData data, List<KeldorRaceItemData> rows)
    {
        // True only if no boat has progress left to show. One boat saved at 5 and now at 7 is
        // enough to hold back the result.
        var isSeen = rows.All(r => SeenOf(r) == r.Score);
        var (isWon, isLost) = (isSeen && data.HasReward, isSeen && data.IsWithoutReward);
        const string over = "The race is over!";
        var place = KeldorRaceDataHelper.RankToString(rows[0].Rank);
        if (data.RankingDocument is { } document)
            timer.SetFinishTime(data.State == LeaderBoardState.Finished ? default : document.endTime);
        // The order matters: the third case is a race that has ended while boats still have to
        // glide, so it says that it's over but not the player's place.
        description.Text = isWon ? $"You finished {place}!\nYour chest waits for you."
            : isLost ? $"{over} You finished {place}.\nKeep playing to join another race!"
            : data.IsWithoutReward ? over
            : $"Clear {Goal} levels before other racers\nand get amazing rewards!";
        // The reward button takes over this corner, so only one of the two is shown.
        goalChest.Active = !data.IsWithoutReward && !rewardButton.Active;
        // Further right, as no chest covers the bar's end any more.
        if (data.IsWithoutReward) progress.Position = RaceLake.At(354, 1055);
        host.Mood = isLost ? GlintMood.Worried : GlintMood.Calm;
    }

    // Loads the race again and again while the popup is open: the others go on, and the race may end.
    async Task Watch(KeldorRaceData data)
    {
        await PopupManager.Settled();
        await Wait.Seconds(Glance);
        while (true)
        {
            // Comes before the check for the end, so that a race which is already over when the
            // popup opens still gets its last glide.
            CatchUp(data);
            if (data.State == LeaderBoardState.Finished) Endings.Seen(data.Ending);
            if (data.HasReward || data.IsWithoutReward) break;
            // Without a document the end is never reached, and only the regular refresh applies.
            var end = data.RankingDocument?.endTime ?? DateTime.MaxValue;
            var next = World.Clock.RealTime + Refresh;
            // True for just one second after the end, to load the result at once instead of up to
            // 20 seconds later. If the result isn't there yet, the window has soon passed and the
            // loop falls back to the normal pace.
            bool HasJustEnded() => ClientTime.GetClientTime(false) is var now && now > end && now < end.AddSeconds(1);
            await Wait.Until(() => World.Clock.RealTime > next || HasJustEnded());
            var latest = await Wait.For(KeldorRaceHelper.GetKeldorRaceDataAsync(true));
            // An answer for another group is dropped and the old data stays. `CatchUp` then finds
            // nothing new and leaves early.
            if (latest.LeaderboardData?.groupId == data.LeaderboardData!.groupId) data = latest;
        }
        if (data.HasReward && data.Mine is { Rank: <= 3 } mine) await CoShowRewardButton(mine);
    }

    void CatchUp(KeldorRaceData data)
    {
        var rows = SortItemList(data.LeaderboardData!.itemDatas);
        // Runs while `seen` still has the old scores, so the texts can't give away a result that
        // the boats haven't reached.
        Tell(data, rows);
        foreach (var (line, row) in lines.Zip(rows)) line.Glide(row, SeenOf(row));
        // Both are read before `seen` is replaced below. Once the player has seen their score, the
        // two are equal and the cheer, the bar and the praise aren't repeated.
        var (before, now) = (SeenOf(rows[0]), Math.Min(rows[0].Score, Goal));
        if (before < now)
        {
            if (!data.IsWithoutReward) host.Cheer();
            // Delayed by the length of a glide, so the praise comes as the boat arrives.
            if (now == Goal && data.HasReward)
                _ = TweenVerbs.Later(KeldorRaceProgressPopupRaceLine.Glides, () => Celebrate(rows[0].Rank), this);
            // The bar and the number share duration and easing, so that they agree all the way.
            _ = bar.FillTo(now / (float)Goal, KeldorRaceProgressPopupRaceLine.Glides).SetEase(Ease.InOutCubic);
            _ = TweenVerbs.Count(before, now, n => progress.Text = Progress(n), KeldorRaceProgressPopupRaceLine.Glides, progress)
                .SetEase(Ease.InOutCubic);
        }
        // The keys must differ: `ToDictionary` throws if two rows have the same user id, and a
        // missing id counts as "".
        var scores = rows.ToDictionary(static r => r.UserId ?? "", static r => r.Score);
        // Nothing has changed since the last look, so there's no sound, no saving and no second
        // `Tell`.
        if (seen.Count == scores.Count && seen.All(s => scores.GetValueOrDefault(s.Key) == s.Value)) return;
        // At a fresh start with all scores at 0 this point is reached too, but no boat moves, so
        // it stays silent.
        if (scores.Values.Any(static s => s > 0)) VoskSoundHelper.Play("boat_glide");
        // Replaces `seen` along with the saved copy, and so must follow every use of the old
        // scores above. Closing the popup in the middle of a glide still counts as having seen it.
        PrefsUtil.SetObject(SeenKey, new Seen(data.LeaderboardData.groupId ?? "", seen = scores));
        // Now `SeenOf` matches the scores, so this second call may tell who has won or lost.
        _ = TweenVerbs.Later(KeldorRaceProgressPopupRaceLine.Glides, () => Tell(data, rows), this);
    }

    void Celebrate(int rank)
    {
        praise.Text = $"You Finished {KeldorRaceDataHelper.RankToString(rank)}!";
        (praise.Scale, praise.Opacity) = (new(.4f), 1);
        shards.Play();
        VoskSoundHelper.Play("clear");
        // Takes about two seconds and ends at scale 0, which is what hides the label again. The
        // opacity stays 1.
        _ = TweenVerbs.Sequence(praise)
            .Append(praise.ScaleTo(1, .3).SetEase(Ease.OutBack))
            .AppendInterval(1.5)
            .Append(praise.ScaleTo(0, .25).SetEase(Ease.InBack));
    }

    async Task CoShowRewardButton(KeldorRaceItemData row)
    {
        await Wait.Seconds(PrizeComes);
        // Kept for `OnClickRewardButton`. It's the rank from the race data, while `ownPlace` comes
        // from the boats on screen.
        wonRank = row.Rank;
        rankImage.Sprite = SpriteCacheHelper.Get($"icon_medal_{row.Rank}_s");
        treasureBox.Sprite = SpriteCacheHelper.Get($"icon_rank{row.Rank}_box_close");
        // Read before the button is moved aside, as it's also the target of the slide.
        var home = rewardButton.Position;
        (rewardButton.Active, goalChest.Active) = (true, false);
        rewardButton.Position = home with { X = Slide };
        // Bar, number and text shrink or move to make room for the button, which is wider than the
        // goal chest.
        _ = bar.SizeTo(new(296, bar.Size.Y), .3);
        _ = progress.MoveTo(RaceLake.At(306, 1055), .3);
        _ = description.MoveTo(RaceLake.At(326, 986), .3);
        await rewardButton.MoveTo(home, PrizeSlides).SetEase(Ease.InOutBack);
        host.Cheer();
    }

    // ---- While the boats glide ----

    // The place of a lane's boat as it's seen now, maybe while boats glide. Boats side by side keep the order of the race.
    int PlaceOf(int lane)
    {
        // One more than the number of boats ahead. Empty lanes don't count, as `IsAhead` is false
        // for them.
        var place = 1;
        foreach (var other in lines)
            if (other != lines[lane] && IsAhead(other, lines[lane])) place++;
        return place;
    }

    static bool IsAhead(KeldorRaceProgressPopupRaceLine one, KeldorRaceProgressPopupRaceLine other)
    {
        if (one.Row == null) return false;
        // Within half a unit the rank decides: a lead of .3 with rank 2 against rank 1 is not
        // ahead, a lead of -.4 with rank 1 against rank 3 is. `other` must have a row, which
        // `Arrange` checks before it asks for a place.
        var lead = one.Racer.Bow - other.Racer.Bow;
        return lead > .5f || lead >= -.5f && one.Row.Rank < other.Row!.Rank;
    }

    void Arrange(bool atOnce = false)
    {
        for (var lane = 0; lane < lines.Length; lane++)
        {
            // Skips empty lanes and places without a prize. The check for the row must come first,
            // as `PlaceOf` needs it.
            if (lines[lane].Row == null || PlaceOf(lane) is var place && place > prizes.Length) continue;
            if (atOnce) prizes[place - 1].Put(lane);
            else prizes[place - 1].Hop(lane);
            if (place == 1) Crown(lane, atOnce);
            // The rest is about the player's goal chest and is needed only when their place
            // changes, as this runs on each update during a glide.
            if (lane != 0 || place == ownPlace) continue;
            ownPlace = place;
            // The prize that the player would win now or, from the fourth place on, could win next.
            goalBox.Sprite = SpriteCacheHelper.Get($"icon_rank{Math.Min(place, Winners)}_box_close");
            goalMedal.Sprite = SpriteCacheHelper.Get($"icon_medal_{Math.Min(place, Winners)}_s");
        }
    }

    // Moves the crown to the leader's boat. It's hidden as long as no boat has left the start.
    void Crown(int lane, bool atOnce)
    {
        // Set before the check for a new leader, so that the crown also appears when the boat that
        // already leads leaves the start.
        crown.Active = lines[lane].Racer.Bow > RaceLake.Start + 1;
        if (lane == leader) return;
        (leader, crownFrom, crownWay) = (lane, crown.Position, atOnce ? 1 : 0);
    }

    // Turns on the lights on the player's lane that their boat's bow has passed. `isSeen` adds effects.
    void Light(bool isSeen)
    {
        // Goes on from the last light turned on, so each is lit and sounded once. With `lit` at 2
        // it tests the bow's position for score 3, and half a unit of slack allows for a boat that
        // stops just short.
        for (; lit < lights.Length && RaceLake.Bow(lit + 1, KeldorRaceHelper.MaxScore) <= lines[0].Racer.Bow + .5f; lit++)
        {
            lights[lit].Sprite = Sprites.Find("race-light-on");
            if (!isSeen) continue;
            _ = lights[lit].PunchScale(new(.7f), .3, 4, .4f);
            // The pitch climbs over six lights, then starts again.
            VoskSoundHelper.Play("touch", pitch: Notes.Up(lit % 6));
        }
    }

    sealed class Order(KeldorRaceProgressPopup lake) : Component
    {
        bool wasGliding;

        protected override void OnUpdate()
        {
            // Developers can press M instead of winning a level.
            if (Input.Current.IsKeyUp(Key.M) && Profile.IsEnableCheat) _ = KeldorRaceHelper.SubmitAsync();
            var isGliding = false;
            foreach (var line in lake.lines) isGliding |= line.IsGliding;
            // One more pass after the last glide has ended, so that places and lights match where
            // the boats came to rest.
            if (isGliding || wasGliding)
            {
                lake.Arrange();
                lake.Light(true);
            }
            wasGliding = isGliding;
            if (lake.leader < 0) return;
            // Adds up to 1 in half a second: at 60 ticks a second each step is 1/30.
            lake.crownWay = Math.Min(1, lake.crownWay + 1 / (.5f * Clock.TicksPerSecond));
            // The mast is read anew each time, since the leader's boat may be moving under the
            // crown.
            var (way, goal) = (Eases.At(Ease.InOutSine, lake.crownWay), lake.lines[lake.leader].Racer.Mast);
            // Adds a hop to the straight path: 0 at both ends and 160 * .5 * .5 = 40 halfway.
            lake.crown.Position = Vector2.Lerp(lake.crownFrom, goal, way) + new Vector2(0, 160 * way * (1 - way));
        }
    }

    // ---- Buttons ----

    void OnClickQuit()
    {
        if (!IsBusy) Answer(true);
    }

    public override void OnClickClose() => OnClickQuit();
    /// <summary>
    /// Deliberately empty: a click on the curtain doesn't close the popup.
    /// </summary>
    public override void OnClickCurtain() { }
    void OnClickInfomation() => _ = DedizErurInfoPopup.Ask();

    // Opens the chest in front of the lake. After that, the popup for the next race follows.
    void OnClickRewardButton() => Flow.Run(this, () => Once(async () =>
    {
        // Takes the helper's current data, not the data `Watch` ended with. If the reward popup
        // answers false, the chest stays closed and the button remains.
        if (KeldorRaceHelper.KeldorRaceData is not { } data) return;
        // Without `HasReward` the player has the prize already: a claim may succeed after they have left the chest.
        if (data.HasReward && !await KeldorRaceRewardPopup.Ask(data)) return;
        treasureBox.Sprite = SpriteCacheHelper.Get($"icon_rank{wonRank}_box_open");
        prizes.ElementAtOrDefault(ownPlace - 1)?.Open();
        description.Text = $"You finished {KeldorRaceDataHelper.RankToString(wonRank)}!";
        await Wait.Seconds(.5);
        // This flow has no owner, as it goes on after the popup has closed.
        _ = Flow.Run(static async () =>
        {
            await PopupManager.Settled();
            PopupManager.CloseByName(nameof(KeldorRaceProgressPopup), true, true);
            await PopupManager.Settled();
            var next = await KeldorRaceHelper.GetKeldorRaceDataAsync(false);
            // The player may have gone elsewhere during the load, so the next race is offered only
            // if the level page is still in front.
            if (PageManager.IsInFront && LevelPage.IsCurrent) await KeldorRaceEnterPopup.Ask(next);
        });
    }));
}
