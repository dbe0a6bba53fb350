using System.Numerics;

namespace Vorn.Core;

/// <summary>Creates the fighters of a robot duel at their points, and starts and ends the duel with the map.</summary>
public sealed class ClientBornDealer : AbstractDupInfoDealer
{
    ClientBornPositionVO[]? clientBornPosArray;

    bool HasFighters => clientBornPosArray is { Length: > 0 };

    public override void Init(CopyVOData copyVOData) => clientBornPosArray = copyVOData.clientBornPositionVOArray;

    public override void Prepare()
    {
        // Re-entering the map removes the old fighters' actors. They would still count as alive, and the duel would never end.
        if (HasFighters) RobPVPManager.Instance.DestroyFighters();
        foreach (var point in clientBornPosArray ?? [])
        {
            RobPVPManager.Instance.CreateTargetActor(point.position, point.faceAngle, point.camp);
        }
    }

    public override void ReallyStart()
    {
        if (HasFighters) RobPVPManager.Instance.StartFight();
    }

    public override void Destroy()
    {
        if (HasFighters) RobPVPManager.Instance.DestroyTargetActor();
        clientBornPosArray = null;
    }

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) =>
        Find(id) is null ? ETriggerType.None : ETriggerType.ClientBornPosition;

    ClientBornPositionVO? Find(int id) => FirstNode(clientBornPosArray, id, static point => point.id);
}
