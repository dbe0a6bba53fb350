/*
 * Tracks whether the player is inside at least one of the map's rectangles and posts a command
 * when that changes. ReallyStart records the starting state silently; Update then repeats the test
 * whenever the throttle allows and reports a difference. CheckIfIsInRange uses the same rectangles
 * for any actor, at once and without the throttle.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Rectangles without fights. Notifies the scripts when the player enters them or has left them all.</summary>
public sealed class SafeAeraDealer : AbstractDupInfoDealer // sic
{
    readonly AreaCheckThrottle throttle = new();
    SafeAeraEntity[] safeAreaArray = [];
    EPlayerState playerState;

    public enum EPlayerState
    {
        None,
        InSafeAera,
        OutOfSafeAera,
    }

    public override void Init(CopyVOData copyVOData)
    {
        playerState = EPlayerState.None;
        safeAreaArray = Array.ConvertAll(copyVOData.safeAreaVOArray ?? [],
            static area => new SafeAeraEntity(area.id, area.minVector, area.maxVector, area.angle));
    }

    /// <summary>The state in which the player starts is not reported.</summary>
    public override void ReallyStart()
    {
        throttle.Restart();
        playerState = EPlayerState.None;
        // The result is dropped on purpose: the call only sets the state that later tests are
        // compared with.
        CheckPlayerStateChange();
    }

    public override void Update()
    {
        // The order matters, because TryBegin counts the test as made and CheckPlayerStateChange
        // overwrites the state.
        if (safeAreaArray.Length > 0 && throttle.TryBegin() && CheckPlayerStateChange()) DoOnPlayerAreaChange();
    }

    public override void Destroy()
    {
        safeAreaArray = [];
        playerState = EPlayerState.None;
    }

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(safeAreaArray, id, static area => area.id) is null ? ETriggerType.None : ETriggerType.SafeAera;

    public bool CheckIfIsInRange(Actor? actor)
    {
        if (actor == null) return false;
        // One containing area is enough, so stepping between overlapping areas is no change.
        foreach (var area in safeAreaArray)
        {
            if (!CheckIfOutSide(actor, area)) return true;
        }
        return false;
    }

    /// <summary>The border counts as inside.</summary>
    public bool CheckIfOutSide(Actor actor, SafeAeraEntity area)
    {
        var d = actor.Pos.OnGround() - area.center;
        // Turns the point back about the centre, so that it can be compared with the unturned
        // corners. With centre (0, 0), corners (-1, -3) and (1, 3) and an angle of 90, the point
        // (2, 0) becomes (0, 2), which is inside. SinCosPi takes multiples of pi, hence the
        // division by 180.
        var (sin, cos) = float.SinCosPi(area.angle / 180);
        var q = area.center + new Vector2((d.X * cos) - (d.Y * sin), (d.X * sin) + (d.Y * cos));
        return q.X < area.minVector.X || q.X > area.maxVector.X || q.Y < area.minVector.Y || q.Y > area.maxVector.Y;
    }

    bool CheckPlayerStateChange()
    {
        // Without a player the state stays as it was and no change is reported.
        if (ActorManager.Instance.Player is not { } player) return false;
        var before = playerState;
        playerState = CheckIfIsInRange(player) ? EPlayerState.InSafeAera : EPlayerState.OutOfSafeAera;
        return playerState != before;
    }

    void DoOnPlayerAreaChange() => NotificationManager.Instance.PostCommand(playerState == EPlayerState.InSafeAera
        ? NoticeCommand.IN_SAFE_AERA_CHANG_TYPE
        : NoticeCommand.OUT_SAFE_AERA_CHANG_TYPE);

    /// <param name="angle">Degrees by which the rectangle is turned about its centre, from +z toward +x.</param>
    public readonly record struct SafeAeraEntity(int id, Vector2 minVector, Vector2 maxVector, float angle)
    {
        public Vector2 center => (minVector + maxVector) / 2;
    }
}
