/*
 * Builds what is seen on the lake: boats, players' names, goal floats, prizes and the bubbles that
 * list what a prize holds. A lane first moors its boat at the score the player last saw, then
 * glides it to the present score, and sets off the arrival effects when the bow crosses the goal
 * line. Prizes are placed separately and hop between lanes as the places change. Medals and reward
 * items come from a pool, so they reset themselves when enabled, disabled or filled, and a prize
 * has to give its medal back through Release.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>A boat on the water. It's placed by its bow, bobs in a rhythm of its own, and lifts the bow while it glides.</summary>
public sealed class KeldorRaceProgressPopupRacer : Element
{
    /// <summary>
    /// Period is the length of one bob in seconds. Fast is the speed, in stage units per second,
    /// that counts as full speed, and Settles is the share of the difference by which the shown
    /// speed follows in each update.
    /// </summary>
    const float Period = 2.4f, Rise = 3, Roll = 1.5f, Lift = 3, Fast = 190, Settles = .12f;

    readonly float size, water;
    readonly Element hull;
    readonly Image sail, foam, wake;
    readonly Label score;
    /// <summary>
    /// last is the bow's place at the previous update, and speed runs smoothly between 0 for
    /// resting and 1 for full speed.
    /// </summary>
    float bow, last, speed;

    public KeldorRaceProgressPopupRacer(int lane)
    {
        (size, water) = (lane == 0 ? 120 : 90, RaceLake.Water(lane));
        // The pivot is at the right end, next to the boat, so a larger scale lengthens the wake
        // backwards and doesn't push it under the bow.
        wake = new Image("race-wake")
        {
            Pivot = new(1, .5f), Position = new(-size * .36f, 6), Width = size * .95f, Height = size * .3f,
            TakesTouch = false,
        };
        // Sail and score share the hull, so they bob and roll together, while foam and wake stay
        // on the water.
        hull = new Element
        {
            Children =
            [
                sail = new Image { Position = new(0, size * .4f), Width = size, Height = size, TakesTouch = false },
                score = new Label("", TextStyle.Number.At(size * .28f)) { Position = new(size * .156f, size * .45f) },
            ],
        };
        foam = new Image("race-foam") { Position = new(0, -3), Width = size * .96f, Height = size * .23f, TakesTouch = false };
        foreach (var part in new Element[] { wake, hull, foam }) Add(part);
        // Shifts the rhythm by .37 of a period per lane, so that neighbouring boats don't bob in
        // step.
        Add<Component>(new Floating(this) { Phase = lane * .37f });
    }

    public string Sail { set => sail.Sprite = Sprites.Find(value); }

    public void SetScore(int value) => score.Text = value.ToString(System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>Where the bow is, in stage units from the left.</summary>
    public float Bow
    {
        get => bow;
        set
        {
            bow = value;
            // Position is the middle of the boat, half its size behind the bow. With the bow at
            // 300, a boat of 120 is placed at 240 and one of 90 at 255.
            Position = RaceLake.At(value - size / 2, water);
        }
    }

    /// <summary>Puts the boat there at once, without a wake as if it had glided.</summary>
    public void Moor(float at) => last = Bow = at;

    /// <summary>Where a crown would sit: on the front sail, where it hides nobody's name.</summary>
    public Vector2 Mast => Position + new Vector2(-size * .36f, size * .64f);

    sealed class Floating(KeldorRaceProgressPopupRacer boat) : Component
    {
        public float Phase { get; init; }

        protected override void OnUpdate()
        {
            var now = World.Clock.Ticks / (float)Clock.TicksPerSecond;
            var (sin, cos) = MathF.SinCos((now / Period + Phase) * MathF.Tau);
            // Takes the speed from the way since the last update; moving backwards counts as 0.
            // The shown speed follows gradually: at full speed it goes from 0 to .12 and then to
            // about .23, so the bow rises and sinks without a jerk.
            boat.speed += (Math.Clamp((boat.bow - boat.last) * Clock.TicksPerSecond / Fast, 0, 1) - boat.speed) * Settles;
            // Has to come after the speed is taken, or the difference would be 0 at each update.
            boat.last = boat.bow;
            boat.hull.Position = new(0, Rise * sin);
            boat.hull.Rotation = Roll * cos + Lift * boat.speed;
            // The foam is flattest, at .88, when the hull is at its highest.
            boat.foam.Scale = new(1 + .04f * cos, 1 - .12f * sin);
            // The wake is about .85 of its length at rest and 1.6 at full speed.
            boat.wake.Scale = new(.85f + .06f * sin + .75f * boat.speed, .9f + .2f * boat.speed);
            boat.wake.Opacity = .6f + .4f * boat.speed;
        }
    }
}

/// <summary>The name and the team of a boat's player, at the lower edge of the lane.</summary>
public sealed class KeldorRaceProgressPopupPlayer : Element
{
    const float Gap = 10, LongestName = 230;
    readonly Label name = new("", TextStyle.Label.At(20)) { ReadsTags = false, Ellipsis = true };
    readonly Label teamName = new("", TextStyle.Label.At(17)) { ReadsTags = false, Ellipsis = true };
    readonly Image teamIcon = new() { Width = 26, Height = 26, KeepsAspect = true, TakesTouch = false };
    readonly Element you = new()
    {
        Width = 54, Height = 32, Active = false,
        Children = [new Image("badge-new") { Stretch = true, TakesTouch = false }, new Label("You", TextStyle.Label.At(18)) { Y = 1 }],
    };

    public KeldorRaceProgressPopupPlayer()
    {
        (Width, Height) = (460, 34);
        Add(new Row { Stretch = true, Justify = Align.Start, Spacing = Gap, Children = [you, name, teamIcon, teamName] });
    }

    // Shows a text in at most `room` stage units. A longer one ends in dots.
    static void Write(Label label, string text, float room) =>
        (label.Text, label.Width) = (text, Math.Min(room, Label.Measure(text, label.Style, readsTags: false).X + 1));

    /// <summary>
    /// Has to be called before SetTeam, which gives the team the room that the name leaves.
    /// </summary>
    public void SetUserName(string userName) => Write(name, userName, LongestName);

    public void SetTeam(KeldorRaceItemData row)
    {
        (you.Active, teamIcon.Active, teamName.Active) = (row.IsMe, row.HasTeam, row.HasTeam);
        if (!row.HasTeam) return;
        teamIcon.Sprite = SpriteCacheHelper.Get(Teams.Service.TeamDBController.Instance.GetTeamBadgeSpriteKey(row.TeamBadgeIndex));
        // Gives the team the rest of the row. Beside a name of the full 230, that is 460 - 230 -
        // 26 - 20 = 184, or 120 if the badge "You" and its gap take another 64.
        Write(teamName, row.TeamName, Width - name.Width - teamIcon.Width - 2 * Gap - (row.IsMe ? you.Width + Gap : 0));
    }
}

/// <summary>One lane: its boat, the floats at its end, and a landing stage behind them.</summary>
public sealed class KeldorRaceProgressPopupRaceLine(int lane)
{
    public const double Glides = 1.2;

    readonly Image floats = new("race-goal")
    {
        Position = RaceLake.At(RaceLake.GoalLine, RaceLake.Top(lane) + RaceLake.Height(lane) / 2),
        Width = 24, Height = RaceLake.Height(lane), TakesTouch = false,
    };
    readonly Image jetty = new("race-jetty") { Position = RaceLake.At(514 + 74, RaceLake.Water(lane) - 14 + 24.5f), TakesTouch = false };
    readonly Image buoy = new("race-buoy")
    {
        Position = RaceLake.At(RaceLake.GoalLine, RaceLake.Top(lane) + RaceLake.Height(lane) - 8),
        TakesTouch = false,
    };
    readonly Particles sparks = new(new ParticleStyle
    {
        Sprites = [Sprites.Find("fx-spark"), Sprites.Find("stardust")],
        Count = 24, Life = (.5f, 1.1f),
        Speed = (120, 480), Angle = (30, 150), Gravity = 620, Drag = .4f,
        Size = (12, 34),
    }) { Position = RaceLake.At(RaceLake.GoalLine, RaceLake.Water(lane) - 10) };
    readonly Ring flare = new()
    {
        Position = RaceLake.At(RaceLake.GoalLine, RaceLake.Top(lane) + RaceLake.Height(lane) - 12),
        Tint = "#ffc23a",
        Radius = Curve.From(8).To(70, .5f),
        Width = Curve.From(34).To(0, .5f, Ease.InSine),
    };
    Tween? gliding;

    public KeldorRaceProgressPopupRacer Racer { get; } = new(lane);
    /// <summary>
    /// The middle is 16 plus half of the width of 460, so the row begins 16 from the left edge.
    /// </summary>
    public KeldorRaceProgressPopupPlayer Player { get; } =
        new() { Position = RaceLake.At(16 + 230, RaceLake.Top(lane) + RaceLake.Height(lane) - (lane == 0 ? 18 : 13)) };
    public KeldorRaceItemData? Row { get; private set; }

    /// <summary>Parts drawn behind all boats, and parts drawn in front of them.</summary>
    public SceneObject[] Behind => [floats, jetty];
    public SceneObject[] Before => [buoy, flare, sparks];

    /// <summary>Puts the boat where the player last saw it, at the score `seen`. Without a row the lane is empty.</summary>
    public void SetData(KeldorRaceItemData? row, int seen)
    {
        Row = row;
        // A null row hides both parts and leaves their old contents, which the next row
        // overwrites.
        Racer.Active = Player.Active = row != null;
        if (row == null)
        {
            Debugger.Verbose("KeldorRaceProgressPopupRaceLine :: SetData : Hide, param is null");
            return;
        }
        Player.SetUserName(row.Name);
        Player.SetTeam(row);
        // A lane number outside 1 to 5 falls back to the lane's own index, which starts at 0: lane
        // 0 gets boat-1.
        Racer.Sail = $"boat-{(row.LaneNumber is >= 1 and <= 5 ? row.LaneNumber : lane + 1)}";
        Racer.SetScore(seen);
        // Moor also resets the last place, so the jump to the score isn't taken for speed.
        Racer.Moor(GetRacerNextLocalPosition(seen, KeldorRaceHelper.MaxScore));
    }

    public static float GetRacerNextLocalPosition(int score, int maxScore) => RaceLake.Bow(score, maxScore);

    /// <summary>Lets the boat glide from the score `seen` to its present one. The number on its sail counts up on the way.</summary>
    public void Glide(KeldorRaceItemData row, int seen)
    {
        Row = row;
        // With an unchanged score no tween starts, so IsGliding doesn't become true.
        if (row.Score == seen) return;
        var goal = GetRacerNextLocalPosition(row.Score, KeldorRaceHelper.MaxScore);
        // Bow and number use the same duration and easing, so the present score is reached as the
        // boat stops. IsGliding watches the bow's tween.
        gliding = TweenVerbs.Value(() => Racer.Bow, Sail, goal, Glides, Racer).SetEase(Ease.InOutCubic);
        _ = TweenVerbs.Count(seen, row.Score, Racer.SetScore, Glides, Player).SetEase(Ease.InOutCubic);
    }

    void Sail(float bow)
    {
        // The old place has to be read before it's overwritten. The effects start in the one step
        // that crosses the line; a boat moored at or beyond it doesn't set them off again.
        var wasBefore = Racer.Bow < RaceLake.GoalLine;
        Racer.Bow = bow;
        if (wasBefore && bow >= RaceLake.GoalLine) Arrive();
    }

    public bool IsGliding => gliding is { IsActive: true };

    // Plays the effects of a boat that crosses the goal line.
    void Arrive()
    {
        _ = floats.PunchScale(new(.5f, -.06f), .6, 6, .6f);
        _ = buoy.PunchScale(new(.35f), .5, 5, .6f);
        flare.Play();
        sparks.Play();
        VoskSoundHelper.Play("boat_arrive");
    }
}

/// <summary>
/// The prize for a place: a chest for the first three, a medal for all. It lies at the end of the lane whose boat has that
/// place now, and hops to another lane after an overtaking.
/// </summary>
public sealed class RacePrize : Element
{
    const float Large = 94, Small = 86;
    const double Hops = .5;

    readonly int place;
    readonly Image chest = new() { Stretch = true, TakesTouch = false };
    readonly KeldorRaceProgressPopupRankButton? button;

    public RacePrize(int place, Dictionary<string, int>? prize, bool shines = true)
    {
        this.place = place;
        // Null and empty both mean no chest, but they differ below: null still gets a medal, while
        // an empty prize gets nothing.
        var hasChest = prize is { Count: > 0 };
        if (place == 1 && shines)
            Add(new Image("fx-rays")
            {
                Position = new(26, 40), Width = 250, Height = 250,
                Opacity = .34f, Tint = "#ffe08a", TakesTouch = false,
            }.With(new KeldorRaceRotate { zSpeed = -12 }));
        if (hasChest)
        {
            Show("close");
            // The button has no sound of its own because Tell plays one, and a click would
            // otherwise be heard twice.
            Add(new Button(chest)
            {
                Position = new(26, 42), Width = Large, Height = Large,
                Name = $"Prize{place}",
                Sound = null,
                Clicked = () => Tell(),
            });
        }
        // A place whose prize is empty, but not null, has no medal either.
        if (prize is { Count: 0 }) return;
        // The pool may return nothing. The prize then has no medal, and Tell and Release do
        // nothing.
        button = Pool.GetItem<KeldorRaceProgressPopupRankButton>(nameof(KeldorRaceProgressPopupRankButton), this)?.SetRank(place);
        if (button == null) return;
        // Beside a chest the medal moves to the lower left; alone it takes a place nearer the
        // middle.
        button.Object.Position = hasChest ? new(-26, 18) : new(18, 28);
        button.SetReward(prize);
    }

    /// <summary>Shows the chest open, once the player has its prize.</summary>
    public void Open() => Show("open");

    void Show(string state) => chest.Sprite = SpriteCacheHelper.Get($"icon_rank{place}_box_{state}");

    /// <summary>Shows the prize in a bubble above its medal or, if given, above `chest`, another picture of the same chest.</summary>
    public void Tell(SceneObject? chest = null) => button?.Tell(chest);

    /// <summary>
    /// Is -1 until the prize is first placed, so that no real lane is mistaken for the present one.
    /// </summary>
    public int Lane { get; private set; } = -1;

    static Vector2 At(int lane) => RaceLake.At(568, RaceLake.Water(lane));
    /// <summary>
    /// Lane 0 has the larger boat and shows the chest at its full 94. Elsewhere it's scaled by
    /// 86/94 to 86.
    /// </summary>
    static float SizeAt(int lane) => lane == 0 ? 1 : Small / Large;

    public void Put(int lane)
    {
        Lane = lane;
        (Position, Scale) = (At(lane), new(SizeAt(lane)));
    }

    public void Hop(int lane)
    {
        if (lane == Lane) return;
        Lane = lane;
        // Ends a hop that is still running, or two tweens would pull the prize to different lanes.
        Tweens.Current.KillTarget(this);
        _ = this.JumpTo(At(lane), 44, 1, Hops);
        _ = this.ScaleTo(SizeAt(lane), Hops);
        // Prizes that change lanes together make one sound, that of the first place.
        if (place == 1) VoskSoundHelper.Play("touch");
    }

    /// <summary>
    /// The medal belongs to the pool and has to go back there when the prize is no longer used.
    /// </summary>
    public void Release()
    {
        if (button != null) Pool.AbandonImmediate(button.Object);
    }
}

/// <summary>The medal of a place. A click shows for a moment what the place brings.</summary>
public sealed class KeldorRaceProgressPopupRankButton : Recycler
{
    /// <summary>
    /// Ranks 1 to 5 have a medal picture, but a click has an effect for 1 to 3.
    /// </summary>
    const int Medals = 5, Winners = 3;
    const float ItemWidth = 74;

    public required Image rankImage { get; init; }
    public required Element rewardBoard { get; init; }
    public required Row rewards { get; init; }
    readonly List<KeldorRaceProgressPopupRewardItem> items = [];

    // Where the bubble stands, measured from the medal and from the middle of a chest.
    static readonly Vector2 above = new(-36, 84), aboveChest = new(-88, 62);

    public bool IsInteractable { get; private set; }

    [Template(nameof(KeldorRaceProgressPopupRankButton))]
    static SceneObject Layout()
    {
        var board = new Element
        {
            Position = above, Height = 112,
            Children =
            [
                new Image("bubble") { Stretch = true, TakesTouch = false },
                new Image("bubble-tail") { Bottom = -27, Right = 26, Scale = new(-1, 1), TakesTouch = false },
                new Row { Bottom = 18, Top = 4, Spacing = 4 }.Into(out var row),
            ],
        };
        var medal = new Element
        {
            Width = 72, Height = 72, TakesTouch = true, Name = "Medal",
            Children = [new Image { TakesTouch = false }.Into(out var image)],
        };
        var made = new KeldorRaceProgressPopupRankButton { rankImage = image, rewardBoard = board, rewards = row };
        // The medal takes the touch, whereas the component that answers sits on the parent, so the
        // click is handed over.
        medal.Add<Component>(new Press { Clicked = made.OnClicked });
        medal.Add<Component>(new KeldorRaceButtonTweener { duration = .06f });
        return new Element { Children = [medal, board] }.With(made);
    }

    // Passes clicks on its object to `Clicked`.
    sealed class Press : Component, IPointerClick
    {
        public required Action Clicked { get; init; }
        public void OnPointerClick(PointerEvent e) => Clicked();
    }

    /// <summary>
    /// A pooled medal may have been put away with its bubble open.
    /// </summary>
    protected override void OnEnable() => rewardBoard.Active = false;

    protected override void OnDisable()
    {
        // The items go back to the pool on their own, and the list is emptied so that the next
        // prize doesn't count them in its width.
        foreach (var item in items) Pool.AbandonImmediate(item.Object);
        items.Clear();
        Tweens.Current.KillTarget(rewardBoard);
    }

    public KeldorRaceProgressPopupRankButton SetRank(int rank)
    {
        rankImage.Sprite = rank is >= 1 and <= Medals ? SpriteCacheHelper.Get($"icon_medal_{rank}_s") : null;
        rankImage.IsShown = rankImage.Sprite != null;
        IsInteractable = rank is >= 1 and <= Winners;
        rankImage.Parent!.Name = $"Medal{rank}";
        return this;
    }

    public KeldorRaceProgressPopupRankButton SetReward(Dictionary<string, int>? rewardDict)
    {
        foreach (var (id, count) in rewardDict ?? [])
        {
            // Skips a reward without a picture or without a free item. As the width below counts
            // the items really added, no gap remains: two of them give 2 * 74 + 40 = 188.
            if (KeldorRaceHelper.GetRewardSprite(id) is not { } sprite
                    || Pool.GetItem<KeldorRaceProgressPopupRewardItem>(nameof(KeldorRaceProgressPopupRewardItem), rewards) is not { } item)
                continue;
            item.SetRewardItem(id, sprite, count);
            items.Add(item);
        }
        rewardBoard.Width = items.Count * ItemWidth + 40;
        return this;
    }

    public void OnClicked() => Tell(null);

    public void Tell(SceneObject? chest)
    {
        if (!IsInteractable) return;
        KeldorRaceHelper.PlayButtonSound();
        // The old place shows whether the bubble moves between medal and chest. If it's open and
        // stays where it is, the click doesn't restart it; if it moves, it's shown anew.
        var before = rewardBoard.Position;
        if (chest == null) rewardBoard.Position = above;
        else rewardBoard.WorldPosition = chest.WorldPosition + aboveChest;
        if (!rewardBoard.Active || rewardBoard.Position != before) Flow.Run(Object, ShowRewardAsync);
    }

    public async Task ShowRewardAsync()
    {
        // Ends an earlier showing first, so that its sequence doesn't change the same bubble.
        Tweens.Current.KillTarget(rewardBoard);
        // Drawn in front of the boats.
        rewardBoard.Order = ((Visual)Object).Order + 1;
        (rewardBoard.Opacity, rewardBoard.Scale) = (0, Vector2.One);
        LatestBubble.Show(rewardBoard);
        // Takes 2.4 seconds: .2 to appear with a punch, 2 to be read, and .2 for a last punch.
        var isOver = await TweenVerbs.Sequence(rewardBoard)
            .Append(rewardBoard.PunchScale(new(.05f), .2, 1))
            .Join(rewardBoard.FadeTo(1, .2))
            .AppendInterval(2)
            .Append(rewardBoard.PunchScale(new(.1f), .2, 1));
        // A sequence that was killed by a newer showing must not hide the bubble which that one
        // has just opened.
        if (isOver) rewardBoard.Active = false;
    }
}

/// <summary>One item of a prize, with its count or its minutes.</summary>
public sealed class KeldorRaceProgressPopupRewardItem : Recycler
{
    public required Image itemImage { get; init; }
    public required Label countText { get; init; }
    public required Label infinityText { get; init; }
    public required Image[] infinityBackgrounds { get; init; }

    [Template(nameof(KeldorRaceProgressPopupRewardItem))]
    static SceneObject Layout() => new Element
    {
        Width = 70, Height = 86,
        Children =
        [
            new Image("glint-halo") { Y = 12, Width = 76, Height = 76, Opacity = .6f, TakesTouch = false }.Into(out var halo),
            new Element { Y = 12, Children = [new Image { KeepsAspect = true, TakesTouch = false }.Into(out var image)] },
            new Image("reward_timer") { Y = 12, Width = 56, Height = 56, TakesTouch = false }.Into(out var clock),
            new Label("", TextStyle.Heading.At(22)) { Bottom = 0 }.Into(out var count),
            new Label("", TextStyle.Heading.At(22)) { Bottom = 0 }.Into(out var minutes),
        ],
    }.With(new KeldorRaceProgressPopupRewardItem
    {
        itemImage = image,
        countText = count,
        infinityText = minutes,
        infinityBackgrounds = [halo, clock],
    });

    public void SetRewardItem(string rewardItemId, Sprite rewardItemSprite, int rewardItemCount)
    {
        // A timed reward shows its number as minutes before the clock, such as 30m, and another
        // one its plain count. The two labels share one place, so one is switched off.
        var isTimed = rewardItemId.Contains("_timer");
        // The item may come from the pool with a changed scale.
        Object.Scale = Vector2.One;
        itemImage.Sprite = rewardItemSprite;
        foreach (var background in infinityBackgrounds) background.Active = isTimed;
        (infinityText.Active, countText.Active) = (isTimed, !isTimed);
        (infinityText.Text, countText.Text) = ($"{rewardItemCount}m", $"{rewardItemCount}");
        // The order of the tests decides: an id with "ready" gets 55 by 55, timed or not, then
        // coins get their own size, and the rest, such as a hammer, is 51 by 65.
        itemImage.Size = rewardItemId.Contains("ready") ? new(55, 55) : rewardItemId.Contains("coin") ? new(56.8f, 52) : new(51, 65);
    }
}
