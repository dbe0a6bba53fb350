/*
 * Checks the shortening of text by display width and the abbreviation of large counts.
 */
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class TextToolTests : IDisposable
{
    readonly GameStage stage = new();

    /// <summary>
    /// The stage must exist first, as this replaces a lookup in its shared tables.
    /// </summary>
    public TextToolTests() => Shared.Of<ScriptTables>().Text = static (_, id) => id == 612014 ? "万" : "{亿}";

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// A length of 2 allows four units. After a cut the weight includes the first character that
    /// did not fit, so abcdef gives 5.
    /// </summary>
    [Theory]
    [InlineData("abc", 5, "abc", 6)]
    [InlineData("abcdef", 2, "abcd", 5)]
    [InlineData("你好吗", 2, "你好", 6)]
    [InlineData("a你b好", 2, "a你b", 6)]
    [InlineData("a😀😀", 2, "a😀", 5)]
    [InlineData("", 2, "", 0)]
    [InlineData(null, 2, null, 0)]
    public void Text_is_truncated_at_a_character_boundary(string? text, int length, string? rest, int weight) =>
        Assert.Equal((rest, weight), TextTool.ClampString(text, length, nameLimitState: true));

    /// <summary>
    /// Digits are cut, not rounded: 99999999 stays below ten thousand units.
    /// </summary>
    [Theory]
    [InlineData(99999.9, 2, "99999")]
    [InlineData(100000, 0, "10万")]
    [InlineData(123456, 1, "12.3万")]
    [InlineData(120000, 1, "12万")]
    [InlineData(100000000, 0, "10000万")]
    [InlineData(99999999, 2, "9,999.99万")]
    [InlineData(2.5e8, 0, "2{亿}")]
    public void Large_counts_are_abbreviated_with_a_unit(double count, int digits, string shown) =>
        Assert.Equal(shown, TextTool.ConvertToBigCount(count, digits));
}
