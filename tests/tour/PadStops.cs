/*
 * Tours the developers' pad in the lobby and in a level, and on demand tries all its shortcuts.
 * Both stops begin with InLobby, which returns only when the pad and the hot key view exist.
 * Holding the secondary button opens the pad. Shortcuts takes button names from Names and hands
 * them to Press, which opens the pad again if needed, because a shortcut may have closed it or
 * changed the page.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools.CheatPad;

namespace Glintmoor.Tour;

/// <summary>The developers' pad, its hot keys, and its panels.</summary>
static class PadStops
{
    [Stop("pad", 92, "--developer")]
    static void Pad(Visitor visitor)
    {
        InLobby(visitor, 30);
        visitor.Hold(Input.SecondaryButton, .6);
        visitor.Photograph();
        var tabs = visitor.Run(static () => CheatPadManager.Instance.CheatPadObject!.Object
            .GetAllInChildren<CheatPadTabView>()
            .Select(static t => t.Object.Name)
            .ToArray());
        // The first tab is left out, as the picture above was taken with the pad just opened.
        foreach (var tab in tabs.Skip(1))
        {
            visitor.Press(tab);
            // Drops the last three letters and lowers the rest, so CheatTab is saved as "cheat".
            // This relies on each tab's name ending in Tab.
            visitor.Photograph(tab[..^"Tab".Length].ToLowerInvariant());
        }
        visitor.Press("ClosePad");
        visitor.Press(Key.RightBracket);
        visitor.Press(Key.F1);
        visitor.Wait(.5);
        visitor.Photograph("keys");
        visitor.Press(Key.F1);
        visitor.Press(Key.LeftBracket);
        visitor.Wait(.2);
        visitor.Press("Settings");
        visitor.Press("Developers");
        visitor.Wait(.5);
        visitor.Photograph("settings");
        visitor.Press("LevelNumber");
        visitor.Type("17");
        visitor.Press("LevelGo");
        new Robot(visitor).Reach("ReadyPopup");
        visitor.Photograph("ready");
        visitor.Press("Play");
        new Robot(visitor).WaitForBoard();
        visitor.Photograph("level");
        visitor.Hold(Input.SecondaryButton, .6);
        visitor.Press("CheatTab");
        visitor.Photograph("level-pad");
        visitor.Press("GalleryTab");
        visitor.Press("GalleryMotion");
        visitor.Wait(3);
        visitor.Photograph("to-gallery");
        visitor.Run(Game.Devtools.Gallery.Theatre.Leave);
        visitor.Wait(3);
        visitor.Press("Clear2");
        new Robot(visitor).Reach("ClearPopup");
        visitor.Wait(2);
        visitor.Photograph("cleared");
    }

    // Presses every shortcut of the pad, and shows what the developer sees then.
    [Stop("pad-shortcuts", 93, "--developer", OnDemand = true)]
    static void Shortcuts(Visitor visitor)
    {
        InLobby(visitor, 30);
        foreach (var name in Names(visitor))
        {
            Press(visitor, name);
            // Makes the button's name fit for a file: "Skip level?" becomes "Skip-level".
            visitor.Photograph(name.Trim().Replace(' ', '-').Replace("?", ""));
            visitor.Wait(3);
            // A shortcut that stays in the lobby is done here. One that leads to another page gets
            // the rest of the round: all shortcuts are pressed there too, then LevelPage is
            // brought back for the next name.
            if (visitor.Run(static () => PageManager.CurrentPage is LevelPage)) continue;
            visitor.Run(static () => CheatPadManager.Instance.CloseCheatPad());
            // Names is asked again on the new page, while the outer loop keeps the list it read in
            // the lobby.
            foreach (var other in Names(visitor)) Press(visitor, other);
            visitor.Photograph("page");
            visitor.Run(static () =>
            {
                CheatPadManager.Instance.CloseCheatPad();
                PageManager.Change("LevelPage");
            });
            visitor.Wait(2);
        }
    }

    static string[] Names(Visitor visitor) =>
        visitor.Run(static () => CheatManager.Instance.GetCheatInfos().Select(static i => i.attribute.ButtonName).ToArray());

    static void Press(Visitor visitor, string shortcut)
    {
        if (!visitor.Run(static () => CheatPadManager.Instance.IsActive())) visitor.Hold(Input.SecondaryButton, .6);
        visitor.Run(() =>
        {
            var (button, list) = (visitor.Find(shortcut)!, (ScrollView)visitor.Find("Cheats")!);
            // Scrolls by the distance between the tops of list and button, less 100 to keep the
            // button clear of the edge. With an offset of 0, a list top of 900 and a button top of
            // 300 it goes to 500. The 0 at the end leaves no glide to wait for.
            list.ScrollTo(new(0, list.Offset.Y + list.Bounds.Top - button.Bounds.Top - 100), 0);
        });
        visitor.Wait(.1);
        visitor.Press(shortcut);
        visitor.Wait(.3);
    }

    internal static void InLobby(Visitor visitor, int levels)
    {
        visitor.StartGame();
        visitor.UntilAt("LevelPage");
        // The lobby is already showing when the levels are marked as cleared, so LevelPage is
        // opened again below to be built with them.
        visitor.Run(() => DataManager.FixMissingClearedLevels(levels));
        // Pad reads CheatPadObject without a null check, so it has to exist before this method
        // returns.
        visitor.WaitFor(static () => CheatPadManager.Instance.CheatPadObject != null && HotKeyHelper.HotKeyView != null);
        visitor.Rest();
        visitor.Run(static () => PageManager.Change("LevelPage"));
        visitor.Wait(1);
        visitor.Rest();
    }
}
