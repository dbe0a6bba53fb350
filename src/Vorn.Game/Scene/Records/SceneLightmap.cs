using System.Numerics;
using Vorn.Engine;

namespace Vorn.Scene;

/// <summary>A scene's lightmaps, directional light and background colour.</summary>
public sealed class SceneLightmap : Asset
{
    /// <summary>The colour and the directional lightmap of each slot.</summary>
    public Texture?[] lightmapFar = [], lightmapNear = [];

    public LightmapMode lightMapMode;
    public DirectionalLightVO directionalLightVO;
    public Color fogColor;

    /// <summary>Pairs the two arrays by index; the shorter one is padded with null.</summary>
    internal Lightmap[] ToSlots() =>
    [
        .. Enumerable.Range(0, Math.Max(lightmapFar.Length, lightmapNear.Length))
            .Select(slot => new Lightmap(lightmapFar.ElementAtOrDefault(slot), lightmapNear.ElementAtOrDefault(slot))),
    ];

    /// <summary>Reads the record's JSON, in which each lightmap is a reference to a texture or null.</summary>
    internal static SceneLightmap Read(AssetInput input)
    {
        var stored = input.ReadRecord<Stored>();
        return new SceneLightmap
        {
            lightmapFar = Array.ConvertAll(stored.lightmapFar, Resolve),
            lightmapNear = Array.ConvertAll(stored.lightmapNear, Resolve),
            lightMapMode = stored.lightMapMode,
            directionalLightVO = stored.directionalLightVO,
            fogColor = stored.fogColor,
        };

        Texture? Resolve(string? reference) => reference == null ? null : input.Find(reference, typeof(Texture)) as Texture;
    }

    internal sealed record Stored(
        string?[] lightmapFar, string?[] lightmapNear, LightmapMode lightMapMode,
        DirectionalLightVO directionalLightVO, Color fogColor)
    {
        public Stored() : this([], [], default, default, default) { }
    }
}

public struct DirectionalLightVO
{
    public Color lightColor;
    public Quaternion angle;
    public int cullingMask;
    public float intensity, bounceIntensity;
}
