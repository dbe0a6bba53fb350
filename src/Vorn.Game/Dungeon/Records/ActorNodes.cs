using System.Numerics;
using Vorn.Script;

namespace Vorn.Core;

// Nodes that create or change actors on the client.

public struct NPCBornVO
{
    public int id, npcTypeID;
    public float npcFaceAngle;
    public Vector3 position;
}

/// <summary>Makes the NPC of a born node follow the player, or walk to a virtual point (0 for none).</summary>
public struct NPCMoveVO
{
    public int id, npcBornId;
    public bool isFollower;
    public int VirtualPointId;
}

/// <summary>A <see cref="morphId"/> of 0 ends the morph.</summary>
[ForScripts]
public struct MorphVO
{
    public int id, morphId, morphLvl, isAuto;
}

/// <summary>A <see cref="crossDressId"/> of 0 takes the costume off.</summary>
public struct CrossDressVO
{
    public int id, crossDressId;
}

public struct SceneAIVO
{
    public int id, aiID;
    public Vector3 position;
    public Vector2 dir;
}

public struct PlaySceneAIVO
{
    public int id, sceneAINodeID;
}
