using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// One thing of the toolkit at work: a card with its name, a little stage, and what it's for. It moves by itself and answers the mouse.
/// Each visit to its room makes it anew.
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

    /// The names are those under which code finds what it shows.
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

    /// What to do with it, until somebody has.
    public string? Hint { get; init; }

    /// What stands in the middle of the little stage.
    protected abstract Element Tree();

    /// It's on the stage now: what moves by itself starts here.
    protected virtual void Begin() { }

    /// For what outlives its objects: listeners, sounds, the device's settings.
    protected virtual void End() { }

    /// A word of answer, for a while in place of what stands below the stage.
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

    /// Again and again while it's seen, the first time at once. It rests after a visitor's touch, so that he sees what he has done.
    protected void Every(double seconds, Action act, bool rests = true) => Flow.Run(this, async () =>
    {
        while (true)
        {
            if (!rests || !IsLed) act();
            await Wait.Seconds(seconds);
        }
    });

    /// A visitor has just had it in hand.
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
