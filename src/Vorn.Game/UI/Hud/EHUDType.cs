namespace Vorn.UI;

/// <summary>The kinds of overhead display.</summary>
public enum EHUDType
{
    None,
    PlayerOverheadName,
    DropItemOverheadName,
    MonsterOverheadName,
    NPC,
    CountDown,
    Stone,
    Collection,
    Follower,
    Fruit,

    /// <summary>The number of kinds.</summary>
    Max,
}
