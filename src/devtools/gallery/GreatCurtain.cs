using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>A curtain that closes over the game or the gallery, and opens again when the other one is ready.</summary>
public sealed class GreatCurtain : Component, IChangeScene
{
    const float Wide = 1160, Seam = 12;
    const double Rises = .7;

    readonly Image left = Half(), right = Half();
    readonly Glint glint = new(150) { Opacity = 0 };
    Action? closed;

    // One half of the curtain. Two more pieces above and below it are for windows higher than the stage.
    static Image Half()
    {
        Image Cloth(float y) => new("theatre-curtain") { Y = y, TakesTouch = false };
        return Cloth(0).Holding(Cloth(Camera.Stage.Y), Cloth(-Camera.Stage.Y));
    }

    // The back key would change what lies behind the curtain while it falls asleep.
    protected override void OnWake() => EscapeButtonHandler.Instance.Lock();
    protected override void OnDestroy() => EscapeButtonHandler.Instance.Unlock();

    /// <summary>Whether the curtain closes or opens at the moment.</summary>
    public static bool IsMoving => World.Current.Root.Find(nameof(GreatCurtain)) != null;

    /// <summary>Changes to another scene. `closed` is called when the curtain covers everything.</summary>
    public static void Change(string scene, Action? closed)
    {
        if (IsMoving) return;
        var curtain = new GreatCurtain { closed = closed };
        curtain.right.Scale = new(-1, 1);
        World.Current.Add(new Canvas
        {
            Survives = true, Camera = Member.Seen(1500), Name = nameof(GreatCurtain),
            Children = [new Element { Width = Screen.Widest, Height = 2000, TakesTouch = true }, curtain.left, curtain.right, curtain.glint],
        }.With(curtain));
        curtain.Draw(0);
        Flow.Run(() => SceneSwitcher.Change(scene, curtain));
    }

    // Places both halves: beside the window, however wide that is, if `part` is 0, and in its middle if it's 1.
    void Draw(float part)
    {
        var away = Wide / 2 - Seam + (1 - part) * (Screen.Current.Size.X / 2 + 2 * Seam);
        (left.AnchoredPosition, right.AnchoredPosition) = (new(-away, 0), new(away, 0));
        glint.Opacity = Math.Clamp(part * 5 - 4, 0, 1);
    }

    public void OnChangeSceneUpdate(float progress)
    {
        Draw(Eases.At(Ease.InOutSine, progress));
        if (progress < 1) return;
        closed?.Invoke();
        closed = null;
    }

    public void OnChangeSceneComplete()
    {
        TweenVerbs.Value(static () => 1, Draw, 0, Rises, Object).SetEase(Ease.InOutSine).OnComplete(Object.Destroy);
    }
}
