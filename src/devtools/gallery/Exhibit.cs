using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>
/// Shows one part of the toolkit at work: a card with its name, a small stage, and what it's for. It moves by itself and reacts
/// to the mouse. It's made again at each visit to its room.
/// </summary>
public abstract class Exhibit : Element
{
    public static readonly Vector2 Card = new(302, 276), Stage = new(270, 166);

    const double Rests = 2.2;
    readonly Clip stage;
    readonly Label word = new("", TextStyle.Label.At(17));
    readonly Image answer = new("toast") { Bottom = 18, Height = 36, Opacity = 0, TakesTouch = false };
    readonly Label about;
    Label? hint;
    double free;

    /// <summary>`names` are the types and methods that it shows.</summary>
    protected Exhibit(string title, string use, params string[] names)
    {
        (Title, Use, Names) = (title, use, names);
        Size = Card;
        Name = GetType().Name;
        Children =
        [
            new Card { Stretch = true },
            new Button(new Label(title, TextStyle.Heading.At(22)) { Width = Card.X - 36 })
            {
                Top = 0, Left = 0, Right = 0, Height = 44, Name = "About",
                Clicked = () => Leaflet.Show(this),
            },
            new Element
            {
                Top = 42, Width = Stage.X, Height = Stage.Y,
                Children =
                [
                    new Clip
                    {
                        Stretch = true,
                        Children = [new Image("well") { Left = -4, Right = -4, Top = -6, Bottom = -8, TakesTouch = false }],
                    },
                    stage = new Clip { Stretch = true },
                    new Image("theatre-frame") { Left = -2, Right = -2, Top = -2, Bottom = -2, TakesTouch = false },
                ],
            },
            about = new Label(use, TextStyle.Body.At(16.5f)) { Bottom = 15, Width = Card.X - 32, Height = 42, Wraps = true },
            answer,
        ];
    }

    public string Title { get; }
    public string Use { get; }
    public IReadOnlyList<string> Names { get; }

    /// <summary>Tells the developer what to do. Hidden after the first `Say`.</summary>
    public string? Hint { get; init; }

    /// <summary>Builds what the small stage shows.</summary>
    protected abstract Element Tree();

    /// <summary>Called when the exhibit is on its stage. Starts what moves by itself.</summary>
    protected virtual void Begin() { }

    /// <summary>Called when the exhibit is removed. Ends what would outlive its objects: listeners, sounds, changed settings.</summary>
    protected virtual void End() { }

    /// <summary>Shows a short answer for a while, in place of the text below the stage.</summary>
    protected void Say(string text)
    {
        Lead();
        Tweens.Current.KillTarget(answer);
        word.Text = text;
        answer.Width = Label.Measure(text, word.Style).X + 32;
        Tweens.Current.KillTarget(about);
        (answer.Opacity, about.Opacity) = text.Length > 0 ? (1, 0) : (0, 1);
        answer.FadeTo(0, .4).SetDelay(2.2);
        about.FadeTo(1, .4).SetDelay(2.4);
        if (hint != null) hint.Active = false;
    }

    /// <summary>Calls `act` at once and then every `seconds`. With `rests` it pauses after a click, so that the developer sees the result.</summary>
    protected void Every(double seconds, Action act, bool rests = true) => Flow.Run(this, async () =>
    {
        while (true)
        {
            if (!rests || !IsLed) act();
            await Wait.Seconds(seconds);
        }
    });

    /// <summary>True for `Rests` seconds after the developer has used the exhibit.</summary>
    protected bool IsLed => World!.Clock.Time < free;

    void Lead() => free = World!.Clock.Time + Rests;

    sealed class Guest(Exhibit exhibit) : Component
    {
        protected override void OnUpdate()
        {
            if (Input.Current.IsPointerDown && exhibit.Bounds.Contains(Input.Current.Pointer)) exhibit.Lead();
        }
    }

    internal void Open()
    {
        stage.Add(Tree());
        if (Hint != null) stage.Add(hint = new Label(Hint, TextStyle.Label.At(16)) { Bottom = 8, Opacity = .8f });
        answer.Add(word);
        Add<Component>(new Guest(this));
        World.Guard(Begin);
    }

    protected override void Removed() => World.Guard(End);
}
