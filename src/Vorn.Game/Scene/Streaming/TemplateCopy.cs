using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>A copy of a scene template with its renderers, which can be set up as any object of that template.</summary>
sealed class TemplateCopy
{
    /// <summary>The root's renderer or, if the copy has no mesh renderers, its first skinned renderer.</summary>
    readonly Renderer? mainRenderer;

    /// <summary>In pre-order, like the lightmap arrays of a record.</summary>
    readonly List<MeshRenderer> meshRendererArray;

    /// <summary>Those whose material can open a window to the player.</summary>
    readonly MeshRenderer[] solids;

    public TemplateCopy(SceneObject template, Transform parent)
    {
        Object = template.Copy(parent);
        meshRendererArray = Object.GetAll<MeshRenderer>();
        mainRenderer = IsMR ? Object.Get<MeshRenderer>() : Object.GetAll<SkinnedMeshRenderer>().FirstOrDefault();
        solids = [.. meshRendererArray.Where(static renderer =>
            renderer.SharedMaterial?.Shader.Keywords.Contains(SceneryWindow.Keyword) == true)];
        foreach (var renderer in meshRendererArray)
        {
            if (mainRenderer != null && renderer != mainRenderer) continue;
            renderer.WritesMotion = false;
            renderer.CastsShadow = false;
            renderer.ReceivesShadow = false;
        }
    }

    public SceneObject Object { get; }

    /// <summary>The materials whose textures follow the level of detail. Those of mesh renderers are shared.</summary>
    public IEnumerable<Material> Materials =>
        (IsMR ? meshRendererArray.Select(static renderer => renderer.SharedMaterial) : [mainRenderer?.Material])
        .OfType<Material>().Distinct();

    bool IsMR => meshRendererArray.Count > 0;

    public bool Blocks(in Sightline line)
    {
        foreach (var solid in solids)
        {
            if (line.IsBlockedBy(solid.Bounds)) return true;
        }
        return false;
    }

    public void InitWithObjData(OCNodeObj record)
    {
        Object.Name = record.ojInSceneName;
        var transform = Object.Transform;
        transform.Position = record.boundCenter;
        transform.Rotation = record.rotation;
        transform.LocalScale = record.scale;

        mainRenderer?.LightmapIndex = record.lightMapIndex;
        mainRenderer?.LightmapScaleOffset = record.lightMapOffset;
        if (record is not { childLightmapIndexArray: { } slots, childLightMapOffsetArray: { } offsets }) return;
        var count = Math.Min(meshRendererArray.Count, Math.Min(slots.Length, offsets.Length));
        for (var i = 0; i < count; i++)
        {
            meshRendererArray[i].LightmapIndex = slots[i];
            meshRendererArray[i].LightmapScaleOffset = offsets[i];
        }
    }
}
