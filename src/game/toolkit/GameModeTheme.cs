using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>The kind of level being played.</summary>
public enum GameMode { Default, Challenge, Master }

/// <summary>Something that looks different for each kind of level.</summary>
public interface IGameModeToggler
{
    void Apply();
}

/// <summary>Knows the kind of level and how hard it is. When that changes, it lets all togglers adapt their images and texts.</summary>
public sealed class GameModeImageToggleHandler : Singleton<GameModeImageToggleHandler>
{
    readonly List<IGameModeToggler> togglerList = [];

    public GameMode TargetGameMode { get; set => Change(ref field, value); }
    public bool IsHardLevel { get; set => Change(ref field, value); }
    public bool IsSuperHardLevel { get; set => Change(ref field, value); }

    /// <summary>Events have no hard levels of their own: the flags stay as they were.</summary>
    public static void SetToggle(GameMode mode, bool isHardLevel, bool isSuperHardLevel)
    {
        var handler = Instance;
        handler.TargetGameMode = mode;
        if (mode != GameMode.Default) return;
        handler.IsHardLevel = isHardLevel;
        handler.IsSuperHardLevel = isSuperHardLevel;
    }

    public void AddToggler(IGameModeToggler toggler) => togglerList.Add(toggler);
    public void RemoveToggler(IGameModeToggler toggler) => togglerList.Remove(toggler);

    void Change<T>(ref T field, T value)
    {
        field = value;
        foreach (var toggler in togglerList.ToArray()) toggler.Apply();
    }
}

/// <summary>An image that changes with the kind of level.</summary>
public sealed class GameModeImageToggler : Component, IGameModeToggler
{
    public Image? targetImage { get; init; }
    public string? normalSprite { get; init; }
    public string? hardSprite { get; init; }
    public string? superHardSprite { get; init; }

    /// <summary>Whether the image is hidden if it has no picture of its own for this kind of level.</summary>
    public bool shouldToggle { get; init; }
    public Dictionary<GameMode, string> gameModeSprites { get; init; } = [];

    protected override void OnWake() => GameModeImageToggleHandler.Instance.AddToggler(this);
    protected override void OnEnable() => Apply();
    protected override void OnDestroy() => GameModeImageToggleHandler.Instance.RemoveToggler(this);

    public void Apply()
    {
        if (!targetImage.Exists()) return;
        var (sprite, shown) = Choose(GameModeImageToggleHandler.Instance);
        targetImage.Sprite = sprite == null ? null : Sprites.Find(sprite);
        if (shouldToggle) targetImage.Active = shown;
    }

    (string?, bool) Choose(GameModeImageToggleHandler now)
    {
        if (now.TargetGameMode != GameMode.Default)
            return gameModeSprites.TryGetValue(now.TargetGameMode, out var own) ? (own, true) : (normalSprite, false);
        var sprite = now.IsSuperHardLevel ? superHardSprite : now.IsHardLevel ? hardSprite : normalSprite;
        return (sprite, now.IsHardLevel && hardSprite != null || now.IsSuperHardLevel && superHardSprite != null);
    }
}

/// <summary>A text whose colour changes with the kind of level.</summary>
public sealed class GameModeTextColorToggler : Component, IGameModeToggler
{
    public Label? text { get; init; }
    public Color defaultColor { get; init; } = Color.White;
    public Dictionary<GameMode, Color> gameModeColors { get; init; } = [];

    protected override void OnWake() => GameModeImageToggleHandler.Instance.AddToggler(this);
    protected override void OnEnable() => Apply();
    protected override void OnDestroy() => GameModeImageToggleHandler.Instance.RemoveToggler(this);

    public void Apply()
    {
        if (text.Exists()) text.Tint = gameModeColors.GetValueOrDefault(GameModeImageToggleHandler.Instance.TargetGameMode, defaultColor);
    }
}
