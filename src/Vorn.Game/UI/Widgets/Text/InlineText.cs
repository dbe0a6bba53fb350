using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// A text with inline emoji and links, as used in the chat: "[012#01#smile]" and "[014#-1#Shop#42]". Each emoji is laid out as
/// a run of "X" placeholders and drawn over them.
/// </summary>
/// <remarks>Has no touch area. The owning <see cref="TextView"/> forwards the touch messages that scripts post.</remarks>
public sealed class InlineText : Text
{
    /// <summary>Maximum distance between press and release, in pixels.</summary>
    const float MaxTapDistance = 1;

    readonly InlineMarkup markup = new(static tag => InlineManager.Instance.GetSpriteInfoGroupAways(tag));
    readonly InlineEmoji emoji = new();
    readonly InlineLinks links = new();
    string _OldText = "", _OutputText = "";
    int[]? breaks;
    int charNumInLine;
    Vector2 pressPos;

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
        markup.SplitString2StrType(TextGenerator.Clip(Content));
        _OutputText = markup.CovertStrType2Str();
        breaks = markup.FindBreaks();
        emoji.Read(markup);
        links.Read(markup);
    }

    public void OnFingerPress(int messageID, Vector2 vec) => pressPos = vec;

    /// <param name="order">Sorting order of the panel that the touch targets.</param>
    /// <param name="uiPnlOrder">Sorting order of the panel that contains this text.</param>
    public void OnFingerRelease(int messageID, Vector2 vec, int order, int uiPnlOrder)
    {
        if (order == uiPnlOrder && Vector2.Distance(vec, pressPos) <= MaxTapDistance) OnPointerClick(vec);
    }

    /// <summary>Posts hrefClickMsg if there is a link at the position.</summary>
    /// <param name="pos">In screen pixels.</param>
    public void OnPointerClick(Vector2 pos)
    {
        if (CamManager.Instance.UICam is not { } camera) return;
        if (links.FindAt(Transform.Rect!.ScreenToLocal(pos, camera)) is not { } link) return;
        NotificationManager.Instance.PostMessage(ENotificationInfo.hrefClickMsg, new HrefMsgInfo(link.id, link.name, link.arg));
    }

    protected override void OnCreated()
    {
        emoji.AddSpriteGraphic(this, isEnabled: markup.isSupportImageText);
        Markup = true;
        AlignByGeometry = true;
    }

    protected override void OnUpdate()
    {
        if (markup.isSupportEmoji) emoji.DrawSpriteAnimation(this, App.Clock.Delta);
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
        emoji.CalcQuadInfo(this, Layout);
        links.CalcBoundsInfo(this, Layout, into);
    }
}
