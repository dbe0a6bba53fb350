using System.Collections;
using System.Collections.Frozen;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.UI.CellRepeats;
using static Vorn.UI.CellUsers;

namespace Vorn.UI;

/// <summary>Handles one kind of cell update request: which value is stored, and how it is applied to the panel.</summary>
/// <param name="Code">The request's <see cref="DDataUpdateReq.opertateType"/>.</param>
/// <param name="Users">The containers that support the request; the others ignore it.</param>
/// <param name="Repeats">When a request is applied even though its value is unchanged.</param>
/// <param name="GetValue">Extracts the value from the request.</param>
sealed record CellRule(
    int Code, CellUsers Users, CellRepeats Repeats, Func<DDataUpdateReq, object?> GetValue,
    Action<UICompInstance, string, object?> Show)
{
    public const int ItemIcon = 5, ItemIconSelected = 6, ButtonProp = 11;

    // Listed in the order in which they are applied to a cell.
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
        Of(16, Queues, No, static r => r.floatValue, static (p, id, fraction) => p.SetImgProgress(id, fraction)),
        Of(13, Both, IfEmpty, static r => r.floatValue, static (p, id, fraction) => p.SetProgress(id, fraction)),
        Of(14, Both, No, static r => FormatChangeTool.ChangeFloatArrayToColor(r.fArray),
            static (p, id, color) => p.SetColor(id, color)),
        Of(18, Queues, No, static r => r.intValue, static (p, id, count) => p.SetInTextCharNumInLine(id, count)),
        Of(15, Both, No, static r => r.itemIconProp, static (p, id, dot) => p.SetPoint(id, dot)),
        // Cells don't blink, but the request creates the element's record, and with it the reset of its selection mark.
        Of<object?>(17, Lists, No, static _ => null, static (_, _, _) => { }),
        Of(19, Both, IfNotNull, static r => r.sprite, static (p, id, sprite) => p.SetImageSprite(id, sprite)),
        Of(21, Both, Always, static r => r.intValue, static (p, id, state) => p.SetChangeState(id, state)),
        Of(22, Both, IfEmpty, static r => r.compContent, static (p, id, text) => p.SetButtonRTopText(id, text)),
        Of(23, Both, IfEmpty, static r => r.compContent, static (p, id, text) => p.SetButtonOrderText(id, text)),
        Of(20, Both, Always, static r => r.intArray, static (p, id, effects) => p.SetEffect(id, effects)),
        Of(36, Both, Always, static r => r.stringArray, static (p, id, colors) => p.SetGradientColor(id, colors)),
        Of(30, Both, Always, static r => r.uintValue, static (p, id, outline) => p.SetTextOutLineByID(id, outline)),
        Of(38, Both, Always, static r => r.fArray, static (p, id, size) => p.SetSize(id, size)),
        Of(39, Both, Always, static r => r.fArray, static (p, id, position) => p.SetPos(id, position)),
        Of(40, Both, Always, static r => r.intValue, static (p, id, anchor) => p.SetAlignment(id, anchor)),
        Of(42, Both, No, static r => r.floatValue, static (p, id, fraction) => p.SetPercentSize(id, fraction)),
        Of(43, Both, No, static r => r.colorArray, static (p, id, colors) => p.SetLerpFrontColor(id, colors)),
    }.Select(static (rule, order) => rule with { Order = order }).ToFrozenDictionary(static rule => rule.Code);

    public int Order { get; private init; }

    /// <summary>Returns null if this kind of container doesn't support the request.</summary>
    public static CellRule? Find(int code, CellUsers user) =>
        rules.TryGetValue(code, out var rule) && (rule.Users & user) != 0 ? rule : null;

    public bool ShouldApply(object? oldValue, object? newValue) => Repeats switch
    {
        Always => true,
        IfNotNull => newValue != null,
        IfEmpty when newValue is "" or 0 or 0f => true,
        _ => !StructuralComparisons.StructuralEqualityComparer.Equals(oldValue, newValue),
    };

    static CellRule Of<T>(
        int code, CellUsers users, CellRepeats repeats, Func<DDataUpdateReq, T> getValue,
        Action<UICompInstance, string, T> show) =>
        new(code, users, repeats, request => getValue(request), (panel, id, value) => show(panel, id, (T)value!));

    static Vector3 Vector(in DDataUpdateReq request) => FormatChangeTool.ChangeFloatArrayToVec3(request.fArray);

    /// <summary>The element is a text, an image or a button; the two calls that don't match its type do nothing.</summary>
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

    /// <summary>An empty string or 0 is always reapplied.</summary>
    IfEmpty,

    /// <summary>Any non-null value is reapplied.</summary>
    IfNotNull,
    Always,
}
