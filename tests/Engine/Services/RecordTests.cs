/*
 * Checks Records, which reads objects from JSON and writes them back. Lamp supplies members of
 * many types, some of them nested lamps. Reading is lenient about single members: an unknown or
 * unsuitable one is skipped and the rest is still read, but text that is not valid JSON of the
 * expected shape gives null. A caller that passes a list also receives each problem with its line
 * and column.
 */
using System.Numerics;
using System.Text;

namespace Vorn.Engine.Tests;

public sealed class RecordTests
{
    enum Shape
    {
        Point,
        Cone,
        Box,
    }

    /// <summary>
    /// Several defaults differ from the zero value of their type, so a test can tell a default that
    /// was kept from a member that was cleared.
    /// </summary>
    sealed class Lamp
    {
        public string name = "none";
        public int watts = 40;
        public float range = 0.5f;
        public bool lit = true;
        public long id = 0;
        public Shape shape = Shape.Point;
        public Vector3 point = Vector3.One;
        public Color tint = Color.White;
        public List<string> tags = [];
        public float[] keys = [];
        public Lamp[] below = [];

        public Lamp? Twin { get; set; }
    }

    [Fact]
    public void Fields_and_properties_are_read_from_JSON()
    {
        var lamp = Records.Read<Lamp>("""
            {"name":"灯","watts":60,"range":2,"lit":false,"id":9007199254740993,"shape":2,"point":[1,2.5,-3],"tint":[1,0.5,0],
             "tags":["a","b"],"keys":[1,2.5],"below":[{"name":"x","below":[{"watts":1}]},{}],"Twin":{"watts":7}}
            """)!;
        Assert.Equal(("灯", 60, 2f, false), (lamp.name, lamp.watts, lamp.range, lamp.lit));
        // 9007199254740993 is 2^53 + 1, which a double cannot represent, so the id must not pass
        // through one. The shape is given by its number: 2 is Box.
        Assert.Equal((9007199254740993, Shape.Box), (lamp.id, lamp.shape));
        Assert.Equal((new Vector3(1, 2.5f, -3), new Color(1, 0.5f, 0)), (lamp.point, lamp.tint));
        Assert.Equal(["a", "b"], lamp.tags);
        Assert.Equal([1, 2.5f], lamp.keys);
        // The second lamp in "below" comes from "{}" and so keeps the default of 40 watts.
        Assert.Equal((1, 40, 7), (lamp.below[0].below[0].watts, lamp.below[1].watts, lamp.Twin!.watts));
        Assert.Equal([5u, 7u], Records.Read<uint[]>("[5,7]")!);
    }

    /// <summary>Each input has one invalid member followed by a valid one.</summary>
    [Theory]
    [InlineData("""{"unknown":{"a":[1,{"b":2}]},"watts":60}""")]
    [InlineData("""{"name":5,"watts":60}""")]
    [InlineData("""{"name":null,"watts":60}""")]
    [InlineData("""{"range":"far","watts":60}""")]
    [InlineData("""{"range":[[1],{"a":2}],"watts":60}""")]
    [InlineData("""{"lit":1,"watts":60}""")]
    [InlineData("""{"id":1e40,"watts":60}""")]
    [InlineData("""{"point":[1,2],"watts":60}""")]
    [InlineData("""{"point":[1,2,3,4],"watts":60}""")]
    [InlineData("""{"point":[1,"2",3],"watts":60}""")]
    [InlineData("""{"tags":"a","watts":60}""")]
    [InlineData("""{"tags":["a",{"b":["c"]},"d"],"watts":60}""")]
    [InlineData("""{"tags":null,"watts":60}""")]
    [InlineData("""{"below":{"name":"x"},"watts":60}""")]
    [InlineData("""{"Twin":"none","watts":60}""")]
    public void Member_of_the_wrong_type_keeps_its_default(string json)
    {
        var lamp = Records.Read<Lamp>(json)!;
        // The 60 watts follow the unsuitable member, so they show that its whole value was
        // skipped, nested arrays and objects included.
        Assert.Equal(("none", 60, 0.5f, true, 0), (lamp.name, lamp.watts, lamp.range, lamp.lit, lamp.id));
        // One unsuitable element rejects the whole list: ["a",{"b":["c"]},"d"] leaves tags empty
        // and does not keep "a" and "d".
        Assert.Equal((Vector3.One, 0, 0, null), (lamp.point, lamp.tags.Count, lamp.below.Length, lamp.Twin));
    }

    /// <summary>
    /// An error anywhere, even deep inside Twin, gives null and not a partly filled lamp. The same
    /// goes for text that is cut short or has something after its end.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("null")]
    [InlineData("[]")]
    [InlineData("\"lamp\"")]
    [InlineData("<html></html>")]
    [InlineData("""{"watts":60""")]
    [InlineData("""{"watts":60} x""")]
    [InlineData("""{"Twin":{"tags":["a",}}""")]
    public void Invalid_JSON_returns_null(string json) => Assert.Null(Records.Read<Lamp>(json));

    /// <summary>
    /// Reading 100,000 nested objects by unlimited recursion would overflow the stack, which .NET
    /// code cannot catch and which would end the whole test process.
    /// </summary>
    [Fact]
    public void Excessively_nested_JSON_returns_null() =>
        Assert.Null(Records.Read<Lamp>(string.Concat(Enumerable.Repeat("{\"Twin\":", 100_000))));

    [Fact]
    public void All_errors_are_reported_with_their_location()
    {
        var problems = new List<RecordProblem>();
        var lamp = Records.Read<Lamp>(Encoding.UTF8.GetBytes("""
            {
              "wats": 60, "name": "灯", "range": "far",
              "below": [{}, {"point": [1, 2, "x"], "colour": 1}],
              "tags": ["a", 7]
            }
            """), problems)!;
        Assert.Equal("灯", lamp.name);
        // Lines and columns start at 1. An unknown member is located at its name and an unsuitable
        // one at the value or element at fault, such as the "x" in column 34. Column 37 counts "灯"
        // as one character and not as its three UTF-8 bytes.
        Assert.Equal(
            [
                "(2,3): unknown member 'wats'",
                "(2,37): 'range' has an invalid value",
                "(3,34): 'point' has an invalid value",
                "(3,40): unknown member 'colour'",
                "(4,17): 'tags' has an invalid value",
            ],
            problems.Select(problem => problem.ToString()));

        problems.Clear();
        Assert.Null(Records.Read<Lamp>("{\n \"name\": \"灯\" \"watts\": 1}"u8, problems));
        // The position is that of "watts", where a comma was expected.
        Assert.Equal((2, 14), (problems.Single().Line, problems.Single().Column));
    }

    [Fact]
    public void Records_round_trip()
    {
        var text = Records.Write(new Lamp { name = "灯", point = new Vector3(1, 2, 3), below = [new Lamp { watts = 1 }] });
        var lamp = Records.Read<Lamp>(text)!;
        // The character must be written as it is and not as an escape sequence.
        Assert.Contains("灯", text);
        Assert.Equal(("灯", new Vector3(1, 2, 3), 1), (lamp.name, lamp.point, lamp.below[0].watts));
    }
}
