namespace Glintmoor.Services.Notices;

/// <summary>Notices from the game's makers. Every answer holds all of them, since only the game knows which ones its player has seen.</summary>
public sealed class NoticeService(Store store, Cipher cipher, Letterbox letters) : IService
{
    const string Version = "2.1", Question = "?data=";

    // The rights of an ordinary player, as the game reads them. This service never gives more.
    const int OrdinaryPlayer = 0x400;

    static readonly string[] texts = ["source", "item", "amount", "needAck", "url"];

    public sealed class Notice
    {
        public string Id { get; set; } = "";
        public string Title { get; set; } = "";
        public string Text { get; set; } = "";
        public Dictionary<string, string> Others { get; set; } = [];
    }

    Engine.Table<Notice> All => store.All<Notice>("notices");

    public IEnumerable<(string, Answer)> Paths => [("/profile/api/v1/profile", call => Tell(call))];

    async Task<object?> Tell(Call call)
    {
        await Task.Yield();
        cipher.Read(call.Query.StartsWith(Question, StringComparison.Ordinal) ? Uri.UnescapeDataString(call.Query[Question.Length..]) : "");
        letters.TakeIn((id, letter) => All.Upsert(new Notice
        {
            Id = Letterbox.Text(letter, "idx") is { Length: > 0 } own ? own : id,
            Title = Letterbox.Text(letter, "title"),
            Text = Letterbox.Text(letter, "desc"),
            Others = texts.Where(letter.ContainsKey).ToDictionary(static k => k, k => Letterbox.Text(letter, k)),
        }));
        var message = store.Do(() => All.FindAll().OrderBy(static n => n.Id, StringComparer.Ordinal).Select(Written).ToArray());
        return cipher.Write(Engine.Json.Write(new { protocolVer = Version, userLv = OrdinaryPlayer, message }));
    }

    static Dictionary<string, string> Written(Notice notice) => new(notice.Others)
    {
        ["idx"] = notice.Id,
        ["title"] = Uri.EscapeDataString(notice.Title),
        ["desc"] = Uri.EscapeDataString(notice.Text),
    };
}
