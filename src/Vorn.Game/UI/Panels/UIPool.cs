using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Where the objects of cells and red dots hang while nobody shows them.</summary>
public sealed class UIPool
{
    public const string UI_POOL_ROOT_NAME = "[UIPool]";
    public const string UI_PANEL_POOL_NAME = "[UIPanelPool]";
    public const string UI_RED_DOT_POOL_NAME = "[RedDot]";

    readonly SceneObject root = App.Current.World.Create(UI_POOL_ROOT_NAME);
    SceneObject? panels, redDots;

    // They have to outlast the scene as their panels do.
    public UIPool() => root.Keep();

    public static UIPool Instance => Shared.Of<UIPool>();

    public Transform UIPanelPool => Holder(ref panels, UI_PANEL_POOL_NAME);

    public Transform UIRedDotPool => Holder(ref redDots, UI_RED_DOT_POOL_NAME);

    public void Destory() // sic
    {
        root.DestroyNow();
        Shared.Forget<UIPool>();
    }

    Transform Holder(ref SceneObject? holder, string name)
    {
        if (!holder.Exists()) holder = App.Current.World.Create(name, root.Transform);
        return holder.Transform;
    }
}
