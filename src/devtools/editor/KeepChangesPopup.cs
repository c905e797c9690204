using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

public enum KeepChanges { Stay, Save, Drop }

/// <summary>Asked before a changed level makes way for another.</summary>
public sealed class KeepChangesPopup : Popup<KeepChangesPopup, KeepChanges>
{
    public override SceneObject Tree() => Page(500, 300, new Ribbon("Save changes?"), true,
        new Label("This level isn't saved yet.", TextStyle.Body.At(24)) { Top = 92 },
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
