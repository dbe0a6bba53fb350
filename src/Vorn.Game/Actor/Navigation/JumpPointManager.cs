using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: automatic travel.</summary>
public sealed class JumpPointManager
{
    public static JumpPointManager Instance => Shared.Of<JumpPointManager>();

    public void Init() { }

    public void Update() { }

    public bool HasNavMission() => false;

    public bool IsNearby(Vector3 pos) => false;

    public void Destroy() => Shared.Forget<JumpPointManager>();

    public void OnLeaveDup() { }

    public void OnFinishTeleportActor(Vector3 pos) { }
}
