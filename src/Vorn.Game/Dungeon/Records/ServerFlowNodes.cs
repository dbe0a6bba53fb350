/*
 * Holds the settings of flow nodes as plain records: the structs have public fields and no
 * methods, so the code that reads them decides what the values do. Each has an id, and some have
 * nothing more. They are value types, so a changed copy must be written back to take effect. In a
 * default value the numbers are 0 and the strings null.
 */
namespace Vorn.Core;

// Nodes that only a server acts on: timers, counters, conditions and events.

public struct DelayTimeVO
{
    public int id;
    public float delayTime, deltaTime;
    public int maxCount;
}

public struct PlayCountAddVO
{
    public int id;
    public string? propertyName;
    public int result;
}

public struct PlayCountMinusVO
{
    public int id;
    public string? propertyName;
    public int result;
}

/// <summary>
/// The left side is text and the right side a float, so the left must be turned into a number
/// before the two can be compared.
/// </summary>
public struct RelationVO
{
    public int id;
    public string? stringOnLeft;
    public int CompareType;
    public float resultOnRight;
}

public struct PlayCountVO
{
    public int id;
    public string? propertyName;
    public int requireValue;
}

/// <summary>
/// Has only an id, so the type alone tells it from records such as EnterVO or CombatTimeoutVO.
/// </summary>
public struct UpdateVO
{
    public int id;
}

public struct EnterVO
{
    public int id;
}

public struct FinishVO
{
    public int id, result;
}

public struct ObjectFilterVO
{
    public int id;
    public string? key;
    public int CompareType, value;
    public string? target;
}

public struct StartCombatVO
{
    public int id, time;
}

public struct CombatTimeoutVO
{
    public int id;
}

public struct CustomVO
{
    public int id;
    public string? customstr;
}

public struct StartCountDownVO
{
    public int id, time;
}

public struct EnterSceneVO
{
    public int id;
}

public struct CountdownVO
{
    public int id, time;
    public string? type;
}

public struct PlayerCountAddVO
{
    public int id;
    public string? playerCount;
    public int addValue;
    public string? target;
}

public struct PlayerCountVO
{
    public int id;
    public string? count;
    public int value;
}

public struct EventVO
{
    public int id;
    public string? eventId;
}

public struct CountChangeVO
{
    public int id;
    public string? name;
}

public struct PlayerRelationVO
{
    public int id, relation;
    public string? leftValue;
    public float rightValue;
    public string? target;
}

public struct PlayerCountChangeVO
{
    public int id;
    public string? name;
}

public struct ChangeNodeStateVO
{
    public int id, targetNodeID, targetState;
}

/// <summary>
/// Both sides are strings, whereas PlayerRelationVO has a float on the right.
/// </summary>
public struct VariableRelationVO
{
    public int id;
    public string? leftValue;
    public int compareType;
    public string? rightValue;
}

public struct LeaveSceneVO
{
    public int id;
}

public struct StroyEndVO // sic
{
    public int id, storyId;
}

/// <summary>
/// Has the same fields as ObjectFilterVO but is a separate type, so neither can be assigned to the
/// other.
/// </summary>
public struct SetTargetsVO
{
    public int id;
    public string? key;
    public int CompareType, value;
    public string? target;
}

public struct BreakDelayTimeVO
{
    public int id, delayTimeId;
}
