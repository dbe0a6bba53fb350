/*
 * Gives callers one duel manager through Shared. MyCe lives in that instance, so a reference kept
 * after Destroy may no longer be the one that Instance returns.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: runs robot duels.</summary>
public sealed class RobPVPManager
{
    public static RobPVPManager Instance => Shared.Of<RobPVPManager>();

    public long MyCe { get; set; }

    public long GetTargetCe(uint uid) => 1;

    public void OnHPReachZero(Actor actor) { }

    public void Init() { }

    public void Destroy() => Shared.Forget<RobPVPManager>();

    public void CreateTargetActor(Vector3 pos, float angle, int camp) { }

    public void StartFight() { }

    public void DestroyTargetActor() { }
}
