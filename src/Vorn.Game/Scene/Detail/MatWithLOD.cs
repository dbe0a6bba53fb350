using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Switches the textures of one scene material between their low and high resolution.</summary>
public sealed class MatWithLOD(Material? mat)
{
    static readonly ImmutableArray<string> matPropArray = ["_MainTex", "_Splat0", "_Splat1", "_Splat2", "_Splat3", "_BumpMap"];

    Material? mat = mat;

    /// <summary>Created on the first switch; an element is null where the material has no texture.</summary>
    TexturepairContent?[]? texturePairArray;

    public void ChangeToHigh()
    {
        if (texturePairArray == null) CheckInsideTex();
        foreach (var pair in texturePairArray.AsSpan()) pair?.ApplyHighTexture();
    }

    public void ChangeToLow()
    {
        if (texturePairArray == null) CheckInsideTex();
        foreach (var pair in texturePairArray.AsSpan()) pair?.ApplyLowTexture();
    }

    public void CheckInsideTex() => texturePairArray = [.. matPropArray.Select(PairOf)];

    public void Destroy()
    {
        foreach (var pair in texturePairArray.AsSpan()) pair?.Destroy();
        texturePairArray = null;
        mat = null;
    }

    TexturepairContent? PairOf(string property) =>
        mat.Exists() && mat.GetTexture(property) is { } texture ? new TexturepairContent(property, texture, mat) : null;
}
