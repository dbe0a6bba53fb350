using Vorn.Core;
using Vorn.Engine;

// What of the interface's later parts the others call, until it is built.
namespace Vorn.UI;

public sealed class HUDManager
{
    public static HUDManager Instance => Shared.Of<HUDManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() { }

    public void DoWhenFullScreenUIOpen() { }

    public void DoWhenFullScreenUIClose() { }
}

public sealed class BlackImgManager
{
    public static BlackImgManager Instance => Shared.Of<BlackImgManager>();

    public void Init() { }

    public void Reset() { }

    public void Destroy() { }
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
