using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Base class for the item display inside a <see cref="ButtonView"/>, which owns it.</summary>
public class BaseButton
{
    protected const string defaultMatName = UIComponent.DEFAULT_MATERIAL_NAME;

    protected readonly ElementData elemData;
    protected readonly ButtonView buttonView;
    protected readonly Transform transform;

    /// <summary>Material copies owned by this object.</summary>
    protected readonly List<Material> mats = [];

    /// <summary>Sizes that <see cref="OnReset"/> restores on the button's children, in child order.</summary>
    protected readonly List<Vector2> originSizeDetalList = []; // sic

    protected int originFontSize;
    protected Text? textComp;

    public BaseButton(ButtonView bv, ElementData elemData)
    {
        buttonView = bv;
        this.elemData = elemData;
        transform = bv.Transform;
    }

    public virtual void OnReuse() => OnReset();

    public virtual void OnRecycle()
    {
        // Reset the stencil test: the button may be reused outside a mask.
        foreach (var material in mats) material.SetFloat("_StencilComp", 0);
    }

    public virtual void OnReset()
    {
        if (originSizeDetalList.Count == 0) return;
        foreach (var (child, size) in transform.Children.Zip(originSizeDetalList))
        {
            if (child.Rect != null) child.Rect.SizeDelta = size;
        }
        if (textComp.Exists()) textComp.Size = originFontSize;
    }

    public virtual void OnDestroy() { }

    /// <param name="iconProps">See <see cref="ItemProps"/>.</param>
    /// <param name="isInDyn">True if the button's panel is a list or queue cell.</param>
    public virtual void SetItemIcon(int[]? iconProps, bool isInDyn) { }

    public virtual void SetText(string? textContent)
    {
        if (textComp.Exists()) textComp.Content = textContent ?? "";
    }

    public virtual void SetRightTopText(string? textContent) { }

    public virtual void SetOrderText(string? textContent) { }

    public virtual void SetItemIconSelected(int selectedProp) { }

    public virtual void SetChangeState(int state) { }
}
