/*
 * Plays whole games to check what becomes of a player's account when a login fails, when the
 * account is deleted, when it still lies in the preferences and when its sign-in provider is gone.
 * A test opens a game, waits with `Until` or `UntilAt` for a state, changes something and compares
 * what the game holds after another start. Where two games share an account they take turns: one
 * is closed before the other opens.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Account;

public sealed class AccountTests : IDisposable
{
    readonly GlintmoorServices services = new();

    public void Dispose() => services.Dispose();

    // One of several players on the same services.
    WholeGame Make(string arguments = "") => new() { IsOnline = true, Services = services, Arguments = arguments };

    /// <summary>Whatever the account service does, the player plays on, and the next start finds the account again.</summary>
    [Theory]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Lost)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Failed)]
    [InlineData(Fault.Expired)]
    public void A_login_that_fails_costs_nothing(Fault fault)
    {
        using var game = Make().Open();
        game.Until(static () => TorvaneHelper.IsReady);
        var id = TorvaneHelper.UserId;
        game.Close();
        // Queued while the game is closed: the first run has got its account undisturbed, and the
        // login of the next start meets the fault.
        services.Faults.Next(fault, "/torvane");
        game.Open();
        game.UntilAt("PlayPage");
        // `IsReady` would be the wrong thing to wait for, since the failed login ends in
        // `Disconnected`; this waits for the end of the attempt.
        game.Until(static () => TorvaneHelper.IsInitFinished);
        Assert.Equal(LoginState.Disconnected, TorvaneHelper.CurrentState);
        Assert.False(TorvaneHelper.WaitReady().Result);
        Assert.Empty(game.Errors);
        game.Restart();
        game.Until(static () => TorvaneHelper.IsReady);
        Assert.Equal(id, TorvaneHelper.UserId);
    }

    /// <summary>
    /// Ada links the account to "Wren" first, so only Bo, who comes second with the same name, is
    /// asked which save to keep. By taking the server's he gives up his 1 level for her 3.
    /// </summary>
    [Fact]
    public void Who_deletes_the_account_that_two_games_share_ends_both()
    {
        using WholeGame ada = Make("--sign-in"), bo = Make("--sign-in");
        foreach (var game in new[] { ada, bo })
        {
            game.Open();
            game.Until(static () => FennickHelper.IsSyncInitialized);
            DataManager.FixMissingClearedLevels(game == ada ? 3 : 1);
            PageManager.Change(nameof(LevelPage));
            CloudSaveTests.SignIn(game, "Wren");
            if (game == bo) game.Press("SyncServer");
            game.Press("OK");
            game.Close();
        }
        ada.Open();
        ada.Until(static () => FennickHelper.IsSyncInitialized && IsAt(nameof(LevelPage)));
        Assert.Equal(ErrorReason.Ok, ada.Await(UserDataDeleteHelper.ProcessDeleteAccount));
        // Ada begins anew, without any of her progress.
        ada.Restart();
        ada.UntilAt("PlayPage");
        Assert.Equal((0, false), (Root.Data!.TotalClearedLevelCount, TorvaneHelper.IsSocialLoggedIn));
        ada.Close();
        bo.Open();
        // Bo's game was closed during the deletion, so it learns of it at this start. The save in
        // memory still has Ada's 3 levels; only the restart begins at 0.
        bo.Press("Quit Game");
        Assert.Equal(3, Root.Data!.TotalClearedLevelCount);
        bo.Restart();
        bo.UntilAt("PlayPage");
        Assert.Equal(0, Root.Data!.TotalClearedLevelCount);
    }

    /// <summary>The player's folder may contain other files, even within the game's own folders.</summary>
    [Fact]
    public void A_deleted_account_takes_only_what_the_game_has_written()
    {
        // In ordinal order, because the files left over are sorted that way before they are
        // compared with this list.
        string[] foreign = ["letters.txt", "photos/moor.png", "private/diary.txt", "services/bills.csv"];
        using var game = new WholeGame { IsOnline = true, HasServicesAtHome = true, Arguments = "--cleared=9999" };
        foreach (var file in foreign)
        {
            var path = Path.Combine(game.Folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, file);
        }
        game.Open();
        game.Until(static () => FennickHelper.IsSyncInitialized && MasterLeague.IsInitialized && IsAt(nameof(LevelPage)));
        game.Rest();
        // Not awaited, because the purchase needs the press on `Buy` below; waiting here would
        // keep the test from getting there.
        _ = InAppPurchaseEx.PurchaseAsync("70coins", "shop");
        game.Press("Buy");
        // The deletion must find a purchase record as well, so it starts only once this file
        // exists.
        game.Until(() => File.Exists(Path.Combine(game.Folder, "purchases.json")));
        Assert.Equal(ErrorReason.Ok, game.Await(UserDataDeleteHelper.ProcessDeleteAccount));
        game.Close();
        Startup.EraseDeleted(game.Folder);
        var left = Directory.GetFiles(game.Folder, "*", SearchOption.AllDirectories)
            .Select(f => Path.GetRelativePath(game.Folder, f).Replace('\\', '/'))
            .Where(static f => !f.StartsWith("preferences.json"));
        Assert.Equal(foreign, left.Order(StringComparer.Ordinal));
    }

    /// <summary>Older versions kept the account in the preferences.</summary>
    [Fact]
    public void An_account_from_an_older_version_is_taken_over()
    {
        const string key = "TORVANE_LOGIN_INFO";
        using var game = Make().Open();
        game.Until(static () => TorvaneHelper.IsReady);
        var id = TorvaneHelper.UserId;
        // Makes the state of an older version: the login moves to the preferences and leaves
        // `Secrets`, so the same id after the restart can only come from there.
        Preferences.SetString(key, Secrets.Get(key)!);
        Secrets.Set(key, null);
        game.Restart();
        game.Until(static () => TorvaneHelper.IsReady);
        Assert.Equal((id, false), (TorvaneHelper.UserId, Preferences.HasKey(key)));
    }

    /// <summary>Nobody can sign in with this provider any more: the game drops the link and keeps the account.</summary>
    [Fact]
    public void A_place_to_sign_in_that_is_gone_keeps_nobody_waiting()
    {
        using var game = Make().Open();
        game.Until(static () => TorvaneHelper.IsReady);
        TorvaneHelper.LoggedInType = LoginBridge.TYPE.APPLE;
        game.Restart();
        game.Until(static () => TorvaneHelper.IsReady);
        Assert.False(TorvaneHelper.IsSocialLoggedIn);
    }
}
