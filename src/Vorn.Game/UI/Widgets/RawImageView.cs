/*
 * Shows a live render texture in a RawImage and controls how long the renderer behind it is held.
 * SetRawImageProp stores the props, picks the render type and takes a renderer. From then on
 * OnUpdate calls Render, which fetches the texture from the map or model manager and turns the
 * image white, or clear when there is no texture. EndRender gives the renderer back; null props,
 * hiding, recycling, destroying and reading new element data all lead to it. It resets rendererID
 * and renderType together, because both decide what is drawn and what is released.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>
/// Displays the render texture of a map or a model preview. It holds the map renderer or one of the pooled model renderers, and
/// releases it when hidden; scripts must then call <see cref="SetRawImageProp"/> again.
/// </summary>
public sealed class RawImageView : UIComponent
{
    const int NoRenderer = -1;

    readonly AssetBinding<MaterialLab, Material> rawImageMat = new();
    int[]? rawImageProp;
    int rendererID = NoRenderer;
    RenderType renderType = RenderType.none;

    // isEnd: the preview has fully loaded. isInit: the preview settings have been sent to the renderer.
    bool isEnd, isInit;
    /// <summary>
    /// Kept from the first successful Describe, so that later frames pass the same settings without
    /// describing the model again.
    /// </summary>
    PreviewModelInfo previewInfo;
    bool isRawImgShow = true;

    public enum RenderType
    {
        /// <summary>
        /// The enum's default value, 0, is map, so a field of this type must be set to none
        /// explicitly.
        /// </summary>
        none = -1,
        map,
        actor,
    }

    /// <param name="props">See <see cref="RawImageProps"/>; null displays nothing.</param>
    [ForScripts]
    public void SetRawImageProp(int[]? props)
    {
        // With both flags cleared, the next frame describes the model again and sends it with
        // isUpdate true, even if the renderer is kept.
        isEnd = false;
        isInit = false;
        rawImageProp = props;

        if (props == null)
        {
            EndRender();
            return;
        }
        // The type is chosen only while no renderer is held. New props of the same kind therefore
        // reuse the current renderer.
        if (rendererID == NoRenderer)
        {
            SetType(props);
            StartRender();
        }
        if (new RawImageProps(props).Kind == ERawImageType.BigMap) MapRenderManager.Instance.UpdateCamForBigMap();
    }

    /// <summary>Must be called before switching between a map and a model.</summary>
    [ForScripts]
    public void EndRawImageRender() => EndRender();

    public override bool ReadElemData(ElementData? elemData, bool? useAnchorPosition)
    {
        var isRead = base.ReadElemData(elemData, useAnchorPosition);
        if (Object.Exists()) rawImageComp = Object.GetOrAdd<RawImage>();
        // Runs after rawImageComp is assigned, so that the component just found starts without a
        // texture.
        EndRender();
        rawImageMat.Request(UIAssetPaths.Material("mat_raw_image"), OnMaterialBack);
        return isRead;
    }

    public override void Recycle()
    {
        EndRender();
        base.Recycle();
    }

    public override void Destroy()
    {
        EndRender();
        rawImageMat.Release();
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
    }

    /// <summary>Sets the world rotation around Z, regardless of the parent's rotation.</summary>
    [ForScripts]
    public override void SetAngle(float angle)
    {
        if (rawImageComp.Exists()) rawImageComp.Transform.Euler = new Vector3(0, 0, angle);
    }

    /// <summary>Ignored while nothing is displayed.</summary>
    [ForScripts]
    public override void SetAlpha(float alpha)
    {
        // An alpha on the clear colour would make the empty image visible. Becoming visible again
        // sets plain white, so an earlier alpha is lost then.
        if (isRawImgShow && rawImageComp.Exists()) rawImageComp.Color = rawImageComp.Color.WithAlpha(alpha);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var isReady = Status is ElementStatus.Normal or ElementStatus.TweenPlaying or ElementStatus.TweenExit;
        if (isReady && IsElemShowing && renderType != RenderType.none) Render();
    }

    void Render()
    {
        var texture = rendererID == NoRenderer ? null : GetRenderImage(new RawImageProps(rawImageProp));
        SetRenderTexture(texture);
        SetRawImgColor(texture != null);
    }

    RenderTexture? GetRenderImage(in RawImageProps props)
    {
        if (!props.IsMap) return GetRenderTextureModel(props);
        var state = props.Kind == ERawImageType.BigMap
            ? MapRenderManager.EMapState.BigMap
            : MapRenderManager.EMapState.SmallMap;
        // Runs on each rendered frame, so a new size or map kind in the props takes effect without
        // restarting the renderer.
        MapRenderManager.Instance.ChangeState(state, props.Width, props.Height);
        return MapRenderManager.Instance.MapRenderTexture;
    }

    RenderTexture? GetRenderTextureModel(in RawImageProps props)
    {
        var previews = PreRenderModelManager.Instance;
        // isEnd still holds the result of the previous frame's PrerenderActor call, so weapons are
        // updated from the frame after loading ends.
        if (isEnd) previews.UpdateWeapon(rendererID);
        if (isInit) return previews.PrerenderActor(rendererID, previewInfo, out isEnd, isUpdate: false);
        // While the model can't be described, isInit stays false. The image stays clear and the
        // next frame tries again.
        if (props.Describe(ActorManager.Instance.Player) is not { } model) return null;
        previewInfo = model;
        isInit = true;
        return previews.PrerenderActor(rendererID, previewInfo, out isEnd, isUpdate: true);
    }

    void SetType(int[] props) => renderType = new RawImageProps(props).IsMap ? RenderType.map : RenderType.actor;

    void StartRender()
    {
        if (renderType == RenderType.map)
        {
            MapRenderManager.Instance.StartRender();
            // Only marks the map renderer as held. EndRender goes by renderType for a map and does
            // not use this number.
            rendererID = 0;
        }
        else if (renderType == RenderType.actor && rendererID == NoRenderer)
        {
            rendererID = PreRenderModelManager.Instance.GetUseableRenderer();
        }
    }

    /// <summary>Also clears the texture: the renderer's next user draws into it.</summary>
    void EndRender()
    {
        // Must come before the resets below, which erase what tells the two kinds of renderer
        // apart.
        if (renderType == RenderType.map) MapRenderManager.Instance.EndRender();
        else if (rendererID != NoRenderer) PreRenderModelManager.Instance.RecycleRenderer(rendererID);
        rendererID = NoRenderer;
        renderType = RenderType.none;
        isEnd = isInit = false;
        SetRenderTexture(null);
        SetRawImgColor(false);
    }

    void SetRenderTexture(Texture? texture)
    {
        if (rawImageComp.Exists()) rawImageComp.Texture = texture;
    }

    void SetRawImgColor(bool toActive)
    {
        // Render calls this each frame. Returning early when nothing changes keeps an alpha from
        // SetAlpha, which would otherwise go back to white on the next frame.
        if (isRawImgShow == toActive || !rawImageComp.Exists()) return;
        isRawImgShow = toActive;
        rawImageComp.Color = toActive ? Color.White : Color.Clear;
    }

    void OnMaterialBack(string resPath, object? obj)
    {
        if (obj is Material material && rawImageComp.Exists()) rawImageComp.Material = material;
    }
}
