/*
 * Keeps the map's goal records from Init and, when the server activates one, writes its position
 * to the shared TargetPosInDup, replacing the goal set there before.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>An activated node becomes the goal of automatic battle for the time when it has nothing to fight.</summary>
public sealed class AINavDealer : AbstractDupInfoDealer
{
    RefreshTerminalVO[]? refreshTerminalVOArray;

    public override void Init(CopyVOData copyVOData) => refreshTerminalVOArray = copyVOData.refreshTerminalVOArray;

    public override Vector3 GetPointByID(int id) => Find(id)?.position ?? Vector3.Zero;

    public override ETriggerType GetNodeTypeByID(int id) => Find(id) is null ? ETriggerType.None : ETriggerType.RefreshTerminal;

    public override bool OnServerActiveNewNode(int nodeID, long timestamp)
    {
        // A node with ID 0 is refused even if a record carries that ID, and false lets later
        // dealers be asked.
        if (Find(nodeID) is not { id: not 0 } goal) return false;
        SetNavPosToPlayerAI(goal);
        return true;
    }

    public void SetNavPosToPlayerAI(RefreshTerminalVO record) => JumpPointManager.Instance.TargetPosInDup = record.position;

    RefreshTerminalVO? Find(int id) => FirstNode(refreshTerminalVOArray, id, static goal => goal.id);
}
