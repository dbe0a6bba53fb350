using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The two root objects that hold all effects. Each is created on first use, and again if it was destroyed.</summary>
sealed class EffectRoots
{
    SceneObject? effects, mainUIEffects;

    public Transform effectRootTransform => GetOrCreate(ref effects, EffectManager.EFFECT_ROOT_NAME);

    public Transform mainUIEffectRootTransform => GetOrCreate(ref mainUIEffects, EffectManager.MAINUI_EFFECT_ROOT_NAME);

    public void Destroy()
    {
        if (effects.Exists()) effects.Destroy();
        if (mainUIEffects.Exists()) mainUIEffects.Destroy();
        effects = null;
        mainUIEffects = null;
    }

    static Transform GetOrCreate(ref SceneObject? root, string name)
    {
        if (!root.Exists()) root = App.Current.World.Create(name);
        return root.Transform;
    }
}
