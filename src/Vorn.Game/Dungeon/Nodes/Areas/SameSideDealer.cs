using System.Numerics;

namespace Vorn.Core;

/// <summary>The invisible line of the map's first same-side node. It is active until the server finishes the node.</summary>
public sealed class SameSideDealer : AbstractDupInfoDealer
{
    SameSideVO[]? sameSideVOArray;
    SameSideEntity? sameSideEntity;

    public override void Init(CopyVOData copyVOData)
    {
        sameSideVOArray = copyVOData.sameSideVOArray;
        sameSideEntity = sameSideVOArray is [var first, ..] ? new SameSideEntity(first) : null;
    }

    public override void ReallyStart() => sameSideEntity?.ActiveNode();

    public override void Destroy()
    {
        sameSideEntity?.OnDestroy();
        sameSideEntity = null;
    }

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.SameSide;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        if (nodeID == 0 || sameSideEntity?.id != nodeID) return false;
        sameSideEntity.ActiveNode();
        return true;
    }

    public override bool OnServerFinishNode(int nodeID)
    {
        if (nodeID == 0 || sameSideEntity?.id != nodeID) return false;
        sameSideEntity.DeActiveNode();
        return true;
    }

    /// <inheritdoc cref="SameSideEntity.GetIfSameSide"/>
    public int CheckIfSameSide(Vector3 position) => sameSideEntity?.GetIfSameSide(position) ?? -1;

    SameSideVO? Find(int id) => FirstNode(sameSideVOArray, id, static line => line.id);
}

public sealed class SameSideEntity(SameSideVO record)
{
    readonly GroundLine line = new(record.position, record.dir);

    public int id => record.id;

    public bool isActive { get; private set; }

    public void ActiveNode() => isActive = true;

    public void DeActiveNode() => isActive = false;

    public void OnDestroy() => DeActiveNode();

    /// <summary>Returns the signed distance from the line, positive in front.</summary>
    public float IsTargetPosInsideWall(Vector3 p) => line.SignedDistance(p);

    /// <summary>Returns 1 in front of the line or on it, 0 behind it, and -1 without an active line.</summary>
    public int GetIfSameSide(Vector3 p) => !isActive ? -1 : IsTargetPosInsideWall(p) >= 0 ? 1 : 0;
}
