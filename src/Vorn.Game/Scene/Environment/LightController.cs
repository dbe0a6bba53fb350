/*
 * Creates the shared directional light on demand and overwrites its settings from the data passed
 * to SetLight. Repeated calls reuse the same two objects while they exist, so a new scene changes
 * the light instead of adding a second one.
 */
using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>Owns the one directional light, which all scenes share.</summary>
public sealed class LightController
{
    const string lightRootName = "[Light]";

    SceneObject? lightGO, rootGO;

    public static LightController Instance => Shared.Of<LightController>();

    /// <summary>The direction in which the light shines; straight down before the first scene.</summary>
    public Vector3 DirectLightDir => lightGO.Exists() ? lightGO.Transform.Forward : -Vector3.UnitY;

    public void SetLight(DirectionalLightVO dLightVO)
    {
        var world = App.Current.World;
        // Looked up by name before it is created, so a root already in the world is adopted.
        if (!rootGO.Exists()) rootGO = world.Find(lightRootName) ?? world.Create(lightRootName);
        if (!lightGO.Exists()) lightGO = world.Create("DL", rootGO.Transform);
        lightGO.Transform.Rotation = dLightVO.angle;
        var light = lightGO.GetOrAdd<DirectionalLight>();
        light.Color = dLightVO.lightColor;
        light.Layers = (Layers)dLightVO.cullingMask;
        light.Intensity = dLightVO.intensity;
        light.BounceIntensity = dLightVO.bounceIntensity;
        // The ambient colour is a constant grey; nothing in the passed data affects it.
        App.Current.RenderPipeline.Ambient = new Color(0.5f, 0.5f, 0.5f);
    }
}
