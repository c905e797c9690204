namespace Glintmoor.Levels.Making;

/// <summary>
/// Kinds that go well together, from which `Maker` drafts levels. In recipes.txt the first line has words for the levels' names, the second
/// says their idea; then come what each letter of a scene becomes, in the codes of level texts, other shapes, and headers.
/// </summary>
public sealed class Recipe
{
    public required string[] Words { get; init; }
    public required string Idea { get; init; }

    /// <summary>For each letter how many cells it may have, and the codes that lie on them; alternatives stand between bars.</summary>
    public Dictionary<char, (int Least, int Most, string[] Codes)> Letters { get; } = [];

    /// <summary>Shapes beside the scene, such as "belt", for which `Draft` finds a place.</summary>
    public List<string> Forms { get; } = [];
    public List<string> Headers { get; } = [];

    /// <summary>Whether the recipe is only for the easy levels that follow a hard one.</summary>
    public bool IsTreat { get; private set; }

    /// <summary>The kinds in its levels, known once one was drafted.</summary>
    public IReadOnlySet<string> Kinds { get; set; } = new HashSet<string>();
    public int From => LevelKinds.All.Where(k => Kinds.Contains(k.Name)).Select(k => k.From).DefaultIfEmpty(1).Max();

    public bool Fits(Dictionary<char, int> cells) =>
        Letters.All(l => cells.GetValueOrDefault(l.Key) is var count && count >= l.Value.Least && count <= l.Value.Most);

    public static Recipe[] Read(string file) => [.. Drawing.Blocks(file).Select(Read)];

    static Recipe Read(string[] lines)
    {
        if (lines.Length < 3) throw new LevelException($"The recipe '{lines[0]}' needs an idea, and what its levels hold.");
        var recipe = new Recipe { Words = lines[0].Split(", "), Idea = lines[1] };
        foreach (var line in lines[2..])
        {
            var words = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words[0] == "treat") recipe.IsTreat = true;
            else if (words[0] == "with") recipe.Forms.AddRange(words[1..]);
            else if (words[0].Length == 1)
            {
                if (words.Length == 1) throw new LevelException($"The letter '{line}' in the recipe '{recipe.Words[0]}' becomes nothing.");
                var (least, most) = words[1].Contains('-') ? Arguments.Range(words[1]) : (1, 81);
                recipe.Letters[words[0][0]] = (least, most, words[1].Contains('-') ? words[2..] : words[1..]);
            }
            else recipe.Headers.Add(line);
        }
        return recipe;
    }
}
