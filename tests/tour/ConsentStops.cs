/*
 * Shows the consent windows and their texts, the help, and the questions that come up during play.
 * `Terms` and `Rating` go the way a player goes, while `Languages` and `Questions` open windows
 * directly, because waiting for their usual occasions would take long. `Read` opens a text over
 * the current window and closes it again, so `Terms` can call it repeatedly before agreeing. The
 * names of pictures are made from the page, window or language shown.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Consent;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.CheatPad;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Tour;

/// <summary>What players are asked before they play, what they can read, and what the game asks them later.</summary>
static class ConsentStops
{
    [Stop("terms", 2)]
    static void Terms(Visitor visitor)
    {
        visitor.StartAsNewPlayer();
        visitor.WaitFor(() => visitor.Find("StartPlaying") != null);
        visitor.Wait(1);
        visitor.Photograph();
        foreach (var page in new[] { "terms", "privacy", "partners", "terms-ko", "privacy-ko" }) Read(visitor, page);
        // The terms are ticked before `StartPlaying` is pressed, as a player has to agree first.
        visitor.Press("WorldTermsToggle");
        visitor.Photograph("agreed");
        visitor.Press("StartPlaying");
        // A new player goes straight into a level, without seeing the lobby.
        visitor.WaitFor(static () => PageManager.CurrentPage?.GetName() == "PlayPage");
    }

    // Photographs the top and the end of a page.
    static void Read(Visitor visitor, string page)
    {
        visitor.Run(() => ConsentPages.Open(page));
        visitor.Wait(.5);
        visitor.Photograph(page);
        // Jumps to the end, so a long text is covered by two pictures.
        visitor.Press(Key.End);
        visitor.Wait(.6);
        visitor.Photograph(page + "-end");
        visitor.Press("CloseReading");
    }

    // Every consent window in each of its languages.
    [Stop("terms-languages", 62)]
    static void Languages(Visitor visitor)
    {
        string[] windows = ["ConsentWorld", "ConsentKR_Portrait", "ConsentEU_Portrait", "ConsentTargetingAds", "ATTHelper"];
        foreach (var window in windows)
        {
            var made = visitor.Show(window)!;
            foreach (var language in VoskConsentCheatView.languages)
            {
                // The language is changed through the window's own manager, so the game's language
                // stays as it is.
                visitor.Run(() => made.Require<FindAndLocalizeAllText>().Manager.ChangeLanguage(language));
                visitor.Wait(.1);
                visitor.Photograph($"{window}-{language}");
            }
            // Removes the window before the next one is shown, or they would lie over each other.
            visitor.Run(made.Destroy);
        }
    }

    [Stop("help", 63)]
    static void Help(Visitor visitor)
    {
        visitor.InLobby(12);
        visitor.Rest();
        visitor.Press("Settings");
        visitor.Press("Help");
        visitor.Wait(.3);
        visitor.Photograph();
        // The first picture has no number, so these are 2, 3 and 4, one page further down each
        // time.
        for (var i = 2; i < 5; i++)
        {
            visitor.Press(Key.PageDown);
            visitor.Wait(.5);
            visitor.Photograph($"{i}");
        }
        visitor.Press(Key.End);
        visitor.Wait(.5);
        visitor.Press("CopyFacts");
        visitor.Photograph("copied");
        visitor.Press("CloseReading");
        visitor.Press("Close");
    }

    // The thirtieth level is won. Whatever the player answers, the next one comes.
    [Stop("rating", 65, "--pages")]
    static void Rating(Visitor visitor)
    {
        // With 29 levels won, the win below is the thirtieth, which brings the question.
        visitor.InLobby(29);
        visitor.Rest();
        visitor.Enter(30);
        visitor.Win(1);
        visitor.WaitFor(() => visitor.Find("Next") != null, 30);
        visitor.Wait(1);
        visitor.Press("Next");
        // The robot deals with whatever comes up on the way to the question.
        new Robot(visitor).Reach(nameof(HavingFunPopup));
        visitor.Photograph("fun");
        visitor.Press("Yes");
        visitor.UntilAt(nameof(RateUsPopup));
        visitor.Wait(.5);
        visitor.Photograph("rate");
        // Leaves without rating; the next level must be offered all the same.
        visitor.Press(Key.Escape);
        visitor.UntilAt("ReadyPopup");
        visitor.Wait(.5);
        visitor.Photograph("next");
    }

    [Stop("questions", 64)]
    static void Questions(Visitor visitor)
    {
        visitor.InLobby(30);
        visitor.Rest();
        // Shown by name, one at a time, and closed before the next.
        foreach (var popup in new[] { nameof(HavingFunPopup), nameof(RateUsPopup), nameof(GiveUsFeedbackPopup), nameof(CheckNetworkPopup) })
        {
            visitor.Run(() => PopupManager.Show(popup));
            visitor.Wait(.6);
            visitor.Photograph(popup);
            visitor.Press("Close");
        }
        visitor.Run(ChangeNamePopup.Show);
        visitor.Wait(.6);
        visitor.Photograph("name");
        // The game refuses this name, which leaves it in the field for the next steps.
        visitor.Type("Zoë");
        visitor.Press("OK", .5);
        visitor.Photograph("name-refused");
        visitor.Press("PlayerName");
        // Removes the three letters of the refused name; otherwise the new one would be added to
        // them.
        for (var i = 0; i < 3; i++) visitor.Press(Key.Backspace);
        visitor.Type("Wren");
        visitor.Press("OK");
        visitor.Photograph("name-confirm");
        visitor.Press("Confirm", 2);
    }
}
