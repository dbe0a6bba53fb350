using System.Numerics;

namespace Vorn.Core;

/// <summary>Positions with a facing, which tasks, patrols, statues and automatic travel look up by node id.</summary>
public sealed class VirtualPointDealer : AbstractDupInfoDealer
{
    VirtualPointVO[]? virtualPointArray;

    public override void Init(CopyVOData copyVOData) => virtualPointArray = copyVOData.virtualPointArray;

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.VirtualPoint;

    public float GetPointFaceAngle(int id) => Find(id)?.faceAngle ?? 0;

    VirtualPointVO? Find(int id) => FirstNode(virtualPointArray, id, static point => point.id);
}
