/*
 * Takes one turn among the transitions between rooms. Theatre.Pass sets IsDue when that turn
 * comes, which lets IsPossibleToShowInterstitial say yes for the room being entered.
 * ShowInterstitial then puts a poster above rooms and popups, and calls `closed` when the poster's
 * sequence is complete.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>Shows a notice between two rooms where a game could show an advertisement.</summary>
sealed class Intermission : IInterstitials
{
    public const string Way = "Interstitial";
    const double Lasts = 1.8;

    /// <summary>Whether the next change of rooms shows the notice.</summary>
    public bool IsDue { get; set; }

    public bool IsRich => false;
    /// <summary>
    /// Without the check of `isEnter`, leaving a room could show the notice as well.
    /// </summary>
    public bool IsPossibleToShowInterstitial(string zone, bool isEnter) => IsDue && isEnter && Theatre.RoomNames.Contains(zone);

    public void ShowInterstitial(string zone, bool isEnter, Action closed)
    {
        // The flag is good for one notice. If it stayed set, the following changes of room would
        // show it too.
        IsDue = false;
        var poster = new Canvas { Camera = Member.Seen(800), Name = nameof(Intermission) };
        var shade = new Shade { Tint = Shade.Night, Clicked = poster.Destroy };
        var page = new PopupPanel(460, 420)
        {
            Children =
            [
                new Ribbon("Intermission") { Top = -46 },
                new Glint(170) { Top = 74 },
                new Label($"Here the game would show an advertisement, before it opens \"{zone}\".", TextStyle.Body.At(21))
                {
                    Bottom = 54, Width = 380, Wraps = true,
                },
            ],
        };
        poster.Add(shade);
        poster.Add(page);
        World.Current.Add(poster);
        page.ScaleTo(1, .25).From(.8f).SetEase(Ease.OutBack);
        // The wait of 1.8 seconds and the fade of .25 put `closed` about 2.05 seconds after the
        // start. The page grows beside this sequence and doesn't lengthen it.
        TweenVerbs.Sequence(poster).AppendInterval(Lasts).Append(poster.FadeTo(0, .25)).OnComplete(() =>
        {
            closed();
            poster.Destroy();
        });
    }
}
