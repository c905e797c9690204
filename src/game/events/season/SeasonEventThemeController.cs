using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Season;

/// <summary>Names of the pictures of which each event has its own.</summary>
public static class Defines
{
    public const string LOGO = "logo";
    public const string BACKGROUND = "bg";
    public const string EVENT_BANNER = "icon_event";
    public const string BUNDLE_BANNER = "icon_bundle";
    public const string ICON = "icon";
    public const string TITLE_DECO = "deco_title";
    public const string NOTENOUGHPOPUP_BG = "bg_popup_notenough";
    public const string NOTENOUGHPOPUP_GOODS = "img_popup_notenough";
    public const string ICON_JIGSAW = "icon_jigsaw";
    public const string INFO_POPUP_PART_2 = "img_info_2";
    public const string INFO_POPUP_PART_4 = "img_info_4";
    public const string OPENING_POPUPOP_BG = "bg_popup_splash";
    public const string STORE_ITEM_FRAME = "bg_item_store";
    public const string STORE_BUNDLE_FRAME = "bg_bundle_store";
    public const string STORE_BUNDLE_ICON = "img_bundle_store";
    public const string BUNDLE_POPUP_ICON = "img_popup_bundle";
    public const string BUNDLE_POPUP_FRAME = "bg_popup_bundle";
    public const string SERIAL_ITEM_FRAME = "bg_item_serial";
    public const string SERIAL_ITEM_TITLE = "bg_title_serial";
    public const string SERIAL_ITEM_ICON_1 = "img_serial_1";
    public const string SERIAL_ITEM_ICON_2 = "img_serial_2";
    public const string SERIAL_ITEM_ICON_3 = "img_serial_3";

    /// <summary>Glint's clothes, what drifts over the moor, and the puzzle's picture: finished, still dark, and for the piece on offer.</summary>
    public const string GLINT = "glint-dress", DRIFT = "drift", PUZZLE = "puzzle", PUZZLE_DUSK = "puzzle-dusk";
    public const string PUZZLE_OFFER = "puzzle-offer";
}

/// <summary>Finds an event's pictures in its atlases.</summary>
public sealed class SeasonEventThemeController
{
    SpriteAtlas[] atlasList = [];

    public void Init(SeasonEventData data) => LoadSpriteAtlas([.. data.AtlasArray.Select(static a => new SpriteAtlas(a))]);
    public void LoadSpriteAtlas(SpriteAtlas[] atlases) => atlasList = [.. atlases];

    public bool TryGetSprite(string name, out Sprite? sprite)
    {
        sprite = null;
        foreach (var atlas in atlasList)
            if ((sprite = atlas.GetSprite(name)) != null) return true;
        if (atlasList.Length > 0) Debugger.Warning("No Sprite in Atlas List");
        return false;
    }

    public Sprite? Get(string name) => TryGetSprite(name, out var sprite) ? sprite : null;

    /// <summary>The name of the event's picture or, if the event has none, of the game's own.</summary>
    public string NameOf(string name) => Get(name)?.Name ?? name;
}
