/*
 * Builds the rows of rules with which the editor shows and changes how a level is won and what
 * falls in. `MakeLines` gives each `Rule` a getter and a setter, mainly around `Read` and `Write`,
 * which reach a member by a dotted path. They work on the live fields of this object, so a row
 * shows a change made through another one. Presets and funnel weights need more than a path and
 * have getters and setters of their own. `SetConditionsInspector` has to run before `MakeLines`,
 * since it fills the lists to which the rows point, and `GetConditionsInspector` carries the
 * result into a level.
 */
using System.Globalization;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>The list of rules that the editor shows, in the order in which a developer thinks of them.</summary>
public sealed partial class EditWinningConditions
{
    /// <summary>
    /// Counts the rules in one row. `Add` cuts each group by it, so the eleven rules under "Moves
    /// and stars" become rows of 4, 4 and 3.
    /// </summary>
    const int across = 4;

    // ---- Values by name: "allowedMoves", "numToGet.3", "blockerInfos.0.interval" ----

    static int Read(object target, string path)
    {
        // The kind of member decides how the path goes on. "numToGet.3" gives entry 3 of an array,
        // while "blockerInfos.0.interval" takes element 0 and calls `Read` again on it with
        // "interval". A list that is null or too short reads as 0.
        var (name, rest) = Cut(path);
        if (rest.Length > 0 && PmbxTool.GetMemberValue<int[]>(target, name, out var list))
            return list?.ElementAtOrDefault(Number(rest)) ?? 0;
        if (rest.Length > 0 && PmbxTool.GetMemberValue<List<int>>(target, name, out var weights))
            return weights?.ElementAtOrDefault(Number(rest)) ?? 0;
        // Unlike the lists of numbers, this array must be there and long enough, as there is no
        // object to go on with otherwise. `FitSpawnRules` sees to that when a level is loaded.
        if (rest.Length > 0 && PmbxTool.GetMemberValue<ImpressionInfo[]>(target, name, out var infos))
            return Read(infos![Number(Cut(rest).Name)], Cut(rest).More);
        // All rules speak in whole numbers: a bool becomes 1 or 0, and a fraction becomes per
        // cent, so .35 reads as 35. `Write` must turn both back in the same way.
        if (PmbxTool.GetMemberValue<bool>(target, name, out var flag)) return flag ? 1 : 0;
        if (PmbxTool.GetMemberValue<float>(target, name, out var part)) return (int)MathF.Round(part * 100);
        return PmbxTool.GetMemberValue<int>(target, name, out var number)
            ? number
            : throw new ArgumentException($"There is no rule '{path}'.");
    }

    static void Write(object target, string path, int value)
    {
        // Takes the same paths as `Read`, but is stricter: an entry has to exist before it can be
        // written, so a null or short list throws here where `Read` gives 0.
        var (name, rest) = Cut(path);
        // The entry is changed inside the array itself. Whoever hands a shared array to a field,
        // such as a preset, must therefore hand over a copy.
        if (rest.Length > 0 && PmbxTool.GetMemberValue<int[]>(target, name, out var list)) list![Number(rest)] = value;
        else if (rest.Length > 0 && PmbxTool.GetMemberValue<List<int>>(target, name, out var weights)) weights![Number(rest)] = value;
        else if (rest.Length > 0 && PmbxTool.GetMemberValue<ImpressionInfo[]>(target, name, out var infos))
            Write(infos![Number(Cut(rest).Name)], Cut(rest).More, value);
        else if (!PmbxTool.SetMemberValue(target, name, value != 0)
                && !PmbxTool.SetMemberValue(target, name, value / 100f)
                && !PmbxTool.SetMemberValue(target, name, value))
            throw new ArgumentException($"There is no rule '{path}'.");
    }

    /// <summary>
    /// Cuts at the first dot only, so that "blockerInfos.0.interval" gives "blockerInfos" and
    /// "0.interval", and the rest can be cut again. A path without a dot comes back whole with an
    /// empty rest, which `Read` and `Write` take as a plain member.
    /// </summary>
    static (string Name, string More) Cut(string path) =>
        path.IndexOf('.') is > 0 and var dot ? (path[..dot], path[(dot + 1)..]) : (path, "");
    /// <summary>
    /// Paths are put together by code and not typed by a developer, so they are parsed without
    /// regard to the machine's language. Text that isn't a number throws.
    /// </summary>
    static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    // ---- The list ----

    internal List<RuleLine> MakeLines()
    {
        // Here `level` is this object and not a `Level`. The rules hold on to it and read it anew
        // at each call, so the values aren't fixed when the list is made.
        var (level, lines) = (this, new List<RuleLine>());
        Rule Value(string title, string icon, string path, int most = 9999, int step = 1) =>
            new(title, icon, () => Read(level, path), value => Write(level, path, value)) { Most = most, Step = step };
        // A switch is a number rule that holds 1 or 0. It works for bool members because `Read`
        // and `Write` translate them.
        Rule Switch(string title, string icon, string path) => Value(title, icon, path) with { IsSwitch = true };
        void Add(string heading, params Rule[] rules)
        {
            // An empty heading adds no line of its own, so the rules stay under the heading
            // before. They still start a new row, since each call is cut into rows by itself.
            if (heading.Length > 0) lines.Add(new(heading, []));
            lines.AddRange(rules.Chunk(across).Select(static some => new RuleLine("", some)));
        }

        Add("Moves and stars",
            Value("Moves", "icon-arrow-up", nameof(allowedMoves), 99),
            Value("Difficulty", "icon-flag", nameof(difficulty), 3) with { Least = 1 },
            Switch("Hard", "level-hard", nameof(isHardLevel)),
            Switch("Super hard", "level-superhard", nameof(isSuperHardLevel)),
            Value("One star", "star-on", nameof(scoreToReach), 9_999_900, 100),
            Value("Two stars", "star-on", nameof(scoreMilestone2), 9_999_900, 100),
            Value("Three stars", "star-on", nameof(scoreMilestone3), 9_999_900, 100),
            Stars,
            Value("Two stars want", "star-on", nameof(magnification2), 100, 5) with { Caption = "+{0} %" },
            Value("Three stars want", "star-on", nameof(magnification3), 100, 5) with { Caption = "+{0} %" },
            Switch("Follow the board", "star-on", nameof(isAutoScoreGame)));
        Add("Goals",
        [
            Switch("Stones", "tile01", nameof(isClearUnderLayerGame)),
            Switch("Smoke", "growthSmoke", nameof(isClearIncreaserGame)),
            Switch("Cages", "cage", nameof(isClearCageGame)),
            Switch("Ice", "ice02", nameof(isClearIceBrickGame)),
            Switch("Metal", "metalbrick", nameof(isClearMetalBrickGame)),
            Switch("Colour books", "magicbook_m", nameof(isClearColorMatchBlocker)),
            Switch("Time bombs", "timebomb_m", nameof(isClearMoveBombGame)),
            Switch("Potions", "potion_m", nameof(isClearRandomChangerGame)),
            Switch("Curtains", "curtain01", nameof(isClearSpiderWebGame)),
            Switch("Scrolls", "magicscroll_m", nameof(isClearMagicScrollGame)),
            Value("Books", "magicbook01", nameof(fixedMultiBlockerTargetCount)),
            Value("Butterflies", "butterfly_m", nameof(climberTargetCount)),
            Value("Keys", "sinker_key", "sinkers.0"),
            Value("Gems", "MagicGem", "sinkers.1"),
            .. Collected.Select(k => Value(Heading(k), MissionHelper.GetBlockerSpriteName((int)k.Goal!), $"blockers.{(int)k.Goal!}")),
        ]);
        // The counts of jewels to collect belong to the goals above, hence no heading. Being six,
        // they fill a row of 4 and one of 2.
        Add("", [.. Jewels("numToGet")]);
        // `Mixture` replaces all six weights at once. The rules beside it read the same field, so
        // they follow a chosen mixture, and it falls back to "own" when one of them is changed to
        // weights that no mixture has.
        Add("Colours, by weight", [.. Jewels("normalProbability"), Mixture]);

        // Keys have no lower limit, so null stands in its place: `Spawn` then leaves out "At
        // least" and has nothing to write for it.
        Spawn("Keys that fall in", "sinker_key",
            nameof(sinkerEnable), nameof(sinkerGenerateInterval), nameof(sinkerMaxOnScreen), null, nameof(sinkerGenerateCount));
        // The number of a kind's goal is also its index in `blockers` and `blockerInfos`. Both
        // arrays and the enum behind `Collected` have to keep the same order, or a row would
        // change the rule of another kind.
        foreach (var kind in Collected)
        {
            var info = $"blockerInfos.{(int)kind.Goal!}";
            Spawn($"{Heading(kind)} that fall in", kind.Pictures[0],
                $"{info}.enable", $"{info}.interval", $"{info}.maxCount", $"{info}.minCount", $"{info}.spawnCount",
                kind.Id, $"{info}.spawnType");
        }
        Spawn("Time bombs that fall in", "timebomb_m",
            nameof(moveBombEnable), nameof(moveBombGenerateInterval),
            nameof(moveBombMaxNumber), nameof(moveBombMinNumber), nameof(moveBombGenerateCount));
        Spawn("Potions that fall in", "potion_m",
            nameof(randomchangerEnable), nameof(randomchangerGenerateInterval),
            nameof(randomchangerMaxNumber), nameof(randomchangerMinNumber), nameof(randomChangerGenerateCount));
        Add("Butterflies that come back",
            Value("Moves between", "butterfly_m", nameof(climberGenerateInterval)),
            Value("At most", "butterfly_m", nameof(climberMaxOnScreen)));

        // The columns aren't reached by a path, since null has a meaning for them that `Read`
        // can't express. The last argument hands the finished toggles to the page, whose
        // `Instance` must exist by the time they are made.
        Columns("Columns for jewels",
            () => defaultSpawnColumn,
            columns => defaultSpawnColumn = columns,
            toggles => LevelEditorPage.Instance!.defaultSpawnToggles = toggles);
        Columns("Columns for keys",
            () => treasureSpawnColumn,
            columns => treasureSpawnColumn = columns,
            toggles => LevelEditorPage.Instance!.treasureSpawnToggles = toggles);
        Columns("Columns for compasses and their like",
            () => blockerSpawnColumn,
            columns => blockerSpawnColumn = columns,
            toggles => LevelEditorPage.Instance!.blockerSpawnToggles = toggles);

        (int, string)[] growing = [(6, "any"), (0, "red"), (1, "yellow"), (2, "green"), (3, "blue"), (4, "purple"), (5, "orange")];
        Add("Time bombs, trees",
            Value("Moves of a bomb", "timebomb_m", nameof(defaultFallBackTime), 99),
            Choice("Trees throw", "candytree", Mixed.Select(static m => (m.Kind, m.Title)), nameof(blockSpreaderGeneratePiece)),
            Choice("In colour", "rainbow-orb", growing, nameof(blockSpreaderGenerateColor)));
        Add("Mixed funnels make, by weight",
        [
            Ready(nameof(specificBlockGenerate), Preset.specificBlockGenerate),
            .. Mixed.Select(m => new Rule(m.Title, m.Icon, () => WeightOf(m.Kind), weight => SetWeight(m.Kind, weight))),
        ]);
        // The position in `Outcomes` is the index of the weight: "cage" stands third and so edits
        // entry 2.
        Add("Potions become, by weight",
        [
            Ready(nameof(randomchangerConvertProbability), Preset.randomchangerConvertProbability),
            .. Outcomes.Select((o, i) => Value(o.Title, o.Icon, $"{nameof(randomchangerConvertProbability)}.{i}")),
        ]);
        // These members get plain switches labelled with their own names. They stay editable so
        // that a level's values can be seen and carried along.
        string[] old =
        [
            nameof(scoreRequiredWin), nameof(scoreEndsGame),
            nameof(shadesRequiredWin), nameof(shadesEndsGame),
            nameof(chocolateRequiredWin), nameof(chocolateEndsGame),
            nameof(typesRequiredWin), nameof(typeEndsGame),
            nameof(treasureRequiredWin), nameof(treasureEndsGame),
            nameof(isCollectBoosterGame),
        ];
        Add("Old rules, which the file keeps and the game doesn't read",
        [
            .. old.Select(name => Switch(name, "icon-settings", name)),
            Value(nameof(bonusTypeIndex), "icon-settings", nameof(bonusTypeIndex)),
            .. Jewels("easyProbability"),
            .. Enumerable.Range(0, level.specialPieces!.Length)
                .Select(i => Value($"specialPieces {i}", "icon-settings", $"specialPieces.{i}")),
        ]);
        return lines;

        // Letter, colour name and list entry belong together by position, so `colors` needs a name
        // for each letter, and the list must use the same order.
        IEnumerable<Rule> Jewels(string list) =>
            BoardViews.Letters.Select((letter, i) => Value(colors[i], $"block_{letter}", $"{list}.{i}"));

        Rule Choice(string title, string icon, IEnumerable<(int Number, string Name)> choices, string path)
        {
            // Made into an array because the rule works with positions while the level stores the
            // numbers. In `growing`, a stored 3 is found at position 4 and shown as "blue", and
            // choosing position 0 stores 6.
            var all = choices.ToArray();
            // A stored number that isn't among the choices is shown as the first one. The level
            // keeps its number until the developer chooses something.
            int Chosen() => Math.Max(0, Array.FindIndex(all, c => c.Number == Read(level, path)));
            void Choose(int at) => Write(level, path, all[at].Number);
            return new(title, icon, Chosen, Choose) { Most = all.Length - 1, Names = at => all[at].Name };
        }

        // Adds the rules for a kind that falls in. If it's switched off, its numbers get the values that a level's text has by default.
        void Spawn(
            string title, string icon, string enable, string every, string most, string? least, string count,
            int kind = 0, string? type = null)
        {
            // The switch comes first and stays outside `If`, so that it can be used while the kind
            // is off. The other rules apply only while it is on.
            List<Rule> rules =
            [
                new("Falls in", icon, () => Read(level, enable), Turn) { IsSwitch = true },
                If(Value("Moves between", icon, every)),
                If(Value("At most", icon, most)),
                If(Value("Each turn", icon, count)),
            ];
            if (least != null) rules.Add(If(Value("At least", icon, least)));
            // Only compasses have a covered form, which is stored in the same `spawnType` and not
            // in a flag of its own.
            if (kind == PieceIds.Compass) rules.Add(If(Covered()));
            Add(title, [.. rules]);

            void Turn(int on)
            {
                // The limits to leave behind when switched off depend on the kind: 1 for those in
                // `blockerInfos`, which have a `type`, and 0 for keys, time bombs and potions.
                var rest = least == null ? 0 : type == null ? 0 : 1;
                Write(level, enable, on);
                // `on` is 1 or 0 and serves as the value, too. Switching on thus starts with one
                // piece each move and a limit of 1, whatever numbers stood there before.
                foreach (var path in new[] { every, count }) Write(level, path, on);
                foreach (var path in new[] { most, least }.OfType<string>()) Write(level, path, on == 1 ? 1 : rest);
                if (type != null) Write(level, type, on == 1 ? kind : 0);
            }

            // The setter adds 0 or 1 to the compass's id, so the covered compass must have the id
            // that follows directly. Since `Turn` writes the plain id, switching the kind off and
            // on again uncovers it.
            Rule Covered() =>
                new("Covered", "compass02", () => Read(level, type!) == PieceIds.CoveredCompass ? 1 : 0, on => Write(level, type!, PieceIds.Compass + on))
                {
                    IsSwitch = true,
                };

            Rule If(Rule rule) => rule with { Applies = () => Read(level, enable) == 1 };
        }

        // Adds a switch for each column into which a kind can fall. If none is chosen, it falls into all of them.
        void Columns(string title, Func<int[]?> get, Action<int[]?> set, Action<Engine.Ui.Toggle[]> made)
        {
            int[] all = [.. Enumerable.Range(0, LevelEditorPage.BoardWidth)];
            // Null and an empty array both mean that all columns are open. Switching off the only
            // open column therefore stores an empty array, and all switches show as on again.
            int[] Open() => get() is { Length: > 0 } some ? some : all;
            void Turn(int x, bool isOn)
            {
                // The column is taken out before it may be added, so it can't occur twice, and
                // sorting keeps the result independent of the order of clicks. When all columns
                // are open, null is stored instead of the full list.
                int[] open = [.. Open().Where(c => c != x).Concat(isOn ? [x] : []).Order()];
                set(open.Length == all.Length ? null : open);
            }
            Rule Column(int x) => new($"{x + 1}", "", () => Open().Contains(x) ? 1 : 0, on => Turn(x, on == 1)) { IsSwitch = true };
            lines.Add(new(title, []));
            // Added directly and not through `Add`, which would cut the columns into rows of four
            // and lose the one `Made` callback for all toggles. Titles count from 1, columns from
            // 0.
            lines.Add(new(nameof(Columns), [.. all.Select(Column)]) { Made = made });
        }
    }

    /// <summary>
    /// Position 0 stands for weights that match no mixture, so mixture n of the settings is at
    /// position n + 1. `FindIndex` gives -1 for no match, which becomes 0. Needs
    /// `normalProbability` to be set.
    /// </summary>
    Rule Mixture
    {
        get
        {
            var mixtures = Settings.typeProbabilities;
            return new("Mixture", "rainbow-orb",
                () => Array.FindIndex(mixtures, some => some.SequenceEqual(normalProbability!)) + 1,
                at =>
                {
                    // Copies the weights, as `Write` would otherwise change the shared mixture
                    // when the developer edits a single colour. Choosing "own" keeps the present
                    // weights.
                    if (at > 0) normalProbability = [.. mixtures[at - 1]];
                })
            {
                Most = mixtures.Length,
                Names = at => at == 0 ? "own" : NameOf([.. mixtures[at - 1].Where(static w => w > 0)]),
            };

            // Counts only colours with a weight, since the caller drops the zeros: 100, 100, 0,
            // 100, 0, 0 is called "3 even", and 100, 50, 0, 0, 0, 0 "2 uneven".
            static string NameOf(int[] weights) => $"{weights.Length} {(weights.Distinct().Count() == 1 ? "even" : "uneven")}";
        }
    }

    static readonly string[] colors = ["Red", "Yellow", "Green", "Blue", "Purple", "Orange"];

    // A button that proposes the stars' scores, from what there is to clear.
    Rule Stars => new("Propose", "icon-retry", static () => 0, _ => CalculateAutoScore()) { IsButton = true };

    // ---- Weights ----

    static readonly (int Kind, string Title, string Icon)[] known =
    [
        (PieceIds.Jewel, "jewels", "block_g"),
        (PieceIds.Row, "rows", "lineh_r"),
        (PieceIds.Column, "columns", "linev_b"),
        (PieceIds.Bomb, "bursts", "bomb_g"),
        (PieceIds.Cross, "crosses", "x_p"),
        (PieceIds.Rainbow, "rainbows", "rainbow-orb"),
        (PieceIds.Key, "keys", "sinker_key"),
        (PieceIds.Compass, "compasses", "compass01"),
        (PieceIds.CoveredCompass, "covered", "compass02"),
        (PieceIds.Pot, "pots", "magicpot"),
        (PieceIds.Crystal, "crystals", "crystal"),
        (PieceIds.Helm, "helms", "helm"),
        (PieceIds.Butterfly, "butterflies", "butterfly_m"),
        (PieceIds.Potion, "potions", "potion_m"),
        (PieceIds.TimeBomb, "time bombs", "timebomb_m"),
        (PieceIds.Ice, "ice", "ice01"),
        (PieceIds.ThickIce, "thick ice", "ice02"),
    ];

    // What mixed funnels can make: the kinds in `known`, and all others that players get to know.
    static readonly (int Kind, string Title, string Icon)[] Mixed =
    [
        .. known,
        .. from kind in Kinds.Pieces
           where kind.New != null && known.All(k => Kinds.Piece(k.Kind)!.New != kind.New)
           select (kind.Id, kind.New!.Name, kind.Pictures[0]),
    ];

    // The kinds that count for a goal of their own, in the order of the goals.
    static IEnumerable<PieceKind> Collected => Enum.GetValues<BLOCKER_TYPE>().Select(Kinds.For).OfType<PieceKind>();
    /// <summary>
    /// Turns a kind's name into a title by its first letter, so "butterfly" becomes "Butterfly".
    /// The kind must have a `New` whose name isn't empty.
    /// </summary>
    static string Heading(PieceKind kind) => $"{char.ToUpperInvariant(kind.New!.Name[0])}{kind.New.Name[1..]}";

    /// <summary>
    /// The order is that of the weights in `randomchangerConvertProbability`. An outcome put in
    /// between would shift the meaning of all weights after it.
    /// </summary>
    static readonly (string Title, string Icon)[] Outcomes =
    [
        ("compass", "compass01"),
        ("covered", "compass02"),
        ("cage", "cage"),
        ("1 book", "magicbook01"),
        ("2 books", "magicbook02"),
        ("3 books", "magicbook03"),
        ("4 books", "magicbook04"),
        ("5 books", "magicbook05"),
        ("colour book", "magicbook_m"),
        ("butterfly", "butterfly_m"),
        ("curtain", "curtain01"),
        ("2 curtains", "curtain02"),
        ("3 curtains", "curtain03"),
        ("column", "linev_b"),
        ("row", "lineh_r"),
        ("burst", "bomb_g"),
        ("cross", "x_p"),
        ("rainbow", "rainbow-orb"),
    ];

    // The weight of a kind. `specificBlockGenerate` holds kinds and their weights by turns.
    int WeightOf(int kind)
    {
        // Steps by two and compares only the kinds, so a weight that happens to equal a kind's id
        // isn't taken for one. With 2, 30, 7, 10 the weight of 7 is 10. The condition is false for
        // null and leaves out a last kind without a weight.
        for (var i = 0; i + 1 < specificBlockGenerate?.Length; i += 2)
            if (specificBlockGenerate[i] == kind) return specificBlockGenerate[i + 1];
        // A kind that isn't listed has weight 0, which fits `SetWeight`, where a weight of 0
        // removes the pair.
        return 0;
    }

    void SetWeight(int kind, int weight)
    {
        // Needs a list of even length, because each chunk must hold a kind and its weight.
        var pairs = (specificBlockGenerate ?? []).Chunk(2).Select(static p => (Kind: p[0], Weight: p[1])).ToList();
        // A known kind keeps its place and a new one goes to the end. The order matters to
        // `ProbabilityPreset.Find`: the same pairs in another order don't count as the preset.
        if (pairs.FindIndex(p => p.Kind == kind) is >= 0 and var at) pairs[at] = (kind, weight);
        else pairs.Add((kind, weight));
        // Builds a new array without the pairs of weight 0. From 2, 30, 7, 10, setting kind 7 to 0
        // leaves 2, 30.
        specificBlockGenerate = [.. pairs.Where(static p => p.Weight > 0).SelectMany(static p => new[] { p.Kind, p.Weight })];
    }

    // A rule that chooses a preset of weights by its name. Weights that fit no preset are shown as "own".
    Rule Ready(string path, List<ProbabilityPreset.Entry> entries) => new("Mixture", "icon-star",
        () => PmbxTool.GetMemberValue<int[]>(this, path, out var now) ? ProbabilityPreset.Find(entries, now) + 1 : 0,
        at =>
        {
            // Cloned because `Write` changes single entries in place and would otherwise alter the
            // preset for all levels that use it.
            if (at > 0) PmbxTool.SetMemberValue(this, path, (int[])entries[at - 1].prob.Clone());
        }) { Most = entries.Count, Names = at => at == 0 ? "own" : entries[at - 1].name };
}
