namespace Glintmoor.Services.Teams.Book;

public enum Rank { None, Awaiting, Member, CoLeader, Leader }

/// <summary>A team as the store keeps it. Times are milliseconds of UTC.</summary>
public sealed class Team
{
    public const int Capacity = 30;

    public string Id { get; set; } = "";

    /// <summary>Seed of the team's random numbers. For an invented team also its line in teams.txt.</summary>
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

    /// <summary>Invented players who were refused. They don't ask again.</summary>
    public List<string> Refused { get; set; } = [];

    /// <summary>Players who have just left or were kicked. The chat still takes their farewell, and tells them that they were kicked.</summary>
    public List<string> Leaving { get; set; } = [];

    public long Created { get; set; }
    public long Changed { get; set; }

    /// <summary>Whether a player's game knows lives. Only then invented members ask for some.</summary>
    public bool HasHearts { get; set; }

    public bool IsFull => Members.Count >= Capacity;

    /// <summary>Invented teams are shared and must stay as they were made, so changes need a copy.</summary>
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

/// <summary>A member of a team. Times are milliseconds of UTC.</summary>
public sealed class Place
{
    public string Id { get; set; } = "";
    public Rank Rank { get; set; }
    public long Since { get; set; }

    /// <summary>Lives that an invented member has given.</summary>
    public int Helps { get; set; }
}

/// <summary>A real player, as the team service knows them.</summary>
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
