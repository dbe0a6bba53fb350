/*
 * Copies an effect template under a parent object and switches the copy on and off for EffectRes.
 * The constructor gathers the components once, and the other methods only loop over those lists,
 * so a component added to the copy later is not reached. Show and Hide do not test Exists
 * themselves; EffectRes.SetShow does so before calling them.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The instantiated template of an effect, with its emitters, animation players and renderers collected once.</summary>
sealed class EffectVisual
{
    const string AreaProperty = "_Area";

    readonly SceneObject gameObject;
    readonly List<AnimationPlayer> effectAnimations;
    readonly List<ParticleEmitter> particleSystems;
    readonly List<Renderer> rendererArray;
    readonly List<Material> matList;

    public EffectVisual(SceneObject template, Transform parent)
    {
        gameObject = template.Copy(parent);
        var transform = gameObject.Transform;
        // Discards the template's own placement, so that the parent alone decides position,
        // rotation and scale.
        transform.LocalPosition = Vector3.Zero;
        transform.LocalRotation = Quaternion.Identity;
        transform.LocalScale = Vector3.One;
        effectAnimations = gameObject.GetAll<AnimationPlayer>(includeInactive: true);
        particleSystems = gameObject.GetAll<ParticleEmitter>(includeInactive: true);
        rendererArray = gameObject.GetAll<Renderer>(includeInactive: true);
        // Renderers without a material are dropped. These are the shared materials, so SetArea
        // also changes other copies that use them.
        matList = [.. rendererArray.Select(static renderer => renderer.SharedMaterial).OfType<Material>()];
        foreach (var renderer in rendererArray)
        {
            renderer.ReceivesShadow = renderer.CastsShadow = renderer.WritesMotion = renderer.UsesProbes = false;
        }
    }

    public bool Exists => gameObject.Exists();

    public void Show()
    {
        foreach (var emitter in particleSystems) Play(emitter);
        foreach (var player in effectAnimations)
        {
            player.Enabled = true;
            player.Play();
        }
        foreach (var renderer in rendererArray) renderer.Enabled = true;
    }

    public void Hide()
    {
        foreach (var emitter in particleSystems) emitter.Stop();
        foreach (var player in effectAnimations)
        {
            player.Enabled = false;
            player.Stop();
        }
        foreach (var renderer in rendererArray) renderer.Enabled = false;
    }

    /// <summary>
    /// Overwrites the order of every renderer, so differences set within the template are lost.
    /// </summary>
    public void SetSortingOrder(int order)
    {
        foreach (var renderer in rendererArray) renderer.SortingOrder = order;
    }

    /// <summary>
    /// Expects X, Y, Right and Top, in the order that EffectRes.SetArea packs them.
    /// </summary>
    public void SetArea(Vector4 area)
    {
        // A material without the property ignores the call.
        foreach (var material in matList) material.SetVector(AreaProperty, area);
    }

    /// <summary>
    /// Logs an InvalidOperationException instead of passing it on, so Show still starts the
    /// remaining emitters, animations and renderers.
    /// </summary>
    static void Play(ParticleEmitter emitter)
    {
        try
        {
            emitter.Play();
        }
        catch (InvalidOperationException e)
        {
            CustomDebug.LogError($"特效异常：{emitter.Object.Name}{e.Message}");
        }
    }
}
