namespace Glintmoor.Engine.Ui;

/// Something that stands in front of everything and isn't one of the game's popups: a question, a page to read. Until it goes the keys
/// are its own. No click counts while it comes or goes: it would be the second one of a double click on what has stood there before.
public abstract class Dialog : Component
{
    const double Changes = .3;
    const int InFront = 40000;

    protected override void OnEnable()
    {
        TextField.BlurAny();
        Input.Current.Claim(this);
        LeaveOutClicks();
    }

    protected override void OnDisable()
    {
        Input.Current.Release(this);
        if (World.Root.IsActive) LeaveOutClicks();
    }

    protected override void OnUpdate()
    {
        if (Input.Current.HasKeys(this) && Input.Current.IsKeyUp(Key.Escape)) Leave();
    }

    /// What Escape does: the player's way out.
    protected abstract void Leave();

    static void LeaveOutClicks()
    {
        var shield = new Canvas
        {
            Name = "Shield", Layer = SortingLayer.Popup, Order = InFront, Survives = true,
            Children = [new Shade { Tint = Color.Clear }],
        };
        World.Current.Add(shield);
        TweenVerbs.Later(Changes, shield.Destroy, shield);
    }
}
