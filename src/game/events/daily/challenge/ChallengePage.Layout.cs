/*
 * Builds the challenge page as a tree on a stage of 640 by 1136. The elements are fields, so that
 * the page's other methods can change them after `Make` has placed them. `Make` creates the page
 * first, connects its buttons, and attaches it to the finished canvas as a component. What is set
 * here is only the starting state: `Show` later sets the texts, the treasure's picture, the gauge
 * and which buttons are active.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>A path by night: five lanterns lead to a treasure between two stones.</summary>
partial class ChallengePage
{
    /// <summary>
    /// Must equal `MaxLevel / PhaseLength` of the data source, since `Show` takes any phase above
    /// it as a completed run.
    /// </summary>
    const int Phases = 3;
    const float GaugeLeft = 131, GaugeWidth = 380, GaugeTop = 214;

    readonly Ribbon currentPhaseText = new("") { Left = 25, Top = 97, Width = 590, Height = 100 };
    readonly ProgressBar gauge = new() { Left = GaugeLeft, Top = GaugeTop, Width = GaugeWidth };
    /// <summary>
    /// Each icon stands where its phase ends on the gauge: the first a third of the way along, at
    /// about x = 258, and the last at the right end, x = 511. Index 0 belongs to phase 1, so in
    /// phase 2 `Show` hides only that one.
    /// </summary>
    readonly Image[] gaugeIcons = [.. Enumerable.Range(1, Phases).Select(static i => new Image(PictureOf(i))
    {
        Position = At(GaugeLeft + GaugeWidth * i / Phases, GaugeTop + 20),
        Width = 68, Height = 68, TakesTouch = false,
    })];
    readonly Image boatImage = new(PictureOf(1)) { Position = At(320, 408), Width = 184, Height = 184, TakesTouch = false };
    readonly Image completeMark = new("icon-check") { Position = At(394, 466), Width = 84, Height = 84, TakesTouch = false };
    readonly Image rays =
        new("fx-rays") { Position = At(320, 408), Width = 620, Height = 620, Opacity = .3f, Tint = "#ffd28a", TakesTouch = false };
    readonly OasisLampController lampController = new() { Width = 640, Height = 1136 };
    readonly Element plate = new() { Left = 28, Top = 904, Width = 584, Height = 76 };
    readonly Label eventDescription = new("", TextStyle.Label.At(22)) { Width = 520, Height = 64, Wraps = true };
    readonly Button playButton = new("Play") { Left = 159, Bottom = 34, Width = 322, Height = 106, TextSize = 58, Name = "PlayPhase" };
    /// <summary>
    /// Shares its place with `playButton`. `Show` activates at most one of the two, and neither
    /// while `canClick` is false.
    /// </summary>
    readonly Button completeButton =
        new("Home", ButtonStyle.Secondary) { Left = 159, Bottom = 34, Width = 322, Height = 106, TextSize = 50, Name = "Complete" };
    readonly IconButton back = new("icon-back", 84) { Left = 24, Bottom = 46, Name = "Back" };
    readonly IconButton info = new("icon-info", 84) { Right = 24, Bottom = 46, Name = "Info" };

    /// <summary>
    /// Expects a phase from 1 to `Phases`, so `Show` limits a completed run's phase before it asks
    /// for a picture.
    /// </summary>
    static string PictureOf(int phase) => $"img_reward_0{phase}";

    // Converts a place that is measured from the stage's upper left corner.
    static Vector2 At(float x, float y) => new(x - 320, 568 - y);

    /// <summary>
    /// A negative horizontal scale mirrors the picture. The two stones are 96 to the left and right
    /// of the middle, x = 320.
    /// </summary>
    static Image Stone(float x, bool isMirrored) =>
        new("standing-stone") { Position = At(x, 407), Width = 84, Height = 154, Scale = new(isMirrored ? -1 : 1, 1), TakesTouch = false };

    [Template("ChallengePage")]
    static SceneObject Make()
    {
        // The handlers below are instance methods, so the page has to exist before its buttons can
        // be connected.
        var page = new ChallengePage();
        page.playButton.Clicked = page.OnClickPlay;
        page.completeButton.Clicked = page.OnClickBack;
        page.back.Clicked = page.OnClickBack;
        page.info.Clicked = OnClickInfoButton;
        page.rays.Add(new ShineRotate { zSpeed = -12 });
        page.plate.Holding(new Image("name-plate") { Stretch = true, TakesTouch = false }, page.eventDescription).With(new StepsAside());
        return new Canvas
        {
            Order = -10000,
            Children =
            [
                new Image("bg-lanterns") { TakesTouch = false },
                // The moon isn't part of the background, as a very wide window would show it twice.
                new Image("moon") { Position = At(548, 318), UniformScale = .564f, TakesTouch = false },
                new Element
                {
                    Width = 640, Height = 1136,
                    Children =
                    [
                        page.rays, Stone(224, false), Stone(416, true), page.boatImage, page.completeMark, page.lampController,
                        page.currentPhaseText, page.gauge,
                        .. page.gaugeIcons,
                        page.plate,
                        page.playButton.With(new Breathing { Seen = page.playButton }),
                        page.completeButton, page.back, page.info,
                    ],
                },
            ],
        }.With(page);
    }
}
