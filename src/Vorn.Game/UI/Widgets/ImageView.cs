using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// A picture. With a material of bars it shows a share of something, and behind it the share that was there before, which
/// follows more slowly.
/// </summary>
public sealed class ImageView : UIComponent
{
    readonly MatLerpDealer trail = new(null);

    // None before there has been a material.
    float? lastPercent;

    /// <summary>The share that a bar shows. Nothing happens before its material is there.</summary>
    /// <param name="percent">From 0 to 1; none for 0.</param>
    [ForScripts]
    public void SetPercentSize(float? percent)
    {
        if (TakeOwnMaterial() is not { } material) return;
        var target = percent ?? 0;
        var start = lastPercent ?? target;
        trail.SetMaterial(material);
        if (start != target) ChangeTarget(start, target);
        material.SetFloat("_Float1", target);
        lastPercent = target;
    }

    [ForScripts]
    public void SetOffset(float offset) => SetMaterialValue("_Float1", offset);

    [ForScripts]
    public void SetSpeed(float speed) => SetMaterialValue("_Float2", speed);

    /// <summary>The colours of a bar, from its upper to its lower edge.</summary>
    [ForScripts]
    public void SetLerpFrontColor(Color topColor, Color mainColor, Color downColor)
    {
        var material = TakeOwnMaterial();
        material?.SetColor("_Color0", topColor);
        material?.SetColor("_Color1", mainColor);
        material?.SetColor("_Color2", downColor);
    }

    /// <summary>The colour of the share that follows.</summary>
    [ForScripts]
    public void SetLerpBackColor(Color color) => TakeOwnMaterial()?.SetColor("_Color3", color);

    /// <summary>Shows a sector of the picture.</summary>
    [ForScripts]
    public void SetLocalPercent(float percent) => SetImageFill((int)FillMethod.Radial360, percent);

    /// <summary>Shows a sector that opens from an edge.</summary>
    [ForScripts]
    public void SetLocalPercent180(float percent) => SetImageFill((int)FillMethod.Radial180, percent);

    /// <param name="fillMethod">The number of a <see cref="FillMethod"/>.</param>
    [ForScripts]
    public void SetImageFill(int fillMethod, float percent)
    {
        if (!imageComp.Exists()) return;
        (imageComp.ImageType, imageComp.FillMethod) = (ImageType.Filled, (FillMethod)fillMethod);
        imageComp.FillAmount = percent;
    }

    [ForScripts]
    public void SetFillAmount(float fillAmount)
    {
        if (imageComp.Exists()) imageComp.FillAmount = fillAmount;
    }

    /// <summary>Turns the picture on the screen, whatever it hangs in.</summary>
    [ForScripts]
    public override void SetAngle(float angle)
    {
        if (imageComp.Exists()) imageComp.Transform.Euler = new Vector3(0, 0, angle);
    }

    /// <param name="str">As in web pages; anything else is passed over.</param>
    [ForScripts]
    public void SetColorByString(string? str)
    {
        if (HtmlColor.TryParse(str, out var color)) SetColor(color, isTemp: false);
    }

    public void SetNativeSize()
    {
        if (imageComp.Exists()) imageComp.SetNativeSize();
    }

    /// <param name="adaptResolution">The sprite was drawn for a screen of 720 x 1280 pixels.</param>
    [ForScripts]
    public void SetNativeSize(bool adaptResolution)
    {
        if (!adaptResolution) SetNativeSize();
        else if (imageComp.Exists() && imageComp.Sprite is { } sprite) SetSize(sprite.Area.Size * UIRoot.ScaleFactorBaseOn720);
    }

    [ForScripts]
    public void Set2DPos(Vector2 pos) => SetPosition(new Vector3(pos, 0), adaptRelolution: true, directly: false);

    /// <returns>The number of an <see cref="ImageType"/>.</returns>
    public int GetImageType() => imageComp.Exists() ? (int)imageComp.ImageType : 0;

    public void ChangeTarget(float fromValue, float toValue) => trail.ChangeTarget(fromValue, toValue);

    public void UpdateMatLerp() => trail.Update();

    [ForScripts]
    public override void SetChangeState(int state)
    {
        base.SetChangeState(state);
        foreach (var preset in PresetsOf(state)) SetImage(preset.spriteName);
    }

    /// <summary>A new bar is full.</summary>
    public override void OnImageMaterialBack(string resPath, object? obj)
    {
        var former = GetImageMaterial();
        base.OnImageMaterialBack(resPath, obj);
        var material = GetImageMaterial();
        if (material == former) return;
        lastPercent = 1;
        trail.SetMaterial(material);
        trail.Stop();
        if (material?.Has(MatLerpDealer.Property) == true) TakeOwnMaterial()!.SetFloat(MatLerpDealer.Property, 1);
    }

    public override void RecycleImageMateril() // sic
    {
        base.RecycleImageMateril();
        trail.SetMaterial(GetImageMaterial());
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        UpdateMatLerp();
    }
}
