// No player gets here: every level of the game can be tried as often as one likes.
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Session.Popups;

public enum TryMoreType { Coin, VideoAds }

/// <summary>An event whose levels can be tried only so often. Tries come back with time, for coins and for videos.</summary>
public interface ILimitedTries
{
    bool IsRecovering { get; }

    /// <summary>When the next try comes, in the player's local time.</summary>
    DateTime RecoverCompleteTime { get; }
    bool IsOutOfTry { get; }
    int CurrentTryCount { get; }
    int MaxTryCount { get; }

    /// <summary>How many coins it costs to get all tries back.</summary>
    int CurrentTryCost { get; }
    bool CanAdvertisementTryMore { get; }

    void UpdateTryTimer();
    void UpdateTryCount();
    Task OnResetTryMoreAsync(TryMoreType type);
}

/// <summary>A level that can only be tried so often.</summary>
public sealed record LimitedChoice(Theme Theme, Level Level, GameMode Mode, ILimitedTries Tries) : LevelChoice(Theme, Level, Mode);

/// <summary>The line below the ribbon that tells when the next try comes.</summary>
public sealed class TryTimer : Element
{
    readonly Label text = new("", TextStyle.Label.At(22));
    readonly Countdown time = new(TextStyle.Number.At(26)) { HasSeconds = true };

    public TryTimer()
    {
        (Width, Height) = (360, 56);
        Add(new Image("name-plate") { Stretch = true, TakesTouch = false });
        Add(new Row { Stretch = true, Spacing = 12, Children = [text, time] });
    }

    public void Show(ILimitedTries tries, Action came)
    {
        time.Active = tries.IsRecovering;
        text.Text = tries.IsRecovering ? "Next try in" : "All tries are ready";
        time.Finished = came;
        time.Show(tries.IsRecovering ? () => tries.RecoverCompleteTime - DatePrefsUtils.GetStandardTime() : null);
    }
}

/// <summary>Shown when no try is left. Offers all of them for coins, or one for a video.</summary>
public sealed class TryMore : Element
{
    readonly Button coins = new("", ButtonStyle.Secondary, "coin01") { Width = 196, Height = 84, Name = "TriesForCoins" };
    readonly VideoButton video = new("+1", nameof(TryMore)) { Width = 196, Height = 84, Name = "TryForVideo" };
    readonly Label all = new("", TextStyle.Heading.At(22));

    public TryMore()
    {
        (Width, Height, Active) = (440, 156, false);
        Add(new Row
        {
            Stretch = true, Spacing = 16,
            Children = [Offer(all, coins), Offer(new Label("One more", TextStyle.Heading.At(22)), video)],
        });
    }

    static Element Offer(Label text, Button button)
    {
        (text.Top, button.Bottom) = (16, 14);
        return new Card { Width = 212, Height = 148, Children = [text, button] };
    }

    public Action<TryMoreType> Wanted
    {
        set => (coins.Clicked, video.Watch) = (() => value(TryMoreType.Coin), () => value(TryMoreType.VideoAds));
    }

    public void Show(ILimitedTries tries)
    {
        Active = tries.IsOutOfTry;
        (all.Text, coins.Text, video.Enabled) =
            ($"All {tries.MaxTryCount}", tries.CurrentTryCost.ToString(), tries.CanAdvertisementTryMore);
        video.Refresh();
    }
}
