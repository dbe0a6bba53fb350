using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Creates and caches text outline materials, one shared material per row of the outline table.</summary>
public sealed class OutLineManager
{
    const string MaterialPath = "ui/mat/mat_text_effect.bndl";

    readonly Dictionary<uint, Material> matDict = [];

    /// <summary>Pending callbacks by outline id.</summary>
    readonly Dictionary<uint, BaseDelegate<Material>> actionDict = [];

    /// <summary>The references to the base material, by outline id.</summary>
    readonly Dictionary<uint, AssetLeases> leases = [];

    public static OutLineManager Instance => Shared.Of<OutLineManager>();

    /// <param name="cb">Called synchronously if the material is cached. Never called for an id missing from the table.</param>
    public void OrderMaterialRes(uint id, BaseDelegate<Material>? cb)
    {
        if (cb == null) return;
        if (matDict.TryGetValue(id, out var cached))
        {
            cb(cached);
            return;
        }
        if (OutLineTable.GetOutLineEcont(id) == null) return;
        actionDict[id] = actionDict.GetValueOrDefault(id) + cb;
        if (leases.GetValueOrDefault(id) is { HasFailed: false }) return;
        var lease = leases[id] = new AssetLeases(failed: null);
        lease.Request<Material>(MaterialLab.Instance, MaterialPath, shared => OnMaterialResBack(MaterialPath, shared));
    }

    /// <summary>Serves every pending outline, also one whose own request has failed.</summary>
    public void OnMaterialResBack(string resPath, object? obj)
    {
        if (obj is not Material shared) return;
        foreach (var (id, waiting) in actionDict.ToArray())
        {
            actionDict.Remove(id);
            waiting(matDict[id] = CreateOutline(shared, OutLineTable.GetOutLineEcont(id)!));
        }
    }

    public void Destory() // sic
    {
        foreach (var material in matDict.Values) material.Destroy();
        foreach (var lease in leases.Values) lease.Release();
        matDict.Clear();
        leases.Clear();
        actionDict.Clear();
    }

    static Material CreateOutline(Material shared, OutlineECont row)
    {
        var material = new Material(shared);
        material.SetColor("_OutlineColor", HtmlColor.TryParse(row.outlineColor, out var color) ? color : Color.Black);
        material.SetFloat("_OutlineOffset", row.outlineOffset);
        material.SetFloat("_OutlineAlpha", row.outlineAlpha);
        return material;
    }
}
