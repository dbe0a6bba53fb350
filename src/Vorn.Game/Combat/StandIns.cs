// What of input, motion and fights the core and the session call, until they are built.
namespace Vorn.Core;

public sealed class InputManager
{
    public static InputManager Instance => Shared.Of<InputManager>();

    public void Init() { }

    public void Update() { }

    public void SetActive(bool active) { }

    public void Destroy() => Shared.Forget<InputManager>();
}

public enum EPlayerInputModel
{
    Disable,
    OnLineBattle,
}

public sealed class PlayerIToAController
{
    public static PlayerIToAController Instance => Shared.Of<PlayerIToAController>();

    public void ChangeModel(EPlayerInputModel model) { }
}

public sealed class JumpPointManager
{
    public static JumpPointManager Instance => Shared.Of<JumpPointManager>();

    public void Init() { }

    public void Update() { }

    public void Destroy() => Shared.Forget<JumpPointManager>();
}

public sealed class AlarmManager
{
    public static AlarmManager Instance => Shared.Of<AlarmManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<AlarmManager>();
}

public sealed class BattleTargetManager
{
    public static BattleTargetManager Instance => Shared.Of<BattleTargetManager>();

    public void Init() { }

    public void Destroy() => Shared.Forget<BattleTargetManager>();
}

public sealed class SimulateCatchManager
{
    public static SimulateCatchManager Instance => Shared.Of<SimulateCatchManager>();

    public void Init() { }

    public void Update() { }
}

public sealed class SkillsOnPlayerManager
{
    public static SkillsOnPlayerManager Instance => Shared.Of<SkillsOnPlayerManager>();

    public void Init() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<SkillsOnPlayerManager>();
}
