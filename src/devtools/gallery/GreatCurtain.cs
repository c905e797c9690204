using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;

namespace Glintmoor.Game.Devtools.Gallery;

/// Falls between the game and the gallery, and rises again when the other one stands.
public sealed class GreatCurtain : Component, IChangeScene
{
    const float Wide = 1160, Seam = 12;
    const double Rises = .7;

    readonly Image left = Half(), right = Half();
    readonly Glint glint = new(150) { Opacity = 0 };
    Action? closed;

    /// Windows higher than the stage see more of it.
    static Image Half()
    {
        Image Cloth(float y) => new("theatre-curtain") { Y = y, TakesTouch = false };
        return Cloth(0).Holding(Cloth(Camera.Stage.Y), Cloth(-Camera.Stage.Y));
    }

    /// It falls or rises at the moment.
    public static bool IsMoving => World.Current.Root.Find(nameof(GreatCurtain)) != null;

    /// The action comes when nothing else is seen any more.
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

    /// From beside the window, however wide that is, to its middle.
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
