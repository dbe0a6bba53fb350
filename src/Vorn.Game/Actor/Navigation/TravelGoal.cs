using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The geometry of a travel: where to stop near a node, and when the player has arrived.</summary>
static class TravelGoal
{
    const float MountClearance = 0.5f, DefaultNpcRadius = 1;

    /// <summary>The goal counts as reached within this distance.</summary>
    const float ArrivalDistance = 1;

    /// <summary>A goal that the player has run past counts as reached within these distances.</summary>
    const float PassedDistance = 5, PassedRandomDistance = 2;

    /// <summary>Derives the goal from its node in the current map. Returns false while the map has no such node.</summary>
    public static bool TryResolve(ref JumpPointInfo info, Actor player)
    {
        var map = DupDataManager.Instance;
        var node = map.GetPosByID(info.nodeID);
        if (node.Near(Vector3.Zero)) return false;
        info.nodeType = map.GetNodeTypeByNodeID(info.nodeID);
        if (info.nodeType == ETriggerType.NPCBorn)
        {
            info.position = GetPosBeforeNPCTarget(player, node, info.nodeID);
        }
        else if (info.isRandom)
        {
            info.basePos = node;
            info.position = GetPosBeforeRandom(player, node, info.offsetRadius);
        }
        else
        {
            info.position = GetPosBeforeOffsetRadius(player, node, info.offsetRadius);
        }
        return true;
    }

    public static bool CheckIsReachTarget(in JumpPointInfo info, Actor player)
    {
        var toGoal = Vector3.Distance(player.Pos, info.position);
        if (toGoal < ArrivalDistance) return true;
        if (!info.isRandom) return toGoal < PassedDistance && HasPassed(player, info.position);
        var toNode = Vector3.Distance(player.Pos, info.basePos);
        return toNode <= info.offsetRadius + ArrivalDistance
            || (toNode < PassedRandomDistance && HasPassed(player, info.basePos));
    }

    /// <summary>Returns whether the target is beside or behind the actor.</summary>
    static bool HasPassed(Actor actor, Vector3 target) =>
        actor.Trans is { } model && Vector3.Dot(model.Forward.Horizontal(), (target - actor.Pos).Horizontal()) <= 0;

    static Vector3 GetPosBeforeNPCTarget(Actor player, Vector3 node, int nodeID)
    {
        var npc = DupDataManager.Instance.GetNPCByNodeID(nodeID);
        return GetPosBeforeOffsetRadius(player, node, npc?.ActData.Radius ?? DefaultNpcRadius);
    }

    static Vector3 GetPosBeforeOffsetRadius(Actor player, Vector3 node, float offsetRadius)
    {
        var distance = player.ActData.Radius + (player.IsOnRider ? MountClearance : 0) + offsetRadius;
        return NavmeshManager.Instance.Project(node + ((player.Pos - node).Normalized() * distance));
    }

    static Vector3 GetPosBeforeRandom(Actor player, Vector3 node, float offsetRadius)
    {
        var turn = Rotation.FromYaw(App.Current.Random.Next(360));
        return NavmeshManager.Instance.Project(node + Vector3.Transform((player.Pos - node).Normalized() * offsetRadius, turn));
    }
}
