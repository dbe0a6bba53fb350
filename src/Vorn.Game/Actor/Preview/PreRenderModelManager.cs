using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Lends preview slots to the UI. Each slot renders one model into a texture of its own.</summary>
public sealed class PreRenderModelManager
{
    public const int MAX_MODEL_COUNT = 10;

    readonly PreRenderModelContainer?[] containerArray = new PreRenderModelContainer?[MAX_MODEL_COUNT];

    public static PreRenderModelManager Instance => Shared.Of<PreRenderModelManager>();

    /// <summary>Takes the lowest free slot and returns its index, or -1 if all are in use.</summary>
    public int GetUseableRenderer() // sic
    {
        var index = Array.IndexOf(containerArray, null);
        if (index >= 0) (containerArray[index] = new PreRenderModelContainer(index)).Active();
        return index;
    }

    /// <summary>Call it every frame. Returns the slot's texture, which changes with the requested size.</summary>
    /// <param name="isEnd">Everything that <paramref name="info"/> asks for is in place, or there is no such slot.</param>
    /// <param name="isUpdate">This is the first call with a new description.</param>
    public RenderTexture? PrerenderActor(int index, PreviewModelInfo info, out bool isEnd, bool isUpdate) =>
        PrerenderActorMain(index, info, out isEnd, isUpdate);

    /// <inheritdoc cref="PrerenderActor"/>
    public RenderTexture? PrerenderActorMain(int index, PreviewModelInfo info, out bool isEnd, bool isUpdate)
    {
        var container = Find(index);
        isEnd = container?.ShowByEntityID(info, isUpdate) ?? true;
        return container?.TargetTexture;
    }

    public void UpdateWeapon(int index) => Find(index)?.UpdateWeapon();

    /// <summary>Frees the slot and releases its camera, texture, model and props.</summary>
    public void RecycleRenderer(int index)
    {
        if (Find(index) is not { } container) return;
        containerArray[index] = null;
        container.Destroy();
    }

    PreRenderModelContainer? Find(int index) => index is >= 0 and < MAX_MODEL_COUNT ? containerArray[index] : null;
}
