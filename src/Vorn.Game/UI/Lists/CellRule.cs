using System.Collections;
using System.Collections.Frozen;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.UI.CellRepeats;
using static Vorn.UI.CellUsers;

namespace Vorn.UI;

/// <summary>What becomes of one kind of request for a cell: what is kept of it, and how the cell's panel shows that.</summary>
/// <param name="Code">The request's <see cref="DDataUpdateReq.opertateType"/>.</param>
/// <param name="Users">Those whose cells know it; the others pass it over.</param>
/// <param name="Repeats">When a request counts that brings what is there already.</param>
/// <param name="Take">Gives the value that belongs to the code.</param>
sealed record CellRule(
    int Code, CellUsers Users, CellRepeats Repeats, Func<DDataUpdateReq, object?> Take,
    Action<UICompInstance, string, object?> Show)
{
    public const int ItemIcon = 5, ItemIconSelected = 6, ButtonProp = 11;

    // In the order in which a cell shows them.
    static readonly FrozenDictionary<int, CellRule> rules = new CellRule[]
    {
        Of(41, Queues, No, static r => r.floatValue, static (p, id, size) => p.SetTextEmojiSize(id, size)),
        Of(1, Both, IfEmpty, static r => r.compContent, ShowContent),
        Of(12, Lists, IfEmpty, static r => r.intValue, ShowContent),
        Of(2, Both, No, static r => Vector(r), static (p, id, angle) => p.SetAngle(id, angle)),
        Of(3, Both, No, static r => Vector(r), static (p, id, scale) => p.SetScaleByID(id, scale.Xy())),
        Of(4, Both, No, static r => r.boolValue, static (p, id, on) => p.SetIDActive(id, on)),
        Of(ItemIcon, Both, No, static r => r.itemIconProp, static (p, id, icon) => p.SetItemICon(id, icon)),
        Of(ItemIconSelected, Lists, No, static r => r.itemIconSelected, static (p, id, mark) => p.SetItemIConSelected(id, mark)),
        Of(7, Lists, No, static r => r.rawImageProp, static (p, id, props) => p.SetRawImageProp(id, props)),
        Of(ButtonProp, Both, No, static r => r.fArray, static (p, id, props) => p.SetButtonProp(id, props)),
        Of(9, Both, IfEmpty, static r => r.compContent, static (p, id, text) => p.SetButtonText(id, text)),
        Of(10, Lists, IfEmpty, static r => r.intValue, static (p, id, text) => p.SetButtonTextByID(id, text)),
        Of(16, Queues, No, static r => r.floatValue, static (p, id, share) => p.SetImgProgress(id, share)),
        Of(13, Both, IfEmpty, static r => r.floatValue, static (p, id, share) => p.SetProgress(id, share)),
        Of(14, Both, No, static r => FormatChangeTool.ChangeFloatArrayToColor(r.fArray),
            static (p, id, color) => p.SetColor(id, color)),
        Of(18, Queues, No, static r => r.intValue, static (p, id, count) => p.SetInTextCharNumInLine(id, count)),
        Of(15, Both, No, static r => r.itemIconProp, static (p, id, dot) => p.SetPoint(id, dot)),
        Of(19, Both, IfGiven, static r => r.sprite, static (p, id, sprite) => p.SetImageSprite(id, sprite)),
        Of(21, Both, Always, static r => r.intValue, static (p, id, state) => p.SetChangeState(id, state)),
        Of(22, Both, IfEmpty, static r => r.compContent, static (p, id, text) => p.SetButtonRTopText(id, text)),
        Of(23, Both, IfEmpty, static r => r.compContent, static (p, id, text) => p.SetButtonOrderText(id, text)),
        Of(20, Both, Always, static r => r.intArray, static (p, id, effects) => p.SetEffect(id, effects)),
        Of(36, Both, Always, static r => r.stringArray, static (p, id, colors) => p.SetGradientColor(id, colors)),
        Of(30, Both, Always, static r => r.uintValue, static (p, id, outline) => p.SetTextOutLineByID(id, outline)),
        Of(38, Both, Always, static r => r.fArray, static (p, id, size) => p.SetSize(id, size)),
        Of(39, Both, Always, static r => r.fArray, static (p, id, place) => p.SetPos(id, place)),
        Of(40, Both, Always, static r => r.intValue, static (p, id, anchor) => p.SetAlignment(id, anchor)),
        Of(42, Both, No, static r => r.floatValue, static (p, id, share) => p.SetPercentSize(id, share)),
        Of(43, Both, No, static r => r.colorArray, static (p, id, colors) => p.SetLerpFrontColor(id, colors)),
    }.Select(static (rule, order) => rule with { Order = order }).ToFrozenDictionary(static rule => rule.Code);

    public int Order { get; private init; }

    /// <summary>None for a request that means nothing to these cells.</summary>
    public static CellRule? Find(int code, CellUsers user) =>
        rules.TryGetValue(code, out var rule) && (rule.Users & user) != 0 ? rule : null;

    public bool IsNews(object? before, object? now) => Repeats switch
    {
        Always => true,
        IfGiven => now != null,
        IfEmpty when now is "" or 0 or 0f => true,
        _ => !StructuralComparisons.StructuralEqualityComparer.Equals(before, now),
    };

    static CellRule Of<T>(
        int code, CellUsers users, CellRepeats repeats, Func<DDataUpdateReq, T> take, Action<UICompInstance, string, T> show) =>
        new(code, users, repeats, request => take(request), (panel, id, value) => show(panel, id, (T)value!));

    static Vector3 Vector(in DDataUpdateReq request) => FormatChangeTool.ChangeFloatArrayToVec3(request.fArray);

    /// <summary>The element is a text, an image or a button; the panel passes over the other two.</summary>
    static void ShowContent(UICompInstance panel, string id, string? content)
    {
        panel.SetTextByID(id, content);
        panel.SetImageSpriteByID(id, content);
        panel.SetButtonSpriteByID(id, content);
    }

    static void ShowContent(UICompInstance panel, string id, int content)
    {
        panel.SetTextByID(id, content);
        panel.SetImageSpriteByID(id, content);
        panel.SetButtonSpriteByID(id, content);
    }
}

[Flags]
enum CellUsers
{
    Lists = 1,
    Queues = 2,
    Both = Lists | Queues,
}

enum CellRepeats
{
    No,

    /// <summary>An empty text or 0 counts each time.</summary>
    IfEmpty,

    /// <summary>Each time, unless nothing comes.</summary>
    IfGiven,
    Always,
}
