namespace Vorn.Core;

/// <summary>Stand-in: chooses the local player's target.</summary>
public sealed class BattleTargetManager
{
    public static BattleTargetManager Instance => Shared.Of<BattleTargetManager>();

    public void Init() { }

    public Actor? GetTarget() => null;

    public Actor? GetMaliceTarget() => null;

    public Actor? GetTargetBySort() => null;

    public List<Actor>? FindHighestPriorityActors(out int resultLevel, int banLevel, Actor? actor)
    {
        resultLevel = 0;
        return null;
    }

    public bool IsSameInvadeside(int a, int b) => a == b || (a != 2 && b != 2);

    public void ClearSelectTarget() { }

    public void LeaveScene() { }

    public void Destroy() => Shared.Forget<BattleTargetManager>();

    public void Update() { }

    public void TabChangeLockedTarget() { }

    public void HandSelectLockedTarget(Actor act) { }

    public void HandSelectLockedTargetMsg(Actor act) { }
}
