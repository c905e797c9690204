using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Session.Play;

/// <summary>A goal's picture with what is left of it, or a check mark.</summary>
public sealed class MissionInfoItem : Element
{
    const float Edge = 4;
    readonly Image icon, checkObj;
    readonly Label countText;

    public MissionInfoItem(float iconSize = 66, bool hasWell = false)
    {
        Width = iconSize + (hasWell ? 26 : 14);
        Height = iconSize + 38;
        if (hasWell) Add(new Image("hud-well") { Stretch = true, TakesTouch = false });
        Add(icon = new Image { Top = Edge, Width = iconSize, Height = iconSize, KeepsAspect = true, TakesTouch = false, Name = "Icon" });
        Add(countText = new Label("", TextStyle.Number.At(iconSize * .4f)) { Bottom = 3, Height = 30, Name = "Text" });
        Add(checkObj = new Image("icon-check") { Bottom = 0, Width = 36, Height = 36, TakesTouch = false, Active = false, Name = "Check" });
    }

    public Label Count => countText;
    public Image IconTransform => icon;
    public Image CompleteObj => checkObj;

    public void UpdateUI(string spriteName, string count)
    {
        Active = true;
        checkObj.Active = false;
        countText.Active = true;
        icon.Sprite = SpriteCacheHelper.Get(spriteName);
        countText.Text = count;
        icon.Top = count.Length > 0 ? Edge : (Height - icon.Height) / 2;
    }

    /// <summary>Shows the same as another item.</summary>
    public void UpdateUI(MissionInfoItem other)
    {
        Active = other.Active;
        if (!other.Active) return;
        icon.Sprite = other.icon.Sprite;
        checkObj.Active = other.checkObj.Active;
        countText.Active = other.countText.Active;
        countText.Text = other.countText.Text;
    }

    /// <summary>Shows whether the goal was met, after the end of a level.</summary>
    public void UpdateUI(string spriteName, bool success)
    {
        UpdateUI(spriteName, "");
        icon.Top = Edge;
        countText.Active = false;
        checkObj.Active = true;
        checkObj.Sprite = SpriteCacheHelper.Get(success ? "icon-check" : "icon-close");
        checkObj.Tint = success ? Color.White : "#ff8a7a";
    }
}

/// <summary>Shows a level's goals and counts them down as their icons arrive.</summary>
public sealed class Mission : Component
{
    public const int MAX_COUNT = 4;

    readonly List<string> targetMode = [];
    readonly Action ice;
    readonly Action<int> cage, iceBrick, metalBrick, snow, icing, timeBomb, mystery, penguin, spiderWeb, scroll, bubble;
    bool isListening;

    public required MissionInfoItem[] multiTargets { get; init; }
    public IReadOnlyList<string> Keys => targetMode;

    public Mission()
    {
        ice = () => SetMissionItem("ICE", GorvUtils.GM.ShadedCount);
        Action<int> Counts(string key) => remain => SetMissionItem(key, remain);
        cage = Counts("CAGE");
        iceBrick = Counts("ICEBRICK");
        metalBrick = Counts("METALBRICK");
        snow = Counts("SNOW");
        icing = Counts("ICING");
        timeBomb = Counts("TIMEBOMB");
        mystery = Counts("MYSTERY");
        penguin = Counts("PENGUIN");
        spiderWeb = Counts("SPIDER_WEB");
        scroll = Counts("MAGIC_SCROLL");
        bubble = Counts("BUBBLE");
    }

    void Jewel(int color, int remain) => SetMissionItem($"JEWEL_{color}", remain);
    void Treasure(TREASURE_TYPE type, int remain) => SetMissionItem($"INGREDIENT_{type}", remain);
    void Blocker(BLOCKER_TYPE type, int remain) => SetMissionItem($"BLOCKER_{type}", remain);

    /// <summary>Before a level the counts come from its description and stay; in play they follow the board.</summary>
    public void UpdateMission(bool isReadyUi, GameMode mode)
    {
        DeleteEvent();
        targetMode.Clear();
        foreach (var slot in multiTargets) slot.Active = false;
        if (GorvUtils.GM.CurrentLevel is not { } level) return;
        foreach (var (goal, slot) in LevelGoals.Of(level).Zip(multiTargets.Take(MAX_COUNT)))
        {
            targetMode.Add(goal.Key);
            slot.UpdateUI(goal.Sprite, Math.Max(0, isReadyUi ? goal.Target : goal.Remain()).ToString());
        }
        if (!isReadyUi) Listen();
    }

    void Listen()
    {
        isListening = true;
        GorvRelay.OnChangeRemainShadeForDisplay += ice;
        GorvRelay.OnCollectBlockerForDisplay += Blocker;
        GorvRelay.OnChangeRemainCage += cage;
        GorvRelay.OnChangeRemainIceBrick += iceBrick;
        GorvRelay.OnChangeRemainMetalBrick += metalBrick;
        GorvRelay.OnChangeRemainSnow += snow;
        GorvRelay.OnChangeRemainIcing += icing;
        GorvRelay.OnChangeRemainTimeBomb += timeBomb;
        GorvRelay.OnChangeRemainMystery += mystery;
        GorvRelay.OnCollectJewel += Jewel;
        GorvRelay.OnCollectTreasureForDisplay += Treasure;
        GorvRelay.OnChangeRemainPenguinForDisplay += penguin;
        GorvRelay.OnChangeRemainSpiderWeb += spiderWeb;
        GorvRelay.OnChangeRemainMagicScroll += scroll;
        GorvRelay.OnChangeRemainSnowman += bubble;
    }

    public void DeleteEvent()
    {
        if (!isListening) return;
        isListening = false;
        GorvRelay.OnChangeRemainShadeForDisplay -= ice;
        GorvRelay.OnCollectBlockerForDisplay -= Blocker;
        GorvRelay.OnChangeRemainCage -= cage;
        GorvRelay.OnChangeRemainIceBrick -= iceBrick;
        GorvRelay.OnChangeRemainMetalBrick -= metalBrick;
        GorvRelay.OnChangeRemainSnow -= snow;
        GorvRelay.OnChangeRemainIcing -= icing;
        GorvRelay.OnChangeRemainTimeBomb -= timeBomb;
        GorvRelay.OnChangeRemainMystery -= mystery;
        GorvRelay.OnCollectJewel -= Jewel;
        GorvRelay.OnCollectTreasureForDisplay -= Treasure;
        GorvRelay.OnChangeRemainPenguinForDisplay -= penguin;
        GorvRelay.OnChangeRemainSpiderWeb -= spiderWeb;
        GorvRelay.OnChangeRemainMagicScroll -= scroll;
        GorvRelay.OnChangeRemainSnowman -= bubble;
    }

    protected override void OnDestroy() => DeleteEvent();

    public MissionInfoItem? GetTargetInfo(string goal) => targetMode.IndexOf(goal) is >= 0 and var i ? multiTargets[i] : null;
    public bool IsContainTarget(string goal) => targetMode.Contains(goal);

    /// <summary>Whether the level has no goal but its score.</summary>
    public static bool IsBasicMode => LevelGoals.Of(GorvUtils.GM.CurrentLevel!).Count == 0;

    /// <summary>How many are missing for each goal. Those whose icons are still flying to the goal count as collected.</summary>
    public static (string Goal, int Remain)[] GetCurrentMissions =>
        [.. LevelGoals.Of(GorvUtils.GM.CurrentLevel!).Select(static g => (g.Key, Math.Max(0, g.Remain())))];

    void SetMissionItem(string goal, int remaining)
    {
        if (GetTargetInfo(goal) is not { } slot) return;
        var shown = Math.Max(remaining, 0);
        if (slot.CompleteObj.Active && shown < 1) return;
        slot.Count.Text = shown.ToString();
        slot.CompleteObj.Active = shown < 1;
        slot.Count.Active = shown > 0;
        Pulse(slot.IconTransform, 1.3f);
        VoskSoundHelper.Play("coin_collect", .7f);
        if (shown > 0) return;
        // Each goal that's met sounds a step higher.
        var met = multiTargets.Count(static t => t is { Active: true, CompleteObj.Active: true });
        VoskSoundHelper.Play("goal_get", pitch: Notes.Up(met - 1));
        Pulse(slot.CompleteObj, 1.3f);
    }

    /// <summary>A pulse that follows another one goes on from the size that it finds.</summary>
    internal static void Pulse(SceneObject part, float size)
    {
        var found = part.Scale;
        Tweens.Current.CompleteTarget(part);
        part.Scale = found;
        TweenVerbs.Sequence(part)
            .Append(part.ScaleTo(size, .14).SetEase(Ease.InOutQuad))
            .Append(part.ScaleTo(1, .14).SetEase(Ease.InOutQuad));
    }
}
