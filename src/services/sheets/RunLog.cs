using System.Net;

namespace Glintmoor.Services.Sheets;

/// <summary>Takes what automatic plays report, one by one, and adds it to the sheet of their group: each value under the title of its name.</summary>
public sealed class RunLog(SheetFolder folder) : IService
{
    // The document that holds a sheet for each group. If the game has made the sheet before, it has its titles already.
    const string Document = "runs";

    // Values that come by name. A play's other cells come as "v1", "v2" and so on, and stand in front.
    static readonly string[] named = ["LevelIndex", "EndResult", "InitialMoveCount", "UsedMoveCount", "ExecutionTime", "AppVersion"];

    public IEnumerable<(string, Answer)> Paths => [("/log", Note)];

    object Note(Call call)
    {
        var values = call.Query.TrimStart('?').Split('&').Select(static f => f.Split('=', 2)).Where(static f => f.Length == 2)
            .GroupBy(static f => f[0]).ToDictionary(static f => f.Key, static f => WebUtility.UrlDecode(f.Last()[1]));
        if (!values.TryGetValue("RunGroup", out var group)) return new Reply(400, "text/plain", []);
        try
        {
            var rows = folder.Read(Document, group);
            if (rows.Count == 0) rows.Add([]);
            List<string> row = [];
            for (var i = 1; values.TryGetValue($"v{i}", out var cell); i++) row.Add(cell);
            while (rows[0].Count < row.Count) rows[0].Add("");
            foreach (var name in named)
            {
                var column = rows[0].IndexOf(name);
                if (column < 0)
                {
                    column = rows[0].Count;
                    rows[0].Add(name);
                }
                while (row.Count <= column) row.Add("");
                if (values.TryGetValue(name, out var value)) row[column] = value;
            }
            rows.Add(row);
            folder.Write(Document, group, rows);
            return "";
        }
        catch (SheetException e) { return new Reply(e.Status, "text/plain", System.Text.Encoding.UTF8.GetBytes(e.Message)); }
    }
}
