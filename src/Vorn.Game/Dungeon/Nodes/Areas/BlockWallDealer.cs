/*
 * Init builds one BlockWallEntity per wall record, and the server's messages then raise or remove
 * these by node ID. Update and the clamping of move targets run over the same entities in data
 * order. Position and type lookups read the records instead, which Destroy leaves in place.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>One-sided walls, which stand while the server keeps their nodes active.</summary>
public sealed class BlockWallDealer : AbstractDupInfoDealer
{
    BlockWallVO[]? blockWallVOArray;
    BlockWallEntity[] entityArray = [];

    public override void Init(CopyVOData copyVOData)
    {
        // Must come before the array is replaced, or strips of walls still standing would stay in
        // the scene with nothing left to destroy them.
        Destroy();
        blockWallVOArray = copyVOData.blockWallArray;
        entityArray = Array.ConvertAll(blockWallVOArray ?? [], static record => new BlockWallEntity(record));
    }

    public override void Update()
    {
        foreach (var wall in entityArray) wall.Update();
    }

    public override void Destroy()
    {
        foreach (var wall in entityArray) wall.OnDestroy();
        entityArray = [];
    }

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.BlockWall;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        var wall = FindEntity(nodeID);
        wall?.ActiveNode();
        return wall != null;
    }

    public override bool OnServerFinishNode(int nodeID)
    {
        var wall = FindEntity(nodeID);
        wall?.DeActiveNode();
        return wall != null;
    }

    /// <summary>Each wall clamps the result of the wall before it.</summary>
    public Vector3 GetPosInClampAera(Vector3 curPos, Vector3 targetPos) // sic
    {
        // Each wall judges the target as already moved, but from the unchanged start. A target 0.4
        // m in front of an active wall moves 0.6 m along its normal, and the next wall tests that
        // point.
        foreach (var wall in entityArray) targetPos = wall.GetClampPos(curPos, targetPos);
        return targetPos;
    }

    BlockWallVO? Find(int id) => FirstNode(blockWallVOArray, id, static wall => wall.id);

    BlockWallEntity? FindEntity(int id) => id == 0 ? null : Array.Find(entityArray, wall => wall.id == id);
}
