using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Notifies the scripts when the player walks into a trap's area or out of it. The server decides how a trap looks and what
/// it does, and sends the trap as an actor for the <see cref="SnareEntityCreater"/>.
/// </summary>
public sealed class SnareDealer : AbstractDupInfoDealer
{
    const int Quadrilateral = 2;

    readonly AreaCheckThrottle throttle = new();

    /// <summary>Copies of the map's records, with the radius from the snare table and the centre filled in.</summary>
    SnareVO[] snareArray = [];

    EPlayerState playerState;

    /// <summary>Node ids: the snares in which the last two tests found the player.</summary>
    int lastSnareId, currentSnareId;

    public enum EPlayerState
    {
        None,
        InSnareAera, // sic
        OutofSnareAera,
    }

    public override void Init(CopyVOData copyVOData)
    {
        snareArray = Array.ConvertAll(copyVOData.snareVOArray ?? [], Complete);
        playerState = EPlayerState.OutofSnareAera;
    }

    /// <summary>Always reports the state in which the player starts, even on a map without snares.</summary>
    public override void ReallyStart()
    {
        throttle.Restart();
        playerState = EPlayerState.None;
        if (CheckPlayerStateChange()) DoOnPlayerAreaChange();
    }

    public override void Update()
    {
        if (snareArray.Length == 0 || !throttle.TryBegin()) return;
        if (CheckPlayerStateChange())
        {
            DoOnPlayerAreaChange();
        }
        else if (playerState == EPlayerState.InSnareAera && lastSnareId != currentSnareId)
        {
            NotificationManager.Instance.PostMessage(ENotificationInfo.OutOfSnareArea, lastSnareId);
            DoOnPlayerAreaChange();
        }
    }

    public override void Destroy()
    {
        snareArray = [];
        currentSnareId = 0;
        playerState = EPlayerState.None;
    }

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.Snare;

    /// <summary>Returns the node's row of the snare table, or 0.</summary>
    public int GetTypeByNodeId(int id) => Find(id)?.snareId ?? 0;

    public Vector2 GetDirByNodeId(int id) => Find(id)?.dir ?? Vector2.UnitX;

    /// <summary>Also makes the first snare that holds the player the current one.</summary>
    public bool CheckIfIsInRange(Actor? player)
    {
        if (player == null) return false;
        foreach (ref readonly var snare in snareArray.AsSpan())
        {
            if (CheckIfOutSide(player, snare)) continue;
            lastSnareId = currentSnareId;
            currentSnareId = snare.id;
            return true;
        }
        return false;
    }

    /// <summary>The border counts as inside.</summary>
    public bool CheckIfOutSide(Actor player, in SnareVO snare)
    {
        var p = player.Pos;
        if (snare.snareType != Quadrilateral) return Vector2.Distance(p.OnGround(), snare.center) > snare.radius;
        // Opposite edges run the same way, so a point between them is to the left of one and to the right of the other.
        var top = CrossInSquare(snare.posTopRight, snare.posTopLeft, p);
        var bottom = CrossInSquare(snare.posBottomRight, snare.posBottomLeft, p);
        var right = CrossInSquare(snare.posTopRight, snare.posBottomRight, p);
        var left = CrossInSquare(snare.posTopLeft, snare.posBottomLeft, p);
        return top * bottom > 0 || right * left > 0;
    }

    static float CrossInSquare(Vector3 p1, Vector3 p2, Vector3 p) =>
        ((p2.X - p1.X) * (p.Z - p1.Z)) - ((p2.Z - p1.Z) * (p.X - p1.X));

    static SnareVO Complete(SnareVO record)
    {
        if (record.snareType is 0 or 1 && SnareTable.GetSnareByID(record.snareId) is { } row) record.radius = row.radius;
        return record with { center = record.position.OnGround() };
    }

    bool CheckPlayerStateChange()
    {
        if (ActorManager.Instance.Player is not { } player) return false;
        var before = playerState;
        playerState = CheckIfIsInRange(player) ? EPlayerState.InSnareAera : EPlayerState.OutofSnareAera;
        return playerState != before;
    }

    void DoOnPlayerAreaChange() => NotificationManager.Instance.PostMessage(
        playerState == EPlayerState.InSnareAera ? ENotificationInfo.EnterSnareArea : ENotificationInfo.OutOfSnareArea,
        currentSnareId);

    SnareVO? Find(int id) => FirstNode(snareArray, id, static snare => snare.id);
}
