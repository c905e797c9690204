/*
 * Puts the question with which it was opened to the developer and closes with the choice. `Enter`
 * copies the question into the label that `Tree` places above the two buttons, and each button
 * gives its answer. Neither of them answers `Stay`.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

public enum KeepChanges { Stay, Save, Drop }

/// <summary>Asked before a changed level makes way for another, or is written over what somebody else has changed.</summary>
public sealed class KeepChangesPopup : Popup<KeepChangesPopup, string, KeepChanges>
{
    /// <summary>
    /// Starts empty, as the question is known only on entering. Tags aren't read, so the question's
    /// text appears as written.
    /// </summary>
    readonly Label reason = new("", TextStyle.Body.At(24)) { Top = 78, Width = 440, Height = 64, Wraps = true, ReadsTags = false };

    protected override void Enter() => reason.Text = Question;

    public override SceneObject Tree() => Page(500, 300, new Ribbon("Save changes?"), true,
        reason,
        new Row
        {
            Bottom = 34, Spacing = 16,
            Children =
            [
                new Button("Drop", ButtonStyle.Danger)
                {
                    Width = 200, Height = 84, Name = "Drop",
                    Clicked = () => Answer(KeepChanges.Drop),
                },
                new Button("Save") { Width = 200, Height = 84, Name = "KeepThem", Clicked = () => Answer(KeepChanges.Save) },
            ],
        });
}
