using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Starts the game from the first scene, and leaves it again.</summary>
public sealed class MainEnter : Component
{
    /// <summary>Nothing is left to set: the engine keeps the screen awake and the program running in the background.</summary>
    public static void BaseConfig() { }

    protected override void OnCreated()
    {
        BaseConfig();
        MainUpdate.Instance.Init();
    }

    protected override void OnFirstFrame() => Object.Destroy();
}
