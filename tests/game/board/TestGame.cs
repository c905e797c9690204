using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Tests.Boards;

/// <summary>A level on a board in a world of its own. Letters stand for jewels by their colour: r y g b p o.</summary>
sealed class TestGame : IDisposable
{
    public World World { get; }
    public GameManager GM { get; }
    public List<string> Errors { get; } = [];

    TestGame(Level.GameData level, ulong seed, Action<GameManager>? prepare)
    {
        World = new World(new WorldOptions { Seed = seed });
        using (World.Enter())
        {
            Log.Written += line =>
            {
                if (line.Kind >= LogKind.Error) lock (Errors) Errors.Add($"{line.Text} {line.Stack}");
            };
            GM = BoardScene.Make();
            prepare?.Invoke(GM);
            VoskTool.Seed = (int)seed;
            GM.Reset(new Level(level));
            GM.StartGame();
        }
    }

    public static TestGame Start(Level.GameData level, ulong seed = 7, Action<GameManager>? prepare = null) => new(level, seed, prepare);

    /// <summary>Makes a level from rows, beginning at the top. A dot leaves the jewel to chance, and "#" is a hole.</summary>
    public static Level.GameData Level(params string[] rows)
    {
        var level = BoardText.Plain();
        for (var y = 0; y < rows.Length; y++)
            for (var x = 0; x < 9; x++)
                switch (rows[y][x])
                {
                    case '#': level.panels![y * 9 + x] = 1; break;
                    case var c when "rygbpo".IndexOf(c) is >= 0 and var color: level.colors![y * 9 + x] = color + 1; break;
                }
        return level;
    }

    /// <summary>
    /// A board without a match, and with one move at the upper left, so that it
    /// isn't shuffled. `rows` replace its lowest rows, where a dot keeps the jewel.
    /// </summary>
    public static Level.GameData Calm(params string[] rows)
    {
        string[] filler = ["oogbrygbr", "gboygbryg", "rygbrygbr", "gbrygbryg"];
        var level = Level([.. Enumerable.Range(0, 9).Select(row =>
        {
            var drawn = row - 9 + rows.Length;
            return string.Concat(
                filler[row < 2 ? row : 2 + row % 2].Select((jewel, x) => drawn >= 0 && rows[drawn][x] != '.' ? rows[drawn][x] : jewel));
        })]);
        level.normalProbability = [10, 10, 10, 10, 10, 10];
        return level;
    }

    public Board this[int x, int y] => GM[x, y]!;

    public void Run(Action action)
    {
        using (World.Enter()) action();
    }

    public void Drag((int X, int Y) from, (int X, int Y) to) => Run(() => GM.DragFromHere(new(from.X, from.Y), new(to.X, to.Y)));

    /// <summary>The one move that a calm board has; it changes nothing below the upper left corner.</summary>
    public void Move() => Drag((2, 7), (2, 8));

    public void Hit(int x, int y) => Run(() => this[x, y].Hit());

    /// <summary>Ticks until nothing moves, falls or waits any more.</summary>
    public void Settle(int ticks = 3000)
    {
        Run(() =>
        {
            for (var quiet = 0; ticks > 0 && quiet < 5; ticks--)
            {
                World.Tick();
                quiet = GM.State == GORV_GAMESTATE.OVER || GM.State == GORV_GAMESTATE.PLAY && GM.IsStable && GM.IsFinishDropAndMatch
                    ? quiet + 1
                    : 0;
            }
        });
        var busy = GM.Boards.Where(static b => !b.IsStable).Select(static b => $"{b.PT} {b.State} {b.UnstableCount}");
        Assert.True(ticks > 0, $"The board never settles: {string.Join("; ", busy)} {GM.Pump.State} {GM.State}");
        Assert.Empty(Errors);
    }

    /// <summary>Ticks until everything that was hit is gone, and nothing has fallen yet.</summary>
    public void Clear(int ticks = 600)
    {
        Run(() =>
        {
            for (var quiet = 0; ticks > 0 && quiet < 5 && GM.Pump.State != PUMP_STATE.DROP; ticks--)
            {
                World.Tick();
                quiet = GM.IsStable && GM.IsFinishDropAndMatch ? quiet + 1 : 0;
            }
        });
        Assert.True(ticks > 0);
        Assert.Empty(Errors);
    }

    public void Wait(double seconds) => Run(() =>
    {
        for (var i = 0; i < Clock.TicksOf(seconds); i++) World.Tick();
    });

    /// <summary>An x for every cell without a piece, rows from the top.</summary>
    public string Gaps() => string.Join('\n', Rows(static cell => cell.IsFilled ? '.' : 'x'));

    /// <summary>The colours, rows from the top.</summary>
    public string[] Picture() => [.. Rows(static cell => cell is { IsFilled: true } ? "rygbpo"[cell.ColorIndex] : '-')];

    IEnumerable<string> Rows(Func<Board, char> letter) =>
        Enumerable.Range(0, 9).Select(row => string.Concat(Enumerable.Range(0, 9).Select(x => letter(GM[x, 8 - row]!))));

    public void Dispose() => World.Dispose();
}

static class LevelEdits
{
    /// <summary>Changes a cell: `x` counts from the left, `y` from the bottom. `piece` and `panel` are the numbers that level files use.</summary>
    public static Level.GameData Put(
        this Level.GameData level, int x, int y, int piece = 0, char color = '.', int panel = 0, int layers = 1, int stones = 0)
    {
        var i = (8 - y) * 9 + x;
        level.pieces![i] = piece;
        level.panels![i] = panel;
        level.strengths![i] = layers;
        level.backlayers![i] = stones - 1;
        if (color != '.') level.colors![i] = "rygbpo".IndexOf(color) + 1;
        return level;
    }
}
