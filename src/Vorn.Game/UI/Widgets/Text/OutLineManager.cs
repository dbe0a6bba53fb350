using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Makes the materials that give texts an outline: one for each row of the table, for all texts that ask for it.</summary>
public sealed class OutLineManager
{
    const string MaterialPath = "ui/mat/mat_text_effect.bndl";

    readonly Dictionary<uint, Material> matDict = [];

    /// <summary>Who waits for an outline whose material is on its way. Each outline has asked for it once.</summary>
    readonly OrderedDictionary<uint, BaseDelegate<Material>> actionDict = [];

    public static OutLineManager Instance => Shared.Of<OutLineManager>();

    /// <param name="cb">Called within this call when the material is there, and never for an outline that no row tells of.</param>
    public void OrderMaterialRes(uint id, BaseDelegate<Material>? cb)
    {
        if (cb == null) return;
        if (matDict.TryGetValue(id, out var known))
        {
            cb(known);
            return;
        }
        if (OutLineTable.GetOutLineEcont(id) == null) return;
        var isAsked = actionDict.TryGetValue(id, out var waiting);
        actionDict[id] = waiting + cb;
        if (!isAsked) MaterialLab.Instance.RequestRes(MaterialPath, OnMaterialResBack);
    }

    public void OnMaterialResBack(string resPath, object? obj)
    {
        // As many answers come as outlines wait, and all bring the same material.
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
