using Vorn.Core;
using Vorn.Engine;

// What of the interface the core and the session call, until it is built: there are no panels.
namespace Vorn.UI;

public sealed class UIManager
{
    public static UIManager Instance => Shared.Of<UIManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void ClearWhenSwitchingScene(bool force) { }

    public void OnHotResUpdateCompleted() { }

    public void Destroy() => Shared.Forget<UIManager>();
}

public sealed class UIPool
{
    public static UIPool Instance => Shared.Of<UIPool>();

    public void Destory() => Shared.Forget<UIPool>(); // sic
}

public sealed class UICompInstanceManager
{
    public static UICompInstanceManager Instance => Shared.Of<UICompInstanceManager>();

    public void Destroy() { }
}

public sealed class UIRoot
{
    public static UIRoot Instance => Shared.Of<UIRoot>();

    public static float ScaleFactorBaseOn720 => App.Current.Screen.Width / 720f;

    /// <summary>Draws the interface; while it is off, nothing of it is seen.</summary>
    public Camera UICam { get; } = MakeCamera();

    /// <param name="bannerHeight">Pixels at the upper edge that a camera notch covers; 0 without one.</param>
    public static void UpdateScaleFactor(int bannerHeight)
    {
        Config.hasBanner = bannerHeight >= 1;
        Config.bannerHeight = Math.Max(bannerHeight, 0);
        Config.offsetPercent = (float)Config.bannerHeight / App.Current.Screen.Height;
    }

    static Camera MakeCamera()
    {
        var root = App.Current.World.Create("GameRoot_UI");
        root.Keep();
        var camera = root.Add<Camera>();
        camera.Layers = Layers.UI;
        camera.Clear = CameraClear.DepthOnly;
        camera.Depth = 10;
        return camera;
    }
}

public static class MyUITools
{
    public static T? AddComponentX<T>(SceneObject? go) where T : Component, new() => go?.GetOrAdd<T>();
}

public sealed class InlineManager
{
    public static InlineManager Instance => Shared.Of<InlineManager>();

    public void Initialize() { }
}

public sealed class BattleInputManager
{
    public static BattleInputManager Instance => Shared.Of<BattleInputManager>();

    public void Destroy() => Shared.Forget<BattleInputManager>();
}

public sealed class GuideLogicManager
{
    public static GuideLogicManager Instance => Shared.Of<GuideLogicManager>();

    public void Init() { }

    public void Update() { }

    public void LateUpdate() { }

    public void Reset(bool isResetRole) { }

    public void Destroy() => Shared.Forget<GuideLogicManager>();
}

public sealed class TaskManager
{
    public static TaskManager Instance => Shared.Of<TaskManager>();

    public void Init() { }
}
