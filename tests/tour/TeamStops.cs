/*
 * Walks through the life of a team: searching, joining, founding, leading, chatting and being
 * refused or cut off. Most stops begin with InTeams, which brings a player with enough levels to
 * the teams' page, and go on with Find to look for a team or Make to found one. Make names the
 * player Robin, and OpenMenu relies on that name to tell the player from the other members. Some
 * stops bring a second visitor, who meets the first through the same services. Long waits give
 * other members time to act.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Tour;

/// <summary>Teams, from the first look to a team of one's own.</summary>
static class TeamStops
{
    [Stop("team-join", 64)]
    static void Join(Visitor visitor)
    {
        InTeams(visitor, 60);
        visitor.Photograph("list");
        Find(visitor, "Moss and");
        visitor.Photograph("found");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Photograph("info");
        visitor.Press("Join");
        visitor.Wait(.6);
        visitor.Photograph("name");
        // The name is asked for because this player has none yet. Ask shows that later requests go
        // through without the question.
        visitor.Type("Robin");
        visitor.Press("OK");
        visitor.Wait(1);
        visitor.Photograph("chat");
        visitor.Press("Chat");
        visitor.Type("Hello everybody!");
        visitor.Photograph("writing");
        visitor.Press("Send");
        visitor.Wait(1);
        visitor.Photograph("said");
        // Leaves time for another member to answer in the chat.
        visitor.Wait(40);
        visitor.Photograph("answered");
        visitor.Press("TeamInfo");
        visitor.Wait(.6);
        visitor.Photograph("own");
        visitor.Press("TeamId");
        visitor.Wait(.5);
        visitor.Photograph("copied");
        visitor.Press("Leave");
        visitor.Wait(.6);
        visitor.Photograph("question");
        // Leaving has to be confirmed, and Red is the button that does it, as it is for kicking a
        // member out.
        visitor.Press("Red");
        visitor.Wait(1);
        visitor.Photograph("left");
    }

    [Stop("team-found", 65)]
    static void Found(Visitor visitor)
    {
        InTeams(visitor, 60);
        visitor.Press("SearchTab");
        visitor.Photograph("search");
        visitor.Press("CreateTab");
        visitor.Photograph("create");
        visitor.Press("Badge");
        visitor.Wait(.5);
        visitor.Photograph("badges");
        visitor.Press("Badge7");
        visitor.Press("TeamName");
        visitor.Type("Night Owls");
        visitor.Press("TeamDescription");
        visitor.Type("We play late, we share every trick, and nobody has to be quick.");
        // As in Make, this closes the team, so that players have to ask before they get in. The
        // request photographed at the end depends on it.
        visitor.Press("TypeUp");
        visitor.Press("LevelUp");
        visitor.Photograph("filled");
        visitor.Press("Create");
        visitor.Wait(.5);
        visitor.Type("Robin");
        visitor.Press("OK");
        visitor.Wait(1.5);
        visitor.Photograph("founded");
        // Somebody has to find the new team and ask to join, which takes a while. Lead and Decline
        // wait up to 90 seconds for the same thing.
        visitor.Wait(70);
        visitor.Photograph("request");
    }

    // A leader accepts a player, gives them a rank and takes it back, and kicks them out.
    [Stop("team-lead", 66)]
    static void Lead(Visitor visitor)
    {
        InTeams(visitor, 60);
        Make(visitor, "Night Owls", true);
        // The team was made closed, so a request will come. The wait ends as soon as the button is
        // there.
        visitor.WaitFor(() => visitor.Find("Accept") != null, 90);
        visitor.Press("Accept");
        visitor.Wait(1.5);
        visitor.Photograph("accepted");
        visitor.Press("TeamInfo");
        visitor.Wait(.6);
        visitor.Photograph("own");
        OpenMenu(visitor);
        visitor.Photograph("menu");
        visitor.Press("MakeCoLeader");
        visitor.Wait(.6);
        visitor.Photograph("promote");
        visitor.Press("Green");
        visitor.Wait(1);
        visitor.Photograph("promoted");
        // The menu is opened anew because its entries follow the member's rank: it now has Demote
        // in place of the promotion.
        OpenMenu(visitor);
        visitor.Photograph("menu-co-leader");
        visitor.Press("Demote");
        visitor.Wait(.6);
        visitor.Photograph("demote");
        visitor.Press("Green");
        visitor.Wait(1);
        visitor.Press("Edit");
        visitor.Wait(.6);
        visitor.Photograph("edit");
        visitor.Press("TypeUp");
        visitor.Press("TeamDescription");
        visitor.Type("Everybody is welcome.");
        visitor.Press("Save");
        visitor.Wait(1);
        visitor.Photograph("edited");
        // The member is still in the list after the edit, and has to be: OpenMenu needs somebody
        // other than the player.
        OpenMenu(visitor);
        visitor.Press("Kick");
        visitor.Wait(.6);
        visitor.Photograph("kick");
        visitor.Press("Red");
        visitor.Wait(1);
        visitor.Press("Close");
        visitor.Wait(.6);
        visitor.Photograph("alone");
    }

    // A player who asks to join is refused.
    [Stop("team-decline", 66)]
    static void Decline(Visitor visitor)
    {
        InTeams(visitor, 60);
        Make(visitor, "Night Owls", true);
        visitor.WaitFor(() => visitor.Find("Decline") != null, 90);
        visitor.Press("Decline");
        // The request should vanish almost at once, so one second is the limit here, against 90
        // for its arrival.
        visitor.WaitFor(() => visitor.Find("Decline") == null, 1);
        visitor.Photograph();
    }

    // Names of all scripts, in every place where a name stands.
    [Stop("team-names", 70)]
    static void Names(Visitor visitor)
    {
        InTeams(visitor, 60);
        // The team is open, so the guests below get in without anybody accepting them.
        Make(visitor, "ทีมของเรา สนุกมาก 🎉", false);
        // Read in the founder's game and handed to the guests, who join by this id and needn't
        // search.
        var owls = visitor.Run(static () => TeamDBController.Instance.TeamData.UId);
        // Fifteen times W is a very wide name. The others bring Cyrillic, Korean, Thai, Arabic
        // written from right to left, and emoji made of several characters.
        string[] names = [new('W', 15), "Наташа Жукова", "김민준과친구들이다", "สมชายใจดีมากๆ", "عبد الرحمن", "🎉Mia🔥👍🏽"];
        foreach (var name in names)
        {
            // The guest is disposed of at the end of each round, so one guest at a time runs
            // beside the founder. The pictures below show members whose games are already closed.
            using var guest = visitor.Beside();
            // Length counts UTF-16 units, not visible signs: the 15 W give 95 levels, and the last
            // name, with 11 units, gives 91. That way the guests don't all have the same level.
            InTeams(guest, 80 + name.Length);
            guest.Run(() =>
            {
                // The name is set before the join, which takes the place of the dialog that asks
                // for it. The join isn't awaited here; the wait for HasTeam below sees to that.
                TeamDBController.Instance.GetVantle().MyUserName = name;
                _ = TeamDBController.Instance.JoinTeamAsync(owls, "");
            });
            guest.WaitFor(static () => TeamDBController.Instance.HasTeam);
            guest.Wait(.5);
            guest.Run(static () => TeamDBController.Instance.SendNormalChatMessageAsync("Hello!"));
            guest.Wait(.5);
        }
        visitor.Wait(1.5);
        visitor.Photograph("chat");
        visitor.Press("TeamInfo");
        visitor.Wait(.6);
        visitor.Photograph("members");
        foreach (var name in names)
        {
            // Looks for the row by the text it shows, so a name that is displayed differently from
            // how it was given isn't found. FirstOrDefault then returns the default point.
            var at = visitor.Run(() => visitor.World.Root.GetAllInChildren<TeamMemberListItem>()
                .Where(r => r.Object.IsActive && r.memberName.Text == name)
                .Select(static r => r.memberName.Bounds.Center)
                .FirstOrDefault());
            // Without a row there's nothing to press, and a press on the default point would hit
            // something else.
            if (at == default) continue;
            visitor.Press(at.X, at.Y);
            visitor.Wait(.3);
            visitor.Press("MakeCoLeader");
            visitor.Wait(.6);
            // Numbered from 1 in the order of the array, as the names themselves would make poor
            // file names: question-1 is the one with the W.
            visitor.Photograph($"question-{Array.IndexOf(names, name) + 1}");
            // Lead promotes with Green. Red turns the question down, so the dialog is gone before
            // the next name is pressed.
            visitor.Press("Red");
            visitor.Wait(.6);
        }
    }

    // The player asks three teams: one refuses, one is full, and one accepts.
    [Stop("team-ask", 67)]
    static void Ask(Visitor visitor)
    {
        InTeams(visitor, 60);
        Find(visitor, "Grandma's");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Press("Join");
        visitor.Wait(.6);
        visitor.Type("Robin");
        visitor.Press(Key.Enter);
        visitor.Wait(1);
        visitor.Photograph("pending");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Photograph("pending-info");
        visitor.Press("Close");
        // The refusal comes from the other side after some time, so the wait has to outlast it.
        visitor.Wait(42);
        visitor.Photograph("refused");
        Find(visitor, "Lantern Walkers");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Press("Join");
        visitor.Wait(.6);
        // A full team says so at once, unlike the other two, which take their time to decide.
        visitor.Photograph("full");
        visitor.Press("Close");
        visitor.Wait(.5);
        Find(visitor, "The Heather Gate");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Press("Join");
        visitor.Wait(42);
        visitor.Photograph("accepted");
    }

    // What a beginner sees before teams open.
    [Stop("team-closed", 68)]
    static void Closed(Visitor visitor)
    {
        // Goes to the lobby directly, because InTeams would also wait until the teams are known,
        // and this picture is about a player for whom they're still closed.
        visitor.InLobby(12);
        visitor.Rest();
        visitor.Press("Team");
        visitor.Wait(1);
        visitor.Photograph("beginner");
    }

    // The account comes late, and the teams' page appears with it.
    [Stop("team-late", 69)]
    static void Late(Visitor visitor)
    {
        // The number is just high enough to last until Clear. The faults have to be in place
        // before InitAsync runs, or the account would be there at the start.
        visitor.Faults.Next(Services.Fault.Refused, "/torvane", times: 1000);
        visitor.Run(static () => Flow.Run(TorvaneHelper.InitAsync));
        visitor.InLobby(60);
        visitor.Rest();
        visitor.Press("Team");
        visitor.Wait(1.5);
        visitor.Photograph("notice");
        visitor.Faults.Clear();
        // Nothing is pressed after the faults are cleared: the page has to recover by itself
        // within 30 seconds.
        visitor.WaitFor(() => visitor.Find("View") != null, 30);
        visitor.Photograph();
    }

    [Stop("team-empty", 69)]
    static void Empty(Visitor visitor)
    {
        InTeams(visitor, 60);
        Find(visitor, "Nobody at all");
        visitor.Photograph("search");
        // The page stays open while the network goes and comes back, and the waits give it time to
        // notice both.
        visitor.Run(static () => Reachability.Current.Override = NetworkKind.None);
        visitor.Wait(3);
        visitor.Photograph("no-connection");
        visitor.Run(static () => Reachability.Current.Override = NetworkKind.Local);
        visitor.Wait(3);
        visitor.Photograph("back");
    }

    // Two players on the same services.
    [Stop("team-two", 70)]
    static void Two(Visitor visitor)
    {
        using var other = visitor.Beside();
        InTeams(visitor, 60);
        // The name of the team, the name of the player and a message contain markup, to show
        // whether it's displayed as plain text or changes the layout.
        Make(visitor, "<size=90>Owls</size>", false);
        InTeams(other, 80);
        Find(other, "<size=90>");
        other.Press("View");
        other.Wait(.6);
        other.Photograph("info");
        other.Press("Join");
        other.Wait(.6);
        other.Type("<b>WWWWWWWW</b>");
        other.Press("OK");
        other.Wait(1);
        // One long word without a place to break, markup, several scripts, emoji and a very short
        // text: each strains the layout of the chat in another way.
        string[] said =
        [
            new('W', 90),
            "<color=red>not red</color> & <size=90>not large</size>", "Привет! Кто уже прошёл уровень 60?", "안녕하세요! 다들 잘 지내요?",
            "สวัสดีทุกคน วันนี้เล่นกันหรือยัง ด่านนี้ยากมากเลย ใครช่วยได้บ้าง",
            "مرحبا بالجميع! هل وصلتم إلى level 60 اليوم؟", "नमस्ते दोस्तों, आज कौन खेल रहा है?", "🎉🔥 done! 👍🏽 ❤️ 🧩", "hi",
        ];
        other.Press("Chat");
        foreach (var text in said)
        {
            other.Type(text);
            other.Press(Key.Enter);
            other.Wait(.5);
        }
        visitor.Wait(1);
        visitor.Photograph("heard");
        // Scrolls back to the messages that no longer fit on the screen.
        visitor.Scroll(20);
        visitor.Wait(.5);
        visitor.Photograph("heard-before");
        other.Wait(.6);
        other.Photograph();
        visitor.Press("TeamInfo");
        visitor.Wait(.6);
        OpenMenu(visitor);
        visitor.Photograph("menu");
        visitor.Press("MakeCoLeader");
        visitor.Wait(.6);
        visitor.Press("Green");
        visitor.Wait(1);
        // The second player needs time as well, for the new rank to arrive before their page is
        // opened.
        other.Wait(1);
        other.Press("TeamInfo");
        other.Wait(.6);
        other.Photograph("co-leader");
        OpenMenu(visitor);
        visitor.Press("Kick");
        visitor.Wait(.6);
        visitor.Photograph("kick");
        visitor.Press("Red");
        visitor.Wait(1);
        other.Wait(1);
        other.Photograph("kicked");
        visitor.Press("Close");
        visitor.Wait(.6);
        visitor.Photograph("alone");
        // Whoever was kicked out tries to get back into the same team, which is open to others.
        other.Press("View");
        other.Wait(.6);
        other.Press("Join");
        other.Wait(1);
        other.Photograph("barred");
    }

    // The service is silent, then it refuses. Nothing that was written is lost.
    [Stop("team-fails", 71)]
    static void Fails(Visitor visitor)
    {
        InTeams(visitor, 60);
        // Make waits one second after the name is entered. The answer is two seconds late, so the
        // picture that follows still shows the loading.
        visitor.Faults.Next(Services.Fault.Late, "/vantle/teams/create", seconds: 2);
        Make(visitor, "Night Owls", false);
        visitor.Photograph("loading");
        visitor.WaitFor(() => visitor.Find("Chat") != null);
        visitor.Press("Chat");
        visitor.Type("Is anybody there?");
        // Set after the text is typed and before Enter, so that sending is what fails.
        visitor.Faults.Next(Services.Fault.Refused, "/vantle/socket", times: 2);
        visitor.Press(Key.Enter);
        visitor.Wait(1);
        visitor.Photograph("unsent");
        visitor.Wait(5);
        // Enter alone is enough, since the unsent text is still in the field. Typing it again
        // would hide a loss.
        visitor.Press(Key.Enter);
        visitor.Wait(1);
        visitor.Photograph("sent");
    }

    // Members ask each other for lives, which a switch allows that this game leaves off.
    [Stop("team-lives", 71)]
    static void Lives(Visitor visitor)
    {
        // Comes before InTeams, so that the page opens with these settings.
        visitor.Run(static () => TeamDBController.Instance.Initialize(new Helpful()));
        InTeams(visitor, 60);
        Find(visitor, "Moss and");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Press("Join");
        visitor.Wait(.6);
        visitor.Type("Robin");
        visitor.Press(Key.Enter);
        visitor.Wait(1);
        visitor.Photograph("ready");
        visitor.Press("AskLives");
        visitor.Wait(1);
        visitor.Photograph("asked");
        visitor.Run(static () => Flow.Run(static async () =>
        {
            // Awaited before the new connection is made, so that the two don't overlap.
            await QarnChatServerConnector.DisconnectAsync();
            await TeamDBController.Instance.ManuallyConnectSocketAsync();
        }));
        // When somebody asks for lives isn't known beforehand. Each round moves the clock by an
        // hour and gives the game 12 seconds to show a request, for at most 48 rounds.
        for (var hours = 0; hours < 48 && visitor.Find("Help") == null; hours++)
        {
            visitor.Later(TimeSpan.FromHours(1));
            visitor.Wait(12);
        }
        visitor.Photograph("others");
        visitor.Press("Help");
        visitor.Wait(1);
        visitor.Photograph("helped");
    }

    /// <summary>
    /// Settings for Lives: teams are open whatever the base class would decide, and the level
    /// matches the 60 given to InTeams.
    /// </summary>
    sealed class Helpful : Vantle
    {
        public Helpful() => Level = 60;
        public override bool IsOpen => true;
    }

    /// <summary>
    /// Founds a team from the teams' page, for a player who has neither a team nor a name yet.
    /// TypeUp is pressed once for a closed team; otherwise the type stays as the form offers it.
    /// </summary>
    static void Make(Visitor visitor, string name, bool isClosed)
    {
        visitor.Press("CreateTab");
        visitor.Press("TeamName");
        visitor.Type(name);
        if (isClosed) visitor.Press("TypeUp");
        visitor.Press("Create");
        visitor.Wait(.6);
        visitor.Type("Robin");
        visitor.Press(Key.Enter);
        visitor.Wait(1);
    }

    // Opens the menu of the first member in the list who isn't the player.
    static void OpenMenu(Visitor visitor)
    {
        // First throws if no other member is in the list, so the team's page has to be open and
        // somebody must have joined. Inactive rows are skipped, as they can't be pressed.
        var at = visitor.Run(() => visitor.World.Root.GetAllInChildren<TeamMemberListItem>()
            .Where(static r => r.Object.IsActive && r.memberName.Text != "Robin").Select(static r => r.memberName.Bounds.Center).First());
        visitor.Press(at.X, at.Y);
        visitor.Wait(.3);
    }

    /// <summary>
    /// Part of a name is enough, as with "Moss and". The results stay on the page, where View is
    /// pressed next.
    /// </summary>
    internal static void Find(Visitor visitor, string team)
    {
        visitor.Press("SearchTab");
        visitor.Press("SearchText");
        visitor.Type(team);
        visitor.Press(Key.Enter);
        visitor.Wait(.6);
    }

    /// <summary>Opens the teams' page, with this many levels cleared.</summary>
    internal static void InTeams(Visitor visitor, int levels)
    {
        visitor.InLobby(levels);
        visitor.Rest();
        visitor.Run(static () => Trade.Give([new(1200) { Where = "tour" }]));
        visitor.Press("Team");
        // The page can be open before the teams' data has arrived, and the stops press its buttons
        // right after this.
        visitor.WaitFor(static () => TeamDBController.Instance.IsKnown);
        visitor.Wait(1);
    }
}
