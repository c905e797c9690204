using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Glintmoor.Engine;

/// <summary>What earlier versions have kept in a database of another kind. It had pages of 8 KB, and each document is a chain of blocks on them.</summary>
static class OldDatabase
{
    const int PageSize = 8192, SignAt = 32, TablesAt = 192, BlockHead = 6;

    // Offsets in the head of each page. The list of its blocks stands at the page's end.
    const int NumberAt = 0, KindAt = 4, TransactionAt = 14, HasEndedAt = 18, TableAt = 19, LastBlockAt = 30;
    const byte HasBlocks = 4, None = 255;

    static ReadOnlySpan<byte> Sign => "** This is a LiteDB file **"u8;

    public static string Journal(string path) => Path.ChangeExtension(path, null) + "-log" + Path.GetExtension(path);

    public static bool IsAt(string path)
    {
        if (!File.Exists(path)) return false;
        using var file = File.OpenRead(path);
        var start = new byte[SignAt + Sign.Length];
        file.ReadAtLeast(start, start.Length, throwOnEndOfStream: false);
        return start.AsSpan(SignAt).SequenceEqual(Sign);
    }

    /// <summary>The new file takes the old one's place only when it's whole and on the disk.</summary>
    public static void TakeOver(string path)
    {
        var next = path + ".next";
        File.Delete(next);
        File.Delete(next + Database.Journal);
        using (var database = new Database(next))
            try
            {
                database.Do(() =>
                {
                    foreach (var (table, document) in Read(path)) Put(database, table, document);
                    return true;
                });
            }
            // Any exception that isn't the disk's refusal means that the old file is damaged.
            catch (Exception e) when (e is EndOfStreamException or not (IOException or UnauthorizedAccessException))
            {
                throw new DamagedException(e);
            }
        // If the new file's last pages didn't fit on the disk, they are still in its journal.
        if (File.Exists(next + Database.Journal)) throw new IOException($"There's no room to take over '{path}'");
        // A journal may be left from before the player went back to an earlier version. It doesn't belong to the new file.
        File.Delete(path + Database.Journal);
        File.Move(next, path, true);
        File.Delete(Journal(path));
    }

    // The league's documents had their id in `Key`, all others in `Id`.
    static void Put(Database database, string table, JsonObject document)
    {
        var id = (document["Key"] ?? document["Id"])!;
        var isNumber = id.GetValueKind() == JsonValueKind.Number;
        var name = database.Make(table, isNumber);
        database.Run($"INSERT INTO {name} VALUES ($0, $1)", isNumber ? long.Parse($"{id}") : $"{id}", document.ToJsonString());
    }

    // ---- Pages ----

    static IEnumerable<byte[]> Pages(string path) =>
        File.Exists(path) ? File.ReadAllBytes(path).Chunk(PageSize).Where(static p => p.Length == PageSize) : [];

    static uint Number(byte[] page, int at) => BitConverter.ToUInt32(page, at);

    // The pages by their numbers. Those in the journal are newer, but count only if their transaction has ended.
    static Dictionary<uint, byte[]> Newest(string path)
    {
        var pages = Pages(path).Index().ToDictionary(static p => (uint)p.Index, static p => p.Item);
        var newer = Pages(Journal(path)).ToArray();
        var ended = newer.Where(static p => p[HasEndedAt] != 0).Select(static p => Number(p, TransactionAt)).ToHashSet();
        foreach (var page in newer.Where(p => ended.Contains(Number(p, TransactionAt)))) pages[Number(page, NumberAt)] = page;
        return pages;
    }

    static IEnumerable<(string Table, JsonObject Document)> Read(string path)
    {
        var pages = Newest(path);
        var tables = Document(pages[0][TablesAt..]).ToDictionary(static n => (uint)(int)n.Value!, static n => n.Key);
        foreach (var page in pages.Values.Where(static p => p[KindAt] == HasBlocks && p[LastBlockAt] != None))
            for (var number = 0; number <= page[LastBlockAt]; number++)
                // A document begins where the block's first byte is 0. Other blocks continue one.
                if (Block(page, number) is { Count: > 0 } block && block[0] == 0)
                    yield return (tables[Number(page, TableAt)], Document(Join(pages, block)));
    }

    static ArraySegment<byte> Block(byte[] page, int number)
    {
        var slot = PageSize - 4 * (number + 1);
        return new(page, BitConverter.ToUInt16(page, slot + 2), BitConverter.ToUInt16(page, slot));
    }

    // Joins the blocks of a document. Each block's head names the page and number of the next one.
    static byte[] Join(Dictionary<uint, byte[]> pages, ArraySegment<byte> block)
    {
        var all = new MemoryStream();
        while (all.Length <= pages.Count * PageSize)
        {
            all.Write(block[BlockHead..]);
            if (!pages.TryGetValue(BitConverter.ToUInt32(block[1..]), out var next)) return all.ToArray();
            block = Block(next, block[5]);
        }
        throw new InvalidDataException("A document has no end.");
    }

    // ---- Documents ----

    static JsonObject Document(byte[] bytes) => Document(new BinaryReader(new MemoryStream(bytes)));

    static JsonObject Document(BinaryReader bytes)
    {
        var document = new JsonObject();
        bytes.ReadInt32();
        while (bytes.ReadByte() is var kind and > 0)
        {
            var letters = new List<byte>();
            while (bytes.ReadByte() is var letter and > 0) letters.Add(letter);
            var name = Encoding.UTF8.GetString([.. letters]);
            document[name == "_id" ? "Id" : name] = Value(bytes, kind);
        }
        return document;
    }

    // A damaged length asks for gigabytes.
    static byte[] Take(BinaryReader bytes, int count) =>
        count <= bytes.BaseStream.Length ? bytes.ReadBytes(count) : throw new EndOfStreamException();

    static JsonNode? Value(BinaryReader bytes, byte kind) => kind switch
    {
        1 => bytes.ReadDouble(),
        2 => Encoding.UTF8.GetString(Take(bytes, bytes.ReadInt32())[..^1]),
        3 => Document(bytes),
        4 => new JsonArray([.. Document(bytes).Select(static f => f.Value?.DeepClone())]),
        5 => $"{new Guid(Take(bytes, bytes.ReadInt32() + 1)[1..])}",
        7 => Convert.ToHexStringLower(bytes.ReadBytes(12)),
        8 => bytes.ReadBoolean(),
        9 => DateTime.UnixEpoch.AddMilliseconds(bytes.ReadInt64()),
        10 => null,
        16 => bytes.ReadInt32(),
        18 => bytes.ReadInt64(),
        _ => throw new InvalidDataException($"Values of kind {kind} are unknown."),
    };
}
