using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A text with inline emoji and links, as used in the chat: "[012#01#smile]" and "[014#-1#Shop#42]". Each emoji is laid out as
/// a run of "X" placeholders and drawn over them.
/// </summary>
/// <remarks>Has no touch area. The owning <see cref="TextView"/> forwards the touch messages that scripts post.</remarks>
public sealed partial class InlineText : Text
{
    readonly InlineMarkup markup = new(static tag => InlineManager.Instance.GetSpriteInfoGroupAways(tag));
    string _OldText = "", _OutputText = "";
    int[]? breaks;
    int charNumInLine;

    /// <summary>Size of emoji whose tag has a "_" suffix. Takes effect when the text next changes.</summary>
    public float? emojiSize { get => markup.emojiSize; set => markup.emojiSize = value; }

    /// <summary>The parsed segments of the text.</summary>
    public IReadOnlyList<BaseSplitString> splitList => markup.splitList;

    protected override string Shown => _OutputText;

    protected override int[]? Breaks => breaks;

    /// <summary>Sets the line width at which an emoji starts a new line. Used only when wrapping is disabled.</summary>
    /// <param name="num">In half-width characters; 0 for no limit. Takes effect when the text next changes.</param>
    public void SetCharNumInLine(int num) => charNumInLine = num;

    public override void MarkVerticesDirty()
    {
        CheckTextChange(false);
        base.MarkVerticesDirty();
    }

    public void CheckTextChange(bool forceRedraw)
    {
        if (Content == _OldText && !forceRedraw) return;
        _OldText = Content;
        // The limit is only an estimate; with wrapping enabled it would break lines too early.
        markup.charNumInLine = Wrap ? 0 : charNumInLine;
        markup.SplitString2StrType(Content);
        _OutputText = markup.CovertStrType2Str();
        breaks = markup.FindBreaks();
        _listSpriteInfo.Clear();
        _listSpriteInfo.AddRange(markup.splitList.OfType<EmojiSplitString>().Where(static emoji => emoji.group != null));
        if (_spriteGraphicInfo is not { _SpriteGraphic: var graphic } || !graphic.Exists()) return;
        graphic.SetMesh(null);
        graphic.Enabled = markup.isSupportImageText;
    }

    protected override void OnCreated()
    {
        AddSpriteGraphic();
        (Markup, AlignByGeometry) = (true, true);
    }

    protected override void OnUpdate()
    {
        if (markup.isSupportEmoji) DrawSpriteAnimation();
    }

    protected override void Populate(Geometry into)
    {
        if (!markup.isSupportImageText || !Font.Exists())
        {
            base.Populate(into);
            return;
        }
        // Adding new glyphs may rebuild the font atlas. The layout handles that itself, so ignore the notification.
        IgnoresFont = true;
        LayOut(into);
        IgnoresFont = false;
        foreach (var segment in markup.splitList)
        {
            // Emoji placeholders are not drawn.
            if (segment is EmojiSplitString) continue;
            AddCharacters(into, segment.FirstCharacter, segment.FirstCharacter + segment.content.Length);
        }
        CalcQuadInfo();
        CalcBoundsInfo(into);
    }
}
