/*
 * Checks how values survive being turned into text and back, in three stores: plain JSON, the
 * configuration file and a preferences document. The JSON test calls Json directly, while the
 * other two do their work inside World.Run of a world that they dispose at the end. Record is the
 * sample object for both the JSON and the document test, with a property, a field that has an
 * initial value and an enum.
 */
using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests.Platform;

public class StoredValueTests
{
    sealed class Record
    {
        public int number = 3;
        public string? Text { get; set; }
        public DayOfWeek day;
    }

    [Fact]
    public void Json_keeps_the_forms_that_stored_texts_and_services_rely_on()
    {
        // The written form has the property before the fields, keeps the null and writes the enum
        // as its number, so Tuesday becomes 2.
        Assert.Equal("""{"Text":null,"number":3,"day":2}""", Json.Write(new Record { day = DayOfWeek.Tuesday }));
        // Reading is more lenient than writing: "TEXT" fills Text, the unknown name is skipped and
        // the enum may come by name. The absent number keeps its initial 3.
        var record = Json.Read<Record>("""{ "TEXT": "a", "unknown": 1, "day": "Friday" }""")!;
        Assert.Equal((3, "a", DayOfWeek.Friday), (record.number, record.Text, record.day));
        // Without a target type a whole number becomes a long, a fraction a double and a list a
        // List. The text that looks like a date stays text.
        var plain = Json.Read<Dictionary<string, object?>>("""{ "a": 1, "b": 1.5, "c": "2024-01-01T00:00:00", "d": [true, null] }""")!;
        Assert.Equal([1L, 1.5, "2024-01-01T00:00:00"], plain.Values.Take(3));
        Assert.Equal([true, null], Assert.IsType<List<object?>>(plain["d"]));
    }

    [Fact]
    public void Switches_convert_alike_in_every_culture()
    {
        // German writes decimals with a comma, so "0.5" would be misread if the conversion
        // followed the current culture. The finally block puts the old culture back even when an
        // assertion fails.
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
        try
        {
            using var world = new World();
            world.Run(() =>
            {
                Resources.Replace(Configuration.FileName, """{ "half": "0.5", "three": 3, "yes": " TRUE ", "object": {} , "odd": 3.5 }""");
                Assert.Equal(.5f, Configuration.Get("half", 0f));
                Assert.Equal(3f, Configuration.Get("three", 0f));
                Assert.True(Configuration.Get("three", false));
                Assert.Equal("3", Configuration.Get("three", ""));
                Assert.True(Configuration.Get("yes", false));
                // A fraction is rounded and not cut off: 3.5 gives 4.
                Assert.Equal(4, Configuration.Get("odd", 0));
                Assert.True(Configuration.Get("object", true));
                Assert.True(Configuration.Get("absent", true));
                Assert.True(Configuration.Get("absent", false));
            });
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void A_document_that_was_emptied_stays_empty()
    {
        using var world = new World();
        world.Run(() =>
        {
            var date = new DateTime(2024, 1, 31, 23, 59, 59);
            var document = new PrefsDocument("test.");
            document.Set("date", date);
            document.Set("record", new Record { Text = "b" });
            document.SaveAll();
            // A second document with the same prefix does the reading, so the date has to come
            // from what SaveAll stored and not from the first object's memory.
            Assert.Equal(date, new PrefsDocument("test.").Get("date", default(DateTime)));
            Assert.Equal("b", document.Get<Record>("record", null)!.Text);
            document.DeleteAll();
            document.SaveAll();
            Assert.Empty(new PrefsDocument("test.").GetKeys());
        });
    }
}
