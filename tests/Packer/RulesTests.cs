/*
 * Tests how the packer checks rules files against the tables they refer to, and how the server
 * reads the result. The constructor writes tables that agree with the Rules text, so packing both
 * gives no problems. The failure tests change one part of this valid input, and Assert.Single then
 * demands that one mistake causes exactly one report.
 */
using Vorn.Server;

namespace Vorn.Packing.Tests;

public sealed class RulesTests : IDisposable
{
    /// <summary>
    /// The statements depend on each other and on the tables: skill 1001 uses buff 2, and both
    /// drops need rows in the item table. The positions expected below count from this text.
    /// </summary>
    const string Rules = """
        monster 7
          life 30 | attack 4 | timid
          drop 2001 .5 | drop 2002 1 count 3
        skill 1001
          buff 2
        buff 2
          lasts 4 | damage .1
        """;

    const string Items = """[["id", "stack", "useType", "useValue"], [2001, 1, "buff", "2"], [2002, 3, "coins", "88"]]""";

    readonly PackWorkspace workspace = new();

    public RulesTests()
    {
        workspace.Write("exlfile/monsterecontcs.table.json", """[["id"], [7]]""");
        workspace.Write("exlfile/skillsumecontcs.table.json", """[["id"], [1001]]""");
        // Buff 1 has a row but no statement, which is accepted until a skill or an item uses it.
        workspace.Write("exlfile/buffecontcs.table.json", """[["id"], [1], [2]]""");
        workspace.Write("exlfile/itemecont.table.json", Items);
    }

    public void Dispose() => workspace.Dispose();

    [Fact]
    public void Server_reads_the_rules_with_their_defaults()
    {
        workspace.Write("a.rules", Rules);
        Assert.Empty(workspace.Pack().Problems);
        var bags = new BagRules([new() { id = 2001, stack = 1 }, new() { id = 2002, stack = 3 }], []);
        var rules = FightRules.Read(File.ReadAllBytes(Path.Combine(workspace.Output, "server", "rules.json")), bags);

        var monster = rules.Monsters[7];
        // The text sets no respawn time, so 10 is the default, as is the count of 1 for the first
        // drop below.
        Assert.Equal((30, 4, true, 10), (monster.Life.At(5), monster.Attack.At(5), monster.Timid, monster.Respawn));
        Assert.Equal([new(2001, 0.5f, 1), new(2002, 1, 3)], monster.Drops!);
        Assert.Equal(new BuffRule(4, Heal: 0, Damage: 0.1f, Stuns: false, Shields: false), rules.Buffs[rules.Skills[1001].Buff]);
    }

    [Theory]
    [InlineData("monster 7", "monster 8", "a.rules:1:9: 'monsterecontcs' has no 8.")]
    [InlineData("life 30 | ", "", "a.rules:1:1: Expected 'life' below this.")]
    [InlineData("timid", "stuns", "a.rules:2:24: Unknown statement 'stuns'.")]
    [InlineData("  buff 2", "  buff 1", "a.rules:5:8: There is no statement 'buff 1'.")]
    [InlineData("skill 1001", "buff 2\n  lasts 1\nskill 1001", "a.rules:8:6: 2 is defined twice.")]
    [InlineData("drop 2001", "drop 2003", "a.rules:3:8: There is no item 2003.")]
    [InlineData("count 3", "count 4", "a.rules:3:36: A stack of item 2002 has at most 3.")]
    [InlineData("skill 1001\n  buff 2", "herb 1\n  item 2003", "a.rules:5:8: There is no item 2003.")]
    [InlineData(Rules, "", "monsterecontcs.table.json:1:1: There is no statement 'monster 7'")]
    public void Mistake_is_reported_at_its_line(string right, string wrong, string problem)
    {
        workspace.Write("a.rules", Rules.Replace(right, wrong, StringComparison.Ordinal));
        Assert.Contains(problem, Assert.Single(workspace.Pack().Problems).ToString(), StringComparison.Ordinal);
    }

    /// <summary>
    /// The cases are a coin amount that is no number, an unknown use, a buff without a statement,
    /// and a stack size of 0.
    /// </summary>
    [Theory]
    [InlineData("88", "many")]
    [InlineData("coins", "coin")]
    [InlineData("\"2\"", "\"1\"")]
    [InlineData("[2001, 1", "[2001, 0")]
    public void Item_that_the_server_could_not_handle_is_refused(string right, string wrong)
    {
        workspace.Write("a.rules", Rules);
        workspace.Write("exlfile/itemecont.table.json", Items.Replace(right, wrong, StringComparison.Ordinal));
        Assert.Equal("exlfile/itemecont.table.json", Assert.Single(workspace.Pack().Problems).Path);
    }

    [Theory]
    [InlineData("[7] [8]", "2:5: ")]
    [InlineData("[7], [7]", "2:6: An earlier row has the key 7.")]
    [InlineData("[7], 8", "2:6: Expected an array.")]
    public void Broken_table_is_reported_instead_of_the_rules_that_refer_to_it(string rows, string expected)
    {
        workspace.Write("a.rules", Rules);
        workspace.Write("exlfile/monsterecontcs.table.json", $"[[\"id\"],\n{rows}]");
        Assert.StartsWith($"exlfile/monsterecontcs.table.json:{expected}", Assert.Single(workspace.Pack().Problems).ToString());
    }
}
