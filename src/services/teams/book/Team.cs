namespace Glintmoor.Services.Teams.Book;

public enum Rank { None, Awaiting, Member, CoLeader, Leader }

/// A team as the store keeps it. Times are milliseconds of UTC.
public sealed class Team
{
    /// Nobody fits in beyond them.
    public const int Capacity = 30;

    public string Id { get; set; } = "";

    /// Its chance, and its place among the invented teams if it's one of them.
    public int Number { get; set; }

    public string Name { get; set; } = "";
    public string Description { get; set; } = "";
    public string Country { get; set; } = "";
    public Dictionary<string, string> Data { get; set; } = [];
    public bool IsClosed { get; set; }
    public int RequiredLevel { get; set; }
    public List<Place> Members { get; set; } = [];
    public List<string> Waiting { get; set; } = [];
    public List<string> Barred { get; set; } = [];

    /// Invented players don't ask twice.
    public List<string> Refused { get; set; } = [];

    /// They have just gone: the room still takes their farewell, and tells them that they were kicked.
    public List<string> Leaving { get; set; } = [];

    public long Created { get; set; }
    public long Changed { get; set; }

    /// Only those whom the players know ask for lives.
    public bool HasHearts { get; set; }

    public bool IsFull => Members.Count >= Capacity;

    /// What follows from a number may be changed by nobody.
    public Team Copy()
    {
        var copy = (Team)MemberwiseClone();
        (copy.Members, copy.Data) = ([.. Members.Select(static m => new Place { Id = m.Id, Rank = m.Rank, Since = m.Since })], new(Data));
        (copy.Waiting, copy.Barred, copy.Leaving) = ([.. Waiting], [.. Barred], [.. Leaving]);
        return copy;
    }

    public Place? Find(string id) => Members.Find(m => m.Id == id);
    public Rank RankOf(string id) => Find(id)?.Rank ?? Rank.None;
}

public sealed class Place
{
    public string Id { get; set; } = "";
    public Rank Rank { get; set; }
    public long Since { get; set; }

    /// Lives that an invented member has given.
    public int Helps { get; set; }
}

/// Somebody who plays, as the teams know him.
public sealed class Player
{
    public string Id { get; set; } = "";
    public string Name { get; set; } = "";
    public string Country { get; set; } = "";
    public int Level { get; set; }
    public int Crown { get; set; }
    public Dictionary<string, string> Data { get; set; } = [];
    public string Team { get; set; } = "";
    public List<string> Waiting { get; set; } = [];
    public long Created { get; set; }
    public long Changed { get; set; }
}
