using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Materials and fonts of an element. They are held in their caches for as long as it uses them.</summary>
public partial class UIComponent
{
    const string GrayMaterial = "mat_image_gray";

    Material? imageMat, textMat;
    // What the image was to have last; an answer to anything else is given back.
    string? imageMatOnTheWay, fontOnTheWay;
    string? fontPath;
    // The outline that the text is to have; an answer to an earlier wish comes too late.
    uint outlineId;
    bool imageMatChanglable; // sic

    internal static string GrayMaterialPath => MaterialPath(GrayMaterial);

    public Material? GetImageMaterial() => imageMat;

    public virtual void OnImageMaterialBack(string resPath, object? obj)
    {
        var isWanted = resPath == imageMatOnTheWay;
        if (isWanted) imageMatOnTheWay = null;
        if (!isWanted || obj is not Material material || !imageComp.Exists())
        {
            MaterialLab.Instance.RemoveResRef(resPath);
            return;
        }
        imageMatChanglable = MaterialLab.ShouldMatChanglable(resPath);
        imageComp.Material = imageMat = imageMatChanglable ? new Material(material) : material;
    }

    /// <summary>Takes the image its material, whatever that was.</summary>
    public virtual void RecycleImageMateril() // sic
    {
        if (imageMat == null || !imageComp.Exists()) return;
        imageComp.Material = null;
        MaterialLab.Instance.RemoveResRef(MaterialPath(imageMat.Name.GetNameWithoutVersionSign()));
        if (imageMatChanglable) imageMat.Destroy();
        (imageMat, imageMatChanglable) = (null, false);
    }

    /// <param name="setToGray">False takes it any material.</param>
    public virtual void SetGray(bool setToGray)
    {
        if (!imageComp.Exists()) return;
        if (!setToGray)
        {
            if (imageMatOnTheWay == GrayMaterialPath) imageMatOnTheWay = null;
            RecycleImageMateril();
        }
        else if (imageMat == null)
        {
            OrderImageMaterial(GrayMaterialPath);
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
        if (imageComp.Material == imageMat) TakeOwnMaterial();
        imageComp.Material.SetFloat(name, value);
    }

    public void OnTextMaterialBack(Material mat)
    {
        if (!textComp.Exists()) return;
        textComp.Material = textMat = mat;
    }

    /// <summary>Takes the text its outline, which others may go on using.</summary>
    public void RecycleTextMaterialRes()
    {
        if (textMat != null && textComp.Exists()) textComp.Material = null;
        (textMat, outlineId) = (null, 0);
    }

    public void OnTextFontResBack(string name, object? obj)
    {
        fontOnTheWay = null;
        if (obj is Font font && textComp.Exists()) (textComp.Font, fontPath) = (font, name);
        else FontLab.Instance.RemoveResRef(name);
    }

    /// <summary>Takes the text its font, unless the template brought that along.</summary>
    public virtual void RecycleFontRes()
    {
        if (fontPath == null) return;
        if (textComp.Exists()) textComp.Font = null;
        FontLab.Instance.RemoveResRef(fontPath);
        fontPath = null;
    }

    /// <summary>
    /// The image's material for changing it. From then on it is this element's own, or others that have the same one would show
    /// the change too.
    /// </summary>
    protected Material? TakeOwnMaterial()
    {
        if (imageMat == null || imageMatChanglable || !imageComp.Exists()) return imageMat;
        imageComp.Material = imageMat = new Material(imageMat);
        imageMatChanglable = true;
        return imageMat;
    }

    /// <summary>Asks for an outline of the text. One that the table doesn't have changes nothing.</summary>
    protected void OrderOutline(uint id)
    {
        if (OutLineTable.GetOutLineEcont(id) == null) return;
        outlineId = id;
        OutLineManager.Instance.OrderMaterialRes(id, material =>
        {
            if (outlineId == id) OnTextMaterialBack(material);
        });
    }

    /// <summary>Asks for the text's font, which goes back when the element is destroyed.</summary>
    protected void OrderFont(string path)
    {
        if (fontOnTheWay == path || fontPath == path) return;
        fontOnTheWay = path;
        FontLab.Instance.RequestRes(path, OnTextFontResBack);
    }

    /// <summary>Asks for the image's material, which <see cref="OnImageMaterialBack"/> takes. A later wish replaces it.</summary>
    protected void OrderImageMaterial(string path)
    {
        if (imageMatOnTheWay == path) return;
        imageMatOnTheWay = path;
        MaterialLab.Instance.RequestRes(path, OnImageMaterialBack);
    }

    protected static string MaterialPath(string name) => $"ui/mat/{name}.bndl";
}
