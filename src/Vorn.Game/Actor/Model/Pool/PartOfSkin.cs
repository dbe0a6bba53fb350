using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Loads and holds the mesh and the material of one body part.</summary>
/// <param name="cb">Called when both have loaded or one has failed.</param>
public sealed class PartOfSkin(string partID, string meshName, string matName, BaseDelegate cb)
{
    readonly string meshPath = PathManager.ActorMeshNameToRelatePath(meshName);
    readonly string matConfigPath = PathManager.ActorMatConfigToRelatePath(matName);
    readonly AssetLeases assets = new(cb);

    /// <summary>The path of the part's record.</summary>
    public string PartID { get; set; } = partID;

    public Material? Material { get; private set; }

    /// <summary>The mesh, whose first submesh goes into the skin.</summary>
    public Mesh? CombineInstance { get; private set; }

    internal bool HasFailed => assets.HasFailed;

    public bool IsPartAllFinish() => CombineInstance != null && Material != null;

    public void ReqRes()
    {
        assets.Request<Mesh>(MeshLab.Instance, meshPath, OnMeshLoaded);
        assets.Request<MatAndDependRes>(ScriptableObjLab.Instance, matConfigPath, OnMatConfigLoaded);
    }

    public void Destroy()
    {
        Material = null;
        CombineInstance = null;
        assets.Release();
    }

    void OnMeshLoaded(Mesh mesh)
    {
        CombineInstance = mesh;
        if (IsPartAllFinish()) cb();
    }

    void OnMatConfigLoaded(MatAndDependRes reference)
    {
        var dependencies = new DependenceInfo();
        dependencies.SetMaterialInfo(reference);
        assets.Request<Material>(MaterialLab.Instance, dependencies.resPath, OnMatLoaded, dependencies);
    }

    void OnMatLoaded(Material material)
    {
        Material = material;
        if (IsPartAllFinish()) cb();
    }
}
