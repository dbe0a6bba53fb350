using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A text with emoji and links, as players write them in the chat: "[012#01#smile]" and "[014#-1#Shop#42]". It lays out runs of X
/// for the emoji and draws these over them.
/// </summary>
/// <remarks>Touches don't reach it. Its element hands on what scripts tell of fingers.</remarks>
public sealed partial class InlineText : Text
{
    readonly InlineMarkup markup = new(static tag => InlineManager.Instance.GetSpriteInfoGroupAways(tag));
    string _OldText = "", _OutputText = "";
    int[]? breaks;
    int charNumInLine;

    /// <summary>Of emoji whose tag says more than the name of their group; from the next text on.</summary>
    public float? emojiSize { get => markup.emojiSize; set => markup.emojiSize = value; }

    /// <summary>The pieces of the text.</summary>
    public IReadOnlyList<BaseSplitString> splitList => markup.splitList;

    protected override string Shown => _OutputText;

    protected override int[]? Breaks => breaks;

    /// <summary>Says how long a line gets before an emoji begins a new one, in a text that doesn't break its lines itself.</summary>
    /// <param name="num">In letters; 0 for no limit. It counts from the next text on.</param>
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
        // The limit is an estimate; where lines are measured, it would only break them too early.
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
        // Glyphs that are drawn for the first time may move others, which the layout takes care of itself.
        IgnoresFont = true;
        LayOut(into);
        IgnoresFont = false;
        foreach (var piece in markup.splitList)
        {
            // The placeholders aren't seen.
            if (piece is EmojiSplitString) continue;
            AddCharacters(into, piece.FirstCharacter, piece.FirstCharacter + piece.content.Length);
        }
        CalcQuadInfo();
        CalcBoundsInfo(into);
    }
}
