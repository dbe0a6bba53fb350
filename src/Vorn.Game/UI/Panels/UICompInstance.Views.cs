/*
 * Resolves an element id through GetElement and returns either the element or one value read from
 * it. The typed lookups share Find, so an unknown id and an element of another type both give
 * null. The geometry getters fall back to zero, so a zero result does not prove that the element
 * is missing.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Typed element lookups and geometry getters. The geometry getters return zero for a missing element.</summary>
public sealed partial class UICompInstance
{
    [ForScripts]
    public UIComponent? GetViewByID(string? id) => GetElement(id);

    [ForScripts]
    public TextView? GetTextViewByID(string? id) => Find<TextView>(id);

    [ForScripts]
    public ImageView? GetImageViewByID(string? id) => Find<ImageView>(id);

    [ForScripts]
    public ButtonView? GetButtonViewByID(string? id) => Find<ButtonView>(id);

    [ForScripts]
    public RawImageView? GetRawImageViewByID(string? id) => Find<RawImageView>(id);

    [ForScripts]
    public ProgressBarElem? GetProgressBarElemByID(string? id) => Find<ProgressBarElem>(id);

    [ForScripts]
    public ScrollView? GetScrollViewByID(string? id) => Find<ScrollView>(id);

    [ForScripts]
    public DynamicListView? GetDynamicListViewByID(string? id) => Find<DynamicListView>(id);

    [ForScripts]
    public DynamicQueueView? GetDQueueViewByID(string? id) => Find<DynamicQueueView>(id);

    [ForScripts]
    public InputFieldView? GetInputfieldViewByID(string? id) => Find<InputFieldView>(id);

    /// <summary>In creation order.</summary>
    public List<ButtonView> GetAllButtonView() => buttonElemList;

    /// <summary>
    /// The null check covers the whole chain, so Xy is not reached for a missing element. Only x
    /// and y are kept.
    /// </summary>
    [ForScripts]
    public Vector2 GetPosByID(string? id) => GetElement(id)?.GetPosition(false).Xy() ?? Vector2.Zero;

    [ForScripts]
    public Vector2 GetPivotByID(string? id) => GetElement(id)?.GetPivot() ?? Vector2.Zero;

    /// <summary>Returns the size from the description, scaled to the screen, rather than the current size.</summary>
    [ForScripts]
    public Vector2 GetSizeByID(string? id) =>
        (GetElement(id)?.Data.rtCompData?.deltaSize ?? Vector2.Zero) * UIRoot.ScaleFactorBaseOn720;

    /// <summary>
    /// A missing element gives an all-zero rectangle, which PanelArea would take as no clipping.
    /// </summary>
    [ForScripts]
    public Rect GetRectByID(string? id) => GetElement(id)?.GetRect(false) ?? default;

    /// <summary>
    /// The fallback is zero, not the neutral one: a size of 40 multiplied by it becomes 0.
    /// </summary>
    [ForScripts]
    public Vector2 GetScaleByID(string? id) => GetElement(id)?.GetScale(false) ?? Vector2.Zero;

    /// <summary>Returns the world-space position.</summary>
    [ForScripts]
    public Vector3 Get3DPosById(string? id) => GetElement(id)?.Transform.Position ?? Vector3.Zero;

    /// <summary>
    /// The cast gives null instead of throwing on a type mismatch; classes derived from T also
    /// match.
    /// </summary>
    T? Find<T>(string? id) where T : UIComponent => GetElement(id) as T;
}
