using System.Numerics;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// An image element. With a bar material it displays a fill fraction, plus a trailing fill that catches up gradually, as in a
/// health bar.
/// </summary>
public sealed class ImageView : UIComponent
{
    readonly MatLerpDealer trail = new(null);

    // Null until a material has been assigned.
    float? lastPercent;

    /// <summary>Sets the bar's fill fraction. Ignored until the material has loaded.</summary>
    /// <param name="percent">From 0 to 1; null means 0.</param>
    [ForScripts]
    public void SetPercentSize(float? percent)
    {
        if (GetWritableMaterial() is not { } material) return;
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

    /// <summary>Sets the bar's vertical gradient.</summary>
    [ForScripts]
    public void SetLerpFrontColor(Color topColor, Color mainColor, Color downColor)
    {
        var material = GetWritableMaterial();
        material?.SetColor("_Color0", topColor);
        material?.SetColor("_Color1", mainColor);
        material?.SetColor("_Color2", downColor);
    }

    /// <summary>Sets the colour of the trailing fill.</summary>
    [ForScripts]
    public void SetLerpBackColor(Color color) => GetWritableMaterial()?.SetColor("_Color3", color);

    /// <summary>Sets a 360-degree radial fill.</summary>
    [ForScripts]
    public void SetLocalPercent(float percent) => SetImageFill((int)FillMethod.Radial360, percent);

    /// <summary>Sets a 180-degree radial fill.</summary>
    [ForScripts]
    public void SetLocalPercent180(float percent) => SetImageFill((int)FillMethod.Radial180, percent);

    /// <param name="fillMethod">A <see cref="FillMethod"/> value.</param>
    [ForScripts]
    public void SetImageFill(int fillMethod, float percent)
    {
        if (!imageComp.Exists()) return;
        imageComp.ImageType = ImageType.Filled;
        imageComp.FillMethod = (FillMethod)fillMethod;
        imageComp.FillAmount = percent;
    }

    [ForScripts]
    public void SetFillAmount(float fillAmount)
    {
        if (imageComp.Exists()) imageComp.FillAmount = fillAmount;
    }

    /// <summary>Sets the world rotation around Z, regardless of the parent's rotation.</summary>
    [ForScripts]
    public override void SetAngle(float angle)
    {
        if (imageComp.Exists()) imageComp.Transform.Euler = new Vector3(0, 0, angle);
    }

    /// <param name="str">An HTML colour string; an invalid string is ignored.</param>
    [ForScripts]
    public void SetColorByString(string? str)
    {
        if (HtmlColor.TryParse(str, out var color)) SetColor(color, isTemp: false);
    }

    public void SetNativeSize()
    {
        if (imageComp.Exists()) imageComp.SetNativeSize();
    }

    /// <param name="adaptResolution">Treats the sprite's size as 720 x 1280 reference pixels.</param>
    [ForScripts]
    public void SetNativeSize(bool adaptResolution)
    {
        if (!adaptResolution) SetNativeSize();
        else if (imageComp.Exists() && imageComp.Sprite is { } sprite) SetSize(sprite.Area.Size * UIRoot.ScaleFactorBaseOn720);
    }

    [ForScripts]
    public void Set2DPos(Vector2 pos) => SetPosition(new Vector3(pos, 0), adaptResolution: true, directly: false);

    /// <returns>An <see cref="ImageType"/> value.</returns>
    public int GetImageType() => imageComp.Exists() ? (int)imageComp.ImageType : 0;

    public void ChangeTarget(float fromValue, float toValue) => trail.ChangeTarget(fromValue, toValue);

    public void UpdateMatLerp() => trail.Update();

    [ForScripts]
    public override void SetChangeState(int state)
    {
        base.SetChangeState(state);
        foreach (var preset in PresetsOf(state)) SetImage(preset.spriteName);
    }

    /// <summary>A newly assigned bar material starts with a full trailing fill.</summary>
    public override void OnImageMaterialBack(string resPath, object? obj)
    {
        var previous = GetImageMaterial();
        base.OnImageMaterialBack(resPath, obj);
        var material = GetImageMaterial();
        if (material == previous) return;
        lastPercent = 1;
        trail.SetMaterial(material);
        trail.Stop();
        if (material?.Has(MatLerpDealer.Property) == true) GetWritableMaterial()!.SetFloat(MatLerpDealer.Property, 1);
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
