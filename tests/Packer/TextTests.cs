/*
 * Checks that texts exist in both Chinese and English and that whatever refers to a text finds it.
 * Each test writes small sources into its own workspace, packs them and looks at the problems or
 * at the files produced.
 */
using System.Text;

namespace Vorn.Packing.Tests;

public sealed class TextTests : IDisposable
{
    readonly PackWorkspace workspace = new();

    public void Dispose() => workspace.Dispose();

    [Theory]
    [InlineData("b.texts", "bag.use \"使用\"", "needs a Chinese and an English text")]
    [InlineData("b.texts", "bag.use \"\" \"Use\"", "needs a Chinese and an English text")]
    [InlineData("b.texts", "bag.use \"使用\" \"Use\" \"Usar\"", "can't take a third language")]
    [InlineData("b.tips", "Sure_Title \"OK\"", "needs a Chinese and an English text")]
    [InlineData("b.texts", "bag.use \"Use\" \"使用\"", "contains Chinese")]
    [InlineData("b.texts", "bag.count \"数量 %s\" \"Owned\"", "same placeholders")]
    [InlineData("b.texts", "bag.sort \"排序\" \"Order\"", "already used")]
    [InlineData("b.lua", "show(tr(\"shop.buy\"))", "no text 'shop.buy'")]
    [InlineData("b.lua", "local keys = { 'bag.sort', 'bag.srot' }", "no text 'bag.srot'")]
    [InlineData("b.lua", "show(\"整理\")", "Move this text")]
    [InlineData("b.panel.json", """{ "t": { "type": "text_1", "text": 7 } }""", "no text '7'")]
    [InlineData("funcecontcs.table.json", """[["id", "title -> texts"], [1, "bag.srot"]]""", "no text 'bag.srot'")]
    public void Incomplete_or_missing_text_is_refused(string file, string line, string error)
    {
        workspace.Write("a.texts", "bag.sort \"整理\" \"Sort\"");
        workspace.Write(file, "\n" + line);
        var problem = Assert.Single(workspace.Pack().Problems);
        Assert.Equal((file, 2), (problem.Path, problem.Line));
        Assert.Contains(error, problem.Text);
    }

    [Fact]
    public void Removing_a_text_fails_the_unchanged_table_that_uses_it()
    {
        workspace.Write("a.texts", "bag.sort \"整理\" \"Sort\"");
        workspace.Write("funcecontcs.table.json", """[["id", "title -> texts"], [1, "bag.sort"]]""");
        Assert.Empty(workspace.Pack().Problems);
        // Replaces the whole file, so bag.sort is gone while the table stays as it was. The
        // problem must name the table, which therefore has to be checked again.
        workspace.Write("a.texts", "bag.use \"使用\" \"Use\"");
        Assert.Equal("funcecontcs.table.json", Assert.Single(workspace.Pack().Problems).Path);
    }

    [Fact]
    public void Tips_become_one_file_per_language()
    {
        // The doubled backslash puts a backslash and an n into the source, not a line break; the
        // single one ends the first entry.
        workspace.Write("hot.tips", "A \"一\\n二\" \"One\\nTwo\"\nB \"三\" \"Three\"");
        workspace.Pack();
        var files = workspace.Files();
        // An escaped line break inside a tip is written as #n, because a real one separates the
        // tips. The keys A and B are not written, and no newline follows the last tip.
        Assert.Equal("One#nTwo\nThree", Encoding.UTF8.GetString(files["hot.txt"]));
        Assert.Equal("一#n二\n三", Encoding.UTF8.GetString(files["Chinese/hot.txt"]));
    }
}
