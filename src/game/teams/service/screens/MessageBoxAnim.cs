using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Short messages of the teams' screens.</summary>
public sealed class MessageBoxAnim : Recycler
{
    public const int Usual = 2500;
    public const string Unstable = "Network is unstable.\nPlease try after a while.";
    const string Template = "Vantle_MessageBoxAnim";
    const int InFront = 36000;
    const double Seconds = .2;
    const float Room = 100, Widest = 500;

    public required Element canvasGroup { get; init; }
    public required Element scaleRoot { get; init; }
    public required Label messageText { get; init; }
    public required Image inboxIcon { get; init; }

    // Game time at which the message begins to fade.
    double until;

    // Where the message stands or moves to: older ones move up for each new one.
    float height;

    sealed class Open { public readonly List<MessageBoxAnim> Toasts = []; }

    /// <summary>Shows a message. Older ones move up to make room for it.</summary>
    /// <param name="daily">adds a picture of a letter, for something that waits in the player's inbox</param>
    public static void Show(string message, int durationMilliseconds = Usual, float y = 0, bool daily = false, string template = Template)
    {
        var open = World.Current.Get<Open>().Toasts;
        var end = World.Current.Clock.Time + durationMilliseconds / 1000.0;
        // The same text isn't shown twice: the message that's there just stays longer.
        if (open.Find(t => t.messageText.Text == message) is { } same)
        {
            same.until = Math.Max(same.until, end);
            return;
        }
        if (Pool.GetItem<MessageBoxAnim>(template) is not { } toast) return;
        toast.inboxIcon.Active = daily;
        foreach (var old in open) old.scaleRoot.MoveAnchoredTo(new Vector2(0, old.height += Room), Seconds).SetEase(Ease.OutQuad);
        open.Add(toast);
        (toast.until, toast.height) = (end + Seconds, y);
        (toast.scaleRoot.AnchoredPosition, toast.scaleRoot.UniformScale) = (new(0, y), 1);
        toast.canvasGroup.Opacity = 0;
        var text = toast.messageText;
        (text.Text, text.Wraps) = (message, Label.Measure(message, text.Style, readsTags: false).X > Widest);
        text.Size = Label.Measure(message, text.Style, text.Wraps ? Widest : 0, readsTags: false) + Vector2.One;
        Flow.Run(toast, toast.Play);
    }

    /// <summary>Tells why something couldn't be done. If it isn't the connection, the player's screen is outdated: load their data anew.</summary>
    public static void Tell(DBErrorCode error)
    {
        if (error == DBErrorCode.None) return;
        Debugger.Verbose($"Teams: {error}");
        if (Profile.IsEnableCheat && error != DBErrorCode.TransactionFail) Show(error.ToString());
        else if (IsAboutConnection(error)) Show(Unstable);
        else _ = TeamDBController.Instance.UpdateMyInfoAsync();
    }

    static bool IsAboutConnection(DBErrorCode error) => error
        is DBErrorCode.TransactionFail or DBErrorCode.NoInternetConnection or DBErrorCode.ServerError or DBErrorCode.UnknownError;

    async Task Play()
    {
        var open = World.Get<Open>().Toasts;
        try
        {
            _ = canvasGroup.FadeTo(1, Seconds);
            await scaleRoot.PunchScale(new(.05f), Seconds, 1, 1);
            await Wait.Until(() => World.Clock.Time >= until);
        }
        finally { open.Remove(this); }
        _ = canvasGroup.FadeTo(0, Seconds);
        await scaleRoot.PunchScale(new(.1f), Seconds, 1, 1);
        Pool.AbandonImmediate(Object);
    }

    [Template(Template)]
    internal static SceneObject Layout() => new Canvas
    {
        Layer = SortingLayer.Popup, Order = InFront,
        Children =
        [
            new Row
            {
                Name = "Toast", Padding = new(44, 24, 44, 24), Spacing = 12,
                Children =
                [
                    new Image("toast") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                    new Image("icon-mail") { Width = 44, Height = 44, TakesTouch = false }.Into(out var icon),
                    new Label("", TextStyle.Label.At(26)) { Name = "Text", ReadsTags = false }.Into(out var text),
                ],
            }.Into(out var root),
        ],
    }.Into(out var canvas)
        .With(new MessageBoxAnim { canvasGroup = canvas, scaleRoot = root, messageText = text, inboxIcon = icon })
        .With(new LastsUntilPopup());
}
