using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Shows what a camera draws: a map or a model. While it does so it holds the map's renderer or one of the few for models, and
/// gives it back whenever it is hidden; scripts then have to say anew what it shows.
/// </summary>
public sealed class RawImageView : UIComponent
{
    const int NoRenderer = -1;

    int[]? rawImageProp;
    int rendererID = NoRenderer;
    RenderType renderType = RenderType.none;

    // All that was asked for is in place; the model has been described to its renderer.
    bool isEnd, isinit;
    PreviewModelInfo pvinfo;
    bool isRawImgShow = true, isMaterialOrdered;
    Material? rawImageMat;

    public enum RenderType
    {
        none = -1,
        map,
        actor,
    }

    static string MaterialName => MaterialPath("mat_raw_image");

    /// <param name="props">See <see cref="RawImageProps"/>; none to show nothing.</param>
    [ForScripts]
    public void SetRawImageProp(int[]? props)
    {
        (isEnd, isinit, rawImageProp) = (false, false, props);
        if (props == null)
        {
            if (rendererID != NoRenderer) EndRender();
            return;
        }
        if (rendererID == NoRenderer)
        {
            SetType(props);
            StartRender();
        }
        if (new RawImageProps(props).Kind == ERawImageType.BigMap) MapRenderManager.Instance.UpdateCamForBigMap();
    }

    /// <summary>Needed before a model takes the place of a map, or the other way round.</summary>
    [ForScripts]
    public void EndRawImageRender() => EndRender();

    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        var isRead = base.ReadElemData(elemData, useAnchorPosition);
        EndRender();
        isEnd = isinit = false;
        if (Object.Exists()) rawImageComp = Object.GetOrAdd<RawImage>();
        SetRawImgColor(false);
        if (rawImageMat == null && !isMaterialOrdered)
        {
            isMaterialOrdered = true;
            MaterialLab.Instance.RequestRes(MaterialName, OnMaterialBack);
        }
        return isRead;
    }

    public override void OnReuse()
    {
        Clear();
        base.OnReuse();
    }

    public override void Recycle()
    {
        Clear();
        base.Recycle();
    }

    public override void Destroy()
    {
        Clear();
        if (rawImageMat != null) MaterialLab.Instance.RemoveResRef(MaterialName);
        rawImageMat = null;
        base.Destroy();
    }

    public override void Show()
    {
        base.Show();
        StartRender();
    }

    public override void Hide()
    {
        base.Hide();
        EndRender();
        SetRawImgColor(false);
    }

    /// <summary>Turns the picture on the screen, whatever it hangs in.</summary>
    [ForScripts]
    public override void SetAngle(float angle)
    {
        if (rawImageComp.Exists()) rawImageComp.Transform.Euler = new Vector3(0, 0, angle);
    }

    [ForScripts]
    public override void SetAlpha(float alpha)
    {
        if (rawImageComp.Exists()) rawImageComp.Color = rawImageComp.Color.WithAlpha(alpha);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var isThere = Status is ElementStatus.Normal or ElementStatus.TweenPlaying or ElementStatus.TweenExit;
        if (isThere && IsElemShowing && renderType != RenderType.none) Render();
    }

    void Render()
    {
        var texture = rendererID == NoRenderer ? null : GetRenderImage(new RawImageProps(rawImageProp));
        SetRenderTexture(texture);
        SetRawImgColor(texture != null);
    }

    RenderTexture? GetRenderImage(in RawImageProps asked)
    {
        if (!asked.IsMap) return GetRenderTextureModel(asked);
        var state = asked.Kind == ERawImageType.BigMap ? EMapState.BigMap : EMapState.SmallMap;
        MapRenderManager.Instance.ChangeState(state, asked.Width, asked.Height);
        return MapRenderManager.Instance.MapRenderTexture;
    }

    RenderTexture? GetRenderTextureModel(in RawImageProps asked)
    {
        var previews = PreRenderModelManager.Instance;
        if (isEnd) previews.UpdateWeapon(rendererID);
        if (isinit) return previews.PrerenderActor(rendererID, pvinfo, out isEnd, isUpdate: false);
        if (asked.Describe(ActorManager.Instance.Player) is not { } model) return null;
        (pvinfo, isinit) = (model, true);
        return previews.PrerenderActor(rendererID, pvinfo, out isEnd, isUpdate: true);
    }

    void SetType(int[] props) => renderType = new RawImageProps(props).IsMap ? RenderType.map : RenderType.actor;

    void StartRender()
    {
        if (renderType == RenderType.map)
        {
            MapRenderManager.Instance.StartRender();
            rendererID = 0;
        }
        else if (renderType == RenderType.actor && rendererID == NoRenderer)
        {
            rendererID = PreRenderModelManager.Instance.GetUseableRenderer();
        }
    }

    void EndRender()
    {
        if (renderType == RenderType.map) MapRenderManager.Instance.EndRender();
        else if (rendererID != NoRenderer) PreRenderModelManager.Instance.RecycleRenderer(rendererID);
        (rendererID, renderType) = (NoRenderer, RenderType.none);
    }

    void Clear()
    {
        EndRender();
        SetRenderTexture(null);
        isEnd = isinit = false;
    }

    void SetRenderTexture(Texture? texture)
    {
        if (rawImageComp.Exists()) rawImageComp.Texture = texture;
    }

    void SetRawImgColor(bool toActive)
    {
        if (isRawImgShow == toActive || !rawImageComp.Exists()) return;
        isRawImgShow = toActive;
        rawImageComp.Color = toActive ? Color.White : Color.Clear;
    }

    void OnMaterialBack(string resPath, object? obj)
    {
        isMaterialOrdered = false;
        if (obj is not Material material) return;
        if (Status == ElementStatus.Destoryed)
        {
            MaterialLab.Instance.RemoveResRef(resPath);
            return;
        }
        rawImageMat = material;
        if (rawImageComp.Exists()) rawImageComp.Material = material;
    }
}
