using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>An element's image, with the sprite and the material that the element has loaded for it.</summary>
sealed class ElementImage
{
    readonly SpriteBinding sprite = new();
    readonly AssetBinding<MaterialLab, Material> material = new();

    // True if Material is the element's own copy, which is destroyed on release.
    bool imageMatChangeable;

    // Displayed when the description has no sprite.
    Sprite? templateSprite;

    /// <summary>Null if the element has no image.</summary>
    public Image? Graphic
    {
        get;
        set
        {
            if (value != null && value != field) templateSprite = value.Sprite;
            field = value;
        }
    }

    /// <summary>The loaded material; null while the image has the template's material or none.</summary>
    public Material? Material { get; private set; }

    /// <summary>Applies the description's fill settings and requests its material. Requires <see cref="Graphic"/>.</summary>
    /// <param name="onMaterialLoaded">Must pass the result to <see cref="ApplyMaterial"/>.</param>
    public void Read(ImageCompData data, LoadResFinishDelegate onMaterialLoaded)
    {
        Graphic!.ImageType = (ImageType)data.imageType;
        Graphic.FillMethod = (FillMethod)data.fillMethod;
        Graphic.FillAmount = data.fillAmount;
        Graphic.FillCenter = data.fillCenter == 1;
        Graphic.FillOrigin = data.fillOrigin;
        Graphic.FillClockwise = data.fillClockWise;
        if (Material == null && data.matName is not ("" or UIComponent.DEFAULT_MATERIAL_NAME))
        {
            material.Request(UIAssetPaths.Material(data.matName), onMaterialLoaded);
        }
    }

    /// <summary>Restores the template's sprite, and discards what is still loading.</summary>
    public void Reset()
    {
        sprite.Release();
        sprite.CancelPending();
        if (Graphic.Exists()) Graphic.Sprite = templateSprite;
        material.Release();
    }

    /// <summary>Forgets the image and discards the sprites that are still loading.</summary>
    public void Detach()
    {
        sprite.CancelPending();
        Graphic = null;
    }

    public void SetAlpha(float alpha)
    {
        if (Graphic.Exists()) Graphic.Color = Graphic.Color.WithAlpha(alpha);
    }

    /// <summary>Makes the image transparent and requests the sprite.</summary>
    /// <param name="onLoaded">Must pass the result to <see cref="TryApplySprite"/>, and restore the colour.</param>
    public void RequestSprite(string? path, OnSpriteBack onLoaded)
    {
        if (!Graphic.Exists() || string.IsNullOrEmpty(path)) return;
        SetAlpha(0);
        sprite.Request(path, onLoaded);
    }

    /// <summary>Returns false if the result is stale.</summary>
    public bool TryApplySprite(uint resIndex, SpriteRes res) => sprite.TryApply(resIndex, res, Graphic);

    /// <summary>Displays a sprite that the caller owns.</summary>
    public void SetSprite(Sprite? value)
    {
        if (!Graphic.Exists()) return;
        sprite.Release();
        Graphic.Sprite = value;
    }

    public void ReleaseSprite()
    {
        if (Graphic.Exists() && sprite.HasSprite) Graphic.Sprite = null;
        sprite.Release();
    }

    /// <summary>Requests the grey material. An image that has another material keeps it, and an error is logged.</summary>
    /// <inheritdoc cref="Read"/>
    public void RequestGray(LoadResFinishDelegate onMaterialLoaded)
    {
        if (Material == null) material.Request(UIAssetPaths.GrayMaterial, onMaterialLoaded);
        else if (material.LoadedPath != UIAssetPaths.GrayMaterial) CustomDebug.LogError("[错误]尝试为存在材质的Image置灰");
    }

    public void CancelPendingGray()
    {
        if (material.PendingPath == UIAssetPaths.GrayMaterial) material.Release();
    }

    public void ApplyMaterial(string path, object? loaded)
    {
        if (!Graphic.Exists())
        {
            material.Release();
            return;
        }
        if (loaded is not Material shared) return;
        imageMatChangeable = MaterialLab.ShouldMatChanglable(path);
        Graphic.Material = Material = imageMatChangeable ? new Material(shared) : shared;
    }

    /// <summary>Releases the loaded material. A material that is still loading is not affected.</summary>
    public void ReleaseMaterial()
    {
        if (Material == null || Graphic == null) return;
        if (Graphic.Exists()) Graphic.Material = null;
        material.Release();
        if (imageMatChangeable) Material.Destroy();
        Material = null;
        imageMatChangeable = false;
    }

    /// <summary>Returns the material for modification. A material that other elements share is copied first.</summary>
    public Material? GetWritableMaterial()
    {
        if (Material == null || imageMatChangeable || !Graphic.Exists()) return Material;
        Graphic.Material = Material = new Material(Material);
        imageMatChangeable = true;
        return Material;
    }

    /// <summary>Does nothing if the image's material lacks the property.</summary>
    public void SetMaterialValue(string name, float value)
    {
        if (!Graphic.Exists() || Graphic.Material?.Has(name) != true) return;
        if (Graphic.Material == Material) GetWritableMaterial();
        Graphic.Material.SetFloat(name, value);
    }
}
