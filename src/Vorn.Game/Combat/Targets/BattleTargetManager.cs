namespace Vorn.Core;

/// <summary>Stand-in: chooses the local player's target.</summary>
public sealed class BattleTargetManager
{
    public static BattleTargetManager Instance => Shared.Of<BattleTargetManager>();

    public void Init() { }

    public Actor? GetTarget() => null;

    public Actor? GetMaliceTarget() => null;

    public Actor? GetTargetBySort() => null;

    public void ClearSelectTarget() { }

    public void LeaveScene() { }

    public void Destroy() => Shared.Forget<BattleTargetManager>();

    public void Update() { }

    public void TabChangeLockedTarget() { }

    public void HandSelectLockedTarget(Actor act) { }

    public void HandSelectLockedTargetMsg(Actor act) { }
}
