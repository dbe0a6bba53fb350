/*
 * Tracks for each portal whether the player stands in it, and sends a transfer request only when
 * that changes from outside to inside. Init builds one entity per record, Prepare marks the
 * portals already under the player without sending, and Update then tests each portal. The
 * hasBeenActive flag carries the state between calls.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Portals. Walking into a portal asks the server for the transfer, once for each entry.</summary>
public sealed class TransferOutDealer : AbstractDupInfoDealer
{
    const int BarredText = 7757;

    TransferOutPointVO[]? transOutPointVOArray;
    TransferOutPointEntity[] transEntityArray = [];
    /// <summary>
    /// Null before Init, after Destroy, and on a map whose portal array is null.
    /// </summary>
    List<Vector3>? allTransferPos;
    Actor? player;

    public override void Init(CopyVOData copyVOData)
    {
        transOutPointVOArray = copyVOData.transferOutVOArray;
        transEntityArray = Array.ConvertAll(transOutPointVOArray ?? [], static point => new TransferOutPointEntity(point));
        allTransferPos = transOutPointVOArray?.Select(static point => point.position).ToList();
    }

    /// <summary>A player who arrives inside a portal has to leave it before it acts.</summary>
    public override void Prepare()
    {
        player = ActorManager.Instance.Player;
        // Iterates by reference because the entities are structs: a flag set on a copy would be
        // lost.
        foreach (ref var point in transEntityArray.AsSpan())
        {
            if (!point.hasBeenActive) CheckIfInside(ref point, sendToServer: false);
        }
    }

    public override void Update()
    {
        // After a reconnect the map is prepared before the server has created the player again.
        if (player != ActorManager.Instance.Player) Prepare();
        else CheckIfIsInRange();
    }

    public override void Destroy()
    {
        allTransferPos = null;
        player = null;
    }

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.TransferOut;

    public List<Vector3>? GetAllTransferPoints() => allTransferPos;

    /// <summary>
    /// One condition is enough: at level 10 a map with dupLvl 20 still admits the player if it is
    /// open or its dupGroup isn't 0. A map without a row is barred.
    /// </summary>
    static bool CanEnter(int dupId) => DupTable.GetDupConfigByID(dupId) is { } row
        && (CheckIfLevelEnough(row) || MapManager.Instance.CheckIsOpen(dupId) || row.dupGroup != 0);

    static bool CheckIfLevelEnough(DupConfigEContCS row) => UserDataManager.Instance.Level >= row.dupLvl;

    static void SendTransToServer(int pointId) =>
        NetworkManager.Instance.Send(EProtocol.TransPortalReq, new TransPortalReq { portalId = pointId });

    TransferOutPointVO? Find(int id) => FirstNode(transOutPointVOArray, id, static point => point.id);

    void CheckIfIsInRange()
    {
        foreach (ref var point in transEntityArray.AsSpan())
        {
            if (point.hasBeenActive) CheckIfOutSide(ref point);
            else CheckIfInside(ref point, sendToServer: true);
        }
    }

    /// <summary>
    /// Sets the flag before testing the target, so a barred portal also shows its warning once per
    /// entry rather than every frame.
    /// </summary>
    void CheckIfInside(ref TransferOutPointEntity point, bool sendToServer)
    {
        if (!IsPlayerIn(point)) return;
        point.hasBeenActive = true;
        if (!CanEnter(point.targetDupID)) WarningTextManager.Instance.Show(TextTable.GetTextByID(BarredText));
        else if (sendToServer) SendTransToServer(point.id);
    }

    void CheckIfOutSide(ref TransferOutPointEntity point) => point.hasBeenActive = IsPlayerIn(point);

    /// <summary>
    /// Ignores height and includes the border: with radius 2, a horizontal distance of exactly 2 is
    /// inside. Without a player the result is false, which clears the flag.
    /// </summary>
    bool IsPlayerIn(in TransferOutPointEntity point) =>
        player != null && (player.Pos - point.pos).Horizontal().Length() <= point.radius;

    struct TransferOutPointEntity(TransferOutPointVO point)
    {
        public readonly Vector3 pos = point.position;
        public readonly float radius = point.radius;
        public readonly int id = point.id, targetDupID = point.toCopyID;

        /// <summary>The player counts as standing inside.</summary>
        public bool hasBeenActive;
    }
}
