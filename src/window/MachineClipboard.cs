/*
 * Connects the engine's Clipboard to the system's: Connect sets its Write and Read delegates,
 * which call SDL directly.
 */
using System.Runtime.InteropServices;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Window;

/// <summary>Copied texts, shared with the player's other programs.</summary>
static unsafe partial class MachineClipboard
{
    const string Sdl = "SDL2";

    [LibraryImport(Sdl, StringMarshalling = StringMarshalling.Utf8)] private static partial int SDL_SetClipboardText(string text);
    [LibraryImport(Sdl)] private static partial byte* SDL_GetClipboardText();
    [LibraryImport(Sdl)] private static partial void SDL_free(void* memory);

    public static void Connect(World world)
    {
        var clipboard = world.Get<Clipboard>();
        clipboard.Write = static text => _ = SDL_SetClipboardText(text);
        clipboard.Read = Read;
    }

    static string Read()
    {
        var text = SDL_GetClipboardText();
        // SDL hands over a copy that the caller must free, even if the conversion throws. A null
        // pointer becomes an empty text.
        try { return Marshal.PtrToStringUTF8((nint)text) ?? ""; }
        finally { SDL_free(text); }
    }
}
