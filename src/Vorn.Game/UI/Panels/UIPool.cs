/*
 * Keeps one root object with two child containers, each created on first use, and hands out their
 * transforms as parents for pooled objects.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Parent objects for pooled list cells and red dots.</summary>
public sealed class UIPool
{
    public const string UI_POOL_ROOT_NAME = "[UIPool]";
    public const string UI_PANEL_POOL_NAME = "[UIPanelPool]";
    public const string UI_RED_DOT_POOL_NAME = "[RedDot]";

    readonly SceneObject root = App.Current.World.Create(UI_POOL_ROOT_NAME);
    SceneObject? panels, redDots;

    // Pooled objects must survive scene changes, as their panels do.
    public UIPool() => root.KeepAcrossScenes();

    public static UIPool Instance => Shared.Of<UIPool>();

    public Transform UIPanelPool => GetOrCreateContainer(ref panels, UI_PANEL_POOL_NAME);

    public Transform UIRedDotPool => GetOrCreateContainer(ref redDots, UI_RED_DOT_POOL_NAME);

    /// <summary>
    /// Forgetting the shared entry keeps Instance from returning a pool whose root is gone.
    /// </summary>
    public void Destory() // sic
    {
        root.DestroyNow();
        Shared.Forget<UIPool>();
    }

    Transform GetOrCreateContainer(ref SceneObject? container, string name)
    {
        // Tests Exists so that a destroyed container is replaced too; the ref parameter stores the
        // new one in the field.
        if (!container.Exists()) container = App.Current.World.Create(name, root.Transform);
        return container.Transform;
    }
}
