using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

/// <summary>Texts, fonts and pictures change with the language. At the end the developer's own language is restored.</summary>
sealed class EveryLanguage : Exhibit
{
    const string Kept = "QARNMODULE_LOCALIZATION_LANGUAGE";
    static readonly DeviceLanguage[] languages =
    [
        DeviceLanguage.English, DeviceLanguage.German, DeviceLanguage.French,
        DeviceLanguage.Spanish, DeviceLanguage.Japanese, DeviceLanguage.Korean, DeviceLanguage.ChineseSimplified, DeviceLanguage.Arabic,
    ];

    readonly DeviceLanguage before = LocalizationHelper.GetLanguage();
    readonly bool wasChosen = Preferences.HasKey(Kept);
    int current = -1;

    public EveryLanguage() : base(
        "Every language",
        "Words, letters and picture follow the language.",
        nameof(LocalizationText),
        nameof(LocalizationImage),
        nameof(LocalizationSpriteRenderer)) =>
        Hint = "Press for the next";

    protected override Element Tree()
    {
        // The tables may lack the developer's own language, but never the first one here.
        LocalizationHelper.ChangeLanguage(languages[0]);
        if (!LocalizationHelper.TryGetString("gallery.hello", out _)) LocalizationHelper.Initialize();
        return new Button(new Element
        {
            Stretch = true,
            Children =
            [
                new Label("", TextStyle.Number.At(30)) { Y = 34, Width = 250 }
                    .With(new LocalizationText { textKey = "gallery.hello", fontKey = "gallery.face", fontMaterialKey = "gallery.light" }),
                new Image("block_r") { X = -50, Y = -26, Width = 64, Height = 64, KeepsAspect = true, TakesTouch = false }
                    .With(new LocalizationImage { spriteKey = "gallery.picture" }),
                new Element
                {
                    X = 50, Y = -26, UniformScale = 40,
                    Children =
                    [
                        new Picture("block_r") { Size = new(1.6f) }.With(new LocalizationSpriteRenderer { spriteKey = "gallery.picture" }),
                    ],
                },
            ],
        }) { Stretch = true, Sound = null, Clicked = Press };
    }

    void Press()
    {
        Next();
        Say(LocalizationHelper.GetLanguage().ToString());
    }

    protected override void Begin()
    {
        Every(1.8, Next);
    }

    void Next()
    {
        current = (current + 1) % languages.Length;
        LocalizationHelper.ChangeLanguage(languages[current]);
    }

    protected override void End()
    {
        LocalizationHelper.ChangeLanguage(before);
        if (!wasChosen) Preferences.DeleteKey(Kept);
    }
}

sealed class FiveLanguages()
    : Exhibit("A table of words", "Five languages share one table, a row for each.", nameof(Locale), nameof(LocaleString))
{
    static readonly string[] keys = ["moor", "jewel", "cancel", "loading"];
    readonly LocaleType before = Locale.current;
    readonly LocaleString own = new();
    readonly Label title = new("", TextStyle.Number.At(28)) { Top = 12 }, words = new("", TextStyle.Label.At(21)) { Y = -14 };

    protected override Element Tree()
    {
        own.SetAll("English");
        own.Set(LocaleType.SE, "Svenska");
        own.Set(LocaleType.DK, "Dansk");
        own.Set(LocaleType.NO, "Norsk");
        own.Set(LocaleType.DE, "Deutsch");
        return new Button(new Element { Stretch = true, Children = [title, words] }) { Stretch = true, Sound = null, Clicked = Press };
    }

    void Press()
    {
        Next();
        Say(Locale.name);
    }

    protected override void Begin()
    {
        Show();
        Every(1.6, Next);
    }

    void Next()
    {
        Locale.current = (LocaleType)(((int)Locale.current + 1) % (int)LocaleType.MAX_LOCALE);
        Show();
    }

    void Show()
    {
        title.Text = own.ToString();
        words.Text = string.Join('\n', keys.Chunk(2).Select(static pair => string.Join("  ·  ", pair.Select(Locale.GetString))));
    }

    protected override void End() => Locale.current = before;
}

sealed class CurvedTitle : Exhibit
{
    readonly RichTextCurve curve = new() { radius = 120, arcDegrees = 100, maxDegreesPerLetter = 9 };

    public CurvedTitle() : base("Curved title", "Letters stand on a circle, as wide as you like.", nameof(RichTextCurve)) =>
        Hint = "Hold it";

    protected override Element Tree() =>
        new Element { Stretch = true, Children = [new Label("Glintmoor", TextStyle.Praise.At(40)) { Y = -92 }.With(curve)] }
            .With(new Breathes(this));

    sealed class Breathes(CurvedTitle exhibit) : Component
    {
        protected override void OnUpdate()
        {
            var input = Input.Current;
            var isHeld = input.IsPointerDown && exhibit.Bounds.Contains(input.Pointer);
            var wanted = isHeld ? 60 + (input.Pointer.X - exhibit.Bounds.X) / 2 : 125 + 22 * MathF.Sin((float)World.Clock.Time * 1.6f);
            exhibit.curve.radius += (wanted - exhibit.curve.radius) * .15f;
            Object.Children[0].Y = 28 - exhibit.curve.radius;
        }
    }
}

sealed class CountingNumber : Exhibit
{
    readonly Label number = new("0", TextStyle.Number.At(46)) { Y = 26 };
    readonly UINumberImage season = new() { Y = -34, UniformScale = .55f };

    public CountingNumber()
        : base("Counting numbers", "A number runs up to its new value.", nameof(TextMeshEx), nameof(MeshLabelEx), nameof(UINumberImage)) =>
        Hint = "Press for more";

    protected override Element Tree() =>
        new Button(new Element { Stretch = true, Children = [number, season] }) { Stretch = true, Sound = null, Clicked = Press };

    void Press()
    {
        More();
        Say("More!");
    }

    protected override void Begin()
    {
        Every(2.2, More);
    }

    void More()
    {
        var now = TextMeshEx.TrimToNumber(number);
        if (now > 90000) (now, number.Text) = (0, "0");
        TextMeshEx.IncreaseNumberWithAnimation(number, now + 12345, 1);
        season.Display(season.CurrentNumber % 99 + 2);
    }
}

sealed class FacesByName : Exhibit
{
    static readonly string[] names =
    [
        "Fredoka_600SemiBold", "Nunito_800ExtraBold", "Mitr_600SemiBold", "Baloo2_800ExtraBold", "Jua_400Regular",
        "ZCOOLKuaiLe_400Regular",
    ];
    readonly Label sample = new("Heather 123", TextStyle.Number.At(40)) { Y = 18, Width = 250 };
    readonly Label name = new("", TextStyle.Label.At(18)) { Y = -34 };
    int current;

    public FacesByName() : base(
        "Faces by name",
        "A string table can name the face of its letters.",
        nameof(FontAssetCacheHelper),
        nameof(FontAssetCacheScriptable)) =>
        Hint = "Press for the next";

    protected override Element Tree() =>
        new Button(new Element { Stretch = true, Children = [sample, name] }) { Stretch = true, Sound = null, Clicked = Press };

    void Press()
    {
        Next();
        Say(name.Text);
    }

    protected override void Begin()
    {
        Every(1.5, Next);
    }

    void Next()
    {
        if (FontAssetCacheHelper.Get(names[current++ % names.Length]) is not { } font) return;
        sample.Style = sample.Style with { Face = font.name };
        name.Text = font.name.Split('_')[0];
    }
}

sealed class StylesByName : Exhibit
{
    static readonly string[] names = ["frosty", "golden", "heather", "mossy"];
    readonly Label sample = new("") { Width = 240 };
    int current;

    public StylesByName()
        : base("Styles by name", "Colours, outline and size come from one list.", nameof(StyleCacheHelper), nameof(StyleCacheScriptable)) =>
        Hint = "Press for the next";

    protected override Element Tree() => new Button(sample) { Stretch = true, Sound = null, Clicked = Press };

    void Press()
    {
        Next();
        Say(sample.Text);
    }

    protected override void Begin()
    {
        Every(1.3, Next);
    }

    void Next()
    {
        var name = names[current++ % names.Length];
        if (StyleCacheHelper.Get(name) is { } style) (sample.Style, sample.Text) = (style, char.ToUpperInvariant(name[0]) + name[1..]);
        sample.UniformScale = .8f;
        sample.ScaleTo(1, .25).SetEase(Ease.OutBack);
    }
}
