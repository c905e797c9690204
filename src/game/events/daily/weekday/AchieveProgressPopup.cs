/*
 * Turns the results of a win into up to three sections and animates them. `After` packs the
 * results into a `Parameter`, and `ShowAsync` opens the popup unless that holds nothing. `Enter`
 * picks, places and fills the sections before it starts the popup's `Play`, which starts each
 * section's own `Play` in turn and closes at the end. A press and the end of `Play` both lead to
 * `OnClickClose`, where `isOver` lets one answer through.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Weekday;

/// <summary>Shows for two seconds what a win has brought besides the level's own stars. Any click or key closes it early.</summary>
public sealed class AchieveProgressPopup : Popup<AchieveProgressPopup, AchieveProgressPopup.Parameter, bool>
{
    /// <summary>
    /// Powers of two, so that one win can hold several: a goal gain and a trophy make 2 | 8 = 10.
    /// </summary>
    [Flags]
    public enum AchieveType { None = 0, DailyMission = 2, StarRace = 4, MasterLeague = 8 }

    public sealed record Parameter(AchieveType achieveType, int starEarnCount = 0)
    {
        /// <summary>What the day's goal gained.</summary>
        public DailyMission.Gain? Goal { get; init; }
    }

    /// <summary>
    /// In seconds. A section takes .3 + .15 + .4 + .35 = 1.2 until its bar is full, and a third one
    /// starts at .24, so it's done at about 1.44 of the 2. If the steps grow, `Whole` must still
    /// cover them, or the popup closes too early.
    /// </summary>
    const double Whole = 2, Appears = .2, Between = .12, Flies = .4, Fills = .35;
    const float Height = 150, Gap = 18;

    readonly Section league = new("Master League", "tab-rank", false, "icon-league");
    readonly Section race = new("Star race", "star-on", false, "tab-rank"), goal = new("Daily goal", "", true);
    bool isOver;

    protected override string EnterSound => "";

    public override SceneObject Tree() => Over(new Element { Width = 640, Height = 560, Children = [league, race, goal] })
        .With(new AnyPress { Pressed = OnClickClose });

    /// <summary>What a win gave the day's goal, how many stars it brought into the race, and whether it was worth a trophy.</summary>
    public static Parameter After(DailyMission.Gain? goal, int raceStars, bool isTrophy)
    {
        var achieved = AchieveType.None;
        if (goal != null) achieved |= AchieveType.DailyMission;
        if (raceStars > 0) achieved |= AchieveType.StarRace;
        if (isTrophy) achieved |= AchieveType.MasterLeague;
        return new(achieved, raceStars) { Goal = goal };
    }

    /// <summary>Ends at once when there's nothing to show.</summary>
    public static Task ShowAsync(Parameter parameter) => parameter.achieveType == AchieveType.None ? Task.CompletedTask : Ask(parameter);

    protected override void Enter()
    {
        league.Active = Question.achieveType.HasFlag(AchieveType.MasterLeague);
        race.Active = Question.achieveType.HasFlag(AchieveType.StarRace);
        goal.Active = Question.achieveType.HasFlag(AchieveType.DailyMission);
        List<Section> shown = [.. new[] { league, race, goal }.Where(static s => s.Active)];
        // Centres the column on 0 in steps of 168: three sections get 168, 0 and -168, two get 84
        // and -84. `2f` keeps the half step that an even number needs.
        for (var i = 0; i < shown.Count; i++) shown[i].Y = ((shown.Count - 1) / 2f - i) * (Height + Gap);
        race.Gain = $"+{Question.starEarnCount}";
        league.Gain = "+1";
        if (Question.Goal is { } gained) goal.Show(gained);
        isOver = false;
        Flow.Run(this, () => Play(shown));
    }

    async Task Play(List<Section> shown)
    {
        // Hides them all first, as each section sets its own opacity to 1 when its turn comes.
        // Without this, the later ones could be seen before they start.
        foreach (var section in shown) section.Opacity = 0;
        foreach (var section in shown)
        {
            // Not awaited, so the sections overlap and start .12 apart.
            _ = Flow.Run(this, () => section.Play(Question.Goal));
            await Wait.Seconds(Between);
        }
        // Takes off the time spent in the loop, so the total stays the same for any number of
        // sections: with three it's 2 - .36 = 1.64.
        await Wait.Seconds(Whole - Between * shown.Count);
        OnClickClose();
    }

    public override void OnClickClose()
    {
        if (isOver) return;
        isOver = true;
        Answer(true);
    }

    /// <summary>Does nothing, as `AnyPress` closes the popup already.</summary>
    public override void OnClickCurtain() { }
    public override void OnEscape() { }

    // One line of the popup: the picture of what was gained flies to the badge on the right.
    sealed class Section : Element
    {
        readonly Image item = new() { Left = 22, Width = 92, Height = 92, KeepsAspect = true, TakesTouch = false };
        readonly Image badge = new() { Right = 16, Width = 108, Height = 108, KeepsAspect = true, TakesTouch = false };
        readonly Label gain = new("", TextStyle.Praise.At(52)) { Left = 118, Width = 110, Height = 64 }, title;
        readonly Label progressText = new("", TextStyle.Label.At(22));
        readonly ProgressBar bar = new() { Left = 236, Right = 136, Bottom = 34 };
        /// <summary>
        /// Empty for the goal, whose sprites change with the day and come from `Show`. `Play` also
        /// tells the goal's section from the others by this.
        /// </summary>
        readonly string picture;

        public Section(string name, string picture, bool hasBar, string? home = null)
        {
            this.picture = picture;
            (Width, Height) = (560, AchieveProgressPopup.Height);
            title = new Label(name, TextStyle.Title.At(28)) { Left = 232, Right = 136, Top = hasBar ? 24 : 54, Height = 40 };
            Add(new Card("bg_banner_purple") { Stretch = true, TakesTouch = false });
            foreach (var part in new Element[] { title, gain, item, badge }) Add(part);
            if (hasBar)
            {
                bar.Add(progressText);
                Add(bar);
            }
            if (picture.Length > 0) (item.Sprite, badge.Sprite) = (SpriteCacheHelper.Get(picture), SpriteCacheHelper.Get(home ?? picture));
        }

        public string Gain { set => gain.Text = value; }

        public void Show(DailyMission.Gain gained)
        {
            Gain = $"+{gained.Count}";
            item.Sprite = SpriteCacheHelper.Get(gained.Item);
            badge.Sprite = SpriteCacheHelper.Get(gained.Badge);
            title.Text = gained.Title;
            // Starts at the old count, so that `Play` can fill the bar up to the new one. The cast
            // avoids whole-number division, which would make 3 of 10 an empty bar.
            bar.Value = gained.Before / (float)gained.Target;
            progressText.Text = DailyMission.Text(gained.Before, gained.Target);
        }

        public async Task Play(DailyMission.Gain? gained)
        {
            // Tweens still running from an earlier showing would overwrite the values set next.
            foreach (var part in new Element[] { this, gain, badge }) Tweens.Current.KillTarget(part);
            (Opacity, Scale, gain.Scale, badge.Scale) = (1, new(.7f), new(.3f), new(1));
            VoskSoundHelper.Play("pop_up");
            _ = this.ScaleTo(1, Appears).SetEase(Ease.OutBack);
            await gain.ScaleTo(1, Appears + .1).SetEase(Ease.OutBack);
            await Wait.Seconds(.15);
            Parcel.Send(item, badge, 0);
            await Wait.Seconds(Flies);
            // All sections are handed the same gain, so a null check alone isn't enough: the
            // league and the race have a picture and stop here.
            if (gained == null || picture.Length > 0) return;
            // With 3 before, 2 gained and a target of 10, the bar goes from .3 to .5 and the text
            // then changes from 3/10 to 5/10.
            await bar.FillTo((gained.Before + gained.Count) / (float)gained.Target, Fills).SetEase(Ease.OutQuad);
            progressText.Text = DailyMission.Text(gained.Before + gained.Count, gained.Target);
            _ = progressText.PunchScale(new(.25f), .25, 4, .5f);
            if (gained.Before + gained.Count >= gained.Target) VoskSoundHelper.Play("starAchieved1");
        }
    }
}
