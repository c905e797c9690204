/*
 * Asks at certain levels whether the player likes the game, and follows up by the answer; a notice
 * about the network is here as well. CheckHavingFunPopup is the way in: it tests IsDue, awaits the
 * first question, and then opens RateUsPopup or GiveUsFeedbackPopup. Those two share the layout of
 * FriendlyQuestion and store a key once the player agrees, and either key ends the questions for
 * good.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Consent.Support;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Consent.Popups;

/// <summary>A question with two answers. Closing the popup means "no".</summary>
public abstract class FriendlyQuestion<TSelf>(string title, GlintMood mood, string question, string yes, string no)
    : Popup<TSelf, bool> where TSelf : FriendlyQuestion<TSelf>
{
    public override SceneObject Tree() => Page(500, 440, new Ribbon(title), true,
        new Glint(150) { Top = 58, Mood = mood },
        new Label(question, TextStyle.Body.At(26)) { Top = 222, Width = 430, Wraps = true },
        new Row
        {
            Bottom = 34, Spacing = 16,
            Children =
            [
                new Button(no, ButtonStyle.Secondary) { Width = 212, Height = 86, Name = "No", Clicked = OnClickClose },
                new Button(yes) { Width = 212, Height = 86, Name = "Yes", Clicked = OnClickYes },
            ],
        });

    void OnClickYes()
    {
        // Runs before the answer is given, so the key is already stored when the awaiting caller
        // goes on.
        Agreed();
        Answer(true);
    }

    /// <summary>
    /// Stays empty for HavingFunPopup, whose answer is handled by CheckHavingFunPopup.
    /// </summary>
    protected virtual void Agreed() { }

    protected static void Remember(string key)
    {
        Preferences.SetInt(key, 1);
        // Flushed at once, as the player may just be leaving for the store or the support page.
        Preferences.Flush();
    }
}

/// <summary>
/// Asks now and then whether the game is fun. A "yes" leads to the store's rating, a "no" to the support.
/// Without pages for both, it's never asked.
/// </summary>
public sealed class HavingFunPopup()
    : FriendlyQuestion<HavingFunPopup>("A question", GlintMood.Calm, "Do you enjoy Glintmoor?", "Love it!", "Not really")
{
    const int First = 30, Every = 50;

    /// <summary>
    /// Due at levels 30, 50, 100, 150 and so on. Level 0 needs its own test, since 0 % 50 is 0 as
    /// well.
    /// </summary>
    public static bool IsDue(int globalLevelIndex) =>
        (globalLevelIndex == First || globalLevelIndex > 0 && globalLevelIndex % Every == 0)
        && !Preferences.HasKey(RateUsPopup.Key)
        && !Preferences.HasKey(GiveUsFeedbackPopup.Key)
        && ServiceSettings.Get("store_page") != null
        && ServiceSettings.Get("support_page") != null;

    /// <summary>Asks the question if it's due. Returns whether the player was asked.</summary>
    public static async Task<bool> CheckHavingFunPopup(int globalLevelIndex)
    {
        if (!IsDue(globalLevelIndex)) return false;
        // The answer to the second question isn't needed here, as Agreed has acted on it. A "No,
        // thanks" stores no key, so the first question returns at the next due level.
        _ = await (await Ask() ? RateUsPopup.Ask() : GiveUsFeedbackPopup.Ask());
        return true;
    }
}

/// <summary>
/// Follows a "Love it!" and opens the store for a review if the player agrees.
/// </summary>
public sealed class RateUsPopup()
    : FriendlyQuestion<RateUsPopup>("Thank you!", GlintMood.Happy, "Would you rate Glintmoor?", "Rate it", "No, thanks")
{
    internal const string Key = "RateUs";

    protected override void Agreed()
    {
        Harrowby.OpenStore(isReview: true);
        Remember(Key);
    }
}

/// <summary>
/// Follows a "Not really", and also a first question that was closed. Agreeing leads to the contact
/// page through Help.
/// </summary>
public sealed class GiveUsFeedbackPopup()
    : FriendlyQuestion<GiveUsFeedbackPopup>("Oh!", GlintMood.Worried, "Would you tell us what we could do better?", "Write to us", "No, thanks")
{
    internal const string Key = "GiveUsFeedback";

    protected override void Agreed()
    {
        Help.ShowContact();
        Remember(Key);
    }
}

/// <summary>Tells the player that the network can't be reached.</summary>
public sealed class CheckNetworkPopup : Popup<CheckNetworkPopup>
{
    protected override string EnterSound => "";
    /// <summary>
    /// Left empty so that nothing the base class may do at this point happens for this popup.
    /// </summary>
    public override void OnWillLeave() { }

    public override SceneObject Tree() => Page(500, 400, new Ribbon("No network"), true,
        new Glint(130) { Top = 58, Mood = GlintMood.Worried },
        new Label("The network can't be reached. Please check your connection and try again.", TextStyle.Body.At(23))
        {
            Top = 196, Width = 420, Wraps = true,
        },
        new Button("OK") { Bottom = 32, Width = 220, Height = 84, Name = "OK", Clicked = OnClickClose });
}
