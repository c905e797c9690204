using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>The board's events. Listeners are called in the order in which they were added.</summary>
public static class GorvRelay
{
    static Events all => World.Current.Get<Events>();

    static GameManager GM => GorvUtils.GM;

    public static event Action OnShuffle { add => all.Shuffle += value; remove => all.Shuffle -= value; }
    public static event Action OnGameReady { add => all.GameReady += value; remove => all.GameReady -= value; }
    public static event Action OnGameStart { add => all.GameStart += value; remove => all.GameStart -= value; }
    public static event Action OnPlayerMove { add => all.PlayerMove += value; remove => all.PlayerMove -= value; }

    /// <summary>All goals are met. The bonus follows, if there's one.</summary>
    public static event Action OnGoalsMet { add => all.GoalsMet += value; remove => all.GoalsMet -= value; }
    public static event Action OnStartBonus { add => all.StartBonus += value; remove => all.StartBonus -= value; }
    public static event Action OnBoardStable { add => all.BoardStable += value; remove => all.BoardStable -= value; }
    public static event Action OnChangeRemainShade { add => all.RemainShade += value; remove => all.RemainShade -= value; }

    // Events that end in `ForDisplay` are for the goals' numbers. If an icon flies to the goal, they're raised when it arrives.
    public static event Action OnChangeRemainShadeForDisplay { add => all.RemainShadeShown += value; remove => all.RemainShadeShown -= value; }
    public static event Action<int> OnCombo { add => all.Combo += value; remove => all.Combo -= value; }
    public static event Action<int> OnFinishCombo { add => all.FinishCombo += value; remove => all.FinishCombo -= value; }
    public static event Action<int> OnAchieveStar { add => all.AchieveStar += value; remove => all.AchieveStar -= value; }
    public static event Action<long> OnChangeScore { add => all.Score += value; remove => all.Score -= value; }
    public static event Action<Point> OnClickPanel { add => all.ClickPanel += value; remove => all.ClickPanel -= value; }
    public static event Action<Point> OnClickPiece { add => all.ClickPiece += value; remove => all.ClickPiece -= value; }
    public static event Action<int> OnChangeRemainMove { add => all.RemainMove += value; remove => all.RemainMove -= value; }
    public static event Action<float> OnChangeRemainTime { add => all.RemainTime += value; remove => all.RemainTime -= value; }
    public static event Action<int> OnChangeRemainCage { add => all.Cage += value; remove => all.Cage -= value; }
    public static event Action<int> OnChangeRemainIceBrick { add => all.IceBrick += value; remove => all.IceBrick -= value; }
    public static event Action<int> OnChangeRemainMetalBrick { add => all.MetalBrick += value; remove => all.MetalBrick -= value; }
    public static event Action<int> OnChangeRemainSnow { add => all.Snow += value; remove => all.Snow -= value; }
    public static event Action<int> OnChangeRemainIcing { add => all.Icing += value; remove => all.Icing -= value; }
    public static event Action<int> OnChangeRemainTimeBomb { add => all.TimeBomb += value; remove => all.TimeBomb -= value; }
    public static event Action<int> OnChangeRemainMystery { add => all.Mystery += value; remove => all.Mystery -= value; }
    public static event Action<int> OnChangeRemainPenguin { add => all.Penguin += value; remove => all.Penguin -= value; }
    public static event Action<int> OnChangeRemainPenguinForDisplay { add => all.PenguinShown += value; remove => all.PenguinShown -= value; }
    public static event Action<int> OnChangeRemainSpiderWeb { add => all.SpiderWeb += value; remove => all.SpiderWeb -= value; }
    public static event Action<int> OnChangeRemainMagicScroll { add => all.MagicScroll += value; remove => all.MagicScroll -= value; }
    public static event Action<int> OnChangeRemainSnowman { add => all.Snowman += value; remove => all.Snowman -= value; }
    public static event Action<int, int> OnCollectJewel { add => all.Jewel += value; remove => all.Jewel -= value; }
    public static event Action<TREASURE_TYPE, int> OnCollectTreasure { add => all.Treasure += value; remove => all.Treasure -= value; }
    public static event Action<TREASURE_TYPE, int> OnCollectTreasureForDisplay { add => all.TreasureShown += value; remove => all.TreasureShown -= value; }
    public static event Action<BLOCKER_TYPE, int> OnCollectBlocker { add => all.Blocker += value; remove => all.Blocker -= value; }
    public static event Action<BLOCKER_TYPE, int> OnCollectBlockerForDisplay { add => all.BlockerShown += value; remove => all.BlockerShown -= value; }
    public static event Action<Level> OnClearedLevel { add => all.ClearedLevel += value; remove => all.ClearedLevel -= value; }
    public static event Action<GamePiece, PieceDefinition?> OnPieceDestroy { add => all.PieceDestroy += value; remove => all.PieceDestroy -= value; }

    /// <summary>Raised when a play is over. Passes whether it was won, with how many stars, and the score.</summary>
    public static event Action<bool, int, int> OnGameOver { add => all.GameOver += value; remove => all.GameOver -= value; }

    public static void FireOnShuffle() => all.Shuffle?.Invoke();
    public static void FireOnGameReady() => all.GameReady?.Invoke();
    public static void FireOnGameStart() => all.GameStart?.Invoke();
    public static void FireOnPlayerMove() => all.PlayerMove?.Invoke();
    public static void FireOnGoalsMet() => all.GoalsMet?.Invoke();
    public static void FireOnStartBonus() => all.StartBonus?.Invoke();
    public static void FireOnBoardStable() => all.BoardStable?.Invoke();
    public static void FireOnChangeRemainShade() => all.RemainShade?.Invoke();
    public static void FireOnChangeRemainShadeForDisplay() => all.RemainShadeShown?.Invoke();
    public static void FireOnIncreaseCombo(int count) => all.Combo?.Invoke(count);
    public static void FireOnFinishCombo(int count) => all.FinishCombo?.Invoke(count);
    public static void FireOnChangeRemainMove(int moves) => all.RemainMove?.Invoke(moves);
    public static void FireOnChangeRemainTime(float seconds) => all.RemainTime?.Invoke(seconds);
    public static void onChangeRemainCage(int count) => all.Cage?.Invoke(count);
    public static void onChangeRemainIceBrick(int count) => all.IceBrick?.Invoke(count);
    public static void onChangeRemainMetalBrick(int count) => all.MetalBrick?.Invoke(count);
    public static void onChangeRemainSnow(int count) => all.Snow?.Invoke(count);
    public static void onChangeRemainIcing(int count) => all.Icing?.Invoke(count);
    public static void onChangeRemainTimeBomb(int count) => all.TimeBomb?.Invoke(count);
    public static void onChangeRemainMystery(int count) => all.Mystery?.Invoke(count);
    public static void onChangeRemainSnowman(int count) => all.Snowman?.Invoke(count);
    public static void FireOnChangeRemainPenguin(int count) => all.Penguin?.Invoke(count);
    public static void FireOnChangeRemainPenguinForDisplay(int count) => all.PenguinShown?.Invoke(count);
    public static void FireOnChangeRemainSpiderWeb(int count) => all.SpiderWeb?.Invoke(count);
    public static void FireOnChangeRemainMagicScroll(int count) => all.MagicScroll?.Invoke(count);
    public static void FireOnCollectJewel(int color, int remain) => all.Jewel?.Invoke(color, remain);
    public static void FireOnCollectTreasure(TREASURE_TYPE type, int remain) => all.Treasure?.Invoke(type, remain);
    public static void FireOnCollectTreasureForDisplay(TREASURE_TYPE type, int remain) => all.TreasureShown?.Invoke(type, remain);
    public static void FireOnCollectBlocker(BLOCKER_TYPE type, int remain) => all.Blocker?.Invoke(type, remain);
    public static void FireOnCollectBlockerForDisplay(BLOCKER_TYPE type, int remain) => all.BlockerShown?.Invoke(type, remain);
    public static void FireOnClearedLevel(Level level) => all.ClearedLevel?.Invoke(level);
    public static void FireOnPieceDestroy(GamePiece gp, PieceDefinition? hitPD) => all.PieceDestroy?.Invoke(gp, hitPD);
    public static void FireOnGameOver(bool isWin, int grade, int score) => all.GameOver?.Invoke(isWin, grade, score);

    /// <summary>Reports a click on a piece: first to the piece's kind, then to the panel under it, then to the listeners.</summary>
    public static void FireOnClickPiece(Point point)
    {
        if (GM[point] is not { } cell) return;
        if (cell.IsFilled) cell.PD!.OnPieceClick(cell.Piece!);
        if (cell.Panel != null) FireOnClickPanel(point);
        all.ClickPiece?.Invoke(point);
    }

    public static void FireOnClickPanel(Point point)
    {
        if (GM[point]?.Panel is { } panel) panel.PND?.OnPanelClicked(panel);
        all.ClickPanel?.Invoke(point);
    }

    /// <summary>Raises `OnAchieveStar` with every change, too, once the first star is reached. Listeners find out whether a star is new.</summary>
    public static void FireOnChangeScore(long score)
    {
        var events = all;
        events.Score?.Invoke(score);
        if (events.AchieveStar == null) return;
        var grade = GM.GetStarGrade();
        if (grade > 0) events.AchieveStar(grade);
    }

    sealed class Events
    {
        public Action? Shuffle, GameReady, GameStart, PlayerMove, GoalsMet, StartBonus, BoardStable, RemainShade, RemainShadeShown;
        public Action<int>? Combo, FinishCombo, AchieveStar, RemainMove, Cage, IceBrick, MetalBrick, Snow, Icing;
        public Action<int>? TimeBomb, Mystery, Penguin, PenguinShown, SpiderWeb, MagicScroll, Snowman;
        public Action<long>? Score;
        public Action<float>? RemainTime;
        public Action<Point>? ClickPanel, ClickPiece;
        public Action<int, int>? Jewel;
        public Action<TREASURE_TYPE, int>? Treasure, TreasureShown;
        public Action<BLOCKER_TYPE, int>? Blocker, BlockerShown;
        public Action<Level>? ClearedLevel;
        public Action<GamePiece, PieceDefinition?>? PieceDestroy;
        public Action<bool, int, int>? GameOver;
    }
}
