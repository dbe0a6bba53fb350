using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Materials and fonts of an element. The element holds a cache reference to each while using it.</summary>
public partial class UIComponent
{
    const string GrayMaterial = "mat_image_gray";

    Material? imageMat, textMat;
    // Paths of the latest pending requests. A loaded image material with any other path is released.
    string? pendingImageMatPath, pendingFontPath;
    string? fontPath;
    // The most recently requested outline; results of earlier requests are ignored.
    uint outlineId;
    bool imageMatChanglable; // sic

    internal static string GrayMaterialPath => MaterialPath(GrayMaterial);

    public Material? GetImageMaterial() => imageMat;

    public virtual void OnImageMaterialBack(string resPath, object? obj)
    {
        var isWanted = resPath == pendingImageMatPath;
        if (isWanted) pendingImageMatPath = null;
        if (!isWanted || obj is not Material material || !imageComp.Exists())
        {
            MaterialLab.Instance.RemoveResRef(resPath);
            return;
        }
        imageMatChanglable = MaterialLab.ShouldMatChanglable(resPath);
        imageComp.Material = imageMat = imageMatChanglable ? new Material(material) : material;
    }

    /// <summary>Removes the image's material and releases it.</summary>
    public virtual void RecycleImageMateril() // sic
    {
        if (imageMat == null || !imageComp.Exists()) return;
        imageComp.Material = null;
        MaterialLab.Instance.RemoveResRef(MaterialPath(imageMat.Name.GetNameWithoutVersionSign()));
        if (imageMatChanglable) imageMat.Destroy();
        (imageMat, imageMatChanglable) = (null, false);
    }

    /// <param name="setToGray">False removes any material, not only the grey one.</param>
    public virtual void SetGray(bool setToGray)
    {
        if (!imageComp.Exists()) return;
        if (!setToGray)
        {
            if (pendingImageMatPath == GrayMaterialPath) pendingImageMatPath = null;
            RecycleImageMateril();
        }
        else if (imageMat == null)
        {
            RequestImageMaterial(GrayMaterialPath);
        }
        else if (imageMat.Name.GetNameWithoutVersionSign() != GrayMaterial)
        {
            CustomDebug.LogError("[错误]尝试为存在材质的Image置灰");
        }
    }

    [ForScripts]
    public void SetMaterialValue(string name, float value)
    {
        if (!imageComp.Exists() || imageComp.Material?.Has(name) != true) return;
        if (imageComp.Material == imageMat) GetWritableMaterial();
        imageComp.Material.SetFloat(name, value);
    }

    public void OnTextMaterialBack(Material mat)
    {
        if (!textComp.Exists()) return;
        textComp.Material = textMat = mat;
    }

    /// <summary>Removes the text's outline. The material is shared, so it is not destroyed.</summary>
    public void RecycleTextMaterialRes()
    {
        if (textMat != null && textComp.Exists()) textComp.Material = null;
        (textMat, outlineId) = (null, 0);
    }

    public void OnTextFontResBack(string name, object? obj)
    {
        pendingFontPath = null;
        if (obj is Font font && textComp.Exists()) (textComp.Font, fontPath) = (font, name);
        else FontLab.Instance.RemoveResRef(name);
    }

    /// <summary>Releases the font that this element loaded. A font from the template is kept.</summary>
    public virtual void RecycleFontRes()
    {
        if (fontPath == null) return;
        if (textComp.Exists()) textComp.Font = null;
        FontLab.Instance.RemoveResRef(fontPath);
        fontPath = null;
    }

    /// <summary>
    /// Returns the image's material for modification. A shared material is copied first, so that changes do not affect other
    /// elements.
    /// </summary>
    protected Material? GetWritableMaterial()
    {
        if (imageMat == null || imageMatChanglable || !imageComp.Exists()) return imageMat;
        imageComp.Material = imageMat = new Material(imageMat);
        imageMatChanglable = true;
        return imageMat;
    }

    /// <summary>Requests an outline material for the text. Ids missing from the outline table are ignored.</summary>
    protected void RequestOutline(uint id)
    {
        if (OutLineTable.GetOutLineEcont(id) == null) return;
        outlineId = id;
        OutLineManager.Instance.OrderMaterialRes(id, material =>
        {
            if (outlineId == id) OnTextMaterialBack(material);
        });
    }

    /// <summary>Requests the text's font. The font is released when the element is destroyed.</summary>
    protected void RequestFont(string path)
    {
        if (pendingFontPath == path || fontPath == path) return;
        pendingFontPath = path;
        FontLab.Instance.RequestRes(path, OnTextFontResBack);
    }

    /// <summary>Requests the image's material, superseding any pending request. See <see cref="OnImageMaterialBack"/>.</summary>
    protected void RequestImageMaterial(string path)
    {
        if (pendingImageMatPath == path) return;
        pendingImageMatPath = path;
        MaterialLab.Instance.RequestRes(path, OnImageMaterialBack);
    }

    protected static string MaterialPath(string name) => $"ui/mat/{name}.bndl";
}
