/*
 * Queues yes-or-no questions and shows them one at a time. `Ask` puts a question in the queue, and
 * `Next` builds an `AlertView` for the first one waiting. The view's buttons, its `Leave` and its
 * destruction all lead back to `Answer`, which closes the window, calls the asker and goes on to
 * the next question. `open` is null only while no question is shown, and that decides whether
 * `Ask` must start the queue.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Device;

sealed record Alert(string Title, string Message, string Yes, string No, Action<bool> Answered)
{
    /// <summary>Only for a purchase: what is for sale, and for how much.</summary>
    public string Subject { get; init; } = "";
    public string Price { get; init; } = "";
}

/// <summary>Questions in front of everything else, one after the other. Each gets an answer, even if its window is destroyed from outside.</summary>
sealed class Alerts
{
    readonly Queue<Alert> waiting = new();
    Alert? open;
    AlertView? view;

    public void Ask(Alert alert)
    {
        waiting.Enqueue(alert);
        if (open == null) Next();
    }

    /// <summary>Answers all open questions with no. New questions that come up because of that stay.</summary>
    public void CloseAll()
    {
        // The count is fixed beforehand: one open and two waiting make three rounds. Questions
        // asked by the callbacks queue behind those, so they're left over.
        for (var left = waiting.Count + 1; left > 0 && open != null; left--) Answer(open, false);
    }

    void Next()
    {
        if (!waiting.TryDequeue(out open)) return;
        view = new AlertView(open, Answer);
        World.Current.Add(view.Screen);
    }

    void Answer(Alert alert, bool yes)
    {
        if (alert != open) return;
        // Must be cleared before the screen is destroyed: the view's `OnDestroy` answers no once
        // more, and the check above then drops it.
        open = null;
        var screen = view?.Screen;
        view = null;
        SceneObject.Destroy(screen);
        try { alert.Answered(yes); }
        catch (Exception e) { Log.Exception(e); }
        // The callback may have asked something itself and so opened the next window already. A
        // second `Next` would replace that question unanswered.
        if (open == null) Next();
    }
}

/// <summary>One question with one or two buttons.</summary>
sealed class AlertView : Dialog
{
    const int InFront = ReadingPage.InFront + 1000;
    readonly Alert alert;
    readonly Action<Alert, bool> answer;

    public AlertView(Alert alert, Action<Alert, bool> answer)
    {
        this.alert = alert;
        this.answer = answer;
        Screen = Build().With(this);
    }

    public SceneObject Screen { get; }

    Canvas Build()
    {
        var buttons = new Row { Spacing = 18, Bottom = 34, Height = 84 };
        if (!string.IsNullOrEmpty(alert.No)) buttons.Add(Choice(alert.No, ButtonStyle.Secondary, false));
        buttons.Add(Choice(alert.Yes, ButtonStyle.Primary, true));
        var text = new Column { Top = 84, Spacing = 12, Children = [.. Lines()] };
        // Top margin, text, gap, buttons and bottom margin: a text 100 high gives 336, while one
        // of 40 gives 276 and is raised to 280 below.
        var height = text.Size.Y + 84 + 34 + 84 + 34;
        return new Canvas
        {
            Name = "Alert", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
            Children =
            [
                new Plane { Left = -2000, Right = -2000, Top = -200, Bottom = -200, Tint = "#120a30b8" },
                new PopupPanel(520, Math.Max(280, height))
                {
                    Children = [new Ribbon(alert.Title) { Top = -46 }, text, buttons],
                },
            ],
        };
    }

    IEnumerable<Label> Lines()
    {
        if (alert.Subject.Length > 0) yield return Line(alert.Subject, TextStyle.Heading.At(30));
        if (alert.Price.Length > 0) yield return Line(alert.Price, TextStyle.Number.At(54));
        yield return Line(alert.Message, TextStyle.Body.At(24));
    }

    static Label Line(string text, TextStyle style) => new(text, style) { Width = 430, Wraps = true, ReadsTags = false };

    Button Choice(string label, ButtonStyle style, bool yes) =>
        new(label, style) { Width = 210, Height = 84, Name = label, Clicked = () => answer(alert, yes) };

    protected override void Leave() => answer(alert, false);

    protected override void OnDestroy()
    {
        if (World.Root.IsActive) Leave();
    }
}
