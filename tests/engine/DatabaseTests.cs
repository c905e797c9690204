/*
 * Tests that a failed step is undone as a whole, that a closed database stays closed, and that row
 * numbers aren't reused. `With` opens the file anew for each use and closes it afterwards, so
 * successive calls also show that rows and numbers are kept on disk. xUnit creates an instance per
 * test, which gives each its own folder.
 */
namespace Glintmoor.Engine.Tests;

public sealed class DatabaseTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("glintmoor-database").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    sealed class Thing
    {
        public int Id { get; set; }
        public string Name { get; set; } = "";
    }

    T With<T>(Func<Database, T> use)
    {
        using var database = new Database(Path.Combine(folder, "things.db"));
        return use(database);
    }

    static int Add(Database database, string name) => database.Do(() => database.Table<Thing>("things").Insert(new() { Name = name }).Id);
    static string Names(Database database) =>
        string.Join(' ', database.Do(() => database.Table<Thing>("things").FindAll()).Select(static t => t.Id + t.Name));

    /// <summary>A table that was created in the failed step is gone, too.</summary>
    [Fact]
    public void A_step_that_fails_leaves_nothing_and_the_next_one_works() => With(static database =>
    {
        Assert.Throws<NotSupportedException>(() => database.Do<int>(() =>
        {
            database.Table<Thing>("things").Insert(new() { Name = "a" });
            throw new NotSupportedException();
        }));
        // The failed insert must give its number back as well: "b" becomes row 1.
        Add(database, "b");
        Assert.Equal("1b", Names(database));
        return true;
    });

    /// <summary>Once the database is closed, another game may use its folder.</summary>
    [Fact]
    public void Whoever_comes_after_the_end_opens_nothing()
    {
        var database = new Database(Path.Combine(folder, "things.db"));
        database.Dispose();
        Assert.Throws<ObjectDisposedException>(() => Add(database, "a"));
        // Neither the constructor nor the refused call may leave a file behind.
        Assert.Empty(Directory.GetFiles(folder));
    }

    /// <summary>The number of a deleted row must not lead to another row later.</summary>
    [Fact]
    public void No_number_is_given_twice()
    {
        // The rows get 1 and 2, and 1 + 2 - 1 is 2.
        Assert.Equal(2, With(static database => Add(database, "a") + Add(database, "b") - 1));
        With(static database => database.Do(() =>
        {
            database.Table<Thing>("things").Delete(2);
            return true;
        }));
        // The highest row is gone and the file was reopened, yet "c" must get 3 and not 2 again.
        Assert.Equal(3, With(static database => Add(database, "c")));
        Assert.Equal("1a 3c", With(Names));
    }
}
