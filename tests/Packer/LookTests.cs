using Vorn.Server;

namespace Vorn.Packing.Tests;

public sealed class LookTests : IDisposable
{
    const string Looks = """
        model 40 206
        item 1 cape quality 2 start
          wing 1 2 | pet 40
        item 2 mask
          morph 1 | wing 0 | baby-halo 3
        """;

    readonly PackWorkspace workspace = new();

    public LookTests()
    {
        workspace.Write("exlfile/charactorbaseinfoecont.table.json", """[["id"], [1], [2]]""");
        workspace.Write("exlfile/entityidecont.table.json", """[["id"], [206]]""");
        workspace.Write("exlfile/morphecont.table.json", """[["id"], [1]]""");
        string[] keys = ["cape", "cape_about", "mask", "mask_about"];
        workspace.Write("texts/a.texts", string.Join('\n', keys.Select(static key => $"item.{key} \"物\" \"Thing\"")));
    }

    public void Dispose() => workspace.Dispose();

    [Fact]
    public void Server_dresses_by_career_and_the_later_item_wins()
    {
        workspace.Write("a.looks", Looks);
        Assert.Empty(workspace.Pack().Problems);
        var book = LookBook.Read(File.ReadAllBytes(Path.Combine(workspace.Output, "server", "looks.json")));

        Assert.Equal(
            [(true, LookProperty.Wing), (false, LookProperty.Morph)], book.Items.Select(item => (item.Start, item.Slot)));
        Assert.Equal(2, book.Dress(Outfit.Bandit, career: 2, [1, 99])[LookProperty.Wing]);
        var look = book.Dress(Outfit.Bandit, career: 1, [2, 1]);
        Assert.Equal((0, 40, 3), (look[LookProperty.Wing], look[LookProperty.Pet], look[LookProperty.BabyHalo]));
    }

    [Fact]
    public void Look_can_be_given_like_any_other_item()
    {
        workspace.Write("a.looks", Looks);
        workspace.Write("a.rules", "career 1\n  life 1\ncareer 2\n  life 1\nherb 1\n  item 2");
        workspace.Write("exlfile/itemecont.table.json", """[["id", "stack"], [6000, 1]]""");
        Assert.Empty(workspace.Pack().Problems);
        var server = Path.Combine(workspace.Output, "server");
        var looks = LookBook.Read(File.ReadAllBytes(Path.Combine(server, "looks.json")));
        var bags = new BagRules([new() { id = 6000, stack = 1 }], [], looks);
        Assert.Equal(2, FightRules.Read(File.ReadAllBytes(Path.Combine(server, "rules.json")), bags).Herbs[1].Item);
    }

    [Theory]
    [InlineData("model 40 206", "model 40 no_such0", "a.looks:1:1: There is no part or prop 'no_such0'.")]
    [InlineData("pet 40", "pet 41", "a.looks:3:18: There is no model 41.")]
    [InlineData("wing 1 2", "wing 1 2 3", "a.looks:3:3: Expected one value, or one for each career.")]
    [InlineData("item 2", "item 1", "a.looks:4:6: The item 1 is defined twice.")]
    [InlineData("mask", "hood", "item.hood")]
    [InlineData("morph 1", "morph 2", "a.looks:5:9: 'morphecont' has no 2.")]
    public void Mistake_is_reported_at_its_line(string right, string wrong, string problem)
    {
        workspace.Write("a.looks", Looks.Replace(right, wrong, StringComparison.Ordinal));
        Assert.Contains(problem, Assert.Single(workspace.Pack().Problems).ToString(), StringComparison.Ordinal);
    }
}
