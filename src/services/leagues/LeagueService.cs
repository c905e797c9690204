/*
 * Answers the game's league requests: each handler opens a sealed FlatBuffers question and seals a
 * FlatBuffers reply, and most look up a stored player by a key of tree and user id. `Update` lets
 * `LeagueSeating` open a table when the first trophies arrive, and later raises the count kept
 * there. Standings aren't stored: `LeagueTables` computes them anew from the table and a moment.
 * `GetReward` closes a table once its season is over, and until then `Take` opens no other for
 * that player. Lookups by user go through `Find`, which first lets `Rounds` pick the table that
 * fits the clock.
 */
using Glintmoor.Messages.LeagueProtocol;
using Glintmoor.Services.Exchange;
using Glintmoor.Services.People;
using Glintmoor.Services.Stars;
using Google.FlatBuffers;

namespace Glintmoor.Services.Leagues;

/// <summary>The league of players past the last level. Each level that they win is a trophy. After two weeks the first ten of each table win a prize.</summary>
public sealed class LeagueService : IService
{
    const string Home = "/functions/championsLeague_v2";

    // Stars that a new level brings on average. Where only the star race knows a player, their trophies are estimated with it.
    const double StarsPerLevel = 2.2, Week = 7;

    /// <summary>
    /// The order matters: the prize for a place is at that place less one. The length decides how
    /// many places win, both here and in the chances that `LeagueSeating` deals out.
    /// </summary>
    static readonly (string Item, int Count)[] prizes =
    [
        ("coin", 500),
        ("coin", 300),
        ("coin", 150),
        ("rainbow", 2),
        ("cross_hammer", 2),
        ("hammer", 3),
        ("ready_rainbow", 3),
        ("ready_bombbreaker", 3),
        ("ready_linebreaker", 3),
        ("ready_linebreaker", 2),
    ];

    public static int Prizes => prizes.Length;

    readonly Store store;
    readonly Cipher cipher;
    readonly ExchangeService exchange;
    readonly Func<DateTimeOffset> now;
    readonly LeagueTables tables;
    readonly LeagueSeating seating;
    readonly ushort levelCount;

    public LeagueService(Store store, Cipher cipher, Rivals rivals, ExchangeService exchange, Func<DateTimeOffset> now)
    {
        (this.store, this.cipher, this.exchange, this.now) = (store, cipher, exchange, now);
        levelCount = (ushort)rivals.Levels;
        var masters = new Masters(rivals);
        tables = new(rivals, masters);
        // Seating needs `tables` to be ready, since it looks up how the player's last table ended
        // before it fills a new one.
        seating = new(rivals, masters, tables, Prizes);
    }

    Engine.Table<LeaguePlayer> Players => store.All<LeaguePlayer>("leagueplayers");

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/getChampionsLeague", GetLeague),
        (Home + "/getChampionsLeagueTableByUserId", GetByUser),
        (Home + "/getChampionsLeagueTableByTableId", GetByTable),
        (Home + "/updateChampionsLeagueProgress", Update),
        (Home + "/getChampionsLeagueReward", GetReward),
        (Home + "/deleteUser", Delete),
    ];

    ByteBuffer Open(Call call) => new(cipher.Open(call));

    // Each tree has players of its own, so the tree's name becomes a part of the id.
    static string Key(string? tree, string? user) => string.IsNullOrEmpty(user) ? throw new Refusal(Refusal.BadInput) : $"{tree}/{user}";
    /// <summary>
    /// Cuts at the last slash, so a tree's name may hold slashes itself: "a/b/42" gives "42".
    /// </summary>
    static string UserOf(string key) => key[(key.LastIndexOf('/') + 1)..];

    string Seal<T>(FlatBufferBuilder reply, Offset<T> table) where T : struct
    {
        // `Finish` has to come before the bytes are read, and nothing may be added to the builder
        // after it.
        reply.Finish(table.Value);
        return cipher.Seal(reply.SizedByteArray());
    }

    object GetLeague(Call call)
    {
        var (season, reply) = (LeagueSeason.At(now()), new FlatBufferBuilder(512));
        // FlatBuffers can't nest objects while a table is being built, so strings and vectors are
        // written first and the table gets their offsets.
        var id = reply.CreateString(season.Id);
        var levels = GetChampionsLeagueResp.CreateLevelListVector(reply, [Level.CreateLevel(reply, 1, 0, 1)]);
        Offset<Reward>[] wins = [.. prizes.Select(p => Reward.CreateReward(reply, reply.CreateString(p.Item), p.Count))];
        var rewards = GetChampionsLeagueResp.CreateRewardListVector(reply, wins);
        var distribution = GetChampionsLeagueResp.CreateLevelDifficultyDistributionVector(reply, [1]);
        return Seal(reply, GetChampionsLeagueResp.CreateGetChampionsLeagueResp(
            reply, id, Ms(season.Start), Ms(season.End), levelCount, levelCount, levels, rewards, distribution));
    }

    static long Ms(DateTimeOffset time) => time.ToUnixTimeMilliseconds();

    // ---- Tables ----

    LeaguePlayer? Find(string key)
    {
        var player = Players.FindById(key);
        // Sets the table on the record without saving it. Callers that change the player call
        // `Upsert` themselves.
        if (player != null) player.Table = Rounds.Present(player.Table, player.Waiting, now());
        return player;
    }

    // Answers with a table until its prize was fetched, even if its season is long over.
    object GetByUser(Call call)
    {
        var question = GetChampionsLeagueTableByUserIdReq.GetRootAsGetChampionsLeagueTableByUserIdReq(Open(call));
        // The pattern also fails for an unknown player and for one without a table. `Write` relies
        // on that, since it needs a table.
        return Tell(Find(Key(question.DbRootRefPath, question.UserId)) is { Table.IsRewarded: false } player ? player : null);
    }

    object GetByTable(Call call)
    {
        var question = GetChampionsLeagueTableByTableIdReq.GetRootAsGetChampionsLeagueTableByTableIdReq(Open(call));
        // Not null, because a player without a table yields null in the search below and would
        // then match a question without an id.
        var id = question.TableId ?? "";
        // The slash keeps tree "a" from matching the key "ab/7".
        var tree = question.DbRootRefPath + "/";
        return Tell(Players.FindAll().FirstOrDefault(p => p.Table?.Id == id && p.Id.StartsWith(tree, StringComparison.Ordinal)));
    }

    string Tell(LeaguePlayer? player)
    {
        var reply = new FlatBufferBuilder(4096);
        // A default offset leaves the field out, which is how the reply says that there is no
        // table.
        var table = player == null ? default : Write(reply, player);
        return Seal(reply, GetChampionsLeagueTableResp.CreateGetChampionsLeagueTableResp(reply, table));
    }

    Offset<ChampionsLeagueTable> Write(FlatBufferBuilder reply, LeaguePlayer player)
    {
        var table = player.Table!;
        var season = new LeagueSeason(table.Season);
        // An entry without a guest is the player's own line and gets the id without its tree.
        // Trophies stop at 65535 instead of wrapping. Places aren't written: the order of the
        // lines tells them.
        Offset<ChampionsLeagueUser> User(LeagueEntry entry) => ChampionsLeagueUser.CreateChampionsLeagueUser(
            reply,
            (byte)entry.Index,
            reply.CreateString(entry.Guest?.Id ?? UserOf(player.Id)),
            (ushort)Math.Min(entry.Trophies, ushort.MaxValue),
            Ms(entry.Updated),
            entry.Guest == null && table.IsRewarded);
        Offset<ChampionsLeagueUser>[] users = [.. tables.Look(table, now()).Select(User)];
        return ChampionsLeagueTable.CreateChampionsLeagueTable(
            reply,
            reply.CreateString(table.Id),
            reply.CreateString(season.Id),
            Ms(season.Start),
            Ms(season.End),
            ChampionsLeagueTable.CreateUsersVector(reply, users));
    }

    // The first trophies open a table. They count for the season in which they were won, also if the news of them comes after its end.
    object Update(Call call)
    {
        var question = UpdateChampionsLeagueProgressReq.GetRootAsUpdateChampionsLeagueProgressReq(Open(call));
        var (key, at) = (Key(question.DbRootRefPath, question.UserId), now());
        // A new record is stored only if `Take` accepts the trophies, so a refused first message
        // leaves no empty player behind.
        var player = Find(key) ?? new LeaguePlayer { Id = key };
        var reply = new FlatBufferBuilder(4096);
        if (LeagueSeason.Find(question.SeasonId) is not { } season || !Take(player, season, question.TrophyCount, at))
            return Seal(reply, UpdateChampionsLeagueProgressResp.CreateUpdateChampionsLeagueProgressResp(reply));
        Players.Upsert(player);
        return Seal(reply, UpdateChampionsLeagueProgressResp.CreateUpdateChampionsLeagueProgressResp(reply, Write(reply, player)));
    }

    /// <summary>
    /// `trophies` is the season's total, not an addition. After 5, a message of 8 notes 3 more in
    /// `Pace`; a repeated 8 or a late 5 changes no count but still returns true, so that the game
    /// gets its table.
    /// </summary>
    bool Take(LeaguePlayer player, LeagueSeason season, int trophies, DateTimeOffset at)
    {
        if (player.Table is not { IsRewarded: false } table)
        {
            // Checked before `Begin`, which settles the old table and replaces it. If the clock is
            // in season 50 and the rewarded table is of 48, then 49 and 50 pass, but 48 and 51
            // don't. Without an earlier table the last comparison is with null and thus false.
            if (trophies < 1 || season.Number > LeagueSeason.At(at).Number || season.Number <= player.Table?.Season) return false;
            table = seating.Begin(player, season, trophies, PerDay(player.Id, at), at);
        }
        // An unrewarded table of another season stays as it is, and its prize has to be fetched
        // before a new one opens.
        if (table.Season != season.Number) return false;
        if (trophies <= table.Trophies) return true;
        var moment = at < season.End ? at : season.End;
        // Must come before the new total is stored, as it needs the difference to the old one. A
        // new table starts at 0, so its first trophies are noted in full.
        player.Pace.Note(trophies - table.Trophies, moment);
        (table.Trophies, table.Updated) = (trophies, moment.UtcDateTime);
        return true;
    }

    // The player's levels a day, from the stars that they have won for the star race. Null if it doesn't know them.
    double? PerDay(string key, DateTimeOffset at) =>
        store.All<StarPlayer>("starplayers").FindById(key)?.Pace.Expect(at, at.AddDays(Week)) / Week / StarsPerLevel;

    // ---- Prizes ----

    // Pays a table's prize, once and only after its season. The prize is set aside until the player's game fetches it.
    object GetReward(Call call)
    {
        var question = GetChampionsLeagueRewardReq.GetRootAsGetChampionsLeagueRewardReq(Open(call));
        var reply = new FlatBufferBuilder(4096);
        if (Find(Key(question.DbRootRefPath, question.UserId)) is not { Table: { } table } player || table.Id != question.TableId)
            return Seal(reply, GetChampionsLeagueRewardResp.CreateGetChampionsLeagueRewardResp(reply));
        var isDue = !table.IsRewarded && new LeagueSeason(table.Season).IsOver(now());
        if (isDue)
        {
            // Marked and saved before the prize is handed over, so a repeated request finds the
            // mark and pays nothing more.
            table.IsRewarded = true;
            Players.Upsert(player);
            // The standings stop at the season's end, so it doesn't matter how late the player
            // asks.
            var place = tables.Place(table, now());
            // Without a tree the key would be "/42", so the prize goes to the plain "42";
            // otherwise it goes to the whole key.
            var user = string.IsNullOrEmpty(question.DbRootRefPath) ? question.UserId : player.Id;
            if (place <= Prizes) exchange.Put(user, "Master League", $"place {place}", prizes[place - 1]);
        }
        // The flag tells that the table is closed, not that a prize was won: it's also true for
        // place 20 or on a second request, and false while the season lasts.
        return Seal(reply, GetChampionsLeagueRewardResp.CreateGetChampionsLeagueRewardResp(reply, table.IsRewarded, Write(reply, player)));
    }

    object Delete(Call call)
    {
        var question = DeleteUserReq.GetRootAsDeleteUserReq(Open(call));
        // Removes the league record alone. The reply is true even if there was none.
        Players.Delete(Key(question.DbRootRefPath, question.UserId));
        var reply = new FlatBufferBuilder(32);
        return Seal(reply, DeleteUserResp.CreateDeleteUserResp(reply, true));
    }
}
