/*
 * Prepares one home folder in which the prizes wait, and claims them once undisturbed in a copy to
 * learn what the player should own. Each parallel worker then takes its own copy and disturbs the
 * claims, either by killing a game process or by losing answers inside this one. Finish opens the
 * same copy again, claims what is left and lists the player's goods, which must equal the
 * undisturbed list. Look has to run before ClaimAll in each game, because the claims use the state
 * that it fetches.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service.Screens;
using Glintmoor.Services.Stars;
using Glintmoor.Whole;
using TeamDBController = Glintmoor.Game.Teams.Service.TeamDBController;

namespace Glintmoor.Stress;

/// <summary>
/// Boat race, star race and team chest are over, and four prizes wait. Real games are killed just when they claim them, in others the
/// services' answers get lost. However it went: the next game has each prize exactly once.
/// </summary>
public static class Claims
{
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(120);

    static VantleChestManager chest => VantleChestManager.Instance;

    public static Outcome Run(int count, int atOnce)
    {
        var problems = new ConcurrentBag<string>();
        var home = Directory.CreateTempSubdirectory("glintmoor-claims").FullName;
        Prepare(home);
        var trial = Copy(home);
        // The undisturbed run gives the measure for the others, and shows that Prepare really left
        // all prizes open. With fewer open, the kills would test less than they claim.
        var (open, expected) = Finish(trial);
        Directory.Delete(trial, true);
        if (open != Prizes) return new("", [$"{open} prizes wait, not {Prizes}"]);
        var given = new int[Prizes + 1];
        // Even numbers are kills and odd ones are games with lost answers, so a count of 5 gives
        // the numbers 0 to 9, five of each.
        Parallel.For(0, count * 2, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Copy(home);
            // An even number whose kill went well fails both conditions, and goes straight on to
            // Finish.
            if (number % 2 == 0 && !Kill(folder, number)) problems.Add($"claim {number}: the game doesn't get there");
            else if (number % 2 == 1) ClaimUnheard(folder, number);
            var (waited, found) = Finish(folder);
            // Counts by the prizes that were already claimed when the game came back: if 3 of 4
            // still waited, given[1] grows. The clamp keeps the index within the array.
            Interlocked.Increment(ref given[Math.Clamp(Prizes - waited, 0, Prizes)]);
            // A lost prize and one given twice both change the counts, so comparing the whole list
            // finds either.
            if (found != expected) problems.Add($"claim {number}: {found} instead of {expected}");
            Directory.Delete(folder, true);
        });
        Directory.Delete(home, true);
        return new(
            $"{count} kills and {count} games with lost answers; so many had none, one … all four of their prizes by then: "
                + $"{string.Join(' ', given)}; {problems.Count} problems",
            [.. problems]);
    }

    const int Prizes = 4;

    static string Copy(string home)
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-claim").FullName;
        Choices.Copy(home, folder);
        return folder;
    }

    // Opens the player's game with services on the same machine, and with its clock moved by `past`.
    static WholeGame Open(string folder, TimeSpan past = default)
    {
        // A negative `past` sets the clock back. The date is written in UTC, without an offset.
        var game = new WholeGame
        {
            Folder = folder,
            IsOnline = true,
            HasServicesAtHome = true,
            Arguments = $"--date={DateTime.UtcNow + past:s}",
        }.Open();
        // The team data is waited for only if the player has cleared levels; a fresh player gets
        // through without it.
        game.Until(static () => FennickHelper.IsSyncInitialized
            && (TeamDBController.Instance.IsKnown || VantleCustom.ClearedLevels == 0));
        return game;
    }

    // Claims all prizes, while every third answer gets lost.
    static void ClaimUnheard(string folder, int seed)
    {
        using var game = Open(folder);
        // Asked while answers still arrive, since ClaimAll needs the race data to be there.
        game.Await(Look);
        var chance = new Random(seed);
        // Random isn't made for use by several threads at once, and answers may arrive on
        // different ones, hence the lock.
        game.LoseAnswers(_ => { lock (chance) return chance.Next(3) == 0; });
        game.Await(ClaimAll);
        game.LoseAnswers(static _ => false);
        game.Close();
    }

    // Plays shortly before the end of the last star race, so that it's over now.
    static void Prepare(string folder)
    {
        // Three hours before the end of the previous race, as a distance from now: if that race
        // ended 5 hours ago, this is minus 8 hours.
        var past = new Rush(Rush.At(DateTimeOffset.UtcNow).Number - 1).End.AddHours(-3) - DateTimeOffset.UtcNow;
        // The levels are cleared in a game of their own, so that the next Open finds them and also
        // waits for the team data, which the steps below use.
        using (var game = Open(folder, past))
        {
            DataManager.FixMissingClearedLevels(30);
            game.Close();
        }
        using (var game = Open(folder, past))
        {
            game.Await(static () => KeldorRaceHelper.JoinAsync());
            for (var i = 0; i < 15; i++) game.Await(static () => KeldorRaceHelper.SubmitAsync());
            for (var i = 0; i < 60; i++)
                game.Await(static () => CommonAPI.RequestClearStage(UserIdManager.Instance.GetCurrentUserId()!, 30, 31, 3));
            game.Await(static () => TeamDBController.Instance.ChangeNameAsync("Robin"));
            game.Await(static () => TeamDBController.Instance.CreateMyTeamAsync("Night Owls", "", 3, 0, true));
            // The goal and the event's id are read from the chest below, so it must be fresh, and
            // the team must exist by then.
            game.Await(static () => chest.RefreshAsync());
            // Fills the chest up to its largest goal in parts of at most 900: a goal of 2000 is
            // sent as 900, 900 and 200.
            for (var top = chest.Progress.LargestGoalCount(); top > 0; top -= 900)
            {
                var (team, trophies) = (TeamDBController.Instance.MyData.TeamId, Math.Min(top, 900));
                var part = new QarnVantleChestDataConverter.UpdatePointRequest(chest.State.EventId, team, trophies);
                game.Await(() => QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, part));
            }
            game.Close();
        }
    }

    /// <summary>Asks the services how everything stands. Returns how many prizes wait.</summary>
    public static async Task<int> Look()
    {
        await KeldorRaceHelper.GetKeldorRaceDataAsync(true);
        await StarRace.ReadyAsync(true, true, false);
        await chest.RefreshAsync();
        // Each kind of prize adds one, so the sum can't be more than `Prizes`. IsKnown is asked
        // first because the chest's progress is read only after it.
        return (KeldorRaceHelper.HasReward() ? 1 : 0)
            + (StarRace.IsRewardable ? 1 : 0)
            + (chest.IsKnown && chest.Progress.PublicRewards![0].CanClaim ? 1 : 0)
            + (chest.IsPlaceRewardable ? 1 : 0);
    }

    public static async Task<bool> ClaimAll()
    {
        // The claims start without waiting for each other, so a kill or a lost answer can hit
        // several at once. What they achieved is learned from Look, not from the result.
        await Task.WhenAll(
            KeldorRaceHelper.ClaimAsync(KeldorRaceHelper.KeldorRaceData!),
            StarRace.ClaimAsync(),
            chest.ClaimBoxAsync(0),
            chest.ClaimPlaceAsync());
        return true;
    }

    // Claims what still waits, several times, as the chest takes one claim after the
    // other. Returns how many prizes were waiting, and what the player has in the end.
    static (int, string) Finish(string folder)
    {
        using var game = Open(folder);
        var waited = game.Await(Look);
        // Stops as soon as nothing waits, and after four rounds at the latest. A prize that still
        // resists then is missing from the list, and Run reports it.
        for (var i = 0; i < 4 && game.Await(Look) > 0; i++) game.Await(ClaimAll);
        var owned = string.Join(' ', Goods.All.Select(static g => $"{g.Id}:{Wallet.GetItemCount(g.Id)}"));
        game.Close();
        return (waited, owned);
    }

    static bool Kill(string folder, int number)
    {
        using var claiming = new ManualResetEventSlim();
        var start = new ProcessStartInfo("dotnet", [typeof(Claims).Assembly.Location, "claim", folder]) { RedirectStandardOutput = true };
        using var game = Process.Start(start)!;
        game.OutputDataReceived += (_, line) => { if (line.Data?.StartsWith("claiming") == true) claiming.Set(); };
        game.BeginOutputReadLine();
        var isThere = claiming.Wait(longestStart);
        // The delay of 0 to 119 milliseconds lets the kills fall before, between and after the
        // answers to the claims.
        Thread.Sleep(new Random(number).Next(120));
        game.Kill();
        game.WaitForExit();
        return isThere;
    }
}
