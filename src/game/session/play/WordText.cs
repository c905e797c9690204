using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Play;

/// <summary>A word over the board.</summary>
public sealed class WordText : Recycler
{
    public enum WORD_TYPE { CLEAR, SHUFFLE }

    const float Seconds = 1.4f;

    public required DancingWord image { get; init; }

    [Template("WordText")]
    static SceneObject Layout() =>
        new Element { Children = [new DancingWord("", TextStyle.Praise.At(84)).Into(out var word)] }.With(new WordText { image = word });

    public void ShowWord(WORD_TYPE wordType)
    {
        if (wordType == WORD_TYPE.SHUFFLE) Say("Shuffle!");
        else Platform.Debugger.Assert(false, "Unknown Word Type!!");
    }

    public void Say(string word)
    {
        image.Text = word;
        ShowEffect();
    }

    public void ShowEffect()
    {
        image.Play(Seconds);
        TweenVerbs.Later(Seconds, () => Pool.Abandon(Object), this);
    }

    /// <summary>The word may be released early, when another one takes its place. Then the timer has to stop.</summary>
    public override void Release()
    {
        Tweens.Current.KillTarget(this);
        base.Release();
    }

    public override void Reset()
    {
        base.Reset();
        Object.Position = default;
    }
}
