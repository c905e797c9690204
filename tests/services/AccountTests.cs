/*
 * Checks the life of an account by running the services and asking them through clients: signing
 * up, linking a social identity, logging in and deleting. The first test passes one identity
 * between two accounts, and each answer depends on who holds it at that moment. The second keeps
 * the services' data in a folder and opens them there twice, so the first services have to be
 * closed before their files are overwritten.
 */
namespace Glintmoor.Services.Tests;

public class AccountTests
{
    [Fact]
    public void A_social_identity_leads_to_one_account_until_its_holder_is_named()
    {
        using var services = new GlintmoorServices();
        using var first = new Client(services);
        using var second = new Client(services);
        var (one, two) = (first.SignUp(), second.SignUp());
        // An empty previousId claims that nobody holds the identity yet.
        var identity = new { socialType = "GOOGLE", socialId = "ada", previousId = "" };

        Assert.Equal("not found", (string?)first.Ask("/torvane/GetSocialId", identity)["result"]);
        Assert.Equal("success", (string?)first.Ask("/torvane/LinkSocialId", identity)["result"]);
        var found = second.Ask("/torvane/GetSocialId", identity);
        Assert.Equal(one, (string?)found["userId"]);
        // The identity gives the second client the id and the password of the first account, which
        // is how a player gets back in on another device.
        var login = new { userId = one, password = (string?)found["password"] };
        Assert.Equal("success", (string?)second.Ask("/torvane/Login", login)["result"]);

        // The identity belongs to the first account, so linking fails until that holder is named
        // as previousId. Then it moves as a whole: the first account no longer finds itself
        // through it and can't unlink it either.
        Assert.Equal("failure", (string?)second.Ask("/torvane/LinkSocialId", identity)["result"]);
        Assert.Equal("success", (string?)second.Ask("/torvane/LinkSocialId", identity with { previousId = one })["result"]);
        // The second client logged in as the first account above, yet its link leads to its own:
        // the login didn't change for whom it asks.
        Assert.Equal(two, (string?)first.Ask("/torvane/GetSocialId", identity)["userId"]);
        Assert.Equal("failure", (string?)first.Ask("/torvane/UnlinkSocialId", identity)["result"]);
        Assert.Equal("success", (string?)second.Ask("/torvane/UnlinkSocialId", identity)["result"]);
        Assert.Equal("not found", (string?)first.Ask("/torvane/GetSocialId", identity)["result"]);
    }

    [Fact]
    public void An_account_outlives_its_store_but_not_its_deletion()
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-services").FullName;
        try
        {
            string user, password, key;
            using (var services = new GlintmoorServices(new ServicesOptions { Folder = folder }))
            using (var client = new Client(services))
            {
                // The session is kept along with the id and password, so that a later client can
                // go on with it after the restart.
                var made = client.Ask("/torvane/CreateId");
                user = (string)made["userId"]!;
                password = (string)made["password"]!;
                key = (string)made["session"]!;
                // Services that open the same folder second are turned away, and must not take its files for damaged.
                using var late = new GlintmoorServices(new ServicesOptions { Folder = folder });
                Assert.Throws<HttpRequestException>(late.Open);
                var files = Directory.GetFiles(folder, "*", SearchOption.AllDirectories).Where(static f => !f.EndsWith("running"));
                // The files are read as text while the services run, and the password must not
                // stand in them as it is.
                Assert.DoesNotContain(password, string.Concat(files.Select(ReadOpen)));
            }
            // The services that came too late must not have set aside any file as damaged.
            Assert.Empty(Directory.GetFiles(Path.Combine(folder, "services"), "*.unreadable"));
            // Every database is overwritten with bytes that form no valid one, to play a damaged
            // store. This happens after the using blocks have closed the services.
            foreach (var file in Directory.GetFiles(Path.Combine(folder, "services"), "*.db"))
                File.WriteAllBytes(file, [.. Enumerable.Range(0, 20_000).Select(static i => (byte)(i * 31))]);
            var lost = 0;
            using (var services = new GlintmoorServices(new ServicesOptions { Folder = folder, Lost = () => lost++ }))
            using (var client = new Client(services) { Key = key })
            {
                string Login(string with) => (string)client.Ask("/torvane/Login", new { userId = user, password = with })["result"]!;
                // The account and its password must still be known although all the databases were
                // ruined, and a wrong password must still fail.
                Assert.Equal(("success", "failure"), (Login(password), Login("guess")));
                // No id is sent: the session key from before the restart says whose account is
                // meant.
                Assert.Equal("success", (string?)client.Ask("/torvane/DeleteId")["result"]);
                // A deleted account is told apart from a wrong password, even though the password
                // is right.
                Assert.Equal("deleted", Login(password));
                // Damaged files are kept under another name and not thrown away, and the loss is
                // reported once, however many files it concerns.
                Assert.NotEmpty(Directory.GetFiles(Path.Combine(folder, "services"), "*.unreadable"));
                Assert.Equal(1, lost);
            }
        }
        finally { Directory.Delete(folder, true); }
    }

    // Reads a file that the services still write. Windows only allows that with this `FileShare`.
    static string ReadOpen(string file)
    {
        using var reader = new StreamReader(new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        return reader.ReadToEnd();
    }
}
