/*
 * Packs one call of a panel setter into a value that can be stored and replayed. Each static
 * factory picks a type number and puts the argument into the payload field of the matching kind;
 * Apply later looks the number up in Handlers, whose entry reads that same field and calls the
 * setter. Number, factory, field and handler therefore have to agree, and nothing checks this at
 * compile time. A new kind of change needs an unused number, a factory and a handler entry.
 */
using System.Collections.Frozen;
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// A panel change that is deferred until the panel has loaded. Arrays are stored by reference, so modifying one later also
/// modifies the request.
/// </summary>
public struct CompChangeReq(int reqType, string? elemId)
{
    /// <summary>The setter for each request type. Types without an entry can be queued but have no effect.</summary>
    static readonly FrozenDictionary<int, Action<CompChangeReq, UICompInstance>> Handlers =
        new Dictionary<int, Action<CompChangeReq, UICompInstance>>
        {
            [1] = static (r, panel) => panel.SetGOPos(r.Xy),
            [3] = static (r, panel) => panel.SetPosByID(r.ElemId, r.Xy, r.boolUnit),
            [4] = static (r, panel) => panel.SetTextByID(r.ElemId, r.stringUnit),
            [5] = static (r, panel) => panel.SetTextByID(r.ElemId, r.intUnit),
            [6] = static (r, panel) => panel.SetImageSpriteByID(r.ElemId, r.stringUnit),
            [7] = static (r, panel) => panel.SetImageSpriteByID(r.ElemId, r.intUnit),
            [8] = static (r, panel) => panel.SetButtonSpriteByID(r.ElemId, r.stringUnit),
            [9] = static (r, panel) => panel.SetButtonSpriteByID(r.ElemId, r.intUnit),
            [10] = static (r, panel) => panel.SetItemICon(r.ElemId, r.intArray),
            [11] = static (r, panel) => panel.SetItemIConSelected(r.ElemId, r.intUnit),
            [12] = static (r, panel) => panel.SetRawImageProp(r.ElemId, r.intArray),
            [13] = static (r, panel) => panel.SetAngle(r.ElemId, r.vectorUnit.AsVector3()),
            [14] = static (r, panel) => panel.SetParent(r.transformUnit),
            [15] = static (r, panel) => panel.SetScaleByID(r.ElemId, r.Xy),
            [16] = static (r, panel) => panel.SetAlphaByID(r.ElemId, r.floatUnit),
            [17] = static (r, panel) => panel.SetIDActive(r.ElemId, r.boolUnit),
            [19] = static (r, panel) => panel.SetButtonProp(r.ElemId, r.floatArray),
            [20] = static (r, panel) => panel.SetButtonText(r.ElemId, r.stringUnit),
            [21] = static (r, panel) => panel.SetButtonTextByID(r.ElemId, r.intUnit),
            [22] = static (r, panel) => panel.SetProgress(r.ElemId, r.floatUnit),
            [23] = static (r, panel) => panel.SetColor(r.ElemId, r.Color),
            [24] = static (r, panel) => panel.SetPoint(r.ElemId, r.intArray),
            [25] = static (r, panel) => panel.SetImgProgress(r.ElemId, r.floatUnit),
            [27] = static (r, panel) => panel.SetInTextCharNumInLine(r.ElemId, r.intUnit),
            [28] = static (r, panel) => panel.SetImageSprite(r.ElemId, r.spriteUnit),
            [29] = static (r, panel) => panel.SetTexGradientByID(r.ElemId, r.stringArray),
            [30] = static (r, panel) => panel.SetTextOutLineByID(r.ElemId, r.uintUnit),
            [31] = static (r, panel) => panel.SetTextFontSizeByID(r.ElemId, r.intUnit),
            [32] = static (r, panel) => panel.SetChangeState(r.ElemId, r.intUnit),
            [33] = static (r, panel) => panel.SetButtonRTopText(r.ElemId, r.stringUnit),
            [34] = static (r, panel) => panel.SetEffect(r.ElemId, r.intArray),
            [36] = static (r, panel) => panel.SetGradientColor(r.ElemId, r.stringArray),
            [37] = static (r, panel) => panel.SetButtonOrderText(r.ElemId, r.stringUnit),
            [38] = static (r, panel) => panel.SetSize(r.ElemId, r.floatArray),
            [39] = static (r, panel) => panel.SetPos(r.ElemId, r.floatArray),
            [40] = static (r, panel) => panel.SetAlignment(r.ElemId, r.intUnit),
            [41] = static (r, panel) => panel.SetTextEmojiSize(r.ElemId, r.floatUnit),
            [42] = static (r, panel) => panel.SetPercentSize(r.ElemId, r.floatUnit),
            [43] = static (r, panel) => panel.SetLerpFrontColor(r.ElemId, r.colorArray),
        }.ToFrozenDictionary();

    /// <summary>
    /// Types 3 and 17 read this. Fields that a factory does not set keep their defaults, so a
    /// handler that reads the wrong field gets false, 0 or null instead of an error.
    /// </summary>
    public bool boolUnit;
    /// <summary>
    /// Shared by plain numbers and table ids; only the type tells them apart. Type 31 passes it on
    /// as a font size, type 5 as a text id.
    /// </summary>
    public int intUnit;
    public uint uintUnit;
    public float floatUnit;
    public string? stringUnit;

    /// <summary>A vector or a colour.</summary>
    public Vector4 vectorUnit;

    public Sprite? spriteUnit;
    public Transform? transformUnit;
    public bool[]? boolArray;
    public int[]? intArray;
    public float[]? floatArray;
    public string[]? stringArray;
    public Vector4[]? vectorArray;
    public Color[]? colorArray;

    /// <summary>
    /// Changing the type does not move the payload. A request made as type 4 with a text and then
    /// set to 5 would apply intUnit, which is still 0. As this is a struct, setting it on a copy
    /// leaves the stored request as it was.
    /// </summary>
    public int ReqType { readonly get => reqType; set => reqType = value; }

    /// <summary>Null for a change to the panel itself.</summary>
    public string? ElemId { readonly get => elemId; set => elemId = value; }

    /// <summary>
    /// Undoes the padding of the factories for types 1, 3 and 15: a position (10, 20) is stored as
    /// (10, 20, 0, 0) and comes back as (10, 20).
    /// </summary>
    readonly Vector2 Xy => new(vectorUnit.X, vectorUnit.Y);

    /// <summary>
    /// Rebuilds the colour that SetColor stored through ToVector, so the four components must be
    /// passed in the order in which ToVector writes them.
    /// </summary>
    readonly Color Color => new(vectorUnit.X, vectorUnit.Y, vectorUnit.Z, vectorUnit.W);

    /// <summary>
    /// Has no element id, as it moves the whole panel. Two such requests still match in Replaces,
    /// because null equals null there.
    /// </summary>
    public static CompChangeReq SetGOPos(Vector2 pos) => new(1, null) { vectorUnit = new Vector4(pos, 0, 0) };

    /// <summary>
    /// Fills two payload fields, and the handler for type 3 needs both: the position and the adapt
    /// flag.
    /// </summary>
    public static CompChangeReq SetPosByID(string? id, Vector2 pos, bool adapt) =>
        new(3, id) { vectorUnit = new Vector4(pos, 0, 0), boolUnit = adapt };

    public static CompChangeReq SetTextByID(string? id, string? text) => new(4, id) { stringUnit = text };

    /// <summary>
    /// Stores the id, not its text; the panel receives the id only in Apply. Replaces compares type
    /// numbers, so this request (5) and one with a literal text (4) for the same element do not
    /// supersede each other.
    /// </summary>
    public static CompChangeReq SetTextByID(string? id, int stringID) => new(5, id) { intUnit = stringID };

    public static CompChangeReq SetImageSpriteByID(string? id, string? imgPath) => new(6, id) { stringUnit = imgPath };

    public static CompChangeReq SetImageSpriteByID(string? id, int imgID) => new(7, id) { intUnit = imgID };

    public static CompChangeReq SetButtonSpriteByID(string? id, string? imgPath) => new(8, id) { stringUnit = imgPath };

    public static CompChangeReq SetButtonSpriteByID(string? id, int btnImgID) => new(9, id) { intUnit = btnImgID };

    public static CompChangeReq SetItemICon(string? id, int[]? itemProps) => new(10, id) { intArray = itemProps };

    public static CompChangeReq SetItemIConSelected(string? id, int selected) => new(11, id) { intUnit = selected };

    public static CompChangeReq SetRawImageProp(string? id, int[]? props) => new(12, id) { intArray = props };

    /// <summary>
    /// The fourth component is only padding, which AsVector3 drops again in the handler.
    /// </summary>
    public static CompChangeReq SetAngle(string? id, Vector3 angle) => new(13, id) { vectorUnit = new Vector4(angle, 0) };

    /// <summary>
    /// Acts on the panel itself, like SetGOPos. Both have a null id, so only their types, 14 and 1,
    /// keep one from superseding the other.
    /// </summary>
    public static CompChangeReq SetParent(Transform? parent) => new(14, null) { transformUnit = parent };

    public static CompChangeReq SetScaleByID(string? id, Vector2 scale) => new(15, id) { vectorUnit = new Vector4(scale, 0, 0) };

    public static CompChangeReq SetAlphaByID(string? id, float alpha) => new(16, id) { floatUnit = alpha };

    public static CompChangeReq SetIDActive(string? id, bool active) => new(17, id) { boolUnit = active };

    public static CompChangeReq SetButtonProp(string? id, float[]? buttonProp) => new(19, id) { floatArray = buttonProp };

    public static CompChangeReq SetButtonText(string? id, string? compContent) => new(20, id) { stringUnit = compContent };

    public static CompChangeReq SetButtonTextByID(string? id, int contentID) => new(21, id) { intUnit = contentID };

    public static CompChangeReq SetProgress(string? id, float progress) => new(22, id) { floatUnit = progress };

    public static CompChangeReq SetColor(string? id, Color col) => new(23, id) { vectorUnit = col.ToVector() };

    public static CompChangeReq SetPoint(string? id, int[]? itemProps) => new(24, id) { intArray = itemProps };

    public static CompChangeReq SetImgProgress(string? id, float progress) => new(25, id) { floatUnit = progress };

    public static CompChangeReq ChangeBlinkState(string? id, bool isActive) => new(26, id) { boolUnit = isActive };

    public static CompChangeReq SetInTextCharNumInLine(string? id, int num) => new(27, id) { intUnit = num };

    /// <summary>
    /// Keeps a reference to the sprite itself, while types 6 and 7 keep a path or an id for the
    /// panel to use in Apply.
    /// </summary>
    public static CompChangeReq SetImageSprite(string? id, Sprite? sp) => new(28, id) { spriteUnit = sp };

    /// <summary>
    /// The panel's setter is spelled SetTexGradientByID. Names can differ between factory and
    /// setter, as they also do for types 32 and 41, so follow the number.
    /// </summary>
    public static CompChangeReq SetTextGradientByID(string? id, string[]? ids) => new(29, id) { stringArray = ids };

    public static CompChangeReq SetTextOutLineByID(string? id, uint outlineId) => new(30, id) { uintUnit = outlineId };

    public static CompChangeReq SetTextFontSizeByID(string? id, int num) => new(31, id) { intUnit = num };

    public static CompChangeReq SetChangeStateByID(string? id, int value) => new(32, id) { intUnit = value };

    public static CompChangeReq SetButtonRTopText(string? id, string? compContent) => new(33, id) { stringUnit = compContent };

    public static CompChangeReq SetEffect(string? id, int[]? effectArray) => new(34, id) { intArray = effectArray };

    /// <summary>
    /// Takes strings despite the parameter's name, so they go into stringArray. The field
    /// colorArray belongs to type 43, which holds real colours.
    /// </summary>
    public static CompChangeReq SetGradientColor(string? id, string[]? colorArray) => new(36, id) { stringArray = colorArray };

    public static CompChangeReq SetButtonOrderText(string? id, string? compContent) => new(37, id) { stringUnit = compContent };

    public static CompChangeReq SetSize(string? id, float[]? size) => new(38, id) { floatArray = size };

    /// <summary>
    /// Separate from SetPosByID: this is type 39 with a float array, that is type 3 with a vector
    /// and a flag, so neither supersedes the other. The array is passed on as it is, null included.
    /// </summary>
    public static CompChangeReq SetPos(string? id, float[]? pos) => new(39, id) { floatArray = pos };

    public static CompChangeReq SetAlignment(string? id, int value) => new(40, id) { intUnit = value };

    public static CompChangeReq SetEmojiSize(string? id, float value) => new(41, id) { floatUnit = value };

    public static CompChangeReq SetPercentSize(string? id, float value) => new(42, id) { floatUnit = value };

    public static CompChangeReq SetLerpFrontColor(string? id, Color[]? array) => new(43, id) { colorArray = array };

    /// <summary>
    /// Does not check that the panel has loaded; the caller has to choose the moment. The handler
    /// gets a copy of the request, so applying it leaves this one unchanged, and an exception from
    /// the setter reaches the caller.
    /// </summary>
    public readonly void Apply(UICompInstance uiPnl)
    {
        // A type without a handler is skipped silently. That includes a default request, whose
        // type is 0.
        if (Handlers.TryGetValue(reqType, out var handler)) handler(this, uiPnl);
    }

    /// <summary>True if both requests have the same type and element, so that the later one supersedes the earlier.</summary>
    internal readonly bool Replaces(in CompChangeReq other) => reqType == other.ReqType && elemId == other.ElemId;
}
