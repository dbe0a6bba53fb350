/*
 * Checks how player-written text with bracketed emoji and link tags is cut into segments and
 * turned back into display text. Each test hands its text to Read, which has one InlineMarkup
 * split it and then build the output, and afterwards inspects the splitList and flags that the
 * split left behind. A tag reads [count#id#name], where the count covers the characters between
 * the brackets: 012#01#smile has 12. Segment indices advance by four for each output character, so
 * an emoji after one letter begins at 4.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Parsing of emoji and link tags in player-written text.</summary>
public sealed class InlineMarkupTests
{
    /// <summary>
    /// The tag unknown has no sprite group, so its emoji takes no space in the output. Three frames
    /// for wave and one for other tags let a test choose animation by name alone.
    /// </summary>
    readonly InlineMarkup markup = new(tag => tag == "unknown" ? null : Group(frames: tag == "wave" ? 3 : 1));

    /// <summary>"smile" is two letters wide.</summary>
    [Theory]
    [InlineData("a[012#01#smile]b", "aXXb", "a|Emoji smile 4-10|b")]
    [InlineData("[014#-1#Shop#42]", "Shop", "Link -1 Shop>42 underlined 0-15")]
    [InlineData("[011#-2#Shop]!", "Shop!", "Link -2 Shop> 0-15|!")]
    [InlineData("[016#-3#[a]b]#c#d]", "[a]b]", "Link -3 [a]b]>c underlined 0-19")]
    [InlineData("<b>[012#01#smile]</b>", "<b>XX</b>", "<b>|Emoji smile 12-18|</b>")]
    [InlineData("[014#01#unknown]", "", "Emoji unknown 0--2")]
    // Malformed tags.
    [InlineData("[013#01#smile]", "[013#01#smile]", "[013#01#smile]")]
    [InlineData("[012#00#smile]", "[012#00#smile]", "[012#00#smile]")]
    [InlineData("[999#01#smile]", "[999#01#smile]", "[999#01#smile]")]
    [InlineData("[-12#01#smile]", "[-12#01#smile]", "[-12#01#smile]")]
    [InlineData("[012#01#smil", "[012#01#smil", "[012#01#smil")]
    [InlineData("[012#0", "[012#0", "[012#0")]
    [InlineData("[[012#01#smile]", "[XX", "[|Emoji smile 4-10")]
    [InlineData("1 < 2 [", "1 < 2 [", "1 < 2 [")]
    [InlineData("<<>>", "<<>>", "<<>|>")]
    public void Text_is_split_into_segments(string text, string output, string pieces)
    {
        Assert.Equal(output, Read(text));
        // An emoji ends at begin + 4 * letters - 2: two letters from 4 end at 10, and zero letters
        // from 0 end at -2. A link ends on its last index, so the four letters of Shop cover 0-15.
        Assert.Equal(pieces, string.Join('|', markup.splitList.Select(Describe)));
    }

    [Theory]
    [InlineData("heart", null, 2, 1.5f)]
    [InlineData("heart", 4f, 2, 1.5f)]
    [InlineData("heart_1", null, 2, 1.5f)]
    [InlineData("heart_1", 2.5f, 3, 2.5f)]
    [InlineData("heart_1", float.NaN, 0, float.NaN)]
    [InlineData("heart_1", 1e9f, 64, 1e9f)]
    [InlineData("rose_100000", null, 4, 3)]
    [InlineData("rose_100001_x", null, 6, 4.5f)]
    [InlineData("rose_many", null, 2, 1.5f)]
    [InlineData("rose_99999999999", null, 2, 1.5f)]
    public void Gifts_are_larger_than_other_emoji(string tag, float? size, int letters, float height)
    {
        // A plain heart ignores the size, while heart_1 takes it as its height. Without a size,
        // rose_100000 doubles the group's 2 x 1.5 and rose_100001_x triples it; a suffix that is
        // no number, or is too large for an int, leaves it unchanged.
        markup.emojiSize = size;
        // The seven extra characters are the three-digit count, the two-digit id and two hashes,
        // so heart gives 012.
        Read($"[{tag.Length + 7:D3}#01#{tag}]");
        var emoji = (EmojiSplitString)markup.splitList[0];
        Assert.Equal((letters, height), (emoji.length, emoji.height));
    }

    /// <summary>Letters count one, other characters two.</summary>
    [Theory]
    [InlineData("abcdefghi[012#01#smile]", "abcdefghi\nXX", 40)]
    [InlineData("abcdefg[012#01#smile]", "abcdefgXX", 28)]
    [InlineData("你好吗?[012#01#smile]", "你好吗?\nXX", 20)]
    [InlineData("你好吗？你好吗？[012#01#smile]", "你好吗？你好吗？XX", 32)]
    public void Emoji_that_does_not_fit_wraps_to_the_next_line(string text, string output, int begin)
    {
        markup.charNumInLine = 10;
        // The tuple is evaluated from left to right, so Read has refilled splitList before its
        // last piece is taken. The inserted line break counts as a character: nine letters and the
        // break put the emoji at 40.
        Assert.Equal((output, begin), (Read(text), markup.splitList[^1].beginIndex));
    }

    [Fact]
    public void Link_is_underlined_in_the_preceding_colour()
    {
        const string Link = "[011#-1#Shop]";
        Read($"{Link}<color=#ff0000>{Link}</color>, <color=blue>{Link}</color> {Link}");
        // A closing tag does not restore the earlier colour, so the last link still gets blue.
        Assert.Equal([null, "#ff0000", "blue", "blue"],
            markup.splitList.OfType<LinkSplitString>().Select(link => link.lineColorStr));
    }

    [Fact]
    public void Only_some_emoji_are_animated()
    {
        Read("[012#01#smile]");
        Assert.Equal((true, false), (markup.isSupportImageText, markup.isSupportEmoji));
        Read("[011#01#wave][012#01#smile]");
        Assert.True(markup.isSupportEmoji);
        // Text without tags must clear both flags, which the previous call had set.
        Read("plain <b>text</b>");
        Assert.Equal((false, false), (markup.isSupportImageText, markup.isSupportEmoji));
    }

    internal static SpriteInfoGroup Group(int frames)
    {
        var sprite = new Sprite(new Texture2D(1, 1), new Rect(0, 0, 1, 1), Vector2.Zero);
        return new SpriteInfoGroup
        {
            width = 2,
            height = 1.5f,
            listSpriteInfor = [.. Enumerable.Range(0, frames).Select(i => new SpriteInfor(i, sprite, new Vector2[4]))],
        };
    }

    string Read(string text)
    {
        markup.SplitString2StrType(text);
        return markup.CovertStrType2Str();
    }

    static string Describe(BaseSplitString piece) => piece switch
    {
        EmojiSplitString emoji => $"Emoji {emoji.tag} {emoji.beginIndex}-{emoji.endIndex}",
        LinkSplitString link =>
            $"Link {link.id} {link.name}>{link.arg}{(link.showLine ? " underlined" : "")} {link.beginIndex}-{link.endIndex}",
        _ => piece.content,
    };
}
