using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Creates and caches text outline materials, one shared material per row of the outline table.</summary>
public sealed class OutLineManager
{
    const string MaterialPath = "ui/mat/mat_text_effect.bndl";

    readonly Dictionary<uint, Material> matDict = [];

    /// <summary>Pending callbacks by outline id. Each entry has made one request for the base material.</summary>
    readonly OrderedDictionary<uint, BaseDelegate<Material>> actionDict = [];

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
        var isRequested = actionDict.TryGetValue(id, out var waiting);
        actionDict[id] = waiting + cb;
        if (!isRequested) MaterialLab.Instance.RequestRes(MaterialPath, OnMaterialResBack);
    }

    public void OnMaterialResBack(string resPath, object? obj)
    {
        // Called once per pending outline, always with the same base material, so serve the oldest entry.
        if (obj is not Material shared || actionDict.Count == 0) return;
        var (id, waiting) = actionDict.GetAt(0);
        actionDict.RemoveAt(0);
        var row = OutLineTable.GetOutLineEcont(id)!;
        var material = matDict[id] = new Material(shared);
        material.SetColor("_OutlineColor", HtmlColor.TryParse(row.outlineColor, out var color) ? color : Color.Black);
        material.SetFloat("_OutlineOffset", row.outlineOffset);
        material.SetFloat("_OutlineAlpha", row.outlineAlpha);
        waiting(material);
    }

    public void Destory() // sic
    {
        foreach (var material in matDict.Values)
        {
            material.Destroy();
            MaterialLab.Instance.RemoveResRef(MaterialPath);
        }
        matDict.Clear();
    }
}
