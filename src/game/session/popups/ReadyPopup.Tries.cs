// No player gets here: every level of the game can be tried as often as one likes.
using Glintmoor.Engine;

namespace Glintmoor.Game.Session.Popups;

/// <summary>
/// The popup before a level that can only be tried so often: `timer` takes the place of the stars and tells when the next try comes.
/// When none is left, `more` takes the place of the boosters.
/// </summary>
partial class ReadyPopup
{
    TryTimer? timer;
    TryMore? more;

    void ShowTries(ILimitedTries tries)
    {
        if (timer == null)
        {
            starRoot.Active = false;
            Panel.Add(timer = new TryTimer { Top = 70 });
            Panel.Add(more = new TryMore { Top = 366, Wanted = type => Flow.Run(this, () => AskForMore(tries, type)) });
        }
        tries.UpdateTryTimer();
        tries.UpdateTryCount();
        timer.Show(tries, () => ShowTries(tries));
        more!.Show(tries);
        (boosters.Active, play.Enabled) = (!tries.IsOutOfTry, !tries.IsOutOfTry);
        heading.Text = tries.IsOutOfTry ? "No tries left!" : "Pick your boosters";
        play.Text = $"Play <size=36>(<size=60>{tries.CurrentTryCount}</size>/{tries.MaxTryCount})</size>";
    }

    async Task AskForMore(ILimitedTries tries, TryMoreType type)
    {
        await Once(() => tries.OnResetTryMoreAsync(type));
        ShowTries(tries);
    }
}
