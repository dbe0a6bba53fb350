using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Starts the game from the first scene, and leaves it again. That the program runs on in the background and the screen
/// stays awake is the engine's doing.
/// </summary>
public sealed class MainEnter : Component
{
    protected override void OnCreated() => MainUpdate.Instance.Init();

    protected override void OnFirstFrame() => Object.Destroy();
}
