using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Levels;

/// <summary>
/// Watches an automatic player, and notes what must never happen: an error, a game that stands still, a board
/// that is out of order when it waits for a move, a booster that was paid for nothing.
/// </summary>
public sealed class Witness
{
    const int Minute = 60 * Clock.TicksPerSecond, LongestTurn = 5 * Minute;

    readonly List<string> troubles = [];
    string lastSight = "", paidBefore = "", paidFor = "";
    int still, dead, age;
    bool wasMyTurn;

    static GameManager GM => GorvUtils.GM;
    static bool IsPlaying => PageManager.CurrentPage is PlayPage;

    /// <summary>Has to be made before the game begins, so that it sees all errors.</summary>
    public Witness() => Log.Written += line =>
    {
        if (line.Kind >= LogKind.Error) Note($"{line.Text}\n{line.Stack}");
    };

    /// <summary>How many ticks nothing may change while it isn't the player's turn.</summary>
    public int LongestStandstill { get; init; } = 2 * Minute / 3;

    /// <summary>The first trouble, or null. What follows would only be its consequence.</summary>
    public string? Trouble
    {
        get
        {
            lock (troubles) return troubles.FirstOrDefault();
        }
    }

    /// <summary>Names of the pages and popups that were shown. `Levels` is how many levels were begun.</summary>
    public HashSet<string> Screens { get; } = [];
    public int Levels { get; private set; }

    public void Note(string trouble)
    {
        lock (troubles) troubles.Add(trouble);
    }

    /// <summary>Call it as soon as the game has opened.</summary>
    public void Listen()
    {
        GorvRelay.OnGameReady += () => age = 0;
        GorvRelay.OnGameStart += () => Levels++;
        GorvRelay.OnPlayerMove += () => age = 0;
        Wallet.itemChangedCallback += (item, change) =>
        {
            if (change >= 0 || Array.TrueForAll(Booster.All, b => b.Id != item.id)) return;
            (paidFor, paidBefore) = (item.id, Describe());
        };
    }

    public void BeginAnew() => (still, dead, paidFor) = (0, 0, "");

    /// <summary>Call it once in each tick.</summary>
    public void Watch()
    {
        if (PageManager.CurrentPage is not { } page) return;
        Screens.Add(PopupManager.CurrentPopup?.GetName() ?? page.GetName());
        var sight =
            $"{page.GetName()} {PopupManager.CurrentPopup?.GetName()} {GM.State} {GM.CurrentLevel?.GlobalIndex} {GM.Moves} {GM.Score} "
            // Players who buy one thing after the other, or break off videos and purchases, stay in the
            // shop for long. Their coins and the screen's locks show that the game goes on.
            + $"{Wallet.GetItemCount(Goods.Coin)} {ScreenLock.IsLock} {ScreenMultiLock.IsLock}";
        var isFree = GM.IsPlayersTurn || LevelPage.IsCurrent && PopupManager.CurrentPopup == null;
        still = sight == lastSight && !isFree ? still + 1 : 0;
        lastSight = sight;
        if (still > LongestStandstill) Report("Nothing goes on");
        if (++age > LongestTurn && GM.State == GORV_GAMESTATE.BONUS) Report("Bonus time never ends");
        if (!IsPlaying) return;
        var isMyTurn = GM.IsPlayersTurn;
        if (isMyTurn && !wasMyTurn && RestingBoard.Find(GM) is { Length: > 0 } trouble) Report(trouble);
        wasMyTurn = isMyTurn;
        var isStill = GM is { State: GORV_GAMESTATE.PLAY, IsStable: true, IsFinishDropAndMatch: true, AwaitsBlow: false };
        dead = isStill && (GM.Moves >= GM.AllowedMoves || !GM.IsSuggestablePieces()) ? dead + 1 : 0;
        if (dead > Clock.TicksPerSecond) Report("No move is left, and nobody says so");
        if (paidFor.Length == 0 || !isMyTurn && GM.State != GORV_GAMESTATE.OVER) return;
        if (GM.State != GORV_GAMESTATE.OVER && Describe() == paidBefore) Report($"Paid for nothing: {paidFor}");
        paidFor = "";
    }

    void Report(string trouble)
    {
        var busy = GM.Boards.Where(static b => !b.IsStable)
            .Select(static b => $"{b.PT} {b.State} {b.UnstableCount} {b.PND?.ClassName} {b.PD?.ClassName}");
        Note($"{trouble}. {lastSight} {GM.Pump.State} {string.Join("; ", busy)}");
    }

    static string Describe() => $"{GM.Score} {string.Concat(GM.Boards.Select(Describe))}";

    static string Describe(Board b) =>
        $"{b.Piece?.PieceInstanceId} {b.PD?.ClassName} {b.PND?.ClassName} "
        + $"{b.Panel.Durability} {b.Panel.lampOn} {b.ShadedDurability} "
        + $"{b.Panel.GO?.Get<JamJar>()?.Durability} {b.Panel.GO?.Get<BurstCakePlate>()?.LitCount} "
        + $"{b.Panel.GO?.Get<LavaCake>()?.Durability};";
}
