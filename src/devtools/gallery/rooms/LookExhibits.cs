using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Utility;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

/// <summary>The themes' names with the colour of each.</summary>
static class Themes
{
    public static readonly (string Name, Color Color)[] All =
    [
        ("Frost", "#9ceaff"),
        ("Blossom", "#ffb3d6"),
        ("Harvest", "#ffc85a"),
        ("Lantern", "#ff9a7a"),
    ];

    public static List<ThemeItem> Items(Func<string, Color, int, ThemeItem> make) =>
        [.. All.Select((theme, i) => make(theme.Name, theme.Color, i))];

    public static void Next()
    {
        var at = Array.FindIndex(All, static t => t.Name == VoskThemeHelper.ThemeName);
        VoskThemeHelper.ThemeName = All[(at + 1) % All.Length].Name;
    }
}

sealed class SeasonalPostcard : Exhibit
{
    readonly string before = VoskThemeHelper.ThemeName;

    public SeasonalPostcard() : base(
        "Seasonal postcard",
        "One word changes pictures, colours and places.",
        nameof(VoskThemeHelper),
        nameof(VoskThemeSprite),
        nameof(VoskThemeText),
        nameof(VoskThemeDefault)) =>
        Hint = "Press for the next";

    protected override Element Tree() => new Button(new Element
    {
        Stretch = true,
        Children =
        [
            new Image("frost/icon") { X = -62, Width = 112, Height = 112, KeepsAspect = true, TakesTouch = false }.With(Sprite("icon")),
            new Label("Season", TextStyle.Number.At(30)) { X = 60, Y = 18 }.With(new VoskThemeText
            {
                useOffset = true,
                ThemeItems = Themes.Items(static (name, color, i) => new()
                {
                    themeName = name,
                    color = color,
                    offset = new(0, 12 * (i % 2)),
                }),
            }),
            new Label("is here", TextStyle.Label.At(22)) { X = 60, Y = -18 }.With(new VoskThemeToolkitText
            {
                ThemeItems = Themes.Items(static (name, color, _) => new() { themeName = name, color = color }),
            }),
            new Image("icon-star") { X = 112, Y = 58, Width = 30, Height = 30, TakesTouch = false }.With(new VoskThemeDefault
            {
                ThemeItems = Themes.Items(static (name, _, i) => new() { themeName = name, enabled = i % 2 == 0 }),
            }),
        ],
    }) { Stretch = true, Sound = null, Clicked = Press };

    static VoskThemeSprite Sprite(string name) => new()
    {
        ThemeItems = Themes.Items((theme, _, _) =>
            new ThemeItemSprite { themeName = theme, collection = theme.ToLowerInvariant(), spriteName = name }),
    };

    void Press()
    {
        Themes.Next();
        Say(VoskThemeHelper.ThemeName);
    }

    protected override void Begin() => Every(1.8, Themes.Next);
    protected override void End() => VoskThemeHelper.ThemeName = before;
}

sealed class ThemedButton() : Exhibit(
    "Themed button",
    "It wears the season's colour, and another when held.",
    nameof(VoskThemeColorUpDown),
    nameof(ThemeItemColorUpDown))
{
    protected override Element Tree()
    {
        var button = new ButtonGraphics("Press", ButtonStyle.Grey)
        {
            Width = 200, Height = 84,
            Clicked = () => Say("Dressed for the season"),
        };
        var colors = Themes.Items(static (name, color, _) => new ThemeItemColorUpDown
        {
            themeName = name,
            color = color,
            downColor = Color.Lerp(color, "#5f4bc0", .5f),
        });
        button.Add(new VoskThemeColorUpDown { ThemeItems = colors });
        return new Element { Stretch = true, Children = [button, new ShowingHand(button)] };
    }
}

sealed class MaterialsByName : Exhibit
{
    static readonly string[] names = ["plain", "pale", "asleep", "light"];
    readonly Image[] jewels = [.. "rygb".Select(static (color, i) => new Image($"block_{color}")
    {
        Width = 58, Height = 58, X = (i - 1.5f) * 62, Y = 28, TakesTouch = false,
    })];
    readonly Label name = new("", TextStyle.Label.At(20)) { Y = -26 };
    int current;

    public MaterialsByName() : base(
        "Ways of drawing",
        "Grey for what sleeps, light for what shines.",
        nameof(MaterialCacheHelper),
        nameof(MaterialCacheScriptable)) =>
        Hint = "Press for the next";

    protected override Element Tree() =>
        new Button(new Element { Stretch = true, Children = [.. jewels, name] }) { Stretch = true, Sound = null, Clicked = Press };

    void Press()
    {
        do Next();
        while (current % jewels.Length != 0);
        Say(name.Text);
    }

    protected override void Begin()
    {
        Every(.9, Next);
    }

    // Changes the material of one jewel. After the last one, the next material follows.
    void Next()
    {
        var way = names[current / jewels.Length % names.Length];
        jewels[current++ % jewels.Length].Material = MaterialCacheHelper.Get(way);
        name.Text = way;
    }
}

/// <summary>Finds the same names of pictures in the atlas of one season after another.</summary>
sealed class OneNameManyPictures : Exhibit
{
    readonly Image[] pictures = [.. ((string[])["icon", "icon_bundle", "icon_jigsaw"]).Select(static (name, i) => new Image
    {
        Name = name, Width = 80, Height = 80, X = (i - 1) * 86, KeepsAspect = true, TakesTouch = false,
    })];
    SpriteCacheScriptable? list;
    int current;

    public OneNameManyPictures() : base(
        "One name, many pictures",
        "Lists decide which picture a name means.",
        nameof(SpriteCacheHelper),
        nameof(SpriteCacheScriptable)) =>
        Hint = "Press for the next";

    protected override Element Tree() =>
        new Button(new Element { Stretch = true, Children = pictures }) { Stretch = true, Sound = null, Clicked = Press };

    void Press()
    {
        Next();
        Say(list!.atlases[0]);
    }

    protected override void Begin()
    {
        Every(1.7, Next);
    }

    void Next()
    {
        End();
        SpriteCacheHelper.AddSpriteCacheScriptable(
            list = new() { atlases = [Themes.All[current++ % Themes.All.Length].Name.ToLowerInvariant()] });
        foreach (var picture in pictures) picture.Sprite = SpriteCacheHelper.Get(picture.Name);
    }

    protected override void End()
    {
        if (list != null) SpriteCacheHelper.RemoveSpriteCacheScriptable(list);
        list = null;
    }
}

sealed class DressedForTheLevel : Exhibit
{
    readonly GameModeImageToggleHandler handler = GameModeImageToggleHandler.Instance;
    readonly (GameMode Mode, bool Hard, bool SuperHard) before;
    int current;

    public DressedForTheLevel() : base(
        "Dressed for the level",
        "Hard levels and challenges change a screen's look.",
        nameof(GameModeImageToggler),
        nameof(GameModeTextColorToggler))
    {
        Hint = "Press for the next";
        before = (handler.TargetGameMode, handler.IsHardLevel, handler.IsSuperHardLevel);
    }

    protected override Element Tree()
    {
        var plate = new Image("level-done") { Width = 110, Height = 110, TakesTouch = false };
        var name = new Label("48", TextStyle.Number.At(44)) { Y = 4 };
        var pictures = new GameModeImageToggler
        {
            targetImage = plate,
            normalSprite = "level-done",
            hardSprite = "level-hard",
            superHardSprite = "level-superhard",
            gameModeSprites = { [GameMode.Challenge] = "level-next" },
        };
        var colors = new GameModeTextColorToggler { text = name, gameModeColors = { [GameMode.Challenge] = "#fff0b0" } };
        var face = new Element { Stretch = true, Children = [plate, name] };
        return new Button(face) { Stretch = true, Sound = null, Clicked = Press }.With(pictures, colors);
    }

    void Press()
    {
        Next();
        Say(current switch { 1 => "Hard", 2 => "Very hard", 3 => "Challenge", _ => "A level like any other" });
    }

    protected override void Begin() => Every(1.2, Next);

    void Next()
    {
        current = (current + 1) % 4;
        GameModeImageToggleHandler.SetToggle(current == 3 ? GameMode.Challenge : GameMode.Default, current == 1, current == 2);
    }

    protected override void End() => (handler.TargetGameMode, handler.IsHardLevel, handler.IsSuperHardLevel) = before;
}

/// <summary>Shows a picture with wide transparent edges, and what `Trim` leaves of it.</summary>
sealed class CutToWhatIsSeen : Exhibit
{
    const int Side = 96;

    // Drawn only once, since each new picture keeps its room in the shared textures for ever.
    static readonly Lazy<(Sprite, Sprite)[]> pictures = new(static () => [.. Themes.All.Select(static (theme, i) => Draw(theme.Color, i))]);
    int current;
    readonly Image whole = new() { X = -62, Width = 96, Height = 96, TakesTouch = false };
    readonly Image part = new() { X = 62, KeepsAspect = true, Width = 96, Height = 96, TakesTouch = false };

    public CutToWhatIsSeen() : base("Cut to what's seen", "Only the part with something on it is kept.", nameof(TextureExtension)) =>
        Hint = "Press for another";

    protected override Element Tree() => new Button(new Element
    {
        Stretch = true,
        Children = [Frame(-62), Frame(62), whole, part],
    }) { Stretch = true, Sound = null, Clicked = Press };

    static Plane Frame(float x) => new() { X = x, Width = 104, Height = 104, Tint = "#8f7be855", TakesTouch = false };

    void Press()
    {
        Next();
        Say($"{part.Sprite!.Size.X:0} of {Side}");
    }

    protected override void Begin()
    {
        Every(2, Next);
    }

    void Next() => (whole.Sprite, part.Sprite) = pictures.Value[current++ % pictures.Value.Length];

    static (Sprite, Sprite) Draw(Color color, int number)
    {
        var picture = VoskTool.CreateDummyTexture(Side, Side, Color.White.WithAlpha(0));
        var size = 30 + number * 8;
        var pixel = VoskTool.CreateDummyTexture(1, 1, color).Pixels;
        var pale = VoskTool.CreateDummyTexture(1, 1, Color.Lerp(color, Color.White, .5f)).Pixels;
        var (left, top) = (number % 2 * (Side - size - 6), number / 2 * (Side - size - 9));
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++)
                if (Math.Abs(x - size / 2f + .5f) + Math.Abs(y - size / 2f + .5f) <= size / 2f)
                    (x + y < size ? pale : pixel).CopyTo(picture.Pixels, ((top + y) * Side + left + x) * 4);
        return (Shown(picture), Shown(picture.Trim()));
    }

    static Sprite Shown(Bitmap picture) => new() { Name = "cut", Size = new(picture.Width, picture.Height), Bitmap = picture };
}
