/*
 * Two panels for the developers' pad, each building its element in `Tree` and filling it anew in
 * `OnEnter`. The bundle panel writes the local version at once and completes the line when the
 * download has ended. The database panel edits `PlayersTree.Path` through a text field and, after
 * a real change, shows a notice to restart the application.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Data;
using Glintmoor.Game.Data.Bundles;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>Which version of a bundle lies on this device, and which one the backend offers.</summary>
public sealed class AssetBundleDisplayer : Component, IDebugUI
{
    const float Patience = 3;

    readonly Label displayTextField = new("", TextStyle.Body.At(19)) { Width = 420, Height = 54, Wraps = true };

    public string assetBundleName { get; init; } = LevelDataLoader.Bundle;

    public Element Tree() => displayTextField.With(this);

    public void OnEnter() => Flow.Run(this, async () =>
    {
        var local = AssetBundleVersionHelper.GetUserVersion(assetBundleName);
        displayTextField.Text = $"{assetBundleName}, Local: {local}/ Remote: ...";
        var catalogue = await AssetBundleVersionHelper.DownloadVersionAsync(AssetBundleHelper.GetCurrentRuntimePlatformString(), Patience);
        // A null catalogue leaves `remote` null as well, and the line then ends in "no answer".
        var remote = catalogue?.GetHighestAvailableVersion(assetBundleName, Profile.IsEnableCheat);
        displayTextField.Text = $"{assetBundleName}, Local: {local}/ Remote: {remote?.ToString() ?? "no answer"}";
    });
}

/// <summary>A field to change the tree of the realtime services that this player uses.</summary>
public sealed class SelectDB : Component, IDebugUI
{
    const float Rise = 100, Stay = 5;

    readonly TextField inputField =
        new() { Left = 0, Width = 420, Height = 64, Placeholder = "Team database: everybody's", Name = "TeamDatabase" };
    Element target = null!;

    public Element Tree() => target = new Element { Width = 420, Height = 64, Children = [inputField] }.With(this);

    protected override void OnWake() => inputField.Ended = OnEndEdit;

    public void OnEnter() => inputField.Text = PlayersTree.Path;

    void OnEndEdit(string text, EditEnd why)
    {
        // Case doesn't count as a change: typing "TEAM" over "team" stores nothing, and `OnEnter`
        // puts the stored spelling back into the field.
        if (why == EditEnd.Escaped || string.Equals(text, PlayersTree.Path, StringComparison.OrdinalIgnoreCase))
        {
            OnEnter();
            return;
        }
        PlayersTree.Path = text;
        // The path is already set at this point, so when the pool yields no item only the notice
        // is missing.
        if (Pool.GetItem<UIVolidateText>(nameof(UIVolidateText), target) is not { } notice) return;
        notice.Object.Position = default;
        notice.Init("Restart Application", new Vector2(0, Rise), Stay);
    }
}
