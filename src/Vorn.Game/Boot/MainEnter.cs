using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The entry point in the first scene: starts the game, then destroys its own object.</summary>
public sealed class MainEnter : Component
{
    /// <summary>Intentionally empty: the engine already keeps the screen awake and runs in the background.</summary>
    public static void BaseConfig() { }

    protected override void OnCreated()
    {
        BaseConfig();
        MainUpdate.Instance.Init();
    }

    protected override void OnFirstFrame() => Object.Destroy();
}
