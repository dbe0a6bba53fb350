using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>
/// Mounts the player when it has stood or run for a while, and dismounts it for a fight. It only sends requests; the server's
/// responses set the riding flag.
/// </summary>
sealed class AutoMount(Clock clock)
{
    const int MountFunction = 301, NoMount = -1;

    /// <summary>Seconds between two requests of a kind, and from a change of state to the next mount request.</summary>
    const float delayRideTime = 1.5f;

    ECharactorStateECont characterState;

    /// <summary>The earliest game times of the next requests.</summary>
    float toStartRideTime, toStartDownTime;

    static bool IsRiding => GameSetting.GetRideState() != 0;

    static bool IsAvailable => FuncManager.Instance.IsOpened(MountFunction) && !LevelManager.Instance.RideForbit;

    bool IsAtEase => characterState is IdleState or MoveState;

    public void Update(Actor player)
    {
        if (player.ActStateControl is { } control && control.currentState != characterState)
        {
            characterState = control.currentState;
            toStartRideTime = clock.Time + delayRideTime;
        }
        if (!IsAvailable) return;
        FixMountState(player);
        CheckShouldChangeMountState(player);
    }

    public void Dismount()
    {
        if (IsAvailable && IsRiding) RequestDownMount();
    }

    /// <summary>Makes the model follow the riding flag.</summary>
    void FixMountState(Actor player)
    {
        if (IsRiding == player.IsOnRider) return;
        var hasMount = player.ActData.MountID != NoMount;
        if (!IsRiding && hasMount) player.ActData.MountID = NoMount;
        else if (!IsRiding || (hasMount && IsAtEase)) player.ActStateControl?.SynMountState();
    }

    void CheckShouldChangeMountState(Actor player)
    {
        var mustWalk = player.IsNearBoss || player.IsThinking;
        if (IsRiding && (mustWalk || characterState is SkillState or DieState)) RequestDownMount();
        else if (!IsRiding && !mustWalk && IsAtEase && player.ActData.ChModel == 0) RequestRideMount();
    }

    void RequestRideMount()
    {
        if (TryStartWait(ref toStartRideTime)) NetworkManager.Instance.Send(EProtocol.RideMountReq, new RideMountReq());
    }

    void RequestDownMount()
    {
        if (TryStartWait(ref toStartDownTime)) NetworkManager.Instance.Send(EProtocol.DownMountReq, new DownMountReq());
    }

    bool TryStartWait(ref float earliest)
    {
        if (clock.Time < earliest) return false;
        earliest = clock.Time + delayRideTime;
        return true;
    }
}
