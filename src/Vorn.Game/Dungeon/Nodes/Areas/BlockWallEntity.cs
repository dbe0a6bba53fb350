using System.Numerics;

namespace Vorn.Core;

/// <summary>One wall. While it is active, it is visible and pushes the player's move targets to its front side.</summary>
public sealed class BlockWallEntity(BlockWallVO record)
{
    /// <summary>In metres: a target stays this far in front of the wall, or this far behind it.</summary>
    const float FrontMargin = 1, BackMargin = 2;

    readonly GroundLine line = new(record.position, record.dir);
    readonly float halfWidthSq = MathF.Pow((record.width / 2) + Shared.Of<Overhang>().expDis, 2);
    BlockWallGO? blockWallGO;

    public int id => record.id;

    public bool isActive { get; private set; }

    public void ActiveNode()
    {
        isActive = true;
        CreateWall();
    }

    public void DeActiveNode() => DestroyWall();

    public void OnDestroy() => DestroyWall();

    /// <summary>Returns the signed distance from the wall's line, positive in front.</summary>
    public float IsTargetPosInsideWall(Vector3 p) => line.SignedDistance(p);

    public float disSquare(Vector3 p) => line.SquaredDistanceToCenter(p);

    /// <summary>A move that would cross the wall from either side, or end too near it, ends in front of it.</summary>
    public Vector3 GetClampPos(Vector3 curPos, Vector3 targetPos)
    {
        if (!isActive) return targetPos;
        var (from, to) = (IsTargetPosInsideWall(curPos), IsTargetPosInsideWall(targetPos));
        var passesAnEnd = disSquare(curPos) - (from * from) > halfWidthSq && disSquare(targetPos) - (to * to) > halfWidthSq;
        var isBlocked = to is > -BackMargin and < FrontMargin || from * to < 0;
        return isBlocked && !passesAnEnd ? targetPos + (line.Normal * (FrontMargin - to)) : targetPos;
    }

    internal void Update() => blockWallGO?.Update();

    void CreateWall()
    {
        if (blockWallGO != null) return;
        blockWallGO = new BlockWallGO(record.width, height: 3, record.transparent);
        blockWallGO.SetPos(record.position);
        blockWallGO.SetDir(record.dir);
    }

    void DestroyWall()
    {
        isActive = false;
        if (blockWallGO is not { } strip) return;
        blockWallGO = null;
        NotificationManager.Instance.PostCommand(NoticeCommand.SendDestroyWall);
        strip.Destroy();
    }

    /// <summary>How many metres every wall blocks beyond each of its visible ends.</summary>
    sealed class Overhang
    {
        const int ConstantId = 86101;
        const float Default = 5;

        public float expDis => field > 0 ? field : field = ConstText.Float(ConstantId) ?? Default;
    }
}
