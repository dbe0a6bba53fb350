/*
 * Describes monster spawns and groups as records without behaviour. Ids or points that come in
 * numbers are held in a List, which may be null as well as empty. Copying such a struct copies
 * only the reference, so both copies share one list.
 */
using System.Numerics;

namespace Vorn.Core;

// Nodes that only a server acts on: monster spawns and groups.

public struct NPCMonsterVO
{
    public int id, monsterTypeID;
    public float monsterFaceAngle;
    public Vector3 position;
    public int count;
    public float radius;
    public int createType, deltaTime, camp;
}

public struct SpawnVO
{
    public int id, refreshMonsterType;
    public float rad;
    public Vector3 pos;
}

/// <summary>
/// The list, despite its singular name, can hold several ids, but there is one position and one
/// campID for the whole record.
/// </summary>
public struct CreateGroupVO
{
    public int id;
    public List<int>? monsterBornID;
    public Vector3 position;
    public int campID;
}

public struct StopGroupVO
{
    public int id;
    public List<int>? groupIDs;
}

public struct GroupCleanVO
{
    public int id;
    public List<int>? groupIDs;
}

public struct PathVO
{
    public int id;
    public List<Vector3>? wayPoints;
}

public struct KilledNpcVO
{
    public int id, npcID;
}

/// <summary>
/// Unlike in NPCMonsterVO, monsterTypeID is a string and there is no camp.
/// </summary>
public struct DynamicMonsterVO
{
    public int id;
    public string? monsterTypeID;
    public float monsterFaceAngle;
    public Vector3 position;
    public int count;
    public float radius;
    public int createType, deltaTime;
}

public struct MonsterDeathVO
{
    public int id;
    public List<int>? monsterIds;
}

public struct CollectVO
{
    public int id, type, events;
    public Vector3 position;
}

public struct ClearGroupVO
{
    public int id;
    public List<int>? groupIDs;
}

public struct PositionPoolVO
{
    public int id;
    public List<Vector3>? groupPos;
}

public struct ChangeGroupMonsterAiVO
{
    public int id, groupId, aiId;
}
